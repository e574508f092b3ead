#pragma once

#include <QAbstractScrollArea>
#include <QTimer>
#include <algorithm>
#include <functional>
#include <memory>

#include "core/document/document.h"
#include "ui/canvas/canvas_host.h"
#include "ui/canvas/canvas_tool.h"
#include "ui/canvas/selection_border.h"

// The window on one document: shows its picture at a zoom, scrolls it, and hands mouse and keys to the tool.
class CVEMOView : public QAbstractScrollArea {
    Q_OBJECT

  public:
    CVEMOView(CanvasHost& host, CVEMODoc& document, QWidget* parent = nullptr);
    ~CVEMOView() override;

    CVEMODoc* GetDocument() const { return &m_document; }
    CanvasHost& Host() const { return m_host; }

    void SetTool(std::unique_ptr<CanvasTool> tool);
    CanvasTool* Tool() const { return m_tool.get(); }

    // For a command or dialog that works on the canvas for a while: its tool stands in for the chosen one
    // until GiveToolBack, which the tool may call itself. Esc, choosing a tool and lending another give it
    // back too.
    void LendTool(std::unique_ptr<CanvasTool> tool, const QCursor& cursor);
    void GiveToolBack();
    bool IsToolLent() const { return m_lent; }

    // A button is down, or the tool has something under way.
    bool IsTracking() const { return m_pressed || (m_tool && m_tool->IsBusy()); }
    bool IsPressed() const { return m_pressed; }
    void CancelTool();

    // At the bottom of the picture, or at its top where the mouse or a hint of the tool is in the way. It
    // goes with whatever is done next, and so must be given after the signals of what it answers.
    void ShowHint(const QString& text);
    const QString& Hint() const { return m_hint; }

    static constexpr double kZoomStep = 1.25;
    static constexpr double kLeastZoom = 0.04;
    static constexpr double kMostZoom = 16.0;
    double GetZoom() const { return m_map.zoom; }
    // What steps and sliders reach: the usual bounds, widened to the zoom of the last fit.
    double LeastZoom() const { return std::min(kLeastZoom, m_fitted); }
    double MostZoom() const { return std::max(kMostZoom, m_fitted); }
    // Keeps the canvas point under `anchor` (in the view's window) where it is; without one, the middle.
    void SetZoom(double zoom, std::optional<QPointF> anchor = {});
    // A step that would pass 100 % ends there, so that it can be reached from every zoom.
    void ZoomIn(std::optional<QPointF> anchor = {});
    void ZoomOut(std::optional<QPointF> anchor = {});
    // All that is seen, where it lies now.
    void OnZoomFitScreen();
    void OnZoomActualPixels() { SetZoom(1); }
    // For a picture that has just been opened: one that is larger than the window is shown whole. It stays
    // so, whatever becomes of it and of the window's panels, until somebody does something with the view or
    // lays something on the picture that sticks out.
    void BeginWhole();
    void OnZoomToScreenSize();
    void ScrollBy(QPoint by);
    // Scrolls so that a canvas point is in the middle.
    void CenterOn(QPointF canvas);

    const ViewMap& Map() const { return m_map; }
    // The same for pixels of the current layer.
    ViewMap LayerMap() const;
    // The part of the canvas that the window shows.
    QRectF VisibleCanvas() const;
    CanvasEvent EventAt(QPointF view) const;

    // Things that are drawn over the picture in every view: notes, bounds, slices, shapes, texts. A room adds
    // its own once; lower orders are drawn first.
    using Overlay = std::function<void(QPainter&, const CVEMOView&)>;
    static void AddOverlay(int order, Overlay overlay);

  signals:
    void MapChanged();  // zoom, scroll position or size
    void PointerMoved(const CanvasEvent& event);
    void PointerLeft();
    void ToolGivenBack();  // a lent tool has ended, for whatever reason
    void ClickedAgain();   // the second click of a double click, which has ended one

  protected:
    bool event(QEvent* event) override;
    bool viewportEvent(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void scrollContentsBy(int dx, int dy) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

  private:
    void EndDrag();
    void InsideTool(const std::function<void()>& call);
    // The window's, in zoomed pixels of the canvas: where the scroll bars stand.
    QPoint Corner() const;
    // All that is seen; while an opened picture stays whole, that too, even when it is hidden.
    QRect All() const;
    void FitAll(double mostZoom);
    // The window stays where it is on the canvas, whatever becomes of the layers. It moves by itself only
    // when it or the bottom layer has another size, and when a layer is deleted or none is in sight any more.
    void Layout();
    // Adjusted, what fits lies in the middle, and what doesn't fills the window.
    void Place(double zoom, QPoint corner, bool adjusted);
    void ShowFromCorner(double zoom);
    // Of the screen's pixel there: what lies under its middle is what it shows.
    QPointF MiddleOfPixel(QPointF view) const;
    void DrawHints(QPainter& painter) const;
    void Stale(const QRect& canvas);
    void ComposeStale();
    void RenewBorders();
    void PrepareBorders();
    void Blink();

    CanvasHost& m_host;
    CVEMODoc& m_document;
    std::unique_ptr<CanvasTool> m_tool;
    std::unique_ptr<CanvasTool> m_resting;  // the chosen tool, while another one is lent
    bool m_lent = false;
    bool m_pressedLent = false;  // it was at the last press
    QString m_hint;
    bool m_hintAtTop = false;
    QPoint m_mouse;  // where it was last, in the window
    bool m_pressed = false;
    CanvasEvent m_lastDrag;
    bool m_insideTool = false;
    bool m_dragLost = false;  // while the tool was at work

    ViewMap m_map;
    double m_fitted = 1;  // the zoom that the last fit reached
    // When the canvas was placed last.
    QSize m_windowSize;
    QSize m_bottomSize;  // of the bottom layer
    int m_layerCount = 0;
    bool m_placing = false;  // the scroll bars move by the view's own doing
    bool m_whole = false;    // no part of the picture has been chosen yet
    QImage m_shown;          // what the window shows of the picture, in device pixels
    QRegion m_stale;         // parts of it that must be composed again
    int m_turned = 0;        // of the mouse wheel, short of a notch
    SelectionBorder m_border;
    bool m_bordersStale = false;
    std::vector<SelectionBorder> m_restingBorders;  // of the other layers: pale, and they don't blink
    QTimer m_blink;
};
