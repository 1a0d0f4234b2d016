"""Instruments and the score that they play from. A score is a ring: what rings on past its end is heard at its beginning,
so a piece loops without a seam.

Notes are written 'D5:2 F#5:1 -:1', name and length in beats; chords 'D A/C# Bm7 G', one a bar.
"""
import functools
import re

import numpy as np
from scipy.fft import irfft, next_fast_len, rfft

from synth import RATE, _echoes, band, line, midi, noise, seconds, sweep, swell, tone, warm, wide

NAMES = dict(C=0, D=2, E=4, F=5, G=7, A=9, B=11)
KINDS = {'': (0, 4, 7), 'm': (0, 3, 7), '7': (0, 4, 7, 10), 'm7': (0, 3, 7, 10), 'maj7': (0, 4, 7, 11), 'm9': (0, 3, 7, 10, 14), 'add9': (0, 4, 7, 14),
         'sus4': (0, 5, 7), 'sus2': (0, 2, 7), '5': (0, 7, 12), 'dim': (0, 3, 6), '6': (0, 4, 7, 9), 'maj9': (0, 4, 7, 11, 14)}


def pitch(name):
    letter, sharp, octave = re.fullmatch(r'([A-G])([#b]?)(\d?)', name).groups()
    return NAMES[letter] + {'#': 1, 'b': -1, '': 0}[sharp] + 12 * (int(octave or 3) + 1)


class Chord:
    def __init__(self, text):
        name, _, low = text.partition('/')
        root, kind = re.fullmatch(r'([A-G][#b]?)(.*)', name).groups()
        self.root = pitch(root) % 12
        self.steps = KINDS[kind]
        self.low = (pitch(low) if low else pitch(root)) % 12

    def near(self, middle, count=4):
        """Its notes closest to a pitch, so that voices move little from chord to chord."""
        notes = sorted((n for n in range(middle - 14, middle + 15) if (n - self.root) % 12 in {s % 12 for s in self.steps}), key=lambda n: abs(n - middle))
        return sorted(notes[:count])


# ---------------------------------------------------------------- instruments: pitch, seconds, how hard -> stereo
def _voices(shape, note, n, bright, cents, attack, release, vibrato=0.0):
    """Several players of one part, spread over the room."""
    t = np.arange(n) / RATE
    shake = 1 + vibrato * .004 * np.sin(2 * np.pi * 5.3 * t) * np.clip((t - .25) * 3, 0, 1)
    out = np.zeros((n, 2))
    for i, c in enumerate(cents):
        x = tone(shape, float(midi(note + c / 100)) * shake, n, bright, i * .37 + note * .113)
        out += wide(x, (i / max(1, len(cents) - 1) - .5) * 1.3)
    edge = np.clip(t / attack, 0, 1) ** 1.5 * np.clip((n / RATE - t) / release, 0, 1) ** 1.5
    return out * edge[:, None] / len(cents)


def pad(note, length, hard):
    n = int((length + 1.4) * RATE)
    x = _voices('saw', note, n, 700 + 900 * hard, (-9, -3, 4, 10), .9, 1.6)
    return x + .5 * _voices('soft', note + 12, n, 3000, (-6, 6), 1.4, 1.6)


def strings(note, length, hard):
    return _voices('saw', note, int((length + .25) * RATE), 1800 + 2600 * hard, (-8, 0, 7), .09, .3, 1)


def choir(note, length, hard):
    n = int((length + .8) * RATE)
    x = _voices('saw', note, n, 5000, (-11, -4, 5, 12), .35, .9, 1.4)
    return (band(x, 420, 900, 1) + .55 * band(x, 950, 1400, 1) + .25 * band(x, 2300, 3100, 1)) * 1.6


def brass(note, length, hard):
    n = int((length + .18) * RATE)
    open_ = np.clip(line(n, (0, 0), (min(.9, .09 / (n / RATE)), 1), (1, .45)), 0, 1)[:, None]
    dark, bright = (_voices('saw', note, n, b, (-6, 0, 6), .045, .2, .6) for b in (900, 2200 + 2800 * hard))
    return dark * (1 - open_) + bright * open_


def lead(note, length, hard):
    n = int((length + .35) * RATE)
    return .75 * _voices('soft', note, n, 4000, (-3, 3), .05, .4, 1.5) + .25 * _voices('reed', note, n, 2600, (0,), .07, .4, 1.5)


def flute(note, length, hard):
    n = int((length + .25) * RATE)
    breath = band(noise(n, note), float(midi(note)) * .9, float(midi(note)) * 2.4, 1) * swell(n, .03, 9) * .5
    return _voices('soft', note, n, 2200, (0, 2), .06, .3, 1.6) + wide(breath, 0)


