#include "core/picture/box_mean.h"

#include <algorithm>
#include <vector>

#include "core/picture/picture.h"

namespace {

// One direction of a window: what it reads at each place, from `before` places outside the picture to its far
// end. The window of pixel i is `at[i]` … `at[i + length - 1]`; the number `count` stands for nothing.
struct Axis {
    int length;
    std::vector<int> at;
    std::vector<int> read;  // how many places of a pixel's window count for its mean

    Axis(int count, int size, int before, Edge edge) : length(size), at(count + size), read(count, size) {
        const int margin = std::max(before, size - 1 - before);
        for (int i = 0; i < count + size; ++i) {
            int p = i - before;
            if (p < 0 || p >= count) {
                if (edge == Edge::Inside || edge == Edge::Zero) {
                    at[i] = count;
                    continue;
                }
                if (edge == Edge::Strip) p += p < 0 ? margin : -margin;
            }
            at[i] = std::clamp(p, 0, count - 1);
        }
        if (edge != Edge::Inside) return;
        for (int i = 0; i < count; ++i)
            read[i] = std::max(1, std::min(count, i - before + size) - std::max(0, i - before));
    }
};

// `Channels` of the `Step` bytes of a pixel receive their mean, the others stay.
template <int Channels, int Step>
void MeanOfRows(const QImage& from, uchar* to, const Axis& columns, const Axis& rows, int first, int end) {
    const int width = from.width();
    const qsizetype pitch = from.bytesPerLine();
    const uchar* bits = from.constBits();

    const std::vector<uchar> nothing(width * Step, 0);
    const auto row = [&](int i) {
        return rows.at[i] == from.height() ? nothing.data() : bits + rows.at[i] * pitch;
    };

    // The sums of the window's rows, column by column, and one zero for "nothing".
    std::vector<int> sums((width + 1) * Step, 0);
    for (int j = first; j < first + rows.length; ++j) {
        const uchar* in = row(j);
        for (int i = 0; i < width * Step; ++i) sums[i] += in[i];
    }

    std::vector<double> share(width);
    int rowsRead = 0;
    for (int y = first; y < end; ++y) {
        if (y > first) {
            const uchar* in = row(y + rows.length - 1);
            const uchar* out = row(y - 1);
            for (int i = 0; i < width * Step; ++i) sums[i] += in[i] - out[i];
        }
        if (rowsRead != rows.read[y]) {
            rowsRead = rows.read[y];
            for (int x = 0; x < width; ++x)
                share[x] = 1.0 / (static_cast<double>(columns.read[x]) * rowsRead);
        }
        double window[Channels] = {};
        for (int i = 0; i < columns.length; ++i)
            for (int k = 0; k < Channels; ++k) window[k] += sums[columns.at[i] * Step + k];
        uchar* line = to + y * pitch;
        for (int x = 0; x < width; ++x, line += Step) {
            // The half keeps an exact quotient from falling just below itself.
            for (int k = 0; k < Channels; ++k)
                line[k] = static_cast<uchar>(static_cast<int>((window[k] + 0.5) * share[x]));
            const int* in = &sums[columns.at[x + columns.length] * Step];
            const int* out = &sums[columns.at[x] * Step];
            for (int k = 0; k < Channels; ++k) window[k] += in[k] - out[k];
        }
    }
}

}  // namespace

QImage BoxMean(const QImage& picture, BoxWindow window) {
    if (picture.isNull()) return picture;
    const Axis columns(picture.width(), std::max(1, window.width), window.left, window.edge);
    const Axis rows(picture.height(), std::max(1, window.height), window.above, window.edge);
    if (columns.length == 1 && rows.length == 1) return picture;
    QImage result = picture;
    Detach(result);
    uchar* to = result.bits();
    if (!to) return picture;
    // Each band begins with the sums of a whole window: few bands when the window is high.
    const int least = std::clamp(rows.length, 16, std::max(16, picture.height() / 8));
    ForEachBand(
        picture.height(),
        [&](int first, int end) {
            if (picture.depth() == 8)
                MeanOfRows<1, 1>(picture, to, columns, rows, first, end);
            else if (window.keepAlpha)
                MeanOfRows<3, 4>(picture, to, columns, rows, first, end);
            else
                MeanOfRows<4, 4>(picture, to, columns, rows, first, end);
        },
        least);
    return result;
}

void BoxBlur(QImage& picture, int width, int height) {
    picture = BoxMean(
        picture, {.width = width, .height = height, .above = std::max(0, height - 1), .keepAlpha = true});
}

void BoxBlurPadded(QImage& picture, int size) {
    if (size < 2 || size >= picture.width() || size >= picture.height()) return;
    BoxWindow window = BoxWindow::Square(size, Edge::Strip);
    window.above = size - 1 - size / 2;
    picture = BoxMean(picture, window);
}
