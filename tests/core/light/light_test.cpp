/*
 * Checks how lights are rendered, from the rays that BlendRays and PaintRays draw up to whole
 * compositions given to RenderLightComponents. The first test compares both ray passes with a
 * plain loop over the same rays. The others build a LightComposition with Add or Only and look at
 * single pixels, the box of lit pixels, the alpha, the centre or the returned messages. Rendered
 * works on copies and expects no message, so tests that need the changed centre or a message call
 * RenderLightComponents themselves.
 */
#include <gtest/gtest.h>

#include "core/light/light_kinds.h"
#include "core/light/light_pass.h"
#include "core/light/light_rays.h"
#include "core/light/lights.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The row of the centre that is not set.
constexpr int kRow = 149;

// Shifting by 0, 8 and 16 brings blue, green and red in turn into the lowest byte, which qBlue
// reads. Alpha is not compared.
void ExpectNear(QRgb seen, QRgb wanted) {
    for (const int shift : {0, 8, 16})
        EXPECT_NEAR(qBlue(seen >> shift), qBlue(wanted >> shift), 4) << std::hex << seen << " for " << wanted;
}

}  // namespace

TEST(LightRays, BandsGiveWhatRayAfterRayWouldGive) {
    Random random(7);
    // Coordinates run from -100 to 199, so that walks also begin, end or pass outside the 100 by
    // 130 picture.
    const auto point = [&] { return QPoint{random.Below(300) - 100, random.Below(300) - 100}; };
    LightRays rays{
        {Walk({5, 5}, {5, 90}), 0, 85}, {Walk({90, 7}, {-9, 7}), 3, 120}, {Walk({9, 9}, {9, 9}), 0, 1}};
    // Steps run from first up to, but not including, end. Here end may fall at or below first,
    // which gives a ray without pixels.
    for (int i = 0; i < 400; ++i)
        rays.push_back({Walk(point(), point()), random.Below(40), random.Below(400), i});
    const auto shade = [](const LightRay& ray, int step, QPoint) {
        // Ray number and step go into the colour, so that a wrong order or a shift by one step
        // shows. qRgb keeps the low byte of each: step 260 gives green 4.
        return Light{qRgb(ray.value, step, 200), 99};
    };

    QImage piled = NewPicture(100, 130, kBlack), covered = piled, blended = piled, painted = piled;
    for (const LightRay& ray : rays)
        for (int step = ray.first; step < ray.end; ++step)
            if (const QPoint pixel = ray.walk[step]; piled.rect().contains(pixel)) {
                // Each ray is laid upon what the earlier ones left at this pixel, so the order of
                // the rays counts.
                piled.setPixel(pixel, Lit(piled.pixel(pixel), shade(ray, step, pixel)));
                // This starts from black every time, so the last ray to reach a pixel decides its
                // colour alone.
                covered.setPixel(pixel, Lit(kBlack, shade(ray, step, pixel)));
            }
    BlendRays({WriteRows(blended), {}, random}, rays, shade);
    PaintRays({WriteRows(painted), {}, random}, rays, shade);
    EXPECT_EQ(blended, piled);
    EXPECT_EQ(painted, covered);
}

TEST(Lights, EachKindLightsThePictureAndKeepsItsAlpha) {
    ASSERT_EQ(LightKinds().size(), 18u);
    const QImage before = NewPicture(400, 300, qRgba(0, 0, 0, 77));
    for (const LightKind& kind : LightKinds()) {
        const QImage after = Rendered(Only(kind.name), before);
        EXPECT_NE(after, before) << kind.name.toStdString();
        // Only alpha survives this conversion, so the changed colours do not disturb the
        // comparison.
        EXPECT_EQ(after.convertToFormat(QImage::Format_Alpha8),
                  before.convertToFormat(QImage::Format_Alpha8));
    }
}

