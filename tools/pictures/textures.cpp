/*
 * Computes seamless square tiles of paper, cloth, stone and other surfaces and saves them as
 * numbered PNG files. Most recipes are a function from a place in the unit square to a height and
 * a colour; Surface calls it once for each pixel, then shades the colours by the slope of the
 * heights. Grass paints blades with a painter instead. A tile stays seamless because noise and
 * cells wrap at whole grid counts, stripes make a whole number of turns, and cell numbers are
 * wrapped before a random value is drawn.
 */
#include <QColor>
#include <QDir>
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <algorithm>
#include <functional>
#include <vector>

#include "core/base/random.h"
#include "noise.h"
#include "pictures.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Pixels along each side. The finest noise grids used here, 128, give hills two pixels wide.
constexpr int kSide = 256;

// Channels run from 0 to 255 but may overshoot; Surface clamps them when it writes the pixel.
struct Color {
    double r, g, b;
};

// 0xd8cbb0 becomes 216, 203, 176.
Color Rgb(uint32_t hex) {
    return {double(hex >> 16 & 255), double(hex >> 8 & 255), double(hex & 255)};
}
// The share is clamped here, so recipes may pass sums of noise that leave 0 … 1. The leading :: is
// needed to reach the Mix for numbers, which this one hides.
Color Mix(Color a, Color b, double t) {
    t = std::clamp(t, 0.0, 1.0);
    return {::Mix(a.r, b.r, t), ::Mix(a.g, b.g, t), ::Mix(a.b, b.b, t)};
}

// What lies at one place of a surface: its height, lit from the upper left, and its colour.
struct Spot {
    double height;
    Color color;
};

// Two passes, since the light at a pixel needs the heights of neighbours on both sides. A relief
// of 0 leaves the colours as the recipe gave them.
QImage Surface(double relief, const std::function<Spot(double u, double v)>& at) {
    std::vector<Spot> spots(kSide * kSide);
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) spots[y * kSide + x] = at((x + 0.5) / kSide, (y + 0.5) / kSide);
    // Wrapped, so that pixels at the border are lit by the heights of the opposite side; otherwise
    // the light would show a seam.
    const auto height = [&](int x, int y) { return spots[Wrap(y, kSide) * kSide + Wrap(x, kSide)].height; };

    QImage tile(kSide, kSide, QImage::Format_RGB32);
    for (int y = 0; y < kSide; ++y) {
        for (int x = 0; x < kSide; ++x) {
            // Ground that rises towards the lower right faces the light. With relief 0.8 and a
            // rise of 0.5 the colour is multiplied by 1.4.
            const double light = 1 + relief * (height(x + 1, y + 1) - height(x - 1, y - 1));
            const auto channel = [&](double value) {
                return static_cast<int>(std::clamp(value * std::clamp(light, 0.25, 1.75), 0.0, 255.0));
            };
            const Color c = spots[y * kSide + x].color;
            tile.setPixel(x, y, qRgb(channel(c.r), channel(c.g), channel(c.b)));
        }
    }
    return tile;
}

// Two sets of threads, `count` each way, that pass over and under each other. `over` says which is on top.
Spot Weave(double u, double v, int count, const std::function<bool(int column, int row)>& over, Color warp,
           Color weft) {
    // Both waves are 0 at the borders of a crossing and 1 in its middle. The pattern in `over`
    // must repeat after `count` threads, so `count` is even for a plain weave and a multiple of 4
    // for denim.
    const double x = u * count, y = v * count;
    // Linen passes places slightly outside the unit square, hence the wrapping.
    const int column = Wrap(static_cast<int>(std::floor(x)), count);
    const int row = Wrap(static_cast<int>(std::floor(y)), count);
    const double across = std::sin((x - std::floor(x)) * kTurn / 2),
                 along = std::sin((y - std::floor(y)) * kTurn / 2);
    const bool up = over(column, row);
    // The square root rounds the thread off sideways; lengthwise it sinks to 0.55 of its height
    // where it is about to dive under the next one.
    const double height =
        up ? std::sqrt(across) * (0.55 + 0.45 * along) : std::sqrt(along) * (0.55 + 0.45 * across);
    // The fibres are stretched along the thread on top: warp runs up and down, weft from side to
    // side.
    const double fibre = up ? Noise(u, v, 128, 16, 7) : Noise(u, v, 16, 128, 8);
    // Drawn from the column or row alone, so a thread keeps its shade all the way across the tile.
    const double thread = up ? Chance(column, 0, 5) : Chance(row, 1, 5);
    const Color color = up ? warp : weft;
    return {height + fibre * 0.12,
            Mix(Color{0, 0, 0}, color, 0.45 + 0.43 * height + 0.07 * fibre + 0.12 * thread)};
}

