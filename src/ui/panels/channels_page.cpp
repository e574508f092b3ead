/*
 * Shows the channels of the current layer as a list and lets the user show, add, delete and merge
 * them. ChannelModel reads the rows from the document each time; the page turns a clicked row into
 * a channel number and sends every action through ReadyDocument first. Row and channel number are
 * different things once a channel has been deleted, and Channels translates between them.
 */
#include "ui/panels/channels_page.h"

#include <QHBoxLayout>
#include <QPushButton>
#include <QVBoxLayout>

#include "core/picture/picture.h"
#include "ui/canvas/view.h"
#include "ui/color/color_modes.h"
#include "ui/look/icons.h"
#include "ui/panels/channel_dialogs.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/ask.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/cell_list.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr double kMemoryFactor = 2.2;
constexpr int kMarkSize = 16;

// The position in this list is the channel number: first the names of the mode, beginning with the
// composite as 0, then the added channels.
QStringList ShownChannelNames(const CLayerImage& layer) {
    QStringList names = ChannelNames(layer.mode);
    for (const ExtraChannel& channel : layer.extraChannels) names << channel.name;
    return names;
}

// Which of the added channels a channel is; negative for the layer's own.
int AddedIndex(const CLayerImage& layer, int channel) {
    // If the mode has four names, channel 4 is added channel 0, and channel 2 gives -2.
    return channel - static_cast<int>(ChannelNames(layer.mode).size());
}

}  // namespace

QList<int> ChannelModel::Channels() const {
    if (!Document()) return {};
    const CLayerImage& layer = Document()->CurrentLayer();
    QList<int> channels;
    // Deleted channels are skipped but the others keep their numbers: of 0 to 3 without 2, the
    // rows hold 0, 1 and 3.
    for (int channel = 0, count = ShownChannelNames(layer).size(); channel < count; ++channel)
        if (!layer.deletedChannels.contains(channel)) channels << channel;
    return channels;
}

int ChannelModel::rowCount(const QModelIndex& parent) const {
    // A flat list: no row has children.
    return parent.isValid() ? 0 : static_cast<int>(Channels().size());
}

QVariant ChannelModel::data(const QModelIndex& index, int role) const {
    // The -1 stands for a row past the end and also for no document, as Channels is empty then.
    // Below this check Document() is not null.
    const int channel = Channels().value(index.row(), -1);
    if (channel < 0) return {};
    const CLayerImage& layer = Document()->CurrentLayer();
    switch (role) {
        case Qt::DisplayRole:
            return ShownChannelNames(layer)[channel];
        case Qt::ToolTipRole:
            return u"点名称显示并修改这个通道；名称前灰色的标记不起作用"_s;
        case Qt::DecorationRole:
            return IconOf(PanelIcon::HistoryMark).pixmap(kMarkSize, QIcon::Disabled);
        case CellList::ThumbnailRole:
            // Only the composite has a thumbnail; without a separate composite image the layer's
            // picture serves.
            if (channel > 0) return {};
            return layer.composite.isNull() ? layer.picture : layer.composite;
        case CellList::LabelRole:
            // This is the row, which can be lower than the channel number.
            return QString::number(index.row());
        case CellList::CurrentRole:
            return channel == layer.shownChannel;
        default:
            return {};
    }
}

void ChannelModel::Listen(CVEMODoc& document) {
    // Each of these resets the model, which also makes the page set its buttons anew.
    // DocumentModel cuts the connections when the document is replaced.
    for (const auto change : {&CVEMODoc::ChannelsChanged, &CVEMODoc::HistoryChanged, &CVEMODoc::ModeChanged})
        connect(&document, change, this, &ChannelModel::Reread);
}

CPropertyInfoPicChannelDlg::CPropertyInfoPicChannelDlg(CMainFrame& frame) : m_frame(frame) {
    auto* list = new CellList(this);
    m_model = new ChannelModel(frame, list);
    list->setModel(m_model);
    using Page = CPropertyInfoPicChannelDlg;
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(AddButton(u"添加"_s, u"添加一个纯色的通道"_s, &Page::OnAddChannel));
    buttons->addWidget(AddButton(u"删除"_s, u"删除正在显示的通道"_s, &Page::OnDeleteChannel));
    QWidget* merge = AddButton(u"合并"_s, u"用三个通道重新组成图层"_s, &Page::OnMergeChannels);
    buttons->addWidget(merge);
    auto* column = new QVBoxLayout(this);
    column->addWidget(list, 1);
    column->addLayout(buttons);

    // Merging needs at least one channel besides the composite, and the merge dialog relies on
    // that.
    const auto enable = [this, merge] {
        setEnabled(m_model->Document());
        merge->setEnabled(m_model->rowCount() > 1);
    };
    connect(m_model, &QAbstractItemModel::modelReset, this, enable);
    // The signal comes only with a reset, so the first state is set here.
    enable();
    connect(list, &CellList::CellClicked, this, [this](int row, CellList::Cell cell) {
        const int channel = m_model->Channels().value(row);
        if (CVEMODoc* document = cell == CellList::Marker ? nullptr : ReadyDocument())
            Busily([&] { document->ShowChannel(channel); });
    });
}

