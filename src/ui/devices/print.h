#pragma once

#include <QPageLayout>
#include <QPointF>
#include <QPrinter>
#include <QRectF>
#include <QString>
#include <memory>

#include "core/base/status.h"

class CMainFrame;
class CVEMODoc;

// Where a picture lies on the paper. The place is given in parts of the paper's width and height, so that it
// means the same for every printer and for the preview.
struct PrintArea {
    int scale = 100;      // percent of the largest size that fits on the paper
    bool placed = false;  // otherwise it begins where the largest size in the middle of the paper begins
    QPointF place;        // top left corner
};

// The rectangle on a paper of this size; never outside it.
QRectF PrintBox(const PrintArea& area, const QSizeF& paper, const QSizeF& picture);

// Printer and paper of the program.
struct PrintSetup {
    QString printer;  // empty: a PDF file
    QPageLayout page;

    // The system's own printer with its usual paper.
    static PrintSetup Usual();
    static PrintSetup Of(const QPrinter& printer);
    std::unique_ptr<QPrinter> MakePrinter() const;
};

// The paper that a printer has when nobody chooses one.
QPageSize UsualPaper(const QString& printer);

// Prints what the screen shows of a document on one page. It may take a while and can run on any thread.
Status PrintDocument(QPrinter& printer, const CVEMODoc& document, const PrintArea& area);

void AddPrintCommands(CMainFrame& frame);
