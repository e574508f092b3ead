#pragma once

#include <QIcon>
#include <QString>
#include <QStringList>
#include <functional>
#include <optional>
#include <vector>

#include "core/blend/modes.h"
#include "core/tools/tool_id.h"
#include "core/tools/tool_options.h"

class CMainFrame;

// An option, as the members of ToolOptions that bars show.
using OptionValue = int ToolOptions::*;

// Work that a button of a bar starts in a room that the bars do not know. The room says what it does with
// HandleBarAction.
enum class BarAction { ApplyCrop, CancelCrop, ClearNote, ClearAllNotes, WarpCharacter, WarpText };
void HandleBarAction(BarAction action, std::function<void(CMainFrame&)> run);

// One place of an option bar: a description, bound to the option it shows. A change is stored at once.
struct OptionItem {
    enum Kind {
        Gap,
        Label,
        List,
        Modes,
        Number,
        Check,
        Radio,
        Button,
        Picture,
        Reading,
        Faces,
        ToolList,
        ToolButton
    };

    Kind kind = Gap;
    QString text;
    QString tip;
    OptionValue value = nullptr;
    QStringList items;                 // List, ToolList
    ModeList modes = ModeList::Pixel;  // Modes
    int low = 0;                       // Number
    int high = 100;
    std::vector<ToolId> tools;                        // ToolList, ToolButton
    std::function<QIcon(const ToolOptions&)> icon;    // Picture
    std::function<QString(const ToolOptions&)> read;  // Reading
    std::function<void(ToolOptions&)> stored;         // after a change: what else follows from it
    std::function<void(CMainFrame&)> run;             // buttons; or after a change, with a document
    std::optional<BarAction> action;                  // Button
    bool needsDocument = false;
    std::function<bool(const ToolOptions&)> when;    // shown only while this holds
    std::function<bool(const ToolOptions&)> counts;  // grey unless this holds
};

// Descriptions, for short tables.
namespace option {
OptionItem Space();
OptionItem Text(const QString& label);
OptionItem List(OptionValue value, const QStringList& items, const QString& tip = {});
OptionItem ModeRows(OptionValue value, const QString& tip = {}, ModeList modes = ModeList::Pixel);
OptionItem Number(OptionValue value, int low, int high, const QString& tip = {});
OptionItem Check(OptionValue value, const QString& text, const QString& tip = {});
// One of the radio buttons of a bar is on; each has a value of its own.
OptionItem Radio(OptionValue value, const QString& text, const QString& tip = {});
OptionItem Push(const QString& text, std::function<void(CMainFrame&)> run, const QString& tip = {},
                bool needsDocument = true);
OptionItem Push(const QString& text, BarAction action, const QString& tip = {});
// A value that a tool has found, not one to be set.
OptionItem Reading(std::function<QString(const ToolOptions&)> read, const QString& tip = {});
// The type faces of the system, for the text tool.
OptionItem Faces(const QString& tip = {});
// Other ways to choose a tool: a list, or a button that is down while the tool is chosen.
OptionItem ToolChoice(const std::vector<std::pair<ToolId, QString>>& tools, const QString& tip = {});
OptionItem ToolPush(ToolId tool, const QString& tip = {});

// The current tip or texture of the brush; a click opens the panel where another one is chosen.
OptionItem TipPicker(const QString& tip = QStringLiteral("打开画笔预设选取器"));
OptionItem TexturePicker(const QString& tip, std::function<void(ToolOptions&)> stored = {});

// The same place, there only while `when` holds.
OptionItem Only(std::function<bool(const ToolOptions&)> when, OptionItem item);
// The same place, grey while the other choices leave nothing for it to do.
OptionItem CountsIf(std::function<bool(const ToolOptions&)> counts, OptionItem item);
}  // namespace option

// The bar of each tool; the file that describes a tool's bar adds it once.
void AddOptionBar(ToolId tool, std::vector<OptionItem> items);
const std::vector<OptionItem>& OptionBarOf(ToolId tool);

// What a button does; null for an item that is no button.
const std::function<void(CMainFrame&)>* WorkOf(const OptionItem& item);
