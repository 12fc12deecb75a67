#!/usr/bin/python3
"""rings.py: plays the phone's rings into ../phone/resource.

A ring is a loop: what still sounds at its end goes on at its beginning. Notes are sums of decaying sines, none of them
above what a telephone carries."""
from pathlib import Path
from subprocess import run

import numpy as np

SYSDATA = Path(__file__).resolve().parent.parent / 'phone/resource/sysdata'
RATE, HIGHEST = 8000, 3600

# Overtones as (multiple of the note, level, seconds until it has faded to a third).
MARIMBA = (1, 1, .28), (2, .12, .16), (3.93, .30, .07), (9.2, .08, .02)
GLASS = (1, 1, .75), (2, .34, .5), (2.76, .20, .3), (4.1, .10, .16)
HARP = (1, 1, .55), (2, .55, .34), (3, .30, .22), (4, .16, .15), (5, .09, .1), (6, .05, .07)
PIANO = (1, 1, .60), (2, .42, .42), (3, .20, .30), (4, .11, .2), (5, .05, .12), (7, .03, .05)
GONG = (1, 1, .30), (1.51, .55, .24), (2.03, .50, .20), (2.64, .35, .14), (3.17, .25, .1)
REED = (1, 1, 9), (2, .30, 9), (3, .22, 9), (5, .07, 9)


def pitch(name):                                # "A4" is 440 Hz, "Bb" and "F#" are semitones
    step = 'C D EF G A B'.index(name[0]) + name.count('#') - name.count('b')
    return 440 * 2 ** ((step - 9) / 12 + int(name[-1]) - 4)


class Loop:
    def __init__(self, seconds):
        self.sound = np.zeros(int(seconds * RATE))

    def play(self, instrument, start, note, level=1.0, length=None, attack=.004, release=.03):
        hertz = pitch(note) if isinstance(note, str) else note
        seconds = length or 6 * max(fade for _, _, fade in instrument)
        time = np.arange(int(seconds * RATE)) / RATE
        tone = sum(part * np.exp(-time / fade) * np.sin(2 * np.pi * hertz * multiple * time)
                   for multiple, part, fade in instrument if hertz * multiple < HIGHEST)
        tone *= level * np.minimum(time / attack, 1) * np.clip((seconds - time) / release, 0, 1)
        np.add.at(self.sound, (int(start * RATE) + np.arange(len(tone))) % len(self.sound), tone)

    def melody(self, instrument, beat, text, start=0.0, level=1.0):     # a note or "-" for each beat; "+" joins a chord
        for place, notes in enumerate(text.split()):
            for note in notes.split('+') if notes != '-' else ():
                self.play(instrument, start + place * beat, note, level)


def office(*times):                             # two quickly alternating tones; times: seconds on, off, on, off ...
    loop, start = Loop(sum(times)), 0
    for on, off in zip(times[::2], times[1::2]):
        for turn in range(round(on / .05)):
            loop.play(REED, start + turn * .05, ('E5', 'G#5')[turn % 2], 1 - .3 * turn * .05 / on, .056, .006, .008)
        start += on + off
    return loop


def bell():                                     # a clapper between two gongs
    loop = Loop(4.5)
    for stroke in range(40):
        loop.play(GONG, stroke * .045, (1010, 1270)[stroke % 2], .55 + .45 * min(stroke, 6) / 6, attack=.001)
    return loop


def marimba():
    loop = Loop(4.2)
    loop.melody(MARIMBA, .15, 'G4 D5 B5 D5 G5 D5 B5 - A4 E5 C6 E5 A5 E5 C6+E5 - - -')
    loop.melody(MARIMBA, .15, 'G4 - - - - - - - A4 - - - - - A4', level=.5)
    return loop


def glass():
    loop = Loop(4.8)
    loop.melody(GLASS, .2, 'E6 B5 G#5 E5 - F#5 B5 - C#6 A5 E5 - G#5+E6 - - -', level=.8)
    return loop


def harp():
    loop = Loop(4.4)
    loop.melody(HARP, .09, 'F4 A4 C5 E5 G5 A5 C6 E6 - - - - - - E4 G4 Bb4 D5 F5 A5 C6 D6')
    return loop


def piano():
    loop = Loop(4.8)
    loop.melody(PIANO, .2, 'A5 - E5 F#5 - C#5 D5 - E5 F#5 A5 - B5 - A5')
    loop.melody(PIANO, .2, 'D4+A4 - - - - F#4 - - G4+B4 - - - A4 - -', level=.45)
    return loop


def pulse():                                    # two soft calls, one answering the other
    loop = Loop(3.6)
    for start, notes in ((0, ('C5', 'G5')), (.22, ('C5', 'G5')), (.9, ('Eb5', 'Bb5')), (1.12, ('F5', 'C6'))):
        for note in notes:
            loop.play(REED, start, note, .6, .17, .015, .09)
    return loop


RINGS = {
    'sound/Ring1': office(.7, .3, .7, 2.3), 'sound/Ring2': bell(), 'sound/Ring3': marimba(), 'sound/Ring4': glass(),
    'sound/Ring5': harp(), 'sound/Ring6': piano(), 'sound/Ring7': pulse(), 'sound/Silent': Loop(1),
    # Distinctive rings, with the cadences that exchanges use.
    'ring/Bellcore-dr1': office(2, 4), 'ring/Bellcore-dr2': office(.8, .4, .8, 4), 'ring/Bellcore-dr3': office(.4, .2, .4, .2, .8, 4),
    'ring/Bellcore-dr4': office(.3, .2, 1, .2, .3, 4), 'ring/Bellcore-dr5': office(.5, 5.5),
}


def save(path, sound):
    peak = np.abs(sound).max()
    if peak:                                    # a little louder in the quiet parts, and never at the limit
        sound = np.tanh(.8 * sound / peak) / np.tanh(.8) * .85
    path.parent.mkdir(parents=True, exist_ok=True)
    run(['sox', '-D', '-t', 's16', '-r', str(RATE), '-c', '1', '-', '-e', 'mu-law', path],
        input=(sound * 32767).astype('<i2').tobytes(), check=True)


if __name__ == '__main__':
    for name, ring in RINGS.items():
        save(SYSDATA / f'{name}.wav', ring.sound)
