/*
 * Sends key, focus and wheel events to real windows and checks which widget acts on them and where
 * the focus ends up. Several tests turn on the difference between a fresh press and the repeats of
 * a key still held: a window that meets a key already down must leave it alone. Others use a panel
 * control and look whether the frame's focus goes back to the canvas, with Writer preparing the
 * state for text.
 */
#include <QAbstractItemView>
#include <QCheckBox>
#include <QClipboard>
#include <QDockWidget>
#include <QGroupBox>
#include <QListView>
#include <QScrollArea>
#include <QScrollBar>
#include <QSlider>
#include <QSpinBox>
#include <QTabBar>
#include <QTabWidget>
#include <QTextBrowser>
#include <QVBoxLayout>
#include <stdexcept>

#include "ui/dialogs.h"
#include "ui/vector/text_box.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/hand.h"
#include "ui/widgets/progress_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The window system reports activation some time after it was asked for, so this runs the event
// loop until then. After two seconds it gives up with false, which the caller has to check.
bool ComesToFront(QWidget& window) {
    return QTest::qWaitFor([&] { return QApplication::activeWindow() == &window; }, 2000);
}

// A notch down as the system sends it: only that gives the focus, and goes on to the parents.
void RealWheel(QWidget* widget, QPointF onScreen) {
    // -120 is one notch down. The event hits the middle of the widget, while onScreen says where
    // the pointer is, so a caller can let the page move under a pointer that rests.
    QWheelEvent event(widget->rect().center(), onScreen, {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    QSpontaneKeyEvent::setSpontaneous(&event);
    // QApplication::sendEvent would clear the spontaneous flag again, so the event goes to notify
    // directly.
    qApp->notify(widget, &event);
}

// The last argument marks an auto-repeat, and no release goes before it, so the receiver sees a
// key that went down somewhere else.
void HoldOn(QWidget* widget, Qt::Key key) {
    QKeyEvent repeat(QEvent::KeyPress, key, Qt::NoModifier, QString(), true);
    QApplication::sendEvent(widget, &repeat);
}

// A control of a desktop where Enter is for the control.
template <class Control>
struct Greedy : Control {
    // Accepting without calling the base class stops the key here: Return neither works the
    // control nor travels on to the dialog.
    void keyPressEvent(QKeyEvent* event) override { event->accept(); }
};

}  // namespace

TEST(Keys, GoBackToTheDialogThatAsked) {
    Program program;
    QDialog asker(&program.frame, Qt::Tool);
    asker.show();
    asker.activateWindow();
    ASSERT_TRUE(ComesToFront(asker));
    // Puts the main frame in front both while the question is open and after it has closed. The
    // wait makes sure that the asker has really lost its place, otherwise the last check would
    // prove nothing.
    const Use asAWindowManagerWould = [&](QDialog& question) {
        program.frame.activateWindow();
        EXPECT_TRUE(QTest::qWaitFor([&] { return QApplication::activeWindow() != &asker; }));
        Reject(question);
        program.frame.activateWindow();
    };
    Answer({asAWindowManagerWould}, [&] { program.frame.Tell(u"?"_s); });
    EXPECT_TRUE(ComesToFront(asker));
}

TEST(Keys, AHeldKeyAnswersOneWindow) {
    Program program;
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Escape}) {
        QMessageBox first(&program.frame), next(&program.frame);
        for (QMessageBox* question : {&first, &next}) question->show();
        QTest::keyPress(&first, key);
        EXPECT_FALSE(first.isVisible()) << key;
        // The first window closed on the press and the key was not released, so its repeats now
        // reach the next one. Only the fresh press below may answer that.
        HoldOn(&next, key);
        EXPECT_TRUE(next.isVisible()) << key;
        QTest::keyClick(&next, key);
        EXPECT_FALSE(next.isVisible()) << key;
    }
}

