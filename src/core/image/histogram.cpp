/*
 * Counts the grey, red, green and blue levels of a picture in one pass, as four runs of 256
 * counters.
 */
#include "core/image/histogram.h"

#include "core/image/pixel_pass.h"

CImageHistogram::CImageHistogram(const QImage& picture)
    : m_counts(CountPixels<4 * 256>(picture,
                                    [](auto& counts, QRgb c) {
                                        // Transparent pixels count too, so each run adds up to
                                        // m_total.
                                        ++counts[Gray * 256 + GrayOf(c)];
                                        ++counts[Red * 256 + qRed(c)];
                                        ++counts[Green * 256 + qGreen(c)];
                                        ++counts[Blue * 256 + qBlue(c)];
                                    })),
      m_total(picture.width() * picture.height()) {}
