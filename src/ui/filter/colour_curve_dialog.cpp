/*
 * Lets the user shape one curve in a CurveBox and hands back its trace. Three exclusive buttons
 * choose which part of the curve the mouse works on, and after an end has been placed the choice
 * returns to the middle points. The caller reads CurveTrace once the dialog is accepted.
 */
#include "ui/filter/colour_curve_dialog.h"

#include <QHBoxLayout>
#include <QPushButton>

#include "ui/widgets/curve_box.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Leaves the same margin after kCurveEnd as before kCurveStart, which puts kSide / 2 halfway along
// the line.
constexpr int kSide = kCurveStart + kCurveEnd;

ControlCurve Straight() {
    return ControlCurve({{kCurveStart, kCurveStart}, {kSide / 2, kSide / 2}, {kCurveEnd, kCurveEnd}});
}

}  // namespace

CRProperty_Filter_Flat_HCurve::CRProperty_Filter_Flat_HCurve(const QString& title, QWidget* parent)
    : QDialog(parent), m_box(new CurveBox(kSide)) {
    setWindowTitle(title);
    m_box->ShowRamps(false);
    m_box->SetCurve(Straight());

    auto* hands = new QHBoxLayout;
    const auto addHand = [&](const QString& text, CurveBox::Hand hand) {
        auto* button = new QPushButton(text);
        button->setCheckable(true);
        button->setAutoExclusive(true);
        // Otherwise the Enter key could press one of these buttons instead of OK.
        button->setAutoDefault(false);
        connect(button, &QPushButton::clicked, m_box, [this, hand] { m_box->SetHand(hand); });
        hands->addWidget(button);
        return button;
    };
    addHand(u"起点"_s, CurveBox::Hand::Start);
    QPushButton* middle = addHand(u"中间点"_s, CurveBox::Hand::Points);
    addHand(u"终点"_s, CurveBox::Hand::End);
    middle->setChecked(true);
    // An end is placed with one click.
    connect(m_box, &CurveBox::Finished, middle, [this, middle] {
        // click() also emits clicked, which sets the hand in the box; setChecked would move the
        // button alone.
        if (m_box->GetHand() != CurveBox::Hand::Points) middle->click();
    });

    auto* all = new QVBoxLayout(this);
    all->addWidget(m_box);
    all->addLayout(hands);
    all->addWidget(OkCancel(this));
    all->setSizeConstraint(QLayout::SetFixedSize);
}

FilterCurve CRProperty_Filter_Flat_HCurve::CurveTrace() const {
    // An untouched line gives an empty curve, which the colour page takes as having none. The
    // comparison is of control points, so a line moved back to exactly these three points counts
    // as straight too.
    return m_box->Curve().Points() == Straight().Points() ? FilterCurve() : m_box->Curve().Trace();
}
