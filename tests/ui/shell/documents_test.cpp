#include <gtest/gtest.h>

#include <QLabel>
#include <QMenuBar>
#include <QMimeData>
#include <QScreen>
#include <QTemporaryDir>

#include "core/process_memory.h"
#include "ui/canvas/tool_settings.h"
#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kWhite = 0xffffffff, kBlue = 0xff0000ff;

TEST(Documents, TwoOfOneNameKeepTheirOwnHistory) {
    QTemporaryDir folder;
    Program program;
    std::vector<CVEMODoc*> documents;
    // Both files are called a.png and differ only in folder and colour, so a history kept by name
    // alone would mix them up.
    for (const auto& [place, color] : {std::pair{u"甲"_s, kWhite}, std::pair{u"乙"_s, kBlue}}) {
        QDir(folder.path()).mkdir(place);
        const QString path = folder.filePath(place + u"/a.png"_s);
        ASSERT_TRUE(NewPicture(200, 200, color).save(path));
        ASSERT_TRUE(program.frame.OpenPicture(path));
        documents.push_back(&program.Document());
    }
    program.frame.Tools().Choose(kToolBrush);
    program.frame.Tools().SetForeground(qRgb(255, 0, 0));
    // The strokes alternate between the documents, so the steps of both are stored interleaved.
    for (int turn = 0; turn < 3; ++turn)
        for (CVEMODoc* document : documents) {
            program.frame.Activate(document);
            program.Drag({{20, 20 + 50 * turn}, {180, 20 + 50 * turn}});
        }
    PictureStore::OfThisProcess().Flush();
    // Closing the first document must not take along any stored step of the second.
    program.frame.CloseWithoutAsking(documents[0]);
    ASSERT_EQ(program.frame.ActiveDocument(), documents[1]);
    // The picture as opened and three strokes.
    EXPECT_EQ(program.Layer().steps.size(), 4u);
    PictureStore::OfThisProcess().SetBudget(0);  // from the files
    // Going back to the first step has to give the blue picture. White would mean that it came
    // from the other document.
    program.frame.Commands().Run(kStepFirst);
    EXPECT_EQ(program.Layer().picture, NewPicture(200, 200, kBlue));
    // The store outlives this test, so it gets room again: 1 GiB.
    PictureStore::OfThisProcess().SetBudget(qint64(1) << 30);
}

// The menu 模式 marks the colour mode of the document that is looked at.
TEST(Documents, OpenInTheColorModeOfTheirFile) {
    QTemporaryDir folder;
    Program program;
    // Gives the text of each checked entry followed by a space, or an empty string when none is
    // checked. The menu is never opened here, so aboutToShow is emitted by hand to let the marks
    // be brought up to date.
    const auto marked = [&] {
        QString texts;
        for (QMenu* menu : program.frame.menuBar()->findChildren<QMenu*>())
            if (menu->title() == u"模式"_s) {
                emit menu->aboutToShow();
                for (const QAction* action : menu->actions())
                    if (action->isChecked()) texts += action->text() + u' ';
            }
        return texts;
    };
    EXPECT_EQ(marked(), QString());
    const QImage colors = NewPicture(20, 20, kBlue), gray = NewPicture(20, 20, 0xff808080);
    ASSERT_TRUE(gray.convertToFormat(QImage::Format_Grayscale8).save(folder.filePath(u"gray.png"_s)));
    // A palette has no mode of its own here: such a file is expected to open as RGB.
    ASSERT_TRUE(colors.convertToFormat(QImage::Format_Indexed8).save(folder.filePath(u"palette.png"_s)));
    // The same gray pixels as in gray.png, but stored as RGB. The mode has to follow the format of
    // the file and not its colours.
    ASSERT_TRUE(gray.convertToFormat(QImage::Format_RGB32).save(folder.filePath(u"rgb.png"_s)));
    for (const auto& [file, mode] : {std::pair{u"gray.png"_s, u"灰度(&G) "_s},
                                     {u"palette.png"_s, u"RGB颜色(&R) "_s},
                                     {u"rgb.png"_s, u"RGB颜色(&R) "_s}}) {
        ASSERT_TRUE(program.frame.OpenPicture(folder.filePath(file)));
        EXPECT_EQ(marked(), mode + u"8位通道 "_s) << file.toStdString();
    }
    // Switching back to the first document must change the marks as well, not just opening one.
    program.frame.Activate(program.frame.Documents()[0]);
    EXPECT_EQ(marked(), u"灰度(&G) 8位通道 "_s);
}

