#pragma once

#include <QString>
#include <functional>
#include <memory>
#include <vector>

#include "core/tools/tool_id.h"
#include "ui/canvas/canvas_tool.h"

// One tool: all that the tool box, the option bar, the status bar and the help know of it. Its class is added
// by the file that holds it, with AddTool.
struct ToolRow {
    ToolId id;
    QString name;
    QString text;  // in the pop-up menu of its group
    QString hint;
    QString helpPage;  // without ".html"
};

const std::vector<ToolRow>& AllTools();
const ToolRow& ToolRowOf(ToolId tool);

// A button of the tool box and the tools behind it. An id of 0 is a line between buttons, kToolNone a line in
// the menu. A tool that is in two menus has its place on the later button.
struct ToolGroup {
    int id = 0;
    QString keys;
    std::vector<ToolId> tools;
    ToolId face = kToolNone;

    // The tool that the button shows until one is chosen from it.
    ToolId Face() const { return face == kToolNone ? tools.front() : face; }
};

const std::vector<ToolGroup>& ToolGroups();

using ToolMaker = std::function<std::unique_ptr<CanvasTool>(CVEMOView&)>;

void AddTool(ToolId tool, ToolMaker maker);
template <class Tool>
void AddTool(ToolId tool) {
    AddTool(tool, [](CVEMOView& view) { return std::make_unique<Tool>(view); });
}
bool HasTool(ToolId tool);
std::unique_ptr<CanvasTool> MakeTool(ToolId tool, CVEMOView& view);
