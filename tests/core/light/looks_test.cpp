// What each light looks like, and what each of its numbers does to it.

#include <QColor>
#include <set>

#include "core/light/lights.h"

namespace {

// The centre that lights take by themselves in a picture of 160 by 120: 160 / 2 and 120 - 1 - 120
// / 2.
constexpr QPoint kMiddle(80, 59);

QImage Night() {
    return NewPicture(160, 120, kBlack);
}

// The levels from the middle to the right edge, and on a circle around the middle.
std::vector<int> Outwards(const QImage& p) {
    return Along(p, kMiddle, {159, 59});
}
std::vector<int> Circle(const QImage& p, int radius) {
    // With the middle at row 59, a radius up to 59 stays within the picture.
    return Around(p, kMiddle, radius);
}

bool IsRound(const QImage& p) {
    // The limit of 110 keeps out a light that is cut off by the upper and lower edges, whose box
    // would tell nothing of its shape.
    return IsNear(LitBox(p).width(), LitBox(p).height(), 10) && LitBox(p).width() < 110;
}

// Whether red, green and blue prevail one after the other on the way from the middle to a place.
bool IsRainbowTowards(const QImage& p, QPoint end) {
    const auto prevailing = [](QRgb c) {
        // Gives 0 for nearly grey, 1 for red, 2 for green, 3 for blue. Red is asked first, so a
        // yellow with equal red and green counts as red.
        return ChromaOf(c) < 5 ? 0 : qRed(c) == LevelOf(c) ? 1 : qGreen(c) == LevelOf(c) ? 2 : 3;
    };
    std::vector<int> colors = Along(p, kMiddle, end, prevailing);
    std::erase(colors, 0);
    // Runs shrink to one entry: 0, 1, 1, 2, 0, 2, 3 becomes 1, 2, 3. A red that came back after
    // blue would leave 1, 2, 3, 1 and fail.
    colors.erase(std::unique(colors.begin(), colors.end()), colors.end());
    return colors == std::vector{1, 2, 3};
}

}  // namespace

