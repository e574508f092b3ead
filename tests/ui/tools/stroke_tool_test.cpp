/*
 * Drags scripted strokes over a test picture with many of the painting tools and compares the
 * pixels left behind. One helper builds a faded selection; another works out, from a stroke made
 * without a selection, what the selected one should leave. Each run calls Begin first, which gives
 * the tool a fresh picture, and then sets options and selection.
 */
#include "core/color/color_match.h"
#include "ui/workbench.h"

namespace {

// It reaches beyond the layer and fades out in its middle.
CObjSelect Feathered(const QSize& layer) {
    CObjSelect selection;
    // The rectangle covers x from -40 to 59, so on the 120 pixel wide layers used here its right
    // edge fades near the middle.
    selection.SelectRect({-40, 20, 100, 60}, Combine::New, SelectionBounds(layer));
    EXPECT_TRUE(selection.Feather(20));
    return selection;
}

// Each part of a pixel goes as far as the selection weighs.
QImage Confined(const QImage& before, const QImage& after, const CObjSelect& selection) {
    return Painted(before.width(), before.height(), [&](int x, int y) {
        const int mask = selection.ValueAt(x, y);
        // A mask of 128 or less gives no change, and 200 gives 144 of 255. At 255 the formula
        // would reach just 254, so full selection is set apart to let the whole change through.
        const int weight = mask == 255 ? 255 : std::max(0, 2 * mask - 256);
        const auto part = [&](int (*of)(QRgb)) {
            const int from = of(before.pixel(x, y)), to = of(after.pixel(x, y));
            return from + (to - from) * weight / 255;
        };
        return qRgba(part(qRed), part(qGreen), part(qBlue), part(qAlpha));
    });
}

TEST(StrokeTool, ASelectionActsOnceOnTheWholeStroke) {
    const QImage ground = Painted(120, 100, [](int x, int y) {
        return qRgb(90 + x * 37 % 60 + y / 2, 60 + y * 53 % 50 + x / 2, 40 + x);
    });
    const CObjSelect selection = Feathered(ground.size());
    Workbench p;
    const auto rubbed = [&](ToolId tool, const CObjSelect& in) {
        p.Begin(tool, Painted(120, 100, [](int x, int y) { return Grey(x / 9 % 2 * 90 + y); }));
        p.Layer().picture = ground;
        p.Document().AddHistoryStep(QStringLiteral("ground"));
        p.Layer().selection = in;
        if (tool == kToolHealingBrush || tool == kToolCloneStamp) p.Drag({{20, 60}}, Qt::AltModifier);
        // Out of the selection and back, several times.
        p.Drag({{30, 40}, {100, 50}, {30, 46}, {100, 40}, {30, 50}, {100, 46}, {40, 40}});
        return p.Layer().picture;
    };
    for (const ToolId tool : {kToolBrush, kToolPencil, kToolColorReplace, kToolPatternStamp,
                              kToolHealingBrush, kToolCloneStamp, kToolHistoryBrush, kToolArtHistoryBrush,
                              kToolEraser, kToolBackgroundEraser, kToolDodge, kToolBurn, kToolSponge}) {
        const QImage made = rubbed(tool, selection);
        EXPECT_NE(made, ground) << tool;
        // The same stroke without a selection, weighed once. It crosses the faded edge six times,
        // so a tool that weighed each pass by itself would differ there.
        const QImage wanted = Confined(ground, rubbed(tool, {}), selection);
        EXPECT_EQ(Difference(wanted, made).count, 0) << tool;
    }
}

TEST(StrokeTool, FaintClicksAddUpAlsoWhenAColourIsTakenBetweenThem) {
    Workbench p;
    p.Begin(kToolBrush, NewPicture(60, 60, qRgb(225, 180, 160)));
    p.Options().m_nBrushOpacity = 4;
    p.frame.Tools().SetForeground(qRgb(200, 150, 120));
    for (int i = 0; i < 150; ++i) {
        p.frame.Tools().Choose(kToolEyedropper);
        p.frame.Tools().Choose(kToolBrush);
        p.Click({30, 30});
    }
    // At 4 percent a gap of 12 moves by less than half a level, so clicks rounded to whole levels
    // would stall far outside the tolerance of 2.
    EXPECT_LE(ColorStep(p.Pixel(30, 30), qRgb(200, 150, 120)), 2);
    // Strokes whose dabs don't add up do so themselves.
    p.Begin(kToolBrush, NewPicture(60, 60, qRgb(225, 180, 160)));
    p.Options().brush.fromPicture = true;
    p.Options().brush.maxOpacity = 2;
    p.frame.Tools().SetForeground(qRgb(120, 60, 200));
    for (int i = 0; i < 20; ++i) p.Drag({{10, 30}, {50, 30}});
    // Twenty strokes at 2 percent leave 0.98^20, about 0.67, of the old colour: red goes a third
    // of the way from 225 to 120, which is 190. Dabs adding up within a stroke would go further.
    EXPECT_LE(ColorStep(p.Pixel(30, 30), qRgb(190, 140, 173)), 3);
}

TEST(StrokeTool, NothingSpreadsThatWasDoneWhereNothingIsSelected) {
    const QImage ground = Painted(120, 100, [](int x, int y) { return Grey(x * y * 31 % 256); });
    Workbench p;
    const auto rubbed = [&](ToolId tool, const std::vector<QPoint>& way) {
        p.Begin(tool, ground);
        p.Options().brush.size = 20;
        p.Options().m_bSpotHealOriginal = true;
        p.Layer().selection = Feathered(ground.size());
        p.Drag(way);
        return p.Layer().picture;
    };
    for (const ToolId tool : {kToolBlur, kToolSharpen, kToolSmudge, kToolGlassPen, kToolSpotHealing}) {
        const QImage made = rubbed(tool, {{110, 50}, {70, 50}, {50, 50}, {30, 50}, {70, 50}, {30, 50}});
        EXPECT_NE(made, ground) << tool;
        // The same in quicker moves, after some rubbing beside the selection.
        const QImage again =
            rubbed(tool, {{110, 50}, {70, 40}, {70, 60}, {70, 40}, {110, 50}, {30, 50}, {70, 50}, {30, 50}});
        // Both ways end with the same passes over the selection, so neither the extra rubbing near
        // x = 70 nor the longer jumps may show in a single pixel.
        EXPECT_EQ(Difference(made, again).count, 0) << tool;
    }
}

}  // namespace