QImage Paper() {
    return Surface(0.8, [](double u, double v) {
        const double h = Fractal(u, v, 20, 20, 3, 11);
        return Spot{h, Mix(Rgb(0xd8cbb0), Rgb(0xfffaf0), 0.6 + h * 0.7)};
    });
}

QImage Canvas() {
    return Surface(0.35, [](double u, double v) {
        return Weave(
            u, v, 20, [](int c, int r) { return (c + r) % 2 == 0; }, Rgb(0xfff4dc), Rgb(0xf4e6c8));
    });
}

QImage Linen() {
    return Surface(0.3, [](double u, double v) {
        // Bends the threads by up to about 3 pixels (0.012 of 256), each set along its own length,
        // so they look spun by hand.
        const double x = u + 0.012 * Noise(u, v, 20, 3, 21), y = v + 0.012 * Noise(u, v, 3, 20, 22);
        Spot spot = Weave(
            x, y, 34, [](int c, int r) { return (c + r) % 2 == 0; }, Rgb(0xd9c49a), Rgb(0xc2a877));
        // Thick pale places, long from side to side in the first noise and up and down in the
        // second.
        const double slub = Step(0.25, 0.8, Noise(u, v, 4, 34, 23)) + Step(0.25, 0.8, Noise(u, v, 34, 4, 24));
        spot.color = Mix(spot.color, Rgb(0xf6e7c4), slub * 0.45);
        return spot;
    });
}

QImage Denim() {
    return Surface(0.3, [](double u, double v) {
        // Warp lies on top at three of four crossings, and the fourth moves by one column in each
        // row, which gives the slanting ribs.
        Spot spot = Weave(
            u, v, 32, [](int c, int r) { return (c + r) % 4 != 0; }, Rgb(0x3f6aa6), Rgb(0xdfe8f2));
        spot.color = Mix(spot.color, Rgb(0x9db9dc), 0.25 + 0.35 * Fractal(u, v, 5, 3, 3, 31));
        return spot;
    });
}

QImage Wood() {
    return Surface(0.25, [](double u, double v) {
        // Year rings run down the board and bend round a knot.
        double dx = u - 0.62, dy = v - 0.4;
        // Takes the nearest copy of the knot, also across the border: at u = 0.02 the distance
        // -0.6 becomes 0.4.
        dx -= std::round(dx);
        dy -= std::round(dy);
        const double knot = std::exp(-(dx * dx * 90 + dy * dy * 26));
        const double bend = 0.55 * Fractal(u, v, 3, 1, 3, 41) + knot * 2.6;
        // Nine is a whole number, so the rings meet at the left and right borders. The knot pushes
        // the phase on by up to 2.6 rings, which bends them round it.
        const double phase = u * 9 + bend;
        const double ring = phase - std::floor(phase);
        // A ring darkens slowly from 0.35 to 0.95 and turns pale again within its last twentieth,
        // so one side is soft and the other sharp.
        const double late = Step(0.35, 0.95, ring) * (1 - Step(0.95, 1.0, ring));
        const double fibre = Noise(u, v, 96, 5, 42) * 0.5 + Noise(u, v, 128, 12, 43) * 0.5;
        Color color = Mix(Rgb(0xe3b478), Rgb(0x9a5c2c), late * 0.8 + fibre * 0.28 + 0.05);
        color = Mix(color, Rgb(0x4a2712), Step(0.55, 1.0, knot) * 0.85);
        return Spot{fibre * 0.7 - late * 0.4, color};
    });
}

