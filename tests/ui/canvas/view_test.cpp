/*
 * Checks how the view maps the canvas to the window: zooming, scrolling, fitting and centring, and
 * that a click reaches the pixel that is shown. The tests compare Map(), EventAt() and the scroll
 * bars with each other and with grabbed pictures of the viewport. A document starts fitted and
 * stays so until somebody acts on the view; from then on changes to the layers must not move what
 * is seen. Layout and scroll bars may settle only with the event loop, hence the calls of
 * processEvents() before sizes are read.
 */
#include "ui/canvas/view.h"

#include <gtest/gtest.h>

#include <QScrollBar>

#include "core/document/preview_session.h"
#include "ui/program_fixture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QRgb kWhite = 0xffffffff, kRed = 0xffff0000;

// A person who goes through the steps of the zoom passes 100 %, wherever the picture began.
TEST(View, TheWheelZoomsAboutThePointerAndStopsAtFullSize) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(3000, 2000, kWhite));
    // Sends a wheel event straight to the viewport. The amount is Qt's angle delta, in which 120
    // is one notch of an ordinary wheel.
    const auto turn = [&](int by) {
        const QPointF at(200, 150);
        QWheelEvent event(at, view.viewport()->mapToGlobal(at), {}, {0, by}, {}, {}, Qt::NoScrollPhase,
                          false);
        QApplication::sendEvent(view.viewport(), &event);
    };
    view.SetZoom(0.9);
    view.CenterOn({1500, 1000});
    const QPointF under = view.Map().ToCanvas(QPointF(200, 150));
    // A full step from 0.9 would jump over 1.0, so it stops there, and the next one goes on to
    // 1.25.
    turn(120);
    EXPECT_EQ(view.GetZoom(), 1.0);
    turn(120);
    EXPECT_EQ(view.GetZoom(), 1.25);
    // Two steps may round the origin, so a distance of less than 3 canvas pixels is allowed.
    EXPECT_LT((view.Map().ToCanvas(QPointF(200, 150)) - under).manhattanLength(), 3);
    // Small turns are added up: 8 times -15 is -120, one whole step back from 1.25 to 1.0 and not
    // eight.
    for (int i = 0; i < 8; ++i) turn(-15);  // one notch of a touch pad
    EXPECT_EQ(view.GetZoom(), 1.0);
}

// What is seen under the pointer is what a tool gets, and it stays there, however many steps the zoom takes.
TEST(View, ZoomingStaysOnThePixelUnderThePointer) {
    Program program;
    program.frame.Tools().Choose(kToolHand);
    QImage picture = NewPicture(3000, 2000, kWhite);
    // The colour tells each pixel from all others: red and green hold x and y modulo 256, blue the
    // multiples. (1500, 1000) gives 220, 232 and 5 * 16 + 3 = 83; the largest blue, 11 * 16 + 7 =
    // 183, still fits into a byte.
    for (int y = 0; y < 2000; ++y)
        for (int x = 0; x < 3000; ++x) picture.setPixel(x, y, qRgb(x % 256, y % 256, x / 256 * 16 + y / 256));
    CVEMOView& view = program.Add(picture);
    for (const QPoint at : {QPoint(200, 150), QPoint(333, 402), QPoint(517, 288)}) {
        view.SetZoom(1);
        view.CenterOn({1500, 1000});
        const QRgb color = picture.pixel(view.EventAt(at).canvas);
        // The zoom has to reach kMostZoom for this loop to end.
        while (view.GetZoom() < CVEMOView::kMostZoom) {
            view.ZoomIn(at);
            // Compares twice: the pixel that a tool would get, then the one that is drawn. Either
            // could drift without the other.
            EXPECT_EQ(picture.pixel(view.EventAt(at).canvas), color) << view.GetZoom();
            EXPECT_EQ(view.viewport()->grab().toImage().pixel(at), color) << view.GetZoom();
        }

        view.SetZoom(0.8);
        // At 80 % a window pixel spans 1.25 canvas pixels, so several canvas pixels may touch it.
        // The one chosen must have its middle inside that window pixel, which is checked on nine
        // points along a diagonal.
        for (QPoint near = at; near.x() < at.x() + 9; near += QPoint(1, 1)) {
            const QPointF dot = view.Map().ToView(view.EventAt(near).canvas + QPointF(0.5, 0.5));
            EXPECT_EQ(QPoint(qFloor(dot.x()), qFloor(dot.y())), near);
        }
        view.SetZoom(0.45);
        const QPointF origin = view.Map().origin;
        // Three steps in, three out, five times over. The origin must come back exactly, so
        // rounding may not add up over the steps.
        for (int i = 0; i < 30; ++i) i / 3 % 2 == 0 ? view.ZoomIn(at) : view.ZoomOut(at);
        EXPECT_EQ(view.Map().origin, origin);
    }
}

