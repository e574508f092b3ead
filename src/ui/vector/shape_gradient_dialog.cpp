/*
 * Edits a working copy of one gradient, and for a filling also its direction, and writes each
 * change into the caller's look at once. The strip, the colour board and the template dialog all
 * change m_gradient; ApplyToShape then puts it into the look and calls `changed`. The look is held
 * by reference and must outlive the dialog.
 */
#include "ui/vector/shape_gradient_dialog.h"

#include <QPushButton>
#include <QVBoxLayout>

#include "ui/widgets/bound_form.h"
#include "ui/widgets/button_rows.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/dial_row.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/gradient_ctrl.h"
#include "ui/widgets/gradient_template_dialog.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

// The chosen gradient is dereferenced here, so it must not be null. Angle and bearing turn in
// opposite ways: an angle of 90 becomes the bearing 270, and the remainder keeps 0 at 0 instead of
// 360, which the number row does not allow.
CShapeGradientSetDlg::CShapeGradientSetDlg(ShapeLook& look, Target target, std::function<void()> changed,
                                           QWidget* parent)
    : QDialog(parent, Qt::Tool),
      m_look(look),
      m_before(look),
      m_target(target),
      m_changed(std::move(changed)),
      m_gradient(*(target == Fill ? look.fillGradient : look.outlineGradient)),
      m_bearing((360 - look.gradientAngle) % 360) {
    setWindowTitle(target == Fill ? u"填充渐变"_s : u"轮廓渐变"_s);
    auto* form = new BoundForm;
    connect(form, &BoundForm::Changed, this, &CShapeGradientSetDlg::ApplyToShape);

    auto* strip = new CGradientCtrl;
    strip->setMinimumWidth(300);
    strip->SetTooltipTemplate(GradientTooltips(u"色标点"_s));
    form->Add(strip);
    form->Follow([this, strip] {
        strip->GetGradient() = m_gradient;
        strip->update();
    });
    connect(strip, &CGradientCtrl::Changed, this, [this, strip] {
        m_gradient = strip->GetGradient();
        ApplyToShape();
    });
    connect(strip, &CGradientCtrl::NewPegWanted, this, [this, form, strip](float position) {
        const int added = m_gradient.Split(position);
        // The index belongs to the gradient after the split, so the change is told before the new
        // peg is selected.
        form->TellChanged();
        strip->SetSelIndex(added);
    });
    connect(strip, &CGradientCtrl::PegEditWanted, this, [this, form](int index) {
        const CPeg peg = m_gradient.GetPeg(index);
        const auto color = CColorBoardDlg::Ask(this, peg.color);
        if (!color) return;
        m_gradient.SetPeg(index, *color, peg.position, peg.method);
        form->TellChanged();
    });

    // Outlines and the other kinds of filling tell the template dialog that the opacity of stops
    // is not read.
    const bool seeThrough =
        target == Fill && (look.gradientKind == ShapeLook::Linear || look.gradientKind == ShapeLook::Polygon);
    const auto edit = [this, form, opacity = seeThrough ? StopOpacity::Read : StopOpacity::Unread] {
        CGradTemplateDlg::Edit(
            this, m_gradient, [form] { form->TellChanged(); }, opacity);
    };
    form->Add(NewButton(u"编辑渐变…"_s, edit));

    if (target == Fill) {
        QWidget* const rows[] = {AddDialRow(*form, u"方向"_s, m_bearing),
                                 form->Number(u"角度"_s, m_bearing, 0, 359, u"°"_s)};
        for (QWidget* row : rows)
            EnableIfRead(row, look.gradientKind == ShapeLook::Linear, u"只对线性渐变起作用"_s);
    }
    auto* column = new QVBoxLayout(this);
    column->addWidget(form);
    column->addWidget(OkCancel(this));
    column->setSizeConstraint(QLayout::SetFixedSize);
}

// Makes a new gradient object each time rather than changing the old one. m_before and other looks
// may share the old one, and reject() could not bring it back if it were altered in place.
void CShapeGradientSetDlg::ApplyToShape() {
    (m_target == Fill ? m_look.fillGradient : m_look.outlineGradient) =
        std::make_shared<CGradient>(m_gradient);
    m_look.gradientAngle = (360 - m_bearing) % 360;
    m_changed();
}

void CShapeGradientSetDlg::reject() {
    // Restored before the call, so that `changed` already finds the old look.
    m_look = m_before;
    m_changed();
    QDialog::reject();
}