// All are white here, so that they must differ by their shapes.
TEST(Lights, EachKindLooksAsItIsCalled) {
    QStringList names;
    for (const LightKind& kind : LightKinds()) names << kind.name;
    // `row` is the place in names, which follows the table of kinds. The light is drawn onto the
    // picture that was passed in.
    const auto apply = [&](QImage& picture, int row) {
        LightComposition lights;
        Add(lights, names[row]).colors = {Grey(255), Grey(255)};
        picture = Rendered(lights, picture);
    };
    const QImage night = Night();
    ExpectEachAloneKeepsItsPromise(
        names, apply,
        {
            {u"辉光球", "a smooth ball that fades from a white core", night,
             [](auto& p) {
                 // Sorting by greater allows equal neighbours but no rise on the way out. The
                 // small spread on the circle rules out rays.
                 return IsRound(p) && Outwards(p)[0] == 255 &&
                        std::ranges::is_sorted(Outwards(p), std::greater()) && Spread(Circle(p, 20)) < 20;
             }},
            {u"刺球", "thin spikes from a small white core", night,
             [](auto& p) {
                 // A dark gap already at radius 12 shows that the core is small; the kinds with a
                 // solid core are asked for more than 200 all around at radius 8.
                 return IsRound(p) && Outwards(p)[0] > 240 && Peaks(Circle(p, 30), 20) > 30 &&
                        Least(Circle(p, 12)) < 60;
             }},
            {u"多边形刺球", "a solid core of the picture's proportions, with a jagged rim", night,
             [](auto& p) {
                 // The picture is 4 to 3, so a shape of its proportions is clearly wider than
                 // high, and IsRound would not fit.
                 return LitBox(p).width() > LitBox(p).height() + 15 && Least(Circle(p, 8)) > 200 &&
                        Peaks(Circle(p, 30), 20) >= 12;
             }},
            {u"星形滤镜", "many arms of one length from a solid core", night,
             [](auto& p) {
                 // Arms of one length are still all there at radius 42. Rays of mixed lengths
                 // would have thinned out by then.
                 return IsRound(p) && Least(Circle(p, 8)) > 200 && Peaks(Circle(p, 42), 15) > 30;
             }},
            {u"衰减光环", "a thin ring, blue inside and red outside", night,
             [](auto& p) {
                 // These lie 36 and 39 pixels to the right of the middle, on the two sides of the
                 // thin ring.
                 const QRgb inside = p.pixel(116, 59), outside = p.pixel(119, 59);
                 // Radius 20 and the place 45 pixels out must be black, which bounds the ring from
                 // within and from without.
                 return Most(Circle(p, 20)) == 0 && LevelAt(p, 125, 59) == 0 &&
                        qBlue(inside) > qRed(inside) && qRed(outside) > qBlue(outside);
             }},
            {u"星形散焦", "a faint, streaked veil over everything", night,
             [](auto& p) {
                 // At least 18240 of the 19200 pixels must be lit, and the veil must still weaken
                 // outwards by more than 20 levels.
                 return LitPart(p).count > 160 * 120 * 0.95 && Outwards(p)[2] > Outwards(p)[75] + 20 &&
                        Peaks(Circle(p, 50), 4) > 8;
             }},
            {u"光盘散焦", "a hole, a ring at full strength, and a soft rim", night,
             [](auto& p) {
                 // Radius 5 lies in the hole and 15 on the full ring; 38 pixels out the rim must
                 // be about half way down, between 70 and 150.
                 return Most(Circle(p, 5)) == 0 && Least(Circle(p, 15)) > 240 &&
                        IsNear(Outwards(p)[38], 110, 40);
             }},
            {u"光盘", "a small ring at the light, and a lime reflection beyond the middle", night,
             [](auto& p) {
                 // The light stands at (40, 89), which is 40 left of and 30 below the middle. This
                 // place is 30 right and 22 above, so on the same line about three quarters as far
                 // beyond. The settings are white, so the green tint belongs to the reflection
                 // itself.
                 const QRgb ghost = p.pixel(110, 37);
                 return LevelAt(p, 40, 89) < 30 && Least(Around(p, {40, 89}, 8)) > 100 &&
                        qGreen(ghost) > qBlue(ghost) + 40;
             }},
            {u"椭圆形", "a wide ellipse that swells from a dark middle and fades again", night,
             [](auto& p) {
                 const std::vector<int> way = Outwards(p);
                 // The limit on the steepest step tells a soft swelling from a ring with hard
                 // edges.
                 return way[0] < 10 && way[20] > 80 && way[62] == 0 && Steepest(way) < 12 &&
                        LitBox(p).height() < 95;
             }},
            {u"圆形展开", "a chain of discs from the light to as far beyond the middle", night,
             [](auto& p) {
                 // The line runs through the middle from lower left to upper right, and no place
                 // on it may be dark. The pixel at (60, 40) lies off to the side and must stay
                 // black.
                 return Least(Along(p, {42, 87}, {115, 33})) > 30 && Peaks(Circle(p, 30), 60) <= 4 &&
                        LevelAt(p, 60, 40) == 0;
             }},
            {u"多边形展开", "a short chain on the same way", night,
             [](auto& p) {
                 // The way looked at reaches only some 12 pixels to each side of the middle. The
                 // pixel at (72, 48) is about as far away, but at a right angle to the chain.
                 return Least(Along(p, {70, 66}, {90, 51})) > 30 && LevelAt(p, 72, 48) == 0 &&
                        LitBox(p).width() < 60;
             }},
            {u"色度扇形", "two wedges, left and right, that begin far out", night,
             [](auto& p) {
                 // Nothing within reach of radius 55 or straight above, but light near two
                 // opposite corners: that leaves wedges to the left and right.
                 return Most(Circle(p, 55)) == 0 && LevelAt(p, 80, 0) == 0 && LevelAt(p, 3, 3) > 30 &&
                        LevelAt(p, 156, 116) > 30;
             }},
            {u"随机扇形", "faint rays of all lengths", night,
             [](auto& p) {
                 // Many rays at radius 20 but few at 38 show that their lengths differ.
                 return IsRound(p) && IsNear(Outwards(p)[0], 127, 10) && Peaks(Circle(p, 20), 10) > 15 &&
                        Peaks(Circle(p, 38), 3) < 12;
             }},
            {u"彩虹扇形", "a rainbow over the middle, nothing below", night,
             [](auto& p) {
                 // Both ways lead slightly upwards, since the fan must end within a few rows below
                 // the middle, at row 59.
                 return IsRainbowTowards(p, {159, 50}) && IsRainbowTowards(p, {0, 50}) &&
                        LitBox(p).bottom() < 65;
             }},
            {u"色环", "a rainbow all around", night,
             [](auto& p) {
                 // The second way leads below the middle, and (80, 110) lies 51 pixels straight
                 // beneath it, where the fan above has nothing.
                 return IsRainbowTowards(p, {159, 50}) && IsRainbowTowards(p, {0, 70}) &&
                        LevelAt(p, 80, 110) > 100;
             }},
            {u"火花", "short streaks, strewn far and without a core", night,
             [](auto& p) {
                 // One dark place at radius 5 is enough to show that there is no closed core. The
                 // streaks may light less than 4800 pixels.
                 return Least(Circle(p, 5)) < 20 && Peaks(Circle(p, 55), 10) > 10 &&
                        LitPart(p).count < 160 * 120 / 4;
             }},
            {u"带状", "a level band that fades to its ends", night,
             [](auto& p) {
                 return LitBox(p).width() > 3 * LitBox(p).height() && Outwards(p)[0] > Outwards(p)[30] + 80;
             }},
            {u"星盾面", "a slanting plate with a bright spine", night,
             [](auto& p) {
                 // The places (88, 65) and (88, 53) mirror each other across the row of the
                 // middle. Only the lower one is on the spine, so the plate must slant down to the
                 // right.
                 return Outwards(p)[0] > 150 && LevelAt(p, 88, 65) > 140 &&
                        IsNear(LevelAt(p, 88, 53), 110, 25);
             }},
        });
}