TEST(Lights, HaveTheirColoursAtTheirPlaces) {
    const struct {
        QString kind;
        QPoint pixel;
        QRgb color;
    } cases[] = {
        {u"辉光球"_s, {200, kRow}, qRgb(255, 255, 255)},
        {u"辉光球"_s, {225, kRow}, qRgb(140, 140, 189)},
        {u"辉光球"_s, {275, kRow}, qRgb(41, 41, 60)},
        {u"辉光球"_s, {301, kRow}, kBlack},
        {u"带状"_s, {200, kRow}, qRgb(161, 0, 0)},
        {u"带状"_s, {250, kRow}, qRgb(80, 0, 0)},
        {u"光盘散焦"_s, {220, kRow}, kBlack},
        {u"光盘散焦"_s, {245, kRow}, qRgb(255, 255, 255)},
        {u"光盘"_s, {124, 224}, qRgb(127, 0, 0)},
        {u"椭圆形"_s, {275, kRow}, qRgb(88, 43, 43)},
        {u"衰减光环"_s, {298, kRow}, qRgb(45, 29, 29)},
        {u"星盾面"_s, {200, kRow}, qRgb(161, 0, 0)},
        {u"彩虹扇形"_s, {200, 280}, kBlack},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.kind.toStdString());
        ExpectNear(Rendered(Only(c.kind)).pixel(c.pixel), c.color);
    }
}

TEST(Lights, TheStripeTurnsAndTheBallGetsItsRing) {
    LightComposition stripe;
    // A reference into stripe itself. Rendered takes a copy, so the new angle below reaches the
    // second picture only.
    int& angle = Add(stripe, u"带状"_s).rows[3];
    EXPECT_EQ(LitBox(Rendered(stripe)).size(), QSize(199, 19));  // its edge has no strength
    angle = 50;
    EXPECT_EQ(LitBox(Rendered(stripe)).size(), QSize(19, 199));

    LightComposition ball;
    Add(ball, u"辉光球"_s).flags[1] = true;
    // This pixel is 150 to the right of the centre, while the plain ball is expected to be black
    // from 101 on, so what is seen here is the ring.
    ExpectNear(Rendered(ball).pixel(350, kRow), qRgb(64, 0, 0));
}

TEST(Lights, TheColourRingIsClosed) {
    // Its outline begins to the right of the centre; how near it ends depends on the size.
    for (int height = 310; height < 330; height += 2) {
        // Height 310 gives width 413, so the column looked at is 206 + 123 = 329, in the 24 rows
        // from 143 to 166.
        const int width = height * 4 / 3;
        const QImage ring = Rendered(Only(u"色环"_s), NewPicture(width, height, kBlack));
        for (int y = height / 2 - 12; y < height / 2 + 12; ++y)
            EXPECT_NE(ring.pixel(width / 2 + width * 3 / 10, y), kBlack) << height << " at " << y;
    }
}

TEST(Lights, AWeakLightLeavesThoseBeneathIt) {
    for (const QString& name : {u"带状"_s, u"色度扇形"_s, u"彩虹扇形"_s}) {
        LightComposition lights;
        Add(lights, u"辉光球"_s).rows[1] = kFullSetting;
        const QImage ball = Rendered(lights);
        Add(lights, name).rows = {4, 50, 100, 100, 4, 4, 100, 4, 4};
        const QImage both = Rendered(lights);
        // Without this, a light that drew nothing at all would pass the check below.
        EXPECT_NE(both, ball);
        // The greatest loss of blue at one pixel. It starts at 0, so pixels that became brighter
        // do not count.
        int darkest = 0;
        for (int y = 0; y < 300; ++y)
            for (int x = 0; x < 400; ++x)
                darkest = std::max(darkest, qBlue(ball.pixel(x, y)) - qBlue(both.pixel(x, y)));
        EXPECT_LE(darkest, 12) << name.toStdString();
    }
}

