/*
 * Holds a typed text as characters, each with a style, a place in its row and a shift by which it
 * was dragged away from there. SetText finds what differs between the old and the new text and
 * replaces only that. Layout works out the places from the origin, row by row, and has to run
 * after whatever changes the characters or their size; selecting and dragging leave the places
 * alone. RenderText and Mask turn the result into a picture and a selection mask.
 */
#include "core/vector/text_line.h"

#include <QPainter>
#include <QTextBoundaryFinder>
#include <algorithm>
#include <limits>

#include "core/base/geometry.h"
#include "core/picture/picture.h"

namespace {

constexpr int kLongestSide = 32000;  // a painter reaches no further

// What a reader takes for one character each, of however many units.
QStringList SplitCharacters(const QString& text) {
    // toNextBoundary() gives -1 at the end, which stops the loop, for an empty text at once. A
    // letter with a combining accent becomes one entry of two units.
    QStringList characters;
    QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
    for (qsizetype first = 0, end = 0; (end = finder.toNextBoundary()) > 0; first = end)
        characters << text.mid(first, end - first);
    return characters;
}

// The mask value of a pixel that a character covers so far. The edge is twice as steep as in the picture:
// what goes by the selected pixels (an inverse, strokes, styles) would otherwise take letters for bolder
// ones.
uchar MaskLevel(int coverage) {
    constexpr int kQuarter = 64, kMost = 255;
    return coverage <= kQuarter ? 0 : coverage >= kMost - kQuarter ? kMost : coverage + kQuarter;
}

// A null rectangle comes back if no character counts.
template <class Counts>
QRectF BoxAround(const std::vector<CTextObject>& characters, Counts&& counts) {
    QRectF box;
    for (const CTextObject& character : characters)
        if (counts(character)) box |= character.Box();
    return box;
}

// The middle must lie short of the right and bottom edges, so a character on the border between
// two rectangles belongs to just one of them.
bool LiesIn(const CTextObject& character, const QRectF& rect) {
    const QPointF middle = character.Box().center();
    return !character.IsLineBreak() && rect.contains(middle) && middle.x() < rect.right() &&
           middle.y() < rect.bottom();
}

}  // namespace

QString CTextLine::Text() const {
    QString text;
    for (const CTextObject& character : m_characters) text += character.Text();
    return text;
}

// The change is narrowed down from both ends: equal characters are matched from the end, but only
// back to the caret, then from the front, then from the end once more without that limit. When
// "aa" becomes "aaa" with the caret at 2, the last "a" is matched first, then the first one, and
// the new one goes in at index 1.
void CTextLine::SetText(const QString& text, int caret, const TextStyle& style) {
    const QStringList wanted = SplitCharacters(text);
    qsizetype first = 0, oldEnd = std::ssize(m_characters), newEnd = wanted.size();
    for (qsizetype at = text.size();
         at > caret && oldEnd > 0 && newEnd > 0 && m_characters[oldEnd - 1].Text() == wanted[newEnd - 1];
         --oldEnd)
        at -= wanted[--newEnd].size();
    while (first < std::min(oldEnd, newEnd) && m_characters[first].Text() == wanted[first]) ++first;
    for (; first < std::min(oldEnd, newEnd) && m_characters[oldEnd - 1].Text() == wanted[newEnd - 1];
         --oldEnd)
        --newEnd;

    const auto begin = m_characters.begin() + first, end = m_characters.begin() + oldEnd;
    if (begin != end) {
        // A line break hands on its place only when it alone is replaced, or all there is: removed, it just
        // joins two rows, and the upper one goes on.
        const bool isReplaced = end - begin == 1 && first < newEnd;
        const bool isAll = end - begin == std::ssize(m_characters);
        // Delete takes several one by one, the first of them first.
        const bool goesOn = m_removed && m_removed->before == first;
        // Backspace starts each removal one character earlier, so the note is replaced and the
        // foremost character's shift wins. Delete starts at the same index again, and the first
        // note stays.
        if (begin->IsLineBreak() && !isReplaced && !isAll)
            m_removed.reset();
        else if (!goesOn)
            m_removed = {first, begin->shift};
    }
    const auto gap = m_characters.erase(begin, end);
    std::vector<CTextObject> added;
    // Read after the erase, when `first` already counts in what is left, and before m_removed is
    // cleared, which ShiftBefore consults.
    const QPointF shift = ShiftBefore(first);
    for (qsizetype i = first; i < newEnd; ++i) added.emplace_back(wanted[i], style, m_scale).shift = shift;
    if (!added.empty()) m_removed.reset();
    m_characters.insert(gap, added.begin(), added.end());
    Layout();
}

QPointF CTextLine::ShiftBefore(qsizetype character) const {
    if (m_removed && m_removed->before == character) return m_removed->shift;
    const CTextObject* before = character > 0 ? &m_characters[character - 1] : nullptr;
    const CTextObject* after = character < std::ssize(m_characters) ? &m_characters[character] : nullptr;
    // The neighbours in the row come first, then the line breaks around an empty one.
    for (const CTextObject* beside : {before, after})
        if (beside && !beside->IsLineBreak()) return beside->shift;
    return before ? before->shift : after ? after->shift : QPointF();
}