namespace {

// What a setting does, told by the pictures at a low and at a high value of it.
using Does = std::function<bool(const QImage& low, const QImage& high)>;

// `measure` of the picture grows by more than this factor.
Does More(const std::function<double(const QImage&)>& measure, double factor = 1.2) {
    // The lambda holds its own copy of `measure`, so it may be kept in the table of cases. If the
    // low picture measures 0, anything above 0 counts as growth.
    return [=](const QImage& low, const QImage& high) { return measure(high) > factor * measure(low); };
}
Does Less(const std::function<double(const QImage&)>& measure, double factor = 1.2) {
    // The factor is on the side of the high picture, so 1.2 means that the low one measures over
    // 1.2 times as much.
    return [=](const QImage& low, const QImage& high) { return measure(low) > factor * measure(high); };
}
Does Same(const std::function<double(const QImage&)>& measure, double share = 0.05) {
    return [=](const QImage& low, const QImage& high) {
        // The tolerance is a share of the low value: an area of 1000 may change by about 50, and a
        // measure of 0 leaves no room.
        return IsNear(measure(high), measure(low), share * measure(low));
    };
}
Does Both(const Does& one, const Does& other) {
    return [=](const QImage& low, const QImage& high) { return one(low, high) && other(low, high); };
}

double Glow(const QImage& p) {
    return MeanOf(p, LevelOf);
}
double Colour(const QImage& p) {
    // Dividing by the brightness makes this independent of how strong the light is, but needs a
    // picture that is not all black.
    return MeanOf(p, ChromaOf) / Glow(p);
}
double Area(const QImage& p) {
    return LitPart(p).count;
}
double Width(const QImage& p) {
    return LitBox(p).width();
}
double Height(const QImage& p) {
    return LitBox(p).height();
}
double Hole(const QImage& p) {
    const std::vector<int> way = Outwards(p);
    // Counts the dark pixels from the middle to the right before the first lit one; if none is
    // lit, it is the length of the whole way.
    return std::ranges::find_if(way, [](int level) { return level > 0; }) - way.begin();
}
double Hues(const QImage& p) {
    std::set<int> hues;
    // Hues are counted in steps of 10 degrees, so there are at most 36. Pixels with little colour
    // are left out, as their hue is mostly chance.
    for (const QRgb color : PixelsOf(p))
        if (ChromaOf(color) > 40) hues.insert(QColor(color).hue() / 10);
    return hues.size();
}
auto At(int x, int y) {
    return [=](const QImage& p) { return LevelAt(p, x, y); };
}

}  // namespace

