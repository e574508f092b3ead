#include "ui/widgets/gradient_template_dialog.h"

#include <QPushButton>
#include <QVBoxLayout>
#include <algorithm>

#include "core/picture/pixel_pass.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/gradient_ctrl.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kLinear = 0;
constexpr int kMostWaves = 150;
constexpr int kWidth = 420;

int OpacityOf(QRgb color) {
    return qAlpha(color) * 100 / 255;
}

// The editor keeps the method of a gradient without stops equal to its start's, so it never leaves one so.
bool IsUntouched(const CGradient& gradient) {
    return gradient.GetPegCount() == 0 && gradient.GetMethod() == kCosineMethod &&
           gradient.GetPeg(CGradient::kStartPeg).method == kLinear &&
           gradient.GetStartPegColour() == qRgb(0, 0, 0) && gradient.GetEndPegColour() == qRgb(255, 255, 255);
}

QPushButton* NewButton(const QString& text) {
    auto* button = new QPushButton(text);
    button->setAutoDefault(false);
    button->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    return button;
}

}  // namespace

CGradient GradientTemplate(float middle) {
    const QRgb red = qRgba(255, 0, 0, 255), green = qRgba(0, 255, 0, 180), blue = qRgba(0, 0, 255, 120);
    CGradient gradient;
    gradient.SetMethod(kLinear);
    gradient.AddPeg(red, 0, kLinear);
    gradient.AddPeg(green, middle, kLinear);
    gradient.AddPeg(blue, 1, kLinear);
    gradient.SetStartPeg(red, kLinear);
    gradient.SetEndPeg(blue, kLinear);
    return gradient;
}

void CGradTemplateDlg::Edit(QWidget* parent, CGradient& gradient, const std::function<void()>& changed,
                            float middle) {
    if (IsUntouched(gradient)) {
        gradient = GradientTemplate(middle);
        if (changed) changed();
    }
    CGradTemplateDlg(parent, gradient, changed).exec();
}

CGradTemplateDlg::CGradTemplateDlg(QWidget* parent, CGradient& gradient, const std::function<void()>& changed)
    : QDialog(parent),
      m_owners(gradient),
      m_changed(changed),
      m_control(new CGradientCtrl),
      m_form(new BoundForm) {
    setWindowTitle(u"渐变模板"_s);
    m_control->GetGradient() = gradient;
    m_control->SetPegSide(GradientBar::RightOrTop, false);
    m_control->SetPegSide(GradientBar::LeftOrBottom, true);
    m_control->SetTooltipTemplate(
        u"&SELPOS\n位置 &SELPOS  R &R G &G B &B\n起点 R &R G &G B &B\n终点 R &R G &G B &B\n双击添加色标点"_s);
    m_quantize = gradient.GetQuantization() != CGradient::kSmooth;
    if (m_quantize) m_steps = gradient.GetQuantization();

    m_form->Add(m_control);
    AddPegRows();
    AddNewPegRows();
    AddBandRows();
    auto* all = new QVBoxLayout(this);
    all->addWidget(m_form);
    all->addStrut(kWidth);
    all->addWidget(OkCancel(this));
    all->setSizeConstraint(QLayout::SetFixedSize);

    connect(m_form, &BoundForm::Changed, this, &CGradTemplateDlg::TakeRows);
    connect(m_control, &CGradientCtrl::SelectionChanged, this, &CGradTemplateDlg::OnPegSelChanged);
    connect(m_control, &CGradientCtrl::Changed, this, &CGradTemplateDlg::Publish);
    connect(m_control, &CGradientCtrl::NewPegWanted, this, &CGradTemplateDlg::OnPegCreate);
    connect(m_control, &CGradientCtrl::PegEditWanted, this, &CGradTemplateDlg::OnPegEditColour);
}

