"""The music. Each piece is written out: chords, tunes, who plays them where. All loop without a seam but the fanfare."""
import re
from dataclasses import dataclass
from typing import Callable

import numpy as np

from band import (Score, air, bass, bell, brass, choir, cymbal, drum, flute, hat, kick, lead, pad, pitch, pluck, riser, shaker, snare, spiccato, strings)
from synth import RATE


@dataclass
class Piece:
    write: Callable
    loud: float
    quality: str                  # of the mp3, 0 to 9: smaller is larger


PIECES = {}


def piece(file, loud=-20.0, quality='5'):
    def add(write):
        PIECES[file] = Piece(write, loud, quality)
        return write
    return add


def play(file):
    return PIECES[file].write()


# ---------------------------------------------------------------- the base: at home, busy, hopeful
HOME = 'D A/C# Bm7 G D/F# A Em7 Asus4'
HOME_END = 'D A/C# Bm7 G Em7 A Dadd9 Dadd9'
EVENING = 'Gmaj7 A F#m7 Bm7 Gmaj7 A Dadd9 Dadd9'
FAR = 'Bm7 F#m7 Gmaj7 D Bm7 F#m7 Gmaj7 Asus4'
HOME_TUNE = 'F#5:2 A5:1 F#5:1 | E5:3 C#5:1 | D5:2 F#5:1 D5:1 | B4:3 A4:1 | A4:1 D5:1 F#5:2 | E5:2 A5:2 | G5:1.5 F#5:.5 E5:1 D5:1 | E5:4'
HOME_ANSWER = 'F#5:2 A5:1 F#5:1 | E5:2 C#6:1 A5:1 | B5:2 A5:1 F#5:1 | G5:3 F#5:1 | G5:1 F#5:1 E5:2 | C#5:1 D5:1 E5:2 | D5:4 | -:4'
EVENING_TUNE = 'D6:3 B5:1 | C#6:2 A5:2 | A5:3 F#5:1 | F#5:4 | B5:2 A5:1 G5:1 | A5:2 E5:2 | F#5:4 | -:4'
FAR_TUNE = 'B4:1 D5:1 F#5:2 | A5:3 F#5:1 | G5:2 D5:2 | F#5:4 | B4:1 D5:1 F#5:2 | C#6:3 A5:1 | B5:2 G5:1 A5:1 | E5:4'


