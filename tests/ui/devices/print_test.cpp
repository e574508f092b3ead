/*
 * Prints documents to PDF files and checks the paper and what is on it. One way calls the printing
 * code directly and turns the page into an image with pdftoppm; the other goes through the
 * program's print dialogs and reads the page size out of the file. Between them, the paper list
 * and the setup dialog are tried alone. At 72 dots an inch a pixel of the image is a point of the
 * paper, so both ways count in the same unit.
 */
#include <gtest/gtest.h>

#include <QProcess>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QTemporaryDir>

#include "core/base/safe_file.h"
#include "core/picture/picture.h"
#include "ui/devices/print.h"
#include "ui/devices/print_setup_dialog.h"
#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// What came out of the printer, at 72 dots an inch.
QImage Printed(const CVEMODoc& document, const PrintArea& area = {}) {
    // Goes away with its files on return, so the image has to be loaded before that.
    QTemporaryDir folder;
    const QString file = folder.filePath(u"page.pdf"_s);
    PrintSetup setup;
    // No margins, so the picture can fill the paper from edge to edge.
    setup.page = QPageLayout(QPageSize(QPageSize::A4), QPageLayout::Portrait, {});
    const auto printer = setup.MakePrinter();
    printer->setOutputFileName(file);
    const Status status = PrintDocument(*printer, document, area);
    EXPECT_TRUE(status) << status.Reason().toStdString();
    // With -singlefile the output is page.png without a page number. If the tool fails, the image
    // loaded below is null and the check of its size fails.
    QProcess::execute(u"pdftoppm"_s,
                      {u"-r"_s, u"72"_s, u"-png"_s, u"-singlefile"_s, file, folder.filePath(u"page"_s)});
    return QImage(folder.filePath(u"page.png"_s)).convertToFormat(QImage::Format_RGB32);
}

// Leaves 6 levels of 255 for rounding on the way through blending, PDF and rasteriser.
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
    // Hands back the layer that the document now owns, so that opacity and visibility can be set
    // in the same line.
    const auto add = [&](QPoint place, QRgb color) -> CLayerImage& {
        auto layer = std::make_unique<CLayerImage>(NewPicture(100, 100, color));
        layer->offset = place;
        return document.AddLayer(std::move(layer), u"new"_s);
    };
    // 128 of 255 is about half: red 200 over blue 200 gives roughly 100 of each.
    add({0, 0}, qRgb(200, 0, 0)).opacity = 128;
    add({200, 0}, qRgb(0, 200, 0)).visible = false;
    add({200, 200}, qRgb(250, 250, 0));
    document.Layer(0).selection.SelectRect(QRect(0, 0, 10, 10), Combine::New, QRect(0, 0, 400, 300));

    // 595 × 842 dots of paper; the picture fills its width and lies in the middle.
    const QImage page = Printed(document);
    ASSERT_EQ(page.size(), QSize(595, 842));
    // 595 / 400 is 1.4875, so the picture is 446.25 dots high and begins 197.875 dots from the
    // top.
    const double scale = 595.0 / 400;
    const double top = (842 - 300 * scale) / 2;
    // From a pixel of the picture to its dot on the page: (50, 50) lands on (74, 272).
    const auto at = [&](int x, int y) {
        return page.pixel(static_cast<int>(x * scale), static_cast<int>(top + y * scale));
    };
    ExpectNear(at(50, 50), qRgb(100, 0, 100), "half-opaque layer");
    ExpectNear(at(250, 50), qRgb(0, 0, 200), "hidden layer");
    ExpectNear(at(250, 250), qRgb(250, 250, 0), "upper layer");
    ExpectNear(at(350, 150), qRgb(0, 0, 200), "outside the selection");
    // Four dots above the edge, clear of a row that paper and picture may share.
    ExpectNear(page.pixel(300, static_cast<int>(top) - 4), qRgb(255, 255, 255), "above the picture");

    // Moved into the top left corner at half the size; nothing is taken for "not placed".
    const QImage corner = Printed(document, {.scale = 50, .placed = true, .place = {0, 0}});
    ExpectNear(corner.pixel(2, 2), qRgb(100, 0, 100), "corner");
    // Scale 50 is half of the fitted width, 297.5 dots: 290 still lies on the picture and 302
    // beside it.
    ExpectNear(corner.pixel(290, 2), qRgb(0, 0, 200), "right part");
    ExpectNear(corner.pixel(302, 2), qRgb(255, 255, 255), "beside it");
}

// Many printers know a size twice, with and without a border.
TEST(Print, TheExactPaperIsMarked) {
    // Both papers measure 595 × 842 and differ only by name, so a search by size alone would stop
    // at the first row each time.
    QComboBox papers;
    for (const QString& name : {u"A4"_s, u"A4 Borderless"_s})
        papers.addItem(name, QVariant::fromValue(QPageSize(QSize(595, 842), name)));
    const auto row = [&](const QPageSize& paper) {
        ChoosePaper(papers, paper);
        return papers.currentIndex();
    };
    // The list starts at row 0, so row 1 is asked for first; otherwise a call that does nothing
    // would pass.
    EXPECT_EQ(row(papers.itemData(1).value<QPageSize>()), 1);
    EXPECT_EQ(row(papers.itemData(0).value<QPageSize>()), 0);
    EXPECT_EQ(row(QPageSize(QPageSize::A4)), 0) << "another printer's";
    EXPECT_EQ(papers.count(), 2);
    // A paper the list lacks is added at its end and chosen, whereas the A4 above found a row and
    // added none.
    EXPECT_EQ(row(QPageSize(QPageSize::A5)), 2);
}

