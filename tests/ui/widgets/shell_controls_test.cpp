/*
 * Tests the program's toolbar, file dialog and message box against the Qt widgets they rest on.
 * Most of it is about the file dialog: how a typed name becomes a path, which folder comes next
 * and how the list of proposals behaves. Its parts are found by Qt's object names, such as
 * fileNameEdit, so the tests need Qt's own dialog and not the system's. Files and folders are made
 * in temporary folders.
 */
#include <gtest/gtest.h>

#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QCompleter>
#include <QDialogButtonBox>
#include <QFileSystemModel>
#include <QLabel>
#include <QLineEdit>
#include <QListView>
#include <QMainWindow>
#include <QMessageBox>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTest>
#include <QWindow>

#include "ui/widgets/file_dialog_ex.h"
#include "ui/widgets/hand.h"
#include "ui/widgets/tool_bar_ex.h"

using namespace Qt::Literals::StringLiterals;

namespace {

TEST(ToolBarEx, DoubleClickTearsOffAndPutsBack) {
    QMainWindow window;
    window.setCentralWidget(new QLabel);
    auto* bar = new CToolBarEx(u"工具"_s);
    window.addToolBar(Qt::LeftToolBarArea, bar);
    bar->addWidget(new QLabel(u"内容"_s));
    window.resize(400, 300);
    window.show();
    const int beside = window.centralWidget()->x();
    // Were the bar to take no room at the start, the comparisons below would show nothing.
    ASSERT_GT(beside, 0);
    // Twice, because a bar that has been put back has to come off again just as well.
    for (int i = 0; i < 2; ++i) {
        hand::Mouse(bar, QEvent::MouseButtonDblClick, {2, 2});
        // Lets the main window lay itself out before the position of its centre is read.
        QApplication::processEvents();
        EXPECT_TRUE(bar->isFloating() && bar->isVisible());
        EXPECT_EQ(window.centralWidget()->x(), 0);
        hand::Mouse(bar, QEvent::MouseButtonDblClick, {2, 2});
        QApplication::processEvents();
        EXPECT_TRUE(!bar->isFloating() && bar->isVisible());
        EXPECT_EQ(window.centralWidget()->x(), beside);
    }
}

// The first pattern of the chosen filter supplies the ending: "a" becomes a.tif. An ending that
// the filter knows stays as typed, whatever its case, as in c.TIFF; ".v1" is no such ending, so
// .png is put after it.
TEST(FileDialogEx, ANameWithoutExtensionGetsThatOfTheFilter) {
    QTemporaryDir folder;
    CFileDialogEx dialog(CFileDialogEx::Save, u"另存为"_s,
                         {u"TIFF 图像 (*.tif *.tiff)"_s, u"PNG 图像 (*.png)"_s});
    EXPECT_EQ(dialog.Path(), QString());
    dialog.setDirectory(folder.path());
    for (const auto& [filter, name, expected] :
         {std::tuple{0, u"a"_s, u"a.tif"_s}, std::tuple{1, u"a"_s, u"a.png"_s},
          std::tuple{1, u"b.png"_s, u"b.png"_s}, std::tuple{1, u"假日.v1"_s, u"假日.v1.png"_s},
          std::tuple{0, u"c.TIFF"_s, u"c.TIFF"_s}}) {
        dialog.SetFilterIndex(filter);
        EXPECT_EQ(dialog.FilterIndex(), filter);
        dialog.show();
        auto* edit = dialog.findChild<QLineEdit*>(u"fileNameEdit"_s);
        edit->setText(name);
        // accept is protected in QFileDialog but public in QDialog. It is virtual, so the file
        // dialog's own version still runs.
        static_cast<QDialog&>(dialog).accept();
        EXPECT_EQ(dialog.Path(), folder.filePath(expected));
    }
}

// Only the ending of a picture is exchanged: ".15" belongs to a date and stays, while ".JPG" goes
// although neither filter names it. a.PNG already fits the new filter and keeps its capitals.
TEST(FileDialogEx, AnotherKindChangesOnlyAPicturesEnding) {
    for (const auto& [name, expected] : {std::pair{u"2024.06.15"_s, u"2024.06.15"_s},
                                         {u"2024.06.15.JPG"_s, u"2024.06.15.png"_s},
                                         {u"the \"old\" mill.tif"_s, u"the \"old\" mill.png"_s},
                                         {u"a.PNG"_s, u"a.PNG"_s}}) {
        CFileDialogEx dialog(CFileDialogEx::Save, u"另存为"_s, {u"TIFF (*.tif *.tiff)"_s, u"PNG (*.png)"_s});
        dialog.show();
        auto* field = dialog.findChild<QLineEdit*>(u"fileNameEdit"_s);
        field->setText(name);
        // One step down in the box of file types, from TIFF to PNG, as the user would change it.
        QTest::keyClick(dialog.findChild<QComboBox*>(u"fileTypeCombo"_s), Qt::Key_Down);
        EXPECT_EQ(dialog.FilterIndex(), 1);
        EXPECT_EQ(field->text().toStdString(), expected.toStdString());
    }
}

TEST(FileDialogEx, ThePlacesOfTheUserStay) {
    QTemporaryDir folder;
    const QUrl place = QUrl::fromLocalFile(folder.path());
    {
        CFileDialogEx dialog(CFileDialogEx::Open, u"打开"_s);
        EXPECT_FALSE(dialog.sidebarUrls().contains(place));
        // The block ends the first dialog before the next is made, so the place can only reach
        // that one through what was stored.
        dialog.setSidebarUrls(dialog.sidebarUrls() << place);
    }
    QList<QUrl> places = CFileDialogEx(CFileDialogEx::Save, u"另存为"_s).sidebarUrls();
    // A dialog of the other kind has it too, and only once.
    EXPECT_EQ(places.count(place), 1);
    places.removeAll(place);
    // Takes the test's folder out again, which also shows that a removal is remembered.
    CFileDialogEx(CFileDialogEx::Open, u"打开"_s).setSidebarUrls(places);
    EXPECT_EQ(CFileDialogEx(CFileDialogEx::Open, u"打开"_s).sidebarUrls(), places);
}

TEST(FileDialogEx, NoFolderInTheListTakesWhatIsDroppedOnIt) {
    CFileDialogEx dialog(CFileDialogEx::Open, u"打开"_s);
    for (const QString& name : {u"listView"_s, u"treeView"_s}) {
        const auto* files = dialog.findChild<QAbstractItemView*>(name);
        // A view passes its drops through its viewport, so both have to refuse them.
        EXPECT_FALSE(files->acceptDrops() || files->viewport()->acceptDrops());
    }
}

TEST(FileDialogEx, ATypedFolderIsOpenedAndTheNextNameBelongsInIt) {
    QTemporaryDir home;
    ASSERT_TRUE(QDir(home.path()).mkpath(u"图片/sub"_s));
    // "~" is looked up in HOME, which belongs to the whole process; the old value is kept to be
    // put back at the end.
    const QByteArray before = qgetenv("HOME");
    qputenv("HOME", home.path().toUtf8());
    const auto enter = [](CFileDialogEx& dialog) {
        QTest::keyClick(dialog.findChild<QLineEdit*>(u"fileNameEdit"_s), Qt::Key_Return);
    };
    const auto click = [](CFileDialogEx& dialog) {  // takes the focus from the name
        const QWidget* open = dialog.findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Save);
        // Sent to the window and not to the button, so that Qt finds the target and moves the
        // focus as for a real click.
        QTest::mouseClick(dialog.windowHandle(), Qt::LeftButton, {},
                          open->mapTo(&dialog, open->rect().center()));
    };
    // Two lambdas have two types; as std::function they fit into one list. Both ways of opening go
    // through the same cases: a folder below, one from "~" with and without a slash at the end,
    // and "~" alone.
    for (const std::function<void(CFileDialogEx&)>& open : {std::function(enter), std::function(click)})
        for (const auto& [begin, typed, opened] : {std::tuple{u"图片"_s, u"sub"_s, u"图片/sub"_s},
                                                   {u"."_s, u"~/图片/sub/"_s, u"图片/sub"_s},
                                                   {u"."_s, u"~/图片"_s, u"图片"_s},
                                                   {u"图片"_s, u"~"_s, u"."_s}}) {
            CFileDialogEx dialog(CFileDialogEx::Save, u"另存为"_s, {u"PNG (*.png)"_s});
            dialog.setDirectory(home.filePath(begin));
            dialog.show();
            dialog.activateWindow();
            ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
            auto* field = dialog.findChild<QLineEdit*>(u"fileNameEdit"_s);
            field->setFocus();
            // The first round types a folder, which is opened instead of being accepted; the
            // second types a file name, which ends the dialog.
            for (const QString& name : {typed, u"neu"_s}) {
                EXPECT_TRUE(field->hasFocus()) << typed.toStdString();
                // Inserts at the cursor as typing does. Anything left over from the folder's name
                // and not selected would be joined to "neu" and spoil the path.
                field->insert(name);
                open(dialog);
            }
            EXPECT_EQ(dialog.Path().toStdString(),
                      QDir::cleanPath(home.filePath(opened + u"/neu.png"_s)).toStdString())
                << typed.toStdString();
        }
    qputenv("HOME", before);
}

