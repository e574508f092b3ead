#pragma once

#include <functional>
#include <vector>

#include "core/vector/text_line.h"

// The texts of a document that are not yet part of its picture. The one that was worked on last is the
// current one, and lies on top.
class CTextLineManager {
  public:
    CTextLine* Current() { return m_lines.empty() ? nullptr : &m_lines.back(); }
    bool HasText() const { return TopmostText() != nullptr; }
    // Current() as it will be once blank lines have gone; null when all are blank.
    const CTextLine* TopmostText() const;

    void BeginLine(QPointF origin, double scale);
    // Makes the topmost line at a point, or with a character in a frame, the current one; false when there is
    // none.
    bool ChooseLineAt(QPointF point);
    bool ChooseLineIn(const QRectF& frame);
    // Also between its letters.
    bool ChooseLineAround(QPointF point);
    void MoveAll(QPointF by);
    void RemoveCurrentLine() { m_lines.pop_back(); }
    void PutBackLine(const CTextLine& line) { m_lines.push_back(line); }
    // Whether the current line was left open. No line is afterwards.
    bool TakeLeftOpen();
    // Lines that show nothing go, and no character stays selected.
    void Tidy();

    // In canvas coordinates.
    void DrawLines(QPainter& painter) const;

  private:
    bool ChooseTopmost(const std::function<bool(const CTextLine&)>& wanted);

    std::vector<CTextLine> m_lines;
};
