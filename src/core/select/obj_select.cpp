#include "core/select/obj_select.h"

#include <algorithm>

#include "core/base/rows.h"
#include "core/select/shapes.h"

void CObjSelect::Clear() {
    Free();
    m_backup.Free();
    m_edge.clear();
}

void CObjSelect::CombineWith(const CMaskBitmap& shape, Combine mode, bool isRectangle) {
    if (!IsValid()) mode = Combine::New;
    const QRect there = shape.IsValid() ? shape.GetRect() : QRect();
    const QRect common = IsValid() ? there & GetRect() : QRect();
    // Visits the pixels that both masks cover.
    const auto onBoth = [&](auto&& change) {
        Detach();
        ForEachRow(common.height(), [&](int row) {
            const int y = common.top() + row;
            const uchar* from = shape.GetRow(y - there.top()) + common.left() - there.left();
            uchar* to = GetRow(y - GetOrigin().y()) + common.left() - GetOrigin().x();
            for (int x = 0; x < common.width(); ++x) change(to[x], from[x]);
        });
    };
    switch (mode) {
        case Combine::New:
            if (!shape.IsValid()) {
                Clear();
                return;
            }
            static_cast<CMaskBitmap&>(*this) = shape;
            break;
        case Combine::Add:
            AddMask(shape);
            return;
        case Combine::Subtract:
            onBoth([](uchar& to, uchar from) { to = from == 255 ? 0 : to; });
            break;
        case Combine::Intersect:
            if (common.isEmpty()) {
                Clear();
                return;
            }
            onBoth([&](uchar& to, uchar from) {
                if (from != 255)
                    to = 0;
                else if (!isRectangle)
                    to = to >= 128 ? 255 : 0;
            });
            static_cast<CMaskBitmap&>(*this) = CopyRect(common);
            break;
        case Combine::Exclude: {
            const CMaskBitmap old = *this;
            if (!there.isEmpty() && !GrowTo(there)) return;
            const QRect place = GetRect();
            Detach();
            ForEachRow(there.height(), [&](int row) {
                const int y = there.top() + row;
                uchar* to = GetRow(y - place.top());
                for (int x = there.left(); x <= there.right(); ++x)
                    if (shape.GetRow(row)[x - there.left()] == 255)
                        to[x - place.left()] = old.ValueAt(x, y) >= 128 ? 0 : 255;
            });
            break;
        }
    }
    Finish();
}

void CObjSelect::SelectRect(const QRect& rect, Combine mode, const QRect& bounds) {
    CombineWith(RectMask(rect, bounds), mode, true);
}

void CObjSelect::SelectEllipse(const QRect& rect, Combine mode, const QRect& bounds) {
    CombineWith(EllipseMask(rect, bounds), mode);
}

void CObjSelect::SelectPolygon(const std::vector<QPoint>& points, Combine mode, const QRect& bounds) {
    CombineWith(PolygonMask(points, bounds), mode);
}

void CObjSelect::Invert(const QSize& layer) {
    if (!IsValid()) return;
    CMaskBitmap whole(QRect(QPoint(0, 0), layer));
    if (!whole.IsValid()) return;
    whole.Fill(255);
    whole.Detach();
    const QRect common = whole.GetRect() & GetRect();
    std::vector<QPoint> spans(layer.height(), QPoint(layer.width(), -1));
    ForEachRow(layer.height(), [&](int y) {
        uchar* to = whole.GetRow(y);
        if (y >= common.top() && y <= common.bottom()) {
            const uchar* from = GetRow(y - GetOrigin().y()) - GetOrigin().x();
            for (int x = common.left(); x <= common.right(); ++x) to[x] = from[x] < 128 ? 255 : 0;
        }
        const uchar* end = to + layer.width();
        const uchar* first = std::find(to, const_cast<uchar*>(end), 255);
        if (first == end) return;
        while (end[-1] != 255) --end;
        spans[y] = QPoint(static_cast<int>(first - to), static_cast<int>(end - to) - 1);
    });
    QRect box;
    for (int y = 0; y < layer.height(); ++y)
        if (spans[y].y() >= 0) box |= QRect(QPoint(spans[y].x(), y), QPoint(spans[y].y(), y));
    if (box.isEmpty()) {
        Clear();
        return;
    }
    static_cast<CMaskBitmap&>(*this) = box == whole.GetRect() ? whole : whole.CopyRect(box);
    Finish();
}

void CObjSelect::AddMask(const CMaskBitmap& other) {
    if (!IsValid() || !other.IsValid() || !GrowTo(other.GetRect())) return;
    const QPoint by = other.GetOrigin() - GetOrigin();
    Detach();
    ForEachRow(other.GetHeight(), [&](int y) {
        const uchar* from = other.GetRow(y);
        uchar* to = GetRow(y + by.y()) + by.x();
        for (int x = 0; x < other.GetWidth(); ++x)
            if (from[x] == 255) to[x] = 255;
    });
    Finish();
}

void CObjSelect::SubtractMask(const CMaskBitmap& other) {
    if (IsValid() && other.IsValid()) CombineWith(other, Combine::Subtract);
}

void CObjSelect::Finish(bool softened) {
    FindEdge();
    if (m_edge.size() <= 3)
        Clear();
    else if (!softened)
        m_backup = *this;
}

void CObjSelect::FindEdge() {
    m_edge.clear();
    if (!IsValid()) return;
    const int width = GetWidth(), height = GetHeight();
    const CMaskBitmap& mask = *this;
    std::vector<std::vector<QPoint>> rows(height);
    ForEachRow(height, [&](int y) {
        const uchar* here = mask.GetRow(y);
        const uchar* above = y > 0 ? mask.GetRow(y - 1) : nullptr;
        const uchar* below = y + 1 < height ? mask.GetRow(y + 1) : nullptr;
        for (int x = 0; x < width; ++x) {
            if (here[x] <= 126) continue;
            const auto full = [x](const uchar* row) { return row[x - 1] > 126 && row[x] > 126 && row[x + 1] > 126; };
            const bool inside =
                above && below && x > 0 && x + 1 < width && full(above) && full(here) && full(below);
            if (!inside) rows[y].emplace_back(x, y);
        }
    });
    size_t count = 0;
    for (const auto& row : rows) count += row.size();
    m_edge.reserve(count);
    for (const auto& row : rows) m_edge.insert(m_edge.end(), row.begin(), row.end());
}

std::vector<std::vector<QPoint>> CObjSelect::TraceOutlines() const {
    std::vector<std::vector<QPoint>> outlines;
    CMaskBitmap open;
    if (m_edge.empty() || !open.CreateBlank(GetWidth(), GetHeight())) return outlines;
    for (const QPoint& p : m_edge) open.SetPixel(p.x(), p.y(), 255);
    static constexpr QPoint kSteps[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}};
    for (const QPoint& start : m_edge) {
        if (open.GetPixel(start.x(), start.y()) != 255) continue;
        std::vector<QPoint> chain{start};
        open.SetPixel(start.x(), start.y(), 0);
        for (bool more = true; more;) {
            more = false;
            for (const QPoint& step : kSteps) {
                const QPoint next = chain.back() + step;
                if (open.GetPixel(next.x(), next.y()) != 255) continue;
                open.SetPixel(next.x(), next.y(), 0);
                chain.push_back(next);
                more = true;
                break;
            }
        }
        outlines.push_back(std::move(chain));
    }
    return outlines;
}
