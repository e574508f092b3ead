#pragma once

#include <QFileDialog>

// The program's dialog for choosing a file to open or to save: places at the side, the folder of last time,
// and a question before a file is replaced. Dialogs with something of their own to show derive from it.
class CFileDialogEx : public QFileDialog {
    Q_OBJECT

  public:
    enum Kind { Open, Save };

    // `filters` are rows like "PNG 图像 (*.png)"; a name typed without an extension gets that of the chosen
    // row.
    CFileDialogEx(Kind kind, const QString& title, const QStringList& filters = {},
                  QWidget* parent = nullptr);

    QString Path() const;     // empty when nothing was chosen
    int FilterIndex() const;  // row of the chosen filter
    void SetFilterIndex(int row);

  protected:
    // Puts a panel of the dialog's own beside the list of files.
    void AddPanel(QWidget* panel);
};
