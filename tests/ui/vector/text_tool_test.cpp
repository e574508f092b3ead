/*
 * Drives the text tool through a real window with clicks, keys, composed input, drags and panel
 * buttons, then reads back the document's texts, the layer, the selection and the options. Typist
 * starts with the new-text command chosen. A click then opens an edit box on the view, what is
 * typed goes into it, and Line() reads the current text. A first drag frames characters, and a
 * second drag that begins on them moves them. The panel buttons use up a text as a layer, a
 * selection or a bend, and dialog replies are handed over before the button is pressed.
 */
#include <QClipboard>
#include <QInputMethodEvent>
#include <QMimeData>

#include "core/vector/text_line_manager.h"
#include "ui/vector/text_box.h"
#include "ui/vector/vector_program.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/hand.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Typist : VectorProgram {
    explicit Typist(QSize size = {400, 300})
        : VectorProgram(kToolMove, NewPicture(size.width(), size.height(), ~0u)) {
        // Keys and composed text go to whatever has the focus, and an inactive window has no focus
        // widget, so the window must be active before anything is typed.
        frame.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&frame));
        Choose(*this, kLayerNewText);
    }
    // Looks the text up anew at each call, so after a click elsewhere it may be another one. The
    // pointer is not checked: a current text must exist.
    CTextLine& Line() { return *Document().Texts().Current(); }
    // Through the window, as real keys come.
    void Key(char key, Qt::KeyboardModifiers keys = {}) { QTest::keyClick(frame.windowHandle(), key, keys); }
    void Key(Qt::Key key, Qt::KeyboardModifiers keys = {}) {
        QTest::keyClick(frame.windowHandle(), key, keys);
    }
    // One event carries both parts: Compose(x, {}) only shows x as being composed, while
    // Compose({}, x) commits x and ends the composing.
    void Compose(const QString& composing, const QString& done) {
        QInputMethodEvent event(composing, {});
        event.setCommitString(done);
        QApplication::sendEvent(QApplication::focusWidget(), &event);
    }
    // Drags a frame from one character to another.
    void Frame(int first, int last) {
        // Indices count line breaks too: in two rows of three, 3 is the break and 4 opens the
        // second row. The corners are drawn in by 2 so that the band keeps off the neighbours.
        const auto box = [this](int i) { return Line().Characters()[i].Box().toRect(); };
        Drag({box(first).topLeft() + QPoint(2, 2), box(last).bottomRight() - QPoint(2, 2)});
    }
    // The box of all dark pixels in the window.
    QRect Ink() {
        // Pending events are worked off first, or the grab could show a picture from before the
        // last change.
        Settle();
        const QImage shown = View().viewport()->grab().toImage();
        // Starts as a null rectangle, which a union ignores. Without dark pixels it stays null, so
        // a caller that compares two of them should first check that there was ink.
        QRect ink;
        for (int y = 0; y < shown.height(); ++y)
            for (int x = 0; x < shown.width(); ++x)
                if (qGray(shown.pixel(x, y)) < 60) ink |= QRect(x, y, 1, 1);
        return ink;
    }
};

