#include <gtest/gtest.h>

#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>

#include "core/picture/picture.h"
#include "ui/devices/print.h"
#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// What came out of the printer, at 72 dots an inch.
QImage Printed(const CVEMODoc& document, const PrintArea& area = {}) {
    QTemporaryDir folder;
    const QString file = folder.filePath(u"page.pdf"_s);
    PrintSetup setup;
    setup.page = QPageLayout(QPageSize(QPageSize::A4), QPageLayout::Portrait, {});
    const auto printer = setup.MakePrinter();
    printer->setOutputFileName(file);
    const Status status = PrintDocument(*printer, document, area);
    EXPECT_TRUE(status) << status.Reason().toStdString();
    QProcess::execute(u"pdftoppm"_s,
                      {u"-r"_s, u"72"_s, u"-png"_s, u"-singlefile"_s, file, folder.filePath(u"page"_s)});
    return QImage(folder.filePath(u"page.png"_s)).convertToFormat(QImage::Format_RGB32);
}

void ExpectNear(QRgb is, QRgb should, const char* where) {
    EXPECT_NEAR(qRed(is), qRed(should), 6) << where;
    EXPECT_NEAR(qGreen(is), qGreen(should), 6) << where;
    EXPECT_NEAR(qBlue(is), qBlue(should), 6) << where;
}

// The page holds what the screen shows: a hidden layer is absent, a half-opaque one half there, and a
// selection cuts nothing.
TEST(Print, ThePageShowsWhatTheScreenShows) {
    if (QStandardPaths::findExecutable(u"pdftoppm"_s).isEmpty()) GTEST_SKIP() << "poppler-utils is missing";
    CVEMODoc document(NewPicture(400, 300, qRgb(0, 0, 200)), u"page"_s);
    const auto add = [&](QPoint place, QRgb color) -> CLayerImage& {
        auto layer = std::make_unique<CLayerImage>(NewPicture(100, 100, color));
        layer->offset = place;
        return document.AddLayer(std::move(layer), u"new"_s);
    };
    add({0, 0}, qRgb(200, 0, 0)).opacity = 128;
    add({200, 0}, qRgb(0, 200, 0)).visible = false;
    add({200, 200}, qRgb(250, 250, 0));
    document.Layer(0).selection.SelectRect(QRect(0, 0, 10, 10), Combine::New, QRect(0, 0, 400, 300));

    // 595 × 842 dots of paper; the picture fills its width and lies in the middle.
    const QImage page = Printed(document);
    ASSERT_EQ(page.size(), QSize(595, 842));
    const double scale = 595.0 / 400;
    const double top = (842 - 300 * scale) / 2;
    const auto at = [&](int x, int y) {
        return page.pixel(static_cast<int>(x * scale), static_cast<int>(top + y * scale));
    };
    ExpectNear(at(50, 50), qRgb(100, 0, 100), "half-opaque layer");
    ExpectNear(at(250, 50), qRgb(0, 0, 200), "hidden layer");
    ExpectNear(at(250, 250), qRgb(250, 250, 0), "upper layer");
    ExpectNear(at(350, 150), qRgb(0, 0, 200), "outside the selection");
    ExpectNear(page.pixel(300, static_cast<int>(top) - 4), qRgb(255, 255, 255), "above the picture");

    // Moved into the top left corner at half the size; nothing is taken for "not placed".
    const QImage corner = Printed(document, {.scale = 50, .placed = true, .place = {0, 0}});
    ExpectNear(corner.pixel(2, 2), qRgb(100, 0, 100), "corner");
    ExpectNear(corner.pixel(290, 2), qRgb(0, 0, 200), "right part");
    ExpectNear(corner.pixel(302, 2), qRgb(255, 255, 255), "beside it");
}

// The toolkit proposes only a folder on some systems, as on the platform of these tests.
TEST(Print, AFileIsNamedAfterTheDocument) {
    const QTemporaryDir home;
    const QByteArray before = qgetenv("HOME");
    qputenv("HOME", home.path().toUtf8());
    Program program;
    program.Add(NewPicture(40, 30, qRgb(0, 0, 200)), u"海边.2.jpg"_s);
    const Use printToFile = [](QDialog& dialog) {
        auto* printers = dialog.findChild<QComboBox*>(u"printers"_s);
        printers->setCurrentIndex(printers->count() - 1);  // behind all real ones
        Accept(dialog);
    };
    Choose(program, kFilePrint, {Accept, printToFile});
    EXPECT_TRUE(QFile::exists(home.filePath(u"海边.2.pdf"_s)));
    qputenv("HOME", before);
}

}  // namespace