QImage Granite() {
    return Surface(0.25, [](double u, double v) {
        // Shifting the place before the cells are looked up makes their straight borders ragged.
        const double x = u + 0.012 * Noise(u, v, 24, 24, 51), y = v + 0.012 * Noise(u, v, 24, 24, 52);
        const Cell cell = CellAt(x, y, 26, 53);
        const Color kinds[] = {Rgb(0xe9e4de), Rgb(0xc9b6ab), Rgb(0xa9a29d),
                               Rgb(0x7c7876), Rgb(0x3b3a3c), Rgb(0xd6cfc8)};
        const double grain = Fractal(u, v, 64, 64, 2, 54);
        // `own` stays below 1, so the index runs from 0 to 5: 0.5 gives 2.9995 and thus the third
        // colour.
        const Color color = kinds[static_cast<int>(cell.own * 5.999)];
        return Spot{grain, Mix(color, Rgb(0x8d8986), 0.18 + 0.2 * grain)};
    });
}

QImage Marble() {
    return Surface(0, [](double u, double v) {
        const double x = u + 0.09 * Fractal(u, v, 3, 3, 4, 61), y = v + 0.09 * Fractal(u, v, 3, 3, 4, 62);
        // Veins follow the lines where the noise passes through 0. Noise 0 gives 1, while 0.1
        // gives 0.76 to the fifth power, about 0.25, so they stay thin.
        const double vein = std::pow(1 - std::min(1.0, std::abs(Noise(x, y, 3, 3, 63)) * 2.4), 5);
        const double fine = std::pow(1 - std::min(1.0, std::abs(Noise(x, y, 7, 7, 64)) * 2.2), 7);
        const double cloud = 0.5 + 0.5 * Fractal(u, v, 3, 3, 5, 65);
        Color color = Mix(Rgb(0xfbfaf7), Rgb(0xcfd3d8), cloud * 0.75);
        color = Mix(color, Rgb(0x59606c), vein * 0.85);
        return Spot{0, Mix(color, Rgb(0x8b7f72), fine * 0.5)};
    });
}

QImage Grain() {
    return Surface(0, [](double u, double v) {
        // May leave 0 … 255 at the peaks; Surface cuts that off.
        const double grey = 135 + 190 * (0.65 * Noise(u, v, 64, 64, 71) + 0.35 * Noise(u, v, 128, 128, 72));
        return Spot{0, {grey, grey, grey}};
    });
}

QImage Clouds() {
    return Surface(0, [](double u, double v) {
        const double x = u + 0.05 * Fractal(u, v, 4, 4, 3, 81);
        const double cloud = Step(-0.2, 0.62, Fractal(x, v, 3, 4, 6, 82));
        // The same noise and seed as the cloud, read a little further to the lower right, so the
        // shading follows the shape of the cloud.
        const double shade = Fractal(x + 0.02, v + 0.03, 3, 4, 6, 82);
        return Spot{0, Mix(Rgb(0x3f86cf), Mix(Rgb(0xffffff), Rgb(0xc3cfde), shade * 0.9 - 0.1), cloud)};
    });
}

QImage Brick() {
    return Surface(0.9, [](double u, double v) {
        constexpr int kRows = 8, kColumns = 4;
        const double y = v * kRows + 0.03 * Noise(u, v, 16, 16, 91);
        const int row = static_cast<int>(std::floor(y));
        // Odd rows are moved by half a brick. The wobble can take `row` to -1, whose remainder is
        // -1, so the test is against 0. The number of rows must be even for the bond to go on at
        // the border.
        const double x = u * kColumns + (row % 2 != 0 ? 0.5 : 0) + 0.015 * Noise(u, v, 16, 16, 92);
        const int column = static_cast<int>(std::floor(x));
        const double fx = x - column, fy = y - row;
        // A brick is 64 pixels wide and 32 high; doubling the sideways distance makes upright and
        // level joints equally thick.
        const double edge = std::min({fx * 2, (1 - fx) * 2, fy, 1 - fy});
        const double brick = Step(0.05, 0.12, edge);
        const double rough = Fractal(u, v, 32, 32, 3, 93);
        // Wrapped, so a brick cut by the border has the same colour in both halves.
        const double own = Chance(Wrap(column, kColumns), Wrap(row, kRows), 94);
        Color color = Mix(Rgb(0x8c3b26), Rgb(0xc96a48), own);
        color = Mix(color, Rgb(0x5b2a20), 0.2 + rough * 0.45);
        return Spot{brick * 0.6 + rough * 0.12,
                    Mix(Mix(Rgb(0xcfc6b8), Rgb(0xa89f92), 0.5 + rough), color, brick)};
    });
}