// At 125 % the middles of some of the window's pixels fall between two pixels of the picture.
TEST(View, WhatIsClickedIsWhatIsShown) {
    Program program;
    QImage picture = NewPicture(3000, 2000);
    // Neighbouring pixels differ in red or green, so being off by a single row shows at once.
    for (int y = 0; y < 2000; ++y)
        for (int x = 0; x < 3000; ++x) picture.setPixel(x, y, qRgb(x % 256, y % 256, 0));
    CVEMOView& view = program.Add(picture);
    view.SetZoom(1.25);
    view.CenterOn({400, 300});
    const QImage shown = view.viewport()->grab().toImage();
    // One column is enough to meet the different fractions: at 125 % the window's rows lie 0.8
    // canvas pixels apart.
    for (int y = 0; y < shown.height(); ++y)
        ASSERT_EQ(picture.pixel(view.EventAt(QPoint(300, y)).canvas), shown.pixel(300, y)) << y;
}

TEST(View, ACutPictureStaysWhereItCanAndIsCentredWhenItFits) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(3000, 2000, kWhite));
    view.SetZoom(1);
    view.CenterOn({1500, 1000});
    // Crops the layer to a rectangle in its own coordinates and moves it by the top left corner,
    // so that the remaining pixels keep their place on the canvas. The function returns nothing
    // because ASSERT_TRUE needs that.
    const auto cut = [&](const QRect& kept) {
        const auto copy = [=](const QImage& picture) { return CopyRect(picture, kept); };
        ASSERT_TRUE(program.Document().ReshapeLayer(u"x"_s, copy, kept.topLeft()));
    };
    const QPointF origin = view.Map().origin;
    // What is left, 2700 x 1800, is still larger than the window, so the origin must not move at
    // all.
    cut({200, 100, 2700, 1800});
    EXPECT_EQ(view.Map().origin, origin);
    // 200 x 100 fits into the window and is centred. Equal ends of the scroll bar mean that there
    // is nothing to scroll.
    cut({2000, 1500, 200, 100});
    QApplication::processEvents();
    const QPointF middle = view.Map().ToView(QRectF(program.Document().CurrentRect())).center();
    EXPECT_LE((middle - QRectF(view.viewport()->rect()).center()).manhattanLength(), 1);
    EXPECT_EQ(view.horizontalScrollBar()->maximum(), view.horizontalScrollBar()->minimum());
}

// At 200 % the pointer moves in halves, of which only the window hears.
TEST(View, AllOfAPixelBelongsToIt) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(20, 20, kWhite));
    QPoint pixel;
    QObject::connect(&view, &CVEMOView::PointerMoved,
                     [&](const CanvasEvent& event) { pixel = event.canvas; });
    // Up to the next whole number it is the same pixel: (7.75, 9.75) is still (7, 9), where
    // rounding would give (8, 10).
    for (const double part : {0.0, 0.5, 0.75}) {
        const QPointF at =
            view.viewport()->mapTo(&program.frame, view.Map().ToView(QPointF(7 + part, 9 + part)));
        QMouseEvent move(QEvent::MouseMove, at, program.frame.mapToGlobal(at), {}, {}, {});
        // Goes to the window and not to the viewport, so that the position takes the whole way to
        // the view and its fraction could get lost on it.
        QApplication::sendEvent(program.frame.windowHandle(), &move);
        EXPECT_EQ(pixel, QPoint(7, 9)) << part;
    }
}

