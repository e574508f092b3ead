#pragma once

#include <QImage>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "core/select/mask_bitmap.h"
#include "core/vector/text_object.h"

// What was typed into one text box: characters in a row from its top left corner, and a new row after each
// line break. Positions count the units of Text().
class CTextLine {
  public:
    // `scale`: canvas pixels to a pixel of the window when the box was opened. Fonts count in those, so that
    // a size looks the same on any picture.
    CTextLine(QPointF origin, double scale) : m_origin(origin), m_scale(scale), m_end(origin.y()) {}

    QString Text() const;
    // Characters that are still there keep their looks and places. New ones get `style`, and go where those
    // were dragged to that they replace, or else their neighbours. Where it is in doubt which are new ("aa"
    // becomes "aaa"), the change ended at `caret`.
    void SetText(const QString& text, int caret, const TextStyle& style);
    // Others may take the place of characters some time after these were removed. Not once the caret has been
    // placed by hand.
    void ForgetRemoved() { m_removed.reset(); }

    const std::vector<CTextObject>& Characters() const { return m_characters; }
    bool IsBlank() const;
    double Scale() const { return m_scale; }
    QRectF Bounds() const;  // of the characters' boxes
    // Around them all but line breaks.
    QRectF LetterBounds() const;
    QRectF SelectedBounds() const;
    void Move(QPointF by);

    // The upright line where the next character will stand; `style` gives the height where there is none yet.
    QLineF CaretAt(int position, const TextStyle& style) const;
    // That of the first selected character, else of the one before a position in its row (at the row's start,
    // after it); `style` in an empty row.
    TextStyle StyleAt(int position, const TextStyle& style) const;
    int PositionAt(QPointF point) const;

    // A character lies where the middle of its box does; line breaks don't count.
    bool HasCharacterIn(const QRectF& rect) const;
    // Both take the place of the former selection. Rows that lie in `rect` whole are selected with the line
    // breaks between them.
    void SelectIn(const QRectF& rect);
    void SelectRange(int first, int end);
    int SelectedCount() const;
    // First and end positions of the selected characters that follow one another.
    std::vector<std::pair<int, int>> SelectedRuns() const;
    // A line break changes with its row when all of that is selected, or the rows would stand at uneven
    // distances.
    void ChangeSelected(const std::function<void(CTextObject&)>& change);
    // Line breaks go along when the characters on both sides do.
    void DragSelected(QPointF by);

    // Its text box was open when another tool or document was turned to.
    bool isLeftOpen = false;

    // In canvas coordinates; selected characters are inverted.
    void Draw(QPainter& painter) const;

  private:
    void Layout();
    std::vector<CTextObject>::const_iterator CharacterAt(int position) const;
    // How far a new character before this one is from where the line puts it.
    QPointF ShiftBefore(qsizetype character) const;

    struct Removed {
        qsizetype before;  // the character that followed
        QPointF shift;
    };

    QPointF m_origin;
    double m_scale;
    double m_end;  // where the row below the last line break begins
    std::vector<CTextObject> m_characters;
    std::optional<Removed> m_removed;
};

// A line as pixels: opaque characters on transparent black, whether they are selected or not.
struct RenderedText {
    QImage picture;  // null when there is nothing to see, or it is too large
    QPoint place;    // on the canvas

    // The characters as a selection with smooth edges, for a layer that lies at `layer`.
    CMaskBitmap Mask(QPoint layer) const;
};
RenderedText RenderText(const CTextLine& line);
