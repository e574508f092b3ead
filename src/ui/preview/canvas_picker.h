#pragma once

#include <QLine>
#include <QRgb>
#include <functional>

class BoundForm;
class CLayerImage;
class CVEMOView;

// Lets a modeless dialog or a panel page take something from the canvas. Previews are put back and a dialog
// steps aside until the user has clicked, pressed Esc or chosen a tool; then it is there again, and the form
// tells of a change, so that its preview comes back. `take` is called only when something was picked.
//
//     connect(button, &QAbstractButton::clicked, &form, [this, &form] {
//         picker.PickColor(form, [this](QRgb picked) { color = picked; });
//     });
class CanvasPicker {
  public:
    // Picks from the layer that is current now.
    explicit CanvasPicker(CVEMOView& view);

    // Nothing is picked beside the layer, or where it is transparent.
    void PickColor(BoundForm& form, std::function<void(QRgb)> take) const;
    // A pixel of the layer.
    void PickPoint(BoundForm& form, std::function<void(QPoint)> take) const;
    // A dragged line, in pixels of the layer; its ends may lie beside it.
    void PickLine(BoundForm& form, std::function<void(QLine)> take) const;

  private:
    CVEMOView* m_view;
    const CLayerImage* m_layer;
};