TEST(Lights, TheFirstOneSetsACentreWhereThereIsNone) {
    // A centre outside the picture, like (900, 10), is replaced as if there were none, but one on
    // the corner pixel (0, 299) is kept.
    const struct {
        QString kind;
        std::optional<QPoint> before;
        QPoint after;
    } cases[] = {{u"辉光球"_s, {}, {200, kRow}},
                 {u"光盘"_s, {}, {100, 224}},
                 {u"辉光球"_s, QPoint(0, 299), {0, 299}},
                 {u"辉光球"_s, QPoint(900, 10), {200, kRow}}};
    for (const auto& c : cases) {
        LightComposition lights = Only(c.kind);
        lights.centre = c.before;
        QImage picture = NewPicture(400, 300, kBlack);
        // Writes the chosen centre back into lights, which Rendered would lose with its copy.
        RenderLightComponents(picture, lights);
        EXPECT_EQ(lights.centre, c.after);
    }
}

TEST(Lights, OneThatIsTooSmallSaysSoAndTheOthersAreDrawn) {
    LightComposition lights;
    Add(lights, u"辉光球"_s).rows[1] = kLeastSetting;
    Add(lights, u"带状"_s);
    QImage picture = NewPicture(64, 48, kBlack);
    // The failed ball gives one message and does not stop the stripe after it.
    EXPECT_EQ(RenderLightComponents(picture, lights), QStringList{u"构建失败"_s});
    EXPECT_FALSE(LitBox(picture).isEmpty());
}

// What the dialog greys must be unread, and all else must be read.
TEST(Lights, TheTableKnowsWhichSettingsAreRead) {
    for (const LightKind& kind : LightKinds()) {
        LightComposition lights;
        lights.centre = QPoint(130, 90);
        LightComponentSettings& settings = Add(lights, kind.name);
        settings.flags[1] = true;
        settings.colors[0] = qRgb(90, 9, 9);                    // dark enough to be raised
        if (kind.name == u"星形滤镜"_s) settings.rows[4] = 10;  // few arms have room to widen
        const QImage plain = Rendered(lights);
        // Puts another value in, compares with the plain picture, and puts the old one back: after
        // the first swap `other` holds it. The picture must stay equal exactly when the table says
        // Never.
        const auto check = [&](const auto& setting, auto& value, auto other) {
            std::swap(value, other);
            EXPECT_EQ(Rendered(lights) == plain, setting.use == LightUse::Never)
                << kind.name.toStdString() << setting.label.toStdString();
            std::swap(value, other);
        };
        for (size_t i = 0; i < kind.rows.size(); ++i)
            check(kind.rows[i], settings.rows[i], settings.rows[i] > 100 ? 31 : 191);
        for (size_t i = 0; i < kind.flags.size(); ++i)
            check(kind.flags[i], settings.flags[i], !settings.flags[i]);
        for (size_t i = 0; i < kind.colors.size(); ++i)
            check(kind.colors[i], settings.colors[i], qRgb(9, 200, 9));
    }
}

TEST(Lights, EndAndStayInsideAtTheEndsOfTheirRanges) {
    Random random;
    for (const QSize size : {QSize(1, 1), QSize(64, 48), QSize(2, 300)})
        for (const QPoint centre :
             {QPoint(), QPoint(size.width() / 2, size.height() - 1 - size.height() / 2)})
            for (const LightKind& kind : LightKinds())
                for (int round = 0; round < 16; ++round) {
                    LightComposition lights;
                    lights.centre = centre;
                    LightComponentSettings& settings = Add(lights, kind.name);
                    // Rounds 0 and 1 set every row to the least, 2 and 3 to the full setting, so
                    // that with the first flag changing each round all four pairs occur. Later
                    // rounds draw an end for each row.
                    for (int& row : settings.rows)
                        row = (round < 4 ? round / 2 : random.Below(2)) ? kFullSetting : kLeastSetting;
                    settings.flags = {round % 2 == 0, true};
                    if (round % 3 == 0) settings.colors[0] = kBlack;
                    QImage picture = NewPicture(size.width(), size.height(), qRgba(9, 9, 9, 200));
                    // The messages are ignored, since a light may well be too small for such a
                    // picture.
                    RenderLightComponents(picture, lights);
                    ASSERT_EQ(qAlpha(picture.pixel(centre)), 200);
                }
}