TEST(TextTool, PastesTextAndSurvivesAnEmptyClipboard) {
    Typist p;
    p.Click({40, 40});
    QGuiApplication::clipboard()->setText(u"ab"_s);
    p.Key(Qt::Key_V, Qt::ControlModifier);
    // The clipboard takes ownership of the object. It holds no formats, so the second paste has no
    // text to insert and must leave "ab" as it was.
    QGuiApplication::clipboard()->setMimeData(new QMimeData);
    p.Key(Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(CTxtRichEdit::Of(&p.View())->toPlainText(), u"ab"_s);
}

TEST(TextTool, TakesKeysAndInputMethodsAndNoKeyIsACommand) {
    Typist p;
    p.Click({40, 40});
    // Text that is still being composed must not reach the document, so Line() stays empty until
    // the commit that follows.
    p.Compose(u"zhong"_s, {});
    EXPECT_EQ(p.Line().Text(), QString());
    p.Compose({}, u"中"_s);
    p.Key('R', Qt::ShiftModifier);
    p.Key('S', Qt::ShiftModifier);
    p.Key('x');
    p.Key(Qt::Key_Backspace);
    EXPECT_EQ(p.Line().Text(), u"中RS"_s);
    const CTxtRichEdit* box = CTxtRichEdit::Of(&p.View());
    // The box reports its caret in its own coordinates. Adding its position gives view
    // coordinates, in which the caret must stand at the right edge of the text, give or take a
    // pixel.
    const QRect caret = box->inputMethodQuery(Qt::ImCursorRectangle).toRect().translated(box->pos());
    EXPECT_NEAR(caret.left(), p.View().Map().ToView(p.Line().Bounds()).right(), 1);
}

// Some input methods hand over what is being composed only when the box has lost the keys.
struct LateInputMethod : QObject {
    bool eventFilter(QObject* box, QEvent* event) override {
        // A filter runs before the box handles the event, and sendEvent returns only when the
        // commit is delivered. The words therefore arrive before the box deals with its loss of
        // focus. Returning false lets it do so afterwards.
        if (event->type() != QEvent::FocusOut) return false;
        QInputMethodEvent late;
        late.setCommitString(u"你好"_s);
        QApplication::sendEvent(box, &late);
        return false;
    }
};

TEST(TextTool, WordsThatAreBeingComposedStay) {
    using Gesture = void (*)(Typist&);
    const Gesture click = [](Typist& p) { p.Click({40, 200}); };
    const Gesture band = [](Typist& p) { p.Drag({{200, 150}, {300, 250}}); };
    const Gesture tool = [](Typist& p) { p.Take(kToolBrush); };
    // Each way of leaving gets a fresh program, because the late commit has to meet a box that is
    // still composing.
    for (const auto& [what, leave] : {std::pair{"a click", click}, {"a band", band}, {"a tool", tool}}) {
        Typist p;
        p.Click({40, 40});
        LateInputMethod late;
        CTxtRichEdit::Of(&p.View())->installEventFilter(&late);
        p.Compose(u"ni hao"_s, {});
        leave(p);
        // After a click or a band the text tool is still in hand, so it is put away before Line()
        // is asked for the text that was left.
        p.Take(kToolMove);
        ASSERT_TRUE(p.Document().Texts().HasText()) << what;
        EXPECT_EQ(p.Line().Text(), u"你好"_s) << what;
    }
}

TEST(TextTool, TheLayerLiesWhereTheTextWasShown) {
    Typist p({3000, 2000});
    p.Options().m_bMoveShowBounds = 0;
    p.View().SetZoom(1);
    // The picture is larger than the window and scrolled to its middle, so a layer placed without
    // regard to scrolling would not cover the text. At zoom 1 a picture pixel is a view pixel.
    p.View().CenterOn({2000, 1500});
    p.Click({1900, 1400});
    p.Compose({}, u"中A"_s);
    // Ends the writing first, so that no caret is counted as ink.
    p.Key(Qt::Key_Escape);
    const QRect shown = p.Ink();
    p.Push(u"转为图像"_s);
    EXPECT_EQ(p.Layer().name, u"文字图层"_s);
    EXPECT_TRUE(p.Layer().steps.back().name.startsWith(u"+文字图层(存为图形)"_s));
    EXPECT_FALSE(p.Document().Texts().HasText());
    const QRect made = p.Ink();
    // Proves that there was ink at all: two empty rectangles would pass the comparisons below.
    EXPECT_GT(shown.width(), 60);
    EXPECT_LE((made.topLeft() - shown.topLeft()).manhattanLength(), 2);
    EXPECT_LE((made.bottomRight() - shown.bottomRight()).manhattanLength(), 2);
}

TEST(TextTool, ASelectedCharacterIsMovedAndRestyledAlone) {
    Typist p;
    p.Click({40, 40});
    p.Compose({}, u"口口口"_s);
    // The first drag frames the middle character, and the next one begins on it and carries it
    // from y 70 to y 170. Only its shift becomes (0, 100).
    p.Drag({{90, 20}, {135, 130}});
    p.Drag({{110, 70}, {110, 170}});
    p.Pick(u"字体大小"_s, u"12"_s);
    const auto& characters = p.Line().Characters();
    EXPECT_EQ(characters[1].shift, QPointF(0, 100));
    // Fonts hold twenty times the number in the list: 12 gives 240 for the framed character, while
    // its neighbour keeps 480, the 24 it began with.
    EXPECT_EQ(characters[1].Font().height, 240);
    EXPECT_EQ(characters[2].shift, QPointF());
    EXPECT_EQ(characters[2].Font().height, 480);
    p.Push(u"单字变形"_s, {[](QDialog& dialog) {
               auto* area = dialog.findChild<QWidget*>(u"WarpArea"_s);
               QTest::mousePress(area, Qt::LeftButton, {}, {200, 200});
               // Built by hand so that the move carries the held left button. It goes 40 pixels to
               // the right of the press.
               QMouseEvent move(QEvent::MouseMove, QPointF(240, 200), QPointF(), Qt::NoButton, Qt::LeftButton,
                                {});
               QApplication::sendEvent(area, &move);
               QTest::mouseRelease(area, Qt::LeftButton);
               Accept(dialog);
           }});
    EXPECT_GT(characters[1].Warp().handles[4].x(), 0.6);
    p.Push(u"转为图像"_s);
    // The layer must reach down to the character that was moved by 100, not just cover one row.
    EXPECT_GT(p.Layer().GetHeight(), 120);
    EXPECT_GT(p.Layer().GetWidth(), 100);
}

TEST(TextTool, GoesOnInTheStyleOfTheTextAtTheCaret) {
    Typist p;
    const auto size = [&](const QString& chosen) { p.Pick(u"字体大小"_s, chosen); };
    // The part tells on which side of the character's middle the click falls: 0.2 puts the caret
    // before it, 0.8 behind it.
    const auto clickOn = [&](int character, double part) {
        const QRectF box = p.Line().Characters()[character].Box();
        p.Click(QPointF(box.left() + part * box.width(), box.center().y()).toPoint());
    };
    const auto bandBelow = [&] { p.Drag({{30, 150}, {90, 250}}); };
    const auto lookAtAnother = [&] {
        // Fetched before the other picture is added, since Document() then means that one.
        // Choosing 72 over there changes the shared options, so the 240 expected on return must
        // come from the text.
        CVEMODoc* document = &p.Document();
        p.Add(NewPicture(50, 50));
        p.Click({5, 5});
        size(u"72"_s);
        p.frame.Activate(document);
    };
    // Builds two rows, a title of 960 and a caption of 240, so that the height in the options
    // tells which one the caret follows.
    p.Click({40, 40});
    size(u"48"_s);
    p.Compose({}, u"题"_s);
    p.Key(Qt::Key_Return);
    size(u"12"_s);
    p.Compose({}, u"文"_s);

    // The steps build on each other and cannot be reordered. From "a new size" on, the chosen 480
    // must last through typing, deleting and composing, even when the row is emptied. Only when
    // the row break goes too does the caret join the title and take its 960, which remains when
    // the title itself is deleted.
    const std::tuple<std::string, std::function<void()>, int> steps[] = {
        {"a click behind the title", [&] { clickOn(0, 0.8); }, 960},
        {"an arrow", [&] { p.Key(Qt::Key_Down); }, 240},
        {"a click before the title", [&] { clickOn(0, 0.2); }, 960},
        {"a band over the caption", bandBelow, 240},
        {"all", [&] { p.Key('A', Qt::ControlModifier); }, 960},
        {"another tool and back", [&] { p.Take(kToolBrush), p.Take(kToolText); }, 240},
        {"another picture and back", lookAtAnother, 240},
        {"a new size", [&] { size(u"24"_s); }, 480},
        {"a key that moves nothing", [&] { p.Key(Qt::Key_Shift); }, 480},
        {"a slip", [&] { p.Key('x'); }, 480},
        {"taken back", [&] { p.Key(Qt::Key_Backspace); }, 480},
        {"a character", [&] { p.Compose({}, u"中"_s); }, 480},
        {"selected", [&] { p.Key(Qt::Key_Left, Qt::ShiftModifier); }, 480},
        {"taken away by an input method", [&] { p.Compose(u"wen"_s, {}); }, 480},
        {"that writes another", [&] { p.Compose({}, u"文"_s); }, 480},
        {"an emptied row", [&] { p.Key(Qt::Key_Backspace), p.Key(Qt::Key_Backspace); }, 480},
        {"taken back", [&] { p.Key(Qt::Key_Backspace); }, 960},
        {"an emptied text", [&] { p.Key(Qt::Key_Backspace); }, 960}};
    for (const auto& [what, step, height] : steps) {
        step();
        EXPECT_EQ(p.Options().text.font.height, height) << what;
    }
}

TEST(TextTool, TextOutlivesToolAndTabAndBecomesASelection) {
    Typist p;
    p.Click({40, 40});
    p.Key('a');
    p.Click({40, 140});
    p.Key('b');
    p.Click({300, 200});  // stays empty
    CVEMODoc* document = &p.Document();
    p.Take(kToolBrush);
    EXPECT_EQ(CTxtRichEdit::Of(&p.View()), nullptr);
    p.Add(NewPicture(50, 50));
    p.Take(kToolText);
    p.frame.Activate(document);
    p.frame.ShowPanel(u"LayerPanel"_s);
    p.Push(u"转为选区"_s);
    // The text written last is used first: "b" at y 140 becomes the selection, and the next button
    // takes "a" at y 40. The empty third text counts for neither.
    EXPECT_TRUE(QRect(35, 135, 50, 80).contains(p.Layer().selection.GetRect()));
    p.Push(u"全文变形"_s);
    EXPECT_TRUE(QRect(35, 35, 50, 80).contains(p.Layer().selection.GetRect()));
    // Bending works with a tool lent for the time being, not with one the user chose.
    EXPECT_TRUE(p.View().IsToolLent());
}

TEST(TextTool, ATextWhoseBendingIsCancelledIsBack) {
    Typist p;
    // A selection made beforehand has to outlast the bending, which puts the text's own selection
    // in its place meanwhile.
    const QRect careful(10, 10, 30, 20);
    p.Layer().selection.SelectRect(careful, Combine::New, p.Layer().Bounds());
    p.Click({40, 40});
    p.Compose({}, u"中文"_s);
    p.Drag({{90, 20}, {135, 130}});
    p.Drag({{110, 70}, {110, 170}});
    p.Push(u"全文变形"_s);
    // Pulls a corner, so that Escape has a real change to undo and not just an untouched frame.
    p.Drag({p.Layer().selection.GetRect().topLeft(), {20, 20}});
    EXPECT_NE(p.Layer().selection.GetRect(), careful);
    p.Key(Qt::Key_Escape);
    EXPECT_EQ(p.Layer().selection.GetRect(), careful);
    ASSERT_TRUE(p.Document().Texts().HasText());
    // The text comes back with its characters as they were, including the one moved down by 100
    // before the bending.
    EXPECT_EQ(p.Line().Characters()[1].shift, QPointF(0, 100));
    p.Key('a');
    EXPECT_EQ(p.Line().Text(), u"中文a"_s) << "and can be gone on with";

    p.Click({40, 200});
    p.Key('b');
    // The first click takes "b" into bending. The second must not go on to take the older text as
    // well.
    hand::DoubleClick(p.Button(u"全文变形"_s), {5, 5});
    EXPECT_EQ(p.Line().Text(), u"中文a"_s) << "it takes one text";
    p.Key(Qt::Key_Return);
    EXPECT_TRUE(p.Layer().selection.GetRect().top() > 190);
    // Reselecting brings back the selection made by hand, not the outline that the bending used.
    Choose(p, kSelectReselect);
    EXPECT_EQ(p.Layer().selection.GetRect(), careful);
}

TEST(TextTool, ATextThatWasFilledWhileItWasBentDoesNotComeBackOverIt) {
    Typist p;
    p.Click({40, 40});
    p.Key('a');
    p.Push(u"全文变形"_s);
    // A change to the pixels during the bending sets this apart from a plain cancel: Escape must
    // no longer bring the editable text back.
    Choose(p, kAdjustInvert);
    p.Key(Qt::Key_Escape);
    EXPECT_FALSE(p.Document().Texts().HasText());
}

TEST(TextTool, TheCaretIsShownWhereAnEditThatIsTakenBackLeavesIt) {
    Typist p;
    p.Click({40, 40});
    p.Key('a');
    p.Key(Qt::Key_Left, Qt::ShiftModifier);
    p.Key('b');
    // "b" had replaced the selected "a". Undo restores "a", and the caret must be drawn at its
    // right edge, not where the removed letter left it.
    p.Key(Qt::Key_Z, Qt::ControlModifier);
    const CTxtRichEdit* box = CTxtRichEdit::Of(&p.View());
    const QRect caret = box->inputMethodQuery(Qt::ImCursorRectangle).toRect().translated(box->pos());
    EXPECT_NEAR(caret.left(), p.View().Map().ToView(p.Line().Bounds()).right(), 1);
}

TEST(TextTool, ACaretThatKeysHavePlacedReplacesNothing) {
    Typist p;
    p.Click({40, 40});
    p.Compose({}, u"中文"_s);
    p.Drag({{90, 20}, {135, 130}});
    p.Drag({{110, 70}, {110, 170}});
    // Backspace removes the framed and shifted second character. Left and Right then bring the
    // caret back to the end, so "a" is inserted behind the first and must not inherit the shift of
    // the one that is gone.
    for (const Qt::Key key : {Qt::Key_Backspace, Qt::Key_Left, Qt::Key_Right}) p.Key(key);
    p.Key('a');
    EXPECT_EQ(p.Line().Text(), u"中a"_s);
    EXPECT_EQ(p.Line().Characters()[1].shift, QPointF());
}

TEST(TextTool, AFrameMarksTheTextThatItHolds) {
    Typist p;
    p.Click({40, 40});
    p.Compose({}, u"口口"_s);
    p.Click({40, 180});
    p.Key('b');
    // The band holds the first character but not the second, and lies over a text other than the
    // one being written. That text becomes current with one character marked, which the next key
    // replaces.
    p.Drag({{30, 30}, {90, 120}});
    EXPECT_EQ(p.Line().SelectedCount(), 1);
    p.Key('a');
    EXPECT_EQ(p.Line().Text(), u"a口"_s);
}

TEST(TextTool, AClickAmongMarkedLettersMaySlip) {
    for (const double zoom : {0.25, 1.0, 4.0}) {
        Typist p({1600, 1200});
        p.View().SetZoom(zoom, QPointF(0, 0));
        // Dividing by the zoom puts the click at the same place in the window each time: 160 at
        // 0.25, 10 at 4.
        p.Click((QPointF(40, 40) / zoom).toPoint());
        p.Compose({}, u"口口"_s);
        const QRectF before = p.Line().Bounds();
        // The slip is counted in window pixels at every zoom. Three is still a click, which
        // unmarks the letters and moves nothing; five is a drag, which moves both and keeps them
        // marked. Three has to come first, because the bounds taken before the loop hold only
        // until something moves.
        for (const int slip : {3, 5}) {
            p.Frame(0, 1);
            const QPoint at = p.At(before.center().toPoint());
            hand::Press(p.View().viewport(), at);
            hand::Move(p.View().viewport(), at + QPoint(slip, 0));
            hand::Release(p.View().viewport(), at + QPoint(slip, 0));
            EXPECT_EQ(p.Line().Bounds() == before, slip == 3) << zoom;
            EXPECT_EQ(p.Line().SelectedCount(), slip == 3 ? 0 : 2) << zoom;
        }
    }
}

TEST(TextTool, OnlyATextThatWasBeingWrittenIsOpenedAgain) {
    Typist p;
    const auto isOpen = [&] { return CTxtRichEdit::Of(&p.View()) != nullptr; };
    const auto leaveAndComeBack = [&] {
        p.Take(kToolMove);
        EXPECT_FALSE(isOpen());
        p.Take(kToolText);
    };
    p.Click({40, 40});
    p.Key('a');
    leaveAndComeBack();
    EXPECT_TRUE(isOpen());
    // Cropping only borrows the view. The box closes meanwhile, and giving the tool back with
    // Escape must open it again.
    Choose(p, kImageQuickCrop);
    Settle();
    EXPECT_FALSE(isOpen());
    QTest::keyClick(&p.View(), Qt::Key_Escape);
    EXPECT_TRUE(isOpen()) << "the tool was lent";

    // Here Escape ends the writing itself, so neither a change of tool nor a change of document
    // may reopen the box.
    p.Key(Qt::Key_Escape);
    leaveAndComeBack();
    EXPECT_FALSE(isOpen()) << "it was ended";
    CVEMODoc* document = &p.Document();
    p.Add(NewPicture(50, 50));
    p.frame.Activate(document);
    EXPECT_FALSE(isOpen());

    p.Click({40, 180});
    p.Key('b');
    // Uses up "b", which was being written. The older "a" is still there but must not be opened in
    // its stead.
    p.Push(u"转为图像"_s);
    leaveAndComeBack();
    EXPECT_FALSE(isOpen()) << "the other text is not meant";
}

TEST(TextTool, ATextThatIsUsedUpWhileAToolIsLentStaysClosed) {
    Typist p;
    p.Click({40, 40});
    p.Key('a');
    p.Click({40, 180});
    p.Key('b');
    Choose(p, kSelectAll);
    // Lends a tool while "b" is being written. Once "b" is an image, nothing is left to reopen,
    // and "a" only becomes the current text.
    Choose(p, kSelectRotate);
    Settle();
    p.Push(u"转为图像"_s);
    EXPECT_EQ(CTxtRichEdit::Of(&p.View()), nullptr);
    EXPECT_EQ(p.Line().Text(), u"a"_s);
}

TEST(TextTool, ATextBehindAnotherDocumentTakesNoKeys) {
    Typist p;
    p.Click({40, 40});
    p.Key('a');
    // Kept as a reference because View() means the new document's view after the next Add. Giving
    // the tool back behind it must not open a box that could take the keys.
    CVEMOView& behind = p.View();
    Choose(p, kImageQuickCrop);
    Settle();
    p.Add(NewPicture(50, 50));
    behind.GiveToolBack();
    EXPECT_EQ(CTxtRichEdit::Of(&behind), nullptr);
}

TEST(TextTool, ATextThatWasEndedLaterIsNotOpenedAgain) {
    Typist p;
    p.Click({40, 40});
    p.Key('a');
    p.Click({40, 180});
    p.Key('b');
    p.Take(kToolMove);
    // Makes "a" current without writing in it. Afterwards "b" is clicked and ended, so neither
    // text may open when the tool returns.
    p.Document().Texts().ChooseLineAt({45, 60});
    p.Take(kToolText);
    p.Click({45, 200});
    p.Key(Qt::Key_Escape);
    p.Take(kToolMove);
    p.Take(kToolText);
    EXPECT_EQ(CTxtRichEdit::Of(&p.View()), nullptr);
}

TEST(TextTool, ItsHintKeepsOffTheText) {
    Typist p({1600, 1200});
    const auto inkBelow = [&] {
        const QImage shown = p.View().viewport()->grab().toImage();
        // Samples one spot near the lower edge, left of the middle. Anything darker than 200 there
        // counts as the hint.
        return qGray(shown.pixel(shown.width() / 2 - 100, shown.height() - 20)) < 200;
    };
    p.Click({40, 40});
    p.Key('a');
    EXPECT_TRUE(inkBelow());
    const QSize window = p.View().viewport()->size();
    // Turns a window position near that spot into picture coordinates, so that the new text lies
    // where the hint was and the hint has to give way.
    p.Click(p.View().EventAt(QPointF(window.width() / 2 - 40, window.height() - 30)).canvas);
    EXPECT_FALSE(inkBelow());
}

TEST(TextTool, ADoubleClickUsesUpOneText) {
    for (const QString& button : {u"转为图像"_s, u"转为选区"_s}) {
        Typist p;
        for (const int y : {40, 140}) {
            p.Click({40, y});
            p.Key('a');
        }
        hand::DoubleClick(p.Button(button), {5, 5});
        EXPECT_TRUE(p.Document().Texts().HasText()) << button.toStdString();
        const QAbstractButton* last = p.Button(button);
        p.Push(button);
        // The last text is used up, yet the page stays for a moment, so that the second press of a
        // double click still finds this button. Only then does it go.
        EXPECT_TRUE(last->isVisible()) << "the second press must not meet another page";
        EXPECT_TRUE(QTest::qWaitFor([&] { return !last->isVisible(); }));
    }
}

TEST(TextTool, ATextOnAShapeIsNotLost) {
    Typist p;
    p.Take(kToolRectShape);
    p.Drag({{20, 20}, {300, 200}});
    p.Pick(u"填充方式"_s, u"单色填充"_s);
    p.Take(kToolText);
    p.Click({60, 60});
    for (const char key : {'a', 'b', 'c'}) p.Key(key);
    // Puts the caret between "b" and "c". The "d" typed after the message lands there, giving
    // "abdc", which shows that text and caret outlived the refusal.
    p.Key(Qt::Key_Left);
    QString text;
    p.Push(u"转为图像"_s, {Reply(QMessageBox::Cancel, &text)});
    EXPECT_TRUE(text.contains(u"先把它合并到图像"_s)) << text.toStdString();
    p.Key('d');
    EXPECT_EQ(p.Line().Text(), u"abdc"_s);
    p.Click({350, 250});
    p.Push(u"转为图像"_s, {Reply(QMessageBox::Cancel)});  // the text is meant, not the empty box
    // The refused button meant the first text, but the keys still belong to the empty box, so its
    // text is "e" alone.
    p.Key('e');
    EXPECT_EQ(p.Line().Text(), u"e"_s);
    p.Key(Qt::Key_Backspace);
    p.Push(u"合并到图像"_s);
    // With the shape merged into the image nothing stands in the way any more, and the text
    // becomes the second layer.
    p.Push(u"转为图像"_s);
    EXPECT_EQ(p.Document().LayerCount(), 2);
}

TEST(TextTool, TextBesideTheLayerIsNotUsedUp) {
    Typist p;
    // A layer of 20 by 20, with the text beginning at 140, leaves the text wholly outside it.
    p.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(20, 20)), u"+"_s);
    p.Click({140, 140});
    p.Key('a');
    for (const QString& button : {u"转为选区"_s, u"全文变形"_s}) {
        QString text;
        p.Push(button, {Reply(QMessageBox::Ok, &text)});
        EXPECT_TRUE(text.startsWith(u"文字在当前图层之外"_s));
        ASSERT_TRUE(p.Document().Texts().HasText());
        EXPECT_FALSE(p.Layer().selection.IsValid());
    }
}

