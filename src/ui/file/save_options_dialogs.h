#pragma once

#include <QDialog>

#include "core/file/save_picture.h"
#include "ui/canvas/tool_settings.h"

class QButtonGroup;
class QCheckBox;
class QGroupBox;
class ValueRow;

// What a format lets the user choose before a picture is written. Each dialog has a group of choices above
// its two buttons and answers with the options of its format.
class SaveOptionsDialog : public QDialog {
    Q_OBJECT

  protected:
    SaveOptionsDialog(const QString& title, const QString& group, QWidget* parent);

    // A list of which one is chosen, the first to begin with.
    QButtonGroup* AddChoices(const QStringList& choices);
    // For a format without transparency: says what becomes of the picture's. Null when it has none.
    QWidget* AddWhiteNote(const QImage& picture);

    QGroupBox* m_group;
};

class CFileSaveAsBmpDlg : public SaveOptionsDialog {
    Q_OBJECT

  public:
    explicit CFileSaveAsBmpDlg(const QImage& picture, QWidget* parent = nullptr);
    BmpOptions Options() const;

  private:
    QButtonGroup* m_depths;
    QCheckBox* m_rle;
};

class CFileSaveAsJpegDlg : public SaveOptionsDialog {
    Q_OBJECT

  public:
    explicit CFileSaveAsJpegDlg(const QImage& picture, QWidget* parent = nullptr);
    JpegOptions Options() const;

  private:
    ValueRow* m_quality;
};

class CFileSaveAsTiffDlg : public SaveOptionsDialog {
    Q_OBJECT

  public:
    // JPEG is offered only for a picture that it can hold.
    CFileSaveAsTiffDlg(const QImage& picture, bool isCmyk, QWidget* parent = nullptr);
    TiffOptions Options() const;

  private:
    QButtonGroup* m_packings;
};

class CFileSaveAsPngDlg : public SaveOptionsDialog {
    Q_OBJECT

  public:
    explicit CFileSaveAsPngDlg(QWidget* parent = nullptr);
    PngOptions Options() const;

  private:
    QButtonGroup* m_modes;
};
