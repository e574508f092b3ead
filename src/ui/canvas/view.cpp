#include "ui/canvas/view.h"

#include <QGuiApplication>
#include <QMouseEvent>
#include <QPaintEvent>
#include <QScreen>
#include <QScrollBar>
#include <QtMath>
#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <utility>

#include "core/base/memory.h"
#include "core/document/compositor.h"
#include "core/picture/picture.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/tool_settings.h"
#include "ui/look/icons.h"

namespace {

constexpr int kBlinkTime = 300;   // milliseconds
constexpr int kGrid = 20;         // canvas pixels
constexpr int kClosestLines = 8;  // pixels of the window

std::multimap<int, CVEMOView::Overlay>& Overlays() {
    static std::multimap<int, CVEMOView::Overlay> overlays;
    return overlays;
}

// Lines every 20 pixels; every fifth is dark, and alone where the others would hide the picture.
void DrawGrid(QPainter& painter, const CVEMOView& view, const QRect& layer) {
    const ViewMap& map = view.Map();
    const QRectF visible = view.VisibleCanvas() & layer;
    const int step = map.zoom * kGrid >= kClosestLines ? 1 : 5;
    if (visible.isEmpty() || map.zoom * kGrid * step < kClosestLines) return;
    const QRectF area = map.ToView(visible);
    const auto pen = [](int i) { return i % 5 == 4 ? QColor(0, 0, 0) : QColor(0x81, 0x81, 0x81); };
    const int first = step == 1 ? 0 : 4;
    for (int i = first; i * kGrid < layer.width(); i += step) {
        const double x = std::floor(map.ToView(QPointF(layer.left() + i * kGrid, 0)).x());
        if (x < area.left() - 1 || x > area.right()) continue;
        painter.fillRect(QRectF(x, area.top(), 1, area.height()), pen(i));
    }
    for (int i = first; i * kGrid < layer.height(); i += step) {
        const double y = std::floor(map.ToView(QPointF(0, layer.top() + i * kGrid)).y());
        if (y < area.top() - 1 || y > area.bottom()) continue;
        painter.fillRect(QRectF(area.left(), y, area.width(), 1), pen(i));
    }
}

// Puts a scroll bar at the window's edge, in zoomed pixels of the canvas. It reaches all from `from` to
// `end`, and what the window shows now. Adjusted, what fits lies in the middle, and what doesn't fills the
// window.
void SetBar(QScrollBar* bar, double from, double end, int window, int edge, bool adjusted) {
    constexpr double tiny = 1e-6;
    const int size = qRound(end - from);
    const bool fits = size <= window;
    const int low = fits ? qRound(from) : qFloor(from + tiny);
    const int high = fits ? low + size : qCeil(end - tiny);
    if (adjusted) edge = fits ? low - (window - size) / 2 : std::clamp(edge, low, high - window);
    bar->setRange(std::min(low, edge), std::max(high - window, edge));
    bar->setPageStep(window);
    bar->setSingleStep(std::max(1, window / 20));
    bar->setValue(edge);
}

// Where the window's edge must be, in zoomed pixels, to show the place `canvas` at `at`. Rounded alone, it
// might show the next pixel there: many steps of the zoom would lead away from what the pointer is on.
int EdgeFor(double canvas, double at, double zoom) {
    const double pixel = std::floor(canvas);
    const int nearest = qRound(canvas * zoom - at);
    const int first = qCeil(pixel * zoom - at), last = qCeil((pixel + 1) * zoom - at) - 1;
    return first <= last ? std::clamp(nearest, first, last) : nearest;
}

CanvasEvent EventOf(const CVEMOView& view, const QMouseEvent& event) {
    // On its way from the window to the widget the place is rounded.
    const QPointF inWindow = event.scenePosition();
    CanvasEvent canvas = view.EventAt(event.position().toPoint() + inWindow - inWindow.toPoint());
    canvas.modifiers = event.modifiers();
    canvas.button = event.button();
    return canvas;
}

// A tool that runs out of memory gives up what it has under way.
void Guarded(CVEMOView& view, const std::function<void()>& callOfTool) {
    const Status status = WhileMemoryLasts(callOfTool);
    if (status) return;
    view.CancelTool();
    view.Host().Tell(status.Reason());
}

}  // namespace

