/*
 * Tests what surrounds the canvas: rulers, the first zoom of a large picture, the guides dialog,
 * and the list and menu of recent files. The fixture gives each test its own temporary data
 * folder, so a list kept by one Program can be read by a second one in the same test without
 * reaching the other tests.
 */
#include <gtest/gtest.h>

#include <QCheckBox>
#include <QMenu>
#include <QScrollBar>
#include <QTemporaryDir>

#include "ui/canvas/rulers.h"
#include "ui/dialogs.h"
#include "ui/shell/recent_files.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Surroundings : ::testing::Test {
    // The variable has to point to the folder before a test builds its Program, so that the user's
    // own data is left alone.
    Surroundings() { qputenv("XDG_DATA_HOME", folder.path().toUtf8()); }

    QString File(const QString& name) {
        const QString path = folder.filePath(name);
        QImage(8, 8, QImage::Format_RGB32).save(path, "PNG");
        return path;
    }
    QTemporaryDir folder;
};

// Everything that a ruler says from one place of its window to another.
QString Marks(const CRulerView& ruler, int from, int end) {
    QStringList marks;
    // Writes each tick as place:label, so one string comparison covers places, labels and order.
    for (const CRulerView::Tick& tick : ruler.Ticks(from, end))
        marks << u"%1:%2"_s.arg(tick.at).arg(tick.label);
    return marks.join(u' ');
}

TEST_F(Surroundings, RulersMeasureThePicture) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(1100, 1100, 0xffffffff));
    view.SetZoom(1);
    const QList<CRulerView*> rulers = program.frame.findChildren<CRulerView*>();
    ASSERT_EQ(rulers.size(), 2);
    EXPECT_FALSE(rulers[0]->isVisible());
    program.frame.SetDisplay(false, true, program.frame.WorkspaceColor());
    QApplication::processEvents();

    for (const CRulerView* ruler : rulers) {
        EXPECT_TRUE(ruler->isVisible());
        view.horizontalScrollBar()->setValue(0);
        view.verticalScrollBar()->setValue(0);
        const bool across = ruler->width() > ruler->height();
        const int start = static_cast<int>(across ? view.Map().origin.x() : view.Map().origin.y());
        // At zoom 1 there is a mark every 25 pixels, and its label grows by 5. The range of 101
        // just takes in the mark at 100.
        EXPECT_EQ(
            Marks(*ruler, start, start + 101),
            u"%1:5 %2:10 %3:15 %4:20"_s.arg(start + 25).arg(start + 50).arg(start + 75).arg(start + 100));
    }

    // Marks stay on their pixels at zooms that don't divide, and when the picture is scrolled.
    view.SetZoom(1.25);
    view.ScrollBy(QPoint(137, 137));
    for (const CRulerView* ruler : rulers) {
        const bool across = ruler->width() > ruler->height();
        const QPointF pixel = view.Map().ToView(QPointF(1000, 1000));
        const int at = static_cast<int>(across ? pixel.x() : pixel.y());
        // A range one pixel wide at picture pixel 1000, which must carry a mark even when zoomed
        // and scrolled.
        const auto marks = ruler->Ticks(at, at + 1);
        ASSERT_FALSE(marks.empty());
        EXPECT_EQ(marks.back().at, at);
        const int end =
            static_cast<int>(std::lround((across ? view.Map().origin.x() : view.Map().origin.y()) + 1375));
        // The picture ends 1100 * 1.25 = 1375 behind its origin. The range goes far beyond that,
        // and the last mark must still be the one at the end.
        EXPECT_EQ(ruler->Ticks(at, 1 << 20).back().at, end) << "nothing behind the picture";
    }

    view.SetZoom(0.8);
    // The display setting was not touched, so a larger zoom brings the rulers back.
    EXPECT_FALSE(rulers[0]->isVisible() || rulers[1]->isVisible());
    view.SetZoom(2);
    EXPECT_TRUE(rulers[0]->isVisible() && rulers[1]->isVisible());
}

TEST_F(Surroundings, ALargePictureBeginsWhole) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(3000, 2000, 0xffffffff));
    const auto isWhole = [&] {
        // toAlignedRect rounds outwards, hence the pixel of tolerance on each side.
        const QRect shown = view.Map().ToView(QRectF(0, 0, 3000, 2000)).toAlignedRect();
        return view.viewport()->rect().adjusted(-1, -1, 1, 1).contains(shown);
    };
    Settle();  // bars and panels come with the first picture
    EXPECT_TRUE(isWhole());
    program.frame.resize(1100, 700);
    QApplication::processEvents();
    EXPECT_TRUE(isWhole());
    // So far the picture was fitted again after a resize. A zoom that was set ends that, and 0.9
    // survives the next one.
    view.SetZoom(0.9);
    program.frame.resize(1400, 900);
    QApplication::processEvents();
    EXPECT_EQ(view.GetZoom(), 0.9);
}

