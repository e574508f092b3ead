/*
 * Drives the style dialog, its contour editor and the content-scaling commands as a user would,
 * and checks refusals, previews, final pixels, history steps and selections. Tests start with a
 * white page of 100 by 100 and a selection of 40 by 40 in its middle. Style previews are computed
 * in the background and read through Preview(), which waits for them, while content scaling
 * previews in the layer itself. Closed dialogs stay children of the frame until their deferred
 * deletion, so Dialogs() carries that out before it looks.
 */
#include <QCheckBox>
#include <QSpinBox>
#include <QTemporaryDir>

#include "core/base/safe_file.h"
#include "core/document/preview_session.h"
#include "core/vector/text_line_manager.h"
#include "ui/adjust_hand.h"
#include "ui/dialogs.h"
#include "ui/style/layer_style_dialog.h"
#include "ui/style/style_preview.h"
#include "ui/widgets/curve_box.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// kPink is what the colour overlay makes of white with its starting values, red at about half
// opacity; black becomes 127, 0, 0.
constexpr QRgb kWhite = qRgb(255, 255, 255), kPink = qRgb(255, 128, 128);

class StyleDialog : public testing::Test, public Program {
  protected:
    StyleDialog() {
        Add(NewPicture(100, 100, kWhite));
        Select({30, 30, 40, 40});
    }
    void Select(const QRect& rect) {
        // The rectangle counts from the corner of the current layer, not of the page: {0, 0, 20,
        // 20} covers a layer of that size wherever its offset puts it.
        Layer().selection.SelectRect(rect, Combine::New, Layer().Bounds());
        Document().TellSelectionChanged();
    }
    CLayerImage& AddLayer(QRgb color) {
        return Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(100, 100, color), u"上"_s),
                                   u"新建"_s);
    }

    QList<CLayerStyleDlg*> Dialogs() {
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        return frame.findChildren<CLayerStyleDlg*>();
    }
    CLayerStyleDlg& Dialog() { return *Dialogs().last(); }
    QImage Preview() {
        auto* view =
            dynamic_cast<StylePreview*>(Dialog().findChild<PictureView*>({}, Qt::FindDirectChildrenOnly));
        EXPECT_TRUE(Soon([view] { return !view->IsWorking(); }));
        return view->Picture();
    }
    // On the page that is shown.
    template <class Control>
    Control* In(const QString& label) {
        // Pages share labels such as 透明度, so rows of hidden pages are passed over. The result is
        // null when the shown page has no such row; one test uses that to ask whether an effect
        // has noise.
        for (auto* row : Dialog().findChildren<FieldRow*>())
            if (row->isVisible() && row->Label() == label) return row->findChild<Control*>();
        return nullptr;
    }
    void Pick(const QString& label, int row) {
        In<QComboBox>(label)->setCurrentIndex(row);
        // Qt sends activated only when a user chooses, not for setCurrentIndex, so it is sent by
        // hand.
        emit In<QComboBox>(label)->activated(row);
    }
    void Click(const QString& text, const std::vector<Use>& answers = {}) {
        Answer(answers, [&] { Press(text)(Dialog()); });
    }
    QString Refusal(int command) {
        QString said;
        Choose(*this, command, {Reply(QMessageBox::Ok, &said)});
        return said;
    }
};

// Where a level goes in and another comes out.
QPointF PlaceIn(const CurveBox& box, int input, int output) {
    // One pixel stands for one level, and the half aims at its middle. Output 0 lies at y 262.5
    // and output 255 at 7.5; input 255 lies 7.5 left of the right edge.
    return {box.width() - 263 + input + 0.5, 262.5 - output};
}

void Draw(QDialog& editor, QPoint from, QPoint to) {
    auto* box = editor.findChild<CurveBox*>();
    hand::Press(box, PlaceIn(*box, from.x(), from.y()));
    hand::Move(box, PlaceIn(*box, to.x(), to.y()));
    hand::Release(box, PlaceIn(*box, to.x(), to.y()));
}

}  // namespace

