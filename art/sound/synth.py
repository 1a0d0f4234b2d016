"""Waves, noises, envelopes and rooms: what every sound is built from. Mono arrays until `room` makes them stereo."""
import functools
import os
import subprocess
import tempfile
import wave

import numpy as np
from scipy import signal

RATE = 44100


def seconds(d):
    return np.arange(int(d * RATE)) / RATE


def line(length, *points):
    """A curve through (share of the length, value)."""
    n = length if isinstance(length, int) else len(length)
    return np.interp(np.linspace(0, 1, n), [p[0] for p in points], [p[1] for p in points])


def swell(length, attack, fall=4.0):
    """Rises within `attack` seconds, then falls; the larger `fall`, the faster."""
    t = np.arange(length if isinstance(length, int) else len(length)) / RATE
    rise = np.clip(t / max(attack, 1e-4), 0, 1)
    return rise * rise * (3 - 2 * rise) * np.exp(-np.maximum(t - attack, 0) * fall)


# ---------------------------------------------------------------- waves
def sine(freq, length, phase=0.0):
    return np.sin(2 * np.pi * (np.cumsum(np.broadcast_to(freq, length)) / RATE + phase))


@functools.lru_cache(maxsize=None)
def _table(shape, harmonics):
    """One turn of a wave without anything above its highest harmonic."""
    n = np.arange(2048) / 2048
    k = np.arange(1, harmonics + 1)
    level = {'saw': 1 / k, 'square': (k % 2) / k, 'soft': 1 / k ** 2, 'reed': (k % 2 + .35) / k ** 1.3,
             'organ': np.isin(k, (1, 2, 3, 4, 6, 8)) / k ** .7, 'glass': np.isin(k, (1, 3, 7)) / k ** 1.2}[shape]
    wave_ = (level[:, None] * np.sin(2 * np.pi * k[:, None] * n)).sum(0)
    return np.append(wave_, wave_[0]) / np.abs(wave_).max()


def tone(shape, freq, length, bright=8000.0, phase=0.0):
    """bright: nothing above this frequency."""
    freq = np.broadcast_to(freq, length)
    harmonics = int(np.clip(min(bright, RATE * .42) / max(freq.max(), 1), 1, 160))
    at = ((np.cumsum(freq) / RATE + phase) % 1) * 2048
    whole = at.astype(int)
    table = _table(shape, harmonics)
    return table[whole] + (table[whole + 1] - table[whole]) * (at - whole)


def noise(length, seed=0):
    return np.random.default_rng(seed).standard_normal(length if isinstance(length, int) else len(length)) * .3


# ---------------------------------------------------------------- filters
def band(x, low=None, high=None, order=2):
    """Keeps what lies between two frequencies; either may be left out."""
    if low and high:
        sos = signal.butter(order, (low, high), 'band', fs=RATE, output='sos')
    else:
        sos = signal.butter(order, low or high, 'high' if low else 'low', fs=RATE, output='sos')
    return signal.sosfilt(sos, x, axis=0)


def sweep(x, centre, width=.5):
    """A band that moves: centre in Hz over time, width in octaves."""
    size, hop = 1024, 256
    window = np.hanning(size)
    padded = np.pad(x, (size, size))
    freqs = np.log2(np.maximum(np.fft.rfftfreq(size, 1 / RATE), 20))
    out = np.zeros_like(padded)
    for at in range(0, len(padded) - size, hop):
        middle = centre[int(np.clip(at - size / 2, 0, len(x) - 1))] if np.ndim(centre) else centre
        gain = np.exp(-((freqs - np.log2(middle)) / width) ** 2)
        out[at:at + size] += np.fft.irfft(np.fft.rfft(padded[at:at + size] * window) * gain) * window
    return out[size:-size] / (.375 * size / hop)


def warm(x, drive=2.0):
    return np.tanh(x * drive) / np.tanh(drive)


# ---------------------------------------------------------------- space
def mix(*layers):
    """Sums layers of different lengths; (seconds, layer) begins later."""
    placed = [(int(l[0] * RATE), l[1]) if isinstance(l, tuple) else (0, l) for l in layers]
    out = np.zeros(max(at + len(x) for at, x in placed))
    for at, x in placed:
        out[at:at + len(x)] += x
    return out


@functools.lru_cache(maxsize=None)
def _echoes(length, dark, seed):
    n = int(length * RATE)
    r = np.random.default_rng(seed).standard_normal((n, 2))
    r = signal.sosfilt(signal.butter(1, (180, dark), 'band', fs=RATE, output='sos'), r, axis=0)
    r *= np.exp(-np.arange(n) / RATE * 6.9 / length)[:, None]
    r[:int(.012 * RATE)] *= .15
    return r / np.sqrt((r ** 2).sum(0))


def room(x, length=.8, wet=.2, dark=6000.0, seed=1):
    """Mono or stereo into a room; its tail is kept."""
    if x.ndim == 1:
        x = np.stack([x, x], 1)
    echo = np.stack([signal.fftconvolve(x[:, k], _echoes(length, dark, seed)[:, k]) for k in (0, 1)], 1)
    echo[:len(x)] += x * (1 - wet) / max(wet, 1e-6)
    return echo * wet


def wide(x, pan):
    """pan from -1 to 1, may move."""
    pan = np.broadcast_to(pan, len(x))
    return np.stack([x * np.sqrt((1 - pan) / 2), x * np.sqrt((1 + pan) / 2)], 1) * np.sqrt(2)


def midi(note):
    return 440 * 2 ** ((np.asarray(note) - 69) / 12)


# ---------------------------------------------------------------- voice
def speak(text, who='slt', speed=1.0, pitch=1.0):
    """A spoken sentence by flite, at our rate. pitch changes length too, so speed makes up for it."""
    with tempfile.TemporaryDirectory() as folder:
        path = os.path.join(folder, 'a.wav')
        subprocess.run(['flite', '-voice', who, '--setf', f'duration_stretch={pitch / speed}', '-t', text, '-o', path], check=True)
        with wave.open(path) as w:
            rate, x = w.getframerate(), np.frombuffer(w.readframes(w.getnframes()), '<i2') / 32768
    x = signal.resample_poly(x, RATE, int(rate * pitch))
    loud = np.nonzero(np.abs(x) > .02)[0]
    return x[max(0, loud[0] - 400):loud[-1] + 2000]


# ---------------------------------------------------------------- loudness
def loudness(x):
    """In LUFS as broadcasting measures it: what is quiet does not count. Short sounds are taken as a whole."""
    if x.ndim == 1:
        x = np.stack([x, x], 1)
    shelf = signal.lfilter([1.53512485958697, -2.69169618940638, 1.19839281085285], [1, -1.69065929318241, .73248077421585], x, axis=0)
    heard = signal.lfilter([1, -2, 1], [1, -1.99004745483398, .99007225036621], shelf, axis=0)
    size = min(int(.4 * RATE), len(x))
    power = np.array([(heard[i:i + size] ** 2).mean(0).sum() for i in range(0, len(x) - size + 1, max(1, size // 4))]) + 1e-12
    level = lambda p: -.691 + 10 * np.log10(p.mean())
    kept = power[-.691 + 10 * np.log10(power) > -70]
    if not len(kept):
        return -70.0
    kept = kept[-.691 + 10 * np.log10(kept) > level(kept) - 10]
    return float(level(kept))
