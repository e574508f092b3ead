#pragma once

#include <QWidget>

#include "ui/panels/document_model.h"

// The channels of the current layer: the composite, those of its colour mode, and those that were added. The
// one that the canvas shows is highlighted.
class ChannelModel : public DocumentModel {
  public:
    ChannelModel(CMainFrame& frame, QObject* parent) : DocumentModel(frame, parent) {}

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;

    // The channel of each row, as CVEMODoc::ShowChannel counts them.
    QList<int> Channels() const;

  protected:
    void Listen(CVEMODoc& document) override;
};

// A click on a channel puts it on the canvas alone; the buttons add, delete and merge channels.
class CPropertyInfoPicChannelDlg : public QWidget {
  public:
    explicit CPropertyInfoPicChannelDlg(CMainFrame& frame);

    // The page was turned to: it begins with the whole picture.
    void Enter();

  private:
    using Action = void (CPropertyInfoPicChannelDlg::*)(CVEMODoc&);
    QWidget* AddButton(const QString& text, const QString& tip, Action action);
    // The document, when its channels can be worked on now.
    CVEMODoc* ReadyDocument();

    void OnAddChannel(CVEMODoc& document);
    void OnDeleteChannel(CVEMODoc& document);
    void OnMergeChannels(CVEMODoc& document);
    QString NameFor(const QString& typed);

    CMainFrame& m_frame;
    ChannelModel* m_model;
    QString m_lastTyped = QStringLiteral("alpha");
    int m_repeats = 0;
};
