/*
 * Checks three pages of the info panel through the texts and rectangles they show. The pointer
 * page must change its units only when its options are accepted, the histogram must wait until a
 * stroke ends, and the navigator and the view must agree on what is seen and on the zoom. The
 * histogram is filled in with a delay, so its test waits for the expected text instead of reading
 * it at once.
 */
#include <gtest/gtest.h>

#include <QLabel>
#include <QScrollBar>

#include "core/color/pun_color.h"
#include "ui/dialogs.h"
#include "ui/panels/info_host.h"
#include "ui/panels/navigator_page.h"
#include "ui/widgets/hand.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct InfoPages : testing::Test, Program {
    QWidget* TurnTo(int page) {
        host->SetPage(page);
        Settle();
        return host->CStackDialog::Page(page);
    }
    QString Text(const QString& name) const { return host->findChild<QLabel*>(name)->text().simplified(); }
    void Hover(QPoint canvas) { Send(QEvent::MouseMove, canvas, Qt::NoButton); }

    CRPropertyAllDlg* host = frame.findChild<CRPropertyAllDlg*>();
};

}  // namespace

TEST_F(InfoPages, ValuesAndTheirLabelsChangeTogetherAtOk) {
    QImage picture = NewPicture(200, 20, qRgb(200, 100, 50));
    // This is 71.98 dots to the inch, taken as 72: column 144 should read 144 / 72 = 2 inches.
    picture.setDotsPerMeterX(2834);
    Add(picture);
    auto* options = TurnTo(CRPropertyAllDlg::PictureInfo)->findChild<QPushButton*>();
    // Makes the same entries whichever way the dialog ends: two steps down in the first list, one
    // in the third, and a press of 效率. Rejecting must leave the labels alone; accepting must
    // change all of them.
    const auto chooseInksAndInches = [&](const Use& end) {
        Answer({[&](QDialog& dialog) {
                   const auto lists = dialog.findChildren<QComboBox*>();
                   for (const int list : {0, 0, 2}) QTest::keyClick(lists[list], Qt::Key_Down);
                   Press(u"效率"_s)(dialog);
                   end(dialog);
               }},
               [&] { options->click(); });
        Hover({144, 3});
    };
    chooseInksAndInches(Reject);
    EXPECT_EQ(Text(u"FirstColor"_s), u"R: 200 G: 100 B: 50"_s);
    EXPECT_EQ(Text(u"SecondColor"_s), u"H: 20 S: 191 B: 200"_s);
    EXPECT_EQ(Text(u"PointerX"_s), u"真实X:144.000000"_s);
    EXPECT_TRUE(Text(u"InfoStatus"_s).contains(u"约为0.1秒"_s));

    chooseInksAndInches(Accept);
    const InkAmounts ink = LookupPunColor(200, 100, 50);
    // Makes sure the two amounts differ, so that C and Y in each other's place would show in the
    // text.
    EXPECT_GT(ink.y, ink.c);
    EXPECT_TRUE(Text(u"FirstColor"_s)
                    .startsWith(u"C: %1 M: %2 Y: %3 K:"_s.arg(ink.c * 100 / 255)
                                    .arg(ink.m * 100 / 255)
                                    .arg(ink.y * 100 / 255)));
    EXPECT_EQ(Text(u"PointerX"_s), u"真实X:2.000000"_s);
    EXPECT_FALSE(Text(u"InfoStatus"_s).contains(u"约为0.1秒"_s));

    // Column 200 is the first one outside the picture: the labels stay, their values go.
    Hover({200, 3});
    EXPECT_EQ(Text(u"FirstColor"_s), u"C: M: Y: K:"_s);
    EXPECT_EQ(Text(u"PointerX"_s), u"真实X:"_s);
}