TEST(TextPage, SelectedCharactersGetTheColourThatIsShownAlready) {
    Typist p;
    p.Click({40, 40});
    p.Key('a');
    p.Key('a', Qt::ControlModifier);
    p.Options().text.color = qRgb(200, 0, 0);
    p.Options().text.font.height = 240;
    // The options were set directly, so the panel shows the new colour and size while the letter
    // still has its old ones.
    p.frame.Tools().TellChanged();
    Settle();
    for (auto* row : p.frame.findChildren<FieldRow*>())
        if (row->Label() == u"字体颜色"_s) Answer({Accept}, [=] { row->findChild<ColorSwatch*>()->click(); });
    // Accepting the unchanged colour is still a choice and reaches the letter. The height of 240
    // was not chosen, so the letter keeps 480.
    EXPECT_EQ(p.Line().Characters()[0].color, qRgb(200, 0, 0));
    EXPECT_EQ(p.Line().Characters()[0].Font().height, 480);
}

TEST(TextPage, SelectedCharactersTakeOnlyWhatWasChanged) {
    Typist p;
    p.Click({40, 40});
    p.Key('a');
    p.Pick(u"字体大小"_s, u"12"_s);
    p.Key('b');
    p.Key('a', Qt::ControlModifier);
    // Returns copies, so each comparison sees the fonts as they are at that moment.
    const auto fonts = [&] {
        const auto& characters = p.Line().Characters();
        return std::pair{characters[0].Font(), characters[1].Font()};
    };
    p.Push(u"斜体字"_s);
    p.Pick(u"字重"_s, u"粗体"_s);
    TextFont title{.weightRow = 10, .italic = true}, caption = title;
    caption.height = 240;
    EXPECT_EQ(fonts(), std::pair(title, caption));
    p.Line().ChangeSelected([](CTextObject& character) {
        TextFont font = character.Font();
        // Gives the second letter something of its own. Choosing 24 must then make both heights
        // equal without touching its baseline of 7.
        font.baseline = font.height == 240 ? 7 : 0;
        character.SetFont(font);
    });
    p.Pick(u"字体大小"_s, u"24"_s);  // shown already
    caption = title;
    caption.baseline = 7;
    EXPECT_EQ(fonts(), std::pair(title, caption)) << "and nothing else";
}

