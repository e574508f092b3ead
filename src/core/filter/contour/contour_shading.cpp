// Effects that shade the surroundings of a contour with lighter and darker versions of their own colours.

#include "core/base/geometry.h"
#include "core/blend/modes.h"
#include "core/color/color_triple.h"
#include "core/filter/contour/contour_effects.h"

namespace {

// Dark where the picture gets darker towards the right, else light.
QRgb ShadeAt(const ContourPixel& p, QRgb color) {
    return p.falls ? DarkShade(color) : LightShade(color);
}

QPoint MirroredIn(const QRect& box, int x, int y) {
    return {box.left() + box.right() - x, box.top() + box.bottom() - y};
}

// What a drop shows of the colour behind it, where that gets clearly lighter or darker; else `pixel`.
QRgb SeenThroughDrop(QRgb pixel, QRgb behind, int distance, int radius) {
    const int grey = MeanGrey(behind);
    if (grey <= 100) return pixel;
    const QRgb shade = distance <= radius / 2 ? LightShade(behind) : DarkShade(behind);
    const int weight = static_cast<int>(FallOff(distance, radius) / 1.7);
    const QRgb shaded = MixColorsRoundedBack(behind, shade, weight);
    const int seen = (int(ChannelSum(shade) / 3.33) + int(ChannelSum(shaded) / 3.33)) / 2;
    if (seen - grey > seen / 8) {
        const QRgb lit = MapChannels(shaded, [](int c) { return c * 140 / 128; });
        const int gain = MeanGrey(lit) - grey;
        return gain > std::max(32, grey / 8)
                   ? BlendColor(Blend::Screen, shaded, behind, 255 - gain * 255 / grey)
                   : lit;
    }
    if (grey - seen > grey / 2.4) return BlendColor(Blend::ColorBurn, shaded, behind, 255 - (grey - seen));
    return pixel;
}

}  // namespace

void RoughWoodcut(ContourCanvas& canvas, const ContourPixel& p) {
    if (!p.OnColumn(canvas.amplitude / 4)) return;
    const QRect box = canvas.BoxAround(p, canvas.amplitude);
    const int radius = GetDistance(p.Place(), box.topLeft());
    const auto weights = WeightsByDistance(radius, [radius](int d) { return FallOff(d, radius); });
    canvas.ForEachInDisc(box, p.Place(), radius, [&](QRgb& pixel, int x, int y, int d) {
        pixel = MixColors(ShadeAt(p, canvas.ReferenceCopy[y][x]), pixel, 255 - weights[d]);
    });
}

// Each pixel moves towards a running mean of the shades met so far.
void ReflectiveSphere(ContourCanvas& canvas, const ContourPixel& p) {
    const int a = canvas.amplitude;
    if (!p.OnGridPoint(a / 2)) return;
    const auto weights = WeightsByDistance(a, [&](int d) { return FallOff(d, a) / (p.falls ? 4 : 3); });
    QRgb running = canvas[p.Place()];
    canvas.ForEachInDisc(canvas.open, p.Place(), a, [&](QRgb& pixel, int, int, int d) {
        running = MapChannels(running, ShadeAt(p, pixel), [](int c, int shade) { return (c + shade) / 2; });
        pixel = MixColors(pixel, running, weights[d]);
    });
}

// Each pixel throws a lighter copy to the left and downwards, and gets darker itself.
void SquareContrast(ContourCanvas& canvas, const ContourPixel& p) {
    if (!p.OnGridPoint(canvas.amplitude)) return;
    const QRect box = canvas.BoxAround(p, canvas.amplitude).adjusted(0, 0, -1, -1);
    const int radius = GetDistance(p.Place(), box.topLeft());
    const auto weights = WeightsByDistance(radius, [radius](int d) { return FallOff(d, radius) / 5; });
    canvas.ForEachInDisc(box, p.Place(), radius, [&](QRgb& pixel, int x, int y, int d) {
        const QRgb lighter = MixColors(pixel, LightShade(pixel), weights[d]);
        for (const QPoint to : {QPoint(x - 2, y), QPoint(x, y - 2)})
            if (canvas.Contains(to)) canvas[to] = WithAlphaOf(lighter, canvas[to]);
        pixel = MixColors(pixel, DarkShade(pixel), weights[d]);
    });
}

// Turns the brightness round and takes most of the colour.
void ContourShadow(ContourCanvas& canvas, const ContourPixel& p) {
    const int side = std::max(1, canvas.amplitude / 2), high = canvas.HighLevel;
    const QPoint corner(int(p.x - side / 2.0), int(p.y - side / 2.0));
    const QRect box(corner, QSize(p.x + side / 2 - corner.x(), p.y + side / 2 - corner.y()));
    const int radius = GetDistance(p.Place(), corner);
    const auto weights =
        WeightsByDistance(radius, [&](int d) { return (high - canvas.Held(high * d / radius)) / side; });
    canvas.ForEachInDisc(box, p.Place(), radius, [&](QRgb& pixel, int, int, int d) {
        const CColorTriple hsv = CColorTriple::Of(pixel).RgbToHsv();
        pixel = MixColors(pixel, CColorTriple{hsv.r, hsv.g / 4, 255 - hsv.b}.HsvToRgb().ToRgb(), weights[d]);
    });
}

// A lens of water near the contour, in which its box stands upside down.
void WaterDrop(ContourCanvas& canvas, const ContourPixel& p) {
    const int a = canvas.amplitude;
    if (!p.OnGridPoint(a)) return;
    Random random = canvas.random.ForRow(p.number);
    const int left = p.x - 2 * a + random.Below(a), top = p.y - 2 * a + random.Below(a);
    const int width = a + 2 * random.Below(a), height = a + 2 * random.Below(a);
    const QRect box = canvas.Box({left, top}, width, height);
    const int radius = (box.height() - 1) / 3;
    canvas.ForEachInDisc(box, MiddleOf(box), radius, [&](QRgb& pixel, int x, int y, int d) {
        const QPoint mirror = MirroredIn(box, x, y);
        if (canvas.Contains(mirror)) pixel = SeenThroughDrop(pixel, canvas[mirror], d, radius);
    });
}

// A disc shows its box upside down, drawn towards one colour in its middle.
void CurvedContrast(ContourCanvas& canvas, const ContourPixel& p) {
    const int a = canvas.amplitude, high = canvas.HighLevel;
    if (!p.OnColumn(a / 2)) return;
    Random random = canvas.random.ForRow(p.number);
    const int width = a + random.Below(a), height = a + random.Below(a);
    const QRect box = canvas.Box({p.x - a, p.y - a}, width, height);
    const int radius = (box.height() - 1) / 3;
    const QPoint middle = MiddleOf(box);
    const QRgb color = canvas.target[p.y][middle.x()];
    const auto weights =
        WeightsByDistance(radius, [&](int d) { return high - canvas.Held(high * d / radius); });
    canvas.ForEachInDisc(box, {p.x, middle.y()}, radius, [&](QRgb& pixel, int x, int y, int d) {
        const QPoint mirror = MirroredIn(box, x, y);
        if (canvas.Contains(mirror)) pixel = MixColors(canvas[mirror], color, weights[d]);
    });
}