TEST_F(StyleDialog, NeedsASelectionWithRoom) {
    Select({5, 5, 9, 9});
    EXPECT_EQ(Refusal(kStyleBevel), u"选区太小，无法建立浮雕"_s);
    Layer().selection.Clear();
    for (const int command : {kStyleDropShadow, kContentExpand, kContentContract})
        EXPECT_EQ(Refusal(command), u"必须先建立选区"_s);
    EXPECT_TRUE(Dialogs().isEmpty());

    Select({5, 5, 9, 40});
    Choose(*this, kStyleBevel);
    // The command opened the dialog with the bevel ticked, so this click unticks it. The selection
    // then shrinks to 9 by 9, and ticking again is refused with a message and must leave the
    // preview without a bevel.
    Click(u"斜面和浮雕"_s);
    Select({5, 5, 9, 9});
    Click(u"斜面和浮雕"_s, {Reply(QMessageBox::Ok)});
    EXPECT_EQ(Preview(), Layer().picture);

    Document().CurrentLayer().selection.Clear();
    // Another panel's preview is in the layer when the command is refused; the refusal must not
    // undo it.
    PreviewSession tried(Document());
    tried.Run([](QImage& picture) { picture.fill(kPink); });
    Refusal(kStyleDropShadow);
    EXPECT_EQ(Pixel(0, 0), kPink) << "a refusal leaves a panel's preview";
}

TEST_F(StyleDialog, EveryCommandGivesWhatItPreviewedAsOneStep) {
    // Relies on the ids of the style commands following one another without a gap. Accepted
    // effects pile up in the layer, so `before` is taken anew in each round.
    for (int command = kStyleDropShadow; command <= kStylePatternOverlay; ++command) {
        const QImage before = Layer().picture;
        const size_t steps = Layer().steps.size();
        Choose(*this, command);
        // With noise the comparison below also proves that accepting uses the same random pattern
        // as the preview.
        if (auto* noise = In<QDoubleSpinBox>(u"杂色"_s)) noise->setValue(100);
        const QImage previewed = Preview();
        EXPECT_NE(previewed, before) << command;
        EXPECT_EQ(Layer().picture, before);
        Accept(Dialog());
        EXPECT_EQ(Layer().picture, previewed) << command;
        ASSERT_EQ(Layer().steps.size(), steps + 1);
        EXPECT_TRUE(Layer().steps.back().name.startsWith(u"图层样式"_s));
        EXPECT_TRUE(Dialogs().isEmpty());
    }
}

TEST_F(StyleDialog, ABevelMakesALayerGrowOnlyWhenItLiesOutside) {
    Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(40, 40, kWhite), u"上"_s), u"新建"_s);
    // The enum value serves as the row in the list. Inner goes first because it must leave the
    // layer at 40 by 40; the outer bevel then needs room beyond a selection that fills the layer.
    for (const int style : {Bevel::Inner, Bevel::Outer}) {
        Select(Layer().Bounds());
        Choose(*this, kStyleBevel);
        Pick(u"样式"_s, style);
        Accept(Dialog());
        EXPECT_EQ(Layer().picture.size() == QSize(40, 40), style == Bevel::Inner);
    }
}

TEST_F(StyleDialog, ATextLayerIsColouredDownToItsHairlines) {
    CLayerImage& text = AddLayer(0);
    text.kind = LayerKind::Text;
    // Two strokes, each one pixel wide: an opaque upright one at x 20 and a level one at y 40 with
    // alpha 100, which the overlay must keep.
    for (int i = 20; i < 60; ++i) {
        text.picture.setPixel(20, i, qRgb(0, 0, 0));
        text.picture.setPixel(i + 1, 40, qRgba(0, 0, 0, 100));
    }
    Document().AddHistoryStep(u"文字"_s);
    Choose(*this, kStyleColorOverlay);
    Accept(Dialog());
    EXPECT_EQ(Pixel(20, 30), qRgb(127, 0, 0));
    EXPECT_EQ(Pixel(50, 40), qRgba(127, 0, 0, 100));
}