TEST(TextPage, SaysWhatIsMissing) {
    Typist p;
    p.Click({40, 40});
    QString text;
    p.Push(u"转为图像"_s, {Reply(QMessageBox::Ok, &text)});
    EXPECT_EQ(text, u"没有文字，无法完成"_s);
    p.Push(u"单字变形"_s, {Reply(QMessageBox::Ok, &text)});
    EXPECT_EQ(text, u"无文字对象"_s);
    p.Pick(u"字体大小"_s, u"72"_s);
    // The entry 72 stands for 1300, not for twenty times its number. With no characters written
    // yet, the choice goes into the options.
    EXPECT_EQ(p.Options().text.font.height, 1300);
    p.Key(Qt::Key_Escape);
    EXPECT_TRUE(p.Told([&] { p.Pick(u"字体大小"_s, u"12"_s); }).startsWith(u"只有选择了文字工具"_s));
    EXPECT_EQ(p.Options().text.font.height, 1300);

    p.Options().text.font.underline = true;
    p.Click({40, 40});
    CTxtRichEdit::Of(&p.View())->setPlainText(u"a "_s);
    // Marks the space behind "a". Even underlined it offers no shape to bend, so the message asks
    // for another choice.
    p.Line().SelectRange(1, 2);
    p.Push(u"单字变形"_s, {Reply(QMessageBox::Ok, &text)});
    EXPECT_TRUE(text.startsWith(u"鼠标左键按下"_s));
}

