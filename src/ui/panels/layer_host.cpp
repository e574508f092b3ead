/*
 * Puts the layer, selection, slice and text pages into one tabbed panel, each under its value of
 * Page.
 */
#include "ui/panels/layer_host.h"

#include "ui/panels/layer_page.h"
#include "ui/panels/selection_page.h"
#include "ui/panels/slice_page.h"
#include "ui/panels/text_page.h"
#include "ui/tools/shape/text_tool.h"

using namespace Qt::Literals::StringLiterals;

CLayerAllDlg::CLayerAllDlg(CMainFrame& frame) {
    AddPage(Layers, u"图层"_s, new CPropertyLayerLayerDlg(frame), u"右工具栏-图层类-图层"_s);
    AddPage(Selection, u"选择"_s, new CPropertyLayerSelectionDlg(frame), u"右工具栏-图层类-选择"_s);
    AddPage(Slices, u"切片"_s, new CPropertyLayerSliceDlg(frame), u"右工具栏-图层类-切片"_s);
    // The text tool names its page by a number of its own, so a change in the order of Page must
    // stop the build.
    static_assert(Text == ToolText::kPanelPage);
    AddPage(Text, u"字段"_s, new CPropertyLayerTxtDlg(frame), u"右工具栏-图层类-字段"_s);
}
