/*
 * Lets the user combine lights, tries them on a copy of a layer's picture, and writes that copy
 * into the layer when it is accepted. The lists and forms edit m_lights; Try renders them into
 * m_trial, ShowPicture shows the trial or else the current layer, and accept stores the trial. A
 * centre travels with the Ground it was placed on, so that it can be carried over when the layer's
 * shape changes. Closing the dialog drops the trial but keeps the lights.
 */
#include "ui/light/light_dialog.h"

#include <QAbstractSpinBox>
#include <QComboBox>
#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QPushButton>
#include <QStackedWidget>
#include <algorithm>
#include <cmath>

#include "core/document/preview_session.h"
#include "core/document/worth_a_step.h"
#include "core/light/light_kinds.h"
#include "core/transform/rescale.h"
#include "ui/canvas/rubber_line.h"
#include "ui/light/light_form.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/long_work.h"
#include "ui/widgets/picture_view.h"
#include "ui/widgets/window_place.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QSize kPreviewSize(480, 400);
constexpr int kLagMilliseconds = 200;  // of the preview behind a layer that is being painted on

}  // namespace

void OpenLightDialog(CMainFrame& frame) {
    CLightBuildDlg& dialog = CLightBuildDlg::Of(frame);
    // Later it comes back where it was left.
    if (!dialog.testAttribute(Qt::WA_WState_Created)) MoveOver(dialog, frame.geometry());
    dialog.show();
    dialog.raise();
    dialog.activateWindow();
    frame.ShowHelp(u"滤镜-光构成"_s);
}

// The frame owns the dialog as a direct child, and the search among its children is what keeps it
// to one for each frame.
CLightBuildDlg& CLightBuildDlg::Of(CMainFrame& frame) {
    auto* dialog = frame.findChild<CLightBuildDlg*>(QString(), Qt::FindDirectChildrenOnly);
    return dialog ? *dialog : *new CLightBuildDlg(frame);
}

CLightBuildDlg::Ground CLightBuildDlg::Ground::Of(CVEMODoc& document, const CLayerImage& layer) {
    return {&document, layer.id, layer.shape};
}

// Undoes the old shape and applies the present one, in that order. If the layer has since moved 10
// to the right, pixel (5, 5) goes through (15.5, 5.5) to (15, 5); on a layer 12 wide it is held at
// x = 11. Starting from the pixel's centre keeps mirrored and turned layers from landing one pixel
// off. On another layer the pixel is returned unchanged. `size` must not be empty, or the limits
// of the clamp would cross.
QPoint CLightBuildDlg::Ground::ToLayer(QPoint pixel, const Ground& now, const QSize& size) const {
    if (!IsLayerOf(now)) return pixel;
    const QPointF place = (shape.inverted() * now.shape).map(QPointF(pixel) + QPointF(0.5, 0.5));
    return {std::clamp(static_cast<int>(std::floor(place.x())), 0, size.width() - 1),
            std::clamp(static_cast<int>(std::floor(place.y())), 0, size.height() - 1)};
}

// Searches by id, because the index changes when layers are added or removed. A closed document
// leaves a null pointer, and the loop then never starts.
int CLightBuildDlg::Trial::LayerIndex() const {
    for (int i = 0; ground.document && i < ground.document->LayerCount(); ++i)
        if (ground.document->Layer(i).id == ground.layerId) return i;
    return -1;
}

