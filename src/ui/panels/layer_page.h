#pragma once

#include <QWidget>

#include "ui/panels/document_model.h"

class ModeCombo;
class ValueRow;

// The layers from the bottom up: the eye, the group and the name.
class LayerModel : public DocumentModel {
    Q_OBJECT

  public:
    explicit LayerModel(CMainFrame& frame, QObject* parent) : DocumentModel(frame, parent) {}

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;

  protected:
    void Listen(CVEMODoc& document) override;
};

// Chooses the current layer, shows and hides layers, sets the opacity, blends the layer with itself in a
// mode, and deletes it.
class CPropertyLayerLayerDlg : public QWidget {
    Q_OBJECT

  public:
    explicit CPropertyLayerLayerDlg(CMainFrame& frame);

  private:
    void ShowCurrent();
    void OnSelchangeMode(int row);
    void SetOpacity(int percent);

    CMainFrame& m_frame;
    LayerModel* m_model;
    ValueRow* m_opacity;
    ModeCombo* m_mode;
    QWidget* m_controls;
};