void CGradTemplateDlg::AddPegRows() {
    QStringList methods;
    for (const GradientMethod& method : GradientMethods()) methods << method.label;
    m_form->Heading(u"色标设置"_s);
    QWidget* const rows[] = {m_form->Color(u"当前原色"_s, m_color),
                             m_form->Number(u"不透明度"_s, m_opacity, 0, 100, u"%"_s),
                             m_form->List(u"渐变方式"_s, m_method, methods)};
    ValueRow* position = m_form->Number(u"当前位置"_s, m_position, 0, 1, 3);
    position->setEnabled(false);
    position->setToolTip(u"拖动色标点来改变它的位置"_s);
    QPushButton* remove = NewButton(u"删除色标点"_s);
    connect(remove, &QPushButton::clicked, m_control, &CGradientCtrl::DeleteSelected);
    m_form->Add(QString(), remove);
    m_form->Follow([=, this] {
        for (QWidget* row : rows) row->setEnabled(m_control->GetSelIndex() != CGradient::kNoPeg);
        remove->setEnabled(m_control->GetSelIndex() >= 0);
    });
}

void CGradTemplateDlg::AddNewPegRows() {
    m_form->Gap();
    m_form->Number(u"位置"_s, m_newPosition, 0, 1, 3);
    QPushButton* add = NewButton(u"添加色标点"_s);
    connect(add, &QPushButton::clicked, this, &CGradTemplateDlg::OnAddPeg);
    m_form->Add(QString(), add);
}

void CGradTemplateDlg::AddBandRows() {
    m_form->Gap();
    m_form->Check(u"量化"_s, m_quantize);
    ValueRow* steps = m_form->Number(u"数量"_s, m_steps, 0, CGradient::kMostSteps, u"个"_s);
    steps->setToolTip(u"最多300个"_s);
    m_form->Follow([=, this] { steps->setEnabled(m_quantize); });
    QWidget* const waves[] = {m_form->Check(u"波动数"_s, m_waves),
                              m_form->Number(u"数量"_s, m_waveCount, 0, kMostWaves, u"个"_s)};
    for (QWidget* row : waves) {
        row->setEnabled(false);
        row->setToolTip(u"波动数（最多150个）对渐变不起作用"_s);
    }
}

void CGradTemplateDlg::OnPegSelChanged() {
    if (m_control->GetSelIndex() != CGradient::kNoPeg) {
        const CPeg peg = m_control->GetSelPeg();
        m_color = peg.color;
        m_opacity = OpacityOf(peg.color);
        m_method = peg.method;
        m_position = peg.position;
    }
    m_form->Refresh();
}

// The new stop has the colour that is there already, so nothing looks different yet.
void CGradTemplateDlg::OnPegCreate(float position) {
    constexpr int kFine = 1024;
    CGradient& gradient = m_control->GetGradient();
    const QRgb color = gradient.BuildColourTable(kFine)[std::clamp(qRound(position * kFine), 0, kFine - 1)];
    m_control->SetSelIndex(gradient.AddPeg(color, position, m_method));
    Publish();
}

void CGradTemplateDlg::OnPegEditColour() {
    if (const auto color = CColorBoardDlg::Ask(this, m_color)) {
        m_color = *color;
        TakeRows();
    }
}

void CGradTemplateDlg::OnAddPeg() {
    const auto color = CColorBoardDlg::Ask(this, m_color | 0xff000000);
    if (!color) return;
    CGradient& gradient = m_control->GetGradient();
    const int method = gradient.HasPeg(1) ? gradient.GetPeg(1).method : m_method;
    m_control->SetSelIndex(gradient.AddPeg(*color, static_cast<float>(m_newPosition), method));
    Publish();
}

void CGradTemplateDlg::TakeRows() {
    CGradient& gradient = m_control->GetGradient();
    gradient.SetQuantization(m_quantize ? m_steps : CGradient::kSmooth);
    if (const int index = m_control->GetSelIndex(); index != CGradient::kNoPeg) {
        const CPeg peg = gradient.GetPeg(index);
        gradient.SetPeg(index, WithAlphaOf(m_color, peg.color), peg.position, m_method);
        // Only an opacity that was changed is stored, and so that it reads the same again.
        if (m_opacity != OpacityOf(peg.color))
            gradient.SetPegMethodAndAlpha(index, m_method, (m_opacity * 255 + 99) / 100);
    }
    Publish();
}

void CGradTemplateDlg::Publish() {
    CGradient& gradient = m_control->GetGradient();
    gradient.SetMethod(gradient.GetPeg(CGradient::kStartPeg).method);
    m_control->update();
    OnPegSelChanged();
    m_owners = gradient;
    if (m_changed) m_changed();
}
