#pragma once

#include <QRect>
#include <QString>
#include <vector>

// A part of a layer that becomes a picture of its own in a web page.
struct CSliceRecord {
    QRect rect;    // pixels of the layer
    QString name;  // begins the names of its picture files
    QString url;
    QString target;  // the window in which the link opens
    QString text;    // for the browser's status bar
    QString alt;
};

// The slices of a document. They belong to one layer at a time, which is known by its number and not by its
// place among the others.
class CSliceSet {
  public:
    static constexpr int kLeastSide = 4;  // of a slice that is dragged

    std::vector<CSliceRecord> slices;  // in the order in which they were added

    int LayerId() const { return m_layerId; }

    // The slices of another layer go.
    void AddSlice(int layerId, const QRect& rect);
    // A grid over the whole layer, row by row, in place of all others. No cell is less than a pixel.
    void SplitEvenly(int layerId, int columns, int rows, const QSize& layer);

    // The slice at a pixel, or -1. Of several it is the smallest, so that each can be reached.
    int IndexAt(QPoint point) const;
    // A cell of a grid can't leave a hole: it becomes one slice with its neighbours.
    void DeleteAt(QPoint point);

  private:
    int m_layerId = -1;
    bool m_grid = false;
};
