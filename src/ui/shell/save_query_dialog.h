#pragma once

#include <QDialog>

// Asked before a document closes. 取消, Escape and the window's own close button keep it open. `loss` is what
// will be gone even when it is saved; mostly it is empty.
class CSaveQueryDlg : public QDialog {
    Q_OBJECT

  public:
    enum Answer { KeepOpen, SaveFirst, CloseUnsaved };

    CSaveQueryDlg(QWidget* parent, const QString& title, const QString& loss);
    Answer Ask() { return static_cast<Answer>(exec()); }
};
