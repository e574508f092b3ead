/*
 * Lets a form edit a copy of a gradient, which the strip control holds, and copies it back to the
 * owner's after each pass. ReadPeg loads the selected stop into the fields, the form's rows change
 * them, and TakeRows writes them into the copy and then over the owner's gradient. So whatever
 * changes the selection or a stop has to call ReadPeg before it tells the form, or the values of
 * the former stop would land on the new one. The owner's gradient is held by reference and must
 * outlive these rows.
 */
#include "ui/widgets/gradient_rows.h"

#include <QLabel>
#include <QPushButton>

#include "ui/widgets/bound_form.h"
#include "ui/widgets/button_rows.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/gradient_ctrl.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kMostWaves = 150;

// Rounded both ways, so that an opacity reads the same again.
int OpacityOf(QRgb color) {
    return (qAlpha(color) * 100 + 127) / 255;
}

// 50 % gives alpha (12750 + 50) / 100 = 128, and OpacityOf reads that as 12927 / 255 = 50 again.
// Alpha 127 reads as 50 too, so going from alpha to opacity and back can shift it.
QRgb WithOpacity(QRgb color, int opacity) {
    return qRgba(qRed(color), qGreen(color), qBlue(color), (opacity * 255 + 50) / 100);
}

}  // namespace

QString GradientTooltips(const QString& stop) {
    return u"&SELPOS\n位置 &SELPOS  R &R G &G B &B\n起点 R &R G &G B &B\n终点 R &R G &G B &B\n双击添加"_s +
           stop;
}

GradientRows::GradientRows(BoundForm& form, CGradient& gradient, const QString& stop, StopOpacity opacity)
    : QObject(&form), m_form(form), m_owners(gradient), m_control(new CGradientCtrl) {
    m_control->SetPegSide(GradientBar::RightOrTop, false);
    m_control->SetPegSide(GradientBar::LeftOrBottom, true);
    m_control->SetTooltipTemplate(GradientTooltips(stop));
    m_control->GetGradient() = gradient;
    // Has to be read before TakeRows can run, which writes both fields back into the gradient. A
    // smooth one leaves m_steps at its default, ready for when the box is ticked.
    m_quantize = gradient.GetQuantization() != CGradient::kSmooth;
    if (m_quantize) m_steps = gradient.GetQuantization();

    form.Add(m_control);
    form.Add(new QLabel(u"（右击%1=修改颜色，左双击颜色条=添加%1）"_s.arg(stop)));
    form.Follow([this] { TakeRows(); });
    AddPegRows(stop, opacity);
    AddButtons(stop);
    AddBandRows();

    // Choosing a stop changes no gradient, so the form is only refreshed; Changed below goes
    // through TellChanged.
    connect(m_control, &CGradientCtrl::SelectionChanged, this, [this] {
        ReadPeg();
        m_form.Refresh();
    });
    connect(m_control, &CGradientCtrl::Changed, this, [this] {
        ReadPeg();
        m_form.TellChanged();
    });
    connect(m_control, &CGradientCtrl::NewPegWanted, this, &GradientRows::OnPegCreate);
    connect(m_control, &CGradientCtrl::PegEditWanted, this, &GradientRows::OnPegEditColour);
}

// With nothing selected, TakeRows leaves the stops of the new gradient alone; a selection kept
// from the old one would get the old colour and method.
void GradientRows::Replace(const CGradient& gradient) {
    m_control->GetGradient() = gradient;
    m_control->SetSelIndex(CGradient::kNoPeg);
    m_quantize = gradient.GetQuantization() != CGradient::kSmooth;
    if (m_quantize) m_steps = gradient.GetQuantization();
    m_form.TellChanged();
}

void GradientRows::AddPegRows(const QString& stop, StopOpacity opacity) {
    QStringList methods;
    for (const GradientMethod& method : GradientMethods()) methods << method.label;
    m_form.Heading(u"色标设置"_s);
    QWidget* const rows[] = {m_form.Color(u"当前原色"_s, m_color),
                             m_form.Number(u"不透明度"_s, m_opacity, 0, 100, u"%"_s),
                             m_form.List(u"渐变方式"_s, m_method, methods)};
    ValueRow* position = m_form.Number(u"当前位置"_s, m_position, 0, 1, 3);
    EnableIfRead(position, false, u"拖动%1来改变它的位置"_s.arg(stop));
    // Runs later than this method, so the row pointers and the text are captured by copy. Start
    // and end count as selected here. The Unread case comes after the loop because it must
    // override what the loop did to the opacity row.
    m_form.Follow([=, this] {
        const bool selected = m_control->GetSelIndex() != CGradient::kNoPeg;
        for (QWidget* row : rows) EnableIfRead(row, selected, u"先在颜色条下选中一个"_s + stop);
        if (opacity == StopOpacity::Unread)
            EnableIfRead(rows[1], false, u"%1的不透明度对这个渐变不起作用"_s.arg(stop));
    });
}