CVEMOView::CVEMOView(CanvasHost& host, CVEMODoc& document, QWidget* parent)
    : QAbstractScrollArea(parent), m_host(host), m_document(document) {
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::StrongFocus);
    viewport()->setMouseTracking(true);
    viewport()->setAttribute(Qt::WA_OpaquePaintEvent);
    connect(&m_document, &CVEMODoc::PictureChanged, this, [this](const QRect& canvas) {
        Layout();  // a preview may have another size
        Stale(canvas);
        ShowHint({});
    });
    connect(&m_document, &CVEMODoc::LayersChanged, this, [this] {
        Layout();
        Stale({});
    });
    connect(&m_document, &CVEMODoc::SelectionChanged, this, &CVEMOView::RenewBorders);
    connect(&m_document, &CVEMODoc::LayersChanged, this, &CVEMOView::RenewBorders);
    connect(this, &CVEMOView::MapChanged, this, &CVEMOView::RenewBorders);
    connect(&m_document, &CVEMODoc::CurrentLayerChanged, viewport(), qOverload<>(&QWidget::update));
    for (const auto signal : {&CVEMODoc::CurrentLayerChanged, &CVEMODoc::HistoryChanged,
                              &CVEMODoc::SelectionChanged, &CVEMODoc::LayersChanged})
        connect(&m_document, signal, this, [this] { ShowHint({}); });
    connect(&m_document, &CVEMODoc::WorkDone, this,
            [this](bool changed) { HintOutcome(*this, changed ? Outcome::Changed : Outcome::Unchanged); });
    connect(&m_document, &CVEMODoc::OverlaysChanged, viewport(), qOverload<>(&QWidget::update));
    connect(&m_document, &CVEMODoc::LayerAboutToGo, this, &CVEMOView::CancelTool);
    connect(&m_blink, &QTimer::timeout, this, &CVEMOView::Blink);
}

CVEMOView::~CVEMOView() = default;

void CVEMOView::AddOverlay(int order, Overlay overlay) {
    Overlays().emplace(order, std::move(overlay));
}

void CVEMOView::SetTool(std::unique_ptr<CanvasTool> tool) {
    GiveToolBack();
    CancelTool();
    ShowHint({});
    m_tool = std::move(tool);
    viewport()->setCursor(ToolCursor(m_host.Tools().Current()));
    viewport()->update();
}

void CVEMOView::LendTool(std::unique_ptr<CanvasTool> tool, const QCursor& cursor) {
    GiveToolBack();
    CancelTool();
    ShowHint({});
    m_resting = std::exchange(m_tool, std::move(tool));
    m_lent = true;
    viewport()->setCursor(cursor);
    setFocus();
}

void CVEMOView::GiveToolBack() {
    if (!m_lent) return;
    m_lent = false;
    CancelTool();
    // It may be the caller, so it goes later; until then it hears of nothing more.
    CanvasTool* lent = m_tool.release();
    m_document.disconnect(lent);
    lent->setParent(this);
    lent->deleteLater();
    m_tool = std::move(m_resting);
    viewport()->setCursor(ToolCursor(m_host.Tools().Current()));
    emit ToolGivenBack();
}

void CVEMOView::CancelTool() {
    m_pressed = false;
    if (m_tool) m_tool->Cancel();
    viewport()->update();
}

void CVEMOView::ShowHint(const QString& text) {
    if (text == m_hint) return;
    m_hint = text;
    m_hintAtTop = m_mouse.y() > viewport()->height() / 2;
    viewport()->update();
}

void CVEMOView::DrawHints(QPainter& painter) const {
    const QSize window = viewport()->size();
    const QString ofTool = m_tool ? m_tool->Hint() : QString();
    bool atTop = m_hintAtTop;
    if (!ofTool.isEmpty()) {
        const QRect usual = ToolHintPlace(painter.fontMetrics(), window, ofTool);
        const bool isMoved = usual.intersects(m_tool->KeptFreeOfHint());
        DrawToolHint(painter, window, ofTool, isMoved);
        atTop = !isMoved;
    }
    if (!m_hint.isEmpty()) DrawToolHint(painter, window, m_hint, atTop);
}

