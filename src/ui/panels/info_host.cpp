/*
 * Puts the five information pages into one tabbed panel and narrows the tabs to their texts. Each
 * page is added under its value of Page, the same number that PageChanged reports when a page
 * comes up.
 */
#include "ui/panels/info_host.h"

#include <QToolButton>

#include "ui/look/style.h"
#include "ui/panels/channels_page.h"
#include "ui/panels/histogram_page.h"
#include "ui/panels/history_page.h"
#include "ui/panels/info_page.h"
#include "ui/panels/navigator_page.h"

using namespace Qt::Literals::StringLiterals;

constexpr int kTabPadding = 8;

CRPropertyAllDlg::CRPropertyAllDlg(CMainFrame& frame) {
    // Kept in a variable because the channels page, unlike the others, must also be told when it
    // is entered.
    auto* channels = new CPropertyInfoPicChannelDlg(frame);
    AddPage(History, u"历史记录"_s, new CPropertyInfoHistoryDlg(frame), u"右工具栏-信息类-历史记录"_s);
    AddPage(PictureInfo, u"图形信息"_s, new CPropertyInfoPicInfoDlg(frame), u"右工具栏-信息类-图形信息"_s);
    AddPage(Histogram, u"直方图"_s, new CPropertyInfoHistoramDlg(frame), u"右工具栏-信息类-直方图"_s);
    AddPage(Navigator, u"导航器"_s, new CPropertyInfoPicInvastDlg(frame), u"右工具栏-信息类-导航器"_s);
    AddPage(Channels, u"通道"_s, channels, u"右工具栏-图层类-通道"_s);
    // The channels page is the context object, so the connection ends with it.
    connect(this, &CStackDialog::PageChanged, channels, [channels](int page) {
        if (page == Channels) channels->Enter();
    });
    // Close together, the five fit into one row: a second one would cost the history a line.
    for (QToolButton* tab : findChildren<QToolButton*>())
        if (tab->property(house::kTab).toBool())
            tab->setFixedWidth(tab->fontMetrics().horizontalAdvance(tab->text()) + kTabPadding);
}