TEST_F(StyleDialog, StylesOfATextGoByItsLettersAndSelectNothing) {
    // The letter is a square over x 20 to 39 and y 40 to 59. The other places are the pixel
    // touching it, one five pixels away in the glow, and one far off that is empty until painted.
    constexpr QPoint kInLetter(30, 50), kBesideIt(19, 50), kInGlow(15, 50), kInStroke(80, 50);
    for (const bool isPainted : {false, true}) {
        CLayerImage& text = AddLayer(0);
        text.kind = LayerKind::Text;
        for (int i = 0; i < 400; ++i) text.picture.setPixel(20 + i % 20, 40 + i / 20, qRgb(0, 0, 0));
        Document().AddHistoryStep(u"文字"_s);
        Choose(*this, kStyleOuterGlow);
        In<QDoubleSpinBox>(u"透明度"_s)->setValue(60);
        Accept(Dialog());
        EXPECT_FALSE(text.selection.IsValid());
        ASSERT_GT(qAlpha(text.picture.pixel(kInGlow)), 0);
        const QRgb glow = text.picture.pixel(kInGlow);
        Choose(*this, kAdjustDesaturate);
        const QRgb grey = text.picture.pixel(kInGlow), greyBeside = text.picture.pixel(kBesideIt);

        Choose(*this, kStyleColorOverlay);
        // Without painting, the overlay still goes by the letters, so the grey glow keeps its
        // colour even after two earlier commands. A painted stroke ends that: glow and stroke are
        // then coloured too, although the dialog was opened before it.
        if (isPainted) {  // while the dialog is open
            text.picture.setPixel(kInStroke, qRgb(0, 0, 0));
            Document().AddHistoryStep(u"画笔"_s);
        }
        Accept(Dialog());
        EXPECT_EQ(text.picture.pixel(kInLetter), qRgb(127, 0, 0));
        EXPECT_EQ(text.picture.pixel(kInGlow) == grey, !isPainted) << glow;
        EXPECT_EQ(text.picture.pixel(kBesideIt) == greyBeside, !isPainted);
        EXPECT_EQ(text.picture.pixel(kInStroke), isPainted ? qRgb(127, 0, 0) : 0);
        EXPECT_FALSE(text.selection.IsValid());
    }
}

TEST_F(StyleDialog, WhatThePageCutsOffIsTold) {
    const auto hintAfter = [this](QPoint place, const QRect& selected) {
        CLayerImage& layer = Document().AddLayer(
            std::make_unique<CLayerImage>(NewPicture(20, 20, qRgb(0, 0, 0)), u"上"_s), u"新建"_s);
        layer.offset = place;
        Select(selected);
        Choose(*this, kStyleOuterGlow);
        In<QDoubleSpinBox>(u"大小"_s)->setValue(10);
        Accept(Dialog());
        return View().Hint();
    };
    // At x 40 a glow of size 10 ends well inside the page. At x 78 the layer reaches to 98, so the
    // glow runs over the edge at 100 and the hint appears.
    EXPECT_EQ(hintAfter({40, 40}, {0, 0, 20, 20}), QString());
    EXPECT_TRUE(hintAfter({78, 40}, {0, 0, 20, 20}).startsWith(u"投影和发光只画到页面边缘"_s));
    Document().SetCurrentLayer(0);
    Select({80, 80, 20, 20});
    Choose(*this, kStyleDropShadow);
    Accept(Dialog());
    EXPECT_EQ(View().Hint(), QString()) << "the page itself is not moved over another one";
}

TEST_F(StyleDialog, NoiseThatThePageCutsOffIsThePreviewedOne) {
    AddLayer(kWhite);
    Select({0, 30, 40, 40});
    Choose(*this, kStyleOuterGlow);
    In<QDoubleSpinBox>(u"杂色"_s)->setValue(100);
    const QImage previewed = Preview();
    // The selection touches the left edge, so part of the glow falls off the page. Equal images
    // also have equal sizes, so the layer must not have grown, nor the noise have shifted.
    Accept(Dialog());
    EXPECT_EQ(Layer().picture, previewed);
}

TEST_F(StyleDialog, SaysThatATextMustBecomeAnImageFirst) {
    Layer().selection.Clear();
    Document().Texts().BeginLine({10, 10}, 1);
    Document().Texts().Current()->SetText(u"a"_s, 1, {});
    EXPECT_TRUE(Refusal(kStyleDropShadow).contains(u"转为图像"_s));
}