CLightBuildDlg::CLightBuildDlg(CMainFrame& frame)
    : QDialog(&frame), m_frame(frame), m_preview(new PictureView), m_settings(new QStackedWidget) {
    setWindowTitle(u"光构成"_s);
    m_preview->setMinimumSize(kPreviewSize);
    m_preview->SetEnlarges(true);
    m_preview->setCursor(Qt::CrossCursor);
    m_preview->SetOverlay([this](QPainter& painter) { MarkCentre(painter); });
    // Page i belongs to kind i, which ShowComponentSettings relies on. The hint has to be added
    // after all of them, since the last page is the one for an empty list.
    for (size_t i = 0; i < LightKinds().size(); ++i)
        m_settings->addWidget(NewLightForm(LightKinds()[i], m_lights.settings[i]));
    auto* hint = new QLabel(u"选一种光源组件，按“+添加”。"_s);
    hint->setAlignment(Qt::AlignCenter);
    m_settings->addWidget(hint);
    m_settings->setMinimumWidth(340);
    m_settings->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);

    auto* all = new QGridLayout(this);
    all->addWidget(m_preview, 0, 0, 2, 1);
    all->addLayout(ListRows(), 0, 1);
    all->addWidget(m_settings, 1, 1);
    all->addWidget(new QLabel(u"在图上单击，决定光源的位置，再按“执行试一下”。"_s), 2, 0);
    all->addLayout(Buttons(), 2, 1);
    all->setColumnStretch(0, 1);
    all->setRowStretch(1, 1);
    ShowComponentSettings();

    m_lag.setSingleShot(true);
    m_lag.setInterval(kLagMilliseconds);
    connect(&m_lag, &QTimer::timeout, this, &CLightBuildDlg::ShowPicture);
    connect(m_preview, &PictureView::Pressed, this, &CLightBuildDlg::OnPictureClicked);
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, &CLightBuildDlg::Follow);
    // Emitted after both accept and reject, so either way the pictures of the trial are released.
    connect(this, &QDialog::finished, this, [this] {
        m_trial.reset();
        m_preview->SetPicture({});
    });
    // A document may be active already, and no signal would tell of it.
    Follow(frame.ActiveDocument());
}

QLayout* CLightBuildDlg::ListRows() {
    m_kinds = new QComboBox;
    for (const LightKind& kind : LightKinds()) m_kinds->addItem(kind.name);
    m_kinds->setMaxVisibleItems(m_kinds->count());
    m_components = new QComboBox;
    auto* add = new QPushButton(u"+添加"_s);
    m_delete = new QPushButton(u"-删除"_s);
    connect(add, &QPushButton::clicked, this, &CLightBuildDlg::OnAddComponent);
    connect(m_delete, &QPushButton::clicked, this, &CLightBuildDlg::OnDeleteComponent);
    // Sent only for a choice by the user. Code that changes the list must call
    // ShowComponentSettings itself.
    connect(m_components, &QComboBox::activated, this, &CLightBuildDlg::ShowComponentSettings);

    auto* rows = new QGridLayout;
    rows->addWidget(new QLabel(u"光源组件"_s), 0, 0);
    rows->addWidget(m_kinds, 0, 1);
    rows->addWidget(add, 0, 2);
    rows->addWidget(new QLabel(u"构成光源"_s), 1, 0);
    rows->addWidget(m_components, 1, 1);
    rows->addWidget(m_delete, 1, 2);
    rows->setColumnStretch(1, 1);
    return rows;
}

QLayout* CLightBuildDlg::Buttons() {
    m_try = new QPushButton(u"执行试一下"_s, this);
    m_fix = new QPushButton(u"执行并固定"_s, this);
    m_fix->setDefault(true);
    auto* cancel = new QPushButton(u"取消"_s);
    connect(m_try, &QPushButton::clicked, this, &CLightBuildDlg::OnTry);
    connect(m_fix, &QPushButton::clicked, this, &QDialog::accept);
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);

    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    for (QPushButton* button : {m_try, m_fix, cancel}) buttons->addWidget(button);
    return buttons;
}

// Row i of m_components stands for m_lights.components[i], which holds the number of its kind.
// Adding, deleting and clearing must change both together.
void CLightBuildDlg::OnAddComponent() {
    m_lights.components.push_back(m_kinds->currentIndex());
    m_components->addItem(m_kinds->currentText());
    m_components->setCurrentIndex(m_components->count() - 1);
    ShowComponentSettings();
}

void CLightBuildDlg::OnDeleteComponent() {
    // Needs a chosen row, which is ensured by disabling the button without one. The vector goes
    // first, because removeItem changes the current index.
    m_lights.components.erase(m_lights.components.begin() + m_components->currentIndex());
    m_components->removeItem(m_components->currentIndex());
    m_components->setCurrentIndex(0);
    ShowComponentSettings();
}

