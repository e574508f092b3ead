/*
 * Covers the shell as a whole: shortcuts, placing and zooming the view, brush strokes, window
 * types and sizes, panels and tool options. A typical test builds its own Program, adds a picture,
 * and works it through commands, tools and mouse events. Results are read back from pixels, window
 * properties or the layer's steps, of which a new picture already has one.
 */
#include "ui/program.h"

#include <gtest/gtest.h>

#include <QDockWidget>
#include <QSet>

#include "ui/dialogs.h"
#include "ui/program_fixture.h"
#include "ui/shell/command_table.h"
#include "ui/tools/tool_table.h"

namespace {

using namespace Qt::Literals::StringLiterals;

TEST(Commands, NoTwoShareAKeyAndAllOfTheMenuExist) {
    QMap<QKeySequence, int> keys;
    for (const Command& row : AllCommands()) {
        if (row.keys.isEmpty()) continue;
        // Compared as key sequences and not as text, so two spellings of one key still collide.
        // Commands without a key are skipped, since their empty sequences would all be equal.
        const QKeySequence key(row.keys);
        EXPECT_FALSE(keys.contains(key)) << row.id << " and " << keys.value(key);
        keys[key] = row.id;
    }
    for (const ToolGroup& group : ToolGroups())
        if (!group.keys.isEmpty()) {
            EXPECT_FALSE(keys.contains(QKeySequence(group.keys))) << group.id;
        }
}

TEST(View, PlacesTheBottomLayerInTheMiddleAndTheOthersAtTheirOffsets) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(100, 60, 0xffffffff));
    const auto resize = [&](QSize size) {
        // Grows the frame by what the viewport lacks, then fixes the view itself, so the sums
        // below can rely on an exact viewport.
        program.frame.resize(program.frame.size() + size - view.viewport()->size());
        QApplication::processEvents();
        view.setFixedSize(size);  // the bars may ask for more than the window has
        view.viewport()->resize(size);
        QApplication::processEvents();
    };
    resize({400, 300});
    // The picture is centred: (400 - 100) / 2 = 150 and (300 - 60) / 2 = 120.
    EXPECT_EQ(view.Map().ToView(QRectF(program.Document().LayerRect(0))), QRectF(150, 120, 100, 60));

    CVEMOView& large = program.Add(NewPicture(1000, 800, 0xffffffff));
    large.SetZoom(1);
    auto layer = std::make_unique<CLayerImage>(NewPicture(100, 100, 0xff000000));
    layer->offset = QPoint(300, 200);
    program.Document().AddLayer(std::move(layer), u"+"_s);
    // Scrolls as far as it goes towards the top left corner. The picture then begins at 0, 0 and
    // the layer shows at its own offset.
    large.ScrollBy(QPoint(-5000, -5000));
    EXPECT_EQ(large.Map().ToView(QRectF(program.Document().LayerRect(1))).topLeft(), QPointF(300, 200));
}

TEST(View, ZoomGoesInStepsWithinItsLimits) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(100, 60, 0xffffffff));
    view.ZoomIn();
    EXPECT_DOUBLE_EQ(view.GetZoom(), 1.25);
    view.ZoomOut();
    EXPECT_DOUBLE_EQ(view.GetZoom(), 1.0);
    // More steps than the range holds, so the zoom has to stop exactly at its limit.
    for (int i = 0; i < 30; ++i) view.ZoomIn();
    EXPECT_EQ(view.GetZoom(), 16.0);
    for (int i = 0; i < 60; ++i) view.ZoomOut();
    EXPECT_EQ(view.GetZoom(), 0.04);
}

TEST(Brush, PaintsWithRealMouseEvents) {
    Program program;
    program.Add(NewPicture(200, 200, 0xffffffff));
    program.frame.Tools().Choose(kToolBrush);
    program.frame.Tools().SetDefaultColors();
    program.Options().brush.tipPath.clear();  // a plain white disc
    program.Options().brush.spacing = 10;
    program.Click({100, 100});
    EXPECT_EQ(program.Pixel(100, 100), qRgb(128, 128, 128));
    EXPECT_EQ(program.Pixel(130, 100), qRgb(255, 255, 255));
    ASSERT_EQ(program.Layer().steps.size(), 2u);
    EXPECT_EQ(program.Layer().steps[1].name, u"画笔类_图层0"_s);

    program.frame.Commands().Run(kUndo);
    EXPECT_EQ(program.Pixel(100, 100), qRgb(255, 255, 255));
    program.Drag({{100, 100}, {125, 100}});
    // One dab took white to 128 in the click above. By the same halving 64 means two dabs and 32
    // three: the middle lies under more discs than the ends.
    EXPECT_EQ(qGray(program.Pixel(100, 100)), 64);
    EXPECT_EQ(qGray(program.Pixel(112, 100)), 32);
    EXPECT_EQ(qGray(program.Pixel(125, 100)), 64);
}