def pluck(note, length, hard):
    n = int(1.1 * RATE)
    t = np.arange(n) / RATE
    x = tone('saw', float(midi(note)), n, 3000 + 4000 * hard) * np.exp(-t * 11) * .5 + tone('soft', float(midi(note)), n, 2500) * np.exp(-t * 4.5) * .8
    return wide(x * np.clip(t * 400, 0, 1) * np.clip((1.1 - t) * 6, 0, 1), 0)


def bell(note, length, hard):
    t = seconds(3.2)
    f = float(midi(note))
    x = sum(a * np.sin(2 * np.pi * f * r * t) * np.exp(-t * d) for r, a, d in ((1, 1, 1.5), (2.004, .5, 2.4), (3.01, .28, 4), (4.2, .16, 6), (5.43, .1, 9)))
    return wide(x * np.clip(t * 300, 0, 1) * np.clip((3.2 - t) * 4, 0, 1) * .5, 0)


def bass(note, length, hard):
    n = int((length + .06) * RATE)
    t = np.arange(n) / RATE
    f = float(midi(note))
    x = np.sin(2 * np.pi * f * t) + .45 * tone('saw', f, n, 500 + 900 * hard) * np.exp(-t * 2.2)
    return wide(warm(x * .8, 1.6) * np.clip(t * 150, 0, 1) * np.clip((n / RATE - t) * 25, 0, 1), 0)


def spiccato(note, length, hard):
    """Short strokes of the strings: what drives a battle."""
    n = int(.32 * RATE)
    return _voices('saw', note, n, 2200 + 3000 * hard, (-7, 0, 8), .008, .06) * np.exp(-np.arange(n) / RATE * 9)[:, None]


def kick(note, length, hard):
    t = seconds(.42)
    x = np.sin(2 * np.pi * np.cumsum(47 + 130 * np.exp(-t * 38)) / RATE) * np.exp(-t * 8.5) + band(noise(len(t), 1), 2000, 6000) * np.exp(-t * 160) * .6
    return wide(warm(x * 1.3, 1.5), 0)


def snare(note, length, hard):
    t = seconds(.34)
    x = band(noise(len(t), 2), 1100, 8500) * np.exp(-t * 15) * 1.5 + np.sin(2 * np.pi * 187 * t) * np.exp(-t * 24) * .55
    return wide(x, .05)


def hat(note, length, hard):
    t = seconds(.12)
    return wide(band(noise(len(t), 3 + int(hard * 5)), 7200, 15000) * np.exp(-t * (75 - 35 * hard)) * 1.2, .3)


def shaker(note, length, hard):
    t = seconds(.14)
    return wide(band(noise(len(t), 8), 4200, 11000) * np.clip(t / .035, 0, 1) * np.exp(-t * 38) * .9, -.35)


def drum(note, length, hard):
    """A great drum, tuned."""
    t = seconds(1.3)
    f = float(midi(note))
    x = np.sin(2 * np.pi * np.cumsum(f * (1 + .7 * np.exp(-t * 30))) / RATE) * np.exp(-t * 5) + band(noise(len(t), 5), 90, 900) * np.exp(-t * 18) * 1.2
    return wide(warm(x, 1.6) * np.clip(t * 500, 0, 1), 0)


def cymbal(note, length, hard):
    t = seconds(2.6)
    return np.stack([band(noise(len(t), s), 3200, 13000) * np.exp(-t * 2) * np.clip(t * 200, 0, 1) for s in (11, 12)], 1) * .8


def riser(note, length, hard):
    """Leads into the next part: its end is the beat."""
    n = int(length * RATE)
    return np.stack([sweep(noise(n, s), line(n, (0, 350), (1, 7000)), .7) * line(n, (0, 0), (.97, 1), (1, 0)) ** 2 for s in (21, 22)], 1)


def air(note, length, hard):
    """A breath of light high above everything."""
    n = int(length * RATE)
    return np.stack([sweep(noise(n, s), line(n, (0, 4200), (.5, 8200), (1, 5200)), .35) * line(n, (0, 0), (.45, 1), (1, 0)) ** 2 for s in (31, 32)], 1)


# how much louder each must be for the gains in a score to mean the same to the ear, in dB
LEVEL = {pluck: 7, bell: 12, spiccato: 14, snare: 12, hat: 16, shaker: 20, cymbal: 16, riser: 18, bass: -6, pad: -3, air: 8}


@functools.lru_cache(maxsize=4000)
def _sound(player, note, length, hard):
    return (player(note, length, hard) * 10 ** (LEVEL.get(player, 0) / 20)).astype(np.float32)


