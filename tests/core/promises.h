#pragma once

#include <gtest/gtest.h>

#include <QStringList>
#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <numbers>

#include "core/pictures.h"

// Tables that say what each effect of a list must show, and what they measure it with.

struct Promise {
    const char16_t* name;
    const char* says;
    QImage picture;                                  // that the effect is given
    std::function<bool(const QImage& after)> shows;  // whether a result is what `says` says
};

// Every effect of the list is tried on every promise, and only the one that made it may keep it. So a promise
// that is too weak to tell its effect from a neighbour, or from no change at all, fails as well.
inline void ExpectEachAloneKeepsItsPromise(const QStringList& names,
                                           const std::function<void(QImage&, int row)>& apply,
                                           const std::vector<Promise>& promises) {
    std::map<std::pair<qint64, int>, QImage> results;  // many promises share their picture
    for (const Promise& promise : promises) {
        QStringList keepers;
        if (promise.shows(promise.picture)) keepers << QStringLiteral("(no change)");
        for (int row = 0; row < names.size(); ++row) {
            if (names[row].isEmpty()) continue;
            const auto [result, isNew] =
                results.try_emplace({promise.picture.cacheKey(), row}, promise.picture);
            if (isNew) apply(result->second, row);
            if (promise.shows(result->second)) keepers << names[row];
        }
        const std::string name = QString::fromUtf16(promise.name).toStdString(),
                          kept = keepers.join(u' ').toStdString();
        EXPECT_TRUE(kept == name) << name << " promises: " << promise.says << ". Kept by: " << kept;
    }
}

// The picture of `color(x, y)`.
inline QImage Painted(int width, int height, const std::function<QRgb(int x, int y)>& color) {
    QImage picture = NewPicture(width, height);
    const Rows rows = WriteRows(picture);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) rows[y][x] = color(x, y);
    return picture;
}

inline QRgb Grey(int level) {
    return qRgb(level, level, level);
}

// The strongest channel, and how far the weakest lies below it.
inline int LevelOf(QRgb color) {
    return std::max({qRed(color), qGreen(color), qBlue(color)});
}
inline int ChromaOf(QRgb color) {
    return LevelOf(color) - std::min({qRed(color), qGreen(color), qBlue(color)});
}
inline int LevelAt(const QImage& picture, int x, int y) {
    return LevelOf(picture.pixel(x, y));
}

inline bool IsNear(double seen, double wanted, double margin) {
    return std::abs(seen - wanted) <= margin;
}

// The mean of `measure(colour)` over an area, or over all; of a yes or no, the share of the yeses.
template <class Measure = int (*)(QRgb)>
double MeanOf(const QImage& picture, Measure measure, QRect area = {}) {
    if (area.isNull()) area = picture.rect();
    const ConstRows rows = ReadRows(picture);
    double sum = 0;
    for (int y = area.top(); y <= area.bottom(); ++y)
        for (int x = area.left(); x <= area.right(); ++x) sum += measure(rows[y][x]);
    return sum / area.width() / area.height();
}

// By how much two pictures differ in one channel, on average.
inline double Distance(const QImage& a, const QImage& b, int (*channel)(QRgb)) {
    const ConstRows one = ReadRows(a), other = ReadRows(b);
    double sum = 0;
    for (int y = 0; y < a.height(); ++y)
        for (int x = 0; x < a.width(); ++x) sum += std::abs(channel(one[y][x]) - channel(other[y][x]));
    return sum / a.width() / a.height();
}

// The pixels in which two pictures differ: how many, and the box around them.
struct Difference {
    Difference(const QImage& a, const QImage& b) {
        const ConstRows one = ReadRows(a), other = ReadRows(b);
        for (int y = 0; y < a.height(); ++y) {
            const QRgb *row = one[y], *otherRow = other[y];
            for (int x = 0, width = a.width(); x < width; ++x) {
                if (row[x] == otherRow[x]) continue;
                ++count;
                box |= QRect(x, y, 1, 1);
            }
        }
    }
    int count = 0;
    QRect box;
};

// `measure(colour)` of each pixel from one place to another.
inline std::vector<int> Along(const QImage& picture, QPoint from, QPoint to, int (*measure)(QRgb) = LevelOf) {
    const QPoint way = to - from;
    const int steps = std::max(std::abs(way.x()), std::abs(way.y()));
    std::vector<int> levels;
    for (int i = 0; i <= steps; ++i)
        levels.push_back(measure(picture.pixel(from + way * (double(i) / steps))));
    return levels;
}

// The levels on a circle, a degree apart, from the right against the clock.
inline std::vector<int> Around(const QImage& picture, QPoint centre, int radius) {
    std::vector<int> levels;
    for (int degrees = 0; degrees < 360; ++degrees) {
        const double angle = degrees * std::numbers::pi / 180;
        const QPoint place = centre + (QPointF(std::cos(angle), -std::sin(angle)) * radius).toPoint();
        levels.push_back(LevelOf(picture.pixel(place)));
    }
    return levels;
}

inline int Least(const std::vector<int>& levels) {
    return std::ranges::min(levels);
}
inline int Most(const std::vector<int>& levels) {
    return std::ranges::max(levels);
}
inline int Spread(const std::vector<int>& levels) {
    return Most(levels) - Least(levels);
}

// The largest difference between neighbours.
inline int Steepest(const std::vector<int>& levels) {
    int steepest = 0;
    for (size_t i = 1; i < levels.size(); ++i)
        steepest = std::max(steepest, std::abs(levels[i] - levels[i - 1]));
    return steepest;
}

// How often the levels rise by `height` or more and fall by as much again.
inline int Peaks(const std::vector<int>& levels, int height) {
    int peaks = 0, extreme = levels.front();
    bool up = false;
    for (const int level : levels) {
        if (up ? level <= extreme - height : level >= extreme + height) {
            peaks += up;
            up = !up;
        }
        extreme = up ? std::max(extreme, level) : std::min(extreme, level);
    }
    return peaks;
}
