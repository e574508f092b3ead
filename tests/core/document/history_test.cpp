/*
 * Checks a document's undo history together with what it rests on: the store that keeps the steps'
 * pictures in memory or in files, the temporary folder of the running program, and the preview
 * that an effect shows before it becomes a step. Each layer has steps and a position of its own,
 * and step 0 is the state it began with. Most documents here share the one store of the process,
 * so a test that changes its budget must set it again. The tests of the store itself build their
 * own in a temporary folder.
 */
#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <functional>

#include "core/base/folders.h"
#include "core/document/document.h"
#include "core/document/preview_session.h"
#include "core/document/slice_set.h"
#include "core/picture/picture.h"

namespace {

// Writes straight into the current layer's picture and then records the step, as a tool would. The
// rectangle isn't clipped, so it must lie within the picture; the default one fills the 20 by 10
// pictures used here. While a channel is shown, that channel's view is what gets painted.
void Paint(CVEMODoc& document, QRgb color, const QRect& rect = QRect(0, 0, 20, 10)) {
    const Rows rows = WriteRows(document.CurrentLayer().picture);
    for (int y = rect.top(); y <= rect.bottom(); ++y)
        for (int x = rect.left(); x <= rect.right(); ++x) rows[y][x] = color;
    document.AddHistoryStep(QStringLiteral("画笔类"));
}

constexpr QRgb kRed = 0xffff0000, kGreen = 0xff00ff00, kBlue = 0xff0000ff, kWhite = 0xffffffff;

TEST(History, StepsGoBackAndForthAndANewOneDropsTheLater) {
    CVEMODoc document(NewPicture(20, 10, kWhite), QStringLiteral("a.png"));
    Paint(document, kRed);
    Paint(document, kGreen);
    ASSERT_TRUE(document.GoToHistoryStep(0, 0));
    EXPECT_EQ(document.CurrentLayer().picture.pixel(3, 3), kWhite);
    ASSERT_TRUE(document.GoToHistoryStep(0, 2));
    EXPECT_EQ(document.CurrentLayer().picture.pixel(3, 3), kGreen);
    // From step 1 the next stroke drops green, the old step 2, and takes its place, so there are
    // three steps again and not four.
    ASSERT_TRUE(document.GoToHistoryStep(0, 1));
    Paint(document, kBlue);
    const CLayerImage& layer = document.CurrentLayer();
    ASSERT_EQ(layer.steps.size(), 3u);
    EXPECT_EQ(layer.position, 2);
    // The document adds the layer's name to the name of the step.
    EXPECT_EQ(layer.steps[2].name, QStringLiteral("画笔类_图层0"));
    // One past the last step is refused, and the picture stays as it is.
    EXPECT_FALSE(document.GoToHistoryStep(0, 3));
    EXPECT_EQ(layer.picture.pixel(3, 3), kBlue);
}

TEST(History, TwoDocumentsOfOneNameKeepTheirOwnPictures) {
    auto first = std::make_unique<CVEMODoc>(NewPicture(20, 10, kWhite), QStringLiteral("a.png"));
    CVEMODoc second(NewPicture(20, 10, kBlue), QStringLiteral("a.png"));
    Paint(*first, kRed);
    Paint(second, kGreen);
    // Both documents' pictures are handed to the files before the first document goes, so that its
    // going could harm the second if they shared any.
    PictureStore::OfThisProcess().Flush();
    first.reset();
    ASSERT_TRUE(second.GoToHistoryStep(0, 0));
    EXPECT_EQ(second.CurrentLayer().picture.pixel(0, 0), kBlue);
}

TEST(History, UndoBringsTheColorModeBack) {
    CVEMODoc document(NewPicture(4, 4, kRed), QStringLiteral("a"));
    document.SetMode(ColorMode::Cmyk);
    document.AddHistoryStep(QStringLiteral("*CMYK色"), StepKind::ColorMode);
    ASSERT_TRUE(document.GoToHistoryStep(0, 0));
    EXPECT_EQ(document.Mode(), ColorMode::Rgb);
    ASSERT_TRUE(document.GoToHistoryStep(0, 1));
    EXPECT_EQ(document.Mode(), ColorMode::Cmyk);

    // A stroke on another layer has nothing to do with it.
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(4, 4, kBlue)), QStringLiteral("+"));
    document.SetMode(ColorMode::Rgb);
    // This step is not of the ColorMode kind, so going back over it leaves the mode as it was set.
    document.AddHistoryStep(QStringLiteral("画笔类"));
    ASSERT_TRUE(document.GoToHistoryStep(1, 0));
    EXPECT_EQ(document.Mode(), ColorMode::Rgb);
}

