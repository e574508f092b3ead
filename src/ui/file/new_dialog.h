#pragma once

#include <QDialog>
#include <memory>

#include "core/base/status.h"
#include "core/color/channels.h"
#include "ui/file/new_presets.h"

class BoundForm;
class CMainFrame;
class CVEMODoc;
class LengthField;
class QComboBox;
class QLabel;
class QLineEdit;
class QPushButton;
class QSpinBox;
class QToolButton;

// Asks what a new picture shall be and makes it. The dialog stays open until the document is complete.
class CFileNewDlg : public QDialog {
    Q_OBJECT

  public:
    explicit CFileNewDlg(CMainFrame& frame);
    ~CFileNewDlg() override;

    const NewSetup& Setup() const { return m_setup; }
    // After the dialog was accepted.
    std::unique_ptr<CVEMODoc> TakeDocument();

    void accept() override;

  private:
    struct Side {
        LengthField* number;
        QComboBox* unit;
        int NewSetup::*pixels;
        int NewSetup::*unitRow;
        double length;  // as it is meant; the field shows it rounded
    };

    QWidget* MakePresetButtons();
    QWidget* MakeSide(Side& side, int NewSetup::*pixels, int NewSetup::*unitRow);
    QWidget* MakeResolution();

    void Unfold(bool open);
    void ShowStandardPresets();
    void ShowOwnPresets(int number);  // with this one chosen, the last when there is none
    void ChoosePreset(int row);
    void StorePreset();
    void TellCustom();

    void Show();
    void ShowSide(Side& side);
    void ShowLength(Side& side);
    void ShowResolution();
    void ShowSummary();
    void TakeResolution();
    QString ProfilePath() const;  // empty without colour management
    ColorMode Mode() const;
    Result<std::unique_ptr<CVEMODoc>> MakeDocument() const;

    CMainFrame& m_frame;
    NewSetup m_setup;
    bool m_bCustomPresets = false;
    std::unique_ptr<CVEMODoc> m_document;

    BoundForm* m_form;
    QLineEdit* m_name;
    QComboBox* m_preset;
    QPushButton* m_switchPresets;
    Side m_sides[2];
    QSpinBox* m_resolution;
    QComboBox* m_resolutionUnit;
    QToolButton* m_advanced;  // shows and hides the rows below it
    QList<QWidget*> m_advancedRows;
    QLabel* m_summary;
    QLabel* m_warning;
    QPushButton* m_ok;
};

void AddNewCommand(CMainFrame& frame);
