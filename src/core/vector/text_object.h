#pragma once

#include <QPainterPath>

#include "core/vector/text_style.h"
#include "core/vector/text_warp.h"

class QPainter;

// One character of a text that is not yet part of the picture, as an outline.
class CTextObject {
  public:
    // `scale` is that of its line.
    CTextObject(const QString& text, const TextStyle& style, double scale);

    const QString& Text() const { return m_text; }
    bool IsLineBreak() const { return m_text == u'\n'; }
    // Nothing to see, or only the line under or through a space.
    bool IsBlank() const { return m_plain.isEmpty() || m_text.trimmed().isEmpty(); }

    const TextFont& Font() const { return m_font; }
    void SetFont(const TextFont& font);
    const TextWarp& Warp() const { return m_warp; }
    void SetWarp(const TextWarp& warp);

    // Canvas pixels, from the character's own point on the base line.
    const QPainterPath& PlainOutline() const { return m_plain; }
    double Advance() const { return m_advance; }
    double Ascent() const { return m_ascent; }
    double Descent() const { return m_descent; }

    // On the canvas.
    QPainterPath Outline() const { return m_outline.translated(place + shift); }
    QRectF Box() const {
        return QRectF(0, -m_ascent, m_advance, m_ascent + m_descent).translated(place + shift);
    }

    // Inside and edge in one colour, with a painter that draws in canvas coordinates.
    void Draw(QPainter& painter, const QColor& ink) const;

    QRgb color;
    bool selected = false;
    QPointF place;  // where its line puts it
    QPointF shift;  // and how far it was dragged from there

  private:
    QString m_text;
    double m_scale;
    TextFont m_font;
    TextWarp m_warp;
    QPainterPath m_plain, m_outline;
    double m_advance = 0, m_ascent = 0, m_descent = 0;
};
