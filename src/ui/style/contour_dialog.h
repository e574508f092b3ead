#pragma once

#include <QDialog>
#include <functional>

#include "core/style/contour.h"
#include "ui/widgets/curve_box.h"

class QAbstractButton;
class QLayout;

// The editor of an effect's contour. It works on the owner's contour itself and tells of every finished
// change; 取消 puts back the one that it was opened with.
class CContourDlg : public QDialog {
  public:
    CContourDlg(QWidget* parent, const QString& effect, Contour& contour,
                const std::function<void()>& changed);

    void reject() override;

  private:
    QLayout* NewButtons();
    QLayout* NewReadouts();
    void ShowContour();
    void SetHand(CurveBox::Hand hand);
    void HandOver();
    void OnSaveCurve();
    void OnLoadCurve();

    Contour& m_contour;
    const Contour m_before;
    const std::function<void()> m_changed;
    CurveBox* m_box;
    QAbstractButton* m_free = nullptr;
    QAbstractButton* m_curve = nullptr;
    QAbstractButton* m_blackPoint = nullptr;
    QAbstractButton* m_whitePoint = nullptr;
};
