/*
 * Checks the one-line answer in View().Hint() that tells why work had no visible result: it lay
 * beside the current layer, outside the selection, on a layer that can't be seen, or had nothing
 * to undo. Beside builds a document of two layers, sends a drag or click and reads the hint left
 * after it. The tests look as hard at when the hint must stay empty, since an answer to something
 * that was meant would be wrong. The expected sentences are compared as literals, so rewording
 * them in the program means changing them here too.
 */
#include <gtest/gtest.h>

#include "ui/adjust_hand.h"
#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A small layer at the upper left, and a photograph behind it that reaches further.
struct Beside : Program {
    // The background is opaque white and 600 x 400. The layer 标题 is blue, 100 x 40 at (20, 20), so
    // it covers x 20 to 119 and y 20 to 59; the coordinates in the tests are chosen against these
    // edges. The added layer becomes the current one, which is why tests that want the background
    // call SetCurrentLayer(0).
    explicit Beside(ToolId tool) {
        Add(NewPicture(600, 400, ~0u));
        View().SetZoom(1);
        AddLayer(u"标题"_s, {20, 20});
        frame.Tools().Choose(tool);
        Settle();
    }
    void AddLayer(const QString& name, QPoint place) {
        // AddLayer returns the layer it took over, so the offset is set once the document owns it.
        // No TellLayersChanged follows here.
        Document()
            .AddLayer(std::make_unique<CLayerImage>(NewPicture(100, 40, 0xff0000ff), name), u"+"_s)
            .offset = place;
    }
    // A way of one point serves as a click. The hint is read after the whole drag, so an answer
    // given at the press must outlast the moves and the release to be seen here.
    QString HintAfter(const std::vector<QPoint>& way, Qt::KeyboardModifiers keys = {}) {
        Drag(way, keys);
        return View().Hint();
    }
};

// The argument brings its own quotation marks: “背景” for a named layer, or the bare words 要改的图层
// when no single layer can be named.
QString Naming(const QString& layer) {
    return u"这里在当前图层之外；请先在图层面板中选择%1，再试一次"_s.arg(layer);
}

// The points stay within x 300 to 350 and y 200 to 260, clear of the layer, and turn back to end
// near their start. So the same way gives a stroke to the brushes and an outline with an area to
// the lassos.
const std::vector<QPoint> kBeside{{300, 200}, {320, 230}, {350, 220}, {340, 260}, {330, 250},
                                  {310, 240}, {305, 230}, {302, 210}, {301, 205}};

// One step in the history is the state at the start, so a size of 1 shows that the missed work
// recorded nothing.
TEST(WorkBesideTheLayer, IsAnsweredByEveryToolThatWorksOnIt) {
    for (const ToolId tool : {kToolBrush,       kToolPencil,       kToolColorReplace,   kToolPatternStamp,
                              kToolGlassPen,    kToolHistoryBrush, kToolEraser,         kToolBackgroundEraser,
                              kToolSpotHealing, kToolBlur,         kToolSharpen,        kToolSmudge,
                              kToolDodge,       kToolBurn,         kToolSponge,         kToolRedEye,
                              kToolPatch,       kToolPaintBucket,  kToolMagicEraser,    kToolMagicWand,
                              kToolQuickSelect, kToolRectMarquee,  kToolEllipseMarquee, kToolFreehandMarquee,
                              kToolLasso,       kToolCustomShape}) {
        // A new program for each tool keeps a selection or hint of one from reaching the next.
        Beside p(tool);
        EXPECT_EQ(p.HintAfter(kBeside), Naming(u"“背景”"_s)) << tool;
        EXPECT_EQ(p.Layer().steps.size(), 1u) << tool;
        // This way starts on the layer. Only the answers that begin with 这里 are ruled out, because
        // a tool such as the blur may rightly say that an evenly blue layer didn't change.
        EXPECT_FALSE(p.HintAfter({{40, 30}, {80, 30}, {80, 50}, {40, 50}}).startsWith(u"这里"_s)) << tool;
    }
    // A press beside the layer is ordinary use of these four, so it gets no answer.
    for (const ToolId tool : {kToolGradient, kToolMove, kToolEyedropper, kToolHand}) {
        Beside p(tool);
        p.Send(QEvent::MouseButtonPress, {300, 200}, Qt::LeftButton);
        EXPECT_EQ(p.View().Hint(), QString()) << tool;
        // No release was sent, so the tool is cancelled to end the press before the program goes
        // away.
        p.View().CancelTool();
    }
}