TEST(History, AStepThatCannotBeReadLeavesEverythingAsItWas) {
    CVEMODoc document(NewPicture(20, 10, kWhite), QStringLiteral("a"));
    for (QRgb color : {kRed, kGreen}) Paint(document, color);
    PictureStore& store = PictureStore::OfThisProcess();
    // The files have to be written before the budget falls to nothing; after that step 0 must come
    // from its file.
    store.Flush();
    store.SetBudget(0);
    const QDir folder(TemporaryRoot::OfThisProcess().Path());
    const QStringList files = folder.entryList(QDir::Files);
    // The files are renamed and not deleted, so that the same step can be read again further down.
    for (const QString& file : files) QFile::rename(folder.filePath(file), folder.filePath(file + u'~'));
    const Status status = document.GoToHistoryStep(0, 0);
    EXPECT_FALSE(status);
    EXPECT_FALSE(status.Reason().isEmpty());
    // Position and picture must change together or not at all: a failed read leaves the layer on
    // step 2 with its green pixels.
    EXPECT_EQ(document.CurrentLayer().position, 2);
    EXPECT_EQ(document.CurrentLayer().picture.pixel(3, 3), kGreen);
    for (const QString& file : files) QFile::rename(folder.filePath(file + u'~'), folder.filePath(file));
    EXPECT_TRUE(document.GoToHistoryStep(0, 0));
    EXPECT_EQ(document.CurrentLayer().picture.pixel(3, 3), kWhite);
    // The store serves the whole process, so later tests would otherwise run with a budget of 0.
    store.SetBudget(qint64(1) << 30);
}

TEST(History, TheBrushSourceStaysUntilAnotherOneIsMarked) {
    CVEMODoc document(NewPicture(20, 10, kWhite), QStringLiteral("a"));
    for (QRgb color : {kRed, kGreen, kBlue}) Paint(document, color);
    // The source is a layer's id and a step: here step 3, the blue one.
    document.brushSource = {0, 3};
    ASSERT_TRUE(document.GoToHistoryStep(0, 1));
    // The first stroke drops steps 2 and 3, and the next ones fill these numbers with green. The
    // source must therefore hold on to the dropped step itself, as its number now means another
    // picture.
    for (int i = 0; i < 4; ++i) Paint(document, kGreen);
    ASSERT_TRUE(document.brushSource.dropped);
    EXPECT_EQ(PictureStore::OfThisProcess().Fetch(document.brushSource.dropped->picture).pixel(3, 3), kBlue);
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(4, 4, kBlue)), QStringLiteral("+"));
    document.brushSource = {document.CurrentLayer().id, 0};
    ASSERT_TRUE(document.DeleteLayer(1));
    // With its layer gone the source falls back to the ground layer, so that it doesn't name a
    // layer that no longer exists.
    EXPECT_EQ(document.brushSource.layerId, document.Layer(0).id);
}

