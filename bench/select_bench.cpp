// Selections on a photograph.

#include <algorithm>

#include "bench.h"
#include "core/base/random.h"
#include "core/select/by_color.h"
#include "core/select/masked.h"
#include "core/select/quick_select.h"
#include "core/select/selection_transform.h"

namespace {

constexpr Most kAtOnce{.milliseconds = 100};  // what nobody notices
constexpr QRect kWhole(0, 0, kWidth, kHeight);
const QRect kBounds = SelectionBounds(kWhole.size());

// A sky over a rough ground, both with the noise of a camera.
const QImage& Landscape() {
    // Made at the first call and then shared, so all rows that search by colour see the same
    // pixels.
    static const QImage photo = [] {
        QImage picture = NewPicture(kWidth, kHeight);
        const Rows rows = WriteRows(picture);
        ForEachRow(kHeight, [&](int y) {
            // Each row draws from a generator of its own, made from a fixed seed and the row's
            // number. The picture is therefore the same every time, in whatever order the rows are
            // filled.
            Random random = Random(1).ForRow(y);
            const bool sky = y < 2500;
            // The sky brightens slowly downwards, from 150 at the top to 174 at row 2499, and
            // varies by less than 8. The ground stays at a base of 60 but varies by up to 89, so
            // it reaches 149 and ends just below the darkest sky.
            const int base = sky ? 150 + y / 100 : 60, noise = sky ? 8 : 90;
            for (int x = 0; x < kWidth; ++x) {
                const int v = base + random.Below(noise);
                // A bluish tint: a value of 160 becomes red 120, green 160 and blue 190.
                rows[y][x] = qRgb(v * 3 / 4, v, std::min(255, v + 30));
            }
        });
        return picture;
    }();
    return photo;
}

// Fills the picture from edge to edge and so covers about 79 per cent of it (a quarter of pi).
const CObjSelect& Ellipse() {
    static const CObjSelect ellipse = [] {
        CObjSelect selection;
        selection.SelectEllipse(kWhole, Combine::New, kBounds);
        return selection;
    }();
    return ellipse;
}

void Wand(const std::string& name, QPoint place, int tolerance) {
    // Every run starts from an empty selection of its own, so nothing has to be put back between
    // runs.
    Row(name, {.milliseconds = 300},
        [=] { CObjSelect().MagicWand(place, tolerance, Landscape(), Combine::New); });
}

// Changes a selection that covers most of the picture.
void OnSelection(const std::string& name, const Most& most, const std::function<void(CObjSelect&)>& change) {
    // Both lambdas must reach the same selection, hence the shared pointer: one changes it, the
    // other sets it back to the ellipse. Without the second, an expansion would go on from the
    // result of the last.
    const auto selection = std::make_shared<CObjSelect>();
    Row(
        name, most, [=] { change(*selection); }, [=] { *selection = Ellipse(); });
}

// Plays a whole drag with the mouse: the frame is taken at the top left corner of the ellipse's
// bounds and pulled 500 to the right and 300 down. The selection receives the result on release,
// so the three calls must keep this order.
void Distort(CObjSelect& selection) {
    SelectionTransform frame(selection, SelectionTransform::Kind::Curves, kBounds);
    frame.Press({0, 0});
    frame.Drag({500, 300});
    frame.Release(selection);
}

}  // namespace

void AddRows() {
    Group("Making a selection");
    Row("all", kAtOnce, [] { CObjSelect().SelectRect(kWhole, Combine::New, kWhole); });
    Row("ellipse", kAtOnce, [] { CObjSelect().SelectEllipse(kWhole, Combine::New, kBounds); });
    Wand("magic wand on the sky", {3000, 1000}, 30);
    Wand("magic wand on rough ground", {3000, 3500}, 55);
    OnSelection("quick selection, one move", {.milliseconds = 30}, [](CObjSelect& s) {
        // A short move of 37 pixels to the right, added to the ellipse that is already selected.
        SelectBrushStroke(s, Landscape(), {1000, 1000}, {1037, 1000}, Combine::Add);
    });

    Group("Changing a selection of most of the picture");
    OnSelection("add a rectangle", kAtOnce,
                [](CObjSelect& s) { s.SelectRect(QRect(0, 0, 3000, 2000), Combine::Add, kBounds); });
    OnSelection("inverse", kAtOnce, [](CObjSelect& s) { s.Invert(kWhole.size()); });
    OnSelection("feather by 100", {}, [](CObjSelect& s) { (void)s.Feather(100); });
    OnSelection("expand by 20", {}, [](CObjSelect& s) { s.Expand(20); });
    // Contracting is the same call with a negative distance.
    OnSelection("contract by 20", {}, [](CObjSelect& s) { s.Expand(-20); });
    OnSelection("expand by 200", {}, [](CObjSelect& s) { s.Expand(200); });
    OnSelection("border of 20", {}, [](CObjSelect& s) { s.MakeBorder(20); });
    OnSelection("turn by 30 degrees", {}, [](CObjSelect& s) { s.Rotate(30); });
    OnSelection("bend", {}, Distort);
    OnSelection("grow", {}, [](CObjSelect& s) { SelectGrow(s, Landscape()); });
    OnSelection("similar colours", {}, [](CObjSelect& s) { SelectSimilar(s, Landscape()); });

    Group("Changing a picture inside a selection");
    // Here the selection is only read and the picture changes, so the shared ellipse serves
    // without being restored.
    Change("write back by the mask", {}, [](QImage& p) { WriteBackMasked(p, Ellipse(), Photo(2)); });
}
