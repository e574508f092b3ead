// The controls on the bars of the tools that move and look, followed to what is seen.

#include <QPlainTextEdit>

#include "ui/workbench.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct NavigateBars : testing::Test, Workbench {
    // A layer of 20 by 10 on a canvas of 100 by 60.
    void BeginWithLayer(ToolId tool) {
        Begin(tool, NewPicture(100, 60, kWhite));
        Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(20, 10, kFore)), u"+"_s).offset = {7, 9};
    }
};

TEST_F(NavigateBars, TheMoveBarAlignsTheLayer) {
    // Each item changes one direction and leaves the other at 7 or 9. Centred down is (60 - 10) /
    // 2 = 25 and at the bottom 60 - 10 = 50; across it is 40 and 80.
    const std::tuple<QString, QString, QPoint> cases[] = {
        {u"垂直对齐"_s, u"Y轴上对齐"_s, {7, 0}},  {u"垂直对齐"_s, u"Y轴中对齐"_s, {7, 25}},
        {u"垂直对齐"_s, u"Y轴下对齐"_s, {7, 50}}, {u"水平对齐"_s, u"X轴左对齐"_s, {0, 9}},
        {u"水平对齐"_s, u"X轴中对齐"_s, {40, 9}}, {u"水平对齐"_s, u"X轴右对齐"_s, {80, 9}}};
    for (const auto& [list, item, corner] : cases) {
        BeginWithLayer(kToolMove);
        Set(Bar(), list, item);
        EXPECT_EQ(Document().CurrentRect().topLeft(), corner) << item.toStdString();
    }
}

TEST_F(NavigateBars, TheMoveBarPicksAndFramesLayers) {
    frame.setUpdatesEnabled(true);
    for (const bool picks : {false, true}) {
        // The two boxes are always set to opposite states, so a box that acted on the other's
        // option would be noticed.
        const bool frames = !picks;
        BeginWithLayer(kToolMove);
        Enter(Bar(), {{u"自动选择对象"_s, picks}, {u"显示边界"_s, frames}});
        // The layer begins at x = 7, so this point lies two pixels to its left, where only the
        // frame can change the white.
        EXPECT_EQ(View().viewport()->grab().toImage().pixel(At({5, 14})) != kWhite, frames);
        // The click below hits the upper layer, but only the automatic choice may change over to
        // it from the bottom one.
        Document().SetCurrentLayer(0);
        Click({15, 14});
        EXPECT_EQ(Document().CurrentIndex(), picks ? 1 : 0);
    }
}

TEST_F(NavigateBars, TheFrameOfALayerLeavesItsSelectionToBeSeen) {
    frame.setUpdatesEnabled(true);
    BeginWithLayer(kToolMove);
    Choose(*this, kSelectAll);
    const auto shown = [&] { return View().viewport()->grab().toImage(); };
    Options().m_bMoveShowBounds = false;
    const QImage without = shown();
    Options().m_bMoveShowBounds = true;
    const QImage with = shown();
    const QRect layer = View().Map().ToView(QRectF(Document().CurrentRect())).toRect();
    // The frame must lie outside the layer's rectangle, where it hides no part of the selection's
    // edge. Shifting the compared area by two pixels to a side has to bring the frame into it.
    EXPECT_EQ(with.copy(layer), without.copy(layer));
    for (const QPoint side : {QPoint(-2, 0), {2, 0}, {0, -2}, {0, 2}})
        EXPECT_NE(with.copy(layer.translated(side)), without.copy(layer.translated(side)));
}

TEST_F(NavigateBars, TheEyedropperAveragesAsManyPixelsAsItsListSays) {
    // One grey pixel lies among black ones, so the average is 225 divided by their number: 25 for
    // nine, 9 for twenty-five. Both divide evenly, and no rounding blurs the result.
    Begin(kToolEyedropper, With(NewPicture(20, 20, kBlack), {10, 10, 1, 1}, Grey(225)));
    for (const auto& [item, pixels] : {std::pair{u"3x3平均"_s, 9}, {u"5x5平均"_s, 25}, {u"取样点"_s, 1}}) {
        Set(Bar(), u"取样大小"_s, item);
        Click({10, 10});
        EXPECT_EQ(Options().foreground, Grey(225 / pixels));
    }
}

TEST_F(NavigateBars, TheZoomButtonsShowThePictureAsLargeAsTheySay) {
    for (const ToolId tool : {kToolHand, kToolZoomIn, kToolZoomOut}) {
        Begin(tool, NewPicture(200, 20, kWhite));
        Push(Bar(), u"适合屏幕"_s);
        EXPECT_NEAR(200 * View().GetZoom(), View().maximumViewportSize().width(), 30) << tool;
        Push(Bar(), u"实际像素"_s);
        EXPECT_EQ(View().GetZoom(), 1) << tool;
        if (tool == kToolHand) continue;
        Push(Bar(), u"调整图像显示至满屏尺寸"_s);
        // Filling the view enlarges the short side of 20 more than tenfold, which fitting the long
        // side of 200 would not need.
        EXPECT_GT(20 * View().GetZoom(), 200) << "its short side counts too";
    }
}

TEST_F(NavigateBars, NotesAreClearedOneOrAll) {
    Begin(kToolAnnotation, NewPicture(300, 60, kWhite));
    for (const int x : {10, 100, 200}) {
        Click({x, 10});
        // Every click opens a dialog of its own, and the newest is the last child found.
        QDialog& note = *View().findChildren<QDialog*>().back();
        note.findChild<QPlainTextEdit*>()->setPlainText(u"a"_s);
        Accept(note);
    }
    Push(Bar(), u"清除当前注释"_s);
    EXPECT_EQ(Layer().notes.size(), 2u);
    Push(Bar(), u"清除全部"_s);
    EXPECT_TRUE(Layer().notes.empty());
}

TEST_F(NavigateBars, CancelDropsTheCropFrame) {
    Begin(kToolCrop, NewPicture(100, 60, kWhite));
    Drag({{10, 10}, {50, 40}});
    Push(Bar(), u"取消"_s);
    // Had the frame survived the cancelling, confirming now would cut the picture down to it.
    Push(Bar(), u"确定"_s);
    EXPECT_EQ(Layer().picture.size(), QSize(100, 60));
}

}  // namespace
