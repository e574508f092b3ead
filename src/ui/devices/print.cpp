/*
 * Works out where a picture lies on the paper and prints it there. PrintSetup keeps printer and
 * page as plain values and makes a QPrinter from them on demand. PrintDocument sends a printer's
 * job straight to Paint, which composes the document and draws it into the rectangle from
 * PrintBox. A PDF is painted to a temporary name under WriteSafely, and its end is checked before
 * it counts as done.
 */
#include "ui/devices/print.h"

#include <QFile>
#include <QPainter>
#include <QPrinterInfo>
#include <algorithm>

#include "core/base/safe_file.h"
#include "core/document/compositor.h"
#include "core/document/document.h"

using namespace Qt::Literals::StringLiterals;

// On paper of 200 by 300 a square picture fits at 200 by 200; at 50 percent it is 100 by 100. Not
// placed, it begins at (0, 50), where the full size would. Placed at (0.9, 0.5), it wants to begin
// at (180, 150) and is held at (100, 150), so that its right edge meets the paper's.
QRectF PrintBox(const PrintArea& area, const QSizeF& paper, const QSizeF& picture) {
    const QSizeF largest = picture.scaled(paper, Qt::KeepAspectRatio);
    const QSizeF size = largest * (area.scale / 100.0);
    const QPointF wanted =
        area.placed ? QPointF(area.place.x() * paper.width(), area.place.y() * paper.height())
                    : QPointF((paper.width() - largest.width()) / 2, (paper.height() - largest.height()) / 2);
    // The inner max keeps the upper bound from sinking below 0 by rounding, as clamp needs bounds
    // in order.
    return QRectF(QPointF(std::clamp(wanted.x(), 0.0, std::max(0.0, paper.width() - size.width())),
                          std::clamp(wanted.y(), 0.0, std::max(0.0, paper.height() - size.height()))),
                  size);
}

PrintSetup PrintSetup::Usual() {
    PrintSetup setup = Of(QPrinter());
    setup.page.setPageSize(UsualPaper(setup.printer));
    return setup;
}

PrintSetup PrintSetup::Of(const QPrinter& printer) {
    const bool toFile = printer.outputFormat() == QPrinter::PdfFormat;
    // The name is left out for a PDF because an empty name is what makes MakePrinter choose PDF.
    return {toFile ? QString() : printer.printerName(), printer.pageLayout()};
}

std::unique_ptr<QPrinter> PrintSetup::MakePrinter() const {
    auto made = std::make_unique<QPrinter>(QPrinter::HighResolution);
    if (printer.isEmpty())
        made->setOutputFormat(QPrinter::PdfFormat);
    else
        made->setPrinterName(printer);
    made->setFullPage(true);
    made->setPageSize(page.pageSize());
    made->setPageOrientation(page.orientation());
    return made;
}

QPageSize UsualPaper(const QString& printer) {
    // A name that no printer has gives a size that isn't valid, and then A4 is used.
    const QPageSize paper = QPrinterInfo::printerInfo(printer).defaultPageSize();
    return paper.isValid() ? paper : QPageSize(QPageSize::A4);
}

namespace {

Status Paint(QPrinter& printer, const CVEMODoc& document, const PrintArea& area) {
    const QRect canvas = document.Extent();
    const QSizeF paper = printer.paperRect(QPrinter::DevicePixel).size();
    const QRectF box = PrintBox(area, paper, canvas.size());
    // More dots than the printer has would only make the job larger.
    const QSize size = canvas.size().boundedTo(box.size().toSize()).expandedTo(QSize(1, 1));
    QImage picture = Compose(document, canvas, size, qRgb(255, 255, 255));
    if (picture.isNull()) return Status::Failed(u"内存不够，创建打印内存图失败"_s);
    // Renames the format without converting the pixels, so they are drawn as opaque. This works
    // only between formats of the same depth.
    picture.reinterpretAsFormat(QImage::Format_RGB32);

    QPainter painter;
    if (!painter.begin(&printer)) return Status::Failed(u"无法开始打印，请检查打印机或输出文件"_s);
    painter.setRenderHints(QPainter::SmoothPixmapTransform | QPainter::LosslessImageRendering);
    painter.drawImage(box, picture);
    // The job is closed by end(), so the printer's state is asked after it.
    if (!painter.end() || printer.printerState() == QPrinter::Error) return Status::Failed(u"打印没有完成"_s);
    return {};
}

// The toolkit does not say when a disk is full: a PDF file is complete when its last line is there.
bool IsWholePdf(const QString& path) {
    QFile file(path);
    // Only the last 16 bytes are read. For a shorter file the start would be negative, so it is
    // held at 0.
    return file.open(QFile::ReadOnly) && file.seek(std::max<qint64>(0, file.size() - 16)) &&
           file.readAll().contains("%%EOF");
}

}  // namespace

Status PrintDocument(QPrinter& printer, const CVEMODoc& document, const PrintArea& area) {
    // Paint measures the whole sheet, so the origin must be the paper's corner and not that of the
    // margins, however the caller set the printer up.
    printer.setFullPage(true);
    if (printer.outputFormat() != QPrinter::PdfFormat) return Paint(printer, document, area);
    return WriteSafely(printer.outputFileName(), [&](const QString& temporary) {
        printer.setOutputFileName(temporary);
        const Status status = Paint(printer, document, area);
        // A failed painting keeps its own reason; the file's end is looked at only after one that
        // succeeded.
        if (!status || IsWholePdf(temporary)) return status;
        return Status::Failed(u"打印没有完成，可能磁盘已满"_s);
    });
}