// What is done while a single channel is on the canvas changes that channel alone.
TEST(History, AnEditedChannelIsMergedIntoTheLayer) {
    CVEMODoc document(NewPicture(20, 10, qRgba(10, 20, 30, 200)), QStringLiteral("a"));
    CLayerImage& layer = document.CurrentLayer();
    // Channel 0 is the whole picture, 1 to 3 are red, green and blue, and added channels count
    // from 4. A shown channel stands in the layer's own picture with the other colours at 0, while
    // the alpha stays.
    document.ShowChannel(2);
    EXPECT_EQ(layer.picture.pixel(3, 3), qRgba(0, 20, 0, 200));
    // Of this colour only the green 99 may arrive. The 255 in red and blue and the opaque alpha
    // are dropped when the step is recorded, which also takes the channel off the canvas.
    Paint(document, qRgb(255, 99, 255), QRect(0, 0, 5, 5));
    EXPECT_EQ(layer.picture.pixel(3, 3), qRgba(10, 99, 30, 200));
    EXPECT_EQ(layer.picture.pixel(8, 3), qRgba(10, 20, 30, 200));
    EXPECT_EQ(layer.shownChannel, 0);
    EXPECT_EQ(layer.steps.back().name, QStringLiteral("*通道修改_画笔类_图层0"));

    // A channel that the user added is edited by itself; undo brings it back with the step.
    layer.extraChannels.push_back({QStringLiteral("Alpha 1"), NewPicture(20, 10, kWhite)});
    // This is step 2, after the opening state and the stroke on green; the stroke on the added
    // channel becomes step 3.
    document.AddHistoryStep(QStringLiteral("*添加通道"), StepKind::Channels);
    document.ShowChannel(4);
    Paint(document, kRed);
    EXPECT_EQ(layer.extraChannels[0].picture.pixel(3, 3), kRed);
    EXPECT_EQ(layer.picture.pixel(3, 3), qRgba(10, 99, 30, 200));
    ASSERT_TRUE(document.GoToHistoryStep(0, 2));
    EXPECT_EQ(layer.extraChannels[0].picture.pixel(3, 3), kWhite);

    // Whatever takes the channel off the canvas brings the whole picture back.
    const std::function<void()> ways[] = {
        [&] { document.ShowChannel(0); }, [&] { document.ShowComposites(); },
        [&] { document.SetMode(ColorMode::Cmyk); }, [&] { ASSERT_TRUE(document.GoToHistoryStep(0, 2)); }};
    for (const auto& way : ways) {
        document.ShowChannel(1);
        // Makes sure that the channel really is on the canvas; otherwise the check after it would
        // pass without any way having done its work.
        ASSERT_NE(layer.picture.pixel(3, 3), qRgba(10, 99, 30, 200));
        way();
        EXPECT_EQ(layer.picture.pixel(3, 3), qRgba(10, 99, 30, 200));
    }
}

// The channels that the user added stay as large as the layer, and a shown channel doesn't take its place.
TEST(History, ALayerIsReshapedWithItsChannels) {
    QImage picture = NewPicture(20, 10, kWhite);
    // The mark in the top right corner lands at (4, 0) after the cut, so a cut from the wrong
    // place or of a channel's view can't pass for the right one.
    picture.setPixel(19, 0, kBlue);
    CVEMODoc document(picture, QStringLiteral("a"));
    CLayerImage& layer = document.CurrentLayer();
    layer.extraChannels = {{QStringLiteral("1"), picture}, {QStringLiteral("2"), picture}};
    document.AddHistoryStep(QStringLiteral("*添加通道"), StepKind::Channels);
    const auto cut = [](const QImage& whole) { return CopyRect(whole, QRect(15, 0, 5, 8)); };
    // The whole picture, a colour channel and an added channel are shown in turn. Each round goes
    // back to step 1 at its end, so the next cut replaces step 2 and the count stays at three.
    for (const int shown : {0, 1, 4}) {
        document.ShowChannel(shown);
        ASSERT_TRUE(document.ReshapeLayer(QStringLiteral("裁剪"), cut)) << shown;
        EXPECT_EQ(layer.picture, cut(picture)) << shown;
        for (const ExtraChannel& channel : layer.extraChannels) EXPECT_EQ(channel.picture, cut(picture));
        EXPECT_EQ(layer.steps.size(), 3u);
        EXPECT_EQ(layer.steps.back().name, QStringLiteral("裁剪_图层0"));
        ASSERT_TRUE(document.GoToHistoryStep(0, 1));
        EXPECT_EQ(layer.picture, picture);
        EXPECT_EQ(layer.extraChannels[1].picture, picture);
    }

    // The layer's picture and its two channels make three calls, and the third returns a null
    // picture. Nothing may be taken over before all three have succeeded, or the layer and its
    // channels would differ in size.
    int calls = 0;  // the last channel fails
    EXPECT_FALSE(document.ReshapeLayer(
        QStringLiteral("裁剪"), [&](const QImage& whole) { return ++calls < 3 ? cut(whole) : QImage(); }));
    EXPECT_EQ(layer.picture, picture);
    EXPECT_EQ(layer.extraChannels[0].picture, picture);
    EXPECT_EQ(layer.position, 1);

    // Nor does a channel that has another size all the same.
    layer.extraChannels[1].picture = NewPicture(30, 30, kWhite);
    // Channel 5 is the second added one. At 30 by 30 it is larger than the layer, and the stroke
    // must still go to the channel and not into the layer's picture.
    document.ShowChannel(5);
    Paint(document, kRed);
    EXPECT_EQ(layer.picture, picture);
    EXPECT_EQ(layer.extraChannels[1].picture.pixel(3, 3), kRed);
}

