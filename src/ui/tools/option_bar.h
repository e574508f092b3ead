#pragma once

#include <QStringList>
#include <QToolBar>
#include <functional>
#include <vector>

#include "core/blend/modes.h"
#include "core/document/tool_id.h"
#include "core/document/tool_options.h"

class CMainFrame;
class ToolSettings;

// An option, as the members of ToolOptions that bars show.
using OptionValue = int ToolOptions::*;

// One place of an option bar: a description, bound to the option it shows. A change is stored at once.
struct OptionItem {
    enum Kind { Label, List, Modes, Number, Check, Radio, Button, Gap };

    Kind kind = Gap;
    QString text;
    QString tip;
    OptionValue value = nullptr;
    QStringList items;                                       // List
    ModeList modes = ModeList::Pixel;                        // Modes
    int low = 0;                                             // Number
    int high = 100;
    std::function<void(ToolOptions&)> stored;                // after a change: what else follows from it
    std::function<void(CMainFrame&)> run;                    // Button; or after a change, with a document
    bool needsDocument = false;
};

// Descriptions, for short tables.
namespace option {
OptionItem Text(const QString& label);
OptionItem List(OptionValue value, const QStringList& items, const QString& tip = {});
OptionItem ModeRows(OptionValue value, const QString& tip = {}, ModeList modes = ModeList::Pixel);
OptionItem Number(OptionValue value, int low, int high, const QString& tip = {});
OptionItem Check(OptionValue value, const QString& text, const QString& tip = {});
// Exactly one of the radio buttons that follow each other is on; each has a value of its own.
OptionItem Radio(OptionValue value, const QString& text, const QString& tip = {});
OptionItem Push(const QString& text, std::function<void(CMainFrame&)> run, const QString& tip = {},
                bool needsDocument = true);
OptionItem Space();
}  // namespace option

// The bar of each tool; the file that describes a tool's bar adds it once.
void AddOptionBar(ToolId tool, std::vector<OptionItem> items);

// The option bar above the pictures: shows the options of the current tool.
class OptionBar : public QToolBar {
    Q_OBJECT

  public:
    explicit OptionBar(CMainFrame& frame);

  signals:
    // A typed number is final, or a box or list has changed: what depends on the options of a selection tool is
    // worked out again.
    void EntryFinished(OptionValue value);

  private:
    void ClearAllBarItem();
    void Build();
    void AddItem(const OptionItem& item);
    void Store(const OptionItem& item, int value);
    void ShowValues();

    CMainFrame& m_frame;
    ToolSettings& m_settings;
    std::vector<std::function<void()>> m_show;  // puts each option's value into its control
    std::vector<QWidget*> m_needDocument;
};
