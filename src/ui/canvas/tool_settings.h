#pragma once

#include <QObject>

#include "core/tools/tool_id.h"
#include "core/tools/tool_options.h"

// The tool that is chosen and the options of all tools: one for the program, whatever documents are open.
// Bars and panels change the values here and hear of each other's changes.
class ToolSettings : public QObject {
    Q_OBJECT

  public:
    using QObject::QObject;

    ToolOptions options;

    // How the next dab of a brush rounds. This goes on from stroke to stroke and from tool to tool, or faint
    // clicks between which a colour is taken would never add up.
    int nextBias = 127;
    int TakeBias();

    ToolId Current() const { return m_current; }
    void Choose(ToolId tool);

    // After a change of options, by whom it may concern.
    void TellChanged() { emit OptionsChanged(); }

    void SetForeground(QRgb color);
    void SetBackground(QRgb color);
    void SwapColors();
    void SetDefaultColors();

  signals:
    void ToolChanged(ToolId tool);
    void OptionsChanged();
    void ColorsChanged();

  private:
    ToolId m_current = kToolMove;
};
