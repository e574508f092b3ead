/*
 * Turns control points into a smooth curve in two stages. The constructor drops repeated
 * neighbours and solves once for a tangent at each point that is left; the generators then only
 * read these nodes and blend each chord with the tangents at its two ends. x and y are solved
 * apart but share the same equations, whose coefficients come from chord lengths alone.
 */
#include "core/base/spline_curve.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace {

struct Row {
    float lower = 0, diag = 0, upper = 0;
};

// Ten sweeps, each reading only the one before. What they leave of the error belongs to the curve.
void SolveTangents(const std::vector<Row>& rows, std::vector<float>& values) {
    // `values` comes in as the right sides and leaves as the tangents, so the right sides are kept
    // apart. There must be at least one row, and no diagonal may be 0.
    const size_t last = rows.size() - 1;
    const std::vector<float> right = values;
    for (size_t j = 0; j <= last; ++j) values[j] = right[j] / rows[j].diag;
    std::vector<float> before;
    for (int sweep = 0; sweep < 10; ++sweep) {
        before = values;
        for (size_t j = 0; j <= last; ++j) {
            double rest = right[j];
            if (j > 0) rest -= static_cast<double>(rows[j].lower) * before[j - 1];
            if (j < last) rest -= static_cast<double>(rows[j].upper) * before[j + 1];
            values[j] = static_cast<float>(rest / rows[j].diag);
        }
    }
}

}  // namespace

CSplineCurve::CSplineCurve(const std::vector<QPoint>& points) {
    m_nodes.reserve(points.size());
    // Two equal neighbours would make a chord of length 0, by which a ratio would be divided.
    for (size_t i = 0; i < points.size(); ++i)
        if (i == 0 || points[i] != points[i - 1])
            m_nodes.push_back({static_cast<float>(points[i].x()), static_cast<float>(points[i].y())});
    if (m_nodes.size() > 1) Compute();
}

void CSplineCurve::Compute() {
    std::vector<Node>& node = m_nodes;
    const size_t last = node.size() - 1;
    for (size_t i = 0; i < last; ++i) {
        node[i].dx = node[i + 1].x - node[i].x;
        node[i].dy = node[i + 1].y - node[i].y;
    }
    const auto length = [&](size_t i) {
        return static_cast<float>(
            std::hypot(static_cast<double>(node[i].dx), static_cast<double>(node[i].dy)));
    };
    // The last chord has no successor and keeps its ratio of 1.
    for (size_t i = 0; i + 1 < last; ++i) node[i].ratio = length(i) / length(i + 1);

    // Second derivatives vanish at both ends and match across each joint.
    std::vector<Row> rows(last + 1);
    std::vector<float> x(last + 1), y(last + 1);
    rows[0] = {0, 2, node[0].ratio};
    x[0] = 3 * node[0].dx;
    y[0] = 3 * node[0].dy;
    for (size_t j = 1; j < last; ++j) {
        // Chords of 8 and then 4 pixels along x give r = 2 and, the second being the last, the row
        // 1, 12, 4 with 72 on the right. Tangents 8, 4, 4 fulfil it: 8 + 48 + 16.
        const double r = node[j - 1].ratio;
        rows[j] = {1, static_cast<float>(2 * r * (1 + r)), static_cast<float>(r * r * node[j].ratio)};
        x[j] = static_cast<float>(3 * (r * r * node[j].dx + node[j - 1].dx));
        y[j] = static_cast<float>(3 * (r * r * node[j].dy + node[j - 1].dy));
    }
    rows[last] = {1, 2 * node[last - 1].ratio, 0};
    x[last] = 3 * node[last - 1].dx;
    y[last] = 3 * node[last - 1].dy;

    SolveTangents(rows, x);
    SolveTangents(rows, y);
    for (size_t j = 0; j <= last; ++j) {
        node[j].bx = x[j];
        node[j].by = y[j];
    }
}

std::vector<QPointF> CSplineCurve::GenerateExact() const {
    std::vector<QPointF> points;
    if (m_nodes.size() == 1) points.emplace_back(m_nodes[0].x, m_nodes[0].y);
    for (size_t j = 0; j + 1 < m_nodes.size(); ++j) {
        const Node& from = m_nodes[j];
        const Node& to = m_nodes[j + 1];
        // A tangent is measured in the parameter of the chord that leaves its point; the ratio
        // converts it to that of the arriving chord.
        const float cx = from.ratio * to.bx, cy = from.ratio * to.by;
        const int longer = static_cast<int>(std::max(std::abs(from.dx), std::abs(from.dy)));
        // A chord of (10, 3) gets 10 / 4 = 2 steps and so three points, at t = 0, 0.5 and 1.
        const int steps = std::max(longer / 4, 1);
        for (int i = 0; i <= steps; ++i) {
            const double t = static_cast<float>(static_cast<double>(i) / steps);
            const double h = static_cast<float>(t * t * (3 - 2 * t));
            const double l = static_cast<float>(t * (t - 1) * (t - 1));
            const double g = static_cast<float>(t * t * (t - 1));
            points.emplace_back(from.x + h * from.dx + l * from.bx + g * cx,
                                from.y + h * from.dy + l * from.by + g * cy);
        }
    }
    return points;
}

std::vector<QPoint> CSplineCurve::Generate() const {
    std::vector<QPoint> points;
    for (const QPointF& point : GenerateExact())
        points.emplace_back(static_cast<int>(point.x()), static_cast<int>(point.y()));
    return points;
}