@piece('main_city.mp3', -21)
def at_home():
    s = Score(84, 112)

    def ground(bar, chords, busy=0, arp='02132123'):
        n = len(chords.split())
        s.chords(pad, bar, chords, 62, 4, gain=.15, hard=.5, wet=.4)
        s.bass(bar, chords, 'x---' if busy < 2 else 'x--x-x--', 1 if busy < 2 else .5, gain=.24, hard=.3)
        s.arpeggio(pluck, bar, chords, arp, .5, 74, 4, echo=.4, gain=.085, hard=.3, wet=.5)
        if busy:
            s.beat_of(shaker, bar, n, 'x.X. x.X. x.X. x.X.', gain=.11)
            s.beat_of(kick, bar, n, 'X... .... ..x. ....' if busy < 2 else 'X... ..x. X... ....', gain=.26, wet=.05)
        if busy > 1:
            s.beat_of(snare, bar, n, '.... x... .... x...', gain=.16, wet=.3)
            s.beat_of(hat, bar, n, '..x. ..x. ..x. ..X.', gain=.11)

    ground(0, HOME)
    ground(8, HOME_END)
    s.arpeggio(bell, 8, HOME_END, '3---1---', .5, 86, 4, gain=.05, wet=.7)
    ground(16, HOME, 1)
    s.tune(lead, 16, HOME_TUNE, gain=.27, wet=.45)
    ground(24, HOME_END, 1)
    s.tune(lead, 24, HOME_ANSWER, gain=.27, wet=.45)
    ground(32, EVENING, 1, '0-2-3-1-')
    s.tune(flute, 32, EVENING_TUNE, gain=.2, wet=.6)
    s.chords(strings, 32, EVENING, 67, 3, gain=.075, hard=.1, wet=.5)
    ground(40, HOME, 2)
    s.tune(lead, 40, HOME_TUNE, gain=.26, wet=.4)
    s.tune(strings, 40, 'D5:4 | C#5:4 | B4:4 | G4:4 | F#4:4 | A4:4 | B4:4 | A4:4', gain=.13, hard=.3, wet=.5)
    ground(48, HOME_END, 2)
    s.tune(lead, 48, HOME_ANSWER, gain=.26, wet=.4)
    s.tune(strings, 48, 'D5:4 | E5:4 | D5:4 | B4:4 | B4:4 | C#5:4 | A4:8', gain=.13, hard=.3, wet=.5)
    # quiet middle: far from home
    s.chords(pad, 56, FAR, 59, 5, gain=.17, hard=.4, wet=.6)
    s.chords(choir, 56, FAR, 66, 3, gain=.1, wet=.6)
    s.bass(56, FAR, 'x---', 1, gain=.2, hard=.2)
    s.arpeggio(bell, 56, FAR, '1--3--2-', .5, 84, 4, gain=.055, wet=.8)
    s.chords(pad, 64, FAR, 62, 5, gain=.16, hard=.5, wet=.5)
    s.tune(flute, 64, FAR_TUNE, gain=.21, wet=.6)
    s.bass(64, FAR, 'x---', 1, gain=.22, hard=.2)
    s.beat_of(shaker, 64, 8, 'x.X. x.X. x.X. x.X.', gain=.09)
    s.arpeggio(pluck, 64, FAR, '0213', .5, 74, 4, echo=.4, gain=.07, wet=.5)
    s.play(riser, 60, 71 * 4, 4, gain=.05)
    # and back, with everybody
    ground(72, HOME, 2)
    s.tune(lead, 72, HOME_TUNE, gain=.25, wet=.4)
    s.chords(choir, 72, HOME, 66, 3, gain=.075, wet=.5)
    ground(80, HOME_END, 2, '0123210-')
    s.tune(lead, 80, HOME_ANSWER, gain=.25, wet=.4)
    s.tune(bell, 80, HOME_ANSWER, gain=.05, up=12, wet=.7)
    s.chords(strings, 80, HOME_END, 67, 3, gain=.08, hard=.2, wet=.5)
    ground(88, EVENING, 1, '0-2-3-1-')
    s.tune(lead, 88, EVENING_TUNE, gain=.2, up=-12, wet=.5)
    ground(96, EVENING)
    s.arpeggio(bell, 96, EVENING, '2---3---', .5, 84, 4, gain=.05, wet=.8)
    s.chords(pad, 104, HOME_END, 62, 5, gain=.17, hard=.4, wet=.5)
    s.bass(104, HOME_END, 'x---', 1, gain=.2, hard=.2)
    s.tune(flute, 104, 'F#5:4 | E5:4 | D5:4 | B4:4 | G4:4 | A4:4 | F#4:8', gain=.15, wet=.7)
    return s.mixed(2.4, 4800)


