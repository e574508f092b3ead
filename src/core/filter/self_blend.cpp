#include "core/filter/self_blend.h"

#include "core/blend/modes.h"

// Greys tell all: the other modes take each channel alone, and those that look at the whole colour have
// nothing to choose or exchange between equals.
SelfBlend::SelfBlend(int modeRow) : m_tables(256 * 256) {
    for (int weight = 0; weight < 256; ++weight) {
        for (int level = 0; level < 256; ++level) {
            const QRgb grey = qRgb(level, level, level);
            const int blended = qGreen(BlendPixel(modeRow, grey, grey, 255 - weight));
            m_tables[weight * 256 + level] = static_cast<uchar>(blended);
            m_changes |= blended != level;
        }
    }
}