TEST(Documents, NextAndPreviousGoRound) {
    Program program;
    const auto run = [&](int command) {
        program.frame.Commands().Run(command);
        return program.Document().Title();
    };
    // The picture added last, c, is the active one, so the first step forward already wraps round
    // to a.
    for (const QString& title : {u"a"_s, u"b"_s, u"c"_s}) program.Add(NewPicture(20, 20, kWhite), title);
    EXPECT_EQ(run(kNextPicture), u"a"_s);
    EXPECT_EQ(run(kNextPicture), u"b"_s);
    EXPECT_EQ(run(kPreviousPicture), u"a"_s);
    // From a, the first one, going back wraps round to c.
    EXPECT_EQ(run(kPreviousPicture), u"c"_s);
}

TEST(Documents, LeavingAsksForEachAndStaysWhenOneIsKept) {
    Program program;
    for (const QString& title : {u"a"_s, u"b"_s, u"c"_s}) program.Add(NewPicture(20, 20, kWhite), title);
    int saved = 0;
    program.frame.SetSaver([&](CVEMODoc&) { return ++saved, SaveResult::Saved; });
    // The replies meet the three documents in turn: save, do not save, give up. Giving up at the
    // last one calls off the whole exit, so none may be closed before all have been answered.
    Choose(program, kExit, {Press(u"确定"_s), Press(u"不保存"_s), Reject});
    EXPECT_EQ(saved, 1);
    ASSERT_EQ(program.frame.Documents().size(), 3u);  // the one that was not to be saved is there as well
    EXPECT_TRUE(program.frame.isVisible());

    // A save that fails has to count like giving up. Only one reply is needed for the exit, since
    // it stops at the first document.
    program.frame.SetSaver([](CVEMODoc&) { return SaveResult::Failed; });
    Choose(program, kExit, {Press(u"确定"_s)});
    Choose(program, kFileSaveAndClose);
    EXPECT_EQ(program.frame.Documents().size(), 3u);
    Choose(program, kExit, {Press(u"取消"_s)});
    EXPECT_EQ(program.frame.Documents().size(), 3u);
    // Only when there is an answer for each of the three does the window go too.
    Choose(program, kExit, {Press(u"不保存"_s), Press(u"不保存"_s), Press(u"不保存"_s)});
    EXPECT_TRUE(program.frame.Documents().empty());
    EXPECT_FALSE(program.frame.isVisible());
}

TEST(Documents, ThatNotesGoIsSaidBeforeClosing) {
    Program program;
    program.Add(NewPicture(20, 20, kWhite));
    program.frame.SetSaver([](CVEMODoc&) { return SaveResult::Saved; });
    // Runs a closing command, gathers the text of all labels in the dialog, and tells whether the
    // warning about notes is among them. The dialog is rejected, so the document stays open and
    // the next command can be tried on it.
    const auto said = [&](int command) {
        QStringList texts;
        const Use read = [&](QDialog& dialog) {
            for (const QLabel* label : dialog.findChildren<QLabel*>()) texts << label->text();
            Reject(dialog);
        };
        Choose(program, command, {read});
        EXPECT_TRUE(program.frame.ActiveDocument());
        return texts.join(u' ').contains(u"注释不会存进文件"_s);
    };
    EXPECT_FALSE(said(kFileClose));
    program.Layer().notes = {{{5, 5}, u"a"_s}};
    EXPECT_TRUE(said(kFileClose));
    EXPECT_TRUE(said(kExit));
    EXPECT_TRUE(said(kFileSaveAndClose));
    program.Layer().notes.clear();
    // Without notes there is nothing to warn of, so no reply is given. The saver reports success
    // and the document closes.
    Choose(program, kFileSaveAndClose);
    EXPECT_FALSE(program.frame.ActiveDocument());
}