TEST(FileDialogEx, AFolderMarkedInTheListLeavesTheNameAlone) {
    QTemporaryDir folder;
    ASSERT_TRUE(QDir(folder.path()).mkdir(u"海边"_s));
    CFileDialogEx dialog(CFileDialogEx::Save, u"另存为"_s, {u"PNG (*.png)"_s});
    dialog.setDirectory(folder.path());
    // The name to save under is the same as that of the folder, the case in which the two could be
    // mixed up.
    dialog.selectFile(u"海边"_s);
    dialog.show();
    auto* list = dialog.findChild<QListView*>(u"listView"_s);
    list->setFocus();
    list->setCurrentIndex(qobject_cast<QFileSystemModel*>(list->model())->index(folder.filePath(u"海边"_s)));
    // The first accept goes into the folder and the second saves there, so the name has to outlast
    // the change of folder.
    for (int i = 0; i < 2; ++i) static_cast<QDialog&>(dialog).accept();
    EXPECT_EQ(dialog.Path(), folder.filePath(u"海边/海边.png"_s));
}

TEST(FileDialogEx, AWholePathCanBeTypedInItsOwnFolder) {
    QTemporaryDir folder;
    const QString path = folder.filePath(u"a.png"_s);
    // Opening for writing creates the file, which has to exist before an Open dialog will take it.
    ASSERT_TRUE(QFile(path).open(QIODevice::WriteOnly));
    CFileDialogEx dialog(CFileDialogEx::Open, u"打开"_s, {u"PNG 图像 (*.png)"_s});
    dialog.setDirectory(folder.path());
    dialog.show();
    auto* edit = dialog.findChild<QLineEdit*>(u"fileNameEdit"_s);
    for (const QChar letter : path) {
        QTest::keyClicks(edit, QString(letter));
        // Lets the proposals react between the letters; what they do must not disturb the path as
        // it grows.
        QTest::qWait(5);
    }
    QTest::keyClick(edit, Qt::Key_Return);
    EXPECT_EQ(dialog.Path(), path);
}

