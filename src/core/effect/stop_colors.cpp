/*
 * Samples a gradient into a table: each index becomes a position from 0 to just below 1, which is
 * blended between the stops on both sides of it.
 */
#include "core/effect/stop_colors.h"

QRgb InterpolateStopColour(const ColorStop& from, const ColorStop& to, float position) {
    const float start = static_cast<float>(from.position), end = static_cast<float>(to.position);
    // Equal positions would divide by zero below.
    if (start == end || position == start) return from.color;
    if (position == end) return to.color;
    const auto mix = [&](int a, int b) {
        return static_cast<int>((b * (position - start) + a * (end - position)) / (end - start));
    };
    return qRgba(mix(qRed(from.color), qRed(to.color)), mix(qGreen(from.color), qGreen(to.color)),
                 mix(qBlue(from.color), qBlue(to.color)), mix(qAlpha(from.color), qAlpha(to.color)));
}

std::vector<QRgb> BuildStopColourTable(int count, int steps, const std::vector<ColorStop>& stops) {
    if (count < 1 || count > 65535 || stops.size() < 2) return {};
    std::vector<QRgb> table(count);
    // Positions never fall as i grows, so the search goes on from the last segment.
    size_t segment = 0;
    for (int i = 0; i < count; ++i) {
        // With 256 entries and 4 steps, entry 100 lies in band 1, at 1.5 / 4 = 0.375.
        float position = static_cast<float>(i) / count;
        // The middle of one of the bands.
        if (steps > 0) position = (static_cast<qint64>(i) * steps / count + 0.5f) / steps;
        while (segment + 2 < stops.size() && position >= stops[segment + 1].position) ++segment;
        table[i] = InterpolateStopColour(stops[segment], stops[segment + 1], position);
    }
    return table;
}
