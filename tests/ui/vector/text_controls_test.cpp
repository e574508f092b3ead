// Each control of the text page and of the warp dialog, followed to the text layer.

#include <QFontDatabase>
#include <QInputMethodEvent>

#include "ui/vector/text_box.h"
#include "ui/widgets/hand.h"
#include "ui/workbench.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QImage Paper() {
    return NewPicture(200, 160, kWhite);
}

// The smallest box around all that differs from blank paper, in paper coordinates.
QRect InkBox(const QImage& made) {
    return Difference(Paper(), made).box;
}

// The share of dark pixels, in the whole picture or in one area. Pale edge pixels do not count.
double Ink(const QImage& made, const QRect& area = {}) {
    return MeanOf(
        made, [](QRgb c) { return qGray(c) < 128; }, area);
}

// Types into the text box on the view, styles the text by page or bar, converts it and measures
// the ink. Conversion ends the text, so every trial opens a new box.
struct TextControls : testing::Test, Workbench {
    QWidget& Page() { return *frame.Panel(u"LayerPanel"_s)->widget(); }
    CTxtRichEdit* Box() { return CTxtRichEdit::Of(&View()); }

    void OpenBox() {
        Begin(kToolText, Paper());
        Click({30, 40});
    }
    void Write(const QString& text) {
        QInputMethodEvent event;
        // The text is committed as an input method would do it, so signs that no key has, such as
        // a filled square, can be written too.
        event.setCommitString(text);
        QApplication::sendEvent(Box(), &event);
    }
    void SelectAll() { QTest::keyClick(Box(), Qt::Key_A, Qt::ControlModifier); }
    // The text layer on its paper.
    QImage Converted() {
        Push(Page(), u"转为图像"_s);
        QImage made = Paper();
        // The layer's picture starts at its own corner, so it is put back at its place on the
        // paper. Only then can positions of different trials be compared.
        QPainter(&made).drawImage(Document().CurrentRect().topLeft(), Layer().picture);
        return made;
    }
    // A character after a drag in the warp dialog; the places count from the middle of its field.
    QImage Warped(const QString& character, QPoint from, QPoint to, const Use& end = Accept) {
        OpenBox();
        Set(Page(), u"字体大小"_s, u"48"_s);
        Write(character);
        // The warp works on the selected character, so it must be written and selected before the
        // dialog opens.
        SelectAll();
        const Use drag = [&](QDialog& dialog) {
            auto* field = dialog.findChild<QWidget*>(u"WarpArea"_s);
            const QPoint middle = field->rect().center();
            // Press, move and release are sent one by one, and end decides only afterwards whether
            // the warp is kept or thrown away.
            hand::Press(field, middle + from);
            hand::Move(field, middle + to);
            hand::Release(field, middle + to);
            end(dialog);
        };
        Answer({drag}, [this] { Push(Bar(), u"单字变形"_s); });
        return Converted();
    }
};

TEST_F(TextControls, ThePageStylesWhatIsSelectedAndWhatIsTypedNext) {
    // The same trials run twice: styles set before typing must apply to the next letter, those set
    // afterwards to the selected one.
    for (const bool setFirst : {false, true}) {
        SCOPED_TRACE(setFirst ? "typed next" : "selected");
        const auto write = [&](const Entries& entries) {
            OpenBox();
            if (setFirst) Enter(Page(), entries);
            Write(u"U"_s);
            SelectAll();
            if (!setFirst) Enter(Page(), entries);
            return Converted();
        };
        const QImage plain = write({});
        const QRect box = InkBox(plain);
        // Two entries below are held against this, 12 as size and 240 as height. Both must halve
        // the plain letter.
        const Shows halfAsLarge = Spans(Paper(), box.width() / 2, box.height() / 2);
        // Where the ink of a row of the letter begins.
        const auto start = [box](const QImage& made, int percentDown) {
            const QRect row(0, box.top() + box.height() * percentDown / 100, 200, 1);
            // The left edge of the ink in a single row. In a slanted letter the row at 10 percent
            // starts further right than the one at 60.
            return Difference(Paper().copy(row), made.copy(row)).box.left();
        };
        // A column one pixel wide between the stems of the U, ending above its bowl. It is blank
        // in the plain letter, so ink here can only be a line through it, and an underline must
        // leave it empty.
        const QRect hollow(box.center().x(), box.top(), 1, box.height() * 3 / 4);
        ExpectTrials(
            write,
            {{{{u"斜体字"_s, true}},
              That("leans to the right",
                   [&](const QImage& made) { return start(made, 10) > start(made, 60) + 1; })},
             {{{u"下划线"_s, true}},
              That("has a line below",
                   [&](const QImage& made) {
                       return InkBox(made).bottom() > box.bottom() && Ink(made, hollow) == 0;
                   })},
             {{{u"删除线"_s, true}},
              That("has a line through it",
                   [&](const QImage& made) {
                       return InkBox(made).bottom() == box.bottom() && Ink(made, hollow) > 0;
                   })},
             {{{u"字重"_s, u"粗体"_s}},
              That("has more ink and is as high",
                   [&](const QImage& made) {
                       return Ink(made) > 1.2 * Ink(plain) && IsNear(InkBox(made).height(), box.height(), 2);
                   })},
             {{{u"字体大小"_s, u"12"_s}}, halfAsLarge},
             {{{u"字体高度"_s, 240}}, halfAsLarge},
             {{{u"基线偏移"_s, 15}},
              That("is raised", [&](const QImage& made) { return InkBox(made) == box.translated(0, -15); })},
             {{{u"字体颜色"_s, QColor(kGround)}}, That("is of that colour", [](const QImage& made) {
                  return MeanOf(made, [](QRgb c) { return c == kGround; }) > 0 &&
                         MeanOf(made, [](QRgb c) { return c == kBlack; }) == 0;
              })}});
    }
}

