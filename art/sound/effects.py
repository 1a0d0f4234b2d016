"""Every effect of the game: a function a sound, under the file name that the game plays.

`loud` is how loud it is meant to be beside the others, in LUFS: the music lies at -20, what wants attention above it.
"""
import numpy as np

from synth import RATE, band, line, midi, mix, noise, room, seconds, sine, speak, sweep, swell, tone, warm

EFFECTS = {}                      # file: (function, loudness)


def effect(*files, loud=-18.0):
    def add(function):
        for i, file in enumerate(files):
            EFFECTS[file] = (lambda k=i: function(k)) if len(files) > 1 else function, loud
        return function
    return add


# ---------------------------------------------------------------- parts that several sounds share
def ping(note, length=.5, fall=9.0):
    """A struck bell of glass: overtones die first."""
    t, f = seconds(length), float(midi(note))
    body = np.sin(2 * np.pi * f * t) * np.exp(-t * fall) + .5 * np.sin(2 * np.pi * f * 2.005 * t) * np.exp(-t * fall * 1.7) + .22 * np.sin(2 * np.pi * f * 3.98 * t) * np.exp(-t * fall * 3)
    return body * np.clip(t / .002, 0, 1) * .6


def arpeggio(notes, step, length=.6, fall=7.0, shape=None):
    return mix(*((i * step, (ping(n, length, fall=fall) if shape is None else tone(shape, float(midi(n)), int(length * RATE), 5000) * swell(int(length * RATE), .006, fall)) * (1 - .04 * i))
                 for i, n in enumerate(notes)))


def knock(freq=140.0, length=.16, fall=26.0):
    """Something solid is touched."""
    t = seconds(length)
    return np.sin(2 * np.pi * np.cumsum(freq * (1 + 1.4 * np.exp(-t * 90))) / RATE) * np.exp(-t * fall)


def whoosh(length, low, high, seed=1, peak=.5, width=.7):
    """Air: its pitch rises to the peak and falls again."""
    n = int(length * RATE)
    return sweep(noise(n, seed), line(n, (0, low), (peak, high), (1, low * 1.2)), width) * line(n, (0, 0), (peak * .8, .8), (peak, 1), (1, 0)) ** 1.6


def boom(length=1.4, seed=2, low=60.0, grit=2500.0):
    """An explosion: a blow, fire, debris."""
    n = int(length * RATE)
    t = seconds(length)
    fire = band(noise(n, seed), None, grit) * np.exp(-t * 4.2 / length * 1.4) + band(noise(n, seed + 1), None, 420) * 2.2 * np.exp(-t * 3 / length)
    blow = np.sin(2 * np.pi * np.cumsum(low * (1 + 2.5 * np.exp(-t * 24))) / RATE) * np.exp(-t * 5 / length * 1.3)
    crack = band(noise(n, seed + 2), 1500, 9000) * np.exp(-t * 60)
    return warm(1.3 * fire + 1.2 * blow + 1.6 * crack, 2.4)


def radio(text, who, pitch=1.0, speed=1.05):
    """A voice over the ship's speakers, with a click before and after."""
    voice = band(speak(text, who, speed, pitch), 260, 5200)
    voice = warm(voice / np.abs(voice).max(), 1.8)
    late = np.concatenate([np.zeros(int(.011 * RATE)), voice])[:len(voice)]
    squelch = band(noise(int(.05 * RATE), 9), 1200, 4500) * line(int(.05 * RATE), (0, 1), (1, 0))
    return mix(squelch * .35, (.05, (voice + .35 * late) * .75), (.06 + len(voice) / RATE, squelch * .3))


# ---------------------------------------------------------------- everywhere
@effect('common_click_feedback.mp3', loud=-24)
def click():
    return room(mix(ping(88, .09, fall=55) * .6, knock(420, .06, 70) * .8), .15, .08)


@effect('common_buyitem.wav')
def buy():
    coins = mix(*((.045 * i, ping(n, .4, fall=13)) for i, n in enumerate((91, 96, 100))))
    return room(mix(knock(220, .08, 40) * .6, (.03, coins), (.21, ping(103, .7, fall=7))), .6, .2)


@effect('common_shop_refresh_success.mp3')
def refresh():
    return room(mix(whoosh(.5, 500, 5200, 3, .8) * .8, (.36, arpeggio((79, 84, 88, 91), .05, .5))), .7, .22)


