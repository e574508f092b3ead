/*
 * Edits a contour through a CurveBox, with buttons for what the mouse does there and a readout of
 * the position. ShowContour carries the contour into the box and HandOver carries it back after a
 * finished change; that and loading tell the owner through m_changed. The owner's contour thus
 * changes while the dialog is open, and reject restores the copy made at the start.
 */
#include "ui/style/contour_dialog.h"

#include <QBoxLayout>
#include <QLabel>
#include <QMessageBox>
#include <QPushButton>

#include "ui/look/style.h"
#include "ui/widgets/file_dialog_ex.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;
using Hand = CurveBox::Hand;

namespace {

// Empty when none was chosen.
QString AskCurveFile(QWidget* parent, CFileDialogEx::Kind kind, const QString& title) {
    CFileDialogEx dialog(kind, title, {u"CurvePoints (*.cpt)"_s}, parent);
    dialog.selectFile(u"Untitled.cpt"_s);
    return dialog.exec() ? dialog.Path() : QString();
}

}  // namespace

CContourDlg::CContourDlg(QWidget* parent, const QString& effect, Contour& contour,
                         const std::function<void()>& changed)
    : QDialog(parent), m_contour(contour), m_before(contour), m_changed(changed), m_box(new CurveBox) {
    setWindowTitle(u"等高线(%1)"_s.arg(effect));
    auto* upper = new QHBoxLayout;
    upper->addWidget(m_box);
    upper->addLayout(NewButtons());
    auto* all = new QVBoxLayout(this);
    all->addLayout(upper);
    all->addLayout(NewReadouts());
    all->addWidget(OkCancel(this));
    all->setSizeConstraint(QLayout::SetFixedSize);
    connect(m_box, &CurveBox::Finished, this, &CContourDlg::HandOver);
    // Comes last, since SetHand checks the four buttons that NewButtons creates.
    ShowContour();
}

QLayout* CContourDlg::NewButtons() {
    auto* column = new QVBoxLayout;
    const auto add = [&](const QString& text, const QString& tip, const std::function<void(bool)>& clicked) {
        auto* button = new QPushButton(text);
        // In a dialog a push button would otherwise take the Enter key while it has the focus.
        button->setAutoDefault(false);
        button->setToolTip(tip);
        connect(button, &QPushButton::clicked, this, clicked);
        column->addWidget(button);
        return button;
    };
    // Each is let go by a second click.
    const auto addHand = [&](const QString& text, const QString& tip, Hand hand, Hand otherwise) {
        // Qt has already toggled the button when clicked comes, so `on` is its new state: a second
        // click on 黑场 gives false and goes back to Points.
        QPushButton* button = add(text, tip, [=, this](bool on) { SetHand(on ? hand : otherwise); });
        button->setCheckable(true);
        return button;
    };
    m_curve = addHand(u"曲线"_s, u"点击曲线添加控制点，拖动它，右键删除"_s, Hand::Points, Hand::Draw);
    m_free = addHand(u"自由"_s, u"直接画出曲线"_s, Hand::Draw, Hand::Points);
    column->addSpacing(house::kGap);
    m_blackPoint = addHand(u"黑场"_s, u"设置黑场：点击曲线的起点应在的位置"_s, Hand::Start, Hand::Points);
    add(u"灰场"_s, u"灰点对等高线不起作用"_s, [](bool) {})->setEnabled(false);
    m_whitePoint = addHand(u"白场"_s, u"设置白场：点击曲线的终点应在的位置"_s, Hand::End, Hand::Points);
    add(u"自动"_s, u"“自动”对等高线不起作用"_s, [](bool) {})->setEnabled(false);
    column->addStretch();
    add(u"存储"_s, u"把控制点存为文件；自由画出的曲线不存入"_s, [this](bool) { OnSaveCurve(); });
    add(u"载入"_s, u"从文件读取控制点"_s, [this](bool) { OnLoadCurve(); });
    return column;
}

QLayout* CContourDlg::NewReadouts() {
    auto* input = new QLabel;
    auto* output = new QLabel;
    auto* row = new QHBoxLayout;
    row->addWidget(new QLabel(u"输入："_s));
    row->addWidget(input);
    row->addWidget(new QLabel(u"输出："_s));
    row->addWidget(output, 1);
    // Room for five digits, so that the output does not shift as the input changes its length.
    input->setFixedWidth(fontMetrics().horizontalAdvance(u"00000"_s));
    connect(m_box, &CurveBox::Pointed, this, [=](int in, int out) {
        input->setNum(in);
        output->setNum(out);
    });
    for (QLabel* readout : {input, output}) connect(m_box, &CurveBox::PointedAway, readout, &QLabel::clear);
    return row;
}

void CContourDlg::ShowContour() {
    m_box->SetCurve(m_contour.curve, m_contour.selected);
    // A drawn curve is not given by its points, so its table is set as well, after them.
    if (m_contour.drawn) m_box->SetDrawnTable(m_contour.table);
    SetHand(m_contour.drawn ? Hand::Draw : Hand::Points);
}

// Brings the box and the four buttons into line. setChecked does not emit clicked, so this does
// not call itself again. 曲线 is checked for Start and End as well, that is for each hand but Draw.
void CContourDlg::SetHand(Hand hand) {
    m_box->SetHand(hand);
    m_free->setChecked(hand == Hand::Draw);
    m_curve->setChecked(hand != Hand::Draw);
    m_blackPoint->setChecked(hand == Hand::Start);
    m_whitePoint->setChecked(hand == Hand::End);
}

void CContourDlg::HandOver() {
    m_contour = {m_box->Curve(), m_box->SelectedPoint(), m_box->Table(), m_box->IsDrawn()};
    m_changed();
}

void CContourDlg::OnSaveCurve() {
    if (m_box->IsDrawn()) {
        QMessageBox::information(this, windowTitle(), u"自由画出的曲线不能存储，只能存储控制点。"_s);
        return;
    }
    const QString path = AskCurveFile(this, CFileDialogEx::Save, u"存储等高线"_s);
    if (path.isEmpty()) return;
    if (const Status status = SaveCurveFile(path, m_contour); !status)
        QMessageBox::warning(this, windowTitle(), status.Reason());
}

void CContourDlg::OnLoadCurve() {
    const QString path = AskCurveFile(this, CFileDialogEx::Open, u"载入等高线"_s);
    if (path.isEmpty()) return;
    const Result<Contour> loaded = LoadCurveFile(path);
    // A file that cannot be read leaves the contour and the box as they were.
    if (!loaded) {
        QMessageBox::warning(this, windowTitle(), loaded.Reason());
        return;
    }
    m_contour = *loaded;
    ShowContour();
    m_changed();
}

// QDialog also comes here for Esc and the close button, so those undo the edits as well. The owner
// is told after the contour is back and before the dialog closes.
void CContourDlg::reject() {
    m_contour = m_before;
    m_changed();
    QDialog::reject();
}