TEST(History, WhatACutLayerKeepsStaysInPlaceAgainstEverythingElse) {
    for (const int index : {0, 1}) {
        CVEMODoc document(NewPicture(20, 10, kWhite), QStringLiteral("a"));
        document.AddLayer(std::make_unique<CLayerImage>(NewPicture(20, 10, kRed)), QStringLiteral("+"))
            .offset = {3, 1};
        document.SetCurrentLayer(index);
        CLayerImage& layer = document.CurrentLayer();
        layer.selection.SelectRect({8, 4, 5, 5}, Combine::New, layer.Bounds());
        document.Slices().AddSlice(layer.id, {7, 3, 4, 4});
        // Selection and slices are kept in the layer's own coordinates. Moved by the layer's
        // corner they become places on the canvas, which a cut must not change.
        const auto others = [&] {
            const QPoint corner = document.CurrentRect().topLeft();
            return std::vector{document.LayerRect(1 - index), layer.selection.GetRect().translated(corner),
                               document.Slices().slices[0].rect.translated(corner)};
        };
        const QRect whole = document.CurrentRect(), kept(6, 2, 9, 7);
        const std::vector<QRect> before = others();
        const auto cut = [&](const QImage& picture) { return CopyRect(picture, kept); };
        // The last argument moves the layer by the corner of the kept part. For the upper layer
        // (3, 1) becomes (9, 3), and the selection's corner (8, 4) has to become (2, 2) to stay at
        // (11, 5) on the canvas.
        ASSERT_TRUE(document.ReshapeLayer(QStringLiteral("裁剪"), cut, kept.topLeft()));
        EXPECT_EQ(others(), before);
        // Undo and redo have to move the selection and the slices along with the layer, each time
        // by the opposite amount.
        for (const int step : {0, 1}) {
            ASSERT_TRUE(document.GoToHistoryStep(index, step));
            EXPECT_EQ(document.CurrentRect(), step == 0 ? whole : kept.translated(whole.topLeft()));
            EXPECT_EQ(others(), before);
        }
    }
}

TEST(History, ACopyOfALayerBeginsAHistoryOfItsOwn) {
    CVEMODoc document(NewPicture(20, 10, kWhite), QStringLiteral("a"));
    Paint(document, kRed);
    document.ShowChannel(2);
    // The copy is made while only green is shown, in which red would look black. It must still get
    // the whole picture, and one step in place of the two of its model.
    document.AddLayer(std::make_unique<CLayerImage>(document.CurrentLayer()), QStringLiteral("复制图层"));
    const CLayerImage& copy = document.CurrentLayer();
    ASSERT_EQ(copy.steps.size(), 1u);
    EXPECT_EQ(copy.steps[0].name, QStringLiteral("复制图层_图层1"));
    EXPECT_EQ(copy.position, 0);
    EXPECT_EQ(copy.picture.pixel(3, 3), kRed);
}

TEST(History, ALayerThatIsAddedHasThePicturesResolution) {
    QImage scan = NewPicture(20, 10, kWhite);
    // The two resolutions differ, about 300 and 150 dots to the inch, so that a mix-up of X and Y
    // shows.
    scan.setDotsPerMeterX(11811);
    scan.setDotsPerMeterY(5906);
    CVEMODoc document(scan, QStringLiteral("a"));
    const QImage pasted = NewPicture(5, 5, kRed);
    document.AddLayer(std::make_unique<CLayerImage>(pasted), QStringLiteral("+"));
    EXPECT_EQ(document.CurrentLayer().picture.dotsPerMeterX(), 11811);
    EXPECT_EQ(document.CurrentLayer().picture.dotsPerMeterY(), 5906);
    // QImage compares pixels and not the resolution, so this holds although the layer has taken
    // over that of the document.
    EXPECT_EQ(document.CurrentLayer().picture, pasted);
}

