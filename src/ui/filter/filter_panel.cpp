/*
 * Puts the five filter pages into one dockable panel and connects the ways to open it. The command
 * shows the panel and its help page directly. The toggle button first asks the frame whether there
 * is memory enough.
 */
#include "ui/filter/filter_panel.h"

#include <QAction>
#include <QDockWidget>

#include "ui/filter/filter_pages.h"
#include "ui/look/icons.h"
#include "ui/shell/command_id.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

CRProperty_Filter::CRProperty_Filter(CMainFrame& frame) {
    AddPage(Contour, u"轮廓"_s, NewContourPage(frame), u"滤镜-滤镜-轮廓"_s);
    AddPage(Light, u"亮源"_s, NewLightPage(frame), u"滤镜-滤镜-亮源"_s);
    AddPage(Colour, u"色彩"_s, NewColourPage(frame), u"滤镜-滤镜-色彩"_s);
    AddPage(Clarity, u"清晰度"_s, NewClarityPage(frame), u"滤镜-滤镜-清晰度"_s);
    AddPage(Displace, u"置换"_s, NewDisplacePage(frame), u"滤镜-滤镜-置换"_s);
}

void AddFilterPanel(CMainFrame& frame) {
    constexpr double kMemoryFactor = 3.2;
    QDockWidget* panel = frame.AddPanel(u"FilterPanel"_s, u"滤镜"_s, IconOf(PanelIcon::FilterPanel),
                                        new CRProperty_Filter(frame), CMainFrame::PanelPlace::Shared);
    const auto show = [&frame, panel] {
        frame.ShowPanel(panel->objectName());
        frame.ShowHelp(u"滤镜-滤镜"_s);
    };
    frame.Commands().Handle(kFilterPanel, [show](const CommandContext&) { show(); });

    QAction* button = panel->toggleViewAction();
    button->setToolTip(u"滤镜是可以组合的，哪怕仅仅是调整透明度也可能就有了不同的滤镜效果"_s);
    // triggered follows a user's click and not a change of visibility made by code, so showing or
    // hiding the panel in here does not call this again. By now the toggle has already shown the
    // panel, so too little memory means hiding it again.
    QObject::connect(button, &QAction::triggered, panel, [&frame, panel, show](bool on) {
        if (on) frame.HasMemoryFor(kMemoryFactor) ? show() : panel->hide();
    });
}
