#include "core/effect/outline_image.h"

#include <gtest/gtest.h>

#include "core/pictures.h"

// The lines lie on the right and upper side of a jump, for a pixel looks to its left and below.
TEST(OutlineImage, DrawsWhereTheSaturationJumps) {
    const QRgb gray = qRgb(90, 90, 90), red = qRgb(200, 0, 0), white = qRgb(255, 255, 255),
               black = qRgb(0, 0, 0);
    const QImage outline = CreateOutlineImage(PictureOf({gray, gray, gray, gray,  //
                                                         gray, red, red, gray,    //
                                                         gray, red, red, gray,    //
                                                         gray, gray, gray, gray},
                                                        4));
    EXPECT_EQ(PixelsOf(outline), (std::vector<QRgb>{black, white, white, black,  //
                                                    black, white, black, white,  //
                                                    black, white, white, white,  //
                                                    black, black, black, black}));
}