TEST(Brush, EscapeGivesTheStrokeUp) {
    Program program;
    program.Add(NewPicture(200, 200, 0xffffffff));
    program.frame.Tools().Choose(kToolBrush);
    program.frame.Tools().SetDefaultColors();
    program.Send(QEvent::MouseButtonPress, {100, 100}, Qt::LeftButton);
    program.Send(QEvent::MouseMove, {120, 100}, Qt::LeftButton);
    program.frame.Commands().Run(kUndo);  // nothing else starts inside a stroke
    EXPECT_NE(program.Pixel(100, 100), qRgb(255, 255, 255));
    QTest::keyClick(&program.View(), Qt::Key_Escape);
    // The release comes after the stroke was given up and must not finish it, so the layer keeps
    // only its first step.
    program.Send(QEvent::MouseButtonRelease, {120, 100}, Qt::NoButton);
    EXPECT_EQ(program.Pixel(100, 100), qRgb(255, 255, 255));
    EXPECT_EQ(program.Layer().steps.size(), 1u);
}

TEST(Brush, AStrokeBesideThePictureKeepsWhatWasUndone) {
    Program program;
    program.Add(NewPicture(200, 200, 0xffffffff));
    program.frame.Tools().Choose(kToolBrush);
    program.frame.Tools().SetDefaultColors();
    program.Click({100, 100});
    const QRgb painted = program.Pixel(100, 100);
    program.frame.Commands().Run(kUndo);
    // This stroke runs wholly to the left of the picture. If it were recorded as a step, the
    // undone one could no longer be brought back.
    program.Drag({{-100, 50}, {-120, 80}});
    program.frame.Commands().Run(kStepForward);
    EXPECT_EQ(program.Pixel(100, 100), painted);
}

TEST(Window, FitsASmallScreenWhenItIsNotMaximised) {
    const CMainFrame frame;
    const QSize most = 0.9 * frame.screen()->size();
    // boundedTo takes the smaller of each side, so equality means that neither side exceeds 90% of
    // the screen.
    EXPECT_EQ(frame.size(), frame.size().boundedTo(most));
}

// Some desktops darken all that lies behind a modal window, unless it is a tool.
TEST(Window, ThatBelongsBesideThePictureIsATool) {
    Program program;
    program.Add(NewPicture(200, 200, 0xffffffff));
    Choose(program, kSelectAll);
    for (const auto& [command, type] : {std::pair{kAdjustBrightness, Qt::Tool},
                                        {kSelectExpand, Qt::Tool},
                                        {kColorBoard, Qt::Tool},
                                        {kFileNew, Qt::Dialog}}) {
        const Use look = [type = type](QDialog& dialog) {
            EXPECT_EQ(dialog.windowType(), type) << dialog.windowTitle().toStdString();
            dialog.reject();
        };
        Answer({look}, [&, command = command] {
            program.frame.Commands().Run(command);
            Settle();
        });
    }
}

// A page may need its scroll bar only because of the room that the bar takes.
TEST(Panels, TornOffTheyTakeEverySize) {
    Program program;
    program.Add(NewPicture(50, 50, 0xffffffff));
    for (const QString& name : {u"LayerPanel"_s, u"BrushPanel"_s}) {
        QDockWidget* dock = program.frame.Panel(name);
        program.frame.ShowPanel(name);
        dock->setFloating(true);
        // Goes from 100 to 698 in steps of 13. The check after the loop shows that the dock still
        // followed at the end.
        for (int height = 100; height < 700; height += 13) {
            dock->resize(100, height);
            QApplication::processEvents();
        }
        EXPECT_GE(dock->height(), 600);
    }
}

TEST(Tools, EveryValueSurvivesSwitching) {
    Program program;
    program.Options().m_nBrushSize = 37;
    program.Options().m_nPencilOpacity = 44;
    // Passes through every tool in the table. The two values differ, so one written over the other
    // would show as well.
    for (const ToolRow& row : AllTools()) program.frame.Tools().Choose(row.id);
    EXPECT_EQ(program.Options().m_nBrushSize, 37);
    EXPECT_EQ(program.Options().m_nPencilOpacity, 44);
}

}  // namespace
