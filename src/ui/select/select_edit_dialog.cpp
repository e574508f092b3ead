/*
 * Changes a selection by one number, in a way chosen from a table by the mode. The table gives the
 * dialog its title, its label and its function. Preview applies that function to a new copy of the
 * selection that was there, so that moving the value from 5 to 6 changes by 6, not by 11.
 */
#include "ui/select/select_edit_dialog.h"

#include <QVBoxLayout>

#include "ui/canvas/view.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// These changes leave a selection alone when it is too small for them.
template <class... Layer>
Status MoveEdges(CObjSelect& selection, void (CObjSelect::*change)(int, const Layer&...), int value,
                 const Layer&... layer) {
    // The change itself returns nothing, so its success is read from the picture before and after.
    const QImage before = selection.Image();
    (selection.*change)(value, layer...);
    // Zero is meant to change nothing and counts as done. With 5, an unchanged picture or a
    // selection that is gone counts as too small.
    if (value == 0 || (selection.IsValid() && selection.Image() != before)) return {};
    return Status::Failed(u"选区宽度或者长度太小，无法完成修改"_s);
}

struct ModeRow {
    QString title;
    QString label;
    // Contracting has no function of its own: a value of 5 reaches Expand as -5. The rows must
    // keep the order of the enum, whose value is the index.
    Status (*change)(CObjSelect& selection, int value, const QRect& layer);
};

// By CSelectEditDlg::Mode.
const ModeRow kModes[] = {
    {u"边界"_s, u"宽度"_s,
     [](CObjSelect& s, int v, const QRect&) { return MoveEdges(s, &CObjSelect::MakeBorder, v); }},
    {u"平滑"_s, u"取样半径"_s, [](CObjSelect& s, int v, const QRect& layer) { return s.Smooth(v, layer); }},
    {u"扩展"_s, u"扩展量"_s,
     [](CObjSelect& s, int v, const QRect& layer) { return MoveEdges(s, &CObjSelect::Expand, v, layer); }},
    {u"收缩"_s, u"收缩量"_s,
     [](CObjSelect& s, int v, const QRect& layer) { return MoveEdges(s, &CObjSelect::Expand, -v, layer); }},
    {u"羽化"_s, u"羽化半径"_s, [](CObjSelect& s, int v, const QRect& layer) { return s.Feather(v, layer); }},
};

}  // namespace

CSelectEditDlg::CSelectEditDlg(Mode mode, CVEMOView& view)
    : SelectionDialog(kModes[mode].title, view),
      m_mode(mode),
      m_value(new ValueRow(kModes[mode].label, 0, 200, 5, u"像素"_s)) {
    Rows()->addWidget(m_value);
    connect(m_value, &ValueRow::Moved, this, &CSelectEditDlg::PreviewSoon);
    // Shows the effect of the starting value, 5, before the user has moved anything.
    PreviewSoon();
}

void CSelectEditDlg::Preview() {
    const BusyCursor busy;
    CObjSelect selection = Before();
    const QRect layer = View().GetDocument()->CurrentLayer().Bounds();
    if (const Status status = kModes[m_mode].change(selection, m_value->Int(), layer))
        Try(selection);
    else
        Refuse(status.Reason());
}