void GradientRows::AddButtons(const QString& stop) {
    m_form.Number(u"位置"_s, m_newPosition, 0, 1, 3)->setToolTip(u"“添加%1”把它放在这里"_s.arg(stop));
    QPushButton* add = NewButton(u"添加"_s + stop, [this] { OnAddPeg(); });
    QPushButton* remove = NewButton(u"删除"_s + stop, [this] { m_control->DeleteSelected(); });
    AddSideBySide(m_form, QString(), {add, remove});
    // Stricter than the rows of the selected stop: DeleteSelected does nothing for the start and
    // the end, so an index of 0 or more is needed.
    m_form.Follow(
        [=, this] { EnableIfRead(remove, m_control->GetSelIndex() >= 0, u"先在颜色条下选中一个"_s + stop); });
}

void GradientRows::AddBandRows() {
    m_form.Check(u"量化"_s, m_quantize)->layout()->addWidget(new QLabel(u"最多300个"_s));
    ValueRow* steps = m_form.Number(u"数量"_s, m_steps, 1, CGradient::kMostSteps, u"个"_s);
    m_form.Follow([=, this] { EnableIfRead(steps, m_quantize, u"只在“量化”时起作用"_s); });
    QWidget* const waves[] = {m_form.Check(u"波动数"_s, m_waves),
                              m_form.Number(u"数量"_s, m_waveCount, 1, kMostWaves, u"个"_s)};
    waves[0]->layout()->addWidget(new QLabel(u"最多150个"_s));
    for (QWidget* row : waves) EnableIfRead(row, false, u"波动数对渐变不起作用"_s);
}

// With nothing selected the fields keep their last values, and a stop added by double click takes
// its method from them.
void GradientRows::ReadPeg() {
    if (m_control->GetSelIndex() == CGradient::kNoPeg) return;
    const CPeg peg = m_control->GetSelPeg();
    m_color = peg.color;
    m_opacity = OpacityOf(peg.color);
    m_method = peg.method;
    m_position = peg.position;
}

// The position is taken from the gradient and not from m_position, since that row only displays
// it. While quantizing is off, m_steps keeps its number for the next time.
void GradientRows::TakeRows() {
    CGradient& gradient = m_control->GetGradient();
    gradient.SetQuantization(m_quantize ? m_steps : CGradient::kSmooth);
    if (const int index = m_control->GetSelIndex(); index != CGradient::kNoPeg) {
        // An alpha between two opacities stays until the opacity is changed.
        if (m_opacity != OpacityOf(m_color)) m_color = WithOpacity(m_color, m_opacity);
        const CPeg peg = gradient.GetPeg(index);
        if (peg.color != m_color || peg.method != m_method) {
            gradient.SetPeg(index, m_color, peg.position, m_method);
            // Without stops the gradient's own method leads from the start to the end.
            if (index == CGradient::kStartPeg) gradient.SetMethod(m_method);
        }
    }
    m_control->update();
    m_owners = gradient;
}

// SetSelIndex emits no signal, so the fields are read here by hand, before TellChanged.
void GradientRows::AddPeg(QRgb color, float position, int method) {
    m_control->SetSelIndex(m_control->GetGradient().AddPeg(color, position, method));
    ReadPeg();
    m_form.TellChanged();
}

// The new stop has the colour that is there already, so nothing looks different yet.
void GradientRows::OnPegCreate(float position) {
    AddPeg(m_control->GetGradient().ColourSeenAt(position), position, m_method);
}

// The opacity row wins over the alpha of the chosen colour: if the two read differently, TakeRows
// puts m_opacity back.
void GradientRows::OnPegEditColour() {
    if (const auto color = CColorBoardDlg::Ask(m_form.window(), m_color)) {
        m_color = *color;
        m_form.TellChanged();
    }
}

void GradientRows::OnAddPeg() {
    const auto color = CColorBoardDlg::Ask(m_form.window(), m_color);
    if (!color) return;
    const CGradient& gradient = m_control->GetGradient();
    // Peg 1, if there is one, gives the new stop its method; otherwise the method row does.
    AddPeg(WithOpacity(*color, m_opacity), static_cast<float>(m_newPosition),
           gradient.HasPeg(1) ? gradient.GetPeg(1).method : m_method);
}
