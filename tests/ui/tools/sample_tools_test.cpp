/*
 * Drives the eyedropper, the measuring tool and the note tool with mouse input on a whole program,
 * then reads the options or the layer's notes. The note tests share a fixture that opens a white
 * picture and chooses the note tool. There a click opens a note's window, and accepting that
 * window puts its text into the layer.
 */
#include <gtest/gtest.h>

#include <QClipboard>
#include <QMimeData>
#include <QPlainTextEdit>

#include "ui/dialogs.h"
#include "ui/tools/navigate/note_dialog.h"
#include "ui/widgets/hand.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Notes : testing::Test, Program {
    Notes() {
        Add(NewPicture(300, 300, 0xffffffff));
        frame.Tools().Choose(kToolAnnotation);
    }
    // The window is taken to be the last QDialog child of the view.
    QDialog& Open(QPoint at) {
        Click(at);
        return *View().findChildren<QDialog*>().back();
    }
    static QPlainTextEdit& Field(QDialog& dialog) { return *dialog.findChild<QPlainTextEdit*>(); }
    static void Write(QDialog& dialog, const QString& text) {
        Field(dialog).setPlainText(text);
        Accept(dialog);
    }
    // Texts follow one another in list order with nothing between them, so one comparison checks
    // content and order.
    QString Texts(int layer = 0) {
        QString all;
        for (const Note& note : Document().Layer(layer).notes) all += note.text;
        return all;
    }
};

}  // namespace

TEST(Eyedropper, AveragesTheComposedPictureAroundThePointer) {
    Program p;
    p.Add(NewPicture(20, 20, 0xff000000));
    auto spot = std::make_unique<CLayerImage>(NewPicture(1, 1, qRgb(225, 0, 0)));
    spot->offset = {10, 10};
    p.Document().AddLayer(std::move(spot), u"spot"_s);
    p.Document().SetCurrentLayer(0);
    p.frame.Tools().Choose(kToolEyedropper);
    // Size 0 reads one pixel, 1 reads 3 x 3 and 2 reads 5 x 5: 225 / 9 = 25 and 225 / 25 = 9. The
    // click at (-5, -5) misses the picture and must leave the 225 of the case before it, so the
    // order counts.
    const struct {
        int size;
        QPoint at;
        int red;
    } cases[] = {{0, {10, 10}, 225}, {0, {-5, -5}, 225}, {1, {11, 11}, 25},
                 {1, {8, 8}, 0},     {2, {12, 12}, 9},   {2, {7, 7}, 0}};
    for (const auto& c : cases) {
        p.Options().m_nEyedropperSample = c.size;
        p.Click(c.at);
        EXPECT_EQ(p.Options().foreground, qRgb(c.red, 0, 0)) << &c - cases;
    }
}

TEST(Measure, CountsPixelsOfTheWindow) {
    Program p;
    QWidget* window = p.Add(NewPicture(300, 300, 0xffffffff)).viewport();
    p.View().SetZoom(2);
    p.frame.Tools().Choose(kToolMeasure);
    hand::Click(window, {100, 100});
    EXPECT_FALSE(p.Options().measured);
    hand::Press(window, {100, 100});
    hand::Move(window, {103, 96});
    hand::Release(window, {103, 96});
    const Measurement m = p.Options().measured.value();
    // x and y are the release point. At zoom 2, a count in picture pixels would halve the 3, 4 and
    // 5.
    EXPECT_EQ((std::array{m.x, m.y, m.width, m.height, m.length}), (std::array{103, 96, 3, 4, 5}));
    EXPECT_NEAR(m.angle, 53.1, 0.05);
}

TEST_F(Notes, AreWrittenOpenedAgainAndCleared) {
    Write(Open({10, 10}), u"a"_s);
    Write(Open({43, 10}), u"b"_s);
    Write(Open({100, 100}), u"c"_s);
    QDialog& first = Open({42, 42});
    EXPECT_EQ(Field(first).toPlainText(), u"a"_s);
    Write(first, u"A"_s);
    EXPECT_EQ(Texts(), u"Abc"_s);

    QDialog& second = Open({50, 20});
    OnNotesClearCurrent(View());
    // The command took the first note from the list; the open window must still find its own note,
    // now at index 0.
    Write(second, u"B"_s);
    EXPECT_EQ(Texts(), u"Bc"_s);
    QDialog& third = Open({100, 100});
    OnNotesClearAll(View());
    EXPECT_FALSE(third.isVisible());
    EXPECT_EQ(Texts(), u""_s);
}

TEST_F(Notes, SurviveAnEmptyClipboard) {
    QGuiApplication::clipboard()->setMimeData(new QMimeData);
    QDialog& note = Open({10, 10});
    Field(note).paste();
    EXPECT_EQ(Field(note).toPlainText(), u""_s);
}

TEST_F(Notes, AWindowKeepsToItsLayerAndClosesWithIt) {
    QDialog& lower = Open({10, 10});
    Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(50, 50)), u"upper"_s);
    QDialog& upper = Open({10, 10});
    // Written while the upper layer exists, the text must still land in layer 0.
    Write(lower, u"a"_s);
    EXPECT_EQ(Texts(0), u"a"_s);
    EXPECT_EQ(Texts(1), u""_s);
    EXPECT_TRUE(Document().DeleteLayer(1).Ok());
    EXPECT_FALSE(upper.isVisible());
}