# ---------------------------------------------------------------- the star map: wide, cold, patient
@piece('starmap.mp3', -22)
def among_the_stars():
    s = Score(66, 80, seed=4)
    sky, drift, deep, dawn = 'Am9 Fmaj7 C/E G6', 'Dm9 Am9 Fmaj7 Em7', 'Cm9 Abmaj7 Eb/G Bb6', 'Fmaj9 G6 Am9 Em7'
    order = [(0, sky, 60), (8, sky, 62), (16, drift, 60), (24, sky, 64), (32, deep, 60), (40, deep, 63), (48, dawn, 62), (56, drift, 60), (64, dawn, 64), (72, sky, 60)]
    for bar, chords, middle in order:
        s.chords(pad, bar, chords, middle, 5, each=2, gain=.17, hard=.35 if bar % 16 else .5, wet=.7)
        s.bass(bar, chords, 'x-------', 1, each=2, gain=.2, hard=.2, wet=.15)
        s.arpeggio(bell, bar, chords, ('0--3----2--1----', '3-----1---2-----')[bar // 8 % 2], .5, 84, 5, each=2, gain=.065, wet=.9, echo=.45)
    for bar in range(2, 80, 8):
        s.play(air, 60, bar * 4, 12 + bar % 3 * 4, gain=.07, wet=.5)
    for bar, chords in ((8, sky), (24, sky), (40, deep), (56, drift), (64, dawn)):
        s.chords(choir, bar, chords, 67, 3, each=2, gain=.1, wet=.8)
    for bar, chords in ((16, drift), (24, sky), (48, dawn), (56, drift), (64, dawn)):
        s.arpeggio(pluck, bar, chords, '0-2-1-3-2-1-', .5, 72, 4, each=2, gain=.06, hard=.1, wet=.7, echo=.5)
        s.beat_of(drum, bar, 8, 'x... .... .... ....', note=33, gain=.17, wet=.4)
    s.tune(lead, 12, 'E5:6 C5:2 | A4:8 | G4:4 B4:4 | D5:8', gain=.17, wet=.8)
    s.tune(lead, 24, 'E5:6 G5:2 | A5:5 G5:3 | E5:6 D5:2 | B4:8', gain=.19, wet=.8)
    s.tune(flute, 40, 'G5:6 Eb5:2 | C5:8 | Bb4:4 D5:4 | F5:8', gain=.17, wet=.9)
    s.tune(lead, 48, 'A5:4 G5:4 | B5:6 A5:2 | E5:8 | G5:4 E5:4', gain=.19, wet=.8)
    s.tune(lead, 64, 'C6:4 A5:4 | B5:6 G5:2 | A5:5 E5:3 | E5:8', gain=.19, wet=.8)
    s.tune(strings, 64, 'F4:8 | G4:8 | A4:8 | G4:8', gain=.11, hard=.1, wet=.7)
    return s.mixed(4.5, 5200, 1.15)


# ---------------------------------------------------------------- the door: who we are
THEME = 'E5:3 B4:1 | G5:2 F#5:1 E5:1 | D5:3 B4:1 | A4:2 B4:2 | E5:3 B4:1 | G5:2 A5:1 B5:1 | A5:2 F#5:1 D5:1 | E5:4'
THEME_END = 'B5:3 G5:1 | E5:2 G5:1 B5:1 | A5:3 F#5:1 | D5:2 F#5:2 | G5:3 E5:1 | C5:1 E5:1 G5:2 | F#5:2 G5:1 A5:1 | B5:4'


@piece('splash.mp3', -20)
def departure():
    s = Score(92, 64, seed=2)
    first, second = 'Em C G D Em C D Em', 'G C D D/F# Em C Am7 Bsus4'
    for bar, chords in ((0, first), (8, first), (16, second), (24, first), (32, second), (40, first), (48, second), (56, first)):
        s.chords(pad, bar, chords, 59, 4, gain=.15, hard=.5, wet=.5)
        s.bass(bar, chords, 'x---' if bar in (0, 40, 56) else 'x-x-xx5-', 1 if bar in (0, 40, 56) else .5, gain=.22, hard=.4)
    for bar, chords in ((8, first), (16, second), (24, first), (32, second), (48, second)):
        s.arpeggio(spiccato, bar, chords, '0121', .5 if bar == 8 else .25, 64, 3, gain=.1, hard=.4, wet=.35)
        s.beat_of(drum, bar, 8, 'X... ..x. X... x.x.', note=38, gain=.23, wet=.4)
    for bar, chords in ((24, first), (32, second), (48, second)):
        s.chords(choir, bar, chords, 67, 3, gain=.11, wet=.6)
        s.beat_of(kick, bar, 8, 'X... .... X... ....', gain=.25)
        s.beat_of(snare, bar, 8, '.... X... .... X.xx', gain=.11, wet=.4)
        s.play(cymbal, 60, bar * 4, gain=.11, wet=.3)
        s.play(riser, 60, bar * 4 - 4, 4, gain=.06)
    s.arpeggio(bell, 0, first, '0---2---', .5, 84, 4, gain=.05, wet=.8)
    s.tune(flute, 8, THEME, gain=.19, wet=.6)
    s.tune(strings, 16, THEME_END, gain=.2, hard=.4, wet=.5)
    s.tune(brass, 24, THEME, up=-12, gain=.25, hard=.5, wet=.4)
    s.tune(strings, 24, THEME, gain=.14, hard=.4, wet=.5)
    s.tune(brass, 32, THEME_END, up=-12, gain=.26, hard=.6, wet=.4)
    s.tune(strings, 32, THEME_END, gain=.15, hard=.5, wet=.5)
    s.arpeggio(bell, 40, first, '0---2---', .5, 84, 4, gain=.055, wet=.8)
    s.tune(flute, 40, THEME, gain=.2, wet=.7)
    s.tune(brass, 48, THEME_END, up=-12, gain=.26, hard=.7, wet=.4)
    s.tune(strings, 48, THEME_END, gain=.16, hard=.5, wet=.5)
    s.chords(strings, 56, first, 64, 4, gain=.08, hard=.1, wet=.6)
    s.tune(flute, 56, 'E5:4 | E5:4 | D5:4 | A4:4 | G4:4 | G4:4 | F#4:4 | E4:4', gain=.14, wet=.8)
    return s.mixed(2.8, 4600)


# ---------------------------------------------------------------- battles
def battle(bpm, key, verse, chorus, tune, answer, run='0012', seed=1):
    """Driving strings, drums, brass on top. key: half tones above the written pitch."""
    s = Score(bpm, 72, seed=seed)
    up = lambda text: ' '.join(shifted(word, key) for word in text.split())
    verse, chorus = up(verse), up(chorus)
    plan = [(0, verse, 1), (8, verse, 2), (16, chorus, 3), (24, verse, 2), (32, chorus, 3), (40, verse, 0), (48, verse, 1), (56, chorus, 3), (64, chorus, 3)]
    for bar, chords, heat in plan:
        s.arpeggio(spiccato, bar, chords, run, .25 if heat > 1 else .5, 60, 3, gain=.13, hard=.5, wet=.22)
        s.bass(bar, chords, 'xxoxxxo5' if heat else 'x-------', .5, gain=.25, hard=.7)
        s.chords(pad, bar, chords, 60, 4, gain=.1, hard=.5, wet=.4)
        if heat:
            s.beat_of(kick, bar, 8, 'X... ..X. ..X. ....' if heat < 3 else 'X... X... X... X...', gain=.32, wet=.04)
            s.beat_of(drum, bar, 8, 'X..x ..x. X..x x.x.', note=36, gain=.2, wet=.3)
        if heat > 1:
            s.beat_of(snare, bar, 8, '.... X... .... X..x', gain=.18, wet=.22)
            s.beat_of(hat, bar, 8, 'x.X. x.X. x.X. x.X.', gain=.08)
        if heat > 2:
            s.chords(brass, bar, chords, 57, 3, gain=.12, hard=.5, wet=.3)
            s.chords(choir, bar, chords, 67, 3, gain=.1, wet=.5)
            s.play(cymbal, 60, bar * 4, gain=.13, wet=.25)
            s.play(riser, 60, bar * 4 - 4, 4, gain=.08)
    for bar, player, text, gain in ((8, strings, tune, .2), (16, brass, answer, .25), (24, brass, tune, .24), (32, strings, answer, .2), (32, brass, answer, .2),
                                    (48, flute, tune, .17), (56, brass, answer, .25), (64, strings, answer, .2), (64, brass, answer, .2)):
        s.tune(player, bar, text, up=key + (-12 if player is brass else 0), gain=gain, hard=.6, wet=.35)
    return s.mixed(1.8, 5200, .9)


def shifted(chord, by):
    names = 'C C# D Eb E F F# G Ab A Bb B'.split()
    return '/'.join(names[(pitch(m.group(1)) + by) % 12] + m.group(2) for m in (re.fullmatch(r'([A-G][#b]?)(.*)', part) for part in chord.split('/')))


@piece('battle_bgm1.mp3', -19)
def first_strike():
    return battle(138, 0, 'Dm Dm Bb C Dm Dm Gm A', 'Dm Bb F C Gm Bb C A',
                  'D5:1.5 E5:.5 F5:2 | A5:3 F5:1 | D5:1.5 F5:.5 Bb5:2 | G5:3 E5:1 | F5:1.5 E5:.5 D5:2 | A5:4 | Bb5:2 A5:1 G5:1 | A5:4',
                  'A5:3 F5:1 | D6:2 Bb5:2 | C6:3 A5:1 | G5:4 | Bb5:3 G5:1 | F5:1 G5:1 Bb5:2 | G5:2 C6:2 | C#6:4')


@piece('battle_bgm2.mp3', -19)
def asteroid_duel():
    return battle(126, -2, 'Em Em C D Em G Am B', 'C D Em G C D B Em',
                  'E5:1 G5:1 B5:2 | A5:1 G5:1 E5:2 | G5:3 E5:1 | F#5:4 | E5:1 G5:1 B5:2 | D6:3 B5:1 | C6:2 A5:2 | B5:4',
                  'G5:2 E5:1 G5:1 | A5:2 F#5:2 | B5:3 G5:1 | D5:4 | E5:1 G5:1 C6:2 | A5:1 D6:1 C6:2 | B5:2 F#5:2 | E5:4', '0102', 2)


@piece('battle_bgm3.mp3', -19)
def last_line():
    return battle(146, 3, 'Am Am F G Am C Dm E', 'F G Am Am F G C E',
                  'A4:.5 C5:.5 E5:3 | D5:.5 C5:.5 A4:3 | F5:2 E5:1 C5:1 | D5:4 | A4:.5 C5:.5 E5:3 | G5:2 E5:2 | F5:1 E5:1 D5:2 | E5:4',
                  'A5:2 F5:2 | B5:2 G5:2 | C6:3 B5:1 | A5:4 | F5:1 A5:1 C6:2 | D6:2 B5:2 | C6:1 B5:1 G5:2 | G#5:4', '0210', 3)


# ---------------------------------------------------------------- the story's first minutes
@piece('tutorial.mp3', -20, '7')
def warning_lights():
    """As long as the way from the first picture to the landing: a quiet freight run, a robbery, a birth announced, a fall, a farewell."""
    s = Score(96, 136, seed=6)
    fear, hope, fire = 'Cm Cm Ab G Cm Fm Ab G', 'Ab Bb Cm Eb Ab Bb G G', 'Cm Db Cm Db Fm Cm Ab G'
    run, run_end, news = 'Eb Bb/D Cm7 Abmaj7 Eb/G Ab Bbsus4 Bb', 'Eb Bb/D Cm7 Abmaj7 Eb/G Ab Bb Eb', 'Abmaj7 Eb/G Fm7 Eb Dbmaj7 Ab/C Bb G'

    def quiet(bar, chords, steps=0):
        s.chords(pad, bar, chords, 61, 4, gain=.16, hard=.4, wet=.6)
        s.bass(bar, chords, 'x---', 1, gain=.2, hard=.2)
        s.arpeggio(bell, bar, chords, '0--2--3-', .5, 84, 4, gain=.055, wet=.8)
        if steps:                                      # on tiptoe
            s.arpeggio(pluck, bar, chords, '0-2-1-2-', .5, 68, 4, gain=.1, hard=.4, wet=.4)
            s.beat_of(shaker, bar, len(chords.split()), 'x... X... x... X...', gain=.09)

    def danger(bar, chords, heat):
        n = len(chords.split())
        s.chords(pad, bar, chords, 58, 4, gain=.16, hard=.4, wet=.5)
        s.bass(bar, chords, 'x--x--x-', .5, gain=.24, hard=.4)
        s.arpeggio(spiccato, bar, chords, '0-1-0-2-' if heat == 0 else '0121', .5 if heat == 0 else .25, 62, 3, gain=.1, hard=.3, wet=.35)
        s.beat_of(drum, bar, n, 'X... .... ..x. ....' if heat < 2 else 'X..x ..x. X..x ..xx', note=35, gain=.24, wet=.4)
        if heat == 2:
            s.chords(choir, bar, chords, 66, 3, gain=.12, wet=.6)
            s.beat_of(snare, bar, n, '.... X... .... X...', gain=.12, wet=.35)
            s.play(cymbal, 60, bar * 4, gain=.1)
            s.play(riser, 60, bar * 4 - 4, 4, gain=.05)

    alarm = 'G5:3 Eb5:1 | C5:4 | C5:2 Eb5:2 | D5:4 | G5:3 Eb5:1 | F5:2 Ab5:2 | G5:2 Eb5:2 | D5:4'
    courage = 'C5:2 Eb5:2 | F5:3 D5:1 | Eb5:2 G5:2 | G5:4 | Ab5:3 Eb5:1 | F5:2 Bb5:2 | B5:4 | G5:4'
    height = 'C6:2 Ab5:2 | Bb5:3 F5:1 | G5:2 Eb5:2 | Bb5:4 | C6:3 Ab5:1 | D6:2 Bb5:2 | B5:4 | D6:4'
    kettle = 'G5:2 Bb5:1 G5:1 | F5:3 D5:1 | Eb5:2 G5:2 | C5:4 | Bb4:1 Eb5:1 G5:2 | Ab5:2 Eb5:2 | F5:2 Eb5:2 | D5:4'
    kettle_end = 'G5:2 Bb5:1 G5:1 | F5:2 Bb5:2 | C6:2 Bb5:1 G5:1 | Ab5:3 G5:1 | G5:1 Eb5:1 Bb4:2 | C5:1 Eb5:1 Ab5:2 | G5:1 F5:1 D5:2 | Eb5:4'
    # ninety days without trouble
    quiet(0, run)
    s.chords(choir, 0, run, 67, 3, gain=.13, wet=.7)
    s.tune(strings, 0, 'G4:4 | F4:4 | Eb4:4 | C5:4 | Bb4:4 | Ab4:4 | Bb4:4 | F4:4', gain=.16, hard=.2, wet=.6)
    quiet(8, run, 1)
    s.tune(flute, 8, kettle, gain=.2, wet=.6)
    quiet(16, run_end, 1)
    s.tune(flute, 16, kettle_end, gain=.2, wet=.6)
    s.chords(strings, 16, run_end, 67, 3, gain=.07, hard=.1, wet=.5)
    # a cloud that steers, and eleven guns
    danger(24, fear, 0)
    danger(32, fear, 1)
    s.tune(strings, 32, alarm, gain=.18, hard=.3, wet=.5)
    danger(40, hope, 2)
    s.tune(brass, 40, courage, up=-12, gain=.26, hard=.5, wet=.4)
    danger(48, fire, 1)
    s.tune(brass, 48, 'G4:3 C5:1 | Ab4:4 | G4:3 Eb5:1 | F5:4 | Ab5:2 F5:2 | G5:3 Eb5:1 | C5:2 Eb5:2 | D5:4', up=-12, gain=.24, hard=.5, wet=.4)
    danger(56, hope, 2)
    s.tune(strings, 56, height, gain=.18, hard=.4, wet=.5)
    # somebody wants to be born
    quiet(64, news)
    s.chords(choir, 64, news, 67, 3, gain=.09, wet=.7)
    quiet(72, news, 1)
    s.tune(flute, 72, 'Eb5:2 C6:2 | Bb5:3 G5:1 | Ab5:2 Eb5:2 | G5:4 | F5:2 Ab5:2 | C6:3 Ab5:1 | Bb5:2 F5:2 | D5:4', gain=.2, wet=.6)
    s.chords(strings, 72, news, 67, 3, gain=.07, hard=.1, wet=.5)
    # down is a planet
    danger(80, fear, 0)
    danger(88, fire, 1)
    s.tune(strings, 88, 'G5:3 Eb5:1 | F5:2 Db5:2 | Eb5:2 G5:2 | Ab5:4 | Ab5:3 F5:1 | G5:2 Eb5:2 | C6:2 Ab5:2 | B5:4', gain=.17, hard=.3, wet=.5)
    danger(96, hope, 2)
    s.tune(brass, 96, courage, up=-12, gain=.26, hard=.6, wet=.4)
    danger(104, hope, 2)
    s.tune(strings, 104, height, gain=.19, hard=.5, wet=.5)
    s.tune(brass, 104, courage, up=-12, gain=.2, hard=.5, wet=.4)
    # the best crew that a captain ever had
    quiet(112, run, 1)
    s.tune(strings, 112, kettle, up=-12, gain=.17, hard=.2, wet=.6)
    quiet(120, run_end, 1)
    s.tune(flute, 120, kettle_end, gain=.19, wet=.7)
    s.chords(choir, 120, run_end, 66, 3, gain=.08, wet=.6)
    quiet(128, run_end)
    return s.mixed(2.6, 4000)


@piece('tutorial1.mp3', -20)
def first_light():
    s = Score(100, 40, seed=7)
    calm, rise = 'F C/E Dm7 Bb F C Bb C', 'Dm7 Bb F C Gm7 Bb C C'
    for bar, chords, heat in ((0, calm, 0), (8, calm, 1), (16, rise, 2), (24, calm, 2), (32, calm, 0)):
        s.chords(pad, bar, chords, 62, 4, gain=.16, hard=.5, wet=.5)
        s.bass(bar, chords, 'x---' if not heat else 'x--x-x--', 1 if not heat else .5, gain=.22, hard=.3)
        s.arpeggio(pluck, bar, chords, '02132123', .5, 74, 4, echo=.35, gain=.08, wet=.45)
        if heat:
            s.beat_of(kick, bar, 8, 'X... .... X... ....', gain=.25, wet=.05)
            s.beat_of(shaker, bar, 8, 'x.X. x.X. x.X. x.X.', gain=.1)
        if heat > 1:
            s.beat_of(drum, bar, 8, 'X... ..x. x... ..x.', note=41, gain=.17, wet=.4)
            s.chords(choir, bar, chords, 67, 3, gain=.09, wet=.6)
    s.tune(flute, 8, 'C5:2 F5:2 | G5:3 E5:1 | F5:2 A5:2 | D5:4 | C5:2 F5:2 | G5:2 C6:2 | Bb5:2 F5:2 | G5:4', gain=.2, wet=.6)
    s.tune(strings, 16, 'A5:3 F5:1 | D5:2 F5:2 | A5:2 C6:2 | G5:4 | Bb5:3 G5:1 | F5:2 D5:2 | E5:2 G5:2 | C6:4', gain=.19, hard=.4, wet=.5)
    s.tune(lead, 24, 'C6:2 A5:2 | G5:3 E5:1 | F5:2 A5:2 | Bb5:4 | A5:2 F5:2 | G5:2 E5:2 | F5:2 D5:2 | E5:4', gain=.22, wet=.5)
    return s.mixed(2.6, 4600)


@piece('battle_win.mp3', -18)
def fanfare():
    """Once, with an end."""
    s = Score(112, 6, seed=9)
    s.tune(brass, 0, 'C5:.5 C5:.25 C5:.25 F5:1.5 E5:.5 | F5:.5 G5:.5 A5:3', gain=.35, hard=.8, wet=.35)
    s.tune(brass, 0, 'A4:.5 A4:.25 A4:.25 C5:1.5 C5:.5 | D5:.5 D5:.5 F5:3', gain=.3, hard=.7, wet=.35)
    s.tune(strings, 0, '-:1 F4:2 G4:1 | A4:4', gain=.2, hard=.5, wet=.4)
    s.chords(choir, 1, 'F', 69, 4, gain=.16, wet=.5)
    s.arpeggio(bell, 1, 'F', '--012345', .25, 88, 6, gain=.09, wet=.6)
    s.play(drum, 36, 0, gain=.4)
    s.play(drum, 41, 5, gain=.45)
    s.play(cymbal, 60, 5, gain=.25)
    s.play(bass, 41, 1, 3, gain=.35)
    s.play(bass, 41, 5, 3, gain=.35)
    x = s.mixed(2.4, 5200)
    end = int(7.2 * RATE)
    return x[:end] * np.interp(np.arange(end), (0, end - 2.5 * RATE, end), (1, 1, 0))[:, None] ** 2
