#pragma once

#include <QDialog>

#include "core/vector/text_warp.h"

// "文字变形": a character in a frame whose nine handles bend it.
class CTxtShapeDlg : public QDialog {
  public:
    CTxtShapeDlg(const QPainterPath& outline, const TextWarp& warp, QWidget* parent);

    const TextWarp& Warp() const { return m_warp; }

  private:
    TextWarp m_warp;
};