// They are as large as the window, and one turn of the wheel changes the map several times: they are made
// when they are seen.
void CVEMOView::RenewBorders() {
    m_bordersStale = true;
    viewport()->update();
}

void CVEMOView::PrepareBorders() {
    if (!m_bordersStale) return;
    m_bordersStale = false;
    m_border.Clear();
    m_restingBorders.clear();
    for (int i = 0; i < m_document.LayerCount(); ++i) {
        const CLayerImage& layer = m_document.Layer(i);
        if (!layer.visible || !layer.selection.IsValid()) continue;
        SelectionBorder& border = i == m_document.CurrentIndex() ? m_border : m_restingBorders.emplace_back();
        border.Prepare(layer.selection, m_document.LayerRect(i).topLeft(), m_map, viewport()->size());
    }
    if (m_border.IsEmpty())
        m_blink.stop();
    else if (!m_blink.isActive())
        m_blink.start(kBlinkTime);
}

QPoint CVEMOView::Corner() const {
    return {horizontalScrollBar()->value(), verticalScrollBar()->value()};
}

QRect CVEMOView::All() const {
    const QRect seen = m_document.Extent();
    return m_whole ? seen | m_document.LayerRect(0) : seen;
}

void CVEMOView::Layout() {
    // Nothing moves under a dragging hand, and no slider runs away from it.
    if (m_pressed || horizontalScrollBar()->isSliderDown() || verticalScrollBar()->isSliderDown()) return;
    const int layers = m_document.LayerCount();
    const bool changed = maximumViewportSize() != m_windowSize ||
                         m_document.Layer(0).picture.size() != m_bottomSize || layers < m_layerCount;
    if (layers > m_layerCount && !m_document.LayerRect(0).contains(m_document.Extent())) m_whole = false;
    if (m_whole && changed) return BeginWhole();
    bool seesLayer = false;  // a hidden one, too: it comes back in its place
    for (int i = 0; i < layers; ++i) seesLayer |= VisibleCanvas().intersects(m_document.LayerRect(i));
    Place(GetZoom(), Corner(), changed || !seesLayer);
}

void CVEMOView::Place(double zoom, QPoint corner, bool adjusted) {
    m_placing = true;
    m_windowSize = maximumViewportSize();
    m_bottomSize = m_document.Layer(0).picture.size();
    m_layerCount = m_document.LayerCount();
    const QRectF all = ViewMap{zoom, {}}.ToView(QRectF(All()));
    QScrollBar *const across = horizontalScrollBar(), *const down = verticalScrollBar();
    // The toolkit shows and hides the scroll bars later. Each takes room from the other one.
    QSize bars(0, 0);
    for (int i = 0; i < 3; ++i) {
        const QSize window = m_windowSize - bars;
        SetBar(across, all.left(), all.right(), window.width(), corner.x(), adjusted);
        SetBar(down, all.top(), all.bottom(), window.height(), corner.y(), adjusted);
        bars = {down->minimum() < down->maximum() ? down->sizeHint().width() : 0,
                across->minimum() < across->maximum() ? across->sizeHint().height() : 0};
    }
    m_placing = false;
    m_whole = m_whole && bars.isNull();
    ShowFromCorner(zoom);
}

void CVEMOView::ShowFromCorner(double zoom) {
    if (m_map.zoom == zoom && m_map.origin.toPoint() == -Corner()) return;
    m_map = {zoom, -Corner()};
    Stale({});
    emit MapChanged();
}

void CVEMOView::ZoomIn(std::optional<QPointF> anchor) {
    const double next = GetZoom() * kZoomStep;
    SetZoom(GetZoom() < 1 && next > 1 ? 1 : next, anchor);
}

