/*
 * Checks that the option bar is built from each tool's table of items and that its controls and
 * the stored options agree. The fixture pairs the widgets on the bar with the table's entries by
 * their order, so that a test can find a control by the option it sets and then work it like a
 * user. Choosing a tool replaces the bar's content, so controls have to be looked up again after
 * each change of tool. Further tests cover what every brush remembers for itself, bars that change
 * with their own settings, and the digits that choose tools.
 */
#include "ui/tools/option_bar.h"

#include <gtest/gtest.h>

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalSpy>
#include <QSpinBox>
#include <QStatusBar>
#include <QToolButton>

#include "core/tools/tool_brush.h"
#include "ui/look/icons.h"
#include "ui/program_fixture.h"
#include "ui/tools/bar_title.h"
#include "ui/tools/tool_table.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using O = ToolOptions;

struct Bar : Program {
    OptionBar& bar = *frame.findChild<OptionBar*>();

    // Handling the pending events does not carry out deferred deletions, so these are sent
    // separately. Without that the test that counts the bar's children would still find the
    // widgets of the tool before.
    void Choose(ToolId tool) {
        frame.Tools().Choose(tool);
        QApplication::processEvents();
        // What has left the bar is thrown away when the program is idle.
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    // All places but the lines between them; the first is the tool's picture.
    std::vector<QWidget*> Controls() const {
        std::vector<QWidget*> controls;
        for (QAction* place : bar.actions())
            if (!place->isSeparator()) controls.push_back(bar.widgetForAction(place));
        return controls;
    }
    // The places of a tool's bar that hold an option, with their controls.
    std::vector<std::pair<OptionItem, QWidget*>> Bound(ToolId tool) const {
        std::vector<std::pair<OptionItem, QWidget*>> bound;
        // Place 0 is the tool's picture, so the count goes up before it is used and the first item
        // gets place 1. Gaps are separators, which Controls() leaves out, and do not count. A
        // table and a bar of different lengths make at() throw.
        size_t control = 0;
        const std::vector<QWidget*> controls = Controls();
        for (const OptionItem& item : OptionBarOf(tool)) {
            if (item.kind != OptionItem::Gap) ++control;
            if (item.value) bound.emplace_back(item, controls.at(control));
        }
        return bound;
    }
    template <class Control>
    Control& Of(OptionValue value) const {
        for (const auto& [item, control] : Bound(Current()))
            if (item.value == value) return *qobject_cast<Control*>(control);
        throw std::runtime_error("no such option on the bar");
    }
    ToolId Current() const { return const_cast<CMainFrame&>(frame).Tools().Current(); }
    // Buttons that show only an icon are found by their tool tip.
    QAbstractButton& Button(const QString& text) const {
        for (auto* button : bar.findChildren<QAbstractButton*>())
            if (button->text() == text || button->toolTip() == text) return *button;
        throw std::runtime_error("no such button on the bar");
    }
    void Type(OptionValue value, const QString& number) {
        auto& field = Of<QSpinBox>(value);
        // Selecting everything first makes the typed digits replace the old number, and Return
        // ends the entry.
        field.selectAll();
        QTest::keyClicks(&field, number);
        QTest::keyClick(&field, Qt::Key_Return);
    }
    static void Pick(QComboBox& list, int row) {
        list.setCurrentIndex(row);
        // Qt emits activated only when the user picks a row, not when the index is set by code, so
        // the signal is sent by hand after the row has changed.
        emit list.activated(row);
    }
};

TEST(OptionBar, EveryToolBringsItsOwnBarNameHintAndCursor) {
    Bar p;
    // The first bar shown with a document sets the height, and all later ones must match it, so
    // that the picture below does not jump when the tool changes.
    int height = 0;
    for (const bool withDocument : {false, true}) {
        if (withDocument) p.Add(QImage(60, 40, QImage::Format_ARGB32));
        for (const ToolRow& row : AllTools()) {
            SCOPED_TRACE(qPrintable(row.name));
            p.Choose(row.id);
            EXPECT_FALSE(row.name.isEmpty());
            EXPECT_FALSE(row.hint.isEmpty());
            EXPECT_EQ(p.frame.statusBar()->findChild<QLabel*>()->text(), row.hint);

            const std::vector<QWidget*> controls = p.Controls();
            size_t places = 1;
            for (const OptionItem& item : OptionBarOf(row.id)) places += item.kind != OptionItem::Gap;
            ASSERT_EQ(controls.size(), places);
            EXPECT_EQ(controls.front()->toolTip(), BarTitle(row.id));
            // Nothing of another bar is left behind, not even unseen.
            size_t children = 0;
            // Qt adds separators and the extension button by itself; their classes are private,
            // which is why they are recognised by name.
            for (QWidget* child : p.bar.findChildren<QWidget*>(Qt::FindDirectChildrenOnly))
                children += !child->inherits("QToolBarSeparator") && !child->inherits("QToolBarExtension");
            EXPECT_EQ(children, places);

            if (!withDocument) continue;
            // Cursors made from pictures all have the same shape, so the pictures are compared
            // too.
            const QCursor cursor = p.View().viewport()->cursor(), own = ToolCursor(row.id);
            EXPECT_EQ(cursor.shape(), own.shape());
            EXPECT_EQ(cursor.pixmap().toImage(), own.pixmap().toImage());
            EXPECT_LE(p.bar.sizeHint().width(), 1366);
            if (height == 0) height = p.bar.height();
            EXPECT_EQ(p.bar.height(), height);
        }
    }
}

// Changes every option of every bar by hand.
int Change(const OptionItem& item, QWidget* control) {
    if (auto* number = qobject_cast<QSpinBox*>(control)) {
        // Takes the upper limit, or one less if the field is there already, so that the value
        // really changes.
        number->setValue(number->value() == item.high ? item.high - 1 : item.high);
        return number->value();
    }
    if (auto* list = qobject_cast<QComboBox*>(control)) {
        // Lists of modes go to row 3; the others go one row on and from the last back to the
        // first.
        Bar::Pick(*list, item.kind == OptionItem::Modes ? 3 : (list->currentIndex() + 1) % list->count());
        return list->currentIndex();
    }
    auto* button = qobject_cast<QAbstractButton*>(control);
    button->click();
    // The state is read after the click, as a radio button that was already on may not simply
    // flip.
    return button->isChecked();
}

int Shown(QWidget* control) {
    if (auto* number = qobject_cast<QSpinBox*>(control)) return number->value();
    if (auto* list = qobject_cast<QComboBox*>(control)) return list->currentIndex();
    return qobject_cast<QAbstractButton*>(control)->isChecked();
}

TEST(OptionBar, EveryValueIsStoredAtOnceAndSurvivesTheOtherTools) {
    Bar p;
    p.Add(QImage(60, 40, QImage::Format_ARGB32));
    for (const ToolRow& row : AllTools()) {
        p.Choose(row.id);
        for (const auto& [item, control] : p.Bound(row.id)) {
            const int changed = Change(item, control);
            EXPECT_EQ(p.Options().*item.value, changed) << qPrintable(row.name + item.tip);
        }
    }
    // Several bars may share an option, so the values are copied only after all bars have been
    // changed. The second round then compares both the stored value and the control with that
    // copy.
    const ToolOptions set = p.Options();
    for (const ToolRow& row : AllTools()) {
        p.Choose(row.id);
        for (const auto& [item, control] : p.Bound(row.id)) {
            EXPECT_EQ(p.Options().*item.value, set.*item.value) << qPrintable(row.name + item.tip);
            EXPECT_EQ(Shown(control), set.*item.value) << qPrintable(row.name + item.tip);
        }
    }
}

TEST(OptionBar, TypedNumbersCountOnceAndWithinTheirRange) {
    Bar p;
    p.Choose(kToolPencil);
    QSignalSpy entries(&p.bar, &OptionBar::EntryFinished);
    p.Type(&O::m_nPencilOpacity, u"75"_s);
    EXPECT_EQ(p.Options().m_nPencilOpacity, 75);
    // Two digits and Return make one finished entry, not one for each key.
    EXPECT_EQ(entries.count(), 1);
    // Numbers outside the range go to its nearer end: 5 becomes 30 and 4711 becomes 100. Of 42.5
    // the fraction is dropped.
    p.Type(&O::m_nPencilOpacity, u"5"_s);
    EXPECT_EQ(p.Options().m_nPencilOpacity, 30);
    p.Type(&O::m_nPencilOpacity, u"4711"_s);
    EXPECT_EQ(p.Options().m_nPencilOpacity, 100);
    p.Type(&O::m_nPencilOpacity, u"42.5"_s);
    EXPECT_EQ(p.Options().m_nPencilOpacity, 42);
}

TEST(OptionBar, TheBrushFollowsItsBarAndKeepsItsOtherSettings) {
    Bar p;
    p.Choose(kToolBrush);
    BrushSettings& brush = p.Options().brush;
    // Set past the bar, this has to outlast all the entries below.
    brush.spacing = 17;
    p.Type(&O::m_nBrushSize, u"80"_s);
    p.Type(&O::m_nBrushOpacity, u"25"_s);
    p.Of<QCheckBox>(&O::m_bAirbrush).click();
    Bar::Pick(p.Of<QComboBox>(&O::m_nBrushMode), 3);
    EXPECT_EQ(brush.size, 80);
    EXPECT_EQ(brush.maxOpacity, 25);
    EXPECT_TRUE(brush.spray);
    // A mode other than the first sets both flags along with its number; going back to row 0
    // clears them and sets channelOnly instead.
    EXPECT_TRUE(brush.modeOnly && brush.fromPicture);
    EXPECT_EQ(brush.blendMode, 3);
    Bar::Pick(p.Of<QComboBox>(&O::m_nBrushMode), 0);
    EXPECT_TRUE(brush.channelOnly && !brush.modeOnly && !brush.fromPicture);
    EXPECT_EQ(brush.spacing, 17);
}

TEST(OptionBar, WhatIsSetForOneBrushChangesNoOther) {
    Bar p;
    BrushSettings& brush = p.Options().brush;
    // Goes by way of the hand, so that the tool is entered anew and its remembered settings are
    // loaded even if it was current. The result is a copy, which the next choice does not change.
    const auto chosen = [&](ToolId tool) {
        p.Choose(kToolHand);
        p.Choose(tool);
        return brush;
    };
    // Stands for a change made away from the bar: the value is written into the shared brush and
    // then remembered for the current tool.
    const auto onPanel = [&](auto BrushSettings::*value, auto set) {
        brush.*value = set;
        RememberBrush(p.Current(), p.Options());
    };
    p.Choose(kToolPencil);
    Bar::Pick(p.Of<QComboBox>(&O::m_nPencilMode), 3);
    onPanel(&BrushSettings::textureMode, BrushSettings::Outline);
    EXPECT_TRUE(chosen(kToolPencil).fromPicture);
    for (const ToolId other : {kToolBrush, kToolPatternStamp, kToolGlassPen, kToolColorReplace})
        EXPECT_FALSE(chosen(other).fromPicture) << other;
    EXPECT_EQ(chosen(kToolPencil).textureMode, BrushSettings::Outline);
    EXPECT_EQ(chosen(kToolBrush).textureMode, BrushSettings::NoTexture);

    // Setting and clearing the brush's mode must leave alone what the pencil has remembered.
    Bar::Pick(p.Of<QComboBox>(&O::m_nBrushMode), 3);
    Bar::Pick(p.Of<QComboBox>(&O::m_nBrushMode), 0);
    EXPECT_TRUE(chosen(kToolPencil).fromPicture);
    p.Choose(kToolBrush);
    onPanel(&BrushSettings::fromPicture, true);
    // What is set for the brush reaches the glass pen but not the pattern stamp.
    EXPECT_TRUE(chosen(kToolGlassPen).fromPicture);
    EXPECT_FALSE(chosen(kToolPatternStamp).fromPicture);

    // The stamp is as strong as the brush until it gets a strength of its own.
    p.Choose(kToolBrush);
    p.Type(&O::m_nBrushOpacity, u"70"_s);
    chosen(kToolPatternStamp);
    // Remembering another size does not give the stamp a strength of its own, so it still follows
    // the brush from 70 to 60. Only the 90 below parts them.
    onPanel(&BrushSettings::size, 20);
    p.Choose(kToolBrush);
    p.Type(&O::m_nBrushOpacity, u"60"_s);
    EXPECT_EQ(chosen(kToolPatternStamp).maxOpacity, 60);
    onPanel(&BrushSettings::maxOpacity, 90);
    EXPECT_EQ(chosen(kToolBrush).maxOpacity, 60);
    EXPECT_EQ(chosen(kToolPatternStamp).maxOpacity, 90);
    p.Choose(kToolColorReplace);
    EXPECT_EQ(brush.maxOpacity, 60);

    // Looking at the bucket's patterns keeps the way in which they show.
    p.Choose(kToolPaintBucket);
    p.Button(u"选择源的图"_s).click();
    EXPECT_EQ(brush.textureMode, BrushSettings::FullColor);
    // The first click chose FullColor because no way of showing was set yet; the second has to
    // keep Brightness.
    onPanel(&BrushSettings::textureMode, BrushSettings::Brightness);
    p.Button(u"选择源的图"_s).click();
    EXPECT_EQ(chosen(kToolPaintBucket).textureMode, BrushSettings::Brightness);
    EXPECT_EQ(chosen(kToolBrush).textureMode, BrushSettings::NoTexture);
}

TEST(OptionBar, OneRadioButtonIsOn) {
    Bar p;
    // A reference, so each check sees the options as they stand after the click.
    const O& o = p.Options();
    p.Choose(kToolSpotHealing);
    p.Button(u"配置原图"_s).click();
    EXPECT_TRUE(!o.m_bSpotHealBaseColor && !o.m_bSpotHealTexture && o.m_bSpotHealOriginal);
    // A second click on the marked one of three leaves it on.
    p.Button(u"配置原图"_s).click();
    EXPECT_TRUE(!o.m_bSpotHealBaseColor && !o.m_bSpotHealTexture && o.m_bSpotHealOriginal);
    // Of two, the marked one changes over.
    p.Choose(kToolPatch);
    p.Button(u"源"_s).click();
    EXPECT_TRUE(!o.m_bPatchSource && o.m_bPatchDestination);
    EXPECT_TRUE(p.Of<QRadioButton>(&O::m_bPatchDestination).isChecked());
    // Looking for a pattern is choosing to heal with one.
    p.Choose(kToolHealingBrush);
    p.Button(u"选择源图样"_s).click();
    EXPECT_TRUE(!o.m_bHealingSampled && o.m_bHealingPattern);
}

TEST(OptionBar, BarsChangeWithWhatIsChosenOnThem) {
    Bar p;
    p.Add(QImage(60, 40, QImage::Format_ARGB32));
    p.Choose(kToolZoomIn);
    p.Button(u"缩小"_s).click();
    EXPECT_EQ(p.Current(), kToolZoomOut);
    EXPECT_TRUE(p.Button(u"缩小"_s).isChecked());

    p.Choose(kToolPolygonShape);
    EXPECT_EQ(p.Of<QSpinBox>(&O::m_nPolygonSides).value(), 3);
    EXPECT_FALSE(p.Of<QSpinBox>(&O::m_nShapeOpacity).isVisible());
    Bar::Pick(p.Of<QComboBox>(&O::m_nShapeFillType), 2);
    QApplication::processEvents();
    EXPECT_TRUE(p.Of<QSpinBox>(&O::m_nShapeOpacity).isVisible());
    for (auto* list : p.bar.findChildren<QComboBox*>())
        if (const int line = list->findText(u"直线工具"_s); line >= 0) {
            Bar::Pick(*list, line);
            // Picking the row changes the tool and with it the bar, so the remaining pointers from
            // the search must not be used.
            break;
        }
    EXPECT_EQ(p.Current(), kToolLineShape);
    EXPECT_EQ(p.Of<QSpinBox>(&O::m_nLineWidth).value(), 1);
}

TEST(OptionBar, ButtonsWorkWhenThereIsSomethingToWorkOn) {
    static int s_applied = 0;
    // The lambda captures nothing and counts in a static variable, which is set to zero here
    // because its initializer would not run again if the test were repeated in the same process.
    s_applied = 0;
    Bar p;
    HandleBarAction(BarAction::ApplyCrop, [](CMainFrame&) { ++s_applied; });
    p.Choose(kToolCrop);
    EXPECT_FALSE(p.Button(u"确定"_s).isEnabled());
    p.Add(QImage(60, 40, QImage::Format_ARGB32));
    p.Button(u"确定"_s).click();
    EXPECT_EQ(s_applied, 1);

    p.Choose(kToolMeasure);
    p.Options().measured =
        Measurement{.x = 12, .y = 34, .width = 3, .height = 4, .angle = 53.13, .length = 5};
    // The measurement is written straight into the options, so the bar has to be told to read them
    // again.
    p.frame.Tools().TellChanged();
    const auto read = [&] {
        QString all;
        for (QWidget* control : p.Controls())
            if (auto* label = qobject_cast<QLabel*>(control)) all += label->text();
        return all;
    };
    // The angle is shown with one decimal, so 53.13 reads 53.1. After clearing, the labels remain
    // without their numbers.
    EXPECT_EQ(read(), u"X:12Y:34W:3H:4A:53.1D1:5"_s);
    p.Button(u"清除"_s).click();
    EXPECT_EQ(read(), u"X:Y:W:H:A:D1:"_s);
}

// X11 looks shortcuts up without the mark of the keypad.
struct LikeX11 : QObject {
    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() == QEvent::ShortcutOverride) {
            auto* key = static_cast<QKeyEvent*>(event);
            key->setModifiers(key->modifiers() & ~Qt::KeypadModifier);
        }
        // The event is only altered, not consumed, so the lookup of shortcuts goes on with the
        // changed modifiers.
        return false;
    }
};

TEST(ToolBox, DigitsChooseToolsFromTheKeypadToo) {
    Bar p;
    LikeX11 x11;
    p.frame.installEventFilter(&x11);
    p.Add(QImage(60, 40, QImage::Format_ARGB32));
    p.frame.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&p.frame));
    // The keypad's 0 arrives as Insert when Num Lock is off and must still choose the hand, while
    // the separate Insert key must leave the brush. In the altered event the two look the same.
    for (const auto& [key, keypad, chosen] : {std::tuple{Qt::Key_0, Qt::NoModifier, kToolHand},
                                              {Qt::Key_0, Qt::KeypadModifier, kToolHand},
                                              {Qt::Key_Insert, Qt::KeypadModifier, kToolHand},
                                              {Qt::Key_Insert, Qt::NoModifier, kToolBrush}}) {
        p.Choose(kToolBrush);
        QTest::keyClick(&p.frame, key, Qt::AltModifier | keypad);
        EXPECT_EQ(p.Current(), chosen) << key << " " << keypad;
    }
}

}  // namespace
