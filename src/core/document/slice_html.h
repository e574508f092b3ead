#pragma once

#include <QImage>
#include <QStringList>
#include <vector>

#include "core/base/status.h"
#include "core/document/slice_set.h"

// A picture as a web page: one table, cut along all edges of the slices, with a PNG file for each cell in a
// folder beside the page. A cell has the link and the texts of the slice that it lies in.
class SliceHtml {
  public:
    static inline const QString kFolder = QStringLiteral("vemoimages_forhtml");

    SliceHtml(const CSliceSet& set, const QImage& picture, const QString& title, int tableNumber);

    // In GBK; what that lacks is written as numbers.
    QByteArray WriteHtmlPage() const;
    // Whether the page at `path` would write over pictures that are there, perhaps those of another page.
    bool ReplacesPictures(const QString& path) const;
    // The page comes last, so that there is none whose pictures are missing.
    Status ExportHtml(const QString& path) const;

  private:
    struct Cell {
        QRect rect;
        QString file;
        CSliceRecord slice;
    };

    QImage m_picture;
    QString m_title;
    int m_tableNumber;
    int m_columns;
    std::vector<Cell> m_cells;  // row by row
};
