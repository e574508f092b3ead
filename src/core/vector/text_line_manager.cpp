/*
 * Keeps the text lines in one vector whose order is also their stacking: they are drawn from front
 * to back of the vector, so the last one lies on top and is the current one. Choosing a line
 * searches from the back and moves the line it finds there, then tidies. A pointer to a line holds
 * only until the vector next changes.
 */
#include "core/vector/text_line_manager.h"

#include <algorithm>

const CTextLine* CTextLineManager::TopmostText() const {
    const auto found = std::find_if_not(m_lines.rbegin(), m_lines.rend(), std::mem_fn(&CTextLine::IsBlank));
    return found == m_lines.rend() ? nullptr : &*found;
}

void CTextLineManager::BeginLine(QPointF origin, double scale) {
    // Comes before the new line is added, so that the tidying can't touch that line.
    Tidy();
    m_lines.emplace_back(origin, scale);
}

bool CTextLineManager::ChooseLineAt(QPointF point) {
    return ChooseTopmost([point](const CTextLine& line) {
        return !line.IsBlank() && std::ranges::any_of(line.Characters(), [=](const CTextObject& c) {
            return c.Box().contains(point);
        });
    });
}

bool CTextLineManager::ChooseLineIn(const QRectF& frame) {
    return ChooseTopmost([&](const CTextLine& line) { return line.HasCharacterIn(frame); });
}

bool CTextLineManager::ChooseLineAround(QPointF point) {
    return ChooseTopmost(
        [point](const CTextLine& line) { return !line.IsBlank() && line.LetterBounds().contains(point); });
}

void CTextLineManager::MoveAll(QPointF by) {
    for (CTextLine& line : m_lines) line.Move(by);
}

bool CTextLineManager::ChooseTopmost(const std::function<bool(const CTextLine&)>& wanted) {
    const auto found = std::find_if(m_lines.rbegin(), m_lines.rend(), wanted);
    if (found == m_lines.rend()) return false;
    // Seen in reverse, the line found goes to the first place, which is the back of the vector,
    // and the others keep their order: with A B C D and B found, A C D B is left.
    std::rotate(m_lines.rbegin(), found, found + 1);
    Tidy();
    return true;
}

void CTextLineManager::Tidy() {
    std::erase_if(m_lines, std::mem_fn(&CTextLine::IsBlank));
    for (CTextLine& line : m_lines) line.SelectRange(0, 0);
}

bool CTextLineManager::TakeLeftOpen() {
    // Read before the loop clears the flags; a second call gives false unless a flag was set in
    // between.
    const bool isLeftOpen = !m_lines.empty() && m_lines.back().isLeftOpen;
    for (CTextLine& line : m_lines) line.isLeftOpen = false;
    return isLeftOpen;
}

void CTextLineManager::DrawLines(QPainter& painter) const {
    for (const CTextLine& line : m_lines) line.Draw(painter);
}
