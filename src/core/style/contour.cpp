/*
 * Stores the control points of a contour in a binary file and reads them back. The table isn't
 * stored, so a free-hand drawing is not kept; loading builds the table anew from the curve. A file
 * is refused unless its length fits its point count exactly and its coordinates are in range.
 */
#include "core/style/contour.h"

#include <QDataStream>
#include <QFileInfo>
#include <algorithm>

#include "core/base/safe_file.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kMostPoints = 256;
// Points may lie a little beside the square.
constexpr int kLowest = -16;
constexpr int kHighest = 276;

constexpr qint64 FileLength(int points) {
    // In 64 bits, so that a count read from a file can't overflow. Three points take 32 bytes.
    return 8 + 8 * qint64(points);
}

}  // namespace

Status SaveCurveFile(const QString& path, const Contour& contour) {
    const std::vector<QPoint>& points = contour.curve.Points();
    if (points.size() > kMostPoints) return Status::Failed(u"曲线的控制点太多，无法存储"_s);
    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    out.setByteOrder(QDataStream::LittleEndian);
    out << qint32(points.size()) << qint32(contour.selected);
    for (const QPoint& point : points) out << qint32(point.x()) << qint32(point.y());
    return WriteSafely(path, bytes);
}

Result<Contour> LoadCurveFile(const QString& path) {
    const Status unusable = Status::Failed(u"“%1”不是可用的曲线文件"_s.arg(QFileInfo(path).fileName()));
    if (QFileInfo(path).size() > FileLength(kMostPoints)) return unusable;
    const Result<QByteArray> bytes = ReadWhole(path, FileLength(kMostPoints));
    if (!bytes) return bytes.GetStatus();

    QDataStream in(*bytes);
    in.setByteOrder(QDataStream::LittleEndian);
    qint32 count = 0, selected = -1;
    in >> count >> selected;
    // With the exact size match, the reads below can't run past the end, whatever count the file
    // claims.
    if (count < 2 || bytes->size() != FileLength(count)) return unusable;
    std::vector<QPoint> points;
    for (int i = 0; i < count; ++i) {
        qint32 x = 0, y = 0;
        in >> x >> y;
        if (std::min(x, y) < kLowest || std::max(x, y) > kHighest) return unusable;
        points.emplace_back(x, y);
    }
    const ControlCurve curve(points);
    // A stored index that isn't an inner point becomes none. `table` is left to its default, which
    // is computed from `curve`.
    return Contour{.curve = curve, .selected = curve.IsInner(selected) ? selected : -1};
}
