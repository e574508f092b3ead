/*
 * Shows the pixel under the mouse and a block of status lines, which are refreshed at different
 * speeds. Mouse moves on the active view go through Point, which renews the pixel readings at once
 * and asks for the rest with ShowSoon. ShowDocument then renews everything when the changes pause.
 * FollowPointer moves the two mouse connections to the new view whenever the active document
 * changes, and m_options decides the colour models, the unit and the lines shown.
 */
#include "ui/panels/info_page.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPushButton>

#include "core/base/memory.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/look/style.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/tool_table.h"
#include "ui/widgets/ask.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using Options = CPropertyInfoPicInfo_SetDlg;

// Rounded: files keep dots per metre, in which 300 to the inch is a little less than 300.
int PerInch(int dotsPerMeter) {
    // 300 to the inch is kept as 11811 per metre, and 11811 * 0.0254 = 299.9994 is rounded back to
    // 300.
    return qRound(dotsPerMeter * 0.0254);
}

// Its text changes with every move of the mouse, and must not move the panel's edge.
QLabel* NewReading(const QString& name) {
    auto* label = new QLabel;
    label->setObjectName(name);
    label->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    // With the width ignored, the layout takes no account of how long the text is.
    label->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    return label;
}

// Without a colour the letters stay and only the values are left out, so the label keeps its
// number of lines.
QString ColorText(int model, std::optional<QRgb> color) {
    const QString letters = Options::LettersOf(model);
    // Read by the same index as the letters, so both lists must be equally long for every model.
    const QList<int> values = color ? Options::ValuesOf(model, *color) : QList<int>();
    QStringList lines;
    for (int i = 0; i < letters.size(); ++i)
        lines << letters[i] + u": "_s + (color ? QString::number(values[i]) : QString());
    return lines.join(u'\n');
}

std::array<QString, Options::kLines> StatusLines(const CVEMODoc& document, ToolId tool) {
    const QImage& picture = document.CurrentLayer().picture;
    // Each line is stored at its Line value, the index that also finds its check box in shown.
    std::array<QString, Options::kLines> lines;
    lines[Options::PixelSize] =
        u"处理中像素为:%1K"_s.arg(qint64(picture.width()) * picture.height() * picture.depth() / 1000);
    lines[Options::ColorFile] = document.iccProfile.isEmpty() ? u"无色彩文件"_s : u"带有色彩文件"_s;
    lines[Options::DocumentInfo] = u"宽%1长%2像素|Xdpi%3,Ydpi%4像素/英寸"_s.arg(picture.width())
                                       .arg(picture.height())
                                       .arg(PerInch(picture.dotsPerMeterX()))
                                       .arg(PerInch(picture.dotsPerMeterY()));
    lines[Options::MeasureScale] = u"1像素=1像素"_s;
    lines[Options::Efficiency] = u"约为0.1秒"_s;
    lines[Options::FreeMemory] = u"内存剩余：%1K"_s.arg(AvailableMemory() / 1000);
    lines[Options::ToolName] = ToolRowOf(tool).name;
    lines[Options::ToolHint] = ToolRowOf(tool).hint;
    return lines;
}

}  // namespace

