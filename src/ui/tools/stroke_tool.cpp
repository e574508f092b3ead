#include "ui/tools/stroke_tool.h"

void StrokeTool::Press(const CanvasEvent& event) {
    if (Layer().picture.isNull()) return;
    Document().PutBackPreviews();
    m_before = Layer().picture;
    m_last = event.layer;
    if (!Begin(event)) {
        m_before = QImage();
        return;
    }
    m_active = true;
    FirstDab(event.layer);
}

void StrokeTool::Move(const CanvasEvent& event) {
    if (!m_active) return;
    Moved(event.layer);
    QRect changed;
    if (ForEachDab(m_last, event.layer, Spacing(), [&](QPoint point) { changed |= Dab(point); })) m_last = event.layer;
    Change(changed);
}

void StrokeTool::Release(const CanvasEvent& event) {
    if (!m_active) return;
    Move(event);
    const bool painted = Finish();
    m_active = false;
    Reset();
    m_before = QImage();
    if (painted) Document().AddHistoryStep(StepName());
}

void StrokeTool::Cancel() {
    if (!m_active) return;
    m_active = false;
    Reset();
    Layer().picture = m_before;
    m_before = QImage();
    Document().TellPictureChanged(Document().CurrentRect());
}

void StrokeTool::Change(const QRect& layerRect) {
    if (!layerRect.isEmpty()) Document().TellPictureChanged(layerRect.translated(Document().CurrentRect().topLeft()));
}
