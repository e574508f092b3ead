#pragma once

#include <QDialog>
#include <QTimer>

#include "core/document/document.h"

class CVEMOView;
class QLabel;
class QPushButton;
class QVBoxLayout;

// What the dialogs of the menu 选择 have in common: they try changes on the selection of the current layer,
// which shows them on the canvas, and 取消 puts the selection back.
class SelectionDialog : public QDialog {
    Q_OBJECT

  public:
    void done(int result) override;
    void setVisible(bool visible) override;

  protected:
    SelectionDialog(const QString& title, CVEMOView& view);

    QVBoxLayout* Rows() const { return m_rows; }
    CVEMOView& View() const { return m_view; }
    // The selection that the dialog began with.
    const CObjSelect& Before() const { return m_before; }

    // Works the change out and ends with Try or Refuse.
    virtual void Preview() {}
    // Calls Preview once whatever the user is doing leaves time for it.
    void PreviewSoon() { m_soon.start(); }
    void Try(const CObjSelect& selection);
    // Nothing to agree to: says why and puts the selection back.
    void Refuse(const QString& reason);
    // A line beside the buttons.
    void Say(const QString& text);

    // The part of the canvas that the dialog should not hide: the selection.
    virtual QRect KeepFree() const;

    void showEvent(QShowEvent* event) override;

  private:
    void Show(const CObjSelect& selection);

    CVEMOView& m_view;
    CVEMODoc& m_document;
    CLayerImage* m_layer;
    CObjSelect m_before;
    QTimer m_soon;
    QVBoxLayout* m_rows;
    QLabel* m_text;
    QPushButton* m_ok;
};
