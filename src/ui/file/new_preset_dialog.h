#pragma once

#include <QDialog>

#include "ui/file/new_presets.h"

class QCheckBox;
class QLineEdit;

// Asks for the name of a preset that is being stored, and for what it shall hold.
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
