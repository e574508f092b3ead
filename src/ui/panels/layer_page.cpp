/*
 * Lists the layers and changes the current one: its visibility, its opacity and a blend of its
 * picture with itself. The page writes to the document and tells it what changed; the model
 * rereads on the document's signals, and its reset brings the controls up to date through
 * ShowCurrent. The blend is the one change here that adds a history step, and BlendWithItself uses
 * that step to know whether a new choice replaces the last.
 */
#include "ui/panels/layer_page.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QToolButton>
#include <QVBoxLayout>

#include "core/base/random.h"
#include "core/blend/modes.h"
#include "core/select/masked.h"
#include "ui/look/icons.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/cell_list.h"
#include "ui/widgets/long_work.h"
#include "ui/widgets/mode_combo.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Every choice starts from the layer as it was before the last one, so that choices do not add up. That one
// stays until the new picture is complete.
Status BlendWithItself(CVEMODoc& document, int row, QWidget* window) {
    // Previews are put back first, so that the picture copied below is the layer's own.
    document.PutBackPreviews();
    CLayerImage& layer = document.CurrentLayer();
    // With a blend at position 5, another mode fetches the picture of step 4, goes back to step 4
    // and adds its own step. After a step of another kind, the blend starts from the present
    // picture.
    const bool replaces = layer.steps[layer.position].kind == StepKind::Blend;
    const Blend mode = ModeAt(ModeList::WithDissolve, row);
    // Normal passes even when the selection check fails, because it blends nothing and at most
    // goes back a step.
    if (Status status = layer.CheckSelection(); !status && mode != Blend::Normal) return status;
    const auto blend = [&](QImage& lower) {
        // The picture is both layers of the blend, so it needs a copy: lower is overwritten with
        // the result.
        QImage upper = lower;
        Random random;
        BlendImages(mode, upper, lower, {.t = 255 - layer.opacity}, random);
    };
    // The long work changes only this copy, so a failure leaves the layer and its history as they
    // were.
    QImage picture = layer.picture;
    bool done = false;
    const Status ran = RunLong(window, [&] {
        if (replaces) picture = PictureStore::OfThisProcess().Fetch(layer.steps[layer.position - 1].picture);
        // Normal counts as done without blending. A picture that could not be fetched is null and
        // ends as lack of memory.
        done = mode == Blend::Normal || (!picture.isNull() && ApplyMasked(picture, layer.selection, blend));
    });
    if (!ran || !done) return ran ? Status::NoMemory() : ran;

    if (replaces)
        if (Status status = document.GoToHistoryStep(document.CurrentIndex(), layer.position - 1); !status)
            return status;
    // Going back has already removed the effect of the last blend; if there was none, Normal
    // changes nothing.
    if (mode == Blend::Normal) return {};
    layer.picture = picture;
    // Set before the step is added; ShowCurrent later reads the row from the step, not from the
    // layer.
    layer.blendMode = row;
    document.AddHistoryStep(u"图层混合模式"_s, StepKind::Blend);
    document.TellPictureChanged(document.CurrentRect());
    return {};
}

}  // namespace

int LayerModel::rowCount(const QModelIndex& parent) const {
    // A list has no children, so a valid parent has no rows. Rows are the document's layer indexes
    // unchanged.
    return parent.isValid() || !Document() ? 0 : Document()->LayerCount();
}

QVariant LayerModel::data(const QModelIndex& index, int role) const {
    if (!Document() || !index.isValid() || index.row() >= Document()->LayerCount()) return {};
    const CLayerImage& layer = Document()->Layer(index.row());
    switch (role) {
        case Qt::DisplayRole:
            return layer.name;
        case Qt::DecorationRole:
            return IconOf(layer.visible ? PanelIcon::EyeOpen : PanelIcon::EyeClosed);
        case CellList::CurrentRole:
            return index.row() == Document()->CurrentIndex();
        default:
            return {};
    }
}

void LayerModel::Listen(CVEMODoc& document) {
    connect(&document, &CVEMODoc::LayersChanged, this, &LayerModel::Reread);
    connect(&document, &CVEMODoc::CurrentLayerChanged, this, &LayerModel::Reread);
    connect(&document, &CVEMODoc::HistoryChanged, this, &LayerModel::Reread);
}

