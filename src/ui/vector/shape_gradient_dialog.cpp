#include "ui/vector/shape_gradient_dialog.h"

#include <QPushButton>
#include <QVBoxLayout>

#include "ui/widgets/bound_form.h"
#include "ui/widgets/gradient_ctrl.h"
#include "ui/widgets/gradient_template_dialog.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/radial_ctrl.h"

using namespace Qt::Literals::StringLiterals;

CShapeGradientSetDlg::CShapeGradientSetDlg(ShapeLook& look, Target target, std::function<void()> changed,
                                           QWidget* parent)
    : QDialog(parent),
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
    form->Add(strip);
    form->Follow([this, strip] {
        strip->GetGradient() = m_gradient;
        strip->update();
    });
    connect(strip, &CGradientCtrl::Changed, this, [this, strip] {
        m_gradient = strip->GetGradient();
        ApplyToShape();
    });
    const auto edit = [this, form] {
        CGradTemplateDlg::Edit(this, m_gradient, [form] { form->TellChanged(); });
    };
    connect(strip, &CGradientCtrl::PegEditWanted, this, edit);
    connect(strip, &CGradientCtrl::NewPegWanted, this, edit);
    auto* button = new QPushButton(u"编辑渐变…"_s);
    button->setAutoDefault(false);
    connect(button, &QPushButton::clicked, this, edit);
    form->Add(button);

    if (target == Fill) {
        auto* dial = new CRadialCtrl;
        connect(dial, &CRadialCtrl::Moved, this, [this, form](int angle) {
            m_bearing = angle;
            form->TellChanged();
        });
        form->Follow([this, dial] { dial->SetAngle(m_bearing); });
        for (QWidget* row : std::initializer_list<QWidget*>{
                 form->Add(u"方向"_s, dial), form->Number(u"角度"_s, m_bearing, 0, 359, u"°"_s)}) {
            row->setEnabled(look.gradientKind == ShapeLook::Linear);
            row->setToolTip(u"只对线性渐变起作用"_s);
        }
    }
    auto* column = new QVBoxLayout(this);
    column->addWidget(form);
    column->addWidget(OkCancel(this));
    column->setSizeConstraint(QLayout::SetFixedSize);
}

void CShapeGradientSetDlg::ApplyToShape() {
    (m_target == Fill ? m_look.fillGradient : m_look.outlineGradient) =
        std::make_shared<CGradient>(m_gradient);
    m_look.gradientAngle = (360 - m_bearing) % 360;
    m_changed();
}

void CShapeGradientSetDlg::reject() {
    m_look = m_before;
    m_changed();
    QDialog::reject();
}