void CLightBuildDlg::ClearComponents() {
    m_lights.components.clear();
    m_components->clear();
    ShowComponentSettings();
}

void CLightBuildDlg::ShowComponentSettings() {
    const int chosen = m_components->currentIndex();
    // The page is chosen by kind, so two components of the same kind show and share one set of
    // settings.
    m_settings->setCurrentIndex(chosen < 0 ? m_settings->count() - 1 : m_lights.components[chosen]);
    m_delete->setEnabled(chosen >= 0);
}

void CLightBuildDlg::OnTry() {
    CVEMODoc* document = m_frame.ActiveDocument();
    if (!document) return;
    // Lights of chance look different at each try, but stay as they are when they are only moved.
    m_lights.seed = Random(m_lights.seed).Next() + m_lights.seed + 1;
    Try(*document, document->CurrentLayer(), m_lights, m_placedOn);
}

void CLightBuildDlg::OnPictureClicked(QPoint shown) {
    const QSize size = m_preview->Picture().size();
    // The preview may be smaller than the layer, so the click is scaled up to layer pixels. In a
    // picture 1000 wide that stands for a layer 3000 wide, x = 100 becomes 300.
    m_lights.centre = QPoint(shown.x() * m_pictureSize.width() / size.width(),
                             shown.y() * m_pictureSize.height() / size.height());
    m_placedOn = m_shown;
    // With a trial on view, the lights are rendered again at the new place at once. Otherwise only
    // the mark moves.
    if (const int index = m_trial ? m_trial->LayerIndex() : -1; index >= 0)
        Try(*m_shown.document, m_shown.document->Layer(index), m_lights, m_placedOn);
    m_preview->update();
}

// Until lights are seen, a mark shows where they will be.
void CLightBuildDlg::MarkCentre(QPainter& painter) const {
    if (m_trial || !m_lights.centre || m_pictureSize.isEmpty()) return;
    // The reverse of the scaling in OnPictureClicked: from layer pixels to pixels of the shown
    // picture.
    const double scale = double(m_preview->Picture().width()) / m_pictureSize.width();
    const QPoint centre = m_placedOn.ToLayer(*m_lights.centre, m_shown, m_pictureSize);
    const QPointF place = m_preview->ToWidget().map(QPointF(centre) * scale);
    // `place` is in widget coordinates already, so the painter's own transform must not be applied
    // as well.
    painter.resetTransform();
    DrawHandle(painter, place);
}

// Renders the lights on a copy of the layer's own picture and makes the result the current trial.
// When the work fails or is given up it returns false, and the earlier trial stays as it was.
bool CLightBuildDlg::Try(CVEMODoc& document, const CLayerImage& layer, LightComposition lights,
                         const Ground& placedOn) {
    const QImage own = PreviewSession::OwnPicture(document, layer);
    // The trial keeps the centre as it was placed, while `lights` gets the one moved onto this
    // layer for rendering. Both images start as the same one; `before` stays untouched so that
    // accept can tell whether the layer has changed.
    Trial trial{Ground::Of(document, layer), placedOn, lights, own, own};
    if (lights.centre) lights.centre = placedOn.ToLayer(*lights.centre, trial.ground, own.size());
    QStringList complaints;
    const auto render = [&] { complaints = RenderLightComponents(trial.picture, lights); };
    if (!m_frame.Succeeded(RunLong(this, render))) return false;
    // On the same layer the original centre and its ground are kept, so repeated tries do not add
    // up rounding, and a centre held at an edge can return to its landmark. Without a centre, or
    // with one from another layer, the centre used here is taken over together with this ground.
    if (!trial.lights.centre || !placedOn.IsLayerOf(trial.ground)) {
        trial.lights.centre = lights.centre;
        trial.placedOn = trial.ground;
    }
    // `placedOn` may refer to m_placedOn or to a field of the old trial, so it must not be read
    // from here on.
    m_trial = std::move(trial);
    m_lights.centre = m_trial->lights.centre;
    m_placedOn = m_trial->placedOn;
    ShowPicture();
    for (const QString& complaint : complaints) m_frame.Tell(complaint);
    return true;
}

