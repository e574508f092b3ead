#pragma once

#include <QImage>
#include <QPoint>
#include <QString>
#include <vector>

class Random;

// Every blend mode has one row here: what the user reads and the formula that runs. All mode lists of the
// program are selections of these rows, so that the label that is picked decides what happens.
enum class Blend {
    Normal,
    Dissolve,
    Darken,
    Multiply,
    ColorBurn,
    LinearBurn,
    DarkerColor,
    MixBurn,
    Lighten,
    Screen,
    ColorDodge,   // "颜色减淡": the sum of the channels
    LinearDodge,  // "线性减淡": the dodge formula
    LighterColor,
    MixLighten,
    Overlay,
    SoftLight,
    HardLight,
    VividLight,
    LinearLight,
    PinLight,
    HardMix,
    Add,
    Subtract,
    Difference,
    Exclusion,
    Divide,
    Hue,
    Saturation,
    Luminosity,
    Color,   // hue and saturation together
    Behind,  // these two work on the alpha, which is the business of whoever offers them
    Erase,
    None,      // leaves the lower colour
    Separator  // the row "------------" of a list; never stays chosen
};

QString BlendLabel(Blend mode);

// The lists that tools, pages and dialogs show. Row numbers are what option values hold.
enum class ModeList {
    Pixel,         // 30 rows: everything that lays colour pixel by pixel
    PixelShort,    // its first 27 rows, without the exchanges
    WithDissolve,  // 31 rows: gradients and layers
    Apply,         // 34 rows: calculations between pictures
    Shape          // 30 rows: shapes that are merged
};
const std::vector<Blend>& ModesOf(ModeList list);
// What a row shows: the mode's label, but for some rows of the lists for calculations and shapes.
QString BlendLabel(ModeList list, int row);
// The mode of a row; a separator gives the mode below it, a row that does not exist gives Normal.
Blend ModeAt(ModeList list, int row);

// One colour over another. `t` fades the result back to `lower`, wholly at 255; the alpha of `lower`
// stays. Normal mixes the two colours; Dissolve and the two mixed modes, which need a picture, do the same.
QRgb BlendColor(Blend mode, QRgb upper, QRgb lower, int t);

// The same by the row of ModeList::Pixel; rows without a formula (0 and the separators) return `lower`.
QRgb BlendPixel(int row, QRgb upper, QRgb lower, int t);

// How one picture is laid on another.
struct BlendPlacement {
    int t = 0;         // share of the lower picture, 0 … 255
    QPoint offset;     // where the lower picture's top-left corner lies in the upper picture
    int upperLow = 0;  // only upper pixels whose largest channel lies in this range
    int upperHigh = 255;
    int lowerLow = 0;  // and lower ones in this
    int lowerHigh = 255;
    bool writeToLower = true;  // else the result goes into the upper picture
    int scatter = 3;           // Dissolve: side of the square that a pixel may come from, at least 3
};

// Lays the whole upper picture on the lower one. The picture that is written keeps its alpha; points where
// either picture is transparent stay as they are. `random` serves Dissolve alone.
void BlendImages(Blend mode, QImage& upper, QImage& lower, const BlendPlacement& placement, Random& random);

// Blends one layer's picture into another's, their bottom left corners on one another. The layer modes are
// numbered 0 … 33, with gaps that change nothing. The opacity is in per cent.
void BlendLayerByModeNumber(int number, QImage& upper, QImage& lower, double opacity, Random& random);
