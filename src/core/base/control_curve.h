#pragma once

#include <QPoint>
#include <array>
#include <vector>

// A curve between two ends, drawn through control points. In each point y is what goes in and x what comes
// out; both count from 0.
class ControlCurve {
  public:
    // At least two points; fewer give the straight curve.
    explicit ControlCurve(std::vector<QPoint> points = {{0, 0}, {127, 127}, {255, 255}});

    const std::vector<QPoint>& Points() const { return m_points; }
    int LastPoint() const { return static_cast<int>(m_points.size()) - 1; }
    bool IsInner(int index) const { return index > 0 && index < LastPoint(); }

    // The control point nearest to a place that is within reach of it; -1 without one.
    int HitTestPoint(QPoint place) const;
    // Makes a control point of a place that lies on the curve, between the ends. Returns its index, or -1.
    int InsertPoint(QPoint place);
    // A point may pass its neighbours: the curve follows the order of the list.
    void MovePoint(int index, QPoint place);
    // The ends stay.
    bool RemovePoint(int index);

    // What each level 0 … 255 becomes. It is the mean of the curve's pixels at that level, and exact at the
    // ends, whose values go on beyond them; places beyond 255 count as 255.
    std::array<uchar, 256> Table() const;

    // An end of the line: its level, and how many levels the point next to it lies away (0 without one).
    struct End {
        int level;
        int gap;
    };
    std::array<End, 2> Ends() const;  // the lower level first

    // Every pixel along the curve from its start to its end; joints are repeated.
    std::vector<QPoint> Trace() const;

  private:
    std::vector<QPoint> m_points;
};

// Draws a line into a table by hand, between two places as above.
void DrawIntoTable(std::array<uchar, 256>& table, QPoint from, QPoint to);

// A line that is dragged up or down beside one of its ends leaves that end alone where it was, and the last
// step to it would be specks in a picture. Where the hand was near, level 0 or 255 takes its neighbour's
// value, unless the line is only steep. Where it was farther away, the levels before the end lead evenly to
// it.
void TakeInLooseEnds(std::array<uchar, 256>& table,
                     const std::array<ControlCurve::End, 2>& ends = {{{0, 0}, {255, 0}}});
