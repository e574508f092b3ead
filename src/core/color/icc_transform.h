#pragma once

#include <QByteArray>
#include <QImage>
#include <QPointF>
#include <QString>
#include <memory>

#include "core/base/status.h"

constexpr qint64 kLargestProfile = 64 << 20;  // in bytes; real ones have a few megabytes

// The four letters by which profiles name colour spaces, tags and makers.
QString SignText(quint32 sign);

// A colour profile held open by Little CMS; copies share it.
class IccProfile {
  public:
    IccProfile() = default;  // no profile

    // Invalid when the file or the bytes are no profile.
    static IccProfile FromFile(const QString& path);
    static IccProfile FromMemory(const QByteArray& bytes);

    static IccProfile Srgb();
    // An RGB space by its white, its three primaries (chromaticities x, y) and one gamma.
    static IccProfile Rgb(QPointF white, QPointF red, QPointF green, QPointF blue, double gamma);

    bool IsValid() const { return m_handle != nullptr; }
    QString ColorSpace() const;  // of its data: "RGB", "CMYK", "GRAY" …
    QString Name() const;        // as it calls itself
    QByteArray Bytes() const;    // as it is written into files
    void* Handle() const { return m_handle.get(); }

  private:
    explicit IccProfile(void* handle);
    std::shared_ptr<void> m_handle;
};

// Colours from one profile to another. Pixels of RGB are those of every picture and keep their alpha; pixels
// of CMYK hold C, M, Y, K in the places of B, G, R, A.
class CIccTransform {
  public:
    CIccTransform() = default;  // empty: leaves pixels as they are

    // Fails when a profile is missing, is neither RGB nor CMYK, or the two do not go together.
    // The intent is Little CMS's number, 0 … 3.
    static Result<CIccTransform> Create(const IccProfile& from, const IccProfile& to, int intent);

    bool IsValid() const { return m_transform != nullptr; }

    // A row of pixels; `to` may be `from`. May run on several threads at once.
    void ApplyToRow(const QRgb* from, QRgb* to, int count) const;
    void ApplyTo(QImage& picture) const;

  private:
    std::shared_ptr<void> m_transform;
};

// A converted picture, and what the user should know when a profile could not be used and a built-in one took
// its place (else empty).
struct ConvertedPicture {
    QImage picture;
    QString notice;
};

// Separates a picture into print colours (C, M, Y, K in the places of B, G, R, A): of the profiles' answer
// and the house's own ink tables the larger C, M and Y and the smaller K. Transparent places are paper.
ConvertedPicture ConvertToCmykImage(const QImage& source, const IccProfile& input, const IccProfile& output,
                                    int intent);

// The way back, for pictures that are read: C, M, Y, K become an opaque picture in sRGB.
ConvertedPicture ConvertFromCmykImage(const QImage& source, const IccProfile& input, int intent);

// Converts a picture from sRGB to another RGB profile. On failure it stays as it is, in sRGB.
Status ApplyProfile(QImage& picture, const IccProfile& profile, int intent);