QImage Sand() {
    return Surface(0.9, [](double u, double v) {
        // Whole factors for u and v let the slanting ripples meet at the borders.
        const double wave = 7 * v + u + 0.45 * Fractal(u, v, 3, 3, 3, 101);
        // The second, faster sine makes the ripple rise slowly and fall steeply.
        const double ripple = 0.5 + 0.5 * std::sin(kTurn * wave) - 0.12 * std::sin(2 * kTurn * wave);
        const double grain = Noise(u, v, 128, 128, 102);
        return Spot{ripple * 1.9 + grain * 0.14,
                    Mix(Rgb(0xd2a669), Rgb(0xf5dba8), 0.3 + ripple * 0.5 + grain * 0.35)};
    });
}

QImage Leather() {
    return Surface(0.75, [](double u, double v) {
        const double x = u + 0.012 * Noise(u, v, 12, 12, 111), y = v + 0.012 * Noise(u, v, 12, 12, 112);
        const Cell cell = CellAt(x, y, 18, 113);
        // Height is 0 in the grooves between cells, and the 0.35 lets each cell slope down from
        // its middle like a small dome.
        const double skin = Step(0.0, 0.3, cell.edge) * (1 - 0.35 * cell.middle);
        const double tone = Fractal(u, v, 3, 3, 3, 114);
        return Spot{skin, Mix(Rgb(0x3d1d10), Rgb(0xa5633a), skin * 0.8 + tone * 0.25)};
    });
}

QImage Water() {
    return Surface(0, [](double u, double v) {
        const double x = u + 0.05 * Fractal(u, v, 4, 4, 2, 121), y = v + 0.05 * Fractal(u, v, 4, 4, 2, 122);
        const double light = std::pow(1 - std::min(1.0, CellAt(x, y, 5, 123).edge), 5);
        // Swapping x and y gives a second net that crosses the first; it still wraps, since the
        // cells are as many in both directions.
        const double second = std::pow(1 - std::min(1.0, CellAt(y, x, 7, 124).edge), 6);
        const double depth = 0.5 + 0.5 * Fractal(u, v, 2, 2, 3, 125);
        const Color water = Mix(Rgb(0x0f6f9c), Rgb(0x2fb2c6), depth);
        return Spot{0, Mix(water, Rgb(0xf2fffb), light * 0.8 + second * 0.35)};
    });
}

QImage Mosaic() {
    return Surface(0.7, [](double u, double v) {
        constexpr int kTiles = 10;
        const double x = u * kTiles + 0.07 * Noise(u, v, 7, 7, 131),
                     y = v * kTiles + 0.07 * Noise(u, v, 7, 7, 132);
        const int column = static_cast<int>(std::floor(x)), row = static_cast<int>(std::floor(y));
        const double edge = std::min({x - column, column + 1 - x, y - row, row + 1 - y});
        const double tile = Step(0.05, 0.13, edge);
        const int cx = Wrap(column, kTiles), cy = Wrap(row, kTiles);
        const Color kinds[] = {Rgb(0x1f6f8b), Rgb(0x2f9aa0), Rgb(0x7cc6b8),
                               Rgb(0xe8dcc0), Rgb(0x16485f), Rgb(0xd99a4e)};
        const double own = Chance(cx, cy, 133);
        // The square tilts the choice towards the front of the list: the first colour gets about
        // 19 of 100 tiles, the last about 15. The sum stays below 5.999, so the index is at most
        // 5.
        Color color = kinds[static_cast<int>(own * own * 1.0 + own * 4.999)];
        color = Mix(color, Rgb(0xffffff), 0.16 * Chance(cx, cy, 134) + 0.05 * Noise(u, v, 40, 40, 135));
        return Spot{tile * 0.7, Mix(Rgb(0x9c958a), color, tile)};
    });
}