TEST_F(TextControls, PageAndBarChooseTheFace) {
    const auto fixed = std::ranges::find_if(TypeFaces(), [](const QString& face) {
        return QFontDatabase::isFixedPitch(face) &&
               QFontDatabase::writingSystems(face).contains(QFontDatabase::Latin);
    });
    // Without such a face on the machine there is nothing to choose, so the test is skipped and
    // does not fail.
    if (fixed == TypeFaces().end()) GTEST_SKIP() << "no typewriter face is installed";
    // Four thin letters are narrow in most faces, but with a fixed pitch each takes the full
    // width. More than 80 pixels therefore shows that the new face is in use.
    const Shows isWide =
        That("thin letters stand apart", [](const QImage& made) { return InkBox(made).width() > 80; });
    for (const bool onBar : {false, true}) {
        const auto write = [&](const Entries& entries) {
            OpenBox();
            Write(u"iiii"_s);
            SelectAll();
            Enter(onBar ? Bar() : Page(), entries);
            return Converted();
        };
        ExpectTrials(write, {{{{onBar ? u"设置字体"_s : u"选择字体"_s, *fixed}}, isWide}});
    }
}

// The handles of a square lie 120 apart.
TEST_F(TextControls, EachHandleOfTheWarpDentsItsOwnSideOfASquare) {
    // Directions from the middle: the four corners and the four sides, without the middle itself.
    const std::vector<QPoint> sides{{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}};
    const auto dents = [&](QPoint pushed, const Use& end) {
        // The handle is taken 120 out and pushed half way in, to 60.
        const QImage made = Warped(u"■"_s, 120 * pushed, 60 * pushed, end);
        const QRect box = InkBox(made);
        std::vector<QPoint> dented;
        // Looks at 0.4 of the width from the centre, just inside the edge at 0.5. White there
        // means that this side was dented, and exactly the pushed one may be.
        for (const QPoint side : sides)
            if (made.pixel(box.center() + side * (box.width() * 0.4)) == kWhite) dented.push_back(side);
        return dented;
    };
    for (const QPoint side : sides) EXPECT_EQ(dents(side, Accept), std::vector{side});
    // A rejected dialog leaves the square whole, so no side is dented.
    EXPECT_TRUE(dents(sides[0], Reject).empty());
}

TEST_F(TextControls, TheMiddleHandleBendsAStem) {
    for (const int way : {-1, 1}) {
        // The drag starts on the middle handle and goes 50 to the left or to the right.
        const QImage made = Warped(u"T"_s, {}, {50 * way, 0});
        const QRect box = InkBox(made), row(0, box.center().y(), 200, 1);
        const QRect stem = Difference(Paper().copy(row), made.copy(row)).box;
        // At half height only the stem may be met. A row as wide as the bar of the T would make
        // the next check worthless.
        EXPECT_LT(stem.width(), box.width() / 3);
        // Multiplying by the direction makes one check serve both ways: the stem must have moved
        // to the side of the pull by more than an eighth of the width.
        EXPECT_GT((stem.center().x() - box.center().x()) * way, box.width() / 8);
    }
}

}  // namespace
