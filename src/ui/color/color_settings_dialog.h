#pragma once

#include <QDialog>

#include "core/color/profiles.h"
#include "ui/canvas/tool_settings.h"

class BoundForm;
class QComboBox;
class QTreeWidget;

// Colour management: the working profiles, what happens to the profiles of pictures, and a look into the
// profiles themselves. The window is made once and then shown and hidden.
class CColorSettingsDlg : public QDialog {
    Q_OBJECT

  public:
    explicit CColorSettingsDlg(const ColorSettings& settings, QWidget* parent = nullptr);

    const ColorSettings& Settings() const { return m_settings; }  // those in force

    void accept() override;
    void reject() override;

  signals:
    void Chosen(const ColorSettings& settings);

  protected:
    void showEvent(QShowEvent* event) override;
    // Closed by its frame, the window comes back as it was left; cancelled, with the settings in force.
    void closeEvent(QCloseEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    QWidget* MakeChoices();
    QWidget* MakeInspector();
    void Show();
    void FillProfiles();
    void Inspect(const QString& path);
    void AddProfile();

    ColorSettings m_settings;
    ColorSettings m_chosen;  // in the window, until OK puts them in force
    BoundForm* m_form;
    QComboBox* m_rgbProfile;
    QComboBox* m_cmykProfile;
    QTreeWidget* m_details;
};
