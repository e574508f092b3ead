/*
 * Checks the whole-number conversion between RGB and HSV, where one triple type holds either kind
 * in r, g and b. Hue counts in degrees, saturation and value run to 255, and fractions are cut
 * off.
 */
#include "core/color/color_triple.h"

#include <gtest/gtest.h>

#include <array>

namespace {

std::array<int, 3> Parts(const CColorTriple& c) {
    return {c.r, c.g, c.b};
}

TEST(ColorTriple, ConvertsAndTruncates) {
    const struct {
        CColorTriple rgb, hsv, back;
    } cases[] = {
        {{255, 128, 0}, {30, 255, 255}, {255, 127, 0}},  // the way back loses one
        {{10, 20, 30}, {210, 170, 30}, {10, 20, 30}},    {{128, 64, 255}, {260, 191, 255}, {127, 64, 255}},
        {{90, 90, 90}, {0, 0, 90}, {90, 90, 90}},        {{0, 0, 0}, {0, 0, 0}, {0, 0, 0}},
        {{255, 0, 255}, {300, 255, 255}, {255, 0, 255}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Parts(c.rgb.RgbToHsv()), Parts(c.hsv));
        // Starts from the expected HSV, so a wrong RgbToHsv does not spread into this check. Hue
        // 30 gives a green of 127.5, cut to 127.
        EXPECT_EQ(Parts(c.hsv.HsvToRgb()), Parts(c.back));
    }
}

// Sums and shifts of hues and saturations are handed in as they come.
TEST(ColorTriple, BringsItsInputIntoRange) {
    // Hue wraps, so -750 plus three turns is 330; saturation and value are clamped.
    const struct {
        CColorTriple given, meant;
    } cases[] = {
        {{360, 200, 100}, {0, 200, 100}},   {{400, 200, 100}, {40, 200, 100}},
        {{-30, 200, 100}, {330, 200, 100}}, {{-750, 200, 100}, {330, 200, 100}},
        {{40, 300, 100}, {40, 255, 100}},   {{40, -5, 300}, {40, 0, 255}},
    };
    for (const auto& c : cases) EXPECT_EQ(Parts(c.given.HsvToRgb()), Parts(c.meant.HsvToRgb()));
}

}  // namespace
