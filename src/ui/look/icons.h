#pragma once

#include <QCursor>
#include <QIcon>
#include <QString>

// All pictures on buttons and in menus. They are dark lines on a grid of 22 pixels, made to be shown at that
// size; whatever the icon theme lacks lies in the data folder "icons".

// A picture by its name: one of ours, else one of the theme. Null when neither has it.
QIcon NamedIcon(const QString& name);

// Every tool has a picture of its own.
QIcon ToolIcon(int toolId);

// The mouse over the picture: the tool's icon with a light outline, its hot spot where the tool works. An
// arrow for tools that have none.
QCursor ToolCursor(int toolId);

enum class PanelIcon {
    EyeOpen,
    EyeClosed,
    HistoryMark,  // the step that the history brush paints from
    NoMark,
    Trash,
    NewLayer,
    LayerStyle,
    Merge,
    Add,
    Remove,
    SwapColors,
    DefaultColors,
    NormalScreen,
    FullScreen,
    InfoPanels,
    LayerPanels,
    BrushPanels,
    ShapePanels,
    FilterPanel,
    Program,
};
QIcon IconOf(PanelIcon picture);