TEST(History, LayerNumbersAreNeverUsedAgain) {
    CVEMODoc document(NewPicture(4, 4, kRed), QStringLiteral("a"));
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(4, 4, kBlue), QStringLiteral("1")),
                      QStringLiteral("+"));
    const int id = document.CurrentLayer().id;
    ASSERT_TRUE(document.DeleteLayer(1));
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(4, 4, kBlue), QStringLiteral("2")),
                      QStringLiteral("+"));
    // Numbers go on from the highest one given, not from the layers that are left. A stored id,
    // such as that of the brush source, thus can't come to mean a new layer.
    EXPECT_GT(document.CurrentLayer().id, id);
    // Two layers exist at this point, so it is the ground itself that can't be deleted, not just
    // the last layer.
    EXPECT_FALSE(document.DeleteLayer(0));
}

// Pictures that left the memory come back from their files, also where a file holds a part alone.
TEST(History, EachLayerHasItsOwnColorMode) {
    CVEMODoc document(NewPicture(4, 4, kRed), QStringLiteral("a"));
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(4, 4, kBlue)), QStringLiteral("b"));
    // SetMode changes the current layer alone, and Mode answers for whichever layer is current,
    // also after a deletion has made another one current.
    document.SetMode(ColorMode::Cmyk);
    document.SetCurrentLayer(0);
    EXPECT_EQ(document.Mode(), ColorMode::Rgb);
    document.SetCurrentLayer(1);
    EXPECT_EQ(document.Mode(), ColorMode::Cmyk);
    ASSERT_TRUE(document.DeleteLayer(1));
    EXPECT_EQ(document.Mode(), ColorMode::Rgb);
}

TEST(History, AShownChannelGoesNoFurtherThanItsLayer) {
    const QRgb color = qRgb(200, 100, 50);
    CVEMODoc document(NewPicture(4, 4, color), QStringLiteral("a"));
    CLayerImage& layer = document.CurrentLayer();
    layer.extraChannels.push_back({QStringLiteral("x"), NewPicture(4, 4, kWhite)});
    document.ShowChannel(1);
    // Adding a layer makes it current, and that must first put the whole picture back into the
    // layer that is left; choosing another layer does the same below.
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(1, 1)), QStringLiteral("b"));
    EXPECT_EQ(layer.picture.pixel(0, 0), color);
    document.SetCurrentLayer(0);
    document.ShowChannel(1);
    document.SetCurrentLayer(1);
    EXPECT_EQ(layer.picture.pixel(0, 0), color);

    document.SetCurrentLayer(0);
    document.ShowChannel(1);
    const auto halve = [](QImage& picture) { picture = CopyRect(picture, QRect(0, 0, 2, 2)); };
    // The edit changes the size and has to reach the whole picture, not the view of red that is on
    // the canvas. The added channel is cut along with it, so both end at 2 by 2.
    ASSERT_TRUE(PreviewSession(document).Commit(QStringLiteral("c"), halve, Scope::Unconfined));
    EXPECT_EQ(layer.picture, NewPicture(2, 2, color));
    EXPECT_EQ(layer.extraChannels[0].picture, NewPicture(2, 2, kWhite));
}

