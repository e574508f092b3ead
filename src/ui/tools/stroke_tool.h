#pragma once

#include <QImage>
#include <vector>

#include "core/brush/brush_stroke.h"
#include "ui/canvas/canvas_tool.h"
#include "ui/canvas/tool_settings.h"

// A tool that lays dabs while the mouse moves. It owns the path, the spacing, the changed rectangle, the way
// through the selection and the one history step at the end; a painting tool gives it its dab and its name. A
// stroke that changes nothing makes no step.
class StrokeTool : public CanvasTool {
    Q_OBJECT

  public:
    explicit StrokeTool(CVEMOView& view);

    void Press(const CanvasEvent& event) final;
    void Move(const CanvasEvent& event) final;
    void Release(const CanvasEvent& event) final;
    void Cancel() final;
    bool IsBusy() const override { return m_active; }

  protected:
    // Name of the history step.
    virtual QString StepName() const = 0;
    // Reads the options and builds what the stroke needs; false when there is nothing to paint with. `event`
    // is the press.
    virtual bool Begin(const CanvasEvent& event) = 0;
    // What the press itself paints: a dab, unless the tool says otherwise.
    virtual void FirstDab(QPoint point) { Change(Dabs({point})); }
    // Lays one dab into the target, at a pixel of the layer, and returns what it changed.
    virtual QRect Dab(QPoint point) = 0;
    // The dabs of one move of the mouse, for tools that spread no colours and are quicker with all of them at
    // hand.
    virtual QRect Dabs(const std::vector<QPoint>& way);
    // The mouse is here now, whether or not dabs follow.
    virtual void Moved(QPoint) {}
    // The button is up; the last chance to paint. False: the stroke is given up.
    virtual bool Finish() { return true; }
    // The stroke is over, finished or not: timers stop, pictures go.
    virtual void Reset() {}
    virtual int Spacing() const { return Options().brush.spacing; }

    // A part of the target has changed: the layer gets it, and is repainted.
    void Change(const QRect& layerRect);

    bool HasPainted() const { return !m_touched.isEmpty(); }

    // The layer as it was at the press, and what dabs are laid into: the layer as it would be without its
    // selection, except that each dab finds what is not selected as it was.
    const QImage& Before() const { return m_before; }
    StrokeTarget Target() { return {m_painted.isNull() ? Layer().picture : m_painted, m_before}; }

  private:
    void SetActive(bool active);
    void Record();
    bool WouldPaint(const QRect& part) const;
    bool WasInSelection() const;

    QImage m_before;
    QImage m_painted;  // with a selection: soft places would fill up if each dab went through it
    QPoint m_last;
    std::vector<QPoint> m_mouseWay;  // on the canvas
    bool m_active = false;
    QRect m_touched;            // holds all that the dabs may have changed
    bool m_hasDabs = false;     // some tools need more than a click
    bool m_wouldPaint = false;  // what the selection keeps out
    bool m_skipsMoves = false;  // whether the window system leaves mouse moves out when they come quickly
};