TEST(WorkBesideTheLayer, NamesALayerOnlyWhenOneAloneIsThere) {
    Beside p(kToolEraser);
    // The new layer covers x 300 to 399 and y 190 to 229, right under the start of kBeside, where
    // the background lies too.
    p.AddLayer(u"一个很长很长的图层名称，长得在提示里放不下的那一种名称"_s, {300, 190});
    // While it is hidden it doesn't count as being there, so the background is the only candidate
    // and is named.
    p.Document().Layer(2).visible = false;
    p.Document().SetCurrentLayer(1);
    EXPECT_EQ(p.HintAfter(kBeside), Naming(u"“背景”"_s));
    p.Document().Layer(2).visible = true;
    // Now two visible layers lie under the way. Naming either would be a guess, so the general
    // words take the place of a name.
    EXPECT_EQ(p.HintAfter(kBeside), Naming(u"要改的图层"_s));
    p.Document().SetCurrentLayer(0);
    p.Document().Layer(0).offset = {-1000, -1000};
    p.Document().Layer(2).offset = {1300, 1190};
    const QString hint = p.HintAfter({{310, 200}});
    // A name that is too long is cut in the middle: its first characters, an ellipsis and its last
    // characters remain, with the quotation marks around them.
    EXPECT_TRUE(hint.contains(u"“一个"_s) && hint.contains(u"…"_s) && hint.contains(u"名称”"_s))
        << hint.toStdString();
}

TEST(WorkBesideTheLayer, CountsTheWayOfAStrokeAndTheBoxOfASelection) {
    // This goes round the layer at a distance and stops at (5, 6), one short of its start, so that
    // the line never touches the layer although its bounding box holds all of it.
    const std::vector<QPoint> around{{5, 5}, {140, 5}, {140, 80}, {5, 80}, {5, 6}};
    Beside p(kToolPencil);
    // A stroke is judged by its line, not by its box, so going round the layer is still a miss.
    EXPECT_EQ(p.HintAfter(around), Naming(u"“背景”"_s));
    // Neither end is on the layer, but the straight line between them is: it reaches y 20 near x
    // 29 and leaves the layer's right edge near y 57. Looking at the two mouse positions alone
    // would give a wrong answer.
    EXPECT_EQ(p.HintAfter({{5, 10}, {200, 90}}), QString()) << "it crossed the layer";
    p.frame.Tools().Choose(kToolRectMarquee);
    // The same corners drawn as a marquee enclose the layer, so here the box counts and a
    // selection results.
    EXPECT_EQ(p.HintAfter({{5, 5}, {140, 80}}), QString());
    EXPECT_TRUE(p.Layer().selection.IsValid());
}

