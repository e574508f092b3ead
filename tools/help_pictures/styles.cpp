// Each style on a caption, and the contraction and expansion of the painting's balloon.
#include <QPainter>

#include "album.h"
#include "core/style/content_scale.h"
#include "core/style/layer_styles.h"
#include "ui/widgets/gradient_template_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QSize kCard(kWhole.width(), 90);
constexpr QRgb kPaper = qRgb(238, 232, 220), kNight = qRgb(30, 36, 52);
constexpr QRgb kInk = qRgb(70, 130, 185), kBlack = qRgb(0, 0, 0), kGold = qRgb(255, 205, 80);

// Card and mask are both drawn by this function, so letters and selection match. The size is in
// pixels and does not hang on the resolution of the screen. Without subpixel smoothing the edges
// get no colour fringes.
void DrawCaption(QImage& picture, QRgb color) {
    QPainter painter(&picture);
    QFont font;
    font.setPixelSize(70);
    font.setWeight(QFont::Black);
    font.setStyleStrategy(QFont::NoSubpixelAntialias);
    font.setLetterSpacing(QFont::AbsoluteSpacing, 8);
    painter.setFont(font);
    painter.setPen(QColor(color));
    // The spacing of 8 also follows the last letter, so centred text sits 4 pixels too far left;
    // the shift by 4 evens that out.
    painter.drawText(picture.rect().translated(4, -3), Qt::AlignCenter, u"山水"_s);
}

// Draws the caption on a card, selects the same letters and applies the styles to them. `styles`
// comes by value because the pattern is put in here.
void KeepStyle(const Album& album, const QString& name, LayerStyles styles, QRgb ground = kPaper) {
    QImage card = NewPicture(kCard.width(), kCard.height(), ground);
    // White letters on black become the selection: the grey value tells how far a pixel belongs to
    // it, so smoothed edges stay soft. The mask needs the size of the card for the two to lie on
    // each other.
    QImage mask = NewPicture(kCard.width(), kCard.height(), kBlack);
    DrawCaption(card, kInk);
    DrawCaption(mask, qRgb(255, 255, 255));
    CObjSelect caption;
    caption.SetImage(mask.convertToFormat(QImage::Format_Grayscale8));
    caption.Trim();
    caption.Finish();
    // Set for each style alike, so a pattern given by the caller would be replaced.
    styles.pattern = Painting(kHalf);
    album.Keep(ApplyLayerStyles(card, caption, styles, card.rect()), name);
}

}  // namespace

// The names of the files are fixed here. Each call switches on one style and leaves the others at
// their defaults, so a card shows that style alone.
void TakeStyles(const Album& album) {
    KeepStyle(album, u"drop_shadow"_s,
              {.dropShadow = {.on = true, .color = kBlack, .angle = 135, .distance = 5}});
    KeepStyle(album, u"inner_shadow"_s,
              {.innerShadow = {.on = true, .color = kBlack, .opacity = 200, .distance = 4, .size = 99}});
    // Both glows are golden and stand on the dark ground, where light can be seen.
    KeepStyle(album, u"outer_glow"_s,
              {.outerGlow = {.on = true, .opacity = 220, .color = kGold, .decay = 70, .range = 70}}, kNight);
    KeepStyle(album, u"inner_glow"_s,
              {.innerGlow = {.on = true, .opacity = 255, .color = kGold, .decay = 60, .centred = false}},
              kNight);
    KeepStyle(album, u"bevel"_s, {.bevel = {.on = true, .size = 7, .baseColor = kInk}});
    KeepStyle(album, u"satin"_s,
              {.satin = {.on = true, .foreColor = kInk, .backColor = kGold, .opacity = 100}});
    KeepStyle(album, u"color_overlay"_s,
              {.colorOverlay = {.on = true, .color = qRgb(205, 60, 45), .opacity = 100}});
    KeepStyle(
        album, u"gradient_overlay"_s,
        {.gradientOverlay = {.on = true, .gradient = GradientTemplate(), .baseOpacity = 0, .opacity = 100}});
    KeepStyle(album, u"pattern_overlay"_s, {.patternOverlay = {.on = true, .opacity = 100, .scale = 40}});

    const QImage painting = Painting(kHalf);
    CObjSelect balloon;
    // Fitted by hand to Painting(kHalf): there the balloon spans about x 47 to 78 and y 11 to 56
    // with its basket, and the ellipse covers x 41 to 84 and y 4 to 59. When the painting or kHalf
    // changes, these numbers must follow.
    balloon.SelectEllipse(QRect(41, 4, 44, 56), Combine::New, painting.rect());
    // The change runs within KeepPair, so it may hold the selection by reference.
    album.KeepPair(
        painting, [&](QImage& p) { ApplyExpand(p, balloon, {}, Expansion::Whole); }, u"expand"_s);
    album.KeepPair(
        painting, [&](QImage& p) { ApplyShrink(p, balloon, {}); }, u"contract"_s);
}