// Such pictures leave three times their size for the next one.
TEST(Documents, TheLastOneGivesItsMemoryBack) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the sanitizer brings a memory of its own";
#endif
    Program program;
    const qint64 before = MegabytesHeld();
    program.Add(NewPicture(5000, 4000, kWhite));
    program.frame.Tools().Choose(kToolBrush);
    program.frame.Tools().SetForeground(kBlue);
    // Each stroke adds a step to the history, so more than the bare picture has to be released on
    // closing.
    for (int i = 0; i < 3; ++i) program.Drag({{200, 200 + 50 * i}, {1800, 200 + 50 * i}});
    program.frame.CloseWithoutAsking(program.frame.ActiveDocument());
    // Memory may come back a little later, so this polls while events are handled. At four bytes a
    // pixel the picture alone takes 80 million bytes, so what is left over must be less than about
    // one picture.
    EXPECT_TRUE(QTest::qWaitFor([&] { return MegabytesHeld() < before + 80; })) << MegabytesHeld() - before;
}

TEST(Documents, DroppedFilesOpenAndStayWhereTheyAre) {
    QTemporaryDir folder;
    Program program;
    QMimeData files;
    QList<QUrl> urls;
    for (const QString& name : {u"a.png"_s, u"b.png"_s}) {
        ASSERT_TRUE(NewPicture(20, 20, kWhite).save(folder.filePath(name)));
        urls << QUrl::fromLocalFile(folder.filePath(name));
    }
    files.setUrls(urls);
    // The source offers moving as well as copying, as file managers do.
    QDragEnterEvent enter({50, 50}, Qt::MoveAction | Qt::CopyAction, &files, Qt::LeftButton, {});
    QApplication::sendEvent(&program.frame, &enter);
    EXPECT_TRUE(enter.isAccepted());
    QDropEvent drop({50, 50}, Qt::MoveAction | Qt::CopyAction, &files, Qt::LeftButton, {});
    QApplication::sendEvent(&program.frame, &drop);
    // A source that is told its files were moved may delete them, so the answer must be a copy
    // although a move was offered.
    EXPECT_EQ(drop.dropAction(), Qt::CopyAction);
    // The documents are counted only after this, which leaves the frame free to open the files
    // once the drop has been answered.
    Settle();
    EXPECT_EQ(program.frame.Documents().size(), 2u);

    // Nothing can come of a picture on a web page.
    QMimeData page;
    page.setUrls({QUrl(u"https://example.org/a.png"_s)});
    QDragEnterEvent fromPage({50, 50}, Qt::CopyAction, &page, Qt::LeftButton, {});
    // The event starts out as ignored, so only the frame could turn it into an accepted one.
    fromPage.ignore();
    QApplication::sendEvent(&program.frame, &fromPage);
    EXPECT_FALSE(fromPage.isAccepted());
}

// Logging out comes at any moment.
TEST(Documents, NoneIsClosedUnderADialog) {
    Program program;
    program.Add(NewPicture(20, 20, kWhite));
    Choose(program, kImageSize, {[&](QDialog& dialog) {
               // The dialog is still at work on the document, so the request is refused outright
               // and without a question.
               EXPECT_FALSE(program.frame.CloseAllDocuments());
               Reject(dialog);
           }});
    // With no dialog in the way the same call asks about the unsaved picture and then closes it.
    Answer({Press(u"不保存"_s)}, [&] { EXPECT_TRUE(program.frame.CloseAllDocuments()); });
    EXPECT_FALSE(program.frame.ActiveDocument());
}

TEST(Commands, EveryMenuFitsUnderTheMenuBar) {
    Program program;
    constexpr int kAbove = 120;  // a panel of the desktop, the title, the menu bar
    // The height a menu asks for is compared with the screen of the test, so the result depends on
    // the screen it runs on.
    for (const QAction* title : program.frame.menuBar()->actions())
        EXPECT_LE(title->menu()->sizeHint().height(), program.frame.screen()->size().height() - kAbove)
            << title->text().toStdString();
}

TEST(Documents, WithoutMemoryCommandsSaySoAndDoNothing) {
    Program program;
    program.Add(NewPicture(20, 20, kWhite));
    CVEMODoc& document = program.Document();
    EXPECT_FALSE(program.frame.IsMemoryExhausted(2.2));
    // Many layers that share the memory of one picture count as if each had its own. They need ten times what
    // there is, since other programs may give some back meanwhile.
    const QImage large = NewPicture(8000, 8000);
    // Adds layers until the check itself reports a shortage, so the test needs no knowledge of how
    // much memory the machine has.
    while (!program.frame.IsMemoryExhausted(0.2)) {
        document.AddLayer(std::make_unique<CLayerImage>(NewPicture(2, 2)), u"+"_s);
        document.CurrentLayer().visible = false;
        // QImage shares its pixels between copies, so each layer adds 8000 by 8000 pixels to the
        // count but next to nothing to the real use.
        document.CurrentLayer().picture = large;
        // Ends the loop if the check never reports a shortage.
        ASSERT_LT(document.LayerCount(), 5000);
    }
    // The command is aimed at the small white layer at the bottom: even there it has to be
    // refused, because the document as a whole is too large.
    document.SetCurrentLayer(0);
    QString told;
    Choose(program, kAdjustInvert, {Reply(QMessageBox::Ok, &told)});
    EXPECT_EQ(told, kMemoryMessage);
    // Only the step from the start is there, so the refused command left no trace in the history.
    EXPECT_EQ(document.Layer(0).steps.size(), 1u);
    EXPECT_EQ(program.Pixel(1, 1), kWhite);
}