CPropertyInfoPicInfoDlg::CPropertyInfoPicInfoDlg(CMainFrame& frame)
    : DocumentPage(frame),
      m_frame(frame),
      m_colors{NewReading(u"FirstColor"_s), NewReading(u"SecondColor"_s)},
      m_place{NewReading(u"PointerX"_s), NewReading(u"PointerY"_s)},
      m_status(NewReading(u"InfoStatus"_s)) {
    auto* options = new QPushButton(u"面板选项"_s);
    m_status->setWordWrap(true);
    QPalette faint = m_status->palette();
    faint.setColor(QPalette::WindowText, house::kFaintText);
    m_status->setPalette(faint);

    auto* colors = new QHBoxLayout;
    auto* place = new QHBoxLayout;
    for (QLabel* label : m_colors) colors->addWidget(label, 1);
    colors->addWidget(options, 0, Qt::AlignTop);
    for (QLabel* label : m_place) place->addWidget(label, 1);
    auto* column = new QVBoxLayout(this);
    column->addLayout(colors);
    column->addLayout(place);
    column->addWidget(m_status, 1);

    connect(options, &QPushButton::clicked, this, &CPropertyInfoPicInfoDlg::OnPanelOptions);
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, &CPropertyInfoPicInfoDlg::FollowPointer);
    connect(&frame.Tools(), &ToolSettings::ToolChanged, this, [this] { ShowSoon(); });
    // A view may already be active, and no signal would tell of it.
    FollowPointer();
}

void CPropertyInfoPicInfoDlg::FollowPointer() {
    // Without this, moves over the former view would still reach the page. Disconnecting an empty
    // or already ended connection does nothing.
    for (const auto& connection : m_following) disconnect(connection);
    // The old point belongs to another canvas and must not be read in the new document.
    m_pointer.reset();
    if (const CVEMOView* view = m_frame.ActiveView())
        m_following = {connect(view, &CVEMOView::PointerMoved, this,
                               [this](const CanvasEvent& at) { Point(at.canvas); }),
                       connect(view, &CVEMOView::PointerLeft, this, [this] { Point({}); })};
}

void CPropertyInfoPicInfoDlg::Point(std::optional<QPoint> canvas) {
    m_pointer = canvas;
    // The reading follows the mouse without waiting for the pause, but costs nothing while the
    // page is hidden.
    if (isVisible()) ShowPixel();
    ShowSoon();
}

void CPropertyInfoPicInfoDlg::ShowDocument(CVEMODoc* document) {
    ShowPixel();
    ShowInfoStatus(document);
}

// Takes the active document from the frame because it also runs on mouse moves, where no document
// is passed in.
void CPropertyInfoPicInfoDlg::ShowPixel() {
    std::optional<QRgb> color;
    QString x, y;
    if (const CVEMODoc* document = m_frame.ActiveDocument();
        document && m_pointer && document->CurrentRect().contains(*m_pointer)) {
        const QImage& picture = document->CurrentLayer().picture;
        // From canvas to layer coordinates: with the layer's corner at (40, 30), the point (50,
        // 35) is pixel (10, 5). The contains test comes first, since a point beside the layer has
        // no pixel to read.
        const QPoint pixel = *m_pointer - document->CurrentRect().topLeft();
        color = picture.pixel(pixel);
        // The two axes may have different resolutions, so each is converted with its own. The
        // format gives six decimals and no exponent.
        x = QString::number(m_options.UnitFromPixels(pixel.x(), PerInch(picture.dotsPerMeterX())), 'f');
        y = QString::number(m_options.UnitFromPixels(pixel.y(), PerInch(picture.dotsPerMeterY())), 'f');
    }
    for (size_t i = 0; i < m_colors.size(); ++i) m_colors[i]->setText(ColorText(m_options.models[i], color));
    m_place[0]->setText(u"真实X:"_s + x);
    m_place[1]->setText(u"真实Y:"_s + y);
}

void CPropertyInfoPicInfoDlg::ShowInfoStatus(const CVEMODoc* document) {
    if (!document) return m_status->clear();
    const auto lines = StatusLines(*document, m_frame.Tools().Current());
    QStringList shown;
    for (int line = 0; line < Options::kLines; ++line)
        if (m_options.shown[line]) shown << lines[line];
    m_status->setText(shown.join(u'\n'));
}

void CPropertyInfoPicInfoDlg::OnPanelOptions() {
    // New options change no document, so no signal would refresh the page; ShowDocument also
    // accepts that none is open.
    if (Ask(&m_frame, u"信息选项面板"_s, m_options)) ShowDocument(m_frame.ActiveDocument());
}
