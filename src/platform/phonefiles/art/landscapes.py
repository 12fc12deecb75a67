#!/usr/bin/python3
"""landscapes.py: paints the wallpapers and photos into ../phone/resource.

A painting is a stack of layers on a canvas of floating-point colours, three times the size of the phone's screen.
Places and sizes are shares of the canvas: (0, 0) is its upper left corner, (1, 1) its lower right one."""
from math import pi
from pathlib import Path

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

RESOURCE = Path(__file__).resolve().parent.parent / 'phone/resource'
WIDTH, HEIGHT, SCALE = 480, 272, 3
COLUMNS, ROWS = WIDTH * SCALE, HEIGHT * SCALE
X = np.linspace(0, 1, COLUMNS)[None, :]
Y = np.linspace(0, 1, ROWS)[:, None]
ASPECT = WIDTH / HEIGHT


def colour(text):
    return np.array([int(text[i:i + 2], 16) / 255 for i in (1, 3, 5)])


def smooth(value, low=0, high=1):
    share = np.clip((value - low) / (high - low), 0, 1)
    return share * share * (3 - 2 * share)


def noise(seed, waves, x=X):                    # a smooth line between -1 and 1 with so many waves across the canvas
    knots = np.random.default_rng(seed).uniform(-1, 1, int(waves) + 4)
    place = np.clip(x, 0, 1) * waves
    first = place.astype(int)
    return knots[first] + (knots[first + 1] - knots[first]) * smooth(place - first)


def ridge(seed, top, height, waves=3, rough=.5, octaves=7):
    return top - height * sum(rough ** i * noise(seed + i, waves * 2 ** i) for i in range(octaves))


