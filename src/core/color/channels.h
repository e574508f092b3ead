#pragma once

#include <QImage>
#include <QString>
#include <QStringList>

// The colour mode of a layer. Its pixels are R, G, B and A in every mode; the mode decides which channels are
// shown for them.
enum class ColorMode { Gray, Duotone, Rgb, Cmyk, Multichannel };
constexpr int kColorModeCount = 5;

struct ColorModeInfo {
    ColorMode mode;
    QString label;         // in the list of modes
    QString hint;          // for the status bar
    QString step;          // name of the history step that changes to the mode
    QStringList channels;  // the composite first, then the colour channels
};

const ColorModeInfo& InfoOf(ColorMode mode);

// Names of the channel rows of a mode: "RGB", "R", "G", "B".
inline const QStringList& ChannelNames(ColorMode mode) {
    return InfoOf(mode).channels;
}

// Whether the channels of a mode are inks.
inline bool IsInkMode(ColorMode mode) {
    return mode == ColorMode::Cmyk || mode == ColorMode::Multichannel;
}

// What a channel row shows: the picture itself for row 0, else the channel in its own colour (light on black,
// ink on white) with the alpha of the picture. Null for a row that the mode does not have.
QImage ChannelPicture(const QImage& composite, ColorMode mode, int row);

// Brings a channel picture that was edited back into the composite it was made from. Pixels that are still as
// ChannelPicture made them, and every alpha, stay. False when the row is no colour channel of the mode, or
// the sizes differ.
bool MergeChannel(QImage& composite, ColorMode mode, int row, const QImage& edited);