QImage BrushedMetal() {
    return Surface(0, [](double u, double v) {
        // Few hills across and many down make long level scratches.
        const double line =
            0.5 * Noise(u, v, 3, 128, 141) + 0.35 * Noise(u, v, 8, 128, 142) + 0.3 * Noise(u, v, 2, 40, 143);
        // One whole turn over the width: brightest at the left and right borders, darkest in the
        // middle.
        const double shine = 0.7 + 0.3 * std::cos(kTurn * (u + 0.03 * Noise(u, v, 2, 6, 144)));
        const double grey = 148 + 62 * shine + 75 * line;
        return Spot{0, {grey * 0.97, grey * 0.99, grey * 1.02}};
    });
}

QImage CrackedEarth() {
    return Surface(0.8, [](double u, double v) {
        const double x = u + 0.03 * Fractal(u, v, 7, 7, 3, 151), y = v + 0.03 * Fractal(u, v, 7, 7, 3, 152);
        const Cell cell = CellAt(x, y, 6, 153);
        // Where the two nearest cells are almost equally far the plate drops to 0, which leaves a
        // crack.
        const double plate = Step(0.03, 0.16, cell.edge);
        const double rough = Fractal(u, v, 24, 24, 4, 154);
        const Color earth = Mix(Rgb(0xb98d5f), Rgb(0xe3c49a), cell.own * 0.6 + 0.3 + rough * 0.5);
        return Spot{plate * 0.8 + rough * 0.22, Mix(Rgb(0x3a2415), earth, plate)};
    });
}

// Blades laid over each other from dark to light; what leaves on one side comes in on the other.
QImage Grass() {
    QImage tile(kSide, kSide, QImage::Format_RGB32);
    tile.fill(QColor(24, 52, 20));
    QPainter painter(&tile);
    painter.setRenderHint(QPainter::Antialiasing);
    Random random(17);
    constexpr int kBlades = 2600;
    for (int i = 0; i < kBlades; ++i) {
        // Later blades cover earlier ones and are brighter: the base value climbs from 50 towards
        // 180.
        const double age = double(i) / kBlades;
        const double x = random.Below(kSide * 8) / 8.0, y = random.Below(kSide * 8) / 8.0;
        const double length = 16 + random.Below(22), lean = (random.Below(200) - 100) / 100.0 * 13;
        const QColor color =
            QColor::fromHsv(78 + random.Below(36), 150 + random.Below(70),
                            std::min(255, static_cast<int>(50 + age * 130 + random.Below(50))));
        // One curve from the left foot to the tip, one back to the right foot, 2.6 pixels apart at
        // the ground.
        QPainterPath blade(QPointF(x - 1.3, y));
        blade.quadTo(x + lean * 0.2 - 1, y - length * 0.6, x + lean, y - length);
        blade.quadTo(x + lean * 0.2 + 1.6, y - length * 0.5, x + 1.3, y);
        // Blades lean to both sides but grow only upwards, so copies are needed left, right and
        // below, not above.
        for (int dx = -kSide; dx <= kSide; dx += kSide)
            for (int dy = 0; dy <= kSide; dy += kSide) painter.fillPath(blade.translated(dx, dy), color);
    }
    return tile;
}

}  // namespace

bool MakeTextures(const QString& folder) {
    const std::pair<QString, QImage (*)()> textures[] = {
        {u"paper"_s, Paper},        {u"canvas"_s, Canvas},      {u"linen"_s, Linen},
        {u"grain"_s, Grain},        {u"wood"_s, Wood},          {u"granite"_s, Granite},
        {u"marble"_s, Marble},      {u"brick"_s, Brick},        {u"clouds"_s, Clouds},
        {u"sand"_s, Sand},          {u"leather"_s, Leather},    {u"denim"_s, Denim},
        {u"water"_s, Water},        {u"grass"_s, Grass},        {u"mosaic"_s, Mosaic},
        {u"metal"_s, BrushedMetal}, {u"earth"_s, CrackedEarth},
    };
    // Counts from 1 in list order, giving 01-paper.png. A new entry in the middle renames all
    // files after it.
    int number = 0;
    for (const auto& [name, make] : textures) {
        // The number keeps the order in the list, which is sorted by name.
        const QString file = u"%1-%2.png"_s.arg(++number, 2, 10, QChar(u'0')).arg(name);
        // Stops at the first failure; files saved before it stay.
        if (!make().save(QDir(folder).filePath(file))) return false;
    }
    return true;
}
