#pragma once

#include <QImage>
#include <QString>
#include <array>
#include <cstdint>
#include <cstring>
#include <memory>
#include <vector>

#include "core/base/status.h"

class QFile;

// Ink for print, 0 … 255 (full ink).
struct InkAmounts {
    uint8_t c = 0;
    uint8_t m = 0;
    uint8_t y = 0;
    uint8_t k = 0;
    bool operator==(const InkAmounts&) const = default;
};

// Ink by formula: the grey part of a colour is printed with black alone.
InkAmounts InksWithFullBlack(int r, int g, int b);

// The ink tables that the build makes from a print profile: files 0.pun … 255.pun, one for each red. They are
// mapped, not read, and pages of colours that no picture has never take memory.
class PunColorTables {
  public:
    explicit PunColorTables(const QString& folder);
    ~PunColorTables();
    PunColorTables(const PunColorTables&) = delete;
    PunColorTables& operator=(const PunColorTables&) = delete;

    // Those of the running program.
    static const PunColorTables& OfThisProgram();

    // Names the files that are missing or too short. The formula then stands in for all colours: tables and
    // formula side by side would show as bands in a picture.
    const Status& GetStatus() const { return m_status; }

    InkAmounts At(int r, int g, int b) const {
        const uchar* table = m_tables[r];
        if (!table) return InksWithFullBlack(r, g, b);
        InkAmounts inks;
        std::memcpy(&inks, table + OffsetOf(g, b), sizeof inks);
        return inks;
    }

    // Where the files keep a colour: rows are 1025 bytes apart, and greens 1 and 2 share one.
    static constexpr int OffsetOf(int g, int b) { return (g > 1 ? g - 1 : g) * 1025 + b * 4; }
    static constexpr int kFileSize = 262144;

  private:
    std::array<const uchar*, 256> m_tables{};
    std::vector<std::unique_ptr<QFile>> m_files;
    Status m_status;
};

// The one answer to "how much ink does this colour take" (r, g, b 0 … 255). Loops over pictures take
// PunColorTables::OfThisProgram() once and ask it.
inline InkAmounts LookupPunColor(int r, int g, int b) {
    return PunColorTables::OfThisProgram().At(r, g, b);
}
inline InkAmounts LookupPunColor(QRgb color) {
    return LookupPunColor(qRed(color), qGreen(color), qBlue(color));
}

// Ink in a picture: cyan in the blue byte, magenta in green, yellow in red, black in alpha.
inline QRgb PixelOf(InkAmounts ink) {
    return qRgba(ink.y, ink.m, ink.c, ink.k);
}
inline InkAmounts InksOf(QRgb pixel) {
    const auto byte = [](int value) { return static_cast<uint8_t>(value); };
    return {byte(qBlue(pixel)), byte(qGreen(pixel)), byte(qRed(pixel)), byte(qAlpha(pixel))};
}

// Replaces every pixel by its ink.
void ApplyPunColorToImage(QImage& picture);