TEST(Keys, AHeldEscGivesUpTheWorkAndKeepsItsDialog) {
    Program program;
    QDialog dialog(&program.frame);
    dialog.show();
    QTest::keyPress(&dialog, Qt::Key_Return);
    {
        // The block destroys the progress window while Esc is still down, so the repeat that
        // follows lands on the dialog underneath.
        CProgressDlg progress(&dialog);
        QTest::keyPress(&progress, Qt::Key_Escape);
    }
    HoldOn(&dialog, Qt::Key_Escape);
    EXPECT_TRUE(dialog.isVisible());
    QTest::keyClick(&dialog, Qt::Key_Escape);
    EXPECT_FALSE(dialog.isVisible());
}

TEST(Keys, EnterAnswersADialogOnEveryDesktop) {
    const Program program;
    QDialog dialog;
    auto* column = new QVBoxLayout(&dialog);
    auto* ok = new QPushButton;
    ok->setDefault(true);
    QObject::connect(ok, &QPushButton::clicked, &dialog, &QDialog::accept);
    auto* cancel = new QPushButton;
    QObject::connect(cancel, &QPushButton::clicked, &dialog, &QDialog::reject);
    auto* other = new Greedy<QPushButton>;
    other->setAutoDefault(false);
    for (QWidget* button : {ok, cancel}) column->addWidget(button);
    for (QWidget* control : std::initializer_list<QWidget*>{new Greedy<QCheckBox>, new Greedy<QComboBox>,
                                                            new Greedy<QGroupBox>, other}) {
        // The layout hands the control to the dialog, which owns it from here on. The dialog is
        // shown in each round because a Return closes it.
        column->addWidget(control);
        dialog.show();
        QTest::keyClick(control, Qt::Key_Return);
        EXPECT_FALSE(dialog.isVisible()) << control->metaObject()->className();
    }
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
    dialog.show();
    QTest::keyClick(cancel, Qt::Key_Return);
    EXPECT_EQ(dialog.result(), QDialog::Rejected);
}

TEST(Keys, OnePressPastesOnce) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(100, 100, 0xffffffff));
    QGuiApplication::clipboard()->setImage(NewPicture(20, 20, 0xff0000ff));
    const auto press = [&](ulong time, bool isRepeat) {
        qt_sendShortcutOverrideEvent(&view, time, Qt::Key_V, Qt::ControlModifier, u"v"_s, isRepeat);
    };
    const auto letGo = [&](quint64 time) {
        QKeyEvent event(QEvent::KeyRelease, Qt::Key_V, Qt::ControlModifier);
        event.setTimestamp(time);
        QApplication::sendEvent(&view, &event);
    };
    press(1, false);
    press(500, true);
    letGo(540);  // a repeat as X11 tells it
    // X11 may report a repeat as a release and a press with the same time. This pair at 540 must
    // not paste, so there are two layers: the picture's own and one paste.
    press(540, false);
    EXPECT_EQ(program.Document().LayerCount(), 2);
    letGo(580);
    // 120 ms after the release this is a new press, which brings the third layer.
    press(700, false);
    EXPECT_EQ(program.Document().LayerCount(), 3);
}

TEST(Keys, AHeldEnterConfirmsANumberAndNothingElse) {
    Program program;
    program.Add(NewPicture(100, 100, 0xffffffff));
    program.frame.Tools().Choose(kToolCrop);
    program.Drag({{10, 20}, {60, 50}});
    auto* field = new QSpinBox(&program.frame);
    field->show();
    QTest::keyPress(field, Qt::Key_Return);
    Settle();
    // The press belonged to the number field. Its repeat reaches a canvas where a crop frame from
    // 10 to 60 waits, and must not crop it. The separate press that follows does, which leaves a
    // width of 50.
    HoldOn(&program.View(), Qt::Key_Return);
    EXPECT_EQ(program.Layer().picture.width(), 100);
    QTest::keyClick(&program.View(), Qt::Key_Return);
    EXPECT_EQ(program.Layer().picture.width(), 50);
}