TEST(TextTool, AfterATextIsUsedUpTheKeysAreForCommands) {
    for (const QString& button : {u"转为图像"_s, u"转为选区"_s}) {
        Typist p;
        for (const int y : {40, 140}) {
            p.Click({40, y});
            p.Key('a');
        }
        p.Push(button);
        p.Key('s');
        EXPECT_EQ(p.Line().Text(), u"a"_s) << button.toStdString();
        // The keys go back to the view, so "s" is not written into the text that remains.
        EXPECT_EQ(p.frame.focusWidget(), &p.View());
    }
}

TEST(TextTool, ATextThatIsUsedUpWhileItIsDraggedIsLetGo) {
    Typist p;
    for (const int y : {40, 140}) {
        p.Click({40, y});
        p.Key('a');
    }
    // Fetched while the text page is showing, since Button() finds visible ones only. The pointer
    // is used after the tool has changed.
    QAbstractButton* button = p.Button(u"转为图像"_s);
    p.Take(kToolMove);
    p.Send(QEvent::MouseButtonPress, {50, 160}, Qt::LeftButton);
    // The held text disappears in the middle of the drag. The moves that follow must not carry off
    // the remaining one, whose bounds are taken just afterwards.
    button->click();
    const QRectF other = p.Line().Bounds();
    p.Send(QEvent::MouseMove, {90, 190}, Qt::LeftButton);
    p.Send(QEvent::MouseButtonRelease, {90, 190}, Qt::NoButton);
    EXPECT_EQ(p.Document().LayerCount(), 2);
    EXPECT_EQ(p.Line().Bounds(), other);
}