// The scroll bars reach all that is visible, and whatever the window shows now.
TEST(View, ScrollsOverWhatIsVisible) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(100, 100, kWhite));
    const QScrollBar* across = view.horizontalScrollBar();
    // The origin is the window position of canvas point (0, 0); the scroll bar's value is its
    // negative.
    const QPointF middle = view.Map().origin;
    auto layer = std::make_unique<CLayerImage>(NewPicture(100, 100, kRed));
    layer->offset = QPoint(3000, 0);
    program.Document().AddLayer(std::move(layer), u"+"_s);
    // A layer far to the right widens the range but doesn't move the view. The range begins at the
    // present position and ends with the layer's right edge, 3000 + 100, at the window's edge. In
    // a window 800 wide that would be -350 to 2300.
    EXPECT_EQ(view.Map().origin, middle);
    EXPECT_EQ(across->minimum(), -middle.x());
    EXPECT_EQ(across->maximum(), 3100 - view.viewport()->width());
    EXPECT_EQ(view.verticalScrollBar()->maximum(), view.verticalScrollBar()->minimum());

    // A layer that is dragged away from the end of the scroll bar, or hidden there, leaves the window alone.
    program.frame.Tools().Choose(kToolMove);
    // Far more than there is to scroll, so it stops at the end.
    view.ScrollBy({10000, 0});
    EXPECT_EQ(view.VisibleCanvas().right(), 3100);
    const QPointF end = view.Map().origin;
    // Carries the layer 100 to the left. The window now shows an empty strip, but pulling the view
    // after the layer would move the picture during the drag.
    program.Drag({{3050, 50}, {2950, 50}});
    EXPECT_EQ(view.Map().origin, end);
    program.Layer().visible = false;
    program.Document().TellLayersChanged();
    EXPECT_EQ(view.Map().origin, end);
    // Just the first picture is visible now, but the range must still hold the present position,
    // or the scroll bar would force the view to move.
    EXPECT_EQ(across->minimum(), 0);
    EXPECT_EQ(across->maximum(), -end.x());

    // A scroll bar doesn't go from under the pointer: the next click would paint.
    view.ScrollBy({-5000, 0});
    // Scrolling back to the picture doesn't shorten the range yet. That happens when the pointer
    // enters the viewport and so has left the scroll bar.
    EXPECT_EQ(across->maximum(), -end.x());
    QEnterEvent enter({}, {}, {});
    QApplication::sendEvent(view.viewport(), &enter);
    EXPECT_EQ(across->maximum(), 0);

    EXPECT_TRUE(program.Document().DeleteLayer(1));
    // A single picture that fits is left, so it goes back to the middle where it began.
    EXPECT_EQ(view.Map().origin, middle);
    EXPECT_EQ(across->maximum(), across->minimum());
}

TEST(View, ScrollBarsGoWhenThePictureFits) {
    Program program;
    program.Add(NewPicture(10, 10, kWhite));
    // The last size is twice the largest viewport, so at 50 % it fills the window to the pixel. It
    // fits only if the room of the scroll bars is counted as free.
    for (const QSize size :
         {QSize(3000, 2000), QSize(2000, 3000), 2 * program.View().maximumViewportSize()}) {
        CVEMOView& view = program.Add(NewPicture(size.width(), size.height(), kWhite));
        view.SetZoom(4);
        QApplication::processEvents();
        EXPECT_TRUE(view.verticalScrollBar()->isVisible());
        // At 400 % the picture is 4 * size window pixels long, and the range is what exceeds the
        // viewport.
        EXPECT_EQ(view.verticalScrollBar()->maximum(), 4 * size.height() - view.viewport()->height());
        EXPECT_EQ(view.horizontalScrollBar()->maximum(), 4 * size.width() - view.viewport()->width());
        view.ScrollBy({100000, 100000});
        // A window pixel is a quarter of a canvas pixel here, so 0.3 allows for one of them.
        EXPECT_NEAR(view.VisibleCanvas().right(), size.width(), 0.3);
        EXPECT_NEAR(view.VisibleCanvas().bottom(), size.height(), 0.3);
        view.OnZoomFitScreen();
        QApplication::processEvents();
        EXPECT_FALSE(view.horizontalScrollBar()->isVisible() || view.verticalScrollBar()->isVisible());
        // With the scroll bars gone the viewport has to get their room back.
        EXPECT_EQ(view.viewport()->size(), view.maximumViewportSize());
    }
}