TEST(FileDialogEx, ProposalsLeaveTheKeysToTheField) {
    QTemporaryDir folder;
    ASSERT_TRUE(QFile(folder.filePath(u"cup.png"_s)).open(QIODevice::WriteOnly));
    CFileDialogEx dialog(CFileDialogEx::Save, u"另存为"_s, {u"PNG 图像 (*.png)"_s});
    dialog.setDirectory(folder.path());
    dialog.show();
    auto* field = dialog.findChild<QLineEdit*>(u"fileNameEdit"_s);
    const QWidget* proposals = field->completer()->popup();
    // The dialog reads the folder in the background, so "c" may be typed before cup.png is known.
    // It is therefore cleared and typed again until the list shows.
    const auto propose = [&] {
        dialog.activateWindow();
        field->setFocus();
        return QTest::qWaitFor([&] {
            field->clear();
            QTest::keyClicks(field, u"c"_s);
            return proposals->isVisible();
        });
    };
    ASSERT_TRUE(propose());
    // A popup window would catch the keys itself; the list has to be an ordinary window beside the
    // field.
    EXPECT_FALSE(QApplication::activePopupWidget()) << "would take what is composed";
    QTest::keyClick(field, Qt::Key_Down);
    EXPECT_EQ(field->text(), u"cup.png"_s);
    QTest::keyClick(field, Qt::Key_Escape);
    // Escape is used up by the list; a second one would be needed to close the dialog.
    EXPECT_TRUE(!proposals->isVisible() && dialog.isVisible());
    ASSERT_TRUE(propose());
    field->move(field->pos() + QPoint(1, 0));  // as another text of the button does
    EXPECT_TRUE(proposals->isVisible());

    // Whatever else the user turns to closes the list, and is done at once.
    ASSERT_TRUE(propose());
    dialog.findChild<QWidget*>(u"fileTypeCombo"_s)->setFocus();
    EXPECT_FALSE(proposals->isVisible());
    ASSERT_TRUE(propose());
    dialog.move(dialog.pos() + QPoint(9, 9));
    // News of a move or a new size may come later from the window system, so these two are waited
    // for, unlike the change of focus above.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !proposals->isVisible(); }));
    ASSERT_TRUE(propose());
    dialog.resize(dialog.size() + QSize(0, 50));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !proposals->isVisible(); }));
    ASSERT_TRUE(propose());
    const QWidget* save = dialog.findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Save);
    QTest::mouseClick(dialog.windowHandle(), Qt::LeftButton, {}, save->mapTo(&dialog, save->rect().center()));
    // One click does both: it closes the list and saves. The name stays "c" as typed and does not
    // turn into the proposed cup.png.
    EXPECT_FALSE(proposals->isVisible() || dialog.isVisible());
    EXPECT_EQ(dialog.Path(), folder.filePath(u"c.png"_s));
}