QWidget* CPropertyInfoPicChannelDlg::AddButton(const QString& text, const QString& tip, Action action) {
    auto* button = new QPushButton(text);
    button->setToolTip(tip);
    // The document is asked for at the click, not when the button is made, and the click does
    // nothing if there is none ready.
    connect(button, &QPushButton::clicked, this, [this, action] {
        if (CVEMODoc* document = ReadyDocument()) (this->*action)(*document);
    });
    return button;
}

CVEMODoc* CPropertyInfoPicChannelDlg::ReadyDocument() {
    CVEMOView* view = m_frame.ActiveView();
    // While the mouse is pressed nothing may start. A tool that is merely tracking is cancelled,
    // and this happens before the memory check, so it is gone even if null is returned.
    if (!view || view->IsPressed()) return nullptr;
    if (view->IsTracking()) view->CancelTool();
    return m_frame.HasMemoryFor(kMemoryFactor) ? view->GetDocument() : nullptr;
}

void CPropertyInfoPicChannelDlg::Enter() {
    CVEMODoc* document = m_model->Document();
    if (!document) return;
    document->ShowComposites();
    if (m_model->rowCount() <= 1) m_frame.Tell(u"没有建立通道"_s);
}

// The same name as last time gets a number.
QString CPropertyInfoPicChannelDlg::NameFor(const QString& typed) {
    // Only the name typed last is compared. As that starts as "alpha", the first channel left at
    // the default is called "alpha1" and the next "alpha2"; a different name is taken as typed and
    // starts the count again. Each call counts, so call it once for each channel added.
    m_repeats = typed == m_lastTyped ? m_repeats + 1 : 0;
    m_lastTyped = typed;
    return m_repeats > 0 ? typed + QString::number(m_repeats) : typed;
}

void CPropertyInfoPicChannelDlg::OnAddChannel(CVEMODoc& document) {
    CPropertyInfoPicChannelDlg_New asked;
    if (!Ask(&m_frame, u"通道命名"_s, asked)) return;
    document.PutBackPreviews();
    document.ShowComposites();
    CLayerImage& layer = document.CurrentLayer();
    const QRgb color =
        qRgba(qRed(asked.color), qGreen(asked.color), qBlue(asked.color), PercentToByte(asked.opacity));
    const QImage picture = NewPicture(layer.GetWidth(), layer.GetHeight(), color);
    if (picture.isNull()) return m_frame.Tell(u"内存不够，创建新建图失败"_s);
    // NameFor is called only now, so that a channel that failed for lack of memory uses up no
    // number.
    layer.extraChannels.push_back({NameFor(asked.name), picture});
    document.AddHistoryStep(u"*添加通道"_s, StepKind::Channels);
}

void CPropertyInfoPicChannelDlg::OnDeleteChannel(CVEMODoc& document) {
    const QString step = u"*删除通道"_s;
    CLayerImage& layer = document.CurrentLayer();
    // A copy, so the number stays the same when another channel is shown below.
    const int channel = layer.shownChannel;
    if (channel == 0) return m_frame.Tell(u"不能从通道删除整个图形"_s);
    // An added channel is just taken out of the list. One of the layer's own is part of the
    // pixels, so the whole layer is changed, along with its mode.
    if (const int added = AddedIndex(layer, channel); added >= 0) {
        document.ShowComposites();
        layer.extraChannels.erase(layer.extraChannels.begin() + added);
        document.AddHistoryStep(step, StepKind::Channels);
    } else {
        // The mode is captured by value and is the one from before the change.
        const auto remove = [mode = layer.mode, channel](QImage& picture) {
            RemoveColorChannel(picture, mode, channel);
        };
        ChangeWholeLayer(m_frame, ModeWithoutChannel(layer.mode), step, StepKind::Channels, remove,
                         layer.deletedChannels + QList{channel});
    }
}

void CPropertyInfoPicChannelDlg::OnMergeChannels(CVEMODoc& document) {
    const CLayerImage& layer = document.CurrentLayer();
    const QList<int> channels = m_model->Channels();
    QStringList names;
    // The composite is left out, so the dialog's choice 0 is row 1; RowFor adds the one back. With
    // channels 0, 1, 3 and 4, choice 1 is row 2 and thus channel 3.
    for (const int channel : channels.mid(1)) names << ShownChannelNames(layer)[channel];
    CPropertyInfoPicChannelDlg_Mix asked(layer.mode, names);
    if (!Ask(&m_frame, u"通道合并"_s, asked)) return;
    // Black is not read from a choice, so three places are enough even for CMYK.
    std::array<MergeSource, 3> sources;
    for (int place = 0; place < std::ssize(sources); ++place) {
        const int channel = channels[asked.RowFor(place)], added = AddedIndex(layer, channel);
        // Only added channels bring a picture; for the layer's own the image stays null and the
        // number tells which it is.
        sources[place] = {channel, added >= 0 ? layer.extraChannels[added].picture : QImage()};
    }
    ChangeWholeLayer(
        m_frame, layer.mode, asked.StepName(), StepKind::Channels,
        [&, mode = layer.mode](QImage& picture) { MergeChannels(picture, mode, asked.Model(), sources); },
        layer.deletedChannels);
}
