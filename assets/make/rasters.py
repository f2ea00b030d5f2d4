#!/usr/bin/env python3
"""Makes the pictures that are no drawings: chat backgrounds, card faces, payment icons.

Needs rsvg-convert and ImageMagick. Run it from anywhere; the same input gives the same pictures.
"""
import math
import random
import subprocess
from pathlib import Path

PICTURES = Path(__file__).resolve().parent.parent / "pictures"
WIDTH, HEIGHT, THUMB = 720, 1280, 320


def svg(width, height, body, defs=""):
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">'
            f"<defs>{defs}</defs>{body}</svg>")


def render(drawing, target, *options):
    target.parent.mkdir(exist_ok=True)
    png = subprocess.run(["rsvg-convert"], input=drawing.encode(), capture_output=True, check=True).stdout
    subprocess.run(["convert", "png:-", *options, "-strip", str(target)], input=png, check=True)


def hexed(colour):
    return "#%02x%02x%02x" % tuple(min(255, max(0, round(part))) for part in colour)


def mixed(colour, other, share):
    return [a + (b - a) * share for a, b in zip(colour, other)]


# Patterns over a gradient; the ink is the deeper tone of the picture's own colour.

def bokeh(rnd, ink):
    return "".join(
        f'<circle cx="{rnd.uniform(0, WIDTH):.0f}" cy="{rnd.uniform(0, HEIGHT):.0f}" r="{rnd.uniform(30, 150):.0f}" '
        f'fill="{rnd.choice(["#fff", "#fff", ink])}" fill-opacity="{rnd.uniform(.05, .16):.3f}"/>'
        for _ in range(46))


def hills(rnd, ink):
    out, height = "", 60
    for layer in range(7):
        base = HEIGHT * (.25 + .75 * layer / 7)
        phase, length = rnd.uniform(0, 6), rnd.uniform(300, 620)
        points = " ".join(
            f"{x},{base + height * math.sin(x / length * 6.28 + phase) + height / 3 * math.sin(x / length * 15 + phase):.0f}"
            for x in range(-10, WIDTH + 30, 12))
        out += f'<polygon points="-10,{HEIGHT} {points} {WIDTH + 20},{HEIGHT}" fill="{ink}" fill-opacity=".16"/>'
    return out


def peaks(rnd, ink):
    out = ""
    for layer in range(5):
        x, points = -60, []
        while x < WIDTH + 120:
            points.append(f"{x:.0f},{HEIGHT * (.42 + .11 * layer) + rnd.uniform(-70, 70):.0f}")
            x += rnd.uniform(70, 150)
        out += f'<polygon points="-60,{HEIGHT} {" ".join(points)} {WIDTH + 120},{HEIGHT}" fill="{ink}" fill-opacity=".2"/>'
    return out + f'<circle cx="{WIDTH * .72:.0f}" cy="{HEIGHT * .2:.0f}" r="74" fill="#fff" fill-opacity=".28"/>'


def stars(rnd, ink):
    return peaks(rnd, ink) + "".join(
        f'<circle cx="{rnd.uniform(0, WIDTH):.0f}" cy="{rnd.uniform(0, HEIGHT * .5):.0f}" r="{rnd.uniform(1, 3.4):.1f}" '
        f'fill="#fff" fill-opacity="{rnd.uniform(.25, .7):.2f}"/>' for _ in range(90))


def triangles(rnd, ink):
    step = 120
    grid = [[(x * step + rnd.uniform(-38, 38), y * step + rnd.uniform(-38, 38)) for x in range(-1, 8)]
            for y in range(-1, 13)]
    out = ""
    for y in range(len(grid) - 1):
        for x in range(len(grid[0]) - 1):
            a, b, c, d = grid[y][x], grid[y][x + 1], grid[y + 1][x], grid[y + 1][x + 1]
            for corners in ((a, b, c), (b, c, d)):
                points = " ".join(f"{p:.0f},{q:.0f}" for p, q in corners)
                out += (f'<polygon points="{points}" fill="{rnd.choice(["#fff", ink])}" '
                        f'fill-opacity="{rnd.uniform(0, .12):.3f}"/>')
    return out


def rings(rnd, ink):
    out = ""
    for _ in range(7):
        x, y = rnd.uniform(0, WIDTH), rnd.uniform(0, HEIGHT)
        for radius in range(30, 270, 30):
            out += (f'<circle cx="{x:.0f}" cy="{y:.0f}" r="{radius}" fill="none" stroke="#fff" stroke-width="7" '
                    f'stroke-opacity="{.17 * (1 - radius / 290):.3f}"/>')
    return out


def ribbons(rnd, ink):
    out = ""
    for ribbon in range(9):
        y = -200 + ribbon * 190
        bend = rnd.uniform(90, 240)
        out += (f'<path d="M-80 {y + 260}C{WIDTH * .3:.0f} {y + 260 - bend:.0f} {WIDTH * .6:.0f} {y + bend:.0f} {WIDTH + 80} {y}" '
                f'fill="none" stroke="{["#fff", ink][ribbon % 2]}" stroke-width="{rnd.uniform(60, 120):.0f}" stroke-opacity=".09"/>')
    return out


def cells(rnd, ink):
    out, side = "", 62
    for row in range(16):
        for column in range(9):
            x = column * side * 1.732 + (row % 2) * side * .866
            points = " ".join(f"{x + (side - 4) * math.sin(k * 1.0472):.1f},{row * side * 1.5 + (side - 4) * math.cos(k * 1.0472):.1f}"
                              for k in range(6))
            out += f'<polygon points="{points}" fill="#fff" fill-opacity="{rnd.uniform(0, .13):.3f}"/>'
    return out