TEST(Commands, FullScreenKeepsTheBarsAndGoesBack) {
    Program program;
    program.Add(NewPicture(20, 20, kWhite));
    CMainFrame& frame = program.frame;
    const auto isShown = [&](const QString& bar) { return frame.findChild<QWidget*>(bar)->isVisible(); };
    EXPECT_FALSE(isShown(u"StatusBar"_s));
    frame.showMaximized();
    for (const QString& bar : {u"LeftToolBar"_s, u"RightBar"_s, u"OptionBar"_s}) {
        EXPECT_TRUE(isShown(bar));
        // Hidden on purpose, to see which bars full screen brings back.
        frame.findChild<QWidget*>(bar)->hide();
    }
    // Run twice, because the second time must not lead out of full screen again.
    for (int i = 0; i < 2; ++i) frame.Commands().Run(kToolbarFullScreen);
    EXPECT_TRUE(frame.isFullScreen());
    EXPECT_TRUE(isShown(u"LeftToolBar"_s) && isShown(u"StatusBar"_s));
    frame.Commands().Run(kNormalScreen);
    EXPECT_FALSE(frame.isFullScreen());
    // The window was maximized before, and that is the state it has to return to, not its normal
    // size.
    EXPECT_TRUE(frame.isMaximized());
    for (const auto& [command, bar] :
         {std::pair{kShowRightBar, u"RightBar"_s}, {kViewToolBar, u"OptionBar"_s}}) {
        frame.Commands().Run(command);
        EXPECT_TRUE(isShown(bar));
    }
    // The status bar came with full screen and is still shown, so here the command hides it.
    frame.Commands().Run(kViewStatusBar);
    EXPECT_FALSE(isShown(u"StatusBar"_s));

    // Bars go with the last document.
    frame.CloseWithoutAsking(&program.Document());
    for (const QString& bar : {u"LeftToolBar"_s, u"RightBar"_s, u"OptionBar"_s}) EXPECT_FALSE(isShown(bar));
}

TEST(Commands, AnOutlineThatIsHalfDrawnStaysUntilThePictureIsNeeded) {
    Program program;
    program.Add(NewPicture(200, 200, kWhite));
    program.frame.SetSaver([](CVEMODoc&) { return SaveResult::Saved; });
    // These tools build an outline from single clicks, so it is still unfinished when the button
    // is up.
    for (const ToolId tool : {kToolPolygonLasso, kToolMagneticLasso, kToolPen}) {
        program.frame.Tools().Choose(tool);
        const auto draw = [&] {
            for (const QPoint at : {QPoint(20, 20), QPoint(150, 30)}) program.Click(at);
        };
        draw();
        // None of these changes the picture, so the outline has to survive them, saving included.
        for (const int command : {kNormalScreen, kViewStatusBar, kFileSave, kFileSaveAs}) {
            Choose(program, command);
            EXPECT_TRUE(program.View().IsTracking()) << tool << ' ' << command;
        }
        Choose(program, kFileOpen, {Reject});
        // The picture has no step to go back to.
        for (const bool isLeft : {true, false}) {
            Choose(program, kUndo);
            EXPECT_EQ(program.View().IsTracking(), isLeft) << tool;
        }
        draw();
        // Inverting needs the picture, so it ends the outline first. The undo below then takes
        // back the inversion and finds white again.
        program.frame.Commands().Run(kAdjustInvert);
        EXPECT_FALSE(program.View().IsTracking()) << tool;
        Choose(program, kUndo);
        EXPECT_EQ(program.Pixel(5, 5), kWhite);
    }
}

}  // namespace
