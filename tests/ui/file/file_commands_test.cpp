/*
 * Opens, saves and closes pictures through the real dialogs and looks at the files that come of
 * it, with their names, formats and pixels. Files gives each test a folder and a program of its
 * own. The answers are handed over before the command runs, in the order in which the dialogs
 * come: for a save, first the file dialog, then a question if the file exists, then the options of
 * the format. The tests of SaveOptions build the options dialogs directly.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include <QAbstractButton>
#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QFileSystemModel>
#include <QLabel>
#include <QLineEdit>
#include <QListView>
#include <QMessageBox>
#include <QPushButton>
#include <QRadioButton>
#include <QTemporaryDir>
#include <QThread>
#include <thread>

#include "core/base/safe_file.h"
#include "core/file/damaged_files.h"
#include "core/file/load_picture.h"
#include "core/file/save_picture.h"
#include "ui/dialogs.h"
#include "ui/file/file_open_dialog.h"
#include "ui/file/file_save_dialog.h"
#include "ui/file/save_options_dialogs.h"
#include "ui/shell/save_query_dialog.h"
#include "ui/widgets/picture_view.h"
#include "ui/widgets/progress_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Rows of the save dialog's list.
enum Row { kBmp, kJpeg, kTiff, kPng, kIco };

struct Files : ::testing::Test {
    Files() { qputenv("XDG_DATA_HOME", folder.path().toUtf8()); }

    QString Path(const QString& name) const { return folder.filePath(name); }
    // Writes PNG whatever the name says, so a file may also have no ending at all.
    QString Picture(const QString& name, const QImage& picture) const {
        EXPECT_TRUE(SavePicture(picture, Path(name), {.format = SaveFormat::Png}));
        return Path(name);
    }
    // Hidden files are listed too, so that leftovers of a save would show; folders and names
    // without a dot are passed over.
    QStringList Names() const {
        return QDir(folder.path()).entryList({u"*.*"_s}, QDir::Files | QDir::Hidden, QDir::Name);
    }

    SaveResult Save(const std::vector<Use>& answers) {
        SaveResult result{};
        Answer(answers, [&] { result = program.frame.Save(program.Document()); });
        return result;
    }

    QTemporaryDir folder;
    Program program;
};

}  // namespace

TEST_F(Files, APictureIsOpenedEditedAndSavedAsItLooks) {
    QImage picture = NewPicture(60, 40, 0xffffffff);
    picture.setPixel(3, 5, qRgb(255, 0, 10));
    Picture(u"旧 照片.png"_s, picture);

    Choose(program, kFileOpen, {ChooseFile(Path(u"旧 照片.png"_s))});
    ASSERT_TRUE(program.frame.ActiveDocument());
    EXPECT_EQ(program.Document().Path(), Path(u"旧 照片.png"_s));

    // White becomes black and (255, 0, 10) becomes (0, 255, 245), as the saved file must show.
    program.frame.Commands().Run(kAdjustInvert);
    // A second layer over the first, and one that nobody sees.
    auto above = std::make_unique<CLayerImage>(NewPicture(10, 10, 0xff00ff00));
    above->offset = QPoint(20, 20);
    program.Document().AddLayer(std::move(above), u"+"_s);
    program.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(60, 40, 0xff123456)), u"+"_s);
    // Were it saved, this layer would cover the whole picture with 0xff123456.
    program.Document().CurrentLayer().visible = false;

    Choose(program, kFileSave, {ChooseFile(Path(u"new"_s), kPng), Accept});
    const auto saved = LoadPicture(Path(u"new.png"_s));
    ASSERT_TRUE(saved) << saved.Reason().toStdString();
    EXPECT_EQ(saved->picture.size(), QSize(60, 40));
    EXPECT_EQ(saved->picture.pixel(3, 5), qRgb(0, 255, 245));
    EXPECT_EQ(saved->picture.pixel(0, 0), qRgb(0, 0, 0));
    EXPECT_EQ(saved->picture.pixel(25, 25), qRgb(0, 255, 0));
    EXPECT_EQ(program.Document().Path(), Path(u"new.png"_s)) << "what the next save proposes";
}

TEST_F(Files, NamesGetTheExtensionThatTheyLack) {
    program.Add(NewPicture(40, 40, 0xff336699));
    struct Case {
        QString typed;
        Row row;
        QString file;
    };
    // An ending that names a picture format stays, even against the chosen row, as with c.jpg
    // under PNG. Anything else counts as part of the name, so d.v2 becomes d.v2.png. A bare name
    // under JPEG gets .jpeg.
    const Case cases[] = {{u"a"_s, kPng, u"a.png"_s},       {u"b.PNG"_s, kPng, u"b.PNG"_s},
                          {u"c.jpg"_s, kPng, u"c.jpg"_s},   {u"d.v2"_s, kPng, u"d.v2.png"_s},
                          {u"e.jpg"_s, kJpeg, u"e.jpg"_s},  {u"f"_s, kJpeg, u"f.jpeg"_s},
                          {u"g.tiff"_s, kTiff, u"g.tiff"_s}};
    QStringList files;
    for (const Case& c : cases) {
        program.Document().SetPath({});  // a new picture each time
        EXPECT_EQ(Save({ChooseFile(Path(c.typed), c.row), Accept}), SaveResult::Saved);
        EXPECT_EQ(Names(), files << c.file);
    }
}

TEST_F(Files, ANameWithQuotationMarksIsTakenWhole) {
    program.Add(NewPicture(40, 40, 0xff336699));
    const QString name = u"the \"old\" mill"_s, file = name + u".png"_s;
    // A file dialog takes quotation marks as bounds of separate names; this file would be found if
    // the name were cut down to its quoted part. Having no dot, it does not appear in Names.
    Picture(u"old"_s, NewPicture(5, 5));
    EXPECT_EQ(Save({ChooseFile(Path(name), kPng), Accept}), SaveResult::Saved);
    EXPECT_EQ(Names(), QStringList{file});
    // The name that the dialog proposes, and the question before a file is replaced.
    EXPECT_EQ(Save({Press(u"Save"_s), Reply(QMessageBox::No), Reject}), SaveResult::Cancelled);
    EXPECT_EQ(Save({Press(u"Save"_s), Reply(QMessageBox::Yes), Accept}), SaveResult::Saved);
    EXPECT_EQ(Names(), QStringList{file});

    const Use clickOnIt = [&](QDialog& dialog) {
        auto* list = dialog.findChild<QListView*>(u"listView"_s);
        list->setFocus();
        list->setCurrentIndex(qobject_cast<QFileSystemModel*>(list->model())->index(Path(file)));
        Press(u"Open"_s)(dialog);
    };
    for (const Use& use : {ChooseFile(Path(file)), ChooseFile(file), clickOnIt})
        Answer({use}, [&] { EXPECT_EQ(AskPictureToOpen(&program.frame, {}), Path(file)); });
    // With the quotation marks no such file exists, though old does, so the dialog complains and
    // stays open for the last answer.
    Answer({ChooseFile(u"\"old\""_s), Reply(QMessageBox::Ok), Reject},
           [&] { EXPECT_FALSE(AskPictureToOpen(&program.frame, {})); });
}

TEST_F(Files, JpegInATiffIsOfferedForOpaquePicturesAlone) {
    for (const QRgb color : {0xff336699, 0x80336699}) {
        program.Add(NewPicture(40, 40, color));
        const Use look = [&](QDialog& dialog) {
            // The last button is the one for JPEG; with alpha 0x80 it must be disabled, with 0xff
            // enabled.
            EXPECT_EQ(dialog.findChildren<QRadioButton*>().last()->isEnabled(), qAlpha(color) == 255);
            Reject(dialog);
        };
        EXPECT_EQ(Save({ChooseFile(Path(u"a"_s), kTiff), look}), SaveResult::Cancelled);
    }
}

TEST_F(Files, ATypedEndingChoosesItsFormat) {
    program.Add(NewPicture(40, 40, 0x80336699));
    const Use pngOptions = [](QDialog& dialog) {
        EXPECT_TRUE(qobject_cast<CFileSaveAsPngDlg*>(&dialog));
        Accept(dialog);
    };
    // The typed ending wins over the JPEG row: the PNG options come up, and the file begins with
    // the PNG signature.
    EXPECT_EQ(Save({ChooseFile(Path(u"a.PNG"_s), kJpeg), pngOptions}), SaveResult::Saved);
    EXPECT_EQ(Names(), QStringList{u"a.PNG"_s});
    EXPECT_TRUE(ReadWhole(Path(u"a.PNG"_s))->startsWith("\x89PNG"));
    // A name without a folder must be taken in the folder of the last save, or the question about
    // replacing would not come.
    EXPECT_EQ(Save({ChooseFile(u"a.PNG"_s, kBmp), Reply(QMessageBox::No), Reject}), SaveResult::Cancelled);
}

TEST_F(Files, AFileSavedUnderItsOwnNameKeepsItsEnding) {
    ASSERT_TRUE(SavePicture(NewPicture(40, 40, 0xff336699), Path(u"a.jpg"_s), {.format = SaveFormat::Jpeg}));
    ASSERT_TRUE(program.frame.OpenPicture(Path(u"a.jpg"_s)));
    // A bare name would get .jpeg, as f does above, so the .jpg of the opened file has to be
    // carried over.
    EXPECT_EQ(Save({Press(u"Save"_s), Reply(QMessageBox::Yes), Accept}), SaveResult::Saved);
    EXPECT_EQ(Names(), QStringList{u"a.jpg"_s});
}

TEST_F(Files, TheDialogStartsWithTheFilesOwnNameAndFormat) {
    struct Case {
        QString path, name, row;
    };
    // The ending is left out of the proposed name unless the rest would then end in something that
    // reads as a format of its own: x.jpg.png stays whole, x.png.v2.png does not. GIF has no row,
    // so it falls to Bitmap.
    const Case cases[] = {{u"x.jif"_s, u"x"_s, u"jpeg"_s},
                          {u"x.png.v2.png"_s, u"x.png.v2"_s, u"便携"_s},
                          {u"x.jpg.png"_s, u"x.jpg.png"_s, u"便携"_s},
                          {u"x.cr2.jpg"_s, u"x.cr2.jpg"_s, u"jpeg"_s},
                          {u"x.TIF"_s, u"x"_s, u"标签"_s},
                          {u"x.gif"_s, u"x"_s, u"Bitmap"_s}};
    for (const Case& c : cases) {
        const FileSaveAsDlg dialog({.picture = NewPicture(40, 40), .path = Path(c.path)});
        EXPECT_EQ(dialog.findChild<QLineEdit*>(u"fileNameEdit"_s)->text(), c.name);
        EXPECT_TRUE(dialog.findChild<QComboBox*>(u"fileTypeCombo"_s)->currentText().startsWith(c.row));
        EXPECT_EQ(dialog.directory().path(), folder.path());
    }
}

TEST_F(Files, AFolderWithThePicturesNameIsNotInTheWay) {
    Picture(u"海边.png"_s, NewPicture(5, 5));
    ASSERT_TRUE(QDir(folder.path()).mkdir(u"海边"_s));
    ASSERT_TRUE(program.frame.OpenPicture(Path(u"海边.png"_s)));
    // The proposed name is 海边 without its ending, the same as the folder's, and a file dialog
    // would by itself enter a folder of that name.
    EXPECT_EQ(Save({Press(u"Save"_s), Reply(QMessageBox::Yes), Accept}), SaveResult::Saved);
    EXPECT_EQ(Names(), QStringList{u"海边.png"_s});
}

TEST_F(Files, ReplacingAFileIsAskedFirst) {
    Picture(u"a.png"_s, NewPicture(5, 5, 0xffff0000));
    program.Add(NewPicture(40, 40, 0xff00ff00));
    EXPECT_EQ(Save({ChooseFile(Path(u"a"_s), kPng), Reply(QMessageBox::No), Reject}), SaveResult::Cancelled);
    EXPECT_EQ(LoadPicture(Path(u"a.png"_s))->picture.pixel(1, 1), 0xffff0000);

    EXPECT_EQ(Save({ChooseFile(Path(u"a"_s), kPng), Reply(QMessageBox::Yes), Accept}), SaveResult::Saved);
    EXPECT_EQ(LoadPicture(Path(u"a.png"_s))->picture.pixel(1, 1), 0xff00ff00);
}

TEST_F(Files, AnythingButASavedFileKeepsTheDocumentWithItsHistory) {
    program.Add(NewPicture(64, 64, 0xff336699));
    program.frame.Commands().Run(kAdjustInvert);
    const Use saveFirst = [](QDialog& query) {
        ASSERT_TRUE(qobject_cast<CSaveQueryDlg*>(&query));
        Press(u"确定"_s)(query);
    };
    // The two steps are the picture as added and the inversion; the folder must still be empty,
    // with no half-written file.
    const auto stillThere = [&] {
        ASSERT_TRUE(program.frame.ActiveDocument());
        EXPECT_EQ(program.Layer().steps.size(), 2u);
        EXPECT_TRUE(Names().isEmpty());
    };

    Choose(program, kFileClose, {saveFirst, Reject});
    stillThere();
    // This time the file is named and only the options are given up, and the program must not
    // quit.
    Choose(program, kExit, {saveFirst, ChooseFile(Path(u"a"_s), kPng), Reject});
    EXPECT_TRUE(program.frame.isVisible());
    stillThere();

    // A disk that is full.
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Writing past the limit raises this signal, which would end the process; ignored, it makes
    // the write fail with an error instead.
    signal(SIGXFSZ, SIG_IGN);
    QString reason;
    const Use fill = [&](QDialog& options) {
        // Only the soft limit drops to 100 bytes. The hard one stays, or the old limit could not
        // be set again.
        const rlimit little{100, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &little);
        Accept(options);
    };
    Choose(program, kFileSaveAndClose,
           {ChooseFile(Path(u"a"_s), kBmp), fill, Reply(QMessageBox::Ok, &reason)});
    // The limit holds for the whole process, so it goes before anything else is written.
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_FALSE(reason.isEmpty());
    stillThere();

    program.frame.Commands().Run(kUndo);
    EXPECT_EQ(program.Pixel(1, 1), 0xff336699);
    Choose(program, kFileSaveAndClose, {ChooseFile(Path(u"a"_s), kPng), Accept});
    EXPECT_FALSE(program.frame.ActiveDocument());
    EXPECT_EQ(LoadPicture(Path(u"a.png"_s))->picture.pixel(1, 1), 0xff336699);
}

TEST_F(Files, AFormatThatCannotHoldThePictureIsRefusedInTheDialog) {
    program.Add(NewPicture(40, 20, 0xff336699));
    QString reason;
    // The refusal leaves the file dialog open, which therefore gets the third answer.
    EXPECT_EQ(Save({ChooseFile(Path(u"a"_s), kIco), Reply(QMessageBox::Ok, &reason),
                    ChooseFile(Path(u"a"_s), kPng), Accept}),
              SaveResult::Saved);
    EXPECT_TRUE(reason.contains(u"ICO"_s));
    EXPECT_EQ(Names(), QStringList{u"a.png"_s});
}

TEST_F(Files, APictureForPrintIsSavedAsInks) {
    program.Add(NewPicture(40, 40, 0xffff0000));
    program.Document().SetMode(ColorMode::Cmyk);
    // A CMYK document has just two rows to choose from, so Row does not fit here and plain numbers
    // are used.
    for (const auto& [name, row] : {std::pair(u"a.tif"_s, 0), std::pair(u"a.jpg"_s, 1)}) {
        const Use choose = [&, row = row, name = name](QDialog& dialog) {
            EXPECT_EQ(dialog.findChild<QComboBox*>(u"fileTypeCombo"_s)->count(), 2);
            const auto* embed = dialog.findChild<QCheckBox*>();
            EXPECT_TRUE(embed->isChecked() && !embed->isEnabled());
            ChooseFile(Path(name), row)(dialog);
        };
        EXPECT_EQ(Save({choose, Accept}), SaveResult::Saved);
        const auto saved = LoadPicture(Path(name));
        ASSERT_TRUE(saved);
        EXPECT_TRUE(saved->isCmyk);
        const QRgb red = saved->picture.pixel(9, 9);
        // The way to inks and back need not return pure red, so only a range is asked for.
        EXPECT_TRUE(qRed(red) > 180 && qGreen(red) < 90 && qBlue(red) < 90) << std::hex << red;
    }
    ASSERT_TRUE(program.frame.OpenPicture(Path(u"a.tif"_s)));
    EXPECT_EQ(program.Document().Mode(), ColorMode::Cmyk);
}

TEST_F(Files, WhatIsNoPictureOpensNothing) {
    // Begins like a PNG but holds none, while the other file is text under its own ending.
    ASSERT_TRUE(WriteSafely(Path(u"broken.png"_s), QByteArray("\x89PNG broken")));
    ASSERT_TRUE(WriteSafely(Path(u"note.txt"_s), QByteArray("text")));
    for (const QString& name : {u"broken.png"_s, u"note.txt"_s}) {
        QString reason;
        Choose(program, kFileOpen, {ChooseFile(Path(name)), Reply(QMessageBox::Ok, &reason)});
        EXPECT_FALSE(reason.isEmpty());
        EXPECT_FALSE(program.frame.ActiveDocument());
    }
    Choose(program, kFileOpen, {Reject});
    EXPECT_FALSE(program.frame.ActiveDocument());
}

TEST_F(Files, ADamagedFileCostsNoOtherDocument) {
    program.Add(NewPicture(40, 40, 0xff336699));
    program.frame.Commands().Run(kAdjustInvert);
    const auto files = DamagedFiles();
    for (const QString& name : files.keys()) {
        ASSERT_TRUE(WriteSafely(Path(name), files[name]));
        const Use lookThenOpen = [&](QDialog& dialog) {
            // Selecting first lets the preview read the damaged file, and the wait gives it time,
            // before the file is opened for good.
            static_cast<QFileDialog&>(dialog).selectFile(Path(name));
            QTest::qWait(300);
            ChooseFile(Path(name))(dialog);
        };
        QString reason;
        Choose(program, kFileOpen, {lookThenOpen, Reply(QMessageBox::Ok, &reason)});
        EXPECT_TRUE(reason.contains(name)) << reason.toStdString();
        // 0x336699 inverted is 0xcc9966, so the other document still stands as it was edited.
        EXPECT_EQ(program.Pixel(1, 1), 0xffcc9966);
    }
}

TEST_F(Files, ASlowFileShowsTheProgressWindowAndCanBeGivenUp) {
    // Acts as a decoder that does not answer in time; VEMO_DATA is pointed at its folder below.
    // With exec the shell becomes the sleep, so ending that one process leaves nothing running.
    ASSERT_TRUE(WriteSafely(Path(u"vemo_decoder"_s), QByteArray("#!/bin/sh\nexec sleep 1000")));
    QFile::setPermissions(Path(u"vemo_decoder"_s), QFile::ReadOwner | QFile::ExeOwner);
    ASSERT_TRUE(WriteSafely(Path(u"slow.png"_s), QByteArray("slow")));
    // Timers wait while the progress window is there.
    const std::jthread user([](const std::stop_token& stop) {
        // Runs beside the test until the thread is destroyed at its end, which requests the stop.
        // The call is queued to the application's thread, as widgets may be touched only there.
        for (; !stop.stop_requested(); QThread::msleep(20))
            QMetaObject::invokeMethod(qApp, [] {
                if (auto* progress = qobject_cast<CProgressDlg*>(QApplication::activeModalWidget()))
                    if (auto* wayOut = progress->findChild<QPushButton*>()) wayOut->click();
            });
    });
    const QByteArray data = qgetenv("VEMO_DATA");
    qputenv("VEMO_DATA", folder.path().toUtf8());
    // No answers are given, so a message after giving up would fail the test.
    Answer({}, [&] { EXPECT_FALSE(program.frame.OpenPicture(Path(u"slow.png"_s))); });
    qputenv("VEMO_DATA", data);
}

TEST_F(Files, TheOpenDialogShowsTheChosenPicture) {
    const QString path = Picture(u"wide.png"_s, NewPicture(400, 100, 0xff00ff00));
    CFileOpenDlg dialog(nullptr, u"note"_s);
    dialog.setDirectory(folder.path());
    dialog.show();
    auto* preview = dialog.findChild<PictureView*>();
    const auto shows = [&dialog](const QString& text) {
        for (const QLabel* label : dialog.findChildren<QLabel*>())
            if (label->isVisible() && label->text() == text) return true;
        return false;
    };
    dialog.selectFile(path);
    EXPECT_TRUE(preview->Picture().isNull()) << "nothing is read while the user moves on";
    ASSERT_TRUE(QTest::qWaitFor([&] { return !preview->Picture().isNull(); }));
    // 400 by 100 is shrunk by 0.3 and keeps its proportions.
    EXPECT_EQ(preview->Frame().size(), QSizeF(120, 30));
    EXPECT_TRUE(shows(u"400"_s) && shows(u"100"_s) && shows(u"24 Bits"_s));
    EXPECT_TRUE(shows(u"%1 Byte"_s.arg(QFileInfo(path).size())));
    EXPECT_FALSE(shows(u"note"_s)) << "it has no profile";

    // Takes away both the marked row and the typed name; the preview must empty at once, without a
    // wait.
    dialog.findChild<QListView*>(u"listView"_s)->clearSelection();
    dialog.findChild<QLineEdit*>(u"fileNameEdit"_s)->clear();
    EXPECT_TRUE(preview->Picture().isNull());
    EXPECT_FALSE(shows(u"400"_s));
}

TEST(SaveOptions, SayWhatBecomesOfTransparentPlaces) {
    QImage picture = NewPicture(4, 4, 0xffffffff);
    for (const bool isOpaque : {true, false}) {
        // Labels count as visible only once their window is shown.
        const auto isTold = [](QDialog& dialog) {
            dialog.show();
            const auto labels = dialog.findChildren<QLabel*>();
            return std::ranges::any_of(labels, [](QLabel* label) {
                return label->isVisible() && label->text().contains(u"透明"_s);
            });
        };
        CFileSaveAsJpegDlg jpeg(picture);
        CFileSaveAsBmpDlg bmp(picture);
        CFileSaveAsTiffDlg tiff(picture, false), inks(picture, true);
        EXPECT_EQ(isTold(jpeg), !isOpaque);
        EXPECT_EQ(isTold(inks), !isOpaque);
        EXPECT_FALSE(isTold(tiff));
        EXPECT_EQ(isTold(bmp), !isOpaque);
        bmp.findChildren<QRadioButton*>().last()->click();
        EXPECT_FALSE(isTold(bmp)) << "32 bits hold them";
        // One pixel with alpha 254 of 255 is enough for the second round to count as transparent.
        picture.setPixel(3, 3, 0xfeffffff);
    }
}

TEST(SaveOptions, JpegQualityIsTypedWithinItsRange) {
    CFileSaveAsJpegDlg dialog(NewPicture(1, 1));
    dialog.show();
    dialog.activateWindow();
    // Without an active window the field would not get the focus, and Tab would not end the
    // typing.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
    auto* number = dialog.findChild<QAbstractSpinBox*>();
    const auto* grade = dialog.findChild<QComboBox*>();
    EXPECT_EQ(dialog.Options().level, 8);
    // Too large or too small a number ends at the nearer bound, 13 at 12 and -3 at 0, and the name
    // of the grade follows the number.
    const std::tuple<QString, int, QString> cases[] = {
        {u"13"_s, 12, u"最佳"_s}, {u"-3"_s, 0, u"低"_s}, {u"6"_s, 6, u"中"_s}, {u"9"_s, 9, u"高"_s}};
    for (const auto& [typed, level, name] : cases) {
        number->setFocus();
        number->selectAll();
        QTest::keyClicks(number, typed);
        QTest::keyClick(number, Qt::Key_Tab);
        EXPECT_EQ(dialog.Options().level, level) << typed.toStdString();
        EXPECT_EQ(grade->currentText(), name);
    }
}