void CVEMOView::ZoomOut(std::optional<QPointF> anchor) {
    const double next = GetZoom() / kZoomStep;
    SetZoom(GetZoom() > 1 && next < 1 ? 1 : next, anchor);
}

void CVEMOView::SetZoom(double zoom, std::optional<QPointF> anchor) {
    m_whole = false;
    zoom = std::clamp(zoom, LeastZoom(), MostZoom());
    if (std::abs(zoom - 1) < 1e-6) zoom = 1;  // many steps there and back
    const QPointF at = MiddleOfPixel(anchor.value_or(QRectF(viewport()->rect()).center()));
    const QPointF canvas = m_map.ToCanvas(at);
    Place(zoom, {EdgeFor(canvas.x(), at.x(), zoom), EdgeFor(canvas.y(), at.y(), zoom)}, true);
}

void CVEMOView::FitAll(double mostZoom) {
    m_fitted = mostZoom;
    for (int i = 0; i < 2; ++i) {  // at the first fit rulers may come
        const QSizeF window = maximumViewportSize(), all = All().size();
        m_fitted = std::min({m_fitted, window.width() / all.width(), window.height() / all.height()});
        Place(m_fitted, {}, true);
        // The toolkit would hide the scroll bars later.
        QCoreApplication::sendPostedEvents(this, QEvent::MetaCall);
    }
}

void CVEMOView::OnZoomFitScreen() {
    m_whole = false;
    FitAll(std::numeric_limits<double>::infinity());
}

void CVEMOView::BeginWhole() {
    const QSize window = maximumViewportSize();
    // Rulers come at 100 % and would take the room for it again.
    const bool staysSmall = m_whole && m_host.ShowRulers() && All().size().boundedTo(window) == All().size();
    m_whole = true;
    FitAll(staysSmall ? GetZoom() : 1);
}

void CVEMOView::OnZoomToScreenSize() {
    const QSize picture = m_document.Layer(0).picture.size();
    const QSize screen = this->screen()->size();
    double zoom = GetZoom();
    while (static_cast<int>(picture.width() * zoom) <= screen.width() ||
           static_cast<int>(picture.height() * zoom) <= screen.height())
        zoom *= kZoomStep;
    m_fitted = zoom;
    SetZoom(zoom);
}

void CVEMOView::ScrollBy(QPoint by) {
    horizontalScrollBar()->setValue(horizontalScrollBar()->value() + by.x());
    verticalScrollBar()->setValue(verticalScrollBar()->value() + by.y());
}

void CVEMOView::CenterOn(QPointF canvas) {
    ScrollBy(
        (m_map.ToView(canvas) - QPointF(viewport()->width() / 2.0, viewport()->height() / 2.0)).toPoint());
}

ViewMap CVEMOView::LayerMap() const {
    return {m_map.zoom, m_map.ToView(QPointF(m_document.CurrentRect().topLeft()))};
}

QRectF CVEMOView::VisibleCanvas() const {
    return QRectF(m_map.ToCanvas(QPointF(0, 0)), QSizeF(viewport()->size()) / m_map.zoom);
}

QPointF CVEMOView::MiddleOfPixel(QPointF view) const {
    const double ratio = viewport()->devicePixelRatioF();
    // At 150 % a whole pixel may come out a little less.
    const auto middle = [ratio](double at) { return (std::floor(at * ratio + 0.01) + 0.5) / ratio; };
    return {middle(view.x()), middle(view.y())};
}

CanvasEvent CVEMOView::EventAt(QPointF view) const {
    CanvasEvent event;
    // On a fine screen the pointer lies between the window's whole units.
    event.view = QPoint(qFloor(view.x()), qFloor(view.y()));
    // Reduced, it shows several, and the first one counts: a frame from edge to edge holds all.
    const double before = std::max(0.0, 1 / viewport()->devicePixelRatioF() - m_map.zoom) / 2;
    event.canvas = m_map.PixelAt(MiddleOfPixel(view) - QPointF(before, before));
    event.layer = event.canvas - m_document.CurrentRect().topLeft();
    event.modifiers = QGuiApplication::keyboardModifiers();
    return event;
}