TEST(WorkBesideTheLayer, IsNotAnsweredWhereSomethingElseWasMeant) {
    Beside p(kToolRectMarquee);
    // Makes a selection inside the layer, so that the click below has something to remove.
    p.Drag({{30, 30}, {60, 50}});
    EXPECT_EQ(p.HintAfter({{300, 200}}), QString()) << "a click removes the selection";
    EXPECT_FALSE(p.Layer().selection.IsValid());
    // The box starts at x 150 and the layer ends at 119. By now there is no selection that this
    // drag could have removed, so it can only be a miss.
    EXPECT_EQ(p.HintAfter({{150, 30}, {190, 50}}), Naming(u"“背景”"_s)) << "it lies beside the layer";
    EXPECT_EQ(p.HintAfter({{160, 40}, {170, 45}}, Qt::ControlModifier), QString()) << "it was carried";

    p.frame.Tools().Choose(kToolPolygonLasso);
    // The first click beside the layer brings the answer and sets no corner. The loop therefore
    // begins with (5, 5) again, and this time the click is accepted without a hint.
    EXPECT_EQ(p.HintAfter({{5, 5}}), Naming(u"“背景”"_s)) << "no corner yet";
    for (const QPoint corner : {QPoint(5, 5), {200, 5}, {200, 100}, {5, 100}})
        EXPECT_EQ(p.HintAfter({corner}), QString());
    // Closes the outline from (5, 5) to (200, 100). All its corners were beside the layer, but its
    // area holds the layer, so there is nothing to answer.
    p.DoubleClick({5, 5});
    EXPECT_TRUE(p.Layer().Meets(p.Layer().selection));
    EXPECT_EQ(p.View().Hint(), QString()) << "it holds the layer";

    // (300, 200) comes twice for the same reason as above: once for the answer, once as a corner.
    // The triangle that follows lies wholly beside the layer, so closing it with Return must bring
    // the answer back.
    for (const QPoint corner : {QPoint(300, 200), {300, 200}, {350, 200}, {350, 250}}) p.Click(corner);
    QTest::keyClick(&p.View(), Qt::Key_Return);
    EXPECT_EQ(p.View().Hint(), Naming(u"“背景”"_s));

    // The selection is set directly, in the layer's own coordinates, where its bounds are 100 x 40
    // from (0, 0).
    p.Document().CurrentLayer().selection.SelectRect({10, 10, 20, 20}, Combine::New, {0, 0, 100, 40});
    p.frame.Tools().Choose(kToolQuickSelect);
    // The first click of the double click removes the selection. The second finds none, and must
    // not be taken for a miss of its own.
    p.DoubleClick({300, 200});
    EXPECT_FALSE(p.Layer().selection.IsValid());
    EXPECT_EQ(p.View().Hint(), QString()) << "it removed the selection";
}

TEST(WorkBesideTheLayer, TheAnswerGoesWithTheNextThingThatIsDone) {
    Beside p(kToolBrush);
    // The entries run in this order on one program, so their effects add up. The inversion gives
    // the undo a step to take back, and hiding the background comes last because the rounds before
    // it need a visible layer under kBeside.
    const std::pair<const char*, std::function<void()>> next[] = {
        {"another layer", [&] { p.Document().SetCurrentLayer(1 - p.Document().CurrentIndex()); }},
        {"another tool", [&] { p.frame.Tools().Choose(kToolEraser); }},
        {"a lent tool", [&] { Choose(p, kImageQuickCrop); }},
        {"a press",
         [&] {
             // Only the press is sent: the hint has to go at once, not at the release.
             QTest::mousePress(p.View().viewport(), Qt::MiddleButton, {}, {5, 5});
         }},
        {"a step", [&] { Choose(p, kAdjustInvert); }},
        {"an undo", [&] { Choose(p, kUndo); }},
        {"a selection", [&] { Choose(p, kSelectAll); }},
        {"an eye",
         [&] {
             p.Document().Layer(0).visible = false;
             p.Document().TellLayersChanged();
         }},
    };
    for (const auto& [name, act] : next) {
        // Takes back what an earlier round may have left, the lent tool and the other current
        // layer, so that the stroke misses 标题 again. The hint is only required not to be empty, as
        // its wording may differ once everything is selected.
        p.View().GiveToolBack();
        p.Document().SetCurrentLayer(1);
        EXPECT_NE(p.HintAfter(kBeside), QString()) << name;
        act();
        EXPECT_EQ(p.View().Hint(), QString()) << name;
    }
}

// The first two answers name the layer and point to the layer panel, since another layer may have
// been meant. The third concerns the selection alone and names none.
const QString kUnchanged = u"当前图层“标题”没有变化；要改别的图层，请先在图层面板中选择它"_s;
const QString kHidden =
    u"当前图层“标题”是隐藏的或全透明的，看不到改动；要改别的图层，请先在图层面板中选择它"_s;
const QString kKeptOut = u"这里在选区之外；要画在这里，请先用 Ctrl+D 取消选区"_s;

