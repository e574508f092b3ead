/*
 * Builds the mask of the connected region of like colour around a seed pixel. Flood works on a
 * mask as large as the picture, taking runs from a stack, filling what touches them and pushing
 * the rows above and below. BuildFloodMask then cuts out the box that was reached and turns the
 * working values into plain 0 and 255.
 */
#include "core/select/flood_mask.h"

#include <algorithm>
#include <cstring>
#include <vector>

#include "core/color/color_match.h"
#include "core/picture/picture.h"

namespace {

// Fills by whole runs of a row. The mask itself remembers what is known: 0 not alike, 1 alike but not
// reached, 255 reached. A row's colours are compared when the fill first comes to it.
class Flood {
  public:
    // The rows point into the buffer of `mask`, which must stay in place while the fill runs.
    Flood(const QImage& picture, CMaskBitmap& mask, QRgb color, int tolerance)
        : m_picture(ReadRows(picture)),
          m_mask(mask.GetRow(0), mask.Image().bytesPerLine(), mask.GetWidth(), mask.GetHeight()),
          m_compared(mask.GetHeight(), false),
          m_color(color),
          m_tolerance(tolerance) {}

    QRect From(QPoint seed) {
        m_open.push_back({seed.y(), seed.x(), seed.x() + 1});
        while (!m_open.empty()) {
            const Run run = m_open.back();
            m_open.pop_back();
            FillBeside(run);
        }
        // `m_right` is one past the last column, `m_bottom` the last row itself.
        return QRect(QPoint(m_left, m_top), QPoint(m_right - 1, m_bottom));
    }

  private:
    struct Run {
        int y, first, end;
    };

    uchar* Row(int y) {
        uchar* row = m_mask[y];
        // Comparing a row twice would wipe out the 255s already in it.
        if (!m_compared[y]) {
            m_compared[y] = true;
            const QRgb* colors = m_picture[y];
            const QRgb color = m_color;
            const int width = m_mask.Width(), tolerance = m_tolerance;
            // From a transparent seed only alpha counts, whatever colours the hidden pixels hold.
            if (qAlpha(color) == 0)
                for (int x = 0; x < width; ++x) row[x] = qAlpha(colors[x]) <= tolerance;
            else
                for (int x = 0; x < width; ++x) row[x] = IsPixelSimilar(colors[x], color, tolerance);
        }
        return row;
    }

    // Fills the runs of row `run.y` that touch the columns of `run`.
    void FillBeside(const Run& run) {
        uchar* row = Row(run.y);
        for (int x = run.first; x < run.end;) {
            // Looks only below or above the run that led here; the run found is then widened to
            // both sides, beyond those columns too.
            const void* next = std::memchr(row + x, 1, run.end - x);
            if (!next) return;
            int first = static_cast<int>(static_cast<const uchar*>(next) - row);
            int end = first + 1;
            while (first > 0 && row[first - 1] == 1) --first;
            while (end < m_mask.Width() && row[end] == 1) ++end;
            // Marked before its neighbours are pushed, so that a later visit finds no 1 here and
            // the fill comes to an end.
            std::memset(row + first, 255, end - first);
            m_left = std::min(m_left, first);
            m_right = std::max(m_right, end);
            m_top = std::min(m_top, run.y);
            m_bottom = std::max(m_bottom, run.y);
            // The row it came from is pushed as well, since the widened run may touch other parts
            // of it.
            if (run.y > 0) m_open.push_back({run.y - 1, first, end});
            if (run.y + 1 < m_mask.Height()) m_open.push_back({run.y + 1, first, end});
            x = end;
        }
    }

    ConstRows m_picture;
    RowsOf<uchar> m_mask;
    std::vector<char> m_compared;
    std::vector<Run> m_open;
    QRgb m_color;
    int m_tolerance;
    int m_left = kMaxPictureSide, m_right = 0, m_top = kMaxPictureSide, m_bottom = 0;
};

}  // namespace

CMaskBitmap BuildFloodMask(const QImage& picture, QPoint seed, int tolerance) {
    CMaskBitmap whole;
    if (!picture.rect().contains(seed) || !whole.CreateBlank(picture.width(), picture.height())) return {};
    // A negative tolerance becomes 0, with which a transparent seed still matches itself.
    const QRect box =
        Flood(picture, whole, ReadRows(picture)[seed.y()][seed.x()], std::max(0, tolerance)).From(seed);
    CMaskBitmap region = whole.CopyRect(box);
    if (!region.IsValid()) return region;
    whole.Free();
    region.Detach();
    ForEachRow(box.height(), [&](int y) {
        // Pixels alike but cut off from the seed are still 1 within the box; they become 0.
        uchar* row = region.GetRow(y);
        for (int x = 0, width = box.width(); x < width; ++x) row[x] = row[x] == 255 ? 255 : 0;
    });
    return region;
}