TEST_F(InfoPages, TheHistogramWaitsForTheEndOfAStroke) {
    Add(NewPicture(100, 100, qRgb(200, 100, 50)));
    Choose(*this, kHistogramView);
    // The mean is 200 because the brightness here is the largest component, as in the B of the HSB
    // text above.
    ASSERT_TRUE(QTest::qWaitFor([&] { return Text(u"亮度平均值"_s) == u"200"_s; }));
    EXPECT_EQ(Text(u"像素"_s), u"10000"_s);
    EXPECT_EQ(Text(u"色阶"_s), u"50~200"_s);

    frame.Tools().Choose(kToolPencil);
    frame.Tools().SetForeground(qRgb(0, 0, 0));
    Send(QEvent::MouseButtonPress, {50, 50}, Qt::LeftButton);
    // The button is still down, so even after this wait the black dot must not widen the range of
    // levels.
    QTest::qWait(250);
    EXPECT_EQ(Text(u"色阶"_s), u"50~200"_s);
    Send(QEvent::MouseButtonRelease, {50, 50}, Qt::NoButton);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Text(u"色阶"_s) != u"50~200"_s; }));

    Add(NewPicture(10, 10, qRgb(255, 255, 0)));
    ASSERT_TRUE(QTest::qWaitFor([&] { return Text(u"像素"_s) == u"100"_s; }));
    auto* diagram = host->findChild<QWidget*>(u"HistogramDiagram"_s);
    hand::Move(diagram, diagram->rect().topRight());
    EXPECT_EQ(Text(u"色阶"_s), u"255"_s);
    // Red and green are both 255 in each of the 100 pixels, and the diagram counts them together:
    // 200 at its right end.
    EXPECT_EQ(Text(u"数量"_s), u"200"_s);
}

TEST_F(InfoPages, TheNavigatorFramesWhatIsSeenAndScrollsThere) {
    Add(NewPicture(800, 600, 0xffffffff));
    QWidget* page = TurnTo(CRPropertyAllDlg::Navigator);
    auto* preview = static_cast<CShowWnd*>(page->findChild<QWidget*>(u"NavigatorPreview"_s));
    preview->setFixedSize(200, 200);
    View().SetZoom(2);
    Settle();
    // The difference of the two sizes is what surrounds the viewport; adding it makes the viewport
    // itself 400 x 300.
    View().setFixedSize(View().size() - View().viewport()->size() + QSize(400, 300));
    Settle();
    View().horizontalScrollBar()->setValue(400);
    View().verticalScrollBar()->setValue(300);
    // 800 x 600 fits into 200 x 200 at a quarter, as 200 x 150, with 25 rows left free above and
    // below.
    EXPECT_EQ(preview->PictureRect(), QRect(0, 25, 200, 150));
    const QRect frame = preview->VisibleRect();
    // At zoom 2 the viewport shows 200 x 150 of the canvas from (200, 150). A quarter of that,
    // moved down by 25, runs from (50, 62.5) to just before (100, 100); one pixel is allowed for
    // rounding.
    EXPECT_LE((frame.topLeft() - QPoint(50, 62)).manhattanLength(), 1);
    EXPECT_LE((frame.bottomRight() - QPoint(99, 99)).manhattanLength(), 1);

    // Row 10 lies in the free strip above the picture, so this click must not scroll.
    hand::Click(preview, {150, 10});
    EXPECT_EQ(preview->VisibleRect(), frame);
    hand::Click(preview, {150, 125});
    // Back to the canvas: 150 * 4 = 600 and (125 - 25) * 4 = 400.
    EXPECT_EQ(View().VisibleCanvas().center(), QPointF(600, 400));

    View().SetZoom(1.5625);
    Settle();
    // The field can only show 156, and filling it must not set the zoom to that rounded number.
    EXPECT_EQ(View().GetZoom(), 1.5625);
    auto* percent = page->findChild<QDoubleSpinBox*>();
    EXPECT_EQ(percent->value(), 156);
    const auto type = [percent](const QString& number) {
        percent->selectAll();
        QTest::keyClicks(percent, number);
        QTest::keyClick(percent, Qt::Key_Return);
    };
    type(u"5000"_s);
    // 5000 percent would be a zoom of 50; typing stops at 16.
    EXPECT_EQ(View().GetZoom(), 16);

    // A fit may need more; what it reached can be typed, in this picture only.
    Add(NewPicture(10, 10, 0xffffffff)).OnZoomFitScreen();
    const double fitted = View().GetZoom();
    EXPECT_GT(fitted, 16);
    EXPECT_EQ(percent->value(), std::round(100 * fitted));
    // Going down to 100 first shows that the fitted zoom can be reached again by typing, not
    // merely kept.
    type(u"100"_s);
    type(u"99999"_s);
    EXPECT_EQ(View().GetZoom(), fitted);
    // The higher limit belonged to the fitted picture; a new one of the same size stops at 16
    // again.
    Add(NewPicture(10, 10, 0xffffffff));
    type(u"99999"_s);
    EXPECT_EQ(View().GetZoom(), 16);
}
