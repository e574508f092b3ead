#include "ui/tools/stroke_tool.h"

#include <QCoreApplication>

#include "core/document/worth_a_step.h"
#include "core/picture/picture_memory.h"
#include "core/select/masked.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"

StrokeTool::StrokeTool(CVEMOView& view) : CanvasTool(view) {
    // The first dab gives the layer memory of its own, since the history holds the former picture, and takes
    // as much again when there is a selection. What is ready since the last step may fit another document.
    const QImage& picture = Layer().picture;
    if (!picture.isNull())
        PrepareImage(picture.size(), picture.format(), Layer().selection.IsValid() ? 2 : 1);
}

// A stroke follows the mouse through every place where it has been, however quick it is.
void StrokeTool::SetActive(bool active) {
    if (active) m_skipsMoves = QCoreApplication::testAttribute(Qt::AA_CompressHighFrequencyEvents);
    m_active = active;
    QCoreApplication::setAttribute(Qt::AA_CompressHighFrequencyEvents, !active && m_skipsMoves);
}

void StrokeTool::Press(const CanvasEvent& event) {
    if (Layer().picture.isNull()) return;
    Document().PutBackPreviews();
    m_before = Layer().picture;
    m_painted = Layer().selection.IsValid() ? m_before : QImage();
    m_last = event.layer;
    m_mouseWay = {event.canvas};
    if (!Begin(event)) {
        m_before = m_painted = QImage();
        return;
    }
    SetActive(true);
    m_touched = {};
    m_hasDabs = m_wouldPaint = false;
    FirstDab(event.layer);
}

void StrokeTool::Move(const CanvasEvent& event) {
    if (!m_active) return;
    m_mouseWay.push_back(event.canvas);
    Moved(event.layer);
    std::vector<QPoint> way;
    if (!ForEachDab(m_last, event.layer, Spacing(), [&](QPoint point) { way.push_back(point); })) return;
    m_last = event.layer;
    m_hasDabs = true;
    Change(Dabs(way));
}

QRect StrokeTool::Dabs(const std::vector<QPoint>& way) {
    QRect changed;
    for (const QPoint& point : way) {
        const QRect dab = Dab(point);
        if (!m_painted.isNull()) {
            m_wouldPaint = WouldPaint(dab);
            // Dabs that spread colours would bring in what earlier ones did where nothing is selected.
            PutBackUnselected(m_painted, Layer().selection, m_before, dab);
        }
        changed |= dab;
    }
    return changed;
}

void StrokeTool::Release(const CanvasEvent& event) {
    if (!m_active) return;
    Move(event);
    const bool isFinished = Finish();
    const bool changed = isFinished && IsWorthAStep(Layer(), m_before, Layer().picture, m_touched);
    const Outcome outcome = changed                                      ? Outcome::Changed
                            : !WasInSelection() && WouldPaint(m_touched) ? Outcome::KeptOut
                                                                         : Outcome::Unchanged;
    changed ? Record() : Cancel();
    const bool isBeside = m_touched.isEmpty() && HintBesideLayer(View(), m_mouseWay);
    if (isFinished && (m_hasDabs || HasPainted()) && !isBeside) HintOutcome(View(), outcome);
}

void StrokeTool::Record() {
    SetActive(false);
    Reset();
    m_before = QImage();
    Document().AddHistoryStep(StepName());
    m_painted = QImage();  // now, since the step has got only one picture's memory ready for the next stroke
}

// Without the selection; asked when there is one, until it is certain.
bool StrokeTool::WouldPaint(const QRect& part) const {
    return m_wouldPaint || (!m_painted.isNull() && IsWorthAStep(Layer(), m_before, m_painted, part));
}

// The mouse itself: the tip reaches beyond the edge.
bool StrokeTool::WasInSelection() const {
    const QPoint corner = Document().CurrentRect().topLeft();
    bool wasInside = Layer().selection.HitTest(m_mouseWay.front() - corner);
    for (size_t i = 1; i < m_mouseWay.size() && !wasInside; ++i)
        ForEachDab(m_mouseWay[i - 1], m_mouseWay[i], 1,
                   [&](QPoint at) { wasInside |= Layer().selection.HitTest(at - corner); });
    return wasInside;
}

void StrokeTool::Cancel() {
    if (!m_active) return;
    SetActive(false);
    Reset();
    Layer().picture = m_before;
    m_before = m_painted = QImage();
    Document().TellPictureChanged(Document().CurrentRect());
}

void StrokeTool::Change(const QRect& layerRect) {
    if (layerRect.isEmpty()) return;
    if (!m_painted.isNull())
        WriteBackPaint(Layer().picture, Layer().selection, m_before, m_painted, layerRect);
    m_touched |= layerRect;
    Document().TellPictureChanged(layerRect.translated(Document().CurrentRect().topLeft()));
}