// Without a trial this only closes the dialog. If the tried layer is gone, the trial is dropped
// and the dialog stays open for a new one.
void CLightBuildDlg::accept() {
    if (!m_trial) return QDialog::accept();
    const int index = m_trial->LayerIndex();
    if (index < 0) {
        m_trial.reset();
        ShowPicture();
        return m_frame.Tell(u"试过光源的图层已经不在了，没有固定任何效果。请重新“执行试一下”。"_s);
    }
    CVEMODoc& document = *m_trial->ground.document;
    m_frame.Activate(&document);
    if (index != document.CurrentIndex()) document.SetCurrentLayer(index);
    CLayerImage& layer = document.CurrentLayer();
    // An equal key means that the layer still has the very pixels that the trial began with. After
    // any other edit the same lights, seed included, are rendered on the present pixels, so that
    // storing the trial does not undo that edit. If that fails, the dialog stays open and the
    // layer is not written.
    const bool changed = PreviewSession::OwnPicture(document, layer).cacheKey() != m_trial->before.cacheKey();
    if (changed && !Try(document, layer, m_trial->lights, m_trial->placedOn)) return;

    document.PutBackPreviews();
    // Has to be worked out before the next line, which replaces the old picture it compares with.
    const bool isSeen = IsWorthAStep(layer, layer.picture, m_trial->picture, layer.Bounds());
    layer.picture = m_trial->picture;
    document.AddHistoryStep(u"增加亮源特效"_s);
    document.TellPictureChanged();
    document.TellWorkDone(isSeen);
    // Comes last, because the finished signal resets m_trial.
    QDialog::accept();
}

// The trial exists only in this dialog, so no layer has to be restored from it.
void CLightBuildDlg::reject() {
    if (CVEMODoc* document = m_frame.ActiveDocument()) document->PutBackPreviews();
    QDialog::reject();
}

// Enter in a number field only finishes the entry: the trial that it would fix was made without that number.
void CLightBuildDlg::keyPressEvent(QKeyEvent* event) {
    const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    // An Enter passed on to QDialog would click the default button, which is m_fix.
    if (!enter || !qobject_cast<QAbstractSpinBox*>(focusWidget())) QDialog::keyPressEvent(event);
}

void CLightBuildDlg::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    // ShowPicture does nothing while the dialog is hidden, so whatever changed meanwhile is caught
    // up here.
    ShowPicture();
}

void CLightBuildDlg::Follow(CVEMODoc* document) {
    // The connections below have m_lag as their receiver, so this cuts just those to the old
    // document.
    if (m_followed) m_followed->disconnect(&m_lag);
    m_followed = document;
    if (document) {
        const auto soon = [this] {
            // Each change restarts the wait, so a run of strokes gives one refresh, 200
            // milliseconds after the last. A trial on view does not depend on the current layer
            // and is left alone.
            if (isVisible() && !m_trial) m_lag.start();
        };
        connect(document, &CVEMODoc::PictureChanged, &m_lag, soon);
        connect(document, &CVEMODoc::CurrentLayerChanged, &m_lag, soon);
    }
    ShowPicture();
}

void CLightBuildDlg::ShowPicture() {
    if (!isVisible()) return;
    const QImage layer =
        m_followed ? PreviewSession::OwnPicture(*m_followed, m_followed->CurrentLayer()) : QImage();
    // The full size of the layer, not of the reduced picture in the view; clicks and the mark are
    // converted between the two. It must be set together with m_shown, which says whose pixels a
    // click refers to.
    m_pictureSize = m_trial ? m_trial->picture.size() : layer.size();
    m_shown = m_trial      ? m_trial->ground
              : m_followed ? Ground::Of(*m_followed, m_followed->CurrentLayer())
                           : Ground();
    // Sharing a large layer's memory would make the next stroke copy it.
    m_preview->SetPicture(m_trial ? m_trial->picture : Reduced(layer, 3 * kPreviewSize));
    m_try->setEnabled(m_followed);
    m_fix->setEnabled(m_trial.has_value());
    m_fix->setToolTip(m_trial ? u"把左边看到的结果写入试过的图层"_s : u"请先“执行试一下”"_s);
}