TEST(PictureStore, StaysWithinItsBudgetHoweverFastStepsCome) {
    QTemporaryDir folder;
    PictureStore store(folder.path());
    constexpr qint64 kOne = 400 * 400 * 4;
    // Room for three pictures of 640000 bytes, while sixty are kept.
    store.SetBudget(3 * kOne);
    std::vector<PictureStore::Handle> steps;
    for (int i = 0; i < 60; ++i) {
        QImage picture = NewPicture(400, 400, qRgb(i, 0, 0));
        picture.setDotsPerMeterX(11811);
        // Each picture is kept together with the handle of the one before it, as the steps of a
        // layer are.
        steps.push_back(store.Keep(picture, steps.empty() ? nullptr : steps.back()));
        // The store may go over its budget by one picture, but no further, however far the writing
        // lags behind.
        ASSERT_LE(store.BytesInMemory(), 4 * kOne);
    }
    store.FreeMemory();
    EXPECT_LE(store.BytesInMemory(), kOne);
    for (int i = 0; i < 60; ++i) {
        const QImage picture = store.Fetch(steps[i]);
        EXPECT_EQ(picture.pixel(9, 9), qRgb(i, 0, 0));
        EXPECT_EQ(picture.dotsPerMeterX(), 11811);
    }
}

TEST(PictureStore, ReadsBackWhatWasWritten) {
    QTemporaryDir folder;
    PictureStore store(folder.path());
    QImage picture = NewPicture(300, 200, 0x00123456);  // the colours of transparent pixels count, too
    std::vector<QImage> expected;
    std::vector<PictureStore::Handle> handles;
    for (int i = 0; i < 40; ++i) {
        // Each picture differs from the last in a single pixel, on row i at column 2 * i. The
        // write detaches the picture first, so those already in the expected list keep their
        // state.
        WriteRows(picture)[i][2 * i] = qRgba(i, 255 - i, 7, 200);
        expected.push_back(picture);
        handles.push_back(store.Keep(picture, handles.empty() ? PictureStore::Handle() : handles.back()));
    }
    store.Flush();
    store.SetBudget(0);
    EXPECT_LE(store.BytesInMemory(), picture.sizeInBytes());
    // The order jumps about, so that a picture can't depend on its neighbour having been fetched
    // just before.
    for (int i : {0, 39, 20, 5}) EXPECT_EQ(store.Fetch(handles[i]), expected[i]) << i;
    // A file lives as long as a handle needs it, so the folder is empty once the last handle is
    // gone.
    handles.clear();
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files).size(), 0);
}

TEST(PictureStore, WhatCannotBeWrittenStaysInMemory) {
    QTemporaryDir folder;
    PictureStore store(folder.filePath(QStringLiteral("gone")));
    // With its folder gone the store can't write, and even a budget of 0 must not make it give up
    // pictures that exist nowhere else.
    QDir(folder.filePath(QStringLiteral("gone"))).removeRecursively();
    int told = 0;
    // No event loop runs in this test, so a queued call would never arrive. A direct one runs
    // inside the emit, on whatever thread that is.
    QObject::connect(
        &store, &PictureStore::WriteFailed, &store, [&] { ++told; }, Qt::DirectConnection);
    const auto first = store.Keep(NewPicture(30, 30, kRed));
    const auto second = store.Keep(NewPicture(30, 30, kBlue), first);
    store.Flush();
    store.SetBudget(0);
    EXPECT_EQ(store.Fetch(first).pixel(1, 1), kRed);
    EXPECT_EQ(store.Fetch(second).pixel(1, 1), kBlue);
    // Two pictures could not be written, but the user is to be told once.
    EXPECT_EQ(told, 1);
}

TEST(TemporaryRoot, KeepsTheFoldersOfRunningProgramsAndRemovesTheRest) {
    QTemporaryDir parent;
    const QString base = parent.filePath(QStringLiteral("VEMO临时保存文件夹"));
    // This folder has no lock beside it, so no running program can own it, and the next
    // TemporaryRoot removes it.
    QDir().mkpath(base + QStringLiteral("/left-behind/x"));
    auto first = std::make_unique<TemporaryRoot>(parent.path());
    EXPECT_FALSE(QDir(base + QStringLiteral("/left-behind")).exists());
    // What a program that has crashed left: its folder, and a lock that names a process which is gone.
    QProcess gone;
    gone.start(QStringLiteral("true"));
    ASSERT_TRUE(gone.waitForStarted());
    // The number must be read while the process is still known to QProcess; after it has finished,
    // processId returns 0.
    const QByteArray number = QByteArray::number(gone.processId());
    gone.waitForFinished();
    QFile lock(first->Path() + QStringLiteral(".lock"));
    ASSERT_TRUE(lock.open(QFile::ReadOnly));
    QList<QByteArray> lines = lock.readAll().split('\n');
    // The first line of a lock file holds the process number. The other lines are kept from the
    // real lock, so that the dead process is the one difference.
    lines[0] = number;
    QFile left(base + QStringLiteral("/crashed.lock"));
    ASSERT_TRUE(left.open(QFile::WriteOnly));
    left.write(lines.join('\n'));
    // The lock must be on disk before the next TemporaryRoot looks at it.
    left.close();
    QDir().mkpath(base + QStringLiteral("/crashed/x"));

    auto second = std::make_unique<TemporaryRoot>(parent.path());
    EXPECT_FALSE(QDir(base + QStringLiteral("/crashed")).exists());
    EXPECT_TRUE(QDir(first->Path()).exists());
    const QString path = second->Path();
    // Its end removes its own folder and leaves that of the first, which is still in use.
    second.reset();
    EXPECT_FALSE(QDir(path).exists());
    EXPECT_TRUE(QDir(first->Path()).exists());
}

