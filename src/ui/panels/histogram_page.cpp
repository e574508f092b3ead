/*
 * Keeps the level counts of the current layer's picture in m_levels and makes both the bars and
 * the labels from them, so a new channel or a mouse move never reads the picture again.
 * ShowDocument fills or empties m_levels, ChosenBars picks the counts of the chosen channel, and
 * ShowFigures and DrawHistogram work from that pick. The diagram has no class of its own: the page
 * filters its events to paint it and to learn which level the mouse points at.
 */
#include "ui/panels/histogram_page.h"

#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QMouseEvent>
#include <QPainter>
#include <algorithm>

#include "ui/look/style.h"
#include "ui/widgets/field_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The values are the rows of the channel box, so both must keep the same order.
enum Channel { All, Red, Green, Blue, Brightness };
// Indexes into m_figures, in the order in which the constructor creates the labels.
enum Figure { Mean, Deviation, Median, Pixels, Count, Level };
constexpr int kFiguresInColumn = 3;
constexpr int kLeastHeight = 48;

}  // namespace

CPropertyInfoHistoramDlg::CPropertyInfoHistoramDlg(CMainFrame& frame)
    : DocumentPage(frame), m_channel(new QComboBox), m_diagram(new QWidget) {
    m_channel->addItems({u"RGB"_s, u"红色"_s, u"绿色"_s, u"蓝色"_s, u"明度"_s});
    m_diagram->setObjectName(u"HistogramDiagram"_s);
    m_diagram->setMinimumHeight(kLeastHeight);
    m_diagram->setMouseTracking(true);
    m_diagram->installEventFilter(this);

    auto* figures = new QGridLayout;
    figures->setVerticalSpacing(0);
    figures->addWidget(new QLabel(u"图形实际作用区信息"_s), 0, 0, 1, 4);
    for (const QString& name :
         {u"亮度平均值"_s, u"标准偏差"_s, u"亮度中间值"_s, u"像素"_s, u"数量"_s, u"色阶"_s}) {
        // Fills downwards, three to a column, below the heading in row 0. Index 4 gets row 1 + 4 %
        // 3 = 2 and column 4 / 3 * 2 = 2, with its value in column 3.
        const int row = 1 + m_figures.size() % kFiguresInColumn,
                  column = m_figures.size() / kFiguresInColumn * 2;
        auto* value = m_figures.emplace_back(new QLabel);
        value->setObjectName(name);
        value->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
        figures->addWidget(new QLabel(name), row, column);
        figures->addWidget(value, row, column + 1);
    }
    figures->setColumnStretch(1, 1);
    figures->setColumnStretch(3, 2);
    auto* column = new QVBoxLayout(this);
    column->addWidget(new FieldRow(u"通道"_s, m_channel));
    column->addWidget(m_diagram, 1);
    column->addLayout(figures);

    connect(m_channel, &QComboBox::currentIndexChanged, this, [this] {
        ShowFigures();
        m_diagram->update();
    });
}

void CPropertyInfoHistoramDlg::ShowDocument(CVEMODoc* document) {
    m_levels.reset();
    if (document) m_levels = PictureLevels::Of(document->CurrentLayer().picture);
    ShowFigures();
    m_diagram->update();
}

// The pointers lead into m_levels, so the result must be used before ShowDocument changes it.
std::vector<CPropertyInfoHistoramDlg::Bars> CPropertyInfoHistoramDlg::ChosenBars() const {
    if (!m_levels) return {};
    const std::vector<Bars> bars = {{&m_levels->red, Qt::red},
                                    {&m_levels->green, Qt::green},
                                    {&m_levels->blue, Qt::blue},
                                    {&m_levels->brightness, Qt::black}};
    const int chosen = m_channel->currentIndex();
    // Blue is 3, so All takes the first three entries and leaves brightness out; Brightness is 4
    // and takes entry 3.
    return chosen == All ? std::vector(bars.begin(), bars.begin() + Blue) : std::vector{bars[chosen - Red]};
}

void CPropertyInfoHistoramDlg::ShowFigures() {
    for (QLabel* figure : m_figures) figure->clear();
    if (!m_levels) return;
    const LevelCounts& brightness = m_levels->brightness;
    m_figures[Mean]->setNum(brightness.Mean());
    m_figures[Deviation]->setNum(brightness.Deviation());
    m_figures[Median]->setNum(brightness.Median());
    m_figures[Pixels]->setText(QString::number(brightness.Total()));
    int lowest = 255, highest = 0;
    qint64 count = 0;
    // For RGB the range spans the three channels and the count is their sum: 5, 7 and 2 at the
    // pointed level give 14.
    for (const Bars& bars : ChosenBars()) {
        lowest = std::min(lowest, bars.levels->Lowest());
        highest = std::max(highest, bars.levels->Highest());
        // Without a pointed level, 0 only keeps the index valid; the sum is then not shown.
        count += bars.levels->counts[m_pointed.value_or(0)];
    }
    if (m_pointed) m_figures[Count]->setText(QString::number(count));
    m_figures[Level]->setText(m_pointed ? QString::number(*m_pointed) : u"%1~%2"_s.arg(lowest).arg(highest));
}

void CPropertyInfoHistoramDlg::DrawHistogram() {
    QPainter painter(m_diagram);
    painter.fillRect(m_diagram->rect(), house::kLine);
    const QRect area = m_diagram->rect().adjusted(1, 1, -1, -1);
    painter.fillRect(area, house::kField);
    const std::vector<Bars> chosen = ChosenBars();
    // Colours that lie over each other all stay visible.
    if (chosen.size() > 1) painter.setOpacity(0.5);
    for (const auto& [levels, color] : chosen) {
        const double scale = static_cast<double>(area.height()) / levels->DrawingScale();
        for (int x = 0; x < area.width(); ++x) {
            // Where a column stands for several levels it shows the highest.
            const int first = x * 256 / area.width(), end = std::max(first + 1, (x + 1) * 256 / area.width());
            // With 128 columns, column 10 covers levels 20 and 21. With 512, columns 10 and 11
            // both show level 5: the end is at least first + 1, so the range is never empty.
            const int count = *std::max_element(levels->counts.begin() + first, levels->counts.begin() + end);
            const int height = static_cast<int>(std::min<double>(area.height(), count * scale));
            painter.fillRect(area.left() + x, area.bottom() + 1 - height, 1, height, color);
        }
    }
}

bool CPropertyInfoHistoramDlg::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::Paint) {
        DrawHistogram();
    } else if (event->type() == QEvent::MouseMove) {
        const double x = static_cast<QMouseEvent*>(event)->position().x();
        // At a width of 171, x = 100 gives 100 * 255 / 170 = level 150. The clamp is for positions
        // outside the widget, which arrive while a button is held.
        m_pointed = std::clamp(qRound(x * 255 / std::max(1, m_diagram->width() - 1)), 0, 255);
        ShowFigures();
    } else if (event->type() == QEvent::Leave) {
        m_pointed.reset();
        ShowFigures();
    }
    return DocumentPage::eventFilter(watched, event);
}
