/*
 * Lays the history steps of all layers end to end as one flat list and turns a clicked row back
 * into a layer and a step. PlaceOf does that conversion for both the drawing in data and the
 * clicks, so it must count rows just as rowCount does. The model rereads on the document's
 * signals, while the page acts on the document and leaves the list to follow.
 */
#include "ui/panels/history_page.h"

#include <QVBoxLayout>

#include "core/transform/rescale.h"
#include "ui/look/icons.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/cell_list.h"

constexpr QSize kThumbnail(64, 48);  // sharp on a screen at 200 %

HistoryModel::HistoryModel(CMainFrame& frame, QObject* parent) : DocumentModel(frame, parent) {
    // Thumbnails outlive a switch to another document and are dropped only when their own document
    // closes.
    connect(&frame, &CMainFrame::DocumentAboutToClose, this,
            [this](const CVEMODoc* document) { m_thumbnails.erase(document->Serial()); });
}

int HistoryModel::rowCount(const QModelIndex& parent) const {
    if (parent.isValid() || !Document()) return 0;
    int rows = 0;
    for (int i = 0; i < Document()->LayerCount(); ++i)
        rows += static_cast<int>(Document()->Layer(i).steps.size());
    return rows;
}

// Takes off the steps of one layer after another: with 3 and 2 steps, row 4 becomes layer 1, step
// 1. It needs an open document. A row past the end stays in the last layer with a step that is too
// high, which data checks for.
HistoryModel::Place HistoryModel::PlaceOf(int row) const {
    Place place{0, row};
    while (place.layer + 1 < Document()->LayerCount() &&
           place.step >= static_cast<int>(Document()->Layer(place.layer).steps.size()))
        place.step -= static_cast<int>(Document()->Layer(place.layer++).steps.size());
    return place;
}

QVariant HistoryModel::data(const QModelIndex& index, int role) const {
    if (!Document() || !index.isValid()) return {};
    const CVEMODoc& document = *Document();
    const Place place = PlaceOf(index.row());
    const CLayerImage& layer = document.Layer(place.layer);
    if (place.step >= static_cast<int>(layer.steps.size())) return {};
    switch (role) {
        case Qt::DisplayRole:
        case Qt::ToolTipRole:
            return layer.steps[place.step].name;
        case Qt::DecorationRole: {
            // The source is compared by the layer's id, not by its index in the document.
            const bool source =
                document.brushSource.layerId == layer.id && document.brushSource.step == place.step;
            return IconOf(source ? PanelIcon::HistoryMark : PanelIcon::NoMark);
        }
        case CellList::ThumbnailRole: {
            const auto thumbnail = m_thumbnails.find(document.Serial());
            // Only row 0, the first step of the first layer, carries a picture.
            return index.row() == 0 && thumbnail != m_thumbnails.end() ? thumbnail->second : QVariant();
        }
        case CellList::LabelRole:
            return QString::number(index.row());
        case CellList::CurrentRole:
            return place.layer == document.CurrentIndex() && place.step == layer.position;
        default:
            return {};
    }
}

void HistoryModel::Listen(CVEMODoc& document) {
    connect(&document, &CVEMODoc::HistoryChanged, this, &HistoryModel::Reread);
    connect(&document, &CVEMODoc::CurrentLayerChanged, this, &HistoryModel::Reread);
    connect(&document, &CVEMODoc::LayersChanged, this, &HistoryModel::Reread);
    // The picture is fetched and reduced once for each document; listening to it again finds the
    // thumbnail already there.
    if (m_thumbnails.contains(document.Serial())) return;
    const QImage first = PictureStore::OfThisProcess().Fetch(document.Layer(0).steps.front().picture);
    m_thumbnails[document.Serial()] = Reduced(first, kThumbnail);
}

CPropertyInfoHistoryDlg::CPropertyInfoHistoryDlg(CMainFrame& frame) {
    auto* list = new CellList(this);
    auto* model = new HistoryModel(frame, list);
    list->setModel(model);
    auto* column = new QVBoxLayout(this);
    column->addWidget(list);
    connect(list, &CellList::CellClicked, this, [=, &frame](int row, CellList::Cell cell) {
        CVEMODoc* document = model->Document();
        if (!document || row < 0) return;
        const auto place = model->PlaceOf(row);
        if (cell == CellList::Marker) {
            document->brushSource = {document->Layer(place.layer).id, place.step};
            // Setting brushSource is a plain assignment that emits no signal, so the marks must be
            // repainted here.
            list->viewport()->update();
        } else if (cell == CellList::Name) {
            const Status status = Busily([&] { return document->GoToHistoryStep(place.layer, place.step); });
            if (!status) frame.Tell(status.Reason());
        }
    });
}