// The characters of a row stand on one base line.
void CTextLine::Layout() {
    // A row includes its line break, so it is never empty and max_element finds something. The
    // greatest ascent sets the base line and the greatest descent the next row's top: with top 10,
    // ascents 8 and 12 and descents 3 and 4, the base is 22 and the next row starts at 26.
    double top = m_origin.y();
    for (auto first = m_characters.begin(); first != m_characters.end();) {
        auto end = std::find_if(first, m_characters.end(), std::mem_fn(&CTextObject::IsLineBreak));
        if (end != m_characters.end()) ++end;
        const double base = top + std::ranges::max_element(first, end, {}, &CTextObject::Ascent)->Ascent();
        top = base + std::ranges::max_element(first, end, {}, &CTextObject::Descent)->Descent();
        for (double x = m_origin.x(); first != end; x += first++->Advance()) first->place = {x, base};
    }
    m_end = top;
}

// A position inside a character of several units gives the one after it: at position 1 in a
// character of 2 units, the count drops to -1 and the loop ends behind it.
std::vector<CTextObject>::const_iterator CTextLine::CharacterAt(int position) const {
    auto character = m_characters.begin();
    for (; character != m_characters.end() && position > 0; ++character) position -= character->Text().size();
    return character;
}

bool CTextLine::IsBlank() const {
    return std::ranges::all_of(m_characters, &CTextObject::IsBlank);
}

QRectF CTextLine::Bounds() const {
    return BoxAround(m_characters, [](const CTextObject&) { return true; });
}

QRectF CTextLine::LetterBounds() const {
    return BoxAround(m_characters, [](const CTextObject& c) { return !c.IsLineBreak(); });
}

QRectF CTextLine::SelectedBounds() const {
    return BoxAround(m_characters, [](const CTextObject& c) { return c.selected && !c.IsLineBreak(); });
}

void CTextLine::Move(QPointF by) {
    m_origin += by;
    Layout();
}

QLineF CTextLine::CaretAt(int position, const TextStyle& style) const {
    const auto after = CharacterAt(position);
    const CTextObject* before = after == m_characters.begin() ? nullptr : &after[-1];
    const QPointF shift = ShiftBefore(after - m_characters.begin());
    // The box already includes its own character's shift, so that is taken off before the shift of
    // the coming character is added.
    const auto boxOf = [&](const CTextObject& c) { return c.Box().translated(shift - c.shift); };
    if (before && !before->IsLineBreak()) return {boxOf(*before).topRight(), boxOf(*before).bottomRight()};
    if (after != m_characters.end()) return {boxOf(*after).topLeft(), boxOf(*after).bottomLeft()};
    // Reached only when there is no text or it ends in a line break; m_end is then the top of the
    // row to come.
    const QPointF top = QPointF(m_origin.x(), m_end) + shift;
    return {top, top + QPointF(0, CTextObject(QStringLiteral(" "), style, m_scale).Box().height())};
}

TextStyle CTextLine::StyleAt(int position, const TextStyle& style) const {
    auto shown = std::ranges::find_if(m_characters,
                                      [](const CTextObject& c) { return c.selected && !c.IsLineBreak(); });
    if (shown == m_characters.end()) {
        shown = CharacterAt(position);
        if (shown != m_characters.begin() && !shown[-1].IsLineBreak()) --shown;
    }
    if (shown == m_characters.end() || shown->IsLineBreak()) return style;
    return {shown->Font(), shown->color};
}

int CTextLine::PositionAt(QPointF point) const {
    int position = 0, nearest = 0;
    double least = std::numeric_limits<double>::max();
    for (const CTextObject& character : m_characters) {
        const QRectF box = character.Box();
        // The box's nearest point, so that the distance is 0 inside a box. On a tie the earlier
        // character wins.
        const QPointF inside(std::clamp(point.x(), box.left(), box.right()),
                             std::clamp(point.y(), box.top(), box.bottom()));
        const int end = position + static_cast<int>(character.Text().size());
        if (const double distance = PointDistanceExact(point, inside); distance < least) {
            least = distance;
            // The left half of a box means before the character, the rest behind it. A line break
            // gives the place before it, so that the answer stays in its row.
            nearest = point.x() < box.center().x() || character.IsLineBreak() ? position : end;
        }
        position = end;
    }
    return nearest;
}

bool CTextLine::HasCharacterIn(const QRectF& rect) const {
    return std::ranges::any_of(m_characters, [&](const CTextObject& c) { return LiesIn(c, rect); });
}

void CTextLine::SelectIn(const QRectF& rect) {
    for (CTextObject& character : m_characters) character.selected = LiesIn(character, rect);
    const auto end = m_characters.end();
    auto lastBreak = end;  // of the last row with letters, when that is selected whole
    for (auto first = m_characters.begin(); first != end;) {
        const auto rowEnd = std::find_if(first, end, std::mem_fn(&CTextObject::IsLineBreak));
        // Rows without letters leave lastBreak as it is, so two whole rows also take the breaks of
        // empty rows between them. A row selected only in part cuts the chain.
        if (first != rowEnd) {
            const bool isWhole = std::all_of(first, rowEnd, std::mem_fn(&CTextObject::selected));
            if (isWhole && lastBreak != end)
                std::for_each(lastBreak, first, [](CTextObject& lineBreak) { lineBreak.selected = true; });
            lastBreak = isWhole ? rowEnd : end;
        }
        first = rowEnd == end ? end : rowEnd + 1;
    }
}