// All that is saved fills the window, however large it is and wherever it lies.
TEST(View, FitsEveryPictureToTheWindow) {
    struct Case {
        QSize size;
        QPoint moved;
        std::optional<QPoint> other;  // a small layer
    };
    Program program;
    // A long strip, a tiny picture, one that lies away from the canvas origin, and one with a
    // second layer far off. In the last the canvas reaches from x -5000 to 9009, so the whole
    // extent must be fitted and not the current layer.
    for (const Case& c :
         {Case{{30000, 200}, {}, {}}, Case{{16, 16}, {}, {}}, Case{{3000, 2000}, {900, -400}, {}},
          Case{{3000, 2000}, {-5000, 700}, QPoint(9000, 0)}}) {
        SCOPED_TRACE(c.size.width() + c.moved.x());
        CVEMOView& view = program.Add(NewPicture(c.size.width(), c.size.height(), kWhite));
        program.Layer().offset = c.moved;
        if (c.other)
            program.Document()
                .AddLayer(std::make_unique<CLayerImage>(NewPicture(9, 9, kRed)), u"+"_s)
                .offset = *c.other;
        // The offsets were set directly on the layers, so the view has to be told before it can
        // know the new extent.
        program.Document().TellLayersChanged();
        view.SetZoom(1);
        QApplication::processEvents();
        view.OnZoomFitScreen();
        const double fitted = view.GetZoom();
        // A function, not a value, since the extent and the map both change when the small layer
        // is deleted.
        const auto placeNow = [&] { return view.Map().ToView(QRectF(program.Document().Extent())); };
        const QRectF place = placeNow(), window = view.viewport()->rect();
        EXPECT_TRUE(window.adjusted(-1, -1, 1, 1).contains(place));
        EXPECT_LE((place.center() - window.center()).manhattanLength(), 2);
        // One of the two directions must be filled to at least 99 %; otherwise a far too small
        // zoom would pass as well.
        EXPECT_GT(std::max(place.width() / window.width(), place.height() / window.height()), 0.99);
        EXPECT_FALSE(view.horizontalScrollBar()->isVisible() || view.verticalScrollBar()->isVisible());
        if (c.other) {
            EXPECT_TRUE(program.Document().DeleteLayer(1));
            // The view was still fitted, so without the small layer the remaining one comes to the
            // middle.
            EXPECT_LE((placeNow().center() - window.center()).manhattanLength(), 2);
        }

        // Beyond the usual bounds it is the last step.
        if (fitted > CVEMOView::kLeastZoom && fitted < CVEMOView::kMostZoom) continue;
        const auto step = fitted < 1 ? &CVEMOView::ZoomOut : &CVEMOView::ZoomIn;
        // From the fitted zoom, a tenth above it and a tenth below it, a step outwards ends on the
        // fitted zoom and never beyond. For a small picture the same holds for steps inwards.
        for (const double from : {fitted, 1.1 * fitted, fitted / 1.1}) {
            view.SetZoom(from);
            (view.*step)({});
            EXPECT_EQ(view.GetZoom(), fitted);
        }
    }
}

