/*
 * Each move of a row asks for a delayed preview, and Preview cuts the net from the selection the
 * dialog began with, so no attempt builds on the one before.
 */
#include "ui/select/select_web_dialog.h"

#include <QVBoxLayout>

#include "core/select/web.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

CSelectWebDlg::CSelectWebDlg(CVEMOView& view)
    : SelectionDialog(u"网状选区"_s, view),
      m_width(new ValueRow(u"网格宽度"_s, 2, 200, 20, u"像素"_s)),
      m_height(new ValueRow(u"网格高度"_s, 2, 200, 20, u"像素"_s)),
      m_line(new ValueRow(u"线条粗细"_s, 1, 50, 4, u"像素"_s)) {
    for (ValueRow* row : {m_width, m_height, m_line}) {
        Rows()->addWidget(row);
        connect(row, &ValueRow::Moved, this, &CSelectWebDlg::PreviewSoon);
    }
    // Shows a net for the starting values. The timer fires after the constructor has ended, so the
    // virtual Preview reaches this class.
    PreviewSoon();
}

void CSelectWebDlg::Preview() {
    const BusyCursor busy;
    CObjSelect selection = Before();
    SelectWeb(selection, {m_width->Int(), m_height->Int()}, m_line->Int());
    if (selection.IsValid())
        Try(selection);
    else
        Refuse(u"选区宽度或者长度太小，无法完成修改"_s);
}
