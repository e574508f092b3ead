/*
 * Builds a selection from the colours of clicked pixels and a tolerance. A press adds a pick,
 * dragging changes the colour of the last one, and Preview goes through the whole list again from
 * the selection that was there. A moved tolerance therefore counts for the earlier picks too.
 */
#include "ui/select/select_color_range_dialog.h"

#include <QButtonGroup>
#include <QHBoxLayout>
#include <QLabel>
#include <QRadioButton>
#include <QVBoxLayout>

#include "ui/canvas/view.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/field_row.h"
#include "ui/widgets/picture_view.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

CSelectColorRangeDlg::CSelectColorRangeDlg(CVEMOView& view)
    : SelectionDialog(u"色彩范围"_s, view),
      m_layer(view.GetDocument()->CurrentLayer().picture),
      m_picture(new PictureView),
      m_selected(new PictureView),
      m_tolerance(new ValueRow(u"颜色容差"_s, 0, 255, 40)),
      m_how(new QButtonGroup(this)) {
    auto* pictures = new QHBoxLayout;
    const auto add = [&](const QString& title, PictureView* view) {
        auto* column = new QVBoxLayout;
        column->addWidget(new QLabel(title));
        column->addWidget(view, 1);
        pictures->addLayout(column, 1);
        view->setMinimumSize(320, 240);
    };
    add(u"单击要选取的颜色"_s, m_picture);
    add(u"选区"_s, m_selected);
    m_picture->SetPicture(m_layer);
    m_picture->setCursor(Qt::CrossCursor);

    auto* ways = new QWidget;
    auto* row = new QHBoxLayout(ways);
    for (const auto& [text, how] :
         {std::pair(u"新选区"_s, Sample::New), std::pair(u"添加到选区"_s, Sample::Add),
          std::pair(u"从选区减去"_s, Sample::Remove)}) {
        auto* button = new QRadioButton(text);
        // The button's id is the Sample value itself, so that checkedId can be cast back.
        m_how->addButton(button, static_cast<int>(how));
        row->addWidget(button);
    }
    row->addStretch();
    m_how->button(static_cast<int>(Sample::New))->setChecked(true);

    Rows()->addLayout(pictures, 1);
    Rows()->addWidget(new FieldRow(u"取样"_s, ways));
    Rows()->addWidget(m_tolerance);

    connect(m_picture, &PictureView::Pressed, this, [this](QPoint pixel) {
        const auto how = static_cast<Sample>(m_how->checkedId());
        // A new selection drops the earlier picks, so a pick with Sample::New can only stand first
        // in the list. Preview relies on that.
        if (how == Sample::New) m_picks.clear();
        m_picks.push_back({0, how});
        PickAt(pixel);
    });
    connect(m_picture, &PictureView::Dragged, this, &CSelectColorRangeDlg::PickAt);
    connect(m_tolerance, &ValueRow::Moved, this, &CSelectColorRangeDlg::PreviewSoon);
    // Fills the second picture at once, before anything has been clicked.
    Preview();
}

// Needs a pick in the list, whose colour it replaces; a press adds one first, with 0 until the
// colour is read here.
void CSelectColorRangeDlg::PickAt(QPoint pixel) {
    m_picks.back().color = m_layer.pixel(pixel);
    PreviewSoon();
}

void CSelectColorRangeDlg::Preview() {
    const BusyCursor busy;
    // Adding and taking away begin with the selection that was there.
    const QRect layer = m_layer.rect();
    const bool fresh = !m_picks.empty() && m_picks.front().how == Sample::New;
    CMaskBitmap marks = fresh || !Before().IsValid() ? CMaskBitmap(layer) : Before().CopyRect(layer);
    // The order counts: a colour added and then taken away is left out, while the other way round
    // it stays in.
    for (const Pick& pick : m_picks)
        if (!MarkColorRange(marks, m_layer, pick.color, m_tolerance->Int(), pick.how))
            return Refuse(u"内存不够，创建选区失败"_s);
    m_selected->SetPicture(marks.Image());
    // Without a pick the second picture shows the selection that was there, and there is no reason
    // to give.
    if (m_picks.empty()) return Refuse({});
    CObjSelect selection;
    selection.CombineWith(marks, Combine::New);
    if (selection.IsValid())
        Try(selection);
    else
        Refuse(u"没有发现选区"_s);
}