void CVEMOView::Stale(const QRect& canvas) {
    const QRect window = viewport()->rect();
    // A pixel more on each side: reduced pictures are made from neighbours, too.
    const QRect part =
        canvas.isNull() ? window : m_map.ToView(QRectF(canvas)).toAlignedRect().adjusted(-1, -1, 1, 1);
    m_stale += part & window;
    if (m_stale.rectCount() > 16) m_stale = m_stale.boundingRect();
    viewport()->update(part & window);
}

void CVEMOView::ComposeStale() {
    const double ratio = viewport()->devicePixelRatioF();
    const QSize size = (QSizeF(viewport()->size()) * ratio).toSize();
    if (m_shown.size() != size) {
        m_shown = NewPicture(size.width(), size.height());
        m_stale = viewport()->rect();
    }
    if (m_shown.isNull()) return;
    for (const QRect& part : m_stale) {
        const QRect target(static_cast<int>(std::floor(part.left() * ratio)),
                           static_cast<int>(std::floor(part.top() * ratio)),
                           static_cast<int>(std::ceil(part.width() * ratio)),
                           static_cast<int>(std::ceil(part.height() * ratio)));
        const QRectF canvas(m_map.ToCanvas(QPointF(target.topLeft()) / ratio),
                            QSizeF(target.size()) / ratio / m_map.zoom);
        const QImage picture = Compose(m_document, canvas, target.size(), m_host.WorkspaceColor());
        if (picture.isNull()) return;  // no memory: it stays stale
        const QRect inside = target & m_shown.rect();
        const ConstRows from = ReadRows(picture);
        const Rows to = WriteRows(m_shown);
        for (int y = 0; y < inside.height(); ++y)
            std::copy_n(from[y], inside.width(), to[inside.top() + y] + inside.left());
    }
    m_stale = QRegion();
}

// The release goes elsewhere when a message, a menu or another window takes the mouse.
bool CVEMOView::event(QEvent* event) {
    const bool toMenu = event->type() == QEvent::FocusOut &&
                        static_cast<QFocusEvent*>(event)->reason() == Qt::PopupFocusReason;
    // Not while the menu opens: the tool may show a window, and the menu bar does not survive that.
    if (toMenu) QMetaObject::invokeMethod(this, &CVEMOView::EndDrag, Qt::QueuedConnection);
    if (event->type() == QEvent::WindowBlocked) EndDrag();
    const bool taken = QAbstractScrollArea::event(event);
    // Rulers may have come or gone meanwhile: the toolkit overlooks the new size inside a change of size.
    if (event->type() == QEvent::Resize && static_cast<QResizeEvent*>(event)->size() != size()) {
        QResizeEvent again(size(), size());
        this->event(&again);
    }
    return taken;
}

// As a release where the mouse was last.
void CVEMOView::EndDrag() {
    if (!m_pressed) return;
    m_dragLost = m_insideTool;
    if (m_dragLost) return;
    m_pressed = false;
    m_lastDrag.button = Qt::LeftButton;
    if (m_tool) Guarded(*this, [&] { m_tool->Release(m_lastDrag); });
    Layout();  // the hand may have moved a layer
}

// A tool may show a message; it hears of the end of its drag only when it has returned.
void CVEMOView::InsideTool(const std::function<void()>& call) {
    m_insideTool = true;
    Guarded(*this, call);
    m_insideTool = false;
    if (std::exchange(m_dragLost, false)) EndDrag();
}

bool CVEMOView::viewportEvent(QEvent* event) {
    if (event->type() == QEvent::Leave) emit PointerLeft();
    // Only now do scroll bars go that a hand has made needless: not from under the pointer.
    if (event->type() == QEvent::Enter && !m_pressed) Place(GetZoom(), Corner(), false);
    return QAbstractScrollArea::viewportEvent(event);
}

