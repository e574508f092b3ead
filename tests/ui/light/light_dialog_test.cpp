/*
 * Checks what the light dialog does to a document: a trial changes only its own preview, while
 * fixing writes the light into the layer and adds one history step. The fixture leaves one light
 * added and tried, so a test starts with a lit preview over a black layer that has a single step.
 * Several tests then change the document behind the open dialog, by a preview, crops, new layers
 * or closing it, and check which picture the light ends up in.
 */
#include "ui/light/light_dialog.h"

#include "core/document/preview_session.h"
#include "ui/dialogs.h"
#include "ui/widgets/hand.h"
#include "ui/widgets/picture_view.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

const QRgb kBlack = qRgb(0, 0, 0), kWhite = qRgb(255, 255, 255);
// The centre of the 400 x 300 picture to within a pixel, where the light stands until a click
// moves it.
constexpr QPoint kMiddle(200, 149);

// The dialog over a black picture, with a glow ball that has been tried.
struct LightDialog : testing::Test {
    LightDialog() {
        program.Add(NewPicture(400, 300, kBlack));
        OpenLightDialog(program.frame);
        Click(u"+添加"_s);
        Click(u"执行试一下"_s);
    }
    void Click(const QString& text) { Press(text)(dialog); }
    PictureView& Preview() { return *dialog.findChild<PictureView*>(); }

    Program program;
    // Fetched before the constructor body opens the dialog, so program has to be declared above
    // it. The same object serves again when a test closes the dialog and reopens it.
    CLightBuildDlg& dialog = CLightBuildDlg::Of(program.frame);
};

}  // namespace

TEST_F(LightDialog, OnlyFixingChangesTheLayer) {
    const QImage trial = Preview().Picture();
    EXPECT_EQ(trial.pixel(kMiddle), kWhite);
    EXPECT_EQ(program.Layer().picture, NewPicture(400, 300, kBlack));
    Click(u"取消"_s);
    EXPECT_EQ(program.Layer().steps.size(), 1u);

    // Reopening shows the plain layer but keeps the light, so no new 添加 is needed. The two trials
    // must not add up: the fixed picture has to equal the single trial from before.
    OpenLightDialog(program.frame);
    EXPECT_EQ(Preview().Picture(), program.Layer().picture);
    Click(u"执行试一下"_s);
    Click(u"执行试一下"_s);
    Click(u"执行并固定"_s);
    EXPECT_FALSE(dialog.isVisible());
    EXPECT_EQ(program.Layer().picture, trial);
    // One step from opening the picture and one from fixing; neither the trials nor the cancelled
    // round leave any.
    ASSERT_EQ(program.Layer().steps.size(), 2u);
    EXPECT_TRUE(program.Layer().steps.back().name.startsWith(u"增加亮源特效"_s));
}

TEST_F(LightDialog, AClickMovesTheLightAndDeletingTakesItAway) {
    hand::Click(&Preview(), Preview().ToWidget().map(QPointF(50.5, 40.5)));
    // The click alone redraws the preview, without another press of 执行试一下.
    EXPECT_GT(qRed(Preview().Picture().pixel(50, 40)), 245);
    EXPECT_EQ(Preview().Picture().pixel(kMiddle), kBlack);
    Click(u"-删除"_s);
    Click(u"执行试一下"_s);
    EXPECT_EQ(Preview().Picture(), program.Layer().picture);
}

TEST_F(LightDialog, ItsRowsReachTheLight) {
    for (ValueRow* row : dialog.findChildren<ValueRow*>()) {
        if (!row->isVisible()) continue;
        // For the glow ball as it starts, only the visible rows that begin with 斜面 can be used;
        // the others are grey.
        EXPECT_EQ(row->isEnabled(), row->Label().startsWith(u"斜面"_s));
        if (row->Label() == u"斜面比例"_s) row->findChild<QDoubleSpinBox*>()->setValue(20);
    }
    Click(u"执行试一下"_s);
    // At a ratio of 20 the light must have ended 25 pixels from its centre.
    EXPECT_EQ(Preview().Picture().pixel(kMiddle + QPoint(25, 0)), kBlack);
}

TEST_F(LightDialog, TakesNoPreviewIntoItsTrial) {
    // This preview turns the shown picture white and is still open during both the trial and the
    // fixing. A white corner would mean that the light was laid over the preview instead of the
    // layer's own picture.
    PreviewSession page(program.Document());
    page.Run([](QImage& picture) { picture.fill(kWhite); });
    Click(u"执行试一下"_s);
    EXPECT_EQ(Preview().Picture().pixel(0, 0), kBlack);
    Click(u"执行并固定"_s);
    EXPECT_EQ(program.Pixel(0, 0), kBlack);
    EXPECT_EQ(program.Layer().picture.pixel(kMiddle), kWhite);
}

