/*
 * Both erasers read their options once, at the press, and return a function that renders one dab
 * with them. The plain eraser needs only a fixed colour; the background eraser also carries a
 * sample from dab to dab.
 */
#include "ui/tools/paint/eraser_tools.h"

#include "core/brush/eraser.h"

TipTool::DabFunction ToolEraser::Prepare(const CanvasEvent&, const QImage& tip) {
    enum Row { Foreground, Background };
    // Stays empty for the third row of the mode list, which erases instead of covering.
    std::optional<QRgb> color;
    if (Options().m_nEraserMode == Foreground) color = Options().foreground;
    if (Options().m_nEraserMode == Background) color = Options().background;
    const int opacity = PercentToByte(Options().m_nEraserOpacity);
    return [=, this, stencil = Stencil(tip)](QPoint center) {
        return RenderEraser(Target(), stencil, center, opacity, color);
    };
}

TipTool::DabFunction ToolBackgroundEraser::Prepare(const CanvasEvent& press, const QImage& tip) {
    const EraserSampling sampling{Options().m_nBgEraserSampling};
    const EraserLimit limit{Options().m_nBgEraserLimits};
    const int tolerance = Options().m_nBgEraserTolerance;
    QRgb sample = sampling == EraserSampling::BackgroundColor ? Options().background
                                                              : NearestPixel(Before(), press.layer);
    return [=, this, stencil = Stencil(tip, kBackgroundEraserStencil)](QPoint center) mutable {
        // The dab at the press keeps the sample just taken there. Later ones replace it, and the
        // mutable closure hands it on.
        if (sampling == EraserSampling::Continuous && center != press.layer)
            sample = NextEraserSample(Before(), stencil, center, sample, tolerance);
        return RenderBackgroundEraser(Target(), stencil, center, sample, tolerance, limit);
    };
}
