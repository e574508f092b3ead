#pragma once

#include <QImage>
#include <QWidget>
#include <map>

#include "ui/panels/document_model.h"

// The steps of all layers, the first layer's first. The current layer's position is highlighted.
class HistoryModel : public DocumentModel {
    Q_OBJECT

  public:
    HistoryModel(CMainFrame& frame, QObject* parent);

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;

    struct Place {
        int layer = 0;
        int step = 0;
    };
    Place PlaceOf(int row) const;

  protected:
    void Listen(CVEMODoc& document) override;

  private:
    // Of each open document's first step, by its serial number. Later that picture may be on the disk only.
    std::map<int, QImage> m_thumbnails;
};

// Shows the history. A click on a name goes to that step; one on the marker makes it the step that the
// history brushes paint from.
class CPropertyInfoHistoryDlg : public QWidget {
    Q_OBJECT

  public:
    explicit CPropertyInfoHistoryDlg(CMainFrame& frame);
};