TEST(FileDialogEx, TheFolderOfATypedPathIsWhereTheNextDialogBegins) {
    QTemporaryDir folder;
    const QString below = folder.filePath(u"below"_s), path = below + u"/a.png"_s;
    ASSERT_TRUE(QDir().mkdir(below) && QFile(path).open(QIODevice::WriteOnly));
    for (const auto& [kind, typed, chosen] :
         {std::tuple(CFileDialogEx::Open, path, path),
          {CFileDialogEx::Open, u"below/a.png"_s, path},
          {CFileDialogEx::Save, below + u"/b.png"_s, below + u"/b.png"_s}}) {
        CFileDialogEx dialog(kind, u"a"_s, {u"PNG 图像 (*.png)"_s});
        // Set anew for each case, so that the folder found afterwards comes from the typed path
        // and not from the case before.
        dialog.setDirectory(folder.path());
        dialog.show();
        dialog.findChild<QLineEdit*>(u"fileNameEdit"_s)->setText(typed);
        static_cast<QDialog&>(dialog).accept();
        EXPECT_EQ(dialog.Path().toStdString(), chosen.toStdString());
        // A new dialog, given no folder, begins in that of the path just accepted.
        EXPECT_EQ(CFileDialogEx(kind, u"b"_s).directory().path().toStdString(), below.toStdString());
    }
}

TEST(Messages, AllLinesAreSeen) {
    for (const QString& text : {u"一"_s, u"一\n二"_s, u"一\n二\n三\n四"_s}) {
        QMessageBox box(QMessageBox::Warning, u"Vemo"_s, text, QMessageBox::Ok);
        box.show();
        // The label's name is Qt's own. A label lower than its hint would cut off lines of the
        // text.
        const auto* label = box.findChild<QLabel*>(u"qt_msgbox_label"_s);
        EXPECT_GE(label->height(), label->sizeHint().height());
    }
}

}  // namespace