TEST(TextTool, AFrameAroundASecondTextLeavesTheFirstInItsPlace) {
    Typist p;
    p.Click({40, 40});
    p.Compose({}, u"口口"_s);
    p.Click({40, 180});
    p.Key('b');
    p.Drag({{30, 30}, {150, 120}});
    const QRectF first = p.Line().Bounds();
    p.Drag({{30, 170}, {100, 260}});
    EXPECT_EQ(p.Line().Text(), u"b"_s);
    EXPECT_EQ(p.Line().SelectedCount(), 1);
    p.Drag({{30, 30}, {150, 120}});
    EXPECT_EQ(p.Line().Bounds(), first);
    // The frame is back on the first text, so a drag from its centre moves it by exactly the 20
    // and 10 of the drag.
    p.Drag({first.center().toPoint(), first.center().toPoint() + QPoint(20, 10)});
    EXPECT_EQ(p.Line().Bounds(), first.translated(20, 10));
}

TEST(TextTool, LettersThatComeBackLeaveTheOthersAlone) {
    Typist p;
    p.Click({40, 40});
    p.Compose({}, u"口口口\n口口口"_s);
    p.Frame(4, 4);
    p.Line().ChangeSelected([](CTextObject& character) { character.color = qRgb(200, 0, 0); });
    // Frames the second letter of each row, indices 1 and 5. They are not neighbours, and two
    // undos bring them back. The red at index 4 must not spread to them or to any other letter.
    p.Frame(1, 5);
    p.Key(Qt::Key_Delete);
    for (int i = 0; i < 2; ++i) p.Key(Qt::Key_Z, Qt::ControlModifier);
    ASSERT_EQ(p.Line().Text(), u"口口口\n口口口"_s);
    for (const int i : {0, 1, 2, 5, 6}) EXPECT_NE(p.Line().Characters()[i].color, qRgb(200, 0, 0)) << i;
    EXPECT_EQ(p.Line().Characters()[4].color, qRgb(200, 0, 0));
}