TEST(NothingToBeSeen, IsAnsweredWithTheNameOfTheLayer) {
    const std::vector<QPoint> stroke{{40, 30}, {80, 40}};
    const auto uses = [&](ToolId tool) {
        // The inner function copies the tool and the stroke, because it is called after uses() has
        // returned.
        return [=](Beside& p) {
            p.frame.Tools().Choose(tool);
            p.Drag(stroke);
        };
    };
    const auto chooses = [](int command, const std::vector<Use>& answers = {}) {
        return [=](Beside& p) { Choose(p, command, answers); };
    };
    const auto confirms = [](Beside& p) {
        // The dialog is accepted with its values untouched, so the colours come out as they went
        // in.
        p.frame.Commands().Run(kAdjustHueSaturation);
        OpenDialog(p).dialog->accept();
    };
    // Each leaves the black layer as it was.
    const std::pair<const char*, std::function<void(Beside&)>> works[] = {
        {"a stroke", uses(kToolBlur)},
        {"a fill",
         [&](Beside& p) {
             // Black poured on black: the fill does its work and yet no pixel differs.
             p.frame.Tools().SetForeground(0xff000000);
             uses(kToolPaintBucket)(p);
         }},
        {"a red-eye box", uses(kToolRedEye)},
        {"a command", chooses(kHistogramStretch)},
        {"a turn", chooses(kRotateHalf)},
        {"a dialog", confirms},
        {"a size", chooses(kImageSize, {Accept})},
    };
    // The layer is made evenly black, so a half turn gives the same picture, and the size dialog
    // is accepted with the size it shows.
    for (const auto& [name, work] : works) {
        Beside p(kToolBrush);
        p.Layer().picture.fill(0xff000000);
        work(p);
        EXPECT_EQ(p.View().Hint(), kUnchanged) << name;
        // At opacity 0 the same work gets the other answer: that the layer can't be seen comes
        // before that it didn't change.
        p.Document().Layer(1).opacity = 0;
        work(p);
        EXPECT_EQ(p.View().Hint(), kHidden) << name;
        // With the layer its hint goes too. The work then runs on the background, the only layer
        // left, where advice to choose another would make no sense, whether or not pixels change.
        ASSERT_TRUE(p.Document().DeleteLayer(1));
        EXPECT_EQ(p.View().Hint(), QString()) << name;
        work(p);
        EXPECT_EQ(p.View().Hint(), QString()) << name << ": there is no other layer";
    }
}

TEST(NothingToBeSeen, OfAChangeOnAHiddenLayer) {
    Beside p(kToolBrush);
    p.Document().Layer(1).visible = false;
    EXPECT_EQ(p.HintAfter({{40, 30}, {80, 40}}), kHidden);
    // The stroke was really made and recorded as a second step; it just can't be seen. The undo
    // that follows changes pixels as invisibly and gets the same answer.
    EXPECT_EQ(p.Layer().steps.size(), 2u);
    Choose(p, kUndo);
    EXPECT_EQ(p.View().Hint(), kHidden);
    // Duplicating and deleting change the list of layers, which can be seen in itself, so neither
    // is answered although a hidden layer is involved.
    Choose(p, kLayerDuplicate, {Accept});
    EXPECT_EQ(p.View().Hint(), QString());
    Choose(p, kLayerDelete, {Reply(QMessageBox::Yes)});
    EXPECT_EQ(p.View().Hint(), QString());
}

