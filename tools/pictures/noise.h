#pragma once

#include <cmath>
#include <cstdint>
#include <numbers>

// Noise over the unit square that goes on without a seam at its edges.

constexpr double kTurn = 2 * std::numbers::pi;

inline int Wrap(int value, int count) {
    const int rest = value % count;
    return rest < 0 ? rest + count : rest;
}

inline double Mix(double a, double b, double t) {
    return a + (b - a) * t;
}

// 0 below `low`, 1 above `high`, a soft step between them.
inline double Step(double low, double high, double value) {
    const double t = std::fmin(1, std::fmax(0, (value - low) / (high - low)));
    return t * t * (3 - 2 * t);
}

// 0 … 1, always the same for the same place.
inline double Chance(int x, int y, uint32_t seed) {
    uint32_t h =
        seed * 0x9e3779b9u + static_cast<uint32_t>(x) * 0x85ebca6bu + static_cast<uint32_t>(y) * 0xc2b2ae35u;
    h = (h ^ (h >> 15)) * 0x2c1b3c6du;
    h = (h ^ (h >> 12)) * 0x297a2d39u;
    h ^= h >> 15;
    return (h >> 8) / double(1 << 24);
}

// Smooth hills and valleys, -1 … 1, on a grid of `across` by `down`.
inline double Noise(double u, double v, int across, int down, uint32_t seed) {
    const double x = u * across, y = v * down;
    const int left = static_cast<int>(std::floor(x)), top = static_cast<int>(std::floor(y));
    const double fx = x - left, fy = y - top;
    const auto slope = [&](int dx, int dy) {
        const double angle = kTurn * Chance(Wrap(left + dx, across), Wrap(top + dy, down), seed);
        return std::cos(angle) * (fx - dx) + std::sin(angle) * (fy - dy);
    };
    const auto ease = [](double t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const double upper = Mix(slope(0, 0), slope(1, 0), ease(fx));
    const double lower = Mix(slope(0, 1), slope(1, 1), ease(fx));
    return Mix(upper, lower, ease(fy)) * 1.4;
}

// The same with finer and finer hills on top.
inline double Fractal(double u, double v, int across, int down, int octaves, uint32_t seed) {
    double sum = 0, height = 1, heights = 0;
    for (int i = 0; i < octaves; ++i, height /= 2, across *= 2, down *= 2) {
        sum += Noise(u, v, across, down, seed + i) * height;
        heights += height;
    }
    return sum / heights * 1.3;
}

// Irregular cells, `count` along each side: how far the middle of the nearest cell is, how far the edge to
// its neighbour, and a value 0 … 1 of its own.
struct Cell {
    double middle;
    double edge;
    double own;
};

inline Cell CellAt(double u, double v, int count, uint32_t seed) {
    const double x = u * count, y = v * count;
    const int column = static_cast<int>(std::floor(x)), row = static_cast<int>(std::floor(y));
    double nearest = 9, second = 9, own = 0;
    for (int r = row - 2; r <= row + 2; ++r) {
        for (int c = column - 2; c <= column + 2; ++c) {
            const int cx = Wrap(c, count), cy = Wrap(r, count);
            const double d = std::hypot(c + Chance(cx, cy, seed) - x, r + Chance(cx, cy, seed + 1) - y);
            if (d < nearest) {
                second = nearest;
                nearest = d;
                own = Chance(cx, cy, seed + 2);
            } else if (d < second) {
                second = d;
            }
        }
    }
    return {nearest, second - nearest, own};
}
