#pragma once

#include <QDialog>

// Asked before a document closes. 取消, Escape and the window's own close button keep it open.
class CSaveQueryDlg : public QDialog {
    Q_OBJECT

  public:
    enum Answer { KeepOpen, SaveFirst, CloseUnsaved };

    CSaveQueryDlg(QWidget* parent, const QString& title);
    Answer Ask() { return static_cast<Answer>(exec()); }
};
