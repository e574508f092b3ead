/*
 * Displays the help pages, which are HTML files in the helpHTM data folder. Navigate notes the
 * wanted page, and Load reads it after a short rest or when the view is shown. Links go through
 * OnBeforeNavigate, which either reports a command or moves to another page. Pictures are read
 * from the same folder or drawn from the program's icons.
 */
#include "ui/help/html_ctrl.h"

#include <QFile>
#include <QIcon>
#include <QPainter>
#include <QScrollBar>

#include "core/base/folders.h"
#include "ui/look/icons.h"
#include "ui/look/style.h"
#include "ui/shell/command_icons.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kRestTime = 80;  // milliseconds
constexpr int kIconSide = 22;
constexpr int kIconGap = 6;

// The look of all pages, in the colours and distances of the house.
QString Sheet() {
    // Each single arg replaces the lowest marker left, so the gap fills both places of %3. The
    // last call fills %4 to %6 with the colours. The percent signs in 115% and 100% have no digit
    // after them and stay as they are.
    return u"h2 { font-size: %1px; font-weight: 600; margin: 0; }"
           "h3 { font-size: %2px; font-weight: 600; margin-top: 14px; margin-bottom: 4px; }"
           "p { line-height: 115%; margin-top: 0; margin-bottom: %3px; }"
           "li { line-height: 115%; margin-bottom: 4px; }"
           "ul { -qt-list-indent: 0; margin-left: 14px; margin-top: 0; margin-bottom: %3px; }"
           "td { padding-right: 6px; padding-bottom: 4px; vertical-align: middle; }"
           "a { color: %4; text-decoration: none; }"
           ".icon { padding-right: 0; }"
           ".members { margin-top: 6px; }"
           ".picture { line-height: 100%; }"
           ".place { color: %5; }"
           ".key { color: %6; font-weight: 600; }"_s.arg(house::kFontSize + 4)
               .arg(house::kFontSize)
               .arg(house::kGap)
               .arg(house::kAccent.name(), house::kFaintText.name(), house::kText.name());
}

// Addresses of pictures in pages: "tool:7", "command:57600", "icon:layers".
QIcon IconAt(const QUrl& address) {
    // For tool:7 the path is 7. A path that is not a number gives 0.
    if (address.scheme() == u"tool") return ToolIcon(address.path().toInt());
    if (address.scheme() == u"command") return CommandIcon(address.path().toInt());
    return NamedIcon(address.path());
}

QString MissingPage(const QString& page) {
    // The title is the last part of the name, so 滤镜-滤镜-轮廓 shows 轮廓. It is escaped because it goes
    // into HTML.
    return u"<h2>%1</h2><p>这一项还没有说明。</p>"_s.arg(page.section(u'-', -1).toHtmlEscaped());
}

}  // namespace

CHtmlCtrl::CHtmlCtrl(QWidget* parent) : QTextBrowser(parent) {
    // The browser must not follow links itself; OnBeforeNavigate decides about them.
    setOpenLinks(false);
    // Marked text that is dragged over the edge makes the toolkit begin drags without end, and each of them
    // takes the mouse from the canvas.
    setTextInteractionFlags(Qt::LinksAccessibleByMouse | Qt::LinksAccessibleByKeyboard);
    setFocusPolicy(Qt::ClickFocus);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // Has to come before the first setHtml, as a default style sheet does not change text that is
    // already set.
    document()->setDefaultStyleSheet(Sheet());
    document()->setDocumentMargin(house::kGap);
    connect(this, &QTextBrowser::anchorClicked, this, &CHtmlCtrl::OnBeforeNavigate);
    m_rest.setSingleShot(true);
    m_rest.setInterval(kRestTime);
    connect(&m_rest, &QTimer::timeout, this, &CHtmlCtrl::Load);
}

void CHtmlCtrl::Navigate(const QString& page) {
    if (page.isEmpty()) return;
    m_page = page;
    // Starting again restarts the time, so a pointer that sweeps over several buttons loads just
    // the page on which it rests. While hidden the page is merely noted, and showEvent loads it.
    if (isVisible()) m_rest.start();
}

void CHtmlCtrl::showEvent(QShowEvent* event) {
    QTextBrowser::showEvent(event);
    Load();
}

void CHtmlCtrl::Load() {
    if (m_page == m_loaded) return;
    // Set before the file is opened, so a missing page is not tried again until another one has
    // been loaded.
    m_loaded = m_page;
    QFile file(DataPath(u"helpHTM/%1.html"_s.arg(m_page)));
    setHtml(file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()) : MissingPage(m_page));
    verticalScrollBar()->setValue(0);
}

void CHtmlCtrl::OnBeforeNavigate(const QUrl& address) {
    if (address.scheme().compare(u"app", Qt::CaseInsensitive) == 0) {
        emit AppCommand(address.path());
    } else if (address.isRelative() && address.path().endsWith(u".html") && !address.path().contains(u'/')) {
        // Cuts off the five characters of .html. Setting m_page keeps Page() right and makes a
        // load still waiting on the timer find nothing to do. Addresses with a slash do not get
        // here, so links stay within the one folder.
        m_page = address.path().chopped(5);
        Load();
    }
}

QVariant CHtmlCtrl::loadResource(int type, const QUrl& name) {
    if (type != QTextDocument::ImageResource) return {};
    // fileName drops folders from the address, so the picture comes from helpHTM itself.
    if (name.isRelative()) return QImage(DataPath(u"helpHTM/"_s + name.fileName()));
    // The icon brings its distance from the text; a command without an icon takes no room for either.
    const QIcon icon = IconAt(name);
    const double ratio = devicePixelRatio();
    // The size is in device pixels: at a ratio of 2, 28 by 22 becomes 56 by 44. Once the ratio is
    // set on the picture, the painter below works in the undoubled units.
    QPixmap picture(icon.isNull() ? QSize(1, 1) : QSize(kIconSide + kIconGap, kIconSide) * ratio);
    picture.setDevicePixelRatio(ratio);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    icon.paint(&painter, QRect(0, 0, kIconSide, kIconSide));
    return picture;
}