TEST_F(StyleDialog, StaysWithItsLayerAndKeepsWhatIsPaintedMeanwhile) {
    CLayerImage& first = Layer();
    Choose(*this, kStyleColorOverlay);
    first.picture.setPixel(3, 3, qRgb(0, 0, 255));
    Document().AddHistoryStep(u"画笔"_s);
    EXPECT_TRUE(Soon([&] { return Preview().pixel(3, 3) == qRgb(0, 0, 255); }));
    // The new layer becomes current while the dialog is open, yet accepting must style the first
    // one.
    const CLayerImage& second = AddLayer(kWhite);
    Accept(Dialog());
    EXPECT_EQ(first.picture.pixel(50, 50), kPink);
    EXPECT_EQ(first.picture.pixel(3, 3), qRgb(0, 0, 255));
    EXPECT_EQ(second.picture, NewPicture(100, 100, kWhite));
}

TEST_F(StyleDialog, IsOneForADocumentAndGoesWithItsLayer) {
    CVEMODoc& document = Document();
    Choose(*this, kStyleSatin);
    Choose(*this, kLayerStyle);
    ASSERT_EQ(Dialogs().size(), 1);
    EXPECT_EQ(Dialog().windowTitle(), u"图层混合"_s);
    EXPECT_FALSE(Dialog().findChild<QCheckBox*>());

    // Another document in front hides the dialog without deleting it; closing its own document
    // does delete it.
    Add(NewPicture(50, 50, kWhite));
    EXPECT_FALSE(Dialog().isVisible());
    frame.CloseWithoutAsking(&document);
    EXPECT_TRUE(Dialogs().isEmpty());

    AddLayer(kWhite);
    Select({5, 5, 20, 20});
    Choose(*this, kStyleSatin);
    ASSERT_TRUE(Document().DeleteLayer(1).Ok());
    EXPECT_TRUE(Dialogs().isEmpty());
}

TEST_F(StyleDialog, BlendingFollowsTheCurrentLayerAndItsListsHoldLayers) {
    Layer().selection.Clear();
    AddLayer(qRgb(1, 1, 1));
    AddLayer(qRgb(100, 100, 100));
    CLayerImage& target = AddLayer(qRgb(200, 200, 200));
    Document().SetCurrentLayer(0);
    Choose(*this, kLayerStyle);
    // Row 2 is the layer with 100. Once layer 1 is deleted the same layer is row 1, and the target
    // with 200 has moved from index 3 to 2. The blend then goes to that target, not to the layer
    // the dialog was opened on.
    Pick(u"添加层"_s, 2);
    Pick(u"混合模式"_s, 3);
    In<QDoubleSpinBox>(u"混合比"_s)->setValue(128);
    ASSERT_TRUE(Document().DeleteLayer(1).Ok());
    EXPECT_EQ(In<QComboBox>(u"添加层"_s)->currentIndex(), 1);
    Document().SetCurrentLayer(2);
    EXPECT_TRUE(Soon([&] { return Preview().pixel(5, 5) == qRgb(88, 88, 88); }));
    Accept(Dialog());
    EXPECT_EQ(target.picture.pixel(5, 5), qRgb(88, 88, 88));
    EXPECT_EQ(Document().Layer(0).picture.pixel(5, 5), kWhite);
}

TEST_F(StyleDialog, AContourIsKeptAndItsEditorCanCancel) {
    Choose(*this, kStyleColorOverlay);
    Click(u"外发光"_s);
    const QImage straight = Preview();
    Click(u"等高线"_s, {[&](QDialog& editor) {
              Draw(editor, {64, 64}, {64, 200});
              EXPECT_NEAR(editor.findChild<CurveBox*>()->Table()[64], 200, 1);
              Accept(editor);
          }});
    const QImage bent = Preview();
    EXPECT_NE(bent, straight);
    EXPECT_EQ(bent.pixel(50, 50), kPink);

    // A level line at output 0 takes the glow away. The pixel at x 72 lies just outside the
    // selection, which ends at 69, and must turn white while the editor is still open.
    const Use drawFlat = [&](QDialog& editor) {
        Press(u"自由"_s)(editor);
        Draw(editor, {0, 0}, {255, 0});
        EXPECT_EQ(Preview().pixel(72, 50), kWhite);
    };
    Click(u"等高线"_s, {drawFlat, Reject});
    EXPECT_EQ(Preview(), bent);
    Click(u"等高线"_s, {drawFlat, Accept});
    Click(u"等高线"_s, {[](QDialog& editor) {
              EXPECT_EQ(editor.findChild<CurveBox*>()->Table()[128], 0);
              Accept(editor);
          }});
    EXPECT_EQ(Preview().pixel(72, 50), kWhite);
}

