#include <cstring>

#include "core/base/geometry.h"
#include "core/filter/displace/displace_effects.h"
#include "core/filter/displace/edge_filter.h"
#include "core/filter/hidden_colors.h"
#include "core/picture/box_mean.h"

// Around each edge a soft disc brings the sharp picture back. Seen from one pixel, each edge within reach
// takes a share of what it still lacks; and that can be worked out for a run of pixels at a time.

namespace {

constexpr int kRadius = 10;
constexpr int kRun = 64;
constexpr int kSide = 2 * kRadius - 1;

using Lack = uint16_t[3][kRun];  // for each channel: how far the blurred level is from the sharp one

struct Disc {
    Disc() {
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x)
                weights[y][x] =
                    ClampToByte((kRadius - GetDistance(QPointF(x, y), QPointF(kRadius - 1, kRadius - 1))) *
                                255 / kRadius);
    }
    uchar weights[kSide][kSide];
};

// `edges` (0 or 255) begin where the disc of the run's first pixel begins.
VEMO_WIDE void TakeShares(Lack& __restrict lack, const uchar* edges, const uchar* weights) {
    uchar any = 0;
    for (int i = 0; i < kRun + kSide - 1; ++i) any |= edges[i];
    if (any == 0) return;
    for (int x = 0; x < kSide; ++x) {
        const uchar weight = weights[x];
        if (weight == 0) continue;
        for (int i = 0; i < kRun; ++i) {
            const uint16_t share = edges[x + i] & weight;
#pragma GCC unroll 3
            for (int c = 0; c < 3; ++c) lack[c][i] -= static_cast<uint16_t>(lack[c][i] * share) / 255;
        }
    }
}

// With room around them, so that no run looks outside.
CMaskBitmap MildEdges(QImage picture, int strength) {
    BoxBlur(picture, 6, 6);
    const CMaskBitmap edges = EdgeLevels(
        picture, 100 - strength, [](int edge, int, int) { return edge >= 127 && edge <= 240 ? 255 : 0; });
    CMaskBitmap wide = NewLevels(picture.size() + QSize(kSide + kRun, kSide));
    ForEachRow(picture.height(), [&](int y) {
        std::memcpy(wide.GetRow(y + kRadius - 1) + kRadius - 1, edges.GetRow(y), picture.width());
    });
    return wide;
}

}  // namespace

void ApplySmooth(QImage& picture, const DisplaceFilter& filter) {
    constexpr int kMostWithEdges = 98;
    const QImage before = picture;
    WithoutHiddenColors(
        picture, [&] { BoxBlur(picture, 2 * kRadius, 2 * kRadius); }, kFaintestInMeans);
    if (filter.SmoothStrength > kMostWithEdges) return;

    const CMaskBitmap edges = MildEdges(before, filter.SmoothStrength);
    const Disc disc;
    const ConstRows sharp = RowsToRead(before);
    const Rows rows = RowsToFilter(picture);
    ForEachRow(rows.Height(), [&](int y) {
        for (int left = 0; left < rows.Width(); left += kRun) {
            const int count = std::min(kRun, rows.Width() - left);
            const auto* wanted = reinterpret_cast<const uchar*>(sharp[y] + left);
            auto* now = reinterpret_cast<uchar*>(rows[y] + left);
            Lack lack = {};
            for (int i = 0; i < count; ++i)
                for (int c = 0; c < 3; ++c) lack[c][i] = std::abs(wanted[4 * i + c] - now[4 * i + c]);
            for (int j = 0; j < kSide; ++j) TakeShares(lack, edges.GetRow(y + j) + left, disc.weights[j]);
            for (int i = 0; i < count; ++i) {
                for (int c = 0; c < 3; ++c) {
                    const int level = wanted[4 * i + c];
                    now[4 * i + c] = now[4 * i + c] < level ? level - lack[c][i] : level + lack[c][i];
                }
            }
        }
    });
}
