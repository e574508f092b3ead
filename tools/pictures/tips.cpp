/*
 * Makes brush tips as grey pictures, where white paints fully and black not at all, and saves them
 * as numbered PNG files. A tip comes about in one of two ways: Formula asks a function for the
 * strength at each pixel, or Drawing hands a painter and random numbers to a function. Both use
 * coordinates from -1 to 1 with y growing downwards, so the circle to fill has radius 1. SVG
 * figures go through Drawing too, after they have been measured and inverted.
 */
#include <QDir>
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <algorithm>
#include <functional>

#include "core/base/random.h"
#include "noise.h"
#include "pictures.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A brush keeps of its tip what lies inside the circle that touches the sides, so every tip fills that
// circle.
constexpr int kSide = 256;

QImage Black() {
    QImage tip(kSide, kSide, QImage::Format_Grayscale8);
    tip.fill(Qt::black);
    return tip;
}

// How much each place paints, 0 … 1; x and y go from -1 to 1.
QImage Formula(const std::function<double(double x, double y)>& paint) {
    QImage tip = Black();
    for (int row = 0; row < kSide; ++row) {
        // One byte for each pixel in this format, so the row can be written directly.
        uchar* line = tip.scanLine(row);
        for (int column = 0; column < kSide; ++column) {
            // Taken at the middle of the pixel, which keeps the tip symmetric: the first column is
            // at -0.996, the last at 0.996.
            const double x = (column + 0.5) * 2 / kSide - 1, y = (row + 0.5) * 2 / kSide - 1;
            // Recipes may overshoot, as they are clamped here. The 0.5 rounds: strength 0.5 gives
            // 128.
            line[column] = static_cast<uchar>(std::clamp(paint(x, y), 0.0, 1.0) * 255 + 0.5);
        }
    }
    return tip;
}

// A painter with the same coordinates.
QImage Drawing(const std::function<void(QPainter& painter, Random& random)>& draw) {
    QImage tip = Black();
    QPainter painter(&tip);
    painter.setRenderHint(QPainter::Antialiasing);
    // The origin moves to the middle first; after the scaling one unit is 128 pixels.
    painter.translate(kSide / 2.0, kSide / 2.0);
    painter.scale(kSide / 2.0, kSide / 2.0);
    painter.setPen(Qt::NoPen);
    // Each tip starts again from the same seed, so adding or changing one leaves the others as
    // they are.
    Random random(5);
    draw(painter, random);
    return tip;
}

// 1 inside, falling to 0 at radius 1 over the outermost `soft`: with 0.5 the fall begins half way
// out.
double Disc(double x, double y, double soft = 0.03) {
    return 1 - Step(1 - soft, 1, std::hypot(x, y));
}
// Callers count on 0 … 1: they take roots and powers of it and use it to keep shapes inside the
// circle.
double Part(Random& random) {
    return random.Next() / 32767.0;
}
QColor Grey(double value) {
    return QColor::fromRgbF(value, value, value);
}

QImage Soft() {
    return Formula([](double x, double y) {
        // Held at 1, because further out, in the corners, the cosine would rise again.
        const double r = std::min(1.0, std::hypot(x, y));
        return 0.5 + 0.5 * std::cos(r * kTurn / 2);
    });
}

QImage Hard() {
    return Formula([](double x, double y) { return Disc(x, y); });
}
QImage Medium() {
    return Formula([](double x, double y) { return Disc(x, y, 0.5); });
}

QImage Flat() {
    return Formula([](double x, double y) {
        return (1 - Step(0.90, 0.94, std::abs(x))) * (1 - Step(0.22, 0.27, std::abs(y)));
    });
}

QImage Calligraphic() {
    // Turned by an eighth and squeezed: the nib reaches about 0.98 towards the upper right and
    // lower left, but only 0.27 across.
    return Formula([](double x, double y) { return Disc((x - y) * 0.72, (x + y) * 2.6, 0.08); });
}

