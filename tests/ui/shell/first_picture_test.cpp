/*
 * Follows a picture through a whole session: opened from a JPEG, painted within a selection,
 * undone, compared with the screen and saved as a PNG. Each stage keeps a copy of the pixels that
 * later stages are measured against, so the order of the steps matters. A second test gives up
 * saving and expects the document to stay.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "ui/canvas/tool_settings.h"
#include "ui/dialogs.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kPng = 3;  // row of the kinds of files to save

// A person's first hour with the program, with mouse and keys on the real window.
TEST(FirstPicture, FromTheCameraToTheSavedFile) {
    QTemporaryDir folder;
    const QString camera = folder.filePath(u"camera.jpg"_s);
    QImage photo = NewPicture(600, 400);
    // Red grows with x and blue with y, so a picture that is shifted or flipped shows in the
    // colours.
    for (int y = 0; y < 400; ++y)
        for (int x = 0; x < 600; ++x) photo.setPixel(x, y, qRgb(x * 255 / 600, 120, y * 255 / 400));
    ASSERT_TRUE(photo.save(camera, "JPG", 95));

    Program program;
    Choose(program, kFileOpen, {ChooseFile(camera)});
    ASSERT_TRUE(program.frame.ActiveDocument());
    // JPEG loses detail, so later comparisons use the picture as opened and not the photo. The
    // copy keeps its pixels apart from the painting that follows.
    const QImage opened = program.Layer().picture.copy();
    ASSERT_EQ(opened.size(), photo.size());

    program.frame.Tools().Choose(kToolRectMarquee);
    program.Drag({{100, 100}, {200, 180}, {300, 250}});
    program.frame.Tools().Choose(kToolBrush);
    program.frame.Tools().SetForeground(qRgb(255, 0, 0));
    program.Drag({{60, 150}, {200, 150}, {340, 150}});
    const QImage painted = program.Layer().picture.copy();
    // The photo has a red of 85 at x = 200, which leaves ample room for the paint to raise it by
    // more than 20.
    EXPECT_GT(qRed(painted.pixel(200, 150)), qRed(opened.pixel(200, 150)) + 20);
    EXPECT_EQ(painted.pixel(80, 150), opened.pixel(80, 150));  // the selection holds the paint
    EXPECT_EQ(painted.pixel(320, 150), opened.pixel(320, 150));
    program.Drag({{200, 120}, {200, 240}});

    program.frame.Commands().Run(kSelectInverse);
    program.frame.Commands().Run(kAdjustInvert);
    // The exclusive or flips red, green and blue and leaves alpha alone. This point lies outside
    // the marquee, so it is inverted now.
    EXPECT_EQ(program.Pixel(20, 20), opened.pixel(20, 20) ^ 0xffffff);
    EXPECT_EQ(program.Pixel(250, 150), painted.pixel(250, 150));

    // Takes back the inversion and both strokes. Inverting the selection does not count as a step
    // here.
    for (int i = 0; i < 3; ++i) program.frame.Commands().Run(kUndo);
    EXPECT_EQ(program.Layer().picture, opened);
    program.frame.Commands().Run(kStepForward);
    EXPECT_EQ(program.Layer().picture, painted);

    // The outline of the selection would otherwise be in the grabbed screen and spoil the
    // comparison.
    program.frame.Commands().Run(kSelectNone);
    program.View().SetZoom(1);
    QApplication::processEvents();
    const QImage screen = program.View().viewport()->grab().toImage();

    const QString saved = folder.filePath(u"result"_s);  // the dialog adds the ending
    Choose(program, kFileSaveAndClose, {ChooseFile(saved, kPng), Accept});
    EXPECT_FALSE(program.frame.ActiveDocument());
    const QImage file = QImage(saved + u".png"_s).convertToFormat(QImage::Format_ARGB32);
    // PNG keeps every pixel, so the file must match exactly. It also shows that the second stroke,
    // which was undone, is not saved.
    EXPECT_EQ(file, painted);
    // At zoom 1 the picture is centred, so half of the spare room on each axis leads to its top
    // left corner.
    const QPoint corner((screen.width() - 600) / 2, (screen.height() - 400) / 2);
    for (const QPoint at : {QPoint(20, 20), QPoint(200, 150), QPoint(140, 150), QPoint(580, 390)})
        EXPECT_EQ(screen.pixel(corner + at), file.pixel(at)) << at.x() << ',' << at.y();
}

TEST(FirstPicture, CancellingTheSaveDialogKeepsTheDocumentOpen) {
    Program program;
    program.Add(NewPicture(80, 60, 0xffffffff));
    program.frame.Commands().Run(kAdjustInvert);
    // "Save before closing?" yes, then the file dialog is cancelled.
    Choose(program, kFileClose, {Press(u"确定"_s), Reject});
    ASSERT_TRUE(program.frame.ActiveDocument());
    // The start and the inversion: giving up the save leaves the history as it was.
    EXPECT_EQ(program.Layer().steps.size(), 2u);
    program.frame.Commands().Run(kUndo);
    EXPECT_EQ(program.Pixel(1, 1), 0xffffffff);

    // Leaving the program asks the same, and stays when saving is given up.
    Answer({Reject}, [&] { EXPECT_FALSE(program.frame.close()); });
    EXPECT_TRUE(program.frame.ActiveDocument());
}

}  // namespace
