/*
 * Turns one character and its font into a filled outline. SetFont builds the plain outline and the
 * metrics at a large fixed size and scales both by one factor, then SetWarp derives the bent
 * outline from the plain one. Place and shift are added only when the outline or box is asked for,
 * so moving a character rebuilds nothing.
 */
#include "core/vector/text_object.h"

#include <QFontMetricsF>
#include <QPainter>
#include <algorithm>

namespace {

// Outlines are taken at one large size and scaled, so that no size is bent to the pixels of a screen.
constexpr int kDesignSize = 1024;

QFont DesignFont(const TextFont& text) {
    QFont font(text.face);
    font.setPixelSize(kDesignSize);
    font.setWeight(static_cast<QFont::Weight>(TextWeight(text.weightRow)));
    font.setItalic(text.italic);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

// United and not just added: where a line and a stroke wind opposite ways, they would leave a hole.
QPainterPath WithLine(const QPainterPath& glyph, double y, double length, double thickness) {
    QPainterPath line;
    line.addRect(0, y - thickness / 2, length, thickness);
    return glyph.united(line);
}

}  // namespace

CTextObject::CTextObject(const QString& text, const TextStyle& style, double scale)
    : color(style.color), m_text(text), m_scale(scale) {
    SetFont(style.font);
}

void CTextObject::SetFont(const TextFont& font) {
    m_font = font;
    const QFont design = DesignFont(font);
    const QFontMetricsF metrics(design);
    // A line break gets no width, and so no line under or through it. A space has no glyph but
    // keeps its advance, so it can be underlined.
    const double advance = IsLineBreak() ? 0 : metrics.horizontalAdvance(m_text);
    QPainterPath glyph;
    glyph.setFillRule(Qt::WindingFill);
    if (!m_text.trimmed().isEmpty()) glyph.addText(0, 0, design, m_text);
    if (advance > 0) {
        if (font.underline) glyph = WithLine(glyph, metrics.underlinePos(), advance, metrics.lineWidth());
        // Qt gives this position as a distance above the base line, while y grows downwards, hence
        // the minus.
        if (font.strikeOut) glyph = WithLine(glyph, -metrics.strikeOutPos(), advance, metrics.lineWidth());
    }
    // Whole-number division: height 480 at scale 1 gives 48 / 1024 = 0.046875, 485 gives the same,
    // and heights below 10 count as one pixel.
    const double factor = std::max(1, font.height / 10) * m_scale / kDesignSize;
    // The raise is in pixels and not in design units, so it follows the scaling.
    m_plain = QTransform::fromScale(factor, factor).map(glyph).translated(0, -font.baseline * m_scale);
    m_advance = advance * factor;
    m_ascent = metrics.ascent() * factor;
    m_descent = metrics.descent() * factor;
    // Bends the new plain outline with the warp already set; without it the old glyph would still
    // be drawn.
    SetWarp(m_warp);
}

void CTextObject::SetWarp(const TextWarp& warp) {
    m_warp = warp;
    // Bending breaks curves into short lines, so an untouched frame keeps the plain outline and
    // its true curves.
    m_outline = warp == TextWarp() ? m_plain : warp.BendInPlace(m_plain);
}

void CTextObject::Draw(QPainter& painter, const QColor& ink) const {
    painter.setPen(QPen(ink, 1, Qt::SolidLine, Qt::FlatCap, Qt::BevelJoin));
    painter.setBrush(ink);
    painter.drawPath(Outline());
}
