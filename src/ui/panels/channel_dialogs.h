#pragma once

#include <QRgb>
#include <QStringList>
#include <array>

#include "core/color/channel_merge.h"

class BoundForm;

// What is asked about a channel that is added.
struct CPropertyInfoPicChannelDlg_New {
    QString name = QStringLiteral("alpha");
    QRgb color = qRgb(255, 0, 0);
    int opacity = 100;  // percent

    void Rows(BoundForm& form);
};

// Which channels a layer is built anew from, and in which model.
class CPropertyInfoPicChannelDlg_Mix {
  public:
    // `channels` names the rows of the channel list after the composite; there is at least one.
    CPropertyInfoPicChannelDlg_Mix(ColorMode mode, const QStringList& channels);

    void Rows(BoundForm& form);

    MergeModel Model() const { return static_cast<MergeModel>(m_model); }
    // The row of the channel list that was chosen for a place, from 0.
    int RowFor(int place) const { return m_chosen[place] + 1; }
    QString StepName() const;

  private:
    void RefreshChannelCombos();

    QStringList m_channels;
    int m_model;
    int m_chosenFor = -1;  // the model
    std::array<int, 4> m_chosen{};
};