// Until somebody does something with the view, or lays something larger on it, an opened picture stays whole.
TEST(View, AnOpenedPictureStaysWhole) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(3000, 2000, kWhite));
    CVEMODoc& document = program.Document();
    // Lets the pending layout happen first, then allows a pixel on each side for rounding.
    const auto isWhole = [&] {
        QApplication::processEvents();
        const QRectF place = view.Map().ToView(QRectF(document.LayerRect(0)));
        return QRectF(view.viewport()->rect()).adjusted(-1, -1, 1, 1).contains(place);
    };
    const ViewMap opened = view.Map();
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(3000, 2000, kRed)), u"+"_s);
    // The second layer keeps the old size, while the first is reshaped in the loop and is the one
    // that must stay whole.
    document.SetCurrentLayer(0);
    for (const QSize size : {QSize(2000, 3000), QSize(600, 400), QSize(4000, 3000)}) {
        const auto change = [&](const QImage& picture) { return picture.scaled(size); };
        ASSERT_TRUE(document.ReshapeLayer(u"x"_s, change));
        EXPECT_TRUE(isWhole()) << size.width();
    }
    // Step 0 of layer 0 has the original size again. The map must then equal the first one
    // exactly, which shows that the fit is computed anew and not adjusted bit by bit.
    ASSERT_TRUE(document.GoToHistoryStep(0, 0));
    EXPECT_EQ(view.Map().zoom, opened.zoom);
    EXPECT_EQ(view.Map().origin, opened.origin);
    program.frame.resize(1200, 800);
    EXPECT_TRUE(isWhole());

    const ViewMap before = view.Map();
    // A layer larger than the window ends the fitted state: the view stays put and gets scroll
    // bars, and resizing the frame no longer changes the zoom.
    document.AddLayer(std::make_unique<CLayerImage>(NewPicture(6000, 4000, kRed)), u"+"_s);
    QApplication::processEvents();
    EXPECT_TRUE(view.verticalScrollBar()->isVisible());
    EXPECT_EQ(view.Map().origin, before.origin);
    program.frame.resize(1400, 900);
    QApplication::processEvents();
    EXPECT_EQ(view.Map().zoom, before.zoom);
}

// The next step of the zoom puts in the middle what is left.
TEST(View, StaysWhereItIsWhateverBecomesOfTheLayers) {
    Program program;
    // 0 stands for fitting to the window, so all the changes are tried on a fitted view, a small
    // one and an enlarged one. CenterOn then counts as an act of the user, after which nothing may
    // move the view by itself.
    for (const double zoom : {0.0, 0.25, 2.0}) {
        SCOPED_TRACE(zoom);
        CVEMOView& view = program.Add(NewPicture(1500, 1000, kWhite));
        CVEMODoc& document = program.Document();
        program.Layer().offset = {900, -400};
        document.AddLayer(std::make_unique<CLayerImage>(NewPicture(2000, 1200, kRed)), u"+"_s).offset = {
            1000, -800};
        document.TellLayersChanged();
        zoom == 0 ? view.OnZoomFitScreen() : view.SetZoom(zoom);
        view.CenterOn({1900, -400});
        const QPointF origin = view.Map().origin;
        // Keeps the lower left 700 x 500 of the 2000 x 1200 layer. The shift of (0, 700) given
        // with it leaves those pixels where they were.
        const auto cut = [](const QImage& picture) { return CopyRect(picture, {0, 700, 700, 500}); };
        // The changes build on each other. After the second no layer is visible, so there is no
        // extent at all to hold on to, and the origin must still stay.
        const std::function<void()> changes[] = {
            [&] { document.Layer(0).visible = false; },
            [&] { document.Layer(1).visible = false; },
            [&] { document.Layer(0).visible = document.Layer(1).visible = true; },
            [&] { document.Layer(1).offset += QPoint(-300, 200); },
            [&] {
                EXPECT_TRUE(document.ReshapeLayer(u"x"_s, cut, {0, 700}));
            },
            [&] { document.Layer(0).visible = false; },
        };
        for (const auto& change : changes) {
            change();
            document.TellLayersChanged();
            QApplication::processEvents();
            // The difference of the addresses is the index of the change, which names the failing
            // one.
            EXPECT_EQ(view.Map().origin, origin) << &change - changes;
        }
        // The upper layer alone is visible now. At 20 % its 700 x 500 take 140 x 100 window
        // pixels, which fit and so are centred.
        view.SetZoom(0.2);
        QApplication::processEvents();
        const QPointF middle = view.Map().ToView(QRectF(document.CurrentRect())).center();
        EXPECT_LE((middle - QRectF(view.viewport()->rect()).center()).manhattanLength(), 2);
    }
}

