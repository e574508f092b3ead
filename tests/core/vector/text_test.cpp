/*
 * Checks how a line of text carries styles and dragged positions from one state to the next, and
 * how it is drawn. SetText gets the whole new text with the caret behind the change, and the line
 * works out from both which characters stayed. Those keep their looks and shifts, while new ones
 * take the given style and the place of what they replace. Order therefore matters: what was
 * removed, selected or dragged earlier decides where later characters go.
 */
#include <gtest/gtest.h>

#include <set>

#include "core/pictures.h"
#include "core/vector/text_line_manager.h"

using namespace Qt::Literals::StringLiterals;

namespace {

const TextStyle kRed{.color = 0xffff0000};

CTextLine LineOf(const QString& text, const TextStyle& style = {}, double scale = 1) {
    CTextLine line({100, 50}, scale);
    // The caret counts UTF-16 units, and here it stands behind the last one.
    line.SetText(text, static_cast<int>(text.size()), style);
    return line;
}

TEST(TextLine, CharactersThatStayKeepTheirLooks) {
    // Before, after, caret, and a plus for each character that must count as new. The texts alone
    // cannot tell which "a" was added to "aa"; the caret does. The character outside the basic
    // plane takes two units, so the caret is 4, yet it gets one mark.
    const std::tuple<QString, QString, int, QString> cases[] = {
        {u"aa"_s, u"aaa"_s, 1, u"+--"_s},  {u"aa"_s, u"aaa"_s, 3, u"--+"_s},
        {u"abc"_s, u"ac"_s, 1, u"--"_s},   {u"abc"_s, u"a中𠀀c"_s, 4, u"-++-"_s},
        {u"abc"_s, u"axc"_s, 3, u"-+-"_s}, {u"ab"_s, {}, 0, {}}};
    for (const auto& [before, after, caret, wanted] : cases) {
        CTextLine line = LineOf(before);
        line.SetText(after, caret, kRed);
        QString added;
        for (const CTextObject& character : line.Characters())
            added += character.color == kRed.color ? u'+' : u'-';
        EXPECT_EQ(line.Text(), after);
        EXPECT_EQ(added, wanted) << after.toStdString();
    }
}

TEST(TextLine, StaysWhereItWasDraggedWhenItIsWrittenAnew) {
    CTextLine line = LineOf(u"ab"_s);
    line.SelectRange(0, 2);
    line.ChangeSelected([](CTextObject& character) { character.shift += QPointF(30, -20); });
    const QPointF place = line.Bounds().topLeft();
    // Input may empty the line or leave a bare line break on the way. The shift has to outlast
    // both, or the last text would jump back to its first place.
    for (const QString& text : {u""_s, u"\n"_s, u""_s, u"中"_s})
        line.SetText(text, static_cast<int>(text.size()), {});
    EXPECT_EQ(line.Bounds().topLeft(), place);
}

// Two rows of which the second, "cd", was dragged down, and within it "d" to the right.
CTextLine DraggedLine() {
    // The indices are a 0, b 1, break 2, c 3, d 4, break 5. In the end c is shifted by (0, 100)
    // and d by (50, 100).
    CTextLine line = LineOf(u"ab\ncd\n"_s);
    line.SelectRange(3, 5);
    line.DragSelected({0, 100});
    line.SelectRange(4, 5);
    line.DragSelected({50, 0});
    return line;
}

TEST(TextLine, WhatIsWrittenGoesWhereItsPlaceWasDragged) {
    const QPointF home, below(0, 100), beside(50, 100);
    const struct {
        const char* says;
        std::vector<std::pair<QString, int>> texts;  // with the caret behind the change
        QPointF shift;                               // of the character before the last caret
    } cases[] = {
        {"the row is written anew", {{u"ab\nx\n"_s, 4}}, below},
        {"an input method empties it first", {{u"ab\n\n"_s, 3}, {u"ab\nx\n"_s, 4}}, below},
        {"Backspace took one character", {{u"ab\nc\n"_s, 4}, {u"ab\ncx\n"_s, 5}}, beside},
        {"Delete took the row", {{u"ab\nd\n"_s, 3}, {u"ab\n\n"_s, 3}, {u"ab\nx\n"_s, 4}}, below},
        {"what follows goes on beside it", {{u"ab\nxd\n"_s, 4}, {u"ab\nxyd\n"_s, 5}}, below},
        {"with the one before", {{u"abx\ncd\n"_s, 3}}, home},
        {"at a row's start with the one behind", {{u"ab\nxcd\n"_s, 4}}, below},
        {"in an empty row with the line break above", {{u"ab\ncd\nx"_s, 7}}, beside},
        {"a joined row goes on in its own", {{u"ab\n\n"_s, 3}, {u"ab\n"_s, 2}, {u"abx\n"_s, 3}}, home},
        {"a row that went with its line break", {{u"ab\n"_s, 2}, {u"abx\n"_s, 3}}, home},
        {"taken back", {{u"ab\n\nd\n"_s, 4}, {u"ab\ncd\n"_s, 4}}, below}};
    for (const auto& c : cases) {
        CTextLine line = DraggedLine();
        int caret = 0;
        QLineF shown;
        for (const auto& [text, end] : c.texts) {
            // Asked before the text changes: the caret shown at the spot must already stand where
            // the new character will appear. Taking caret - 1 as an index works because each
            // character here is a single unit.
            shown = line.CaretAt(caret = end - 1, {});
            line.SetText(text, caret = end, {});
        }
        const CTextObject& written = line.Characters()[caret - 1];
        EXPECT_EQ(written.shift, c.shift) << c.says;
        // Steps that merely delete or restore have no new x to compare the caret with.
        if (c.texts.back().first.contains(u'x')) {
            EXPECT_NEAR(shown.x1(), written.Box().left(), 0.01) << c.says;
            EXPECT_NEAR(shown.y1(), written.Box().top(), 0.01) << c.says;
        }
    }
    CTextLine line = DraggedLine();
    line.SetText(u"ab\nc\n"_s, 4, {});
    // Without this call x would take the place of the removed d, beside, as in the Backspace case
    // above. Now it follows c.
    line.ForgetRemoved();
    line.SetText(u"ab\ncx\n"_s, 5, {});
    EXPECT_EQ(line.Characters()[4].shift, below) << "the caret was placed by hand";
    line.SetText(u"ab\nc\n"_s, 4, {});
    line.SelectRange(0, 5);
    // Here nothing is forgotten between the removal and the writing, so the new character has to
    // follow the drag that came between them.
    line.DragSelected({7, 0});
    line.SetText(u"ab\ncx\n"_s, 5, {});
    EXPECT_EQ(line.Characters()[4].shift, below + QPointF(7, 0)) << "dragged since";
}

TEST(TextLine, ALineBreakIsDraggedWithBothItsSides) {
    CTextLine line = LineOf(u"a\n\nb\n"_s);
    // The first frame holds "a" alone and the second the whole line. The break behind "a" stays
    // put in the first drag because its other side is not selected, so it ends at 1 and "a" at 2.
    for (const QRectF& frame : {line.Characters()[0].Box(), line.Bounds()}) {
        line.SelectIn(frame);
        line.DragSelected({1, 0});
    }
    std::vector<double> shifts;
    for (const CTextObject& character : line.Characters()) shifts.push_back(character.shift.x());
    EXPECT_EQ(shifts, (std::vector<double>{2, 1, 1, 1, 1}));
}

TEST(TextLine, SizesCountInPixelsOfTheWindowAndRowsFollowOneAnother) {
    const CTextLine line = LineOf(u"中\n文"_s, {}, 4);
    const QRectF first = line.Characters()[0].Box(), second = line.Characters()[2].Box();
    EXPECT_NEAR(first.width(), 4 * 48, 0.5);
    EXPECT_EQ(first.left(), 100);
    EXPECT_EQ(second.left(), 100);
    EXPECT_NEAR(second.top(), first.bottom(), 0.01);
    // A point right of a character's middle belongs to the position behind it: "文" has index 2, so
    // the answer is 3.
    EXPECT_EQ(line.PositionAt(second.center() + QPointF(5, 0)), 3);
    EXPECT_EQ(line.CaretAt(2, {}).p1(), second.topLeft());

    CTextLine mixed = LineOf(u"中"_s);
    const TextStyle small{.font = {.height = 120}};
    mixed.SetText(u"中\n"_s, 2, small);
    // The line break is small, but the next row still starts below the taller character before it.
    EXPECT_NEAR(mixed.CaretAt(2, small).y1(), mixed.Characters()[0].Box().bottom(), 0.01);
}

TEST(TextLine, ACaretTakesTheStyleOfItsRow) {
    const TextStyle shown{.color = 0xff00ff00}, black;
    CTextLine line = LineOf(u"a\n\nb"_s);
    line.SetText(u"a\n\nbc"_s, 5, kRed);
    line.SetText(u"a\n\nbc\n"_s, 6, kRed);
    // One style for each caret from 0 to 6. At a row's start the character behind counts,
    // otherwise the one before. Carets 2 and 6 stand in empty rows and take the style that is
    // shown.
    const TextStyle wanted[] = {black, black, shown, black, black, kRed, shown};
    for (int caret = 0; caret < 7; ++caret) EXPECT_EQ(line.StyleAt(caret, shown), wanted[caret]) << caret;
    line.SelectRange(4, 6);
    // With a selection its first character decides: red for 4 to 6, but black for 1 to 5, although
    // the caret at 5 stands behind the red "c".
    EXPECT_EQ(line.StyleAt(4, shown), kRed);
    line.SelectRange(1, 5);
    EXPECT_EQ(line.StyleAt(5, shown), black);
}

TEST(TextLine, IsRenderedOpaqueWithSmoothEdgesAndWholeWhateverIsSelected) {
    CTextLine line = LineOf(u"中 "_s);
    line.SetText(u"中 A"_s, 3, kRed);
    const RenderedText plain = RenderText(line);
    std::set<QRgb> solid, edge;
    // An alpha of 0 or 255 counts as solid, anything between as edge.
    for (const QRgb pixel : PixelsOf(plain.picture)) (qAlpha(pixel) % 255 == 0 ? solid : edge).insert(pixel);
    EXPECT_TRUE(solid.contains(0) && solid.contains(qRgb(5, 5, 5)) && solid.contains(kRed.color));
    EXPECT_GT(edge.size(), 20u);
    for (const QRgb pixel : edge)  // no dark fringe around the red one
        EXPECT_TRUE(qRed(pixel) < 16 || qRed(pixel) > 240) << std::hex << pixel;
    // As a selection the edges are as smooth, and no wider.
    const CMaskBitmap mask = plain.Mask({0, 0});
    std::set<int> levels;
    for (int y = 0; y < mask.GetHeight(); ++y)
        for (int x = 0; x < mask.GetWidth(); ++x) {
            const int level = mask.GetPixel(x, y), alpha = qAlpha(plain.picture.pixel(x, y));
            levels.insert(level);
            // The mask is no copy of the alpha: its middle, 128, is where the alpha passes 64.
            EXPECT_EQ(level > 128, alpha > 64) << alpha;
        }
    EXPECT_GT(levels.size(), 20u);
    line.SelectRange(2, 3);
    // Selecting the "A" must not show in what is rendered.
    EXPECT_EQ(RenderText(line).picture, plain.picture);
    EXPECT_TRUE(RenderText(LineOf(u" \n"_s)).picture.isNull());
}

TEST(TextLine, ALineThroughACharacterLeavesNoHole) {
    const CTextObject plain(u"中"_s, {}, 4), struck(u"中"_s, {.font = {.strikeOut = true}}, 4);
    int more = 0;
    for (double y = -200.3; y < 40; y += 2)
        for (double x = 0.3; x < 192; x += 8)
            more += struck.Outline().contains(QPointF(x, y)) - plain.Outline().contains(QPointF(x, y));
    // Each point adds 1 where the stroke brings new ink and -1 where it would cut a hole, so holes
    // lower the sum.
    EXPECT_GT(more, 20);
    for (int y = -120; y < 0; ++y) EXPECT_TRUE(struck.Outline().contains(QPointF(95, y))) << y;  // the stem
}

TEST(TextLine, LinesRunOnThroughSpacesWhichStillCountAsNothing) {
    const TextStyle lined{.font = {.underline = true, .strikeOut = true}};
    const QImage picture = RenderText(LineOf(u"i  i "_s, lined)).picture;
    int lines = 0;
    for (int y = 0, was = 0; y < picture.height(); ++y) {
        int ink = 0;
        for (int x = 4; x < picture.width() - 4; ++x) ink += qAlpha(picture.pixel(x, y)) > 250;
        // A row counts as a line when it is solid from side to side but for 4 pixels at each end.
        // A gap at a space would break it.
        const int is = ink == picture.width() - 8;
        // Counts the first row of each run, so a line several rows thick is counted once.
        lines += is > was;
        was = is;
    }
    EXPECT_EQ(lines, 2);
    // Lines drawn through spaces do not make the text worth drawing.
    EXPECT_TRUE(LineOf(u"  \n"_s, lined).IsBlank());
}

TEST(TextWarp, BendsStraightStrokesAndKeepsTheBox) {
    QPainterPath bar;
    bar.addRect(10, 20, 100, 50);
    TextWarp warp;
    // The rectangle has points at its corners alone. Its edges must bend between them, not just
    // join moved corners: the top stays high at the middle, (60, 22), and sinks towards the ends,
    // (12, 30).
    warp.handles[1].ry() = -1;
    // The bent path is fitted back into the old bounds, so the box stays the same.
    const QPainterPath bent = warp.BendInPlace(bar);
    EXPECT_EQ(bent.boundingRect().toRect(), QRect(10, 20, 100, 50));
    EXPECT_TRUE(bent.contains(QPointF(60, 22)));
    EXPECT_TRUE(bent.contains(QPointF(35, 28)));
    EXPECT_FALSE(bent.contains(QPointF(12, 30)));
}

TEST(TextLine, RowsThatAreFramedWholeTakeANewSizeTogether) {
    CTextLine line = LineOf(u"a\n\nbc\nd"_s);
    const auto marked = [&](const QRectF& frame) {
        line.SelectIn(frame);
        QString marks;
        for (const CTextObject& character : line.Characters()) marks += character.selected ? u'+' : u'-';
        return marks;
    };
    const QRectF a = line.Characters()[0].Box(), b = line.Characters()[3].Box(),
                 c = line.Characters()[4].Box();
    // A break is marked when both its sides are. Framing "a" and "b" leaves out "c", so the breaks
    // stay unmarked. With "c" the row is whole, and the two breaks above it come along, but not
    // the one before "d".
    EXPECT_EQ(marked(a | b), u"+--+---"_s);
    EXPECT_EQ(marked(a | c), u"+++++--"_s);
    EXPECT_EQ(marked(b | c), u"---++--"_s);
    const double before = line.Characters()[6].Box().top() - c.top();
    // This works on the selection left by the last call of marked, "b" and "c". The break behind
    // them is not selected, yet its old size must not hold the row at full height: the distance to
    // "d" has to halve.
    line.ChangeSelected([](CTextObject& character) { character.SetFont({.height = 240}); });
    EXPECT_NEAR(line.Characters()[6].Box().top() - line.Characters()[4].Box().top(), before / 2, 1);
}

}  // namespace