class Canvas:
    def __init__(self, *stops):                 # (share of the height, colour), from top to bottom
        places, colours = zip(*stops)
        sky = np.stack([np.interp(Y[:, 0], places, [colour(c)[i] for c in colours]) for i in range(3)], -1)
        self.pixels = np.repeat(sky[:, None, :], COLUMNS, 1)

    def paint(self, cover, shade):              # cover: 0 to 1; shade: a colour or a picture
        shade = colour(shade) if isinstance(shade, str) else shade
        self.pixels += (shade - self.pixels) * (cover * np.ones((ROWS, COLUMNS)))[..., None]

    def glow(self, x, y, size, shade, strength=1.0):
        distance = np.hypot((X - x) * ASPECT, Y - y) / size
        self.pixels += np.exp(-distance * distance)[..., None] * colour(shade) * strength

    def disc(self, x, y, size, shade):
        self.paint(smooth(size - np.hypot((X - x) * ASPECT, Y - y), 0, .004), shade)

    def stars(self, seed, count, lowest):
        random = np.random.default_rng(seed)
        for x, y, light in zip(random.uniform(0, 1, count), random.uniform(0, lowest, count), random.uniform(.1, 1, count) ** 3):
            row, column = int(y * ROWS), int(x * (COLUMNS - 3))
            self.pixels[row:row + 2 + (light > .5), column:column + 2 + (light > .5)] += light * (1 - y / lowest) * .9

    def hill(self, line, near, far, depth=.35): # the colour goes from near at the ridge to far, as in mist
        span = COLUMNS // 6                         # mist does not follow each rock
        calm = np.convolve(np.pad(line[0], span // 2, 'edge'), np.hanning(span) / np.hanning(span).sum(), 'same')
        share = smooth(Y - calm[None, span // 2:span // 2 + COLUMNS], 0, depth)[..., None]
        self.paint(Y > line, colour(near) * (1 - share) + colour(far) * share)

    def shapes(self, draw, shade, blur=0):      # draw(pen, place) draws white shapes
        mask = Image.new('L', (COLUMNS, ROWS))
        draw(ImageDraw.Draw(mask))
        self.paint(np.asarray(mask.filter(ImageFilter.GaussianBlur(blur))) / 255, shade)

    def mirror(self, horizon, shade, strength=.35, ripple=.004):
        depth = (Y - horizon) / (1 - horizon)
        sway = ripple * np.sin(90 * pi * np.clip(depth, 0, 1) ** .55) * (0.3 + depth) + ripple * noise(5, 60, Y) * depth
        source = np.clip(((2 * horizon - Y + sway) * ROWS).astype(int), 0, int(horizon * ROWS) - 1) * np.ones((1, COLUMNS), int)
        columns = np.clip((X + sway * 2) * COLUMNS, 0, COLUMNS - 1).astype(int)
        picture = self.pixels[source, columns]
        self.paint(Y >= horizon, picture * (1 - strength) + colour(shade) * strength)

    def save(self, path):
        path.parent.mkdir(parents=True, exist_ok=True)
        small = np.clip(self.pixels, 0, 1).reshape(HEIGHT, SCALE, WIDTH, SCALE, 3).mean((1, 3)) * 255
        grain = np.random.default_rng(1).uniform(-.9, .9, (HEIGHT, WIDTH, 1))       # keeps wide gradients free of steps
        Image.fromarray(np.clip(small + grain + .5, 0, 255).astype('uint8')).save(path, quality=90, optimize=True)


def spruces(seed, ground, height, count):       # a row of trees that stand on the line "ground"
    def draw(pen):
        random = np.random.default_rng(seed)
        for x in np.sort(random.uniform(-.02, 1.02, count)):
            column = int(np.clip(x, 0, .999) * COLUMNS)
            foot, size = ground[0, column], height * random.uniform(.45, 1)
            branches = 7
            left, right = [], []
            for i in range(branches):
                wide = size * (.03 + .17 * (i + 1) / branches) * random.uniform(.85, 1.15) / ASPECT
                low, high = foot - size * (1 - (i + 1.25) / (branches + 1)), foot - size * (1 - (i + .9) / (branches + 1))
                left += [(x - wide, low), (x - wide * .45, high)]
                right += [(x + wide, low), (x + wide * .45, high)]
            outline = [(x, foot - size)] + right + [(x, foot + .02)] + left[::-1]
            pen.polygon([(a * COLUMNS, b * ROWS) for a, b in outline], fill=255)
    return draw


def evening():
    canvas = Canvas((0, '#0b1522'), (.35, '#16304a'), (.58, '#3b6480'), (.72, '#c39a7c'))
    canvas.stars(3, 420, .5)
    canvas.glow(.66, .68, .28, '#f0b07a', .38)
    for seed, top, height, near, far in ((10, .62, .07, '#4d6e86', '#8d8f92'), (22, .69, .08, '#34566e', '#5f7c8c'),
                                         (31, .77, .08, '#213f55', '#3f6075'), (47, .86, .08, '#142a3b', '#26465a'),
                                         (58, .96, .07, '#0b1926', '#132a3a')):
        canvas.hill(ridge(seed, top, height), near, far, .16)
    return canvas


def lake():
    canvas = Canvas((0, '#6e8fb5'), (.25, '#b9b4c6'), (.45, '#f3c9b1'), (.62, '#fbe3c4'))
    canvas.glow(.3, .52, .3, '#ffd9a8', .3)
    canvas.hill(ridge(4, .36, .16, 3, .5), '#8c93b0', '#e0c1bd', .26)
    canvas.hill(ridge(16, .45, .14, 4, .5), '#626f94', '#b3a3b3', .2)
    canvas.hill(ridge(71, .54, .06, 3, .45), '#3d4e70', '#7f7f99', .12)
    shore = ridge(90, .605, .012, 5)
    canvas.shapes(spruces(7, shore, .1, 150), '#22324a')
    canvas.paint(Y > shore, '#22324a')
    canvas.mirror(.62, '#3c5a7c', .22)
    canvas.glow(.3, .63, .2, '#ffd9a8', .12)
    return canvas


def dunes():
    canvas = Canvas((0, '#31587f'), (.3, '#86a3b3'), (.5, '#f2c693'))
    canvas.disc(.73, .27, .05, '#fff2d0')
    canvas.glow(.73, .27, .2, '#ffcf8a', .3)
    for seed, top, height, light, dark in ((3, .44, .04, '#e3a269', '#b97850'), (14, .54, .08, '#e59c5c', '#9c5c42'),
                                           (29, .70, .11, '#e0914e', '#7d4538'), (41, .92, .12, '#c9753f', '#55302f')):
        line = ridge(seed, top, height, 2, .35, 4)
        lee = ridge(seed + 50, top + .06, height * 1.1, 2, .35, 4) + .3 * (Y - line)    # where the sun does not reach
        shade = smooth(Y - lee, -.012, .1)[..., None]
        sand = colour(light) * (1 - shade) + colour(dark) * shade
        ripples = .012 * np.sin(2 * pi * (90 * Y * (1.6 - Y) + 3 * noise(seed, 5) + 9 * X))
        canvas.paint(Y > line, sand + ripples[..., None])
    return canvas


def aurora():
    canvas = Canvas((0, '#050c1a'), (.5, '#0c2336'), (.75, '#174050'))
    canvas.stars(8, 600, .75)
    for seed, low, tall, strength in ((5, .56, .30, .50), (17, .42, .26, .62), (33, .30, .20, .4)):
        foot = low + .10 * noise(seed, 2) + .05 * noise(seed + 1, 5)
        rays = .45 + .3 * noise(seed + 2, 14) + .2 * noise(seed + 3, 60)
        rise = np.maximum(foot - Y, 0) / tall
        light = np.exp(-rise * 2.6) * smooth(foot - Y, -.006, .03) * np.clip(rays, .05, 1) * strength
        high = smooth(rise, .1, 1.3)[..., None]
        canvas.pixels += light[..., None] * (colour('#46f0a4') * (1 - high) + colour('#9a6cf0') * high)
    canvas.hill(ridge(12, .70, .05), '#0c1f2c', '#153442', .1)
    shore = ridge(61, .775, .01, 4)
    canvas.shapes(spruces(21, shore, .17, 120), '#050d14')
    canvas.paint(Y > shore, '#050d14')
    canvas.mirror(.79, '#06131f', .3, .006)
    return canvas


def waves():
    canvas = Canvas((0, '#1d3f5c'), (1, '#101c29'))
    layers = ('#24577d', '#2b6a97', '#2f7dae', '#2a6d98', '#215676', '#193f57', '#122b3c')
    for i, shade in enumerate(layers):
        line = .16 + .125 * i + .09 * np.sin(2 * pi * (X * (.75 + .06 * i) + .21 * i * i)) + .03 * np.sin(2 * pi * (1.9 * X + .37 * i))
        canvas.paint(.5 * np.exp(-np.maximum(line - Y, 0) / .035), '#08121b')
        canvas.hill(line, shade, '#142838', .42)
        canvas.paint(.28 * np.exp(-np.abs(Y - line) / .0025), '#bfe2f7')
    return canvas


def sea():
    canvas = Canvas((0, '#24415f'), (.3, '#5b7f97'), (.5, '#e7b48d'), (.56, '#f6cfa0'))
    canvas.glow(.5, .5, .3, '#ffb070', .3)
    canvas.disc(.5, .47, .055, '#fff0cd')
    canvas.hill(ridge(35, .50, .03, 4) + .12 * smooth(X, .02, .30), '#5d7488', '#a08f8c', .08)
    canvas.hill(ridge(44, .49, .03, 4) + .12 * smooth(-X, -.99, -.74), '#4f687e', '#98898a', .08)
    depth = np.clip((Y - .56) / .44, 0, 1)
    water = colour('#c99c86') * (1 - smooth(depth, -.1, .95))[..., None] + colour('#1d3b55') * smooth(depth, -.1, .95)[..., None]
    canvas.paint(Y > .56, water * np.ones((1, COLUMNS, 1)))
    random = np.random.default_rng(2)

    def glitter(pen):
        for _ in range(3200):
            near = random.uniform(0, 1) ** 1.2
            x, y = .5 + random.normal(0, .02 + .06 * near), .562 + .43 * near
            wide, high = (.003 + .011 * near) * random.uniform(.3, 1), .0009 + .0019 * near
            pen.ellipse([(x - wide) * COLUMNS, (y - high) * ROWS, (x + wide) * COLUMNS, (y + high) * ROWS], fill=int(random.uniform(60, 230)))
    canvas.shapes(glitter, '#ffdcab', .8)
    return canvas


def forest():
    canvas = Canvas((0, '#b9cfd0'), (.4, '#e3e8da'), (1, '#7fa39a'))
    canvas.glow(.7, .2, .3, '#fff0c4', .12)
    for i, (foot, tall, count, tree, mist) in enumerate(((.50, .20, 100, '#b3c9c3', '#d9e2d8'), (.64, .29, 60, '#86a9a2', '#c4d5cc'),
                                                         (.80, .40, 38, '#4f7f78', '#a3c0b7'), (1.0, .54, 24, '#24504c', '#5f8c84'),
                                                         (1.22, .66, 13, '#0f2f2f', '#1d4442'))):
        ground = ridge(60 + 9 * i, foot, .04, 2, .4, 3)
        canvas.shapes(spruces(i + 3, ground, tall, count), tree)
        canvas.paint(Y > ground, tree)
        canvas.paint(.95 * smooth(Y - ground, -.62 * tall, .02), mist)
    return canvas


def balloons():
    canvas = Canvas((0, '#4f9bd0'), (.45, '#a9d5ea'), (.75, '#fbe6c2'))
    canvas.hill(ridge(8, .74, .07), '#8fb5c4', '#c8d6cc', .14)
    canvas.hill(ridge(23, .82, .06), '#6ea08e', '#a9c79b', .14)
    canvas.hill(ridge(37, .92, .05, 2, .4), '#4b8a63', '#7bb06e', .14)
    for x, y, size, dark, light in ((.28, .33, .20, '#d64f45', '#f7ead2'), (.66, .24, .13, '#f0a33c', '#d9663c'),
                                    (.83, .48, .085, '#3f7fb5', '#f4f1e8'), (.49, .56, .06, '#7d6cc4', '#f2c25f')):
        balloon(canvas, x, y, size, dark, light)
    return canvas


def balloon(canvas, x, y, size, dark, light):
    down, across = (Y - y) / size, (X - x) * ASPECT / size
    wide = np.where(down < 0, np.sqrt(np.maximum(1 - down ** 2, 0)),
                    np.sqrt(np.maximum(1 - np.minimum(down, 1.28) ** 2 * .56, 0)) * (1 - .12 * np.clip(down, 0, 1.28) ** 2))
    inside = smooth(wide - np.abs(across), 0, .02) * (down > -1) * (down < 1.2)
    turn = np.arcsin(np.clip(across / np.maximum(wide, .01), -1, 1))                # stripes lie on a round body
    stripe = (np.floor((turn / pi + .5) * 8) % 2)[..., None]
    body = (colour(dark) * (1 - stripe) + colour(light) * stripe) * (1.04 - .22 * smooth(across, -.4, 1.1) - .1 * smooth(down, 0, 1.2))[..., None]

    def basket(pen):
        at = lambda a, b: ((x + a * size / ASPECT) * COLUMNS, (y + b * size) * ROWS)
        for side in (-1, 1):
            pen.line([at(side * .3, 1.18), at(side * .14, 1.52)], fill=200, width=max(2, int(size * 14)))
        pen.rounded_rectangle([at(-.17, 1.5), at(.17, 1.74)], radius=size * 30, fill=255)
    canvas.shapes(basket, '#6b4630')
    canvas.paint(inside, body)


def lighthouse():
    canvas = Canvas((0, '#101c38'), (.4, '#37456f'), (.62, '#b5718a'), (.74, '#f2a988'))
    canvas.stars(5, 260, .4)
    canvas.paint((Y > .74) * 1.0, '#2a3a5c')
    canvas.mirror(.74, '#1f2d4d', .35, .005)
    tower = .78
    ground = 1.02 - .30 * smooth(X, .40, .62) - .03 * smooth(X, .62, 1) + .010 * noise(6, 18) + .005 * noise(7, 50)
    for side, strength in ((-1, .42), (1, .25)):
        away = side * (X - tower) * ASPECT
        beam = np.exp(-(np.abs(Y - .245 - .06 * away) / np.maximum(.012 + .085 * away, .001)) ** 2) * (away > 0) * np.exp(-away * 1.1)
        canvas.pixels += (beam * strength)[..., None] * colour('#ffe6a8')
    half = (.020 + .016 * smooth(Y, .28, .74)) / ASPECT * 1.5
    body = smooth(half - np.abs(X - tower), 0, .001) * (Y > .30) * (Y < .78)
    stripes = (np.floor((Y - .30) / .0925) % 2)[..., None]
    light = (1 - .45 * smooth((X - tower) / half, -.6, 1))[..., None]
    canvas.paint(body, (colour('#f0e7dc') * (1 - stripes) + colour('#c9483f') * stripes) * light)
    canvas.hill(ground, '#1b2338', '#0c1120', .2)

    def lamp(pen):
        at = lambda a, b: ((tower + a / ASPECT) * COLUMNS, b * ROWS)
        pen.rectangle([at(-.042, .288), at(.042, .304)], fill=255)
        pen.polygon([at(-.030, .212), at(0, .165), at(.030, .212)], fill=255)
        for a in (-.024, .022):
            pen.rectangle([at(a, .21), at(a + .003, .29)], fill=255)
    canvas.paint((np.abs(X - tower) * ASPECT < .022) * (Y > .21) * (Y < .29), '#ffe9b0')
    canvas.shapes(lamp, '#1b2338')
    canvas.glow(tower, .25, .07, '#ffd98a', .8)
    return canvas


PAINTINGS = {
    'sys-res/image/Default': evening,
    'sysdata/wallpaper/Aurora': aurora,
    'sysdata/wallpaper/Dunes': dunes,
    'sysdata/wallpaper/Lake': lake,
    'sysdata/wallpaper/Sea': sea,
    'sysdata/wallpaper/Waves': waves,
    'sysdata/ePhoto/Balloons': balloons,
    'sysdata/ePhoto/Forest': forest,
    'sysdata/ePhoto/Lighthouse': lighthouse,
}

if __name__ == '__main__':
    for name, paint in PAINTINGS.items():
        paint().save(RESOURCE / f'{name}.jpg')
