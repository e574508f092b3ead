#pragma once

#include <QImage>

struct FIBITMAP;

struct FloatMeaning {
    bool sharesExponent = false;     // the three colours of a pixel were cut to eight bits under one exponent
    bool isAlphaAssociated = false;  // the colours were multiplied by it
    bool isLinear = false;           // also within 0 to 1 the colours are amounts of light, not levels
};

// The level in sRGB of an amount of light from 0 to 1.
int LevelOfLight(float light);

bool IsFloatBitmap(FIBITMAP* bitmap);

// The picture of a bitmap of floating-point numbers, with its alpha. Colours that all lie within 0 to 1 are
// scaled; a wider range is tone-mapped, and the file's profile holds no more. Null without memory.
QImage FromFloatBitmap(FIBITMAP* bitmap, const FloatMeaning& meaning, bool* isToneMapped = nullptr);
