#pragma once

#include <QDialog>

#include "ui/file/new_presets.h"

class QCheckBox;
class QLineEdit;

// Opens when the settings of a new picture are kept for later: a name, and a tick for each group of them.
class CFileNewPresetDlg : public QDialog {
    Q_OBJECT

  public:
    explicit CFileNewPresetDlg(const QString& proposedName, QWidget* parent = nullptr);

    QString PresetName() const;
    PresetParts Parts() const;

  private:
    QLineEdit* m_name;
    QList<std::pair<PresetPart, QCheckBox*>> m_parts;
};