TEST(Lights, EachNumberDoesItsOwnWork) {
    // The same area tells more strength apart from more size, for a light that grew would also
    // raise the mean level.
    const Does brighter = Both(More(Glow), Same(Area));
    const Does larger = Both(More(Width), More(Area, 1.6));
    const Does denser = Both(More(Area), Same(Width, 0.1));
    // The shape must become narrower and higher without gaining area, so growth alone does not
    // pass.
    const Does upright = Both(Both(Less(Width), More(Height)), Same(Area));
    // A turn keeps the total light but moves it, so the two pictures must differ by over an eighth
    // of the mean level.
    const Does turned = Both(
        Same(Glow, 0.1), [](auto& low, auto& high) { return Distance(low, high, LevelOf) > Glow(low) / 8; });
    const Does paler = Both(Less(Colour), Same(Area));
    const Does moreColourful = Both(More(Colour), Same(Area, 0.1));
    // Of the three zones of a disc around `centre`, the chosen one has grown: the way to full strength, the
    // stretch at full strength, or the way down from it.
    const auto zone = [](QPoint centre, int which) {
        return More(
            [=](const QImage& p) {
                // Runs left from the centre to the edge of the picture. Levels of 0, 40, 100, 100,
                // 60, 20, 0 have 100 as the most, so 75 counts as full: first is at 2, last at 4,
                // end at 6, and each zone has a third of the way.
                const std::vector<int> way = Along(p, centre, {0, centre.y()});
                const auto isFull = [full = Most(way) * 3 / 4](int level) { return level >= full; };
                const auto first = std::ranges::find_if(way, isFull),
                           last = std::find_if_not(first, way.end(), isFull);
                const auto end = std::find(last, way.end(), 0);
                // A share and not a length, so that a disc which only becomes larger does not
                // pass. The centre must not be the only lit place left out: the way has to begin
                // before end.
                return double(std::array{first - way.begin(), last - first, end - last}[which]) /
                       (end - way.begin());
            },
            1.3);
    };
    const auto peaks = [](int radius) {
        return [=](const QImage& p) { return Peaks(Circle(p, radius), 20); };
    };
    using Setting = std::pair<const char16_t*, int>;
    const Setting nearFan{u"比例", 50};  // at its start the fan lies mostly outside
    // Each case draws its kind at `low` and at `high` of one setting, found by its label, and lets
    // `does` judge the two pictures. `beside` holds a second setting at one value for both;
    // without a label it is skipped.
    const struct {
        const char16_t* kind;
        const char16_t* label;
        Does does;
        int low = 50, high = 120;
        Setting beside = {};
    } cases[] = {
        {u"辉光球", u"环亮度", Both(More(At(140, 59)), Same(At(95, 59)))},
        {u"辉光球", u"斜面比例",
         Both([](auto& low, auto& high) { return LevelAt(low, 110, 59) == 0 && LevelAt(high, 110, 59) > 50; },
              Same(At(140, 59)))},
        {u"辉光球", u"环柔和", Both(More(Area), Same(Width))},
        {u"辉光球", u"环锥度", larger},
        {u"辉光球", u"斜面伽马", Both(Less(At(100, 59)), Same(Area))},
        // Here the brightness says how far the spikes shine, and the scale how strongly.
        {u"刺球", u"亮度", larger},
        {u"刺球", u"比例", brighter},
        {u"刺球", u"角度", turned},
        {u"刺球", u"数量", denser},
        {u"多边形刺球", u"亮度", larger},
        {u"多边形刺球", u"角度", upright, 100, 150},
        {u"星形滤镜", u"亮度", brighter},
        {u"星形滤镜", u"比例", larger},
        {u"星形滤镜", u"角度", turned},
        {u"星形滤镜", u"数量", More(peaks(35), 2), 10, 40},
        {u"星形滤镜", u"宽度", denser, 20, 200, {u"数量", 10}},
        {u"衰减光环", u"亮度", brighter},
        {u"衰减光环", u"比例", larger},
        {u"星形散焦", u"亮度", brighter},
        {u"星形散焦", u"比例", larger, 30, 60},
        {u"光盘散焦", u"最高亮度", brighter},
        {u"光盘散焦", u"亮区比例", larger},
        {u"光盘散焦", u"柔和比例", Both(Less(At(93, 59)), Same(Area)), 50, 200},
        {u"光盘散焦", u"角度", upright, 100, 150},
        {u"光盘散焦", u"中心比例", Both(More(Hole, 2), Same(Width, 0.4))},
        {u"光盘", u"亮度", brighter},
        {u"光盘", u"比例", More(Area, 4)},
        {u"光盘", u"角度", turned},
        {u"光盘", u"内部斜宽", zone({40, 89}, 0), 30, 180},
        {u"光盘", u"中间斜宽", zone({40, 89}, 1), 30, 180},
        {u"光盘", u"外部斜宽", zone({40, 89}, 2), 30, 180},
        {u"椭圆形", u"亮度", brighter},
        {u"椭圆形", u"比例", More(Area, 4)},
        {u"椭圆形", u"角度", upright, 100, 150},
        {u"圆形展开", u"亮度", brighter},
        {u"圆形展开", u"比例", Both(More(Area, 2), Same(Width, 0.25))},
        {u"圆形展开", u"展开宽度", larger},
        {u"圆形展开", u"数量", denser},
        {u"圆形展开", u"种边尺寸", Both(Less(Area), Same(Width, 0.2)), 4, 16, {u"种边高度", 4}},
        {u"圆形展开", u"种边高度", Both(More(Area), Same(Width, 0.2)), 4, 200, {u"种边尺寸", 16}},
        {u"圆形展开", u"种边颜色", moreColourful},
        // Here the brightness is the size of the smallest polygon.
        {u"多边形展开", u"亮度", Both(More(Area, 1.1), Same(Width, 0.15)), 4, 200},
        {u"多边形展开", u"比例", More(Area, 3)},
        {u"多边形展开", u"展开宽度", More(Width, 2)},
        {u"多边形展开", u"角度", turned, 50, 90, {u"比例", 150}},
        {u"多边形展开", u"数量", Both(More(Glow), Same(Width, 0.15))},
        {u"多边形展开", u"侧面", Both(More(Area, 1.1), Same(Width, 0.15)), 4, 40},
        {u"多边形展开", u"边缘颜色", moreColourful},
        {u"色度扇形", u"亮度", brighter},
        {u"色度扇形", u"比例", Both(More(Hole, 1.8), More(Height)), 25, 50},
        {u"色度扇形",
         u"彩色伸展",
         Both(More([](auto& p) { return MeanOf(p, qBlue); }), Same(Area)),
         20,
         200,
         {u"密度", 200}},
        {u"色度扇形", u"角度", Both(Less(At(140, 59), 10), More(At(80, 10), 10)), 100, 150, nearFan},
        {u"色度扇形", u"循环",
         More(
             [](auto& p) {
                 // Looks at green alone, from 40 pixels right of the middle to the edge, and
                 // counts how often it rises there.
                 return Peaks(Along(p, {120, 59}, {159, 59}, qGreen), 3);
             },
             2),
         4, 16, nearFan},
        {u"色度扇形", u"密度", Both(Less([](auto& p) { return MeanOf(p, qBlue); }), Same(Area)), 20, 200,
         nearFan},
        {u"色度扇形", u"伸展", Both(More(Height), Same(Hole)), 50, 120, nearFan},
        {u"色度扇形", u"射线偏移", Both(More(Hole, 2), Same(Height)), 50, 120, nearFan},
        {u"色度扇形", u"噪波",
         Both(More(
                  [](auto& p) {
                      // A short cut straight across the right wedge, 48 pixels from the middle.
                      // Noise makes neighbouring rays differ, so the levels spread wider on it.
                      return Spread(Along(p, {128, 50}, {128, 68}));
                  },
                  2),
              Same(Area)),
         4, 200, nearFan},
        // Here, too, the brightness says how far the rays shine.
        {u"随机扇形", u"亮度", larger},
        {u"随机扇形", u"比例", larger},
        {u"随机扇形", u"角度", turned},
        {u"随机扇形", u"浓度", brighter},
        {u"随机扇形", u"种子数量", denser},
        {u"彩虹扇形", u"亮度", paler},
        {u"彩虹扇形", u"远处比例", larger},
        {u"彩虹扇形", u"弧完全", Both(More(Width, 2), Same(At(80, 10)))},
        {u"色环", u"柔和", Both(More(Hues, 1.5), Same(Area)), 4, 200, {u"亮度", 4}},
        {u"色环", u"彩色伸展", moreColourful},
        {u"色环", u"密度", Both(brighter, Same(Colour))},
        {u"色环", u"噪波", More(peaks(50), 3), 4, 180},
        {u"色环", u"色长度", Both(Less(Hole), Same(Width))},
        {u"火花", u"亮度", brighter},
        {u"火花", u"比例", larger},
        {u"火花", u"数量", denser},
        {u"带状", u"亮度", brighter},
        {u"带状", u"长度", Both(More(Width, 2), Same(Height))},
        {u"带状", u"柔和", Both(More(Height, 2), Same(Width))},
        {u"星盾面", u"比例", larger},
    };
    for (const auto& c : cases) {
        const QString name = QString::fromUtf16(c.kind);
        const auto at = [&](int value) {
            LightComposition lights;
            LightComponentSettings& settings = Add(lights, name);
            settings.flags[1] = true;  // the ball's ring
            const auto& rows = LightKinds().at(lights.components[0]).rows;
            // `beside` comes first, so the tested value wins if both name the same setting. The
            // place of a label in the kind's table is also its index in settings.rows, so each
            // label must be written as in that table.
            for (const auto& [label, number] : {c.beside, Setting{c.label, value}})
                if (label)
                    settings.rows.at(std::ranges::find(rows, QStringView(label), &LightSetting<int>::label) -
                                     rows.begin()) = number;
            return Rendered(lights, Night());
        };
        // Both pictures come from fresh compositions on a fresh black picture, so nothing carries
        // over from low to high.
        EXPECT_TRUE(c.does(at(c.low), at(c.high)))
            << name.toStdString() << ' ' << QString::fromUtf16(c.label).toStdString();
    }
}