TEST(NothingToBeSeen, BecauseOfTheSelection) {
    Beside p(kToolBrush);
    p.Document().SetCurrentLayer(0);
    // Greys the columns 300 to 499 over the full height: i runs through 80,000 pixels, with i %
    // 200 as the column and i / 200 as the row.
    for (int i = 0; i < 200 * 400; ++i) p.Layer().picture.setPixel(300 + i % 200, i / 200, 0xff808080);
    // The half turn takes column x to 599 - x, so the grey now fills 100 to 299, just what is
    // selected next. It also records the picture as step 1, to which the loop returns after each
    // tool.
    Choose(p, kRotateHalf);
    p.Layer().selection.SelectRect({100, 0, 200, 400}, Combine::New, p.Layer().Bounds());
    const std::vector<QPoint> beside{{400, 200}, {450, 250}};
    for (const ToolId tool : {kToolBrush, kToolEraser, kToolPaintBucket, kToolMagicEraser}) {
        p.frame.Tools().Choose(tool);
        p.Options().m_nEraserMode = 0;
        p.frame.Tools().SetForeground(0xff000000);
        // The way lies on white outside the selection. Black paint or an eraser would change it
        // there, so the selection is the true cause and is the one named.
        EXPECT_EQ(p.HintAfter(beside), kKeptOut) << tool;
        // Inside, on the grey, the same tool does change something. This shows that the answer
        // before it came from the place and not from the tool.
        EXPECT_EQ(p.HintAfter({{120, 220}, {150, 250}}), QString()) << tool;
        ASSERT_TRUE(p.Document().GoToHistoryStep(0, 1));
    }
    // White on white is nothing, whatever is selected.
    p.frame.Tools().Choose(kToolBrush);
    p.frame.Tools().SetForeground(0xffffffff);
    EXPECT_TRUE(p.HintAfter(beside).contains(u"“背景”没有变化"_s));
}

// The tip and what is filled reach beyond the edge, where something would change.
TEST(NothingToBeSeen, ThoughTheMouseWasInTheSelection) {
    // The two differ by one in each channel. Masked with 0xffffff the second has alpha 0, which
    // gives the erasers an inside where nothing is left to erase.
    constexpr QRgb kBlack = 0xff000000, kNearlyBlack = 0xff010101;
    // Each entry holds the tool, the colour inside the selection and the way. Inside, the tool
    // changes nothing; only beyond the edge at x 100 would it. The red-eye box reaches from x 70
    // to 136, so it begins outside but has its middle, 103, in the selection.
    const std::tuple<ToolId, QRgb, std::vector<QPoint>> works[] = {
        {kToolBrush, kBlack, {{105, 50}, {105, 90}}},
        {kToolBrush, kBlack, {{60, 150}, {350, 150}}},  // so quick that no event came from inside
        {kToolEraser, kNearlyBlack & 0xffffff, {{105, 50}, {105, 90}}},
        {kToolPaintBucket, kBlack, {{150, 150}}},
        {kToolMagicEraser, kNearlyBlack & 0xffffff, {{150, 150}}},
        {kToolRedEye, kBlack, {{70, 50}, {136, 130}}},
    };
    for (const auto& [tool, inside, way] : works) {
        Beside p(tool);
        p.Document().SetCurrentLayer(0);
        p.frame.Tools().SetForeground(kBlack);
        p.Options().m_nEraserMode = 2;  // 去掉所有颜色
        // Fills everything with what the tool would change: red for the red-eye tool, nearly black
        // for the others. The loop below then overwrites the columns 100 to 299, which are also
        // what is selected.
        p.Layer().picture.fill(tool == kToolRedEye ? 0xffff0000 : kNearlyBlack);
        for (int i = 0; i < 200 * 400; ++i) p.Layer().picture.setPixel(100 + i % 200, i / 200, inside);
        p.Layer().selection.SelectRect({100, 0, 200, 400}, Combine::New, p.Layer().Bounds());
        // The mouse was in the selection, so to say that the place lies outside it would be wrong;
        // the answer must be that the layer didn't change.
        EXPECT_TRUE(p.HintAfter(way).contains(u"“背景”没有变化"_s)) << tool << p.View().Hint().toStdString();
    }
}

TEST(NothingToBeSeen, WhenThereIsNothingToUndo) {
    Beside p(kToolBrush);
    Choose(p, kUndo);
    // Only the beginning is compared, so the rest of the sentence may change freely.
    EXPECT_TRUE(p.View().Hint().startsWith(u"当前图层“标题”没有更早的一步"_s));
    // With a single layer there is no other whose steps could have been meant, and the undo stays
    // silent.
    ASSERT_TRUE(p.Document().DeleteLayer(1));
    Choose(p, kUndo);
    EXPECT_EQ(p.View().Hint(), QString());
}

