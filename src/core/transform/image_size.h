#pragma once

#include <QImage>
#include <QString>
#include <QStringList>
#include <array>

#include "core/base/status.h"

// The size and resolution that a picture is to get, as the user enters them. Pixels are whole; in other
// units fractions count. An entry that can't be is corrected, and the status says what was wrong with it.
class ImageSize {
  public:
    enum Side { Height, Width };
    enum Unit { Pixel, Inch, Centimetre, Millimetre, Point, Pica };
    static QStringList UnitNames();
    static QString NumberText(double number);

    explicit ImageSize(const QImage& picture);

    // As they are shown, to a hundredth.
    double Length(Side side) const;  // in the side's unit
    double Resolution() const;       // in the unit of resolutions
    QSize Pixels() const;

    Status SetLength(Side side, double length);
    // The size on paper stays, and the pixels follow.
    Status SetResolution(double resolution);

    // The picture with this size and resolution; null without memory.
    QImage Resampled(const QImage& picture) const;

    std::array<Unit, 2> units = {Pixel, Pixel};  // by side
    bool perCentimetre = false;                  // else the resolution is per inch
    bool tied = true;                            // to the proportions that the picture has

  private:
    double UnitToPixels(double value, Unit unit) const;
    double UnitFromPixels(double pixels, Unit unit) const;
    QString LengthText(Side side) const;
    void SetPixels(Side side, double pixels);
    bool Fits() const;
    Status ShrinkToLimit();

    std::array<double, 2> m_original;
    std::array<double, 2> m_pixels;
    double m_resolution;  // per inch
};
