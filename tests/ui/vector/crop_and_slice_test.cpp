/*
 * Drives the crop tool and the slice tool as a user would, with drags, keys, menus and panel
 * buttons, and checks what becomes of the layer, its steps, the slices and the saved page. Drags
 * are given in document places, so the same numbers hold at zoom 2. Each test builds its own
 * program, so nothing passes from one to the next, but within a test the order counts: frame,
 * current layer and slices carry on from step to step. Replies for dialogs are handed over
 * together with the action that opens them.
 */
#include <QMenu>
#include <QTemporaryDir>

#include "core/document/slice_set.h"
#include "core/vector/shape_manager.h"
#include "ui/panels/layer_host.h"
#include "ui/vector/vector_program.h"

using namespace Qt::Literals::StringLiterals;

namespace {

TEST(CropTool, CutsTheCurrentLayerWhereTheFrameLies) {
    QImage picture = NewPicture(100, 80, 0xff808080);
    // One odd pixel on the corner of the frame in an even picture, so a cut that is off by one
    // pixel compares unequal.
    picture.setPixel(10, 20, 0xff123456);
    VectorProgram p(kToolCrop, picture);
    p.View().SetZoom(2);
    p.Drag({{10, 20}, {60, 50}});
    // Changing the tool and coming back must not lose the frame, as the cut below is made with it.
    p.Take(kToolHand);
    p.Take(kToolCrop);
    p.Push(u"确定"_s);
    EXPECT_EQ(p.Layer().picture, picture.copy(10, 20, 50, 30));
    EXPECT_TRUE(p.Layer().steps.back().name.startsWith(u"裁剪工具"_s));
    p.Push(u"确定"_s);
    EXPECT_EQ(p.Layer().steps.size(), 2u);

    EXPECT_EQ(p.Document().CurrentRect(), QRect(10, 20, 50, 30));

    // This frame ends at x 0 and the layer begins at 10, so nothing can be cut. The message leaves
    // the frame in place: the last press cuts with it, without another drag.
    p.Drag({{-30, 20}, {0, 40}});
    p.Push(u"确定"_s, {Reply(QMessageBox::Ok)});
    p.Document().AddLayer(std::make_unique<CLayerImage>(picture), u"+"_s).offset = {-50, -20};
    p.Push(u"确定"_s);
    // The offset (-50, -20) counts from the cut layer's corner (10, 20), which puts the new layer
    // at (-40, 0). The frame begins at (-30, 20), which is pixel (10, 20) of its picture.
    EXPECT_EQ(p.Layer().picture, picture.copy(10, 20, 30, 20));
}

TEST(CropTool, AFrameThatHoldsTheWholeLayerStays) {
    VectorProgram p(kToolCrop);
    CVEMODoc& document = p.Document();
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(50, 40, ~0u), u"标题"_s), u"+"_s);
    // The frame reaches past all sides of the 50 by 40 layer, so a cut would take nothing away. It
    // is refused without a step, and the same frame then cuts the larger bottom layer, clipped at
    // 0 to 100 by 100.
    p.Drag({{-10, -10}, {100, 100}});
    EXPECT_TRUE(p.View().Tool()->Hint().contains(u"裁剪图层“标题”"_s));
    const QString said = p.Told([&] { p.Push(u"确定"_s); });
    EXPECT_TRUE(said.contains(u"整个当前图层“标题”"_s) && said.contains(u"选择"_s)) << said.toStdString();
    EXPECT_EQ(p.Layer().steps.size(), 1u);
    document.SetCurrentLayer(0);
    p.Push(u"确定"_s);
    EXPECT_EQ(p.Layer().picture.size(), QSize(100, 100));
}

TEST(CropTool, ItsFrameLiesOverTheShapes) {
    VectorProgram p(kToolRectShape);
    p.Drag({{20, 20}, {300, 250}});
    p.Document().Shapes().Current()->look = {.fill = ShapeLook::SolidFill, .fillColor = 0xff0000ff};
    p.Take(kToolCrop);
    const auto corner = [&] {
        return p.View().viewport()->grab(QRect(p.At({90, 90}), QSize(20, 20))).toImage();
    };
    const QImage shape = corner();
    // Makes sure that the shape is really painted here, or the comparison below would prove
    // nothing.
    ASSERT_NE(shape.pixel(10, 10), 0xffffffff);
    // The frame's corner falls inside the grabbed patch. Were the frame painted under the solid
    // shape, both grabs would be equal.
    p.Drag({{100, 100}, {200, 200}});
    EXPECT_NE(corner(), shape);
}

TEST(CropTool, EscDropsTheFrameAndEnterCuts) {
    VectorProgram p(kToolCrop);
    p.Drag({{10, 20}, {60, 50}});
    QTest::keyClick(&p.View(), Qt::Key_Escape);
    p.Drag({{100, 100}, {140, 120}});
    QTest::keyClick(&p.View(), Qt::Key_Return);
    EXPECT_EQ(p.Layer().picture.size(), QSize(40, 20));
}