// The paper handed in stays chosen even though A4 heads the list, so the order of the list must
// not decide the setup.
TEST(Print, AFileBeginsWithA4) {
    PrintSetupDialog dialog({.page = QPageLayout(QPageSize(QPageSize::A5), QPageLayout::Landscape, {})},
                            nullptr);
    EXPECT_EQ(dialog.Setup().page.pageSize().id(), QPageSize::A5);
    EXPECT_TRUE(dialog.findChildren<QComboBox*>()[1]->itemText(0).startsWith(u"A4"_s));
}

// The toolkit's properties begin with the paper that was chosen, and change it only when they are confirmed.
TEST(Print, ThePageIsTheOneThatTheDialogsShow) {
    const QTemporaryDir folder;
    Program program;
    program.Add(NewPicture(40, 30, qRgb(0, 0, 200)), u"a"_s);
    // Prints once and gives the size of the page in points. With `properties` the toolkit's
    // properties window is visited on the way; an empty one leaves it out.
    const auto page = [&](const Use& properties) {
        const QString file = folder.filePath(u"a.pdf"_s);
        // Without this a print that wrote nothing would be judged by the page of the call before.
        QFile::remove(file);
        const Use print = [&](QDialog& dialog) {
            auto* printers = dialog.findChild<QComboBox*>(u"printers"_s);
            printers->setCurrentIndex(printers->count() - 1);
            if (properties) Press(u"Properties"_s)(dialog);
            dialog.findChild<QLineEdit*>(u"filename"_s)->setText(file);
            Accept(dialog);
        };
        // In the order in which the dialogs open. The properties come last because they open from
        // inside the print dialog, while that answer is still running.
        std::vector<Use> answers{Accept, print};
        if (properties) answers.push_back(properties);
        Choose(program, kFilePrint, answers);
        // Takes the whole points only: \S* skips decimals after the width, and those of the height
        // are left unread.
        static const QRegularExpression box(u"/MediaBox \\[0 0 (\\d+)\\S* (\\d+)"_s);
        const auto found = box.match(QString::fromLatin1(*ReadWhole(file)));
        return QSize(found.captured(1).toInt(), found.captured(2).toInt());
    };
    const auto papers = [](QDialog& properties) {
        return properties.findChild<QComboBox*>(u"pageSizeCombo"_s);
    };
    const auto side = [](QDialog& properties, const QString& name) {
        return properties.findChild<QDoubleSpinBox*>(name);
    };

    Choose(program, kFilePrintSetup, {[](QDialog& dialog) {
               const auto lists = dialog.findChildren<QComboBox*>();
               lists[0]->setCurrentIndex(lists[0]->count() - 1);
               // Looked up after the printer is set, so the row is right even if that refills the
               // list.
               lists[1]->setCurrentIndex(lists[1]->findText(u"A5"_s, Qt::MatchStartsWith));
               lists[2]->setCurrentText(u"横向"_s);
               Accept(dialog);
           }});
    // A5 on its side is 210 × 148 mm, or 595 × 420 points.
    EXPECT_EQ(page({}), QSize(595, 420));
    EXPECT_EQ(page([&](QDialog& properties) {
                  EXPECT_EQ(papers(properties)->currentText(), u"A5"_s);
                  papers(properties)->setCurrentText(u"A3"_s);
                  Reject(properties);
              }),
              QSize(595, 420));
    // 120 × 80 mm are 340.2 × 226.8 points, rounded to 340 × 227. The paper is upright yet wider
    // than high, so the sides must not be swapped to suit the orientation.
    EXPECT_EQ(page([&](QDialog& properties) {
                  papers(properties)->setCurrentText(u"Custom"_s);
                  properties.findChild<QAbstractButton*>(u"portrait"_s)->click();
                  side(properties, u"pageWidth"_s)->setValue(120);
                  side(properties, u"pageHeight"_s)->setValue(80);
                  Accept(properties);
              }),
              QSize(340, 227));
    // The confirmed paper holds for the next print, with no visit to the properties.
    EXPECT_EQ(page({}), QSize(340, 227));
}

// The toolkit proposes only a folder on some systems, as on the platform of these tests.
TEST(Print, AFileIsNamedAfterTheDocument) {
    const QTemporaryDir home;
    // Kept to be put back at the end. The check before that is an EXPECT, so HOME is restored even
    // when it fails.
    const QByteArray before = qgetenv("HOME");
    qputenv("HOME", home.path().toUtf8());
    Program program;
    // Two dots in the name: just the last suffix gives way to pdf, and the 2 stays.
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