// They come at 100 % and take some of the room.
TEST(View, FitsBesideItsRulers) {
    Program program;
    program.frame.SetDisplay(false, true, program.frame.WorkspaceColor());
    CVEMOView& view = program.Add(NewPicture(300, 240, kWhite));
    // At 50 % the rulers are away, so the size read here is the full one.
    view.SetZoom(0.5);
    QApplication::processEvents();
    const QSize before = view.size();
    view.OnZoomFitScreen();
    QApplication::processEvents();
    // Fitting took the zoom to where the rulers come, and they made the view smaller. The fit has
    // to reckon with the smaller room, or the picture's edge would be cut off.
    EXPECT_LT(view.width(), before.width());
    EXPECT_LT(view.height(), before.height());
    EXPECT_EQ(view.viewport()->size(), view.size());
    EXPECT_TRUE(
        QRectF(view.viewport()->rect()).contains(view.Map().ToView(QRectF(program.Document().LayerRect(0)))));
}

// A preview may change the size of the picture; it stays in the middle, and so does what comes back.
TEST(View, FollowsThePicturesSize) {
    Program program;
    CVEMOView& view = program.Add(NewPicture(100, 100, kWhite));
    const auto place = [&] { return view.Map().ToView(QRectF(program.Document().LayerRect(0))); };
    const QRectF before = place();
    {
        // The preview lasts as long as the session; leaving the block ends it and brings the old
        // picture back.
        PreviewSession session(program.Document());
        ASSERT_TRUE(session.Show(NewPicture(200, 60, kRed)));
        // From 100 x 100 to 200 x 60 about the same middle: 50 more on the left and right, 20 less
        // at the top and bottom.
        EXPECT_EQ(place(), before.adjusted(-50, 20, 50, -20));
        const QImage seen = view.viewport()->grab().toImage();
        EXPECT_EQ(seen.pixel(place().topLeft().toPoint()), kRed);
        // The old corner lies 20 above the preview's upper edge, so the surroundings must show
        // there and nothing of the old picture.
        EXPECT_EQ(seen.pixel(before.topLeft().toPoint()), program.frame.WorkspaceColor());
    }
    EXPECT_EQ(place(), before);
}

// Only the border of the current layer's selection blinks; those of other layers rest, and go with their
// layers.
TEST(View, ShowsTheSelectionsOfAllVisibleLayers) {
    Program program;
    program.frame.Tools().Choose(kToolHand);
    CVEMOView& view = program.Add(NewPicture(200, 200, kWhite));
    // The reference is used again after another layer is added, so a layer must keep its address
    // in the document.
    CLayerImage& lower = program.Layer();
    lower.selection.SelectRect(QRect(50, 50, 100, 100), Combine::New, lower.Bounds());
    program.Document().TellSelectionChanged();
    // Looks along the 100 pixels of the selection's upper edge. The picture is white and so are
    // parts of the border, so more than 30 other pixels are taken as enough, wherever the dashes
    // happen to be.
    const auto isBorder = [&] {
        const QImage seen = view.viewport()->grab().toImage();
        const QPoint corner = view.Map().ToView(QPointF(50, 50)).toPoint();
        int dark = 0;
        for (int x = 0; x < 100; ++x) dark += seen.pixel(corner + QPoint(x, 0)) != kWhite;
        return dark > 30;
    };
    EXPECT_TRUE(isBorder());
    // The added layer becomes the current one and covers only 10 x 10 in the corner, so the border
    // below it is not hidden and must still be drawn.
    program.Document().AddLayer(std::make_unique<CLayerImage>(NewPicture(10, 10, kWhite)), u"+"_s);
    EXPECT_TRUE(isBorder());
    lower.visible = false;
    program.Document().TellLayersChanged();
    const QImage seen = view.viewport()->grab().toImage();
    // (100, 50) was on the border. With the layer hidden neither its pixels nor its selection may
    // be left there.
    EXPECT_EQ(seen.pixel(view.Map().ToView(QPointF(100, 50)).toPoint()), program.frame.WorkspaceColor());
}

}  // namespace