TEST(Keys, StartCommandsAfterAWindowCameAndWent) {
    Program program;
    program.Add(NewPicture(100, 100, 0xffffffff));
    {
        QWidget passing;
        passing.show();
        ASSERT_TRUE(ComesToFront(passing));
    }
    // No window is active now, and Qt matches shortcuts against the active one. Ctrl+A must work
    // all the same.
    ASSERT_FALSE(QApplication::activeWindow());
    QTest::keyClick(&program.View(), Qt::Key_A, Qt::ControlModifier);
    EXPECT_TRUE(program.Layer().selection.IsValid());
}

TEST(Keys, AHalfTypedNumberBelongsToThePictureThatWasInFront) {
    for (const bool byTab : {true, false}) {
        Program program;
        CVEMODoc* other = program.Add(NewPicture(100, 100, 0xffffffff)).GetDocument();
        CVEMODoc* front = program.Add(NewPicture(100, 100, 0xffffffff)).GetDocument();
        auto* field = new QSpinBox(&program.frame);
        // Without keyboard tracking the field holds valueChanged back until the entry is finished,
        // here by the switch of pictures.
        field->setKeyboardTracking(false);
        field->show();
        ASSERT_TRUE(ComesToFront(program.frame));
        field->setFocus();
        CVEMODoc* got = nullptr;
        // Records which document is active when the number is delivered. It has to be the old
        // front one, so the entry must be finished before the switch.
        QObject::connect(field, &QSpinBox::valueChanged, [&] { got = program.frame.ActiveDocument(); });
        QTest::keyClicks(field, u"7"_s);
        QTabBar* tabs = static_cast<QTabWidget*>(program.frame.centralWidget())->tabBar();
        if (byTab)
            hand::Click(tabs, tabs->tabRect(0).center());
        else
            program.frame.Activate(other);
        EXPECT_EQ(program.frame.ActiveDocument(), other);
        EXPECT_EQ(got, front) << byTab;
        // The connection writes to got, which goes out of scope before program does. Deleting the
        // field first keeps the frame's destructor from reaching a dead variable.
        delete field;
    }
}

// Somebody who is writing on the canvas, with the page for text in front.
struct Writer : Program {
    Writer() {
        Add(NewPicture(200, 200, 0xffffffff));
        frame.Tools().Choose(kToolText);
        Click({50, 50});
        EXPECT_TRUE(ComesToFront(frame));
    }
    // Asks the frame for its focus widget and not the application, so the answer also holds while
    // another window is active.
    bool IsInText() {
        Settle();
        return frame.focusWidget() == CTxtRichEdit::Of(&View());
    }
    // The first of its kind on the page.
    template <class Control>
    Control& On() {
        for (Control* control : frame.Panel(u"LayerPanel"_s)->findChildren<Control*>())
            if (control->isVisible()) return *control;
        throw std::logic_error("the page has no such control");
    }
};

TEST(Keys, GoBackToTheTextWhenNoColourWasChosen) {
    Writer program;
    auto& swatch = program.On<ColorSwatch>();
    swatch.setFocus();
    Answer({Reject}, [&] { swatch.click(); });
    EXPECT_TRUE(program.IsInText());
}