void CTextLine::SelectRange(int first, int end) {
    int position = 0;
    for (CTextObject& character : m_characters) {
        character.selected = position >= first && position < end;
        position += character.Text().size();
    }
}

int CTextLine::SelectedCount() const {
    return static_cast<int>(std::ranges::count(m_characters, true, &CTextObject::selected));
}

std::vector<std::pair<int, int>> CTextLine::SelectedRuns() const {
    std::vector<std::pair<int, int>> runs;
    int end = 0;
    for (const CTextObject& character : m_characters) {
        // With a, b and d selected in abcd the runs are 0 to 2 and 3 to 4: a run grows while its
        // end meets the start of the next selected character.
        const int first = std::exchange(end, end + static_cast<int>(character.Text().size()));
        if (!character.selected) continue;
        if (runs.empty() || runs.back().second != first) runs.emplace_back(first, first);
        runs.back().second = end;
    }
    return runs;
}

void CTextLine::ChangeSelected(const std::function<void(CTextObject&)>& change) {
    for (auto first = m_characters.begin(); first != m_characters.end();) {
        const auto rowEnd = std::find_if(first, m_characters.end(), std::mem_fn(&CTextObject::IsLineBreak));
        // Settled before `change` runs on the row. A row without letters isn't whole, so its line
        // break changes only when it is selected itself.
        const bool isWhole =
            first != rowEnd && std::all_of(first, rowEnd, std::mem_fn(&CTextObject::selected));
        for (; first != rowEnd; ++first)
            if (first->selected) change(*first);
        if (first == m_characters.end()) break;
        if (isWhole || first->selected) change(*first);
        ++first;
    }
    Layout();
}

void CTextLine::DragSelected(QPointF by) {
    // The remembered shift may no longer fit the neighbours once these are dragged.
    ForgetRemoved();
    for (auto first = m_characters.begin(); first != m_characters.end();) {
        // Gathers a run of line breaks, which moves or stays as one. The text's start and end
        // count as selected, so trailing breaks follow the character before them.
        auto end = std::find_if_not(first, m_characters.end(), std::mem_fn(&CTextObject::IsLineBreak));
        const bool isBreak = end != first;
        const bool moves = isBreak ? (first == m_characters.begin() || first[-1].selected) &&
                                         (end == m_characters.end() || end->selected)
                                   : first->selected;
        if (!isBreak) ++end;
        for (; first != end; ++first)
            if (moves) first->shift += by;
    }
}

void CTextLine::Draw(QPainter& painter) const {
    // All grounds come first, or one could cover the part of a neighbour's letter that reaches
    // into it.
    for (const CTextObject& character : m_characters)
        if (character.selected) painter.fillRect(character.Box(), QColor(character.color));
    for (const CTextObject& character : m_characters)
        character.Draw(painter, QColor(character.selected ? ~character.color : character.color));
}

RenderedText RenderText(const CTextLine& line) {
    QRectF ink;
    // Characters without an outline are left out, so blank ones at the ends don't widen the
    // picture; if there are no others, it stays null.
    for (const CTextObject& character : line.Characters())
        if (!character.PlainOutline().isEmpty()) ink |= character.Outline().boundingRect();
    if (ink.isEmpty() || std::max(ink.width(), ink.height()) > kLongestSide) return {};
    const QRect place = ink.toAlignedRect().adjusted(-2, -2, 2, 2);
    RenderedText text{NewPicture(place.width(), place.height()), place.topLeft()};
    if (text.picture.isNull()) return text;
    QPainter painter(&text.picture);
    painter.setRenderHint(QPainter::Antialiasing);  // as the view shows it
    painter.translate(-place.topLeft());
    for (const CTextObject& character : line.Characters()) {
        // Black is the ground's colour, and whatever goes by colour must be able to tell the two apart.
        const bool isBlack = (character.color & 0xffffff) == 0;
        character.Draw(painter, QColor(isBlack ? qRgb(5, 5, 5) : character.color));
    }
    painter.end();
    return text;
}

CMaskBitmap RenderedText::Mask(QPoint layer) const {
    // Places the mask in the layer's coordinates: a picture at 50 on the canvas, for a layer at
    // 20, starts at 30. Only alpha is read below, so the letters' colours don't matter.
    CMaskBitmap mask(QRect(place - layer, picture.size()));
    mask.Detach();
    const ConstRows rows = ReadRows(picture);
    ForEachRow(mask.GetHeight(), [&](int y) {
        std::transform(rows[y], rows[y] + rows.Width(), mask.GetRow(y),
                       [](QRgb color) { return MaskLevel(qAlpha(color)); });
    });
    return mask;
}