TEST_F(Surroundings, GuidesApplyOnlyWithOk) {
    Program program;
    program.Add(NewPicture(50, 50, 0xffffffff));
    const auto tickAndLeave = [&](const Use& leave) {
        return [leave](QDialog& dialog) {
            for (QCheckBox* box : dialog.findChildren<QCheckBox*>()) {
                // The boxes have to be clear at each opening. In the second dialog this proves
                // that the rejected ticks were not kept.
                EXPECT_FALSE(box->isChecked());
                box->click();
            }
            leave(dialog);
        };
    };
    Choose(program, kGuides, {tickAndLeave(Reject)});
    EXPECT_FALSE(program.frame.ShowGrid() || program.frame.ShowRulers());
    Choose(program, kGuides, {tickAndLeave(Accept)});
    EXPECT_TRUE(program.frame.ShowGrid() && program.frame.ShowRulers());
    EXPECT_EQ(program.frame.WorkspaceColor(), qRgb(206, 215, 231));
}

TEST_F(Surroundings, RecentFilesKeepTheirOrder) {
    const CMruFile list(folder.filePath(u"MruFile.ini"_s), Qt::CaseInsensitive);
    const struct {
        QString opened;
        // Newest first, with case ignored: /A finds /a already in front and changes nothing, while
        // /B moves to the front and replaces the spelling /b.
        QString then;
    } steps[] = {{u"/a"_s, u"/a"_s},       {u"/b"_s, u"/b /a"_s},    {u"/c"_s, u"/c /b /a"_s},
                 {u"/a"_s, u"/a /c /b"_s}, {u"/A"_s, u"/a /c /b"_s}, {u"/B"_s, u"/B /a /c"_s}};
    for (const auto& step : steps) {
        list.AddFile(step.opened);
        EXPECT_EQ(list.Files().join(u' '), step.then);
    }
    for (int i = 0; i < 9; ++i) list.AddFile(u"/图 %1"_s.arg(i));
    // Three entries and nine new ones make twelve, and ten are kept: the nine and /B, so /a and /c
    // drop out.
    EXPECT_EQ(list.Files().size(), 10);
    EXPECT_EQ(list.Files().last(), u"/B"_s);
    list.Clear();
    EXPECT_TRUE(list.Files().isEmpty());
}

TEST_F(Surroundings, TheRecentMenuOpensFilesAndForgetsVanishedOnes) {
    const QString a = File(u"甲&乙.png"_s), b = File(u"b.png"_s), c = File(u"c.png"_s);
    const auto paths = [](const Program& program) {
        // Sends the signal that comes before a menu opens, so that its entries are up to date when
        // they are read.
        emit program.frame.RecentMenu()->aboutToShow();
        QStringList texts;
        for (const QAction* item : program.frame.RecentMenu()->actions())
            if (!item->isSeparator()) texts << item->text();
        return texts;
    };
    const QString clear = u"清除最近文件"_s;
    {
        Program program;
        EXPECT_EQ(paths(program), QStringList{clear});
        EXPECT_FALSE(program.frame.RecentMenu()->actions().last()->isEnabled());
        for (const QString& path : {a, b, c}) ASSERT_TRUE(program.frame.OpenPicture(path));
    }
    Program program;  // after a restart
    // A single & in a menu text marks a shortcut letter, so the one in the file name is doubled.
    EXPECT_EQ(paths(program), (QStringList{c, b, QString(a).replace(u'&', u"&&"_s), clear}));
    program.frame.RecentMenu()->actions()[2]->trigger();
    ASSERT_TRUE(program.frame.ActiveDocument());
    EXPECT_EQ(program.Document().Path(), a);

    program.frame.Tools().Choose(kToolPen);
    program.Click({1, 1});
    ASSERT_TRUE(program.View().IsTracking());
    program.frame.RecentMenu()->actions()[0]->trigger();
    EXPECT_EQ(program.frame.Documents().size(), 2u) << "while an outline waits for its next point";
    program.frame.CloseWithoutAsking(&program.Document());

    QFile::remove(b);
    QFile::remove(c);
    QString told;
    Answer({Reply(QMessageBox::Ok, &told)}, [&] { program.frame.RecentMenu()->actions()[1]->trigger(); });
    EXPECT_EQ(told, u"未发现该文件"_s);
    EXPECT_EQ(program.frame.Documents().size(), 1u);
    // One path and the clear entry are left: both removed files are gone from the menu, though
    // only one entry was chosen since.
    EXPECT_EQ(paths(program).size(), 2);

    // This saver writes the file and sets the path without asking, so no file dialog comes up. The
    // list and the title must then follow the new path.
    program.frame.SetSaver([&](CVEMODoc& document) {
        document.SetPath(File(u"saved.png"_s));
        return SaveResult::Saved;
    });
    program.frame.Commands().Run(kFileSave);
    EXPECT_EQ(paths(program).first(), folder.filePath(u"saved.png"_s));
    EXPECT_EQ(program.frame.windowTitle(), u"saved.png - Vemo"_s);

    program.frame.Commands().Run(kClearRecentFiles);
    EXPECT_EQ(paths(program), QStringList{clear});
}

}  // namespace