QImage Square() {
    // Half a side of 0.7 puts the corners at 0.99, just inside the circle.
    return Formula(
        [](double x, double y) { return 1 - Step(0.68, 0.7, std::max(std::abs(x), std::abs(y))); });
}

// The hairs of a round brush, denser in the middle.
QImage Bristles() {
    return Drawing([](QPainter& painter, Random& random) {
        for (int i = 0; i < 190; ++i) {
            // The square root makes up for the larger area further out. The outermost hair ends at
            // 0.92 + 0.065, still inside the circle.
            const double r = std::sqrt(Part(random)) * 0.92, angle = Part(random) * kTurn;
            const double hair = 0.025 + 0.04 * Part(random);
            painter.setBrush(Grey(0.35 + 0.65 * Part(random)));
            painter.drawEllipse(QPointF(r * std::cos(angle), r * std::sin(angle)), hair, hair);
        }
    });
}

// A flat brush with little paint left.
QImage DryFlat() {
    return Formula([](double x, double y) {
        // The noise is read at a fixed height, so it changes with x alone and the hairs run
        // straight through the tip; here it makes their ends uneven.
        const double end = 0.24 + 0.05 * Noise(x * 0.5 + 0.5, 0.3, 24, 1, 31);
        const double hair =
            0.5 + 0.9 * Noise(x * 0.5 + 0.5, 0.3, 40, 1, 32) + 0.5 * Noise(x * 0.5 + 0.5, 0.7, 15, 1, 33);
        return (1 - Step(end - 0.05, end + 0.02, std::abs(y))) * (1 - Step(0.88, 0.93, std::abs(x))) *
               Step(0.15, 0.7, hair);
    });
}

QImage Chalk() {
    return Formula([](double x, double y) {
        const double u = x * 0.5 + 0.5, v = y * 0.5 + 0.5;
        // Noise added to the distance frays the outline.
        const double edge = std::hypot(x, y) + 0.1 * Fractal(u, v, 10, 10, 2, 41);
        const double grain = Fractal(u, v, 30, 30, 3, 42) + 0.35 * Fractal(u, v, 6, 6, 2, 43);
        // The further out, the less grain passes the threshold, so the chalk thins towards its
        // rim.
        return (1 - Step(0.78, 0.95, edge)) * Step(-0.3, 0.2, grain + 0.15 - edge * 0.3);
    });
}

QImage Charcoal() {
    return Formula([](double x, double y) {
        // Axes turned by an eighth; 0.7071 keeps lengths unchanged. Stretching `across` by 2.5
        // below makes the mark long and narrow.
        const double along = (x - y) * 0.7071, across = (x + y) * 0.7071;
        const double u = x * 0.5 + 0.5, v = y * 0.5 + 0.5;
        const double edge = std::hypot(along, across * 2.5) + 0.12 * Fractal(u, v, 12, 12, 2, 51);
        const double grain =
            Fractal(u, v, 36, 36, 3, 52) + 0.5 * Noise(along * 0.5 + 0.5, across * 0.5 + 0.5, 3, 28, 53);
        return (1 - Step(0.72, 0.98, edge)) * Step(-0.2, 0.35, grain + 0.1);
    });
}

QImage Sponge() {
    return Formula([](double x, double y) {
        const double u = x * 0.5 + 0.5, v = y * 0.5 + 0.5;
        // Distance to the nearest pore of a coarse or a fine grid, whichever is closer. Below 0.34
        // nothing is painted, which leaves round holes of two sizes.
        const double pores = std::min(CellAt(u, v, 11, 61).middle * 1.15, CellAt(u, v, 19, 62).middle * 1.5);
        const double edge = std::hypot(x, y) + 0.16 * Fractal(u, v, 6, 6, 2, 63);
        return (1 - Step(0.8, 0.9, edge)) * Step(0.34, 0.5, pores) *
               (0.8 + 0.3 * Fractal(u, v, 16, 16, 2, 64));
    });
}