@effect('city_buzzerror.wav')
def no():
    one = tone('square', 185.0, int(.11 * RATE), 1800) * line(int(.11 * RATE), (0, 0), (.05, 1), (.8, .8), (1, 0))
    two = tone('square', 139.0, int(.2 * RATE), 1500) * line(int(.2 * RATE), (0, 0), (.03, 1), (.6, .7), (1, 0))
    return room(mix(one, (.13, two)) * .5, .25, .1)


@effect('city_notenoughenegry.wav')
def no_energy():
    n = int(.55 * RATE)
    down = tone('reed', line(n, (0, 520), (.7, 170), (1, 120)), n, 3000) * line(n, (0, 0), (.03, 1), (.6, .6), (1, 0))
    return room(mix(down * .6, (.42, knock(90, .3, 12))), .4, .15)


# ---------------------------------------------------------------- base
@effect('city_selectbuilding.wav', loud=-21)
def choose_building():
    return room(mix(knock(120, .2, 20), (.02, ping(76, .22, fall=18) * .45), (.07, ping(83, .3, fall=14) * .45)), .35, .15)


@effect('city_collectres.mp3', loud=-19)
def collect():
    notes = (84, 88, 91, 96, 100)
    return room(mix(*((.04 * i, ping(n, .45, fall=12)) for i, n in enumerate(notes)), (.1, whoosh(.35, 2500, 7000, 5) * .25)), .6, .22)


@effect('city_collectship.mp3')
def collect_ship():
    n = int(1.1 * RATE)
    engine = tone('saw', line(n, (0, 70), (.5, 170), (1, 110)), n, 1400) * line(n, (0, 0), (.35, 1), (1, 0)) * .5
    return room(mix(engine, whoosh(1.1, 300, 2600, 4, .45), (.1, arpeggio((72, 76, 79, 84), .07, .6) * .7)), .9, .25)


@effect('city_trainshipfinish.wav')
def ship_built():
    return room(mix(knock(100, .3, 10), (.05, arpeggio((67, 71, 74, 79), .09, .8, 5, 'reed') * .5), (.05, arpeggio((79, 83, 86, 91), .09, .8, 6))), 1, .28)


@effect('city_shiptrain.wav')
def order_ship():
    n = int(.7 * RATE)
    servo = tone('reed', line(n, (0, 180), (.3, 420), (.75, 440), (1, 300)), n, 3500) * line(n, (0, 0), (.1, .7), (.8, .6), (1, 0)) * .35
    return room(mix(knock(160, .15, 25), servo, (.62, knock(85, .3, 14)), (.64, ping(79, .5, fall=9) * .6)), .5, .18)


@effect('city_buildcomplete.wav')
def built():
    chord = mix(*(tone('reed', float(midi(n)), int(1.3 * RATE), 3200) * swell(int(1.3 * RATE), .03, 2.6) * .25 for n in (60, 67, 72, 76)))
    return room(mix(knock(80, .35, 9) * 1.2, (.04, arpeggio((72, 76, 79, 84, 88), .075, 1, 5)), (.3, chord)), 1.3, .3)


@effect('city_build_addons.wav')
def addon():
    return room(mix(clank(1), (.16, clank(4) * .7), (.3, arpeggio((74, 79, 83), .07, .7))), .8, .22)


@effect('city_raise_flag.wav')
def flag():
    flaps = mix(*((.09 * i, band(noise(int(.09 * RATE), i), 250, 2400) * swell(int(.09 * RATE), .02, 40)) for i in range(7)))
    horn = mix(*((.22 * i, tone('reed', float(midi(n)), int(d * RATE), 2600) * swell(int(d * RATE), .04, 3)) for i, (n, d) in enumerate(((60, .3), (67, .9)))))
    return room(mix(flaps * 1.4, (.15, horn * .55)), 1.1, .28)


@effect('city_taskcomplete.mp3')
def task_done():
    brass = mix(*((at, tone('saw', float(midi(n)), int(d * RATE), 2600) * swell(int(d * RATE), .02, 3.2) * .3)
                  for at, d, chord in ((0, .2, (60, 64, 67)), (.16, .2, (62, 65, 69)), (.32, 1.2, (64, 67, 72, 76))) for n in chord))
    return room(mix(brass, (.32, arpeggio((84, 88, 91, 96), .06, .9, 6) * .8), (.3, knock(75, .4, 8))), 1.3, .3)


