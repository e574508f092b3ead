#include "ui/panels/info_host.h"

#include "ui/panels/history_page.h"

using namespace Qt::Literals::StringLiterals;

CRPropertyAllDlg::CRPropertyAllDlg(CMainFrame& frame) {
    AddPage(History, u"历史记录"_s, new CPropertyInfoHistoryDlg(frame), u"右工具栏-信息类-历史记录"_s);
}
