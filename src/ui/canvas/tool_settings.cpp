/*
 * Keeps the chosen tool and the shared options, and signals after each change, so that listeners
 * read values already in place.
 */
#include "ui/canvas/tool_settings.h"

#include <utility>

#include "core/tools/tool_brush.h"

void ToolSettings::Choose(ToolId tool) {
    m_current = tool;
    PrepareBrush(tool, options);
    emit ToolChanged(tool);
    emit OptionsChanged();
}

int ToolSettings::TakeBias() {
    // From 127 the calls return 127, 30, 188: each hands out the stored value and leaves the next
    // one, from 0 to 254.
    constexpr int kStep = 158;  // leads through all 255, and spreads any few in a row evenly
    return std::exchange(nextBias, (nextBias + kStep) % 255);
}

void ToolSettings::SetForeground(QRgb color) {
    options.foreground = color;
    emit ColorsChanged();
}

void ToolSettings::SetBackground(QRgb color) {
    options.background = color;
    emit ColorsChanged();
}

void ToolSettings::SwapColors() {
    std::swap(options.foreground, options.background);
    emit ColorsChanged();
}

void ToolSettings::SetDefaultColors() {
    options.foreground = qRgb(0, 0, 0);
    options.background = qRgb(255, 255, 255);
    emit ColorsChanged();
}
