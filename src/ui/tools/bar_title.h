#pragma once

#include <QString>

#include "core/tools/tool_id.h"

// What the picture at the head of a tool's option bar says under the mouse.
QString BarTitle(ToolId tool);
