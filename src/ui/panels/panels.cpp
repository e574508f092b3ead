/*
 * Adds three panels to the main window and ties two of them to events: choosing a brush tool
 * offers the brush panel, and the histogram command shows the info panel at its histogram. Both
 * find their panel by the name given to AddPanel, so the names must stay the same in both places.
 */
#include "ui/panels/panels.h"

#include "core/tools/tool_brush.h"
#include "ui/brush/brush_panel.h"
#include "ui/canvas/tool_settings.h"
#include "ui/look/icons.h"
#include "ui/panels/info_host.h"
#include "ui/panels/layer_host.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

void AddPanels(CMainFrame& frame) {
    frame.AddPanel(u"InfoPanel"_s, u"信息类"_s, IconOf(PanelIcon::InfoPanels), new CRPropertyAllDlg(frame));
    frame.AddPanel(u"LayerPanel"_s, u"图层类"_s, IconOf(PanelIcon::LayerPanels), new CLayerAllDlg(frame));
    frame.AddPanel(u"BrushPanel"_s, u"画笔类"_s, IconOf(PanelIcon::BrushPanels), new CRBrushProperty(frame),
                   CMainFrame::PanelPlace::Shared);
    // The panel takes its room from the picture, so it comes before the hand is there.
    QObject::connect(&frame.Tools(), &ToolSettings::ToolChanged, &frame, [&frame](ToolId tool) {
        // Without an active view, choosing a tool offers nothing.
        if (UsesBrush(tool) && frame.ActiveView()) frame.OfferPanel(u"BrushPanel"_s);
    });
    frame.Commands().Handle(kHistogramView, [](const CommandContext& context) {
        context.frame.ShowPanel(u"InfoPanel"_s, CRPropertyAllDlg::Histogram);
    });
}