struct Slicer : VectorProgram {
    Slicer() : VectorProgram(kToolSlice) { frame.ShowPanel(u"LayerPanel"_s, CLayerAllDlg::Slices); }
    std::vector<CSliceRecord>& All() { return Document().Slices().slices; }
    // The popup is closed first and its action triggered by hand, so that a dialog can be
    // answered. A text that no entry has fails the test.
    void FromMenu(QPoint at, const QString& text, const std::vector<Use>& answers = {}) {
        QTest::mouseClick(View().viewport(), Qt::RightButton, {}, At(at));
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        menu->close();
        for (QAction* action : menu->actions())
            if (action->text() == text) return Answer(answers, [action] { action->trigger(); });
        FAIL() << text.toStdString();
    }
};

TEST(SliceTool, AddsEditsMovesAndDeletes) {
    Slicer p;
    p.View().SetZoom(2);
    // Three pixels wide is too little for a slice, so only the next drag counts.
    p.Drag({{150, 100}, {153, 110}});
    p.Drag({{150, 100}, {210, 140}});
    ASSERT_EQ(p.All().size(), 1u);
    EXPECT_EQ(p.frame.findChild<QLineEdit*>(u"实际长"_s)->text(), u"60"_s);
    EXPECT_EQ(p.frame.findChild<QLineEdit*>(u"屏幕高"_s)->text(), u"80"_s);
    p.All()[0].url = u"a.html"_s;
    p.FromMenu({160, 110}, u"编辑当前切片内容"_s, {[](QDialog& dialog) {
                   const auto fields = dialog.findChildren<QLineEdit*>();
                   EXPECT_EQ(fields[1]->text(), u"a.html"_s);
                   QTest::keyClicks(fields[4], u"x"_s);
                   Accept(dialog);
               }});
    EXPECT_EQ(p.All()[0].url + p.All()[0].alt, u"a.htmlx"_s);
    // Left of the slice, which begins at 150. The entry must be there, but no dialog is expected.
    p.FromMenu({140, 110}, u"编辑当前切片内容"_s);
    p.Take(kToolMove);
    p.Drag({{160, 110}, {170, 115}});
    EXPECT_EQ(p.All()[0].rect, QRect(160, 105, 60, 40));
    p.Take(kToolSlice);
    p.FromMenu({165, 110}, u"删除当前切片"_s);
    EXPECT_TRUE(p.All().empty());
}

TEST(SliceTool, ACaptionIsNoPageAndABandBesideTheLayerIsExplained) {
    Slicer p;
    CLayerImage& small = p.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(9, 9)), u"+"_s);
    EXPECT_TRUE(p.Told([&] { p.Drag({{150, 100}, {210, 140}}); }).startsWith(u"切片只能"_s));
    // As a caption the small layer no longer sets the bounds, and the same drag is measured
    // against the bottom layer.
    small.kind = LayerKind::Text;
    p.Drag({{150, 100}, {210, 140}});
    ASSERT_EQ(p.All().size(), 1u);
    EXPECT_EQ(p.Document().SlicedRect(), p.Document().LayerRect(0));
}

TEST(SlicePage, SplitsTickedDirectionsAndSavesAllThatIsSeen) {
    Slicer p;
    p.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(9, 9, 0xffff0000)), u"+"_s);
    p.Document().SetCurrentLayer(0);
    p.Push(u"平均创建切片"_s, {[](QDialog& dialog) {
               Type(dialog, {4, 3});
               // Turns off the second direction: 4 by 3 would give twelve slices, and four of 100
               // by 300 are wanted.
               Press(u"垂直划分"_s)(dialog);
               Accept(dialog);
           }});
    ASSERT_EQ(p.All().size(), 4u);
    const QTemporaryDir folder;
    // The dot in the name must not pass for a suffix, so ".html" is still added.
    p.Push(u"保存全图为HTML"_s, {ChooseFile(folder.filePath(u"my.page"_s))});
    EXPECT_TRUE(QFile::exists(folder.filePath(u"my.page.html"_s)));
    const QImage first(folder.filePath(u"vemoimages_forhtml/0.png"_s));
    ASSERT_EQ(first.size(), QSize(100, 300));
    // Red comes from the small upper layer, although the bottom one is current: the page shows all
    // layers together.
    EXPECT_EQ(first.pixel(3, 3), 0xffff0000);
    p.Push(u"保存全图为HTML"_s, {ChooseFile(folder.filePath(u"other"_s)), Reply(QMessageBox::Cancel)});
    EXPECT_FALSE(QFile::exists(folder.filePath(u"other.html"_s)));
}

}  // namespace