// Drops of paint: few large ones in the middle, many small ones around.
QImage Spatter() {
    return Drawing([](QPainter& painter, Random& random) {
        painter.setBrush(Qt::white);
        for (int i = 0; i < 130; ++i) {
            const double far = std::pow(Part(random), 0.7), angle = Part(random) * kTurn;
            // The fourth power keeps most drops small: 0.5 adds only 0.009 to the base size. The
            // last factor shrinks drops that lie far out.
            const double size = (0.012 + 0.15 * std::pow(Part(random), 4)) * (1.25 - far);
            // The drop's size is taken off its distance, so its outer side stays within 0.97.
            const double r = far * (0.97 - size);
            painter.drawEllipse(QPointF(r * std::cos(angle), r * std::sin(angle)), size, size);
        }
    });
}

QImage Spray() {
    return Drawing([](QPainter& painter, Random& random) {
        for (int i = 0; i < 1500; ++i) {
            // The mean of three numbers gathers round a half, so r gathers round 0 and the dots
            // thin out towards 0.95. A negative r simply lies on the opposite side.
            const double r = (Part(random) + Part(random) + Part(random)) / 3 * 1.9 - 0.95,
                         angle = Part(random) * kTurn;
            const double size = 0.009 + 0.012 * Part(random);
            painter.setBrush(Grey(0.5 + 0.5 * Part(random)));
            painter.drawEllipse(QPointF(r * std::cos(angle), r * std::sin(angle)), size, size);
        }
    });
}

// A wet blot: the paint gathers along its uneven rim.
QImage Watercolor() {
    return Formula([](double x, double y) {
        const double u = x * 0.5 + 0.5, v = y * 0.5 + 0.5;
        const double r = std::hypot(x, y) + 0.2 * Fractal(u, v, 4, 4, 4, 71) + 0.08;
        const double wash = 0.42 + 0.22 * Fractal(u, v, 5, 5, 4, 72);
        // Wash and rim use the same frayed distance, so the dark gathering follows the outline.
        return (1 - Step(0.86, 0.9, r)) * (wash + 0.5 * Step(0.7, 0.87, r));
    });
}

QImage Smoke() {
    return Formula([](double x, double y) {
        const double u = x * 0.5 + 0.5, v = y * 0.5 + 0.5;
        // Noise read at places that other noise has shifted gives curls instead of round patches.
        const double wisp = Fractal(u + 0.06 * Fractal(u, v, 4, 4, 3, 81),
                                    v + 0.06 * Fractal(u, v, 4, 4, 3, 82), 4, 4, 5, 83);
        return (1 - Step(0.25, 0.98, std::hypot(x, y))) * Step(-0.75, 0.4, wisp);
    });
}

QImage Sparkle() {
    return Formula([](double x, double y) {
        const auto ray = [](double along, double across, double length) {
            // What is left of the ray: 1 in the middle, 0 at its end. Its width shrinks with the
            // square of this, and 0.002 keeps the divisor above 0.
            const double left = 1 - std::abs(along) / length;
            return left > 0 ? std::exp(-std::abs(across) / (0.055 * left * left + 0.002)) * left : 0.0;
        };
        const double a = (x + y) * 0.7071, b = (x - y) * 0.7071, r = std::hypot(x, y);
        // The parts add up to 4.72 in the middle; Formula cuts that to full white.
        return ray(x, y, 0.98) + ray(y, x, 0.98) + 0.7 * (ray(a, b, 0.5) + ray(b, a, 0.5)) +
               1.1 * std::exp(-r * r * 45) + 0.22 * std::exp(-r * r * 9) * (1 - Step(0.6, 0.95, r));
    });
}

QImage Bubble() {
    return Formula([](double x, double y) {
        const double r = std::hypot(x, y);
        const double rim = Step(0.5, 0.95, r) * (1 - Step(0.94, 0.98, r));
        // A slanted oval highlight in the upper left, around -0.42, -0.42.
        const double shine =
            1 - Step(0.08, 0.2,
                     std::hypot((x + 0.42) * 0.8 + (y + 0.42) * 0.3, (y + 0.42) * 1.1 - (x + 0.42) * 0.4));
        return rim * (0.75 + 0.25 * (x - y) * 0.7) + shine * 0.9;
    });
}

