/*
 * Lends the view a tool for one pick and turns what the mouse does on the canvas into a colour, a
 * point or a line of one layer. Lend hands the tool to the view and then begins it, which puts
 * previews back and hides the dialog. A release, a right press, a cancel and a change of document
 * all give the tool back; the view's ToolGivenBack then brings the dialog back and lets the form
 * tell of a change. Picking a colour is picking a point and reading its pixel.
 */
#include "ui/preview/canvas_picker.h"

#include <QDialog>
#include <QPointer>
#include <memory>
#include <optional>
#include <utility>

#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/look/icons.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/bound_form.h"

using namespace Qt::Literals::StringLiterals;

namespace {

enum class Gesture { Click, Drag };

class PickTool : public CanvasTool {
  public:
    PickTool(CVEMOView& view, const CLayerImage* layer, BoundForm& form, Gesture gesture,
             std::function<void(QLine)> take)
        : CanvasTool(view), m_layer(layer), m_form(&form), m_gesture(gesture), m_take(std::move(take)) {}

    void Begin() {
        Document().PutBackPreviews();
        // A form whose window is no QDialog, such as a page in a panel, stays where it is.
        if (auto* dialog = qobject_cast<QDialog*>(m_form->window())) dialog->hide();
        View().activateWindow();
        connect(&View(), &CVEMOView::ToolGivenBack, this, &PickTool::End, Qt::SingleShotConnection);
        connect(m_form, &QObject::destroyed, this, &PickTool::GiveBack);
        connect(&FrameOf(View()), &CMainFrame::ActiveDocumentChanged, this, &PickTool::GiveBack);
    }

    void Press(const CanvasEvent& event) override {
        m_line = QLine(event.canvas, event.canvas);
        // A click is handled as a drag without length: it is over at the press, with both ends on
        // the same pixel.
        if (m_gesture == Gesture::Click) Release(event);
    }
    void Move(const CanvasEvent& event) override {
        if (m_line) m_line->setP2(event.canvas);
        Repaint();
    }
    void Release(const CanvasEvent& event) override {
        Move(event);
        const int index = Document().IndexOf(m_layer);
        // The layer may have left the document since the tool was lent, so it is looked up before
        // use. The line goes from canvas to layer pixels: with the layer's corner at (100, 50),
        // canvas point (130, 70) becomes (30, 20). This comes before GiveBack, so that the form
        // tells of a change only when the value has been taken.
        if (m_line && m_form && index >= 0)
            m_take(m_line->translated(-Document().LayerRect(index).topLeft()));
        GiveBack();
    }
    void RightPress(const CanvasEvent&) override { GiveBack(); }
    // Whatever command comes in between brings the dialog back first.
    bool IsBusy() const override { return true; }
    void Cancel() override { GiveBack(); }

    void Paint(QPainter& painter, const ViewMap& map) override {
        if (m_line) {
            // The line names whole pixels; half a pixel more puts the arrow's ends in their
            // middles, so pixel (3, 4) is drawn at (3.5, 4.5).
            const QPointF middle(0.5, 0.5);
            DrawMeasureArrow(painter, {map.ToView(m_line->p1() + middle), map.ToView(m_line->p2() + middle)});
        }
    }
    QString Hint() const override {
        return m_gesture == Gesture::Click ? u"在图像上点一下，按 Esc 取消"_s
                                           : u"在图像上拖出一条线，按 Esc 取消"_s;
    }

  private:
    void GiveBack() {
        // Several signals lead here, and by then the view may hold another tool, which must stay.
        if (View().Tool() == this) View().GiveToolBack();
    }

    // Behind another document the dialog stays away: it comes back with its own.
    void End() {
        // A form that is being destroyed has already cleared m_form, so nothing is shown or told
        // for it.
        if (!m_form || FrameOf(View()).ActiveView() != &View() || Document().IndexOf(m_layer) < 0) return;
        if (auto* dialog = qobject_cast<QDialog*>(m_form->window())) {
            dialog->show();
            dialog->activateWindow();
            // The second click of a double click would leave the keys with the main window.
            connect(&View(), &CVEMOView::ClickedAgain, dialog, &QWidget::activateWindow,
                    Qt::UniqueConnection);
        }
        m_form->TellChanged();
    }

    const CLayerImage* m_layer;
    QPointer<BoundForm> m_form;
    const Gesture m_gesture;
    const std::function<void(QLine)> m_take;
    std::optional<QLine> m_line;  // on the canvas
};

void Lend(CVEMOView& view, std::unique_ptr<PickTool> tool, const QCursor& cursor) {
    // The reference is taken first, because `tool` is empty once it has been moved into the view.
    PickTool& lent = *tool;
    view.LendTool(std::move(tool), cursor);
    lent.Begin();
}

}  // namespace

CanvasPicker::CanvasPicker(CVEMOView& view) : m_view(&view), m_layer(&view.GetDocument()->CurrentLayer()) {}

void CanvasPicker::PickColor(BoundForm& form, std::function<void(QRgb)> take) const {
    PickPoint(form, [document = m_view->GetDocument(), layer = m_layer, take](QPoint pixel) {
        document->PutBackPreviews();
        // Zero stands for a pixel beside the layer as well as a transparent one, and neither is
        // taken. An alpha of 1 is already enough.
        const QRgb color = layer->picture.valid(pixel) ? layer->picture.pixel(pixel) : 0;
        if (qAlpha(color) != 0) take(color);
    });
}

void CanvasPicker::PickPoint(BoundForm& form, std::function<void(QPoint)> take) const {
    const auto onLayer = [layer = m_layer, take](QLine line) {
        // Both ends of a click are the same, so p1 is the point. Beside the layer `take` is left
        // out, but the tool is given back all the same.
        if (layer->picture.valid(line.p1())) take(line.p1());
    };
    Lend(*m_view, std::make_unique<PickTool>(*m_view, m_layer, form, Gesture::Click, onLayer),
         ToolCursor(kToolEyedropper));
}

void CanvasPicker::PickLine(BoundForm& form, std::function<void(QLine)> take) const {
    Lend(*m_view, std::make_unique<PickTool>(*m_view, m_layer, form, Gesture::Drag, std::move(take)),
         Qt::CrossCursor);
}
