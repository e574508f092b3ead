/*
 * Describes the questions asked when a channel is added and when channels are merged. Each Rows
 * binds form fields to members, so the answers are read from the object afterwards; the merge form
 * also adapts its rows to the chosen model.
 */
#include "ui/panels/channel_dialogs.h"

#include <QLabel>
#include <algorithm>

#include "ui/widgets/bound_form.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kLongestName = 50;
constexpr int kBlackPlace = 3;

// In the order of MergeModel.
const QStringList kModelNames = {u"RGB"_s, u"HSB"_s, u"CMYK"_s, u"多通道"_s};
// One letter for each place, in the same order as the names above. The length of an entry is the
// number of channels, so the last model counts three.
const QStringList kPlaceLetters = {u"RGB"_s, u"HSB"_s, u"CMYK"_s, u"CMY"_s};

MergeModel ModelOf(ColorMode mode) {
    if (mode == ColorMode::Rgb) return MergeModel::Rgb;
    return mode == ColorMode::Cmyk ? MergeModel::Cmyk : MergeModel::Multichannel;
}

}  // namespace

void CPropertyInfoPicChannelDlg_New::Rows(BoundForm& form) {
    form.Text(u"通道名"_s, name, kLongestName);
    form.Color(u"颜色"_s, color);
    form.Number(u"不透明度"_s, opacity, 0, 100, u"%"_s);
}

CPropertyInfoPicChannelDlg_Mix::CPropertyInfoPicChannelDlg_Mix(ColorMode mode, const QStringList& channels)
    : m_channels(channels), m_model(static_cast<int>(ModelOf(mode))) {}

void CPropertyInfoPicChannelDlg_Mix::Rows(BoundForm& form) {
    form.Follow([this] { RefreshChannelCombos(); });
    form.List(u"模式："_s, m_model, kModelNames);
    auto* count = new QLabel;
    form.Add(u"通道数："_s, count);
    form.Follow([=, this] { count->setNum(static_cast<int>(kPlaceLetters[m_model].size())); });
    form.Heading(u"通道选择"_s);
    for (int place = 0; place < std::ssize(m_chosen); ++place) {
        FieldRow* row = form.List(u"K"_s, m_chosen[place], m_channels);
        EnableIfRead(row, place != kBlackPlace, u"黑色由前三个通道算出，这里的选择不起作用"_s);
        form.Follow([=, this] {
            // Past the last letter mid() gives an empty string: place 3 is hidden for RGB and
            // shows K for CMYK.
            const QString letter = kPlaceLetters[m_model].mid(place, 1);
            row->findChild<QLabel*>()->setText(letter);
            row->setHidden(letter.isEmpty());
        });
    }
}

// Another model begins with the channels in their order.
void CPropertyInfoPicChannelDlg_Mix::RefreshChannelCombos() {
    // Choices survive as long as the model stays the same. The initial -1 matches no model, so the
    // first call fills them in.
    if (m_chosenFor == m_model) return;
    m_chosenFor = m_model;
    // With two channels the places get 0, 1, 1, 1. An empty channel list would give -1, hence the
    // need for at least one.
    for (int place = 0; place < std::ssize(m_chosen); ++place)
        m_chosen[place] = std::min<int>(place, m_channels.size() - 1);
}

QString CPropertyInfoPicChannelDlg_Mix::StepName() const {
    return u"通道合并_"_s + kModelNames[m_model];
}