QImage Grass() {
    return Drawing([](QPainter& painter, Random& random) {
        for (int i = 0; i < 26; ++i) {
            const double lean = (Part(random) - 0.5) * 1.5, root = (Part(random) - 0.5) * 0.5;
            // Smaller y is higher. An upright blade ends between -0.4 and -0.85; one that leans by
            // 0.75 stays lower, between about 0 and -0.29.
            const double top = 0.8 - std::sqrt(std::max(0.1, 1 - lean * lean)) * (1.2 + 0.45 * Part(random));
            const double width = 0.03 + 0.02 * Part(random);
            QPainterPath blade(QPointF(root - width, 0.8));
            blade.quadTo(root + lean * 0.15 - width, 0.1, lean, top);
            blade.quadTo(root + lean * 0.15 + width, 0.15, root + width, 0.8);
            painter.fillPath(blade, Grey(0.55 + 0.45 * Part(random)));
        }
    });
}

// A figure in white, as large as the circle allows.
QImage Figure(const QImage& figure) {
    const QPointF middle(figure.width() / 2.0, figure.height() / 2.0);
    // Begins at 1, so a figure without visible pixels does not lead to a division by 0.
    double reach = 1;
    for (int y = 0; y < figure.height(); ++y)
        for (int x = 0; x < figure.width(); ++x)
            if (qAlpha(figure.pixel(x, y)) > 20)
                reach = std::max(reach, std::hypot(x + 0.5 - middle.x(), y + 0.5 - middle.y()));
    QImage white = figure;
    // Only the colours are inverted, so black turns white and what is see-through stays so.
    white.invertPixels(QImage::InvertRgb);
    return Drawing([&](QPainter& painter, Random&) {
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        // Comes on top of the scaling in Drawing: the farthest visible pixel, say 160 from the
        // middle, lands at 0.99.
        painter.scale(0.99 / reach, 0.99 / reach);
        painter.drawImage(-middle, white);
    });
}

}  // namespace

bool MakeTips(const QString& folder, const QString& figures) {
    const std::pair<QString, QImage (*)()> made[] = {
        {u"soft"_s, Soft},
        {u"hard"_s, Hard},
        {u"medium"_s, Medium},
        {u"flat"_s, Flat},
        {u"calligraphic"_s, Calligraphic},
        {u"square"_s, Square},
        {u"bristles"_s, Bristles},
        {u"dry"_s, DryFlat},
        {u"chalk"_s, Chalk},
        {u"charcoal"_s, Charcoal},
        {u"sponge"_s, Sponge},
        {u"spatter"_s, Spatter},
        {u"spray"_s, Spray},
        {u"watercolor"_s, Watercolor},
        {u"smoke"_s, Smoke},
        {u"sparkle"_s, Sparkle},
        {u"bubble"_s, Bubble},
        {u"grass"_s, Grass},
    };
    // The number keeps the order in the list, which is sorted by name: the first tip is the one to start
    // with.
    int number = 0;
    // Both loops below share the counter, so the figures follow the 18 made tips and the star
    // becomes 19-star.png.
    const auto save = [&](const QString& name, const QImage& tip) {
        return tip.save(QDir(folder).filePath(u"%1-%2.png"_s.arg(++number, 2, 10, QChar(u'0')).arg(name)));
    };
    for (const auto& [name, make] : made)
        if (!save(name, make())) return false;
    for (const QString& name : {u"star"_s, u"leaf"_s, u"blossom"_s, u"snowflake"_s}) {
        const QImage figure = ReadFigure(QDir(figures).filePath(name + u".svg"_s), kSide);
        // A missing or unreadable figure ends the run before Figure gets to see it.
        if (figure.isNull() || !save(name, Figure(figure))) return false;
    }
    return true;
}