TEST(NothingToBeSeen, OfAnEmptySource) {
    for (const ToolId tool : {kToolCloneStamp, kToolHealingBrush}) {
        Beside p(tool);
        // Alt and a click choose the source to copy from, and a source beside the layer is
        // answered like a stroke there.
        EXPECT_EQ(p.HintAfter({{300, 200}}, Qt::AltModifier), Naming(u"“背景”"_s)) << tool;
        EXPECT_EQ(p.HintAfter({{60, 40}}, Qt::AltModifier), QString()) << tool;
        // A picture made without a colour is empty, so the click that was accepted a line before
        // now finds nothing to copy.
        p.Layer().picture = NewPicture(100, 40);
        EXPECT_TRUE(p.HintAfter({{60, 40}}, Qt::AltModifier).startsWith(u"当前图层“标题”在这里是空的"_s))
            << tool;
    }
}

TEST(Hints, KeepAwayFromTheMouseAndFromThoseOfTheTool) {
    Beside p(kToolBrush);
    // Finds where something is drawn by comparing the viewport before and after show(). Just the
    // rows matter, so the result is one pixel wide and reaches from the first changed row to the
    // last.
    const auto changes = [&](const std::function<void()>& show) {
        const auto look = [&] {
            Settle();
            return p.View().viewport()->grab().toImage().convertToFormat(QImage::Format_RGB32);
        };
        const QImage before = look();
        show();
        const QImage after = look();
        QRect changed;
        // RGB32 has four bytes to a pixel, so width * 4 compares the whole row of the picture.
        for (int y = 0; y < before.height(); ++y)
            if (std::memcmp(before.scanLine(y), after.scanLine(y), before.width() * 4) != 0)
                changed |= QRect(0, y, 1, 1);
        return changed;
    };
    const int middle = p.View().viewport()->height() / 2;
    const auto showAfter = [&](QPoint mouse) {
        // The old hint is cleared first; otherwise it would be in both pictures and its rows would
        // not count as changed.
        p.View().ShowHint({});
        QTest::mouseMove(p.View().viewport(), mouse);
        return changes([&] { p.View().ShowHint(u"1"_s); });
    };
    // With the mouse at the top the hint lies in the lower half, and with the mouse at the bottom
    // in the upper half.
    EXPECT_GT(showAfter({50, 10}).top(), middle);
    EXPECT_LT(showAfter({50, 2 * middle - 10}).bottom(), middle);
    Choose(p, kImageQuickCrop);
    // While the crop tool is lent the hint stays in the upper half even with the mouse there:
    // keeping clear of the tool's own hints comes first.
    EXPECT_LT(showAfter({50, 10}).bottom(), middle);
}

TEST(Selections, OfAnotherLayerAreNamedAndStay) {
    Beside p(kToolPolygonLasso);
    Choose(p, kSelectAll);
    p.Document().SetCurrentLayer(0);
    QString said;
    // The cut works on the current layer, which has no selection. The message says so and adds the
    // name of the layer that has one, since its border is still seen.
    Choose(p, kEditCut, {Reply(QMessageBox::Ok, &said)});
    EXPECT_TRUE(said.startsWith(u"必须先建立选区"_s) && said.contains(u"图层“标题”"_s)) << said.toStdString();
    p.Click({5, 5});
    // There is nothing to remove on the current layer, so the command only names the other one. It
    // must touch neither that selection nor the outline begun by the click.
    Choose(p, kSelectNone);
    EXPECT_TRUE(p.View().Hint().contains(u"图层“标题”"_s));
    EXPECT_TRUE(p.Document().Layer(1).selection.IsValid());
    EXPECT_TRUE(p.View().Tool()->IsBusy()) << "the outline goes on";
    p.View().CancelTool();
    p.Document().Layer(1).visible = false;
    p.Document().TellLayersChanged();
    // Once its layer is hidden, the selection no longer counts: the command is disabled, and the
    // cut's message is the bare sentence without a layer's name.
    EXPECT_FALSE(p.frame.Commands().Action(kSelectNone)->isEnabled()) << "it can't be seen";
    Choose(p, kEditCut, {Reply(QMessageBox::Ok, &said)});
    EXPECT_EQ(said, u"必须先建立选区"_s);
}

}  // namespace