def clouds(rnd, ink):
    out = ""
    for _ in range(9):
        x, y, size = rnd.uniform(-40, WIDTH - 60), rnd.uniform(40, HEIGHT - 40), rnd.uniform(.7, 1.6)
        out += (f'<path transform="translate({x:.0f} {y:.0f}) scale({size:.2f})" fill="#fff" fill-opacity=".2" '
                'd="M30 90A30 30 0 0 1 34 31A46 46 0 0 1 122 28A32 32 0 0 1 146 90Z"/>')
    return out


# Average colour and pattern of each; texts are drawn on them in black or white by these colours.
BACKGROUNDS = [
    ("94c5e5", bokeh), ("99212a", ribbons), ("a8e9e3", hills), ("4d1f44", stars), ("205f8b", hills),
    ("43a0b2", triangles), ("ffb07f", peaks), ("fe8a8b", bokeh), ("aa3021", triangles), ("94c5e5", clouds),
    ("94c5e5", triangles), ("94c5e5", cells), ("94c5e5", hills), ("94c5e5", rings), ("94c5e5", ribbons),
]


def painting(target, seed, wanted, pattern):
    wanted = [int(wanted[i:i + 2], 16) for i in (0, 2, 4)]
    ink = hexed([part * part / 255 for part in wanted])
    body = pattern(random.Random(seed), ink)
    base = wanted
    for _ in range(3):
        gradient = (f'<linearGradient id="g" x1="0" y1="0" x2=".35" y2="1">'
                    f'<stop offset="0" stop-color="{hexed(mixed(base, (255, 255, 255), .16))}"/>'
                    f'<stop offset="1" stop-color="{hexed(mixed(base, (0, 0, 0), .1))}"/></linearGradient>')
        render(svg(WIDTH, HEIGHT, f'<rect width="100%" height="100%" fill="url(#g)"/>{body}', gradient),
               target, "-quality", "82")
        pixel = subprocess.run(["convert", str(target), "-resize", "1x1!", "-depth", "8", "rgb:-"],
                               capture_output=True, check=True).stdout
        base = [colour + aim - got for colour, aim, got in zip(base, wanted, pixel)]


def background(number, wanted, pattern):
    target = PICTURES / "backgrounds" / f"{number}.jpg"
    painting(target, number, wanted, pattern)
    subprocess.run(["convert", str(target), "-gravity", "center", "-crop", f"{WIDTH}x{WIDTH}+0+0", "+repage",
                    "-resize", f"{THUMB}x{THUMB}", "-quality", "80", "-strip",
                    str(PICTURES / "backgrounds" / f"thumb-{number}.jpg")], check=True)


def card(name, ground, line):
    # Whole waves in both directions, so that the tile repeats without a seam.
    side, out = 240, ""
    for row in range(-3, 15):
        for swing in (14, -14):
            points = " ".join(f"{x},{row * 20 + swing * math.sin(x / side * 2 * math.tau):.2f}" for x in range(-4, side + 6, 2))
            out += f'<polyline points="{points}" fill="none" stroke="{line}" stroke-width="1.2"/>'
    render(svg(side, side, f'<rect width="100%" height="100%" fill="{ground}"/>{out}'),
           PICTURES / "cards" / f"{name}.png")


def scheme(name, label, ground):
    words = label.split()
    size = 44 if len(words) == 1 and len(label) < 6 else 31
    lines = "".join(
        f'<text x="100" y="{63 + size * .36 + (i - (len(words) - 1) / 2) * size * 1.1:.0f}" text-anchor="middle" '
        f'font-family="DejaVu Sans Condensed" font-weight="bold" font-size="{size}" fill="#fff">{word}</text>'
        for i, word in enumerate(words))
    render(svg(200, 126, f'<rect width="200" height="126" rx="14" fill="{ground}"/>{lines}'),
           PICTURES / "cards" / f"{name}.png")


def payment_icon(name, drawing, colour):
    path = (PICTURES / f"{drawing}.svg").read_text().split("<path", 1)[1].split("/>", 1)[0]
    render(svg(96, 96, f'<g transform="scale(4)" fill="{colour}"><path{path}/></g>'),
           PICTURES / "payments" / f"{name}.png")


if __name__ == "__main__":
    for index, (colour, pattern) in enumerate(BACKGROUNDS, 1):
        background(index, colour, pattern)
    painting(PICTURES / "payments" / "background.jpg", 16, "e4eef5", ribbons)
    card("dark", "#343942", "#4a515c")
    card("light", "#eceff1", "#d3dae0")
    card("red", "#a12d31", "#bf5054")
    scheme("visa", "VISA", "#2b3f8c")
    scheme("visa-electron", "VISA ELECTRON", "#3f6fb5")
    scheme("mastercard", "Mastercard", "#c2552b")
    scheme("maestro", "Maestro", "#3a7ca5")
    for row in [("left", "chevron-left", "#000"), ("sync", "sync", "#000"), ("all", "check", "#93a2ae"),
                ("completed", "check-circle", "#77c043"), ("pending", "clock-outline", "#e0992e"),
                ("cancelled", "close-circle", "#cd3f43"), ("info", "information", "#93a2ae")]:
        payment_icon(*row)
    render(svg(16, 16, '<rect width="16" height="16" fill="#fff"/>'), PICTURES / "payments" / "white.png")
