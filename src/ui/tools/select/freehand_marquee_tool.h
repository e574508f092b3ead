#pragma once

#include "ui/tools/select/outline_tool.h"

// Selects what is drawn around; the outline follows the layer's border where the mouse leaves it. Like every
// marquee it removes the selection with a click.
class ToolFreehandMarquee : public DrawnOutlineTool {
    Q_OBJECT

  public:
    explicit ToolFreehandMarquee(CVEMOView& view) : DrawnOutlineTool(view, kToolFreehandMarquee) {}

  protected:
    QPoint Held(QPoint point) const override;
    void Finish(const std::vector<QPoint>& way, bool isClick) override;
};
