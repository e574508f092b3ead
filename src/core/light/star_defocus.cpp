// Thin lines that make a star: they are strung from a rectangle's sides to the inner third of a diagonal.

#include "core/base/geometry.h"
#include "core/light/light_rays.h"
#include "core/light/renderers.h"

namespace {

constexpr int kBorder = 4;  // of the box, which gets no light
constexpr int kLeastBox = 11;

// Around the middle of the picture, or turned towards the centre when that lies elsewhere. Lower left, lower
// right, upper left, upper right.
std::array<QPoint, 4> Corners(const LightCanvas& canvas, int size, bool stretched) {
    const QPoint middle = canvas.Middle();
    const auto reach = [=](int side) { return (stretched ? side : side / 3) * size / 100.0 + 1; };
    const double dx = reach(canvas.Width()), dy = reach(canvas.Height());
    const int left = static_cast<int>(middle.x() - dx), right = static_cast<int>(middle.x() + dx);
    const int low = static_cast<int>(middle.y() - dy), high = static_cast<int>(middle.y() + dy);
    std::array<QPoint, 4> corners{{{left, low}, {right, low}, {left, high}, {right, high}}};
    if (canvas.centre == middle) return corners;
    const double turn = GetAngle(canvas.centre, middle);
    for (QPoint& corner : corners)
        corner =
            PolarToPoint(canvas.centre, GetAngle(corner, canvas.centre) + turn, GetDistance(corner, middle));
    return corners;
}

// The lines have 32 levels a channel, which makes the steps between them.
int LineColor(QRgb color) {
    const auto coarse = [](int channel) { return (channel >> 3) * 255 / 31; };
    return static_cast<int>(qRgba(coarse(qRed(color)), coarse(qGreen(color)), coarse(qBlue(color)), 0));
}

// All lines of the star; their value is their colour.
LightRays StarLines(const std::array<QPoint, 4>& corners, QRgb color) {
    const auto [lowLeft, lowRight, highLeft, highRight] = corners;
    const Walk diagonal(highRight, lowLeft), crossing(highLeft, lowRight);
    const int third = diagonal.Length() / 3;
    const double sawLength = std::max(1.0, diagonal.Length() / 10.0);
    const struct {
        Walk edge;
        bool backwards;  // ends on the second half of the middle third
        int leastGrey;
    } fans[] = {{{highLeft, lowLeft}, false, 78},
                {{highRight, lowRight}, false, 78},
                {{lowLeft, lowRight}, true, 78},
                {{highRight, highLeft}, false, 87}};

    LightRays lines;
    for (const auto& fan : fans)
        ForEachStep(fan.edge, WalkEnd::Excluded, [&](QPoint end, int step) {
            const qint64 length = fan.edge.Length(), half = third / 2;
            const qint64 along =
                fan.backwards ? half + (length - step) * half / length : step * half / length;
            const int saw = static_cast<int>(step % static_cast<int>(sawLength) * 255 / sawLength);
            const Light grey{qRgb(128, 128, 128), std::clamp(saw, fan.leastGrey, 128)};
            const Walk walk(diagonal[third + static_cast<int>(along)], end);
            lines.push_back({walk, 0, walk.Length(), LineColor(Lit(color, grey))});
        });
    lines.push_back({diagonal, third, 2 * third, LineColor(color)});
    lines.push_back({crossing, 0, crossing.Length(), LineColor(color)});
    return lines;
}

}  // namespace

Status RenderStarDefocus(LightCanvas& canvas, const LightComponentSettings& light) {
    const auto [brightness, size] = light.Numbers<2>();
    const auto corners = Corners(canvas, size, light.Stretched());
    const QRect box = BoxAround(corners).adjusted(0, 0, 1, 1);
    const int shorter = std::min(box.width(), box.height());
    if (shorter < kLeastBox) return Status::Failed(QStringLiteral("尺寸太小，无法创建"));

    const QRect lit = box.adjusted(kBorder, kBorder, -kBorder, -kBorder);
    const QPoint brightest = box.topLeft() + QPoint(box.width() / 2, box.height() / 2);
    const int peak = Share(255, brightness);
    PaintRays(canvas, StarLines(corners, light.Color()), [&](const LightRay& line, int, QPoint pixel) {
        if (line.value == 0 || !lit.contains(pixel)) return Light{};
        const int strength = static_cast<int>(peak - GetDistance(pixel, brightest) * peak / (shorter / 2.0));
        return Light{static_cast<QRgb>(line.value), std::max(0, strength) / 2};
    });
    return {};
}
