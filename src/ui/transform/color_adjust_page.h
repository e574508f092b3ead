#pragma once

#include <QImage>
#include <QWidget>

#include "core/effect/color_adjustment.h"
#include "core/effect/vignette.h"

class PictureView;

// The page of the unified adjustment with colours, brightness and the vignette, one group of rows at a time.
class CColorAdjustPage : public QWidget {
  public:
    enum Group { ColorGroup, BrightnessGroup, VignetteGroup };

    struct Values {
        int group = ColorGroup;
        ColorAdjustment colors;
        Vignette vignette;  // takes part only while its group is shown

        void ApplyToImage(QImage& picture, QImage* samples = nullptr) const;
    };

    // `samples` are the SampleColors of what the thumbnail shows.
    CColorAdjustPage(const QImage& thumbnail, const QImage& samples);

    const Values& Now() const { return m_values; }
    // The thumbnail with the values applied.
    const QImage& Previewed() const;

  private:
    void Preview();
    void DrawEllipse(QPainter& painter) const;

    Values m_values;
    const QImage m_thumbnail, m_samples;
    PictureView* m_view;
};