CPropertyLayerLayerDlg::CPropertyLayerLayerDlg(CMainFrame& frame)
    : m_frame(frame),
      m_opacity(new ValueRow(u"不透明度"_s, 0, 100, 100, u"%"_s)),
      m_mode(new ModeCombo(ModeList::WithDissolve)),
      m_controls(new QWidget(this)) {
    auto* list = new CellList(this);
    m_model = new LayerModel(frame, list);
    list->setModel(m_model);
    // The model has no text for LabelRole, so the label column gets no room.
    list->SetLabelWidth(0);

    const auto addButton = [this](PanelIcon icon, const QString& tip) {
        auto* button = new QToolButton(m_controls);
        button->setIcon(IconOf(icon));
        button->setToolTip(tip);
        button->setAutoRaise(true);
        return button;
    };
    auto* style = addButton(PanelIcon::LayerStyle, CommandTable::Row(kLayerStyle).prompt);
    const QAction* styleCommand = frame.Commands().Action(kLayerStyle);
    const auto followCommand = [=] { style->setEnabled(styleCommand->isEnabled()); };
    connect(styleCommand, &QAction::enabledChanged, style, followCommand);
    // The signal tells only of later changes, so the present state is taken over once by hand.
    followCommand();
    auto* remove = addButton(PanelIcon::Trash, u"删除当前图层"_s);
    auto* modes = new QHBoxLayout;
    modes->addWidget(new QLabel(u"模式"_s));
    modes->addWidget(m_mode, 1);
    modes->addWidget(style);
    modes->addWidget(remove);
    auto* controls = new QVBoxLayout(m_controls);
    controls->setContentsMargins(0, 0, 0, 0);
    controls->addLayout(modes);
    controls->addWidget(m_opacity);
    auto* column = new QVBoxLayout(this);
    column->addWidget(m_controls);
    column->addWidget(list, 1);

    connect(m_model, &QAbstractItemModel::modelReset, this, &CPropertyLayerLayerDlg::ShowCurrent);
    connect(m_opacity, &ValueRow::Moved, this,
            [this](double percent) { SetOpacity(static_cast<int>(percent)); });
    connect(m_mode, &ModeCombo::RowChanged, this, &CPropertyLayerLayerDlg::OnSelchangeMode);
    connect(style, &QToolButton::clicked, this, [&frame] { frame.Commands().Run(kLayerStyle); });
    connect(remove, &QToolButton::clicked, this, [&frame] { frame.Commands().Run(kLayerDelete); });
    connect(list, &CellList::CellClicked, this, [this](int row, CellList::Cell cell) {
        CVEMODoc* document = m_model->Document();
        if (!document || row < 0) return;
        // A click on any cell makes the layer current, and one on the eye also switches its
        // visibility.
        document->SetCurrentLayer(row);
        if (cell != CellList::Marker) return;
        CLayerImage& layer = document->Layer(row);
        layer.visible = !layer.visible;
        document->TellLayersChanged();
    });
    ShowCurrent();
}

void CPropertyLayerLayerDlg::ShowCurrent() {
    const CVEMODoc* document = m_model->Document();
    m_controls->setEnabled(document != nullptr);
    if (!document) return;
    const CLayerImage& layer = document->CurrentLayer();
    // Adding 127 rounds to the nearest percent: 191 gives (19100 + 127) / 255 = 75, where plain
    // division would give 74.
    m_opacity->SetValue((layer.opacity * 100 + 127) / 255);
    // After another step there is nothing that a new choice would replace.
    const HistoryStep& step = layer.steps[layer.position];
    m_mode->SetRow(step.kind == StepKind::Blend ? step.blendMode : 0);
}

void CPropertyLayerLayerDlg::SetOpacity(int percent) {
    CVEMODoc* document = m_model->Document();
    if (!document) return;
    // Sets the value on the layer without a history step, so moving the slider does not fill the
    // history.
    document->CurrentLayer().opacity = PercentToByte(percent);
    document->TellPictureChanged(document->CurrentRect());
}

void CPropertyLayerLayerDlg::OnSelchangeMode(int row) {
    CVEMODoc* document = m_model->Document();
    if (!document) return;
    const Status status = BlendWithItself(*document, row, &m_frame);
    // Runs after a failure too: the box then shows the mode of the step that still stands, not the
    // one that was refused.
    ShowCurrent();
    m_frame.Succeeded(status);
}