TEST(TextTool, LettersInSeveralRowsAreReplacedAndNoOthers) {
    // A frame is a rectangle, not a run of text: 1 to 5 in two rows of three marks just those two
    // letters. What is typed goes to the first marked place. A break between two emptied rows goes
    // too, so five letters in three rows become "\n口" when the first four are deleted.
    const struct {
        QString text;
        int first, last;  // characters of the frame's corners
        std::function<void(Typist&)> act;
        QString then;
    } cases[] = {
        {u"口口\n口口\n口"_s, 0, 4, [](Typist& p) { p.Key(Qt::Key_Delete); }, u"\n口"_s},
        {u"口口\n口口\n口"_s, 0, 4, [](Typist& p) { p.Key('x'); }, u"x\n口"_s},
        {u"口口口\n口口口"_s, 1, 5, [](Typist& p) { p.Key(Qt::Key_Backspace); }, u"口口\n口口"_s},
        {u"口\n口\n口口"_s, 0, 4, [](Typist& p) { p.Key(Qt::Key_Delete); }, u"\n口"_s},
        {u"口口口\n口口口"_s, 1, 5, [](Typist& p) { p.Key('x'); }, u"口x口\n口口"_s},
        {u"口口口\n口口口"_s, 1, 5, [](Typist& p) { p.Compose(u"zh"_s, {}), p.Compose({}, u"中"_s); },
         u"口中口\n口口"_s},
        {u"口口口\n口口口"_s, 1, 5, [](Typist& p) { p.Key('c', Qt::ControlModifier); }, u"口口口\n口口口"_s},
    };
    for (const auto& [text, first, last, act, then] : cases) {
        Typist p;
        p.Click({40, 40});
        p.Compose({}, text);
        // The marked ones are known by their colour.
        p.Frame(first, last);
        p.Line().ChangeSelected([](CTextObject& character) { character.color = qRgb(200, 0, 0); });
        act(p);
        EXPECT_EQ(p.Line().Text(), then);
        // Copying leaves the marked letters in place, still red, so the colour check applies only
        // where they should be gone.
        const bool isCopied = then == text;
        for (const CTextObject& character : p.Line().Characters())
            if (character.Text() == u"口"_s && !isCopied) {
                EXPECT_NE(character.color, qRgb(200, 0, 0)) << then.toStdString();
            }
    }
}

}  // namespace
