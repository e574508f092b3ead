#include "core/select/figure_mask.h"

#include "core/picture/picture.h"
#include "drawn_mask.h"

TEST(FigureMask, CutsOutWhatDiffersFromTheGround) {
    // Larger than any screen, with the figure far from the corner.
    QImage picture = NewPicture(2400, 1300, 0xffffffff);
    for (int x = 2000; x < 2004; ++x) picture.setPixel(x, 1200, 0xff000000);
    picture.setPixel(2000, 1201, qRgb(214, 214, 214));  // 41 away in every channel
    picture.setPixel(2001, 1201, qRgb(215, 0, 0));      // one channel is too near
    const CMaskBitmap figure = FigureMask(picture);
    EXPECT_EQ(figure.GetRect(), QRect(0, 0, 13, 11));
    EXPECT_EQ(Selected(figure), 5);
    EXPECT_EQ(Drawn(figure.CopyRect(QRect(5, 5, 4, 2))), "####/#...");

    EXPECT_FALSE(FigureMask(NewPicture(30, 30, 0xff204060)).IsValid());
    EXPECT_FALSE(FigureMask(QImage()).IsValid());
}
