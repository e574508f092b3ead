// Styles of a selection of 2000 × 1500 on a photograph.

#include "bench.h"
#include "core/style/content_scale.h"
#include "core/style/layer_blend.h"
#include "core/style/layer_styles.h"

namespace {

constexpr Most kEffect{.milliseconds = 200};
constexpr Most kSlower{.milliseconds = 500};  // rays on one processor, or a whole layer
// Reaches from (2000, 1200) to (4000, 2700).
constexpr QRect kBox(2000, 1200, 2000, 1500);
const QRect kBounds = SelectionBounds({kWidth, kHeight});

// Returned by value, so that Ring can go on to change its own.
CObjSelect Ellipse() {
    CObjSelect selection;
    selection.SelectEllipse(kBox, Combine::New, kBounds);
    return selection;
}

CObjSelect Ring() {
    CObjSelect selection = Ellipse();
    // The margins come to 200 on each side, so the hole is an ellipse of 1600 x 1100 at (2200,
    // 1400). The ring is thus 200 wide where it crosses its axes.
    selection.SelectEllipse(kBox - (QMargins() + 200), Combine::Subtract, kBounds);
    return selection;
}

// Adds a row that applies the styles to the photo. Selection and styles are captured by value,
// because callers pass temporaries that are gone once this returns.
void Styles(const std::string& name, const Most& most, const CObjSelect& selection,
            const LayerStyles& styles) {
    // The styled picture comes back as a new value and has to be assigned to the photo.
    Change(name, most,
           [=](QImage& photo) { photo = ApplyLayerStyles(photo, selection, styles, photo.rect()); });
}

// Takes pointers to members of LayerStyles and switches on just those effects; everything else
// stays as constructed. The parameters are `auto` because each effect may have a type of its own.
// With<&S::bevel>() gives styles whose only change is bevel.on = true.
template <auto... effects>
LayerStyles With() {
    LayerStyles styles;
    (((styles.*effects).on = true), ...);
    return styles;
}

// Runs each effect alone and then all of them together, so that a slow sum can be traced to its
// part. A new effect needs its own row and a place in the last list.
void Effects(const std::string& shape, const CObjSelect& selection) {
    using S = LayerStyles;
    Group(shape);
    Styles("drop shadow", kEffect, selection, With<&S::dropShadow>());
    Styles("inner shadow", kEffect, selection, With<&S::innerShadow>());
    Styles("outer glow", kEffect, selection, With<&S::outerGlow>());
    Styles("inner glow", kEffect, selection, With<&S::innerGlow>());
    Styles("bevel", kEffect, selection, With<&S::bevel>());
    Styles("satin", kEffect, selection, With<&S::satin>());
    Styles("colour overlay", kEffect, selection, With<&S::colorOverlay>());
    Styles("gradient overlay", kEffect, selection, With<&S::gradientOverlay>());
    Styles("pattern overlay", kEffect, selection, With<&S::patternOverlay>());
    Styles("all nine", {.milliseconds = 1000}, selection,
           With<&S::dropShadow, &S::innerShadow, &S::outerGlow, &S::innerGlow, &S::bevel, &S::satin,
                &S::colorOverlay, &S::gradientOverlay, &S::patternOverlay>());
}

}  // namespace

void AddRows() {
    // Kept in a variable because the rows on contents need it again after the effects; they
    // capture copies of it.
    const CObjSelect ellipse = Ellipse();
    Effects("an ellipse", ellipse);
    Effects("a ring", Ring());

    Group("contents and layers");
    Change("contraction", kEffect, [=](QImage& photo) { ApplyShrink(photo, ellipse, {}); });
    Change("expansion", kEffect, [=](QImage& photo) { ApplyExpand(photo, ellipse, {}, Expansion::Whole); });
    Change("expansion of the edge", kSlower,
           [=](QImage& photo) { ApplyExpand(photo, ellipse, {}, Expansion::Edge); });
    Change("another layer, multiplied", kSlower,
           [](QImage& photo) { RenderLayerBlend(photo, {}, {.mode = 3, .added = Photo(2)}); });
}
