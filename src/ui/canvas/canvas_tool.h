#pragma once

#include <QCursor>
#include <QObject>
#include <QPainter>
#include <QPoint>

#include "core/document/document.h"
#include "core/tools/tool_id.h"

class CVEMOView;
class QKeyEvent;
class ToolSettings;
struct ToolOptions;

// How the canvas lies in a view: view = origin + canvas · zoom.
struct ViewMap {
    double zoom = 1;
    QPointF origin;

    QPointF ToView(const QPointF& canvas) const { return origin + canvas * zoom; }
    QRectF ToView(const QRectF& canvas) const {
        return QRectF(ToView(canvas.topLeft()), canvas.size() * zoom);
    }
    QPointF ToCanvas(const QPointF& view) const { return (view - origin) / zoom; }
    // The canvas pixel under a point of the view.
    QPoint PixelAt(const QPointF& view) const;
};

// What the mouse does, in all coordinates that tools work with.
struct CanvasEvent {
    QPoint view;    // in the view's window
    QPoint canvas;  // canvas pixel
    QPoint layer;   // pixel of the current layer; may lie outside it
    Qt::KeyboardModifiers modifiers;
    Qt::MouseButton button = Qt::NoButton;
};

// Nobody holds the mouse quite still: whoever slips so little in the window has clicked.
inline bool IsSlip(QPoint way) {
    constexpr int kReach = 4;
    return QPoint::dotProduct(way, way) < kReach * kReach;
}

// A tool of the canvas. The view sends it what the mouse and the keys do and lets it paint its rubber lines
// over the picture; a tool never waits in a loop of its own. It lives as long as it is chosen in its view.
class CanvasTool : public QObject {
    Q_OBJECT

  public:
    explicit CanvasTool(CVEMOView& view);

    virtual void Press(const CanvasEvent&) {}
    virtual void Move(const CanvasEvent&) {}   // with the left button down
    virtual void Hover(const CanvasEvent&) {}  // without
    virtual void Release(const CanvasEvent&) {}
    virtual void DoubleClick(const CanvasEvent&) {}
    virtual void RightPress(const CanvasEvent&) {}  // while the left button is up
    // Whether a right press during a drag is as good as its release.
    virtual bool RightPressEndsDrag() const { return false; }
    virtual bool Key(QKeyEvent&) { return false; }  // true when the key was for the tool
    // Esc, or another tool was chosen: whatever is under way is given up.
    virtual void Cancel() {}
    // Of an outline or path that is drawn from click to click.
    virtual void TakeBackPoint() { Cancel(); }
    // Ends a path that is being drawn, so that it can be used. False, and the user is told, when it is too
    // short.
    virtual bool EndPath() { return true; }
    // How an outline or path of three points or more is ended and given up; empty without one. What would
    // work on the whole picture in its place waits for it.
    virtual QString UnfinishedLine() const { return {}; }
    // Over the picture, in the view's window.
    virtual void Paint(QPainter&, const ViewMap&) {}
    // How something that is under way goes on and ends. The view shows it, and rather where it covers nothing
    // of a place in its window.
    virtual QString Hint() const { return {}; }
    virtual QRect KeptFreeOfHint() const { return {}; }
    // Whether something is under way that another command must not disturb, though no button is down.
    virtual bool IsBusy() const { return false; }
    // Whether Enter and Esc are for the tool now, though no button is down.
    virtual bool WaitsForKeys() const { return IsBusy(); }

  protected:
    CVEMOView& View() const { return m_view; }
    CVEMODoc& Document() const;
    CLayerImage& Layer() const;
    ToolSettings& Settings() const;
    const ToolOptions& Options() const;
    // Repaints the tool's own lines.
    void Repaint();

  private:
    CVEMOView& m_view;
};