TEST_F(StyleDialog, ContoursAreStoredAndLoaded) {
    const QTemporaryDir folder;
    const QString good = folder.filePath(u"a.cpt"_s), bad = folder.filePath(u"b.cpt"_s);
    ASSERT_TRUE(WriteSafely(bad, QByteArray("nothing")).Ok());
    Choose(*this, kStyleDropShadow);
    const QImage straight = Preview();
    const Use bend = [](QDialog& editor) { Draw(editor, {64, 64}, {64, 200}); };
    // The answers are used in order, each on the dialog then in front. Storing writes the bent
    // curve, but Reject keeps it from the style, so the next preview is still straight.
    Click(u"等高线"_s, {bend, Press(u"存储"_s), ChooseFile(good), Reject});
    Click(u"等高线"_s, {Press(u"载入"_s), ChooseFile(bad), Reply(QMessageBox::Ok), Accept});
    EXPECT_EQ(Preview(), straight);
    Click(u"等高线"_s, {Press(u"载入"_s), ChooseFile(good), Accept});
    EXPECT_NE(Preview(), straight);
    const Use draw = [](QDialog& editor) {
        Press(u"自由"_s)(editor);
        Draw(editor, {0, 0}, {255, 0});
    };
    // A curve drawn freehand can't be stored: a message comes where the file dialog would.
    Click(u"等高线"_s, {draw, Press(u"存储"_s), Reply(QMessageBox::Ok), Reject});
}

TEST_F(StyleDialog, ThePatternOutlivesACancelledTextureAndItsScaleDoesNotJump) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"blue.png"_s);
    ASSERT_TRUE(NewPicture(8, 8, qRgb(0, 0, 255)).save(path));
    Choose(*this, kStylePatternOverlay);
    Click(u"选择图片"_s, {ChooseFile(path)});
    auto* slider = In<QSlider>(u"缩放"_s);
    auto* number = In<QSpinBox>(u"缩放"_s);
    // Above 100 the slider moves in tens: 150 gives (150 - 100) * 10 = 500, while 101 gives no
    // less than 100. Typing 555 puts the slider at 155, which must not round the number to 550.
    slider->setValue(101);
    EXPECT_EQ(number->value(), 100);
    slider->setValue(150);
    EXPECT_EQ(number->value(), 500);
    number->setValue(555);
    EXPECT_EQ(std::pair(slider->value(), number->value()), std::pair(155, 555));

    Click(u"斜面和浮雕"_s);
    // Cancelling the choice of a texture must not lose the pattern, which the overlay needs: blue
    // at half opacity over white gives 128, 128, 255.
    Click(u"纹理"_s, {Reject});
    Click(u"斜面和浮雕"_s);
    EXPECT_EQ(Preview().pixel(50, 50), qRgb(128, 128, 255));
}

TEST_F(StyleDialog, ContentsAreScaledFromTheSamePixelsEveryTime) {
    for (int i = 0; i < 100 * 100; ++i)
        Layer().picture.setPixel(i % 100, i / 100, qRgb(i % 100 * 2, i / 50, 0));
    for (const auto& [command, name] :
         {std::pair(kContentContract, u"选区内容收缩"_s), {kContentExpand, u"选区内容外延"_s}}) {
        const QImage before = Layer().picture;
        frame.Commands().Run(command);
        ASSERT_TRUE(Soon([&] { return Layer().picture != before; }));
        const QImage once = Layer().picture;
        Reject(*OpenDialog(*this).dialog);
        EXPECT_EQ(Layer().picture, before);

        const size_t steps = Layer().steps.size();
        frame.Commands().Run(command);
        const OpenDialog open(*this);
        // Ends at 50, the size the dialog opens with, so the result must equal `once`. It would
        // not if each size were applied to the pixels the former one left.
        for (const int size : {10, 90, 30, 50})
            open.dialog->findChildren<QDoubleSpinBox*>()[1]->setValue(size);
        Accept(*open.dialog);
        EXPECT_EQ(Layer().picture, once);
        ASSERT_EQ(Layer().steps.size(), steps + 1);
        EXPECT_TRUE(Layer().steps.back().name.startsWith(name));
        EXPECT_EQ(Layer().selection.GetRect(), QRect(30, 30, 40, 40));
    }
}
