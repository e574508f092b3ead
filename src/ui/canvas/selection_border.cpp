/*
 * Draws the dashed border of a selection into two window-sized pictures whose dashes are opposite
 * in colour, so that blinking only means painting the other one. Prepare walks the selection's
 * edge pixels, maps them to the window and has Dashes set dots in both pictures. Dashes also notes
 * which cells of 64 pixels were touched; these become the region that Paint draws. Prepare must
 * run again when the selection, map or window size changes.
 */
#include "ui/canvas/selection_border.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kCell = 64;
constexpr QRgb kDark = 0xff000000, kLight = 0xffffffff;

// Paints dashes of four pixels, black and white in turn; the second picture has them the other way round.
class Dashes {
  public:
    Dashes(QImage (&phases)[2], std::vector<char>& cells, int across)
        : m_phases(phases), m_cells(cells), m_across(across), m_size(phases[0].size()) {
        // The pictures must be allocated and filled before this, and not be replaced while it is
        // in use: it keeps raw pointers to their pixels. The step counts pixels, not bytes.
        for (int i = 0; i < 2; ++i) {
            m_bits[i] = reinterpret_cast<QRgb*>(phases[i].bits());
            m_step = phases[i].bytesPerLine() / 4;
        }
    }
    // `falls` is whether the border runs down to the right here: the dashes follow it.
    void Dot(int x, int y, bool falls) {
        if (x < 0 || y < 0 || x >= m_size.width() || y >= m_size.height()) return;
        // With falls, (5, 2) gives 7 >> 2 = 1, dark, and (8, 0) gives 2, light. The shift rounds
        // down below zero too, so dashes keep their four pixels where x - y is negative.
        const bool dark = ((falls ? x + y : x - y) >> 2) & 1;
        m_bits[0][y * m_step + x] = dark ? kDark : kLight;
        m_bits[1][y * m_step + x] = dark ? kLight : kDark;
        m_cells[(y / kCell) * m_across + x / kCell] = 1;
    }
    void Line(int x1, int y1, int x2, int y2, bool falls) {
        if (y1 == y2)
            for (int x = std::max(0, x1); x <= std::min(x2, m_size.width() - 1); ++x) Dot(x, y1, falls);
        else
            for (int y = std::max(0, y1); y <= std::min(y2, m_size.height() - 1); ++y) Dot(x1, y, falls);
    }

  private:
    QImage (&m_phases)[2];
    std::vector<char>& m_cells;
    int m_across;
    QSize m_size;
    QRgb* m_bits[2];
    qsizetype m_step;
};

}  // namespace

void SelectionBorder::Clear() {
    m_cells = QRegion();
    for (QImage& phase : m_phases) phase = QImage();
}

void SelectionBorder::Prepare(const CObjSelect& selection, QPoint layer, const ViewMap& map,
                              const QSize& window) {
    Clear();
    if (!selection.IsValid() || window.isEmpty()) return;
    for (QImage& phase : m_phases) {
        phase = QImage(window, QImage::Format_ARGB32_Premultiplied);
        // Without memory for both pictures there is no border at all, rather than one that
        // vanishes at every other blink.
        if (phase.isNull()) return Clear();
        phase.fill(0);
    }
    const int columns = (window.width() + kCell - 1) / kCell, rows = (window.height() + kCell - 1) / kCell;
    std::vector<char> cells(static_cast<size_t>(columns) * rows, 0);
    Dashes dashes(m_phases, cells, columns);
    const QPoint origin = selection.GetOrigin() + layer;
    const double z = map.zoom;
    const auto viewX = [&](int x) {
        return static_cast<int>(std::floor(map.origin.x() + (origin.x() + x) * z));
    };
    const auto viewY = [&](int y) {
        return static_cast<int>(std::floor(map.origin.y() + (origin.y() + y) * z));
    };
    // How far to look for the way the border runs: single steps of a slope say nothing.
    const int reach = static_cast<int>(std::ceil(2 / std::min(1.0, z)));
    for (const QPoint& p : selection.EdgePixels()) {
        const int left = viewX(p.x()), top = viewY(p.y());
        // A pixel ends just before the next one begins: at zoom 2.5 and origin 0, pixel 1 covers 2
        // to 4. Reduced, it still keeps one window pixel.
        const int right = std::max(left, viewX(p.x() + 1) - 1), bottom = std::max(top, viewY(p.y() + 1) - 1);
        if (left >= window.width() || top >= window.height() || right < 0 || bottom < 0) continue;
        const auto isIn = [&](int x, int y) { return selection.GetPixel(p.x() + x, p.y() + y) > 126; };
        const int across = isIn(reach, 0) - isIn(-reach, 0), down = isIn(0, reach) - isIn(0, -reach);
        // Selected to the right and above gives 1 * -1, a border that falls. Straight edges give 0
        // and count as falling, as x + y changes along them as well.
        const bool falls = across * down <= 0;
        if (z <= 1) {
            dashes.Dot(left, top, falls);
            continue;
        }
        // Enlarged, the border runs between the pixels that are selected and those that are not.
        if (!isIn(-1, 0)) dashes.Line(left, top, left, bottom, falls);
        if (!isIn(1, 0)) dashes.Line(right, top, right, bottom, falls);
        if (!isIn(0, -1)) dashes.Line(left, top, right, top, falls);
        if (!isIn(0, 1)) dashes.Line(left, bottom, right, bottom, falls);
    }
    // Rows of touched cells become rectangles, so that the region stays simple.
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            if (!cells[y * columns + x]) continue;
            int end = x + 1;
            while (end < columns && cells[y * columns + end]) ++end;
            m_cells += QRect(x * kCell, y * kCell, (end - x) * kCell, kCell);
            // The loop's own step then passes over `end`, which is known to be untouched or past
            // the row.
            x = end;
        }
}

void SelectionBorder::Paint(QPainter& painter, bool isPale) const {
    constexpr double kPale = 0.35;
    const QImage& phase = m_phases[m_phase];
    if (phase.isNull()) return;
    painter.setOpacity(isPale ? kPale : 1);
    for (const QRect& rect : m_cells)
        if (!painter.hasClipping() || painter.clipBoundingRect().intersects(rect))
            painter.drawImage(rect, phase, rect);
    painter.setOpacity(1);
}
