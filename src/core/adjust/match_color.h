#pragma once

#include <QImage>

// As made, nothing changes.
struct MatchColorOptions {
    int luminance = 0;   // -100 … 100
    int intensity = 0;   // -100 … 100: the contrast
    QImage source = {};  // whose hues the picture takes; may be null
    bool neutralize = false;
    QRgb tint = 0;  // what it moves towards then,
    int fade = 50;  // by so many of 255 parts
};

void MatchColor(QImage& picture, const MatchColorOptions& options);
