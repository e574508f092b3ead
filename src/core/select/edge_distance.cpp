#include "core/select/edge_distance.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "core/base/rows.h"
#include "core/base/work.h"

// First each pixel learns how far it is within its column from the nearest pixel of the other kind (negative
// when it is not selected); then each row finds the column that gives the shortest way.
namespace {

constexpr float kFar = 1 << 20;

// The squared distance of a row's pixels from one place is a parabola. It is the lowest from `begin` on.
struct Parabola {
    int column;
    double height;
    double begin;
};

void AddToEnvelope(std::vector<Parabola>& envelope, int column, double height) {
    double begin = -kFar;
    while (!envelope.empty()) {
        const Parabola& last = envelope.back();
        begin = ((height - last.height) / (column - last.column) + column + last.column) / 2;
        if (begin > last.begin) break;
        envelope.pop_back();
    }
    envelope.push_back({column, height, envelope.empty() ? -double(kFar) * kFar : begin});
}

// A run of pixels of one kind; its neighbours in the row, if there are any, are of the other.
void MeasureRun(std::span<float> row, int first, int end, std::vector<Parabola>& envelope) {
    const bool inside = row[first] > 0;
    envelope.clear();
    if (first > 0) AddToEnvelope(envelope, first - 1, 0);
    for (int x = first; x < end; ++x) AddToEnvelope(envelope, x, double(row[x]) * row[x]);
    if (end < std::ssize(row)) AddToEnvelope(envelope, end, 0);
    size_t lowest = 0;
    for (int x = first; x < end; ++x) {
        while (lowest + 1 < envelope.size() && envelope[lowest + 1].begin <= x) ++lowest;
        const double across = x - envelope[lowest].column;
        const float distance = std::sqrt(static_cast<float>(across * across + envelope[lowest].height));
        row[x] = inside ? distance - 1 : -distance;
    }
}

}  // namespace

EdgeDistance::EdgeDistance(const CMaskBitmap& selection, int margin)
    : m_box(selection.GetRect() + (QMargins() + std::max(margin, 1))), m_depths(Index(0, m_box.height())) {
    MeasureColumns(selection);
    MeasureRows();
}

void EdgeDistance::MeasureColumns(const CMaskBitmap& selection) {
    const RowsOf<const uchar> levels = selection.Levels();
    const QPoint corner = selection.GetOrigin() - m_box.topLeft();
    ForEachBand(m_box.width(), [&](int first, int end) {
        // The first row lies outside the selection.
        std::fill(m_depths.data() + first, m_depths.data() + end, -kFar);
        for (int y = 1; y < m_box.height(); ++y) {
            StopIfGivenUp();
            float* row = &m_depths[Index(0, y)];
            const float* above = row - m_box.width();
            for (int x = first; x < end; ++x) {
                const int u = x - corner.x(), v = y - corner.y();
                const bool inside = levels.Contains(u, v) && levels[v][u] > 128;
                row[x] = inside ? std::max(above[x], 0.f) + 1 : std::min(above[x], 0.f) - 1;
            }
        }
        for (int y = m_box.height() - 2; y >= 0; --y) {
            float* row = &m_depths[Index(0, y)];
            const float* below = row + m_box.width();
            for (int x = first; x < end; ++x)
                row[x] = std::clamp(row[x], std::min(below[x], 0.f) - 1, std::max(below[x], 0.f) + 1);
        }
    });
}

void EdgeDistance::MeasureRows() {
    const int width = m_box.width();
    std::vector<float> deepest(m_box.height());
    ForEachThinBand(m_box.height(), [&](int firstRow, int endRow) {
        std::vector<Parabola> envelope;
        for (int y = firstRow; y < endRow; ++y) {
            const std::span row(&m_depths[Index(0, y)], width);
            for (int first = 0, end = 0; first < width; first = end) {
                while (end < width && (row[end] > 0) == (row[first] > 0)) ++end;
                MeasureRun(row, first, end, envelope);
            }
            deepest[y] = std::ranges::max(row);
        }
    });
    m_deepest = std::max(0.f, std::ranges::max(deepest));
}
