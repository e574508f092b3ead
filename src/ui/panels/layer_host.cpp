#include "ui/panels/layer_host.h"

#include "ui/panels/layer_page.h"
#include "ui/panels/selection_page.h"

using namespace Qt::Literals::StringLiterals;

CLayerAllDlg::CLayerAllDlg(CMainFrame& frame) {
    AddPage(Layers, u"图层"_s, new CPropertyLayerLayerDlg(frame), u"右工具栏-图层类-图层"_s);
    AddPage(Selection, u"选择"_s, new CPropertyLayerSelectionDlg(frame), u"右工具栏-图层类-选择"_s);
}
