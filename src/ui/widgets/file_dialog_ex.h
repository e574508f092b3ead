#pragma once

#include <QFileDialog>

class QLineEdit;

// The program's dialog for choosing a file to open or to save: places at the side, the folder of last time,
// and a question before a file is replaced. Dialogs with something of their own to show derive from it.
class CFileDialogEx : public QFileDialog {
    Q_OBJECT

  public:
    enum Kind { Open, Save };

    // `filters` are rows like "PNG 图像 (*.png)".
    CFileDialogEx(Kind kind, const QString& title, const QStringList& filters = {},
                  QWidget* parent = nullptr);

    QString Path() const;     // empty when nothing was chosen
    int FilterIndex() const;  // row of the chosen filter
    // The name to save under stays, whatever dots it has; a picture's ending gives way to the row's.
    void SetFilterIndex(int row);

    // A name to save under that has none of the chosen row's extensions gets one, before the dialog looks
    // whether there is such a file: "假日.v1" becomes "假日.v1.png".
    void accept() override;

  protected:
    void showEvent(QShowEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

    // The extension that such a name gets where the chosen row knows it; else it is the row's first.
    void PreferExtension(const QString& extension) { m_extension = extension; }

    // Whether Enter chooses a file now, rather than going into a folder.
    bool NamesFile() const;

    // The name with an extension of the chosen row.
    QString WithExtension(const QString& name) const;

    // Puts a panel of the dialog's own beside the list of files.
    void AddPanel(QWidget* panel);

  private:
    QLineEdit* Field() const;  // for the name
    void SetName(const QString& name);
    QString Named() const;
    bool GoesIntoMarkedFolder() const;
    QString PathOf(const QString& name) const;

    // The toolkit reads a name with quotation marks as a list of the names between them. These take it whole.
    void MarkQuotedName(const QString& name);
    void AcceptQuotedName(const QString& name);

    void Remember(const QString& path);

    QString m_extension;
    QString m_path;  // the choice
};