TEST(Lights, TheEdgeBrightnessRaisesADarkColour) {
    LightComposition lights;
    LightComponentSettings& settings = Add(lights, QStringLiteral("多边形展开"));
    settings.colors[0] = qRgb(20, 0, 0);
    const QImage dim = Rendered(lights, Night());
    settings.rows[7] = kFullSetting;
    // A red of 20 must become over 1.8 times as bright in the mean while the lit area stays the
    // same within 5 percent.
    EXPECT_TRUE(Both(More(Glow, 1.8), Same(Area))(dim, Rendered(lights, Night())));
}

TEST(Lights, ShineInTheirColour) {
    for (const LightKind& kind : LightKinds()) {
        // Kinds without a colour setting have nothing here that could tint them.
        if (kind.colors.empty()) continue;
        const auto lead = [&](QRgb color) {  // of green over blue
            LightComposition lights;
            Add(lights, kind.name).colors = {color, color};
            // White parts add as much green as blue and cancel out, so the sign alone shows the
            // tint, even with a white core.
            return MeanOf(Rendered(lights, Night()), [](QRgb c) { return qGreen(c) - qBlue(c); });
        };
        EXPECT_GT(lead(qRgb(0, 255, 0)), 0) << kind.name.toStdString();
        EXPECT_LT(lead(qRgb(0, 0, 255)), 0) << kind.name.toStdString();
    }
}