@effect('city_pow_expup_fly.wav', loud=-21)
def gain_flies():
    return room(mix(whoosh(.6, 600, 6000, 6, .85), (.05, arpeggio((76, 79, 83, 86, 91, 95), .07, .35, 14) * .5)), .6, .24)


@effect('city_pow_expup_changenum.wav', loud=-22)
def counting():
    ticks = [(.045 * i, ping(86 + i % 2 * 2 + i // 6, .07, fall=60) * .7) for i in range(18)]
    return room(mix(*ticks, (.82, ping(98, .6, fall=8))), .4, .15)


@effect('city_researchstart.wav')
def research():
    n = int(.9 * RATE)
    hum = sine(line(n, (0, 110), (1, 330)), n) * line(n, (0, 0), (.6, .5), (1, 0))
    bits = mix(*((.05 * i, ping((81, 88, 84, 93, 86, 95)[i % 6], .1, fall=40) * .5) for i in range(14)))
    return room(mix(hum, bits, (.72, ping(91, .7, fall=7))), .7, .22)


@effect('city_researchcomplete_v.wav', loud=-17)
def research_done():
    return room(mix(arpeggio((76, 83, 88), .08, .9, 5) * .6, (.28, radio('Research complete.', 'slt'))), .7, .14)


@effect('city_upgradecomplete_v.wav', loud=-17)
def upgrade_done():
    return room(mix(arpeggio((72, 79, 84), .08, .9, 5) * .6, (.28, radio('Upgrade complete.', 'slt'))), .7, .14)


SHIPS = (('interceptor', 'Interceptors ready.', 'Cleared for takeoff.', 'rms', 1.05), ('tropedo', 'Frigates ready.', 'Torpedoes loaded.', 'awb', 1.0),
         ('missile', 'Cruisers ready.', 'Missiles armed.', 'rms', .9), ('destoryer', 'Destroyers ready.', 'Lasers charged.', 'slt', .95))
for _ship, _first, _second, _who, _pitch in SHIPS:
    for _k, _text in enumerate((_first, _second), 1):
        EFFECTS[f'city_shipfinish_{_ship}{_k}.wav'] = (lambda t=_text, w=_who, p=_pitch: room(radio(t, w, p), .45, .1)), -17.0


@effect('buy_second_robot.wav')
def second_robot():
    beeps = mix(*((at, sine(line(int(.1 * RATE), (0, a), (1, b)), int(.1 * RATE)) * swell(int(.1 * RATE), .008, 18)) for at, a, b in ((0, 700, 1200), (.12, 1250, 900), (.24, 950, 1700))))
    return room(mix(beeps * .8, (.1, whoosh(.5, 400, 1800, 8) * .5), (.42, arpeggio((79, 84), .08, .6))), .6, .2)


@effect('city_airsupply_cri.mp3', loud=-17)
def lucky():
    return room(mix(whoosh(.4, 500, 6000, 7, .9), (.3, boom(.6, 21, 80, 5000) * .35), (.3, arpeggio((72, 76, 79, 84, 88, 91, 96), .055, 1.1, 5))), 1.4, .32)


@effect('city_teleporting.wav')
def teleport():
    n = int(1.6 * RATE)
    whirl = sweep(noise(n, 3), 900 + 700 * np.sin(2 * np.pi * np.cumsum(line(n, (0, 2), (1, 14))) / RATE) + line(n, (0, 0), (1, 2600)), .35) * line(n, (0, 0), (.8, 1), (1, 0))
    rise = tone('glass', line(n, (0, 180), (.8, 900), (1, 1500)), n, 6000) * line(n, (0, 0), (.75, .5), (1, 0))
    return room(mix(whirl * 1.8, rise * .5, (1.42, boom(.7, 31, 70, 3000) * .4)), 1.2, .3)


@effect('city_underattack.wav', loud=-15)
def attacked():
    n = int(.42 * RATE)
    one = tone('saw', line(n, (0, 440), (.5, 660), (1, 620)), n, 3200) * line(n, (0, 0), (.06, 1), (.85, .9), (1, 0))
    return room(mix(*((.46 * i, one * .5) for i in range(4))), .6, .2)


def clank(seed):
    """Metal on metal: partials that do not belong together."""
    r = np.random.default_rng(seed)
    t = seconds(.45)
    x = sum(np.sin(2 * np.pi * f * t + r.random() * 6) * np.exp(-t * r.uniform(9, 28)) for f in r.uniform(380, 4200, 9))
    return x * .16 + np.pad(band(noise(int(.02 * RATE), seed), 1500, 9000), (0, len(t) - int(.02 * RATE))) * 1.5


@effect('city_building_sfx1.wav', 'city_building_sfx2.wav', 'city_building_sfx3.wav', 'city_building_sfx4.wav', 'city_building_sfx5.wav', loud=-25)
def at_work(which):
    """Somewhere on the base somebody hammers, welds, drills, lifts or screws."""
    if which == 0:
        sound = mix(clank(11), (.2, clank(12) * .8), (.4, clank(11)))
    elif which == 1:
        n = int(.8 * RATE)
        sparks = band(noise(n, 5), 2500, 11000) * (np.random.default_rng(2).random(n // 400 + 1) ** 3).repeat(400)[:n]
        sound = (sparks * 2 + tone('saw', 100.0, n, 2400) * .12) * line(n, (0, 0), (.05, 1), (.85, .8), (1, 0))
    elif which == 2:
        n = int(.75 * RATE)
        sound = (tone('saw', line(n, (0, 90), (.2, 240), (.8, 215), (1, 90)), n, 3200) * .4 + band(noise(n, 6), 700, 3600) * .5) * line(n, (0, 0), (.15, 1), (.8, .9), (1, 0))
    elif which == 3:
        n = int(.9 * RATE)
        sound = mix(tone('reed', line(n, (0, 150), (.2, 310), (.8, 330), (1, 180)), n, 2200) * line(n, (0, 0), (.1, .5), (.85, .5), (1, 0)), (.78, knock(80, .3, 13)))
    else:
        sound = mix(*((.085 * i, clank(20 + i % 3) * (.45 if i < 5 else .8)) for i in range(6)))
    return room(sound, .9, .35, 3500)


# ---------------------------------------------------------------- star map
@effect('map_selectcity.mp3', loud=-20)
def choose_base():
    return room(mix(ping(72, .3, fall=14), (.05, ping(79, .5, fall=9))), .8, .3)


@effect('map_selectother.mp3', loud=-21)
def choose_point():
    return room(mix(ping(76, .3, fall=16) * .8, whoosh(.2, 1500, 4000, 2) * .3), .8, .3)


@effect('map_selectmonster.wav', loud=-19)
def choose_monster():
    n = int(.7 * RATE)
    growl = tone('saw', 62 + 7 * np.sin(2 * np.pi * 23 * seconds(.7)), n, 900) * line(n, (0, 0), (.15, 1), (1, 0))
    return room(mix(warm(growl, 3) * .6, ping(63, .6, fall=8) * .5, (.06, ping(69, .6, fall=8) * .5)), .8, .28)


@effect('map_selectmenu_confirm.mp3', loud=-20)
def confirm():
    return room(mix(ping(79, .25, fall=16), (.07, ping(86, .5, fall=9))), .5, .2)


@effect('map_selectmenu_troopsent.wav')
def fleet_leaves():
    n = int(1.5 * RATE)
    engine = tone('saw', line(n, (0, 55), (.35, 130), (1, 210)), n, 1800) * line(n, (0, 0), (.2, 1), (.5, .7), (1, 0))
    return room(mix(engine * .5, whoosh(1.5, 250, 3400, 12, .35, .9) * 1.3, (.02, arpeggio((67, 74, 79), .08, .6) * .5)), 1.2, .28)


@effect('march_selectnum.wav', loud=-25)
def number_changes():
    return room(mix(ping(91, .06, fall=70) * .7, knock(300, .05, 80) * .5), .12, .08)


@effect('map_alarm.mp3', loud=-16)
def map_alarm():
    beep = lambda f: tone('square', f, int(.14 * RATE), 3000) * line(int(.14 * RATE), (0, 0), (.06, 1), (.85, 1), (1, 0)) * .4
    return room(mix(*((.5 * i + .16 * k, beep((740.0, 988.0)[k])) for i in range(3) for k in (0, 1))), .6, .2)


@effect('map_battle.mp3', loud=-18)
def distant_battle():
    shots = [(t, laser_shot(k) * .4) for k, t in enumerate((.0, .22, .4, .9, 1.05, 1.6))]
    return room(band(mix(*shots, (.3, boom(1.2, 41) * .6), (1.1, boom(1.4, 51, 50) * .8)), None, 3800), 1.6, .4)


@effect('map_citywarp_start.wav')
def warp_out():
    n = int(2.0 * RATE)
    charge = tone('saw', line(n, (0, 45), (.85, 260), (1, 700)), n, 2600) * line(n, (0, 0), (.85, 1), (.95, .6), (1, 0)) * .45
    return room(mix(charge, whoosh(2.0, 200, 6000, 14, .9, .6), (1.75, boom(1.1, 61, 60, 4000) * .8)), 1.6, .32)


@effect('map_citywarp_end.wav')
def warp_in():
    return room(mix(boom(1.0, 71, 65, 4500) * .8, (.02, whoosh(1.5, 300, 5200, 15, .12, .7)), (.25, arpeggio((67, 74, 79, 86), .1, 1.1, 4) * .6)), 1.7, .34)


# ---------------------------------------------------------------- battle
def laser_shot(seed=0, high=1900.0, low=160.0, length=.3):
    t = seconds(length)
    f = low + high * np.exp(-t * 13)
    return (tone('saw', f, len(t), 9000) * .5 + np.sin(2 * np.pi * np.cumsum(f * .5) / RATE)) * swell(t, .002, 13) + band(noise(t, seed), 3000, 12000) * np.exp(-t * 60) * .5


@effect('ig_intobattle.wav', loud=-16)
def into_battle():
    n = int(1.8 * RATE)
    horns = mix(*(tone('saw', float(midi(k)), n, 2000) * line(n, (0, 0), (.1, 1), (.5, .7), (1, 0)) * .25 for k in (45, 52, 57)))
    return room(mix(boom(1.2, 81, 55, 1800) * .8, (.1, horns), (.2, whoosh(1.4, 300, 3000, 18))), 1.6, .3)


@effect('battle_shipcrash1.wav', 'battle_shipcrash2.wav', 'battle_shipcrash3.wav', 'battle_shipcrash4.wav', loud=-15)
def crash(which):
    debris = mix(*((.25 + .11 * i, clank(90 + which * 9 + i) * .35) for i in range(5)))
    return room(mix(boom(1.3 + .15 * which, 100 + which * 7, 72 - 8 * which), (.14 + .05 * which, boom(.9, 130 + which) * .6), debris), 1.3, .24)


@effect('self_gun/attack_cast.wav', loud=-19)
def gun():
    shot = lambda k: (band(noise(int(.09 * RATE), k), 500, 7000) * swell(int(.09 * RATE), .001, 45) * 1.6 + np.pad(knock(170, .08, 45), (0, int(.09 * RATE) - int(.08 * RATE))))
    return room(mix(*((.07 * k, shot(k) * (1 - .05 * k)) for k in range(6))), .5, .15)


@effect('self_gun/attack_hit.wav', loud=-20)
def gun_hits():
    return room(mix(*((.06 * k, clank(140 + k) * .5 + band(noise(int(.45 * RATE), k), 1500, 8000) * swell(int(.45 * RATE), .001, 40)) for k in range(4))), .5, .18)


@effect('self_tropedo/attack_cast.wav', loud=-18)
def torpedo():
    n = int(.9 * RATE)
    return room(mix(knock(75, .35, 10) * 1.2, whoosh(.9, 250, 1900, 22, .25, .8) * 1.3, tone('saw', line(n, (0, 130), (1, 70)), n, 900) * swell(n, .03, 4) * .5), .7, .2)


@effect('self_tropedo/attack_hit.wav', loud=-16)
def torpedo_hits():
    return room(boom(1.1, 151, 58, 2200), 1, .22)


@effect('self_missile/attack_cast.wav', loud=-18)
def missile():
    launch = lambda k: whoosh(.7, 500, 4200, 30 + k, .2, .8)
    return room(mix(*((.11 * k, launch(k) * .9) for k in range(4)), knock(110, .2, 18)), .7, .2)


@effect('self_missile/attack_hit.wav', loud=-16)
def missile_hits():
    return room(mix(*((.12 * k, boom(.7, 160 + 5 * k, 80, 3600) * .7) for k in range(3))), 1, .22)


@effect('self_laser/attack_cast.wav', loud=-18)
def laser():
    n = int(.8 * RATE)
    beam = (tone('saw', 620 + 18 * np.sin(2 * np.pi * 31 * seconds(.8)), n, 7000) * .3 + tone('square', 155.0, n, 2500) * .3) * line(n, (0, 0), (.06, 1), (.7, .8), (1, 0))
    return room(mix(laser_shot(3, 2600, 600, .3), (.04, beam)), .6, .2)


@effect('self_laser/attack_hit.wav', loud=-18)
def laser_hits():
    n = int(.7 * RATE)
    sizzle = band(noise(n, 7), 1800, 10000) * line(n, (0, 1), (1, 0)) ** 2 * (.5 + .5 * np.sin(2 * np.pi * 37 * seconds(.7)))
    return room(mix(sizzle * 1.6, boom(.6, 171, 95, 4000) * .5), .8, .22)


@effect('self_gun/dead.wav', 'self_tropedo/dead.wav', 'self_missile/dead.wav', 'self_laser/dead.wav', loud=-15)
def ship_dies(which):
    n = int(.5 * RATE)
    fall = tone('saw', line(n, (0, 400 - 60 * which), (1, 70)), n, 1800) * line(n, (0, .6), (1, 0)) * .5
    return room(mix(fall, (.1, boom(1.2 + .2 * which, 180 + 9 * which, 74 - 9 * which, 2600)), (.34, boom(.9, 220 + which, 60) * .6)), 1.2, .24)


@effect('tutorail_Transmission.wav')
def transmission():
    n = int(.9 * RATE)
    static = band(noise(n, 4), 700, 5000) * (np.random.default_rng(8).random(n // 900 + 1) > .45).repeat(900)[:n] * line(n, (0, 1), (.7, .5), (1, 0))
    return room(mix(static * .7, *((.1 * i, ping(k, .12, fall=30) * .7) for i, k in enumerate((84, 91, 84, 88))), (.5, ping(91, .6, fall=9))), .5, .18)


@effect('../attack_cast.wav', loud=-20)
def charge():
    """The tables name it without a folder."""
    n = int(.5 * RATE)
    return room(mix(tone('glass', line(n, (0, 300), (1, 1300)), n, 6000) * line(n, (0, 0), (.8, 1), (1, 0)) * .5, whoosh(.5, 600, 5000, 33, .9)), .5, .2)


# ---------------------------------------------------------------- the opening story
@effect('story_whistle.wav', loud=-19)
def whistle():
    """A kettle that has good news."""
    n = int(1.0 * RATE)
    t = seconds(1.0)
    pitch = line(n, (0, 1050), (.16, 1900), (.3, 2120), (.52, 2120), (.6, 2820), (.85, 2840), (1, 2500)) * (1 + .008 * np.sin(2 * np.pi * 26 * t))
    loudness_ = line(n, (0, 0), (.1, .6), (.48, .9), (.54, .35), (.62, 1), (.84, .9), (1, 0))
    tone_ = np.sin(2 * np.pi * np.cumsum(pitch) / RATE) + .3 * np.sin(2 * np.pi * np.cumsum(pitch * 1.503) / RATE)
    steam = band(noise(n, 21), 2400, 9000) * .35
    return room(mix((tone_ * .5 + steam) * loudness_), .7, .25)


@effect('story_cry.wav', loud=-18)
def cry():
    """A very small horn."""
    n = int(.8 * RATE)
    pitch = line(n, (0, 620), (.12, 840), (.4, 800), (.47, 700), (.55, 930), (.85, 880), (1, 640))
    horn = tone('reed', pitch * (1 + .02 * np.sin(2 * np.pi * 9 * seconds(.8))), n, 4200)
    return room(mix(horn * line(n, (0, 0), (.06, 1), (.38, .8), (.47, .08), (.56, 1), (.84, .8), (1, 0)) * .6), .4, .15)