TEST(Keys, GoBackToTheTextFromWhatHasNoUseForLetters) {
    Writer program;
    auto& list = program.On<QComboBox>();
    auto& number = program.On<QSpinBox>();
    auto& page = program.On<QScrollArea>();

    list.setFocus();
    list.showPopup();
    EXPECT_FALSE(program.IsInText());
    QTest::keyClick(list.view(), Qt::Key_Escape);
    EXPECT_TRUE(program.IsInText()) << "nothing was chosen";

    QComboBox plain(&page);  // one whose choice is not for the text
    plain.addItems({u"a"_s, u"b"_s});
    plain.show();
    plain.setFocus();
    plain.showPopup();
    // Down and Return choose the second entry. The box keeps the focus, as its arrow keys can step
    // through the choices.
    QTest::keyClick(plain.view(), Qt::Key_Down);
    QTest::keyClick(plain.view(), Qt::Key_Return);
    EXPECT_EQ(plain.currentIndex(), 1);
    EXPECT_FALSE(program.IsInText()) << "its arrows go on";

    page.setFocus();
    hand::Click(page.viewport(), {2, 2});
    EXPECT_TRUE(program.IsInText());
    QSlider slider(&page);
    QListView rows(&page);
    QTextBrowser help(&page);
    for (QWidget* other : std::initializer_list<QWidget*>{&slider, &rows, &help}) {
        other->show();
        other->setFocus();
        hand::Click(other, {2, 2});
        EXPECT_TRUE(program.IsInText()) << other->metaObject()->className();
    }
    number.setFocus();
    // A number field needs the keys for its digits, so a click leaves the focus there.
    hand::Click(&number, {5, 5});
    EXPECT_FALSE(program.IsInText());

    QDialog opened(&program.frame, Qt::Tool);  // by a button of the panel
    opened.show();
    opened.activateWindow();
    ASSERT_TRUE(ComesToFront(opened));
    page.setFocus();
    hand::Click(page.viewport(), {2, 2});
    EXPECT_TRUE(program.IsInText());
    // The focus moves inside the frame only, and the tool window remains the active one.
    EXPECT_EQ(QApplication::activeWindow(), &opened);
}

TEST(Wheel, ScrollsAPagePastItsFields) {
    Program program;
    QScrollArea area;
    auto* page = new QWidget;
    auto* column = new QVBoxLayout(page);
    auto* list = new QComboBox;
    auto *entered = new QSpinBox, *other = new QSpinBox;
    for (QWidget* field : std::vector<QWidget*>{list, entered, other}) column->addWidget(field);
    column->addSpacing(2000);
    for (QSpinBox* number : {entered, other}) number->setValue(50);
    area.setWidget(page);
    area.show();
    area.activateWindow();
    ASSERT_TRUE(ComesToFront(area));
    entered->setFocus();

    // The pointer rests, and one field after the other passes under it.
    for (QWidget* field : std::vector<QWidget*>{list, other, entered}) {
        // Read anew for each field, so that every notch has to scroll. Even the focused field
        // keeps its 50, because the pointer has not moved.
        const int before = area.verticalScrollBar()->value();
        RealWheel(field, {100, 100});
        EXPECT_GT(area.verticalScrollBar()->value(), before);
        EXPECT_TRUE(entered->hasFocus());
    }
    EXPECT_EQ(other->value(), 50);
    EXPECT_EQ(entered->value(), 50);
    // The pointer has moved 40 pixels, so this notch is meant for the focused field and takes it
    // from 50 to 49.
    RealWheel(entered, {100, 140});
    EXPECT_EQ(entered->value(), 49);
}

TEST(Keys, GoBackToAFrameOrOutlineThatWaitsForThem) {
    Program program;
    program.Add(NewPicture(200, 200, 0xffffffff));
    EXPECT_TRUE(ComesToFront(program.frame));
    QSlider slider(program.frame.Panel(u"LayerPanel"_s));
    slider.show();
    // Works a slider on the panel and tells whether the focus then went to the canvas, which
    // should happen only while something unfinished there waits for the tool in hand.
    const auto comesBack = [&] {
        slider.setFocus();
        hand::Click(&slider, {2, 2});
        Settle();
        return program.frame.focusWidget() == &program.View();
    };
    program.frame.Tools().Choose(kToolCrop);
    EXPECT_FALSE(comesBack()) << "nothing waits yet";
    program.Drag({{20, 20}, {80, 60}});
    EXPECT_TRUE(comesBack());
    program.frame.Tools().Choose(kToolRectMarquee);
    EXPECT_FALSE(comesBack()) << "the frame waits for its tool";
    program.Drag({{20, 20}, {80, 60}});
    Choose(program, kSelectRotate);
    EXPECT_TRUE(comesBack());
    program.View().GiveToolBack();
    program.frame.Tools().Choose(kToolPolygonLasso);
    program.Click({20, 20});
    EXPECT_TRUE(comesBack());
}