TEST_F(LightDialog, EnterInAFieldOnlyFinishesTheEntry) {
    for (ValueRow* row : dialog.findChildren<ValueRow*>()) {
        if (!row->isVisible() || !row->isEnabled()) continue;
        auto* field = row->findChild<QDoubleSpinBox*>();
        field->setFocus();
        // With the old number selected, the typed 20 replaces it instead of joining its digits.
        field->selectAll();
        QTest::keyClicks(field, u"20"_s);
        QTest::keyClick(field, Qt::Key_Return);
        EXPECT_EQ(row->Int(), 20);
    }
    // Return must not set off a button of the dialog, which would close it or add a step.
    EXPECT_TRUE(dialog.isVisible());
    EXPECT_EQ(program.Layer().steps.size(), 1u);
}

TEST_F(LightDialog, WritesIntoTheLayerThatWasTriedAsItIsNow) {
    CVEMODoc& tried = program.Document();
    CLayerImage& layer = tried.CurrentLayer();
    // The dot comes after the fixture's trial, so writing back the tried picture as it was would
    // wipe it out.
    layer.picture.setPixel(0, 0, kWhite);
    tried.AddHistoryStep(u"dot"_s);
    const QImage green = NewPicture(100, 100, qRgb(0, 200, 0));
    const CLayerImage& upper = tried.AddLayer(std::make_unique<CLayerImage>(green), u"upper"_s);
    // Now a newer layer lies above the tried one and another document is active; fixing must touch
    // neither.
    program.Add(green);
    const CLayerImage& other = program.Layer();

    Click(u"执行并固定"_s);
    EXPECT_EQ(other.picture, green);
    EXPECT_EQ(upper.picture, green);
    EXPECT_EQ(layer.picture.pixel(kMiddle), kWhite);
    EXPECT_EQ(layer.picture.pixel(0, 0), kWhite);
    // Opening, the dot and the light make three steps.
    EXPECT_EQ(layer.steps.size(), 3u);
}

TEST_F(LightDialog, ALightStaysOnItsLandmark) {
    // Finds the first pixel with the most red, row by row; if all are equal it stays at (0, 0).
    const auto lightAt = [](const QImage& picture) {
        QPoint brightest;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                if (qRed(picture.pixel(x, y)) > qRed(picture.pixel(brightest))) brightest = {x, y};
        return brightest;
    };
    const auto crop = [&](const QRect& part) {
        EXPECT_TRUE(program.Document().ReshapeLayer(
            u"crop"_s, [=](const QImage& picture) { return CopyRect(picture, part); }, part.topLeft()));
    };
    const auto click = [&](QPointF at) { hand::Click(&Preview(), Preview().ToWidget().map(at)); };
    click({100.5, 80.5});
    const QPoint before = lightAt(Preview().Picture());
    crop({40, 30, 300, 200});
    Click(u"执行试一下"_s);
    // The light was set near (100, 80), so with 40 columns and 30 rows cut away it belongs near
    // (60, 50).
    EXPECT_EQ(lightAt(Preview().Picture()), before - QPoint(40, 30));
    // The click is meant for the picture that is shown, not for what has been cut since.
    crop({10, 10, 200, 100});
    // The preview still shows the picture cut once. Its pixel (70, 60) lies at (60, 50) after the
    // second cut, which is before - (40, 30) once more.
    click({70.5, 60.5});
    EXPECT_EQ(lightAt(Preview().Picture()), before - QPoint(40, 30));
    // Cutting 100 columns puts the light, at column 60, 40 columns outside on the left, so the
    // left edge is now brightest. Undo must bring it back to its old place, not to that edge.
    crop({100, 0, 100, 100});
    Click(u"执行试一下"_s);
    EXPECT_EQ(lightAt(Preview().Picture()).x(), 0);
    program.frame.Commands().Run(kUndo);
    Click(u"执行并固定"_s);
    EXPECT_EQ(lightAt(program.Layer().picture), before - QPoint(40, 30));
}

TEST_F(LightDialog, WritesNothingWhenThatLayerIsGone) {
    CVEMODoc* tried = &program.Document();
    program.Add(NewPicture(400, 300, kBlack));
    program.frame.CloseWithoutAsking(tried);
    // The tried document is closed and another of the same size is active. Fixing has to end in a
    // message, with the dialog still open and the active layer untouched.
    Answer({Reply(QMessageBox::Ok)}, [&] { Click(u"执行并固定"_s); });
    EXPECT_TRUE(dialog.isVisible());
    EXPECT_EQ(program.Layer().picture.pixel(kMiddle), kBlack);
    EXPECT_EQ(program.Layer().steps.size(), 1u);
}