TEST(PreviewSession, CancelGivesEveryByteBackAndCommitAddsOneStep) {
    CVEMODoc document(NewPicture(20, 10, kWhite), QStringLiteral("a"));
    CLayerImage& layer = document.CurrentLayer();
    layer.selection.SelectRect(QRect(0, 0, 10, 10), Combine::New, layer.Bounds());
    const QImage before = layer.picture;
    // Writes to the whole picture and pays no heed to the selection; it is the session that
    // confines the result to the left half.
    const auto darken = [](QImage& picture) {
        const Rows rows = WriteRows(picture);
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x) rows[y][x] = qRgb(qRed(rows[y][x]) / 2, 0, 0);
    };
    PreviewSession session(document);
    ASSERT_TRUE(session.Run(darken));
    // Had the second run started from the first one's result, the red would be 63 and not 127.
    ASSERT_TRUE(session.Run(darken));  // begins anew, so that previews do not add up
    EXPECT_EQ(layer.picture.pixel(5, 5), qRgb(127, 0, 0));
    EXPECT_EQ(layer.picture.pixel(15, 5), kWhite);
    session.Cancel();
    EXPECT_EQ(layer.picture, before);
    EXPECT_EQ(layer.steps.size(), 1u);
    // A cancelled session can still be used. The commit runs the effect on the untouched picture
    // and records it as one step, while the previews before it left none.
    ASSERT_TRUE(session.Commit(QStringLiteral("暗"), darken));
    EXPECT_EQ(layer.steps.size(), 2u);
    EXPECT_EQ(layer.picture.pixel(5, 5), qRgb(127, 0, 0));
}

TEST(PreviewSession, OthersGetTheLayerWithoutThePreview) {
    auto document = std::make_unique<CVEMODoc>(NewPicture(20, 10, kWhite), QStringLiteral("a"));
    document->AddLayer(std::make_unique<CLayerImage>(NewPicture(5, 5, kBlue)), QStringLiteral("+"));
    PreviewSession session(*document);
    int interrupted = 0, ended = 0;
    QObject::connect(&session, &PreviewSession::Interrupted, [&] { ++interrupted; });
    QObject::connect(&session, &PreviewSession::Ended, [&] { ++ended; });
    const auto redden = [](QImage& picture) { picture.fill(kRed); };
    ASSERT_TRUE(session.Run(redden));
    // Choosing another layer takes the preview off its layer and reports an interruption, but the
    // session goes on.
    document->SetCurrentLayer(0);
    EXPECT_EQ(document->Layer(1).picture.pixel(1, 1), kBlue);
    EXPECT_EQ(interrupted, 1);
    ASSERT_TRUE(session.Run(redden));  // still belongs to its layer
    EXPECT_EQ(document->Layer(1).picture.pixel(1, 1), kRed);
    // Without its layer the session has nothing left to work on. It reports its end, and from then
    // on refuses to run or commit.
    ASSERT_TRUE(document->DeleteLayer(1));
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(session.Run(redden));
    EXPECT_FALSE(session.Commit(QStringLiteral("x"), redden));
    // The document goes first and the session at the end of the test, so the session must not
    // reach for the document when it is destroyed.
    document.reset();
}

}  // namespace
