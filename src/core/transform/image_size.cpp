/*
 * Holds both sides as fractional pixels and the resolution per inch, and works out the other units
 * from these whenever a value is shown or entered. A setter stores the entry first, then checks
 * the whole pixels that would come of it; if they break a limit, it corrects what is stored before
 * it returns the failed status.
 */
#include "core/transform/image_size.h"

#include <QLocale>
#include <algorithm>
#include <cmath>

#include "core/picture/picture.h"
#include "core/transform/rescale.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr double kCentimetresPerInch = 2.54, kMetresPerInch = 0.0254;
constexpr int kLeastPixels = 2;

// Truncates, but not what a conversion there and back has left just short of a whole number.
double Whole(double value) {
    // 299.9999999 becomes 300, but 299.9 becomes 299.
    return std::floor(value + 1e-6);
}

double Hundredths(double value) {
    return std::round(value * 100) / 100;
}

ImageSize::Side Other(ImageSize::Side side) {
    return side == ImageSize::Height ? ImageSize::Width : ImageSize::Height;
}

}  // namespace

QStringList ImageSize::UnitNames() {
    return {u"像素"_s, u"英寸"_s, u"厘米"_s, u"毫米"_s, u"点"_s, u"派卡"_s};
}

QString ImageSize::NumberText(double number) {
    return QString::number(number, 'f', QLocale::FloatingPointShortest);
}

// m_pixels can copy m_original only because that one is declared first. At least 1 as resolution
// keeps later divisions from zero; 2835 dots per metre become 72 per inch.
ImageSize::ImageSize(const QImage& picture)
    : m_original{static_cast<double>(picture.height()), static_cast<double>(picture.width())},
      m_pixels(m_original),
      m_resolution(std::max(1.0, std::round(picture.dotsPerMeterX() * kMetresPerInch))) {}

double ImageSize::UnitToPixels(double value, Unit unit) const {
    // Indexed by Unit, so the order must follow that enum; the 0 for pixels is never divided by.
    // 5.08 centimetres at 300 per inch are 5.08 * 300 / 2.54 = 600 pixels.
    constexpr double kPerInch[] = {0, 1, kCentimetresPerInch, 25.4, 72, 6};
    return unit == Pixel ? value : value * m_resolution / kPerInch[unit];
}

double ImageSize::UnitFromPixels(double pixels, Unit unit) const {
    return pixels / UnitToPixels(1, unit);
}

double ImageSize::Length(Side side) const {
    const double length = UnitFromPixels(m_pixels[side], units[side]);
    return units[side] == Pixel ? Whole(length) : Hundredths(length);
}

QString ImageSize::LengthText(Side side) const {
    return NumberText(Length(side)) + UnitNames()[units[side]];
}

double ImageSize::Resolution() const {
    return Hundredths(perCentimetre ? m_resolution / kCentimetresPerInch : m_resolution);
}

QSize ImageSize::Pixels() const {
    return QSize(static_cast<int>(Whole(m_pixels[Width])), static_cast<int>(Whole(m_pixels[Height])));
}

bool ImageSize::Fits() const {
    return IsPictureSize(static_cast<qint64>(Whole(m_pixels[Width])),
                         static_cast<qint64>(Whole(m_pixels[Height])));
}

void ImageSize::SetPixels(Side side, double pixels) {
    m_pixels[side] = pixels;
    // Worked out from the original sides, not the current ones, so rounding does not add up over
    // many entries: 4000 by 3000 with its width set to 1000 gets a height of 750.
    if (tied) m_pixels[Other(side)] = std::max(1.0, m_original[Other(side)] * pixels / m_original[side]);
}

// Both sides alike.
Status ImageSize::ShrinkToLimit() {
    // The area grows with the square of the scale, hence the root; the stricter of the two limits
    // wins.
    const double scale = std::min(kMaxPictureSide / std::max(m_pixels[Height], m_pixels[Width]),
                                  std::sqrt(kMaxPictureArea / (m_pixels[Height] * m_pixels[Width])));
    for (double& pixels : m_pixels) pixels = std::max(1.0, Whole(pixels * scale));
    return Status::Failed(
        u"超出内存大小，最大长度为：%1最大宽度为:%2"_s.arg(LengthText(Height), LengthText(Width)));
}

Status ImageSize::SetLength(Side side, double length) {
    const double pixels = units[side] == Pixel ? Whole(length) : UnitToPixels(length, units[side]);
    const QString name = side == Height ? u"长度"_s : u"宽度"_s;
    // A side that is too small is stored as 2, while `pixels` keeps the entry for the check below.
    SetPixels(side, std::max<double>(kLeastPixels, pixels));
    if (Fits()) return pixels < kLeastPixels ? Status::Failed(name + u"实际值不能小于2"_s) : Status();
    if (tied) return ShrinkToLimit();
    // Untied, only the entered side gives way, to the most that the other one leaves it.
    m_pixels[side] =
        std::floor(std::min<double>(kMaxPictureSide, kMaxPictureArea / Whole(m_pixels[Other(side)])));
    return Status::Failed(u"最大%1不能超过%2"_s.arg(name, LengthText(side)));
}

Status ImageSize::SetResolution(double resolution) {
    const double before = m_resolution;
    m_resolution = std::max(1.0, resolution) * (perCentimetre ? kCentimetresPerInch : 1);
    // Fractions are kept, so a change there and back loses nothing: 1001 pixels at 300 per inch
    // are 240.24 at 72, and 1001 again at 300.
    for (double& pixels : m_pixels) pixels = pixels * m_resolution / before;
    if (Whole(std::min(m_pixels[Height], m_pixels[Width])) < kLeastPixels) {
        m_pixels = m_original;
        return Status::Failed(u"长度和宽度实际值不能小于2"_s);
    }
    return Fits() ? Status() : ShrinkToLimit();
}

QImage ImageSize::Resampled(const QImage& picture) const {
    QImage result = Rescale(picture, Pixels(), Resampling::CatmullRom);
    Detach(result);
    result.setDotsPerMeterX(qRound(m_resolution / kMetresPerInch));
    result.setDotsPerMeterY(qRound(m_resolution / kMetresPerInch));
    return result;
}
