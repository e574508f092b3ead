#pragma once

#include <QToolBar>
#include <functional>
#include <vector>

#include "ui/tools/option_item.h"

class ToolSettings;

// The option bar above the pictures: shows the options of the current tool.
class OptionBar : public QToolBar {
    Q_OBJECT

  public:
    explicit OptionBar(CMainFrame& frame);

  signals:
    // A typed number is final, or a box or list has changed: what depends on the options of a selection tool
    // is worked out again.
    void EntryFinished(OptionValue value);

  private:
    void ClearAllBarItem();
    void Build();
    void AddItem(const OptionItem& item);
    void Store(const OptionItem& item, int value);
    void ShowValues();
    void ShowEnabled();

    // The control of each kind of place.
    QWidget* MakeControl(const OptionItem& item);
    QWidget* MakeLabel(const OptionItem& item);
    QWidget* MakeList(const OptionItem& item);
    QWidget* MakeModes(const OptionItem& item);
    QWidget* MakeNumber(const OptionItem& item);
    QWidget* MakeCheck(const OptionItem& item);
    QWidget* MakeRadio(const OptionItem& item);
    QWidget* MakeButton(const OptionItem& item);
    QWidget* MakePicture(const OptionItem& item);
    QWidget* MakeReading(const OptionItem& item);
    QWidget* MakeFaces(const OptionItem& item);
    QWidget* MakeToolList(const OptionItem& item);
    QWidget* MakeToolButton(const OptionItem& item);
    void ChooseRadio(const OptionItem& item);
    const ToolOptions& Options() const;

    CMainFrame& m_frame;
    ToolSettings& m_settings;
    std::vector<std::function<void()>> m_show;    // puts each option's value into its control
    std::vector<std::function<void()>> m_enable;  // enables what can be used now
};
