/*
 * Lays one picture over another with RenderLayerBlend and checks what comes out. A table of blends
 * is judged by one pixel of a small picture, then the box of changed pixels shows where offset and
 * selections let the blend through.
 */
#include "core/style/layer_blend.h"

#include "core/style/style_fixture.h"

namespace {

constexpr int kMultiply = 3;

}  // namespace

TEST(LayerBlend, ModesChannelsAndMasks) {
    using enum LayerBlend::Channel;
    const QRgb color = qRgb(10, 40, 100);
    const struct {
        LayerBlend blend;
        // Multiply gives 200 * 100 / 255 = 78. The 128 after the mode takes that about halfway to
        // the plain 100, so 88, and a transparency of 128 goes halfway back to 200, so 144.
        QRgb added, mask, expected;
    } cases[] = {
        {{kMultiply, 128, 0}, Grey(100), 0, Grey(88)},
        {{kMultiply, 128, 128}, Grey(100), 0, Grey(144)},
        {{kMultiply, 128, 255}, Grey(100), 0, Grey(200)},
        {{}, color, 0, color},
        {{}, qRgba(1, 2, 3, 0), 0, Grey(200)},
        {{}, qRgba(0, 0, 0, 51), 0, Grey(160)},
        {{.transparency = 255}, qRgba(0, 0, 0, 51), 0, Grey(200)},
        {{.currentChannel = Red}, color, 0, qRgb(50, 200, 200)},
        {{.currentChannel = Red, .addedChannel = Blue}, color, 0, qRgb(100, 200, 200)},
        {{.addedChannel = Green}, color, 0, qRgb(200, 40, 200)},
        {{.transparency = 255, .currentChannel = Red}, color, 0, Grey(200)},
        {{kMultiply}, Grey(100), kBlack, Grey(78)},
        {{kMultiply}, Grey(100), kWhite, Grey(200)},
        {{.maskChannel = Red}, color, kStyleRed, Grey(200)},
        {{.maskChannel = Green}, color, kStyleRed, color},
    };
    for (auto c : cases) {
        QImage picture = NewPicture(4, 4, Grey(200));
        c.blend.added = NewPicture(4, 4, c.added);
        // An opaque black is not 0, so it still makes a mask. The mask just reaches the tested
        // pixel (1, 2).
        if (c.mask) c.blend.mask = NewPicture(2, 3, c.mask);
        RenderLayerBlend(picture, {}, c.blend);
        EXPECT_EQ(picture.pixel(1, 2), c.expected) << std::hex << c.expected;
    }
}

TEST(LayerBlend, KeepsToTheOverlapAndBothSelections) {
    const QImage paper = NewPicture(100, 100, kWhite);
    LayerBlend blend{.added = NewPicture(80, 80, kBlack), .addedAt = {40, -20}};
    const auto changed = [&](const CMaskBitmap& selection) {
        QImage picture = paper;
        RenderLayerBlend(picture, selection, blend);
        return Difference(picture, paper).box;
    };
    EXPECT_EQ(changed({}), QRect(40, 0, 60, 60));
    // Counted from the corner of the added picture: shifted by (40, -20), it ends at y = 54 in the
    // paper.
    blend.addedSelection = Selected({{10, 0, 70, 75}});
    EXPECT_EQ(changed(Selected({kSquare})), QRect(50, 30, 20, 25));
    blend.addedAt = {100, 0};
    EXPECT_TRUE(changed({}).isEmpty());
}
