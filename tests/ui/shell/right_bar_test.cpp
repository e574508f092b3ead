/*
 * Checks how the docked panels share the window with the picture: what can be seen, which panel is
 * in front and how wide the columns are. The toolbar's buttons open, raise and close panels, and
 * AllPanelsOpen presses those that are not yet checked. Layout changes arrive through the event
 * loop, so the tests wait after a step before they measure.
 */
#include <QDockWidget>
#include <QLabel>
#include <QToolBar>

#include "ui/dialogs.h"
#include "ui/widgets/cell_list.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct AllPanelsOpen : Program {
    explicit AllPanelsOpen(QSize window) {
        frame.resize(window);
        Add(NewPicture(20, 20, 0xffffffff));
        for (QAction* button : Buttons())
            if (!button->isChecked()) Click(button);
    }
    QList<QAction*> Buttons() const { return frame.findChild<QToolBar*>(u"RightBar"_s)->actions(); }
    static void Click(QAction* button) {
        button->trigger();
        QTest::qWait(20);
    }
};

TEST(RightBar, WithEveryPanelOpenTheWindowFitsALaptop) {
    const QSize window(1366, 700);  // the rest is the desktop's
    AllPanelsOpen p(window);
    EXPECT_EQ(p.frame.size(), window);
    EXPECT_GT(p.View().width(), 500);
}

TEST(RightBar, OnALargeScreenHistoryAndLayersShowFiveRows) {
    AllPanelsOpen p({1920, 1010});
    for (const QString& panel : {u"InfoPanel"_s, u"LayerPanel"_s})
        for (const CellList* list : p.frame.Panel(panel)->findChildren<CellList*>())
            if (list->isVisible()) {
                // The visible part is measured and not the list's height, since a parent may cut
                // rows off.
                EXPECT_GE(list->viewport()->visibleRegion().boundingRect().height(),
                          5 * list->sizeHintForRow(0));
            }
}

// A dock covered by another tab is not hidden, yet none of it is visible, so the region tells the
// two apart.
bool IsInFront(const QDockWidget* dock) {
    return !dock->visibleRegion().isEmpty();
}

TEST(RightBar, AButtonBringsACoveredPanelUpAndClosesOnlyTheOneInFront) {
    AllPanelsOpen p({1400, 900});
    const QDockWidget* brush = p.frame.Panel(u"BrushPanel"_s);
    const QDockWidget* other =
        p.frame.AddPanel(u"Other"_s, u"x"_s, {}, new QLabel, CMainFrame::PanelPlace::Shared);
    // The panel just added has the last button. It shares its place with the brush panel and so
    // covers it.
    p.Click(p.Buttons().last());
    EXPECT_TRUE(IsInFront(other) && !IsInFront(brush));
    p.Click(p.Buttons()[2]);
    EXPECT_TRUE(IsInFront(brush) && !IsInFront(other));
    // The same button again: the first press raised the covered panel, this one finds it in front
    // and closes it.
    p.Click(p.Buttons()[2]);
    EXPECT_TRUE(brush->isHidden());
    EXPECT_FALSE(other->isHidden());
}

TEST(RightBar, APanelThatIsDockedAgainComesToTheFront) {
    AllPanelsOpen p({1366, 700});
    for (const QString& name : {u"BrushPanel"_s, u"ShapePanel"_s, u"HelpBar"_s}) {
        QDockWidget* panel = p.frame.Panel(name);
        for (const bool floats : {true, false}) {
            panel->setFloating(floats);
            QTest::qWait(20);
        }
        EXPECT_TRUE(IsInFront(panel));
    }
}

TEST(RightBar, ColumnsKeepTheirWidthsAndThePictureGetsTheRest) {
    for (const QSize window : {QSize(1366, 700), QSize(1920, 1010)}) {
        Program p;
        p.frame.resize(window);
        // Without animation a dock isn't measured on the way to its final width.
        p.frame.setAnimated(false);
        p.Add(NewPicture(20, 20, 0xffffffff));
        const auto widthOf = [](const QWidget* widget) {
            for (int i = 0; i < 5; ++i) Settle();  // layouts and their corrections take turns
            return widget->width();
        };
        QDockWidget *brush = p.frame.Panel(u"BrushPanel"_s), *layers = p.frame.Panel(u"LayerPanel"_s);
        // Taken before the brush panel opens. Closing or floating that panel later must bring the
        // picture back to this width, and the layer column keeps its own throughout.
        const int own = widthOf(layers), picture = widthOf(&p.View());
        p.frame.ShowPanel(u"BrushPanel"_s);
        const int shared = widthOf(brush);
        EXPECT_EQ(widthOf(layers), own);

        p.frame.CloseWithoutAsking(&p.Document());
        EXPECT_EQ(widthOf(p.frame.Panel(u"HelpBar"_s)), own);
        p.Add(NewPicture(20, 20, 0xffffffff));
        EXPECT_EQ(widthOf(layers), own);
        EXPECT_EQ(widthOf(brush), shared);

        brush->close();
        EXPECT_EQ(widthOf(&p.View()), picture);
        p.frame.ShowPanel(u"BrushPanel"_s);
        for (const QString& name : {u"InfoPanel"_s, u"LayerPanel"_s, u"HelpBar"_s})
            p.frame.Panel(name)->close();
        EXPECT_EQ(widthOf(brush), shared);
        p.frame.ShowPanel(u"LayerPanel"_s);
        brush->setFloating(true);
        EXPECT_EQ(widthOf(&p.View()), picture);
    }
}

}  // namespace
