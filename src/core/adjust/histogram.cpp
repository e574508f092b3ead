/*
 * Fills four rows of 256 counts in a single pass, each row starting at its channel times 256, so a
 * red of 10 is counted at 266.
 */
#include "core/adjust/histogram.h"

#include "core/picture/pixel_pass.h"

CImageHistogram::CImageHistogram(const QImage& picture)
    : m_counts(CountPixels<4 * 256>(picture,
                                    [](auto& counts, QRgb c) {
                                        ++counts[Gray * 256 + GreyLevel(c)];
                                        ++counts[Red * 256 + qRed(c)];
                                        ++counts[Green * 256 + qGreen(c)];
                                        ++counts[Blue * 256 + qBlue(c)];
                                    })),
      m_total(picture.width() * picture.height()) {}