void CVEMOView::paintEvent(QPaintEvent* event) {
    ComposeStale();
    PrepareBorders();
    QPainter painter(viewport());
    painter.setClipRegion(event->region());
    const double ratio = viewport()->devicePixelRatioF();
    for (const QRect& rect : event->region())
        painter.drawImage(QRectF(rect), m_shown,
                          QRectF(QPointF(rect.topLeft()) * ratio, QSizeF(rect.size()) * ratio));
    const CLayerImage& layer = m_document.CurrentLayer();
    if (m_host.ShowGrid() && layer.visible) DrawGrid(painter, *this, m_document.CurrentRect());
    for (const SelectionBorder& border : m_restingBorders) border.Paint(painter, true);
    m_border.Paint(painter);
    for (const auto& [order, overlay] : Overlays()) overlay(painter, *this);
    if (m_tool) m_tool->Paint(painter, m_map);
    DrawHints(painter);
}

void CVEMOView::Blink() {
    if (!isVisible() || m_border.IsEmpty()) return;
    m_border.Blink();
    viewport()->update(m_border.Cells());
}

void CVEMOView::resizeEvent(QResizeEvent*) {
    Layout();
    Stale({});
    emit MapChanged();
}

void CVEMOView::scrollContentsBy(int, int) {
    if (m_placing) return;
    m_whole = false;
    ShowFromCorner(GetZoom());
}

void CVEMOView::mousePressEvent(QMouseEvent* event) {
    m_whole = false;
    ShowHint({});
    m_pressedLent = m_lent;
    const CanvasEvent press = EventOf(*this, *event);
    m_mouse = press.view;
    if (event->button() == Qt::RightButton) {
        if (m_tool && m_pressed && m_tool->RightPressEndsDrag()) return EndDrag();
        if (m_tool && !m_pressed) Guarded(*this, [&] { m_tool->RightPress(press); });
        return;
    }
    if (event->button() != Qt::LeftButton || m_insideTool) return;
    EndDrag();
    if (!m_tool || !m_host.HasMemoryFor(2.2)) return;
    // The click may have finished an entry whose message took the release: then the press comes too late.
    if (event->spontaneous() && !(QGuiApplication::mouseButtons() & Qt::LeftButton)) return;
    m_pressed = true;
    m_lastDrag = press;
    InsideTool([&] { m_tool->Press(press); });
}

void CVEMOView::mouseMoveEvent(QMouseEvent* event) {
    if (m_insideTool) return;
    if (!(event->buttons() & Qt::LeftButton)) EndDrag();
    const CanvasEvent move = EventOf(*this, *event);
    m_mouse = move.view;
    emit PointerMoved(move);
    if (!m_tool) return;
    if (!m_pressed) return Guarded(*this, [&] { m_tool->Hover(move); });
    m_lastDrag = move;
    InsideTool([&] { m_tool->Move(move); });
}

void CVEMOView::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    m_lastDrag = EventOf(*this, *event);
    EndDrag();
}

void CVEMOView::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton || !m_tool) return;
    // The first click was for a tool that has done its work with it.
    if (m_pressedLent && !m_lent) return emit ClickedAgain();
    // The second press of a double click is a press like any other, then the double click itself.
    mousePressEvent(event);
    if (m_tool) Guarded(*this, [&] { m_tool->DoubleClick(EventOf(*this, *event)); });
}

void CVEMOView::wheelEvent(QWheelEvent* event) {
    event->accept();
    if (m_pressed) return;
    // Touch pads send a notch in many small parts.
    constexpr int notch = QWheelEvent::DefaultDeltasPerStep;
    const int by = event->angleDelta().y();
    m_turned = by * m_turned < 0 ? by : m_turned + by;
    for (; m_turned >= notch; m_turned -= notch) ZoomIn(event->position());
    for (; m_turned <= -notch; m_turned += notch) ZoomOut(event->position());
}

void CVEMOView::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Escape && IsTracking()) {
        CancelTool();
        Layout();
        return;
    }
    bool taken = m_tool != nullptr;
    if (m_tool) Guarded(*this, [&] { taken = m_tool->Key(*event); });
    if (taken) return;
    if (event->key() == Qt::Key_Escape && m_lent) {
        GiveToolBack();
        ShowHint({});  // it may ask for another try
        return;
    }
    QAbstractScrollArea::keyPressEvent(event);
}