# ---------------------------------------------------------------- the score
class Score:
    def __init__(self, bpm, bars, meter=4, seed=1):
        self.beat, self.meter, self.bars = 60 / bpm, meter, bars
        self.length = next_fast_len(round(bars * meter * self.beat * RATE))     # a few samples more: far faster to transform
        self.dry, self.wet = np.zeros((self.length, 2)), np.zeros((self.length, 2))
        self.luck = np.random.default_rng(seed)

    def play(self, player, note, at, length=1.0, hard=.6, gain=1.0, pan=0.0, wet=.25, loose=.0):
        """at: in beats from the beginning of the piece."""
        x = _sound(player, note, round(length * self.beat, 3), round(hard, 1))
        start = int((at * self.beat + loose * self.luck.normal()) * RATE)
        for k, side in enumerate((min(1, 1 - pan), min(1, 1 + pan))):
            part = x[:, k] * gain * side
            at_ = start % self.length
            while len(part):                           # past the end it goes on at the beginning
                room = min(len(part), self.length - at_)
                self.dry[at_:at_ + room, k] += part[:room]
                self.wet[at_:at_ + room, k] += part[:room] * wet
                part, at_ = part[room:], 0

    # ---- ways to write
    def tune(self, player, bar, text, **how):
        at = bar * self.meter
        for word in text.replace('|', ' ').split():
            name, _, length = word.partition(':')
            length = float(length or 1)
            if name != '-':
                self.play(player, pitch(name) + how.get('up', 0), at, length * .97, **{k: v for k, v in how.items() if k != 'up'})
            at += length

    def chords(self, player, bar, text, middle=60, count=4, each=1, **how):
        """Held chords; `each`: bars a chord."""
        for i, name in enumerate(text.split()):
            for k, note in enumerate(Chord(name).near(middle, count)):
                self.play(player, note, (bar + i * each) * self.meter, each * self.meter, pan=(k - count / 2) * .12, **how)

    def arpeggio(self, player, bar, text, order='02132123', step=.5, middle=72, count=4, each=1, echo=0.0, **how):
        """Runs over the notes of each chord; order: which note each step plays, '-' for none."""
        gain = how.pop('gain', 1.0)
        for i, name in enumerate(text.split()):
            notes = Chord(name).near(middle, count)
            for s in range(int(each * self.meter / step)):
                key = order[s % len(order)]
                if key == '-':
                    continue
                at = (bar + i * each) * self.meter + s * step
                pan = .45 * np.sin(s * 1.9)
                self.play(player, notes[int(key) % len(notes)], at, step, gain=gain * (1 if s % 4 == 0 else .78), pan=pan, loose=.003, **how)
                for n in range(1, 4 if echo else 1):
                    self.play(player, notes[int(key) % len(notes)], at + n * .75, step, gain=gain * echo ** n, pan=pan * (-1) ** n, **how)

    def bass(self, bar, text, rhythm='x---', step=1.0, player=bass, low=36, each=1, **how):
        """x plays the chord's low note, o the octave, 5 the fifth, - holds."""
        for i, name in enumerate(text.split()):
            root = low + (Chord(name).low - low) % 12
            steps = int(each * self.meter / step)
            for s in range(steps):
                key = rhythm[s % len(rhythm)]
                if key in 'xo5':
                    hold = 1
                    while s + hold < steps and rhythm[(s + hold) % len(rhythm)] == '-':
                        hold += 1
                    self.play(player, root + {'x': 0, 'o': 12, '5': 7}[key], (bar + i * each) * self.meter + s * step, hold * step * .95, wet=how.get('wet', .04), **{k: v for k, v in how.items() if k != 'wet'})

    def beat_of(self, player, bar, bars, pattern, note=36, gain=1.0, **how):
        """A pattern of sixteenths a bar, repeated; capitals are accents."""
        for b in range(bars):
            for s, key in enumerate(pattern.replace(' ', '')):
                if key != '.':
                    at = (bar + b) * self.meter + s * self.meter / len(pattern.replace(' ', '')) * 1.0
                    self.play(player, note, at, .25, .9 if key.isupper() else .4, gain * (1 if key.isupper() else .55), loose=.002, **how)

    def mixed(self, length=2.6, dark=4200.0, wet=1.0):
        """The room is a ring, too."""
        echo = np.zeros((self.length, 2))
        answer = _echoes(length, dark, 5)
        answer = np.pad(answer, ((0, max(0, self.length - len(answer))), (0, 0)))[:self.length]
        for k in (0, 1):
            echo[:, k] = irfft(rfft(self.wet[:, k]) * rfft(answer[:, k]), self.length)
        both = self.dry + echo * wet
        spectrum = rfft(both, axis=0)
        freqs = np.fft.rfftfreq(self.length, 1 / RATE)
        gain = 1 / np.sqrt(1 + (28 / np.maximum(freqs, 1)) ** 6)     # nothing below what a phone or a headphone can do
        return irfft(spectrum * gain[:, None], self.length, axis=0)
