/*
 * Opens colour profiles with Little CMS, builds transforms between them and sends pictures through
 * these. A profile that cannot be opened becomes an invalid IccProfile, whose ColorSpace is empty,
 * so the conversions treat missing and unsuitable profiles alike. CIccTransform::Create joins two
 * profiles, and ApplyToRow does the work for one row. The conversions to and from CMYK fall back
 * on built-in means, whereas ApplyProfile reports a failure and leaves the picture alone.
 */
#include "core/color/icc_transform.h"

#include <lcms2.h>

#include <algorithm>
#include <vector>

#include "core/base/safe_file.h"
#include "core/color/profiles.h"
#include "core/color/pun_color.h"
#include "core/picture/paint.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Both layouts take four bytes, the size of a QRgb, so rows of either kind fit into a picture and
// can be converted in place. 0 means that pictures cannot hold such colours.
cmsUInt32Number PixelsOf(const IccProfile& profile) {
    switch (cmsGetColorSpace(profile.Handle())) {
        case cmsSigRgbData:
            return TYPE_BGRA_8;
        case cmsSigCmykData:
            return TYPE_CMYK_8;
        default:
            return 0;
    }
}

}  // namespace

QString SignText(quint32 sign) {
    QString text;
    for (int shift = 24; shift >= 0; shift -= 8) {
        const char letter = static_cast<char>(sign >> shift);
        if (letter >= ' ' && letter <= '~') text += QLatin1Char(letter);
    }
    // Signatures are padded with spaces: "RGB " becomes "RGB", which the comparisons of ColorSpace
    // rely on.
    return text.trimmed();
}

IccProfile::IccProfile(void* handle) {
    // The last copy closes the profile. A null handle must not be passed to reset, since a
    // shared_ptr given a deleter calls it even for null.
    if (handle) m_handle.reset(handle, [](void* open) { cmsCloseProfile(open); });
}

IccProfile IccProfile::FromFile(const QString& path) {
    // Through memory: Little CMS would read names of files in the encoding of the system.
    const Result<QByteArray> bytes = ReadWhole(path, kLargestProfile);
    return bytes ? FromMemory(*bytes) : IccProfile();
}

IccProfile IccProfile::FromMemory(const QByteArray& bytes) {
    return bytes.isEmpty() ? IccProfile()
                           : IccProfile(cmsOpenProfileFromMem(bytes.constData(), bytes.size()));
}

IccProfile IccProfile::Srgb() {
    return IccProfile(cmsCreate_sRGBProfile());
}

IccProfile IccProfile::Rgb(QPointF white, QPointF red, QPointF green, QPointF blue, double gamma) {
    const cmsCIExyY whitePoint = {white.x(), white.y(), 1};
    const cmsCIExyYTRIPLE primaries = {
        {red.x(), red.y(), 1}, {green.x(), green.y(), 1}, {blue.x(), blue.y(), 1}};
    cmsToneCurve* curve = cmsBuildGamma(nullptr, gamma);
    if (!curve) return {};
    cmsToneCurve* const curves[] = {curve, curve, curve};
    IccProfile profile(cmsCreateRGBProfile(&whitePoint, &primaries, curves));
    // The profile keeps its own copies of the curve, so this one is freed whether or not the
    // profile was made.
    cmsFreeToneCurve(curve);
    return profile;
}

QString IccProfile::ColorSpace() const {
    return IsValid() ? SignText(cmsGetColorSpace(Handle())) : QString();
}

QString IccProfile::Name() const {
    if (!IsValid()) return {};
    // Asked twice: without a buffer for the size in bytes, then for the text. The extra element
    // keeps the text terminated even when the size is 0.
    const cmsUInt32Number size = cmsGetProfileInfo(Handle(), cmsInfoDescription, "zh", "CN", nullptr, 0);
    std::vector<wchar_t> text(size / sizeof(wchar_t) + 1, L'\0');
    cmsGetProfileInfo(Handle(), cmsInfoDescription, "zh", "CN", text.data(), size);
    return QString::fromWCharArray(text.data()).trimmed();
}

QByteArray IccProfile::Bytes() const {
    cmsUInt32Number size = 0;
    // The first call, without a buffer, only finds out the size.
    if (!IsValid() || !cmsSaveProfileToMem(Handle(), nullptr, &size)) return {};
    QByteArray bytes(size, '\0');
    return cmsSaveProfileToMem(Handle(), bytes.data(), &size) ? bytes : QByteArray();
}

Result<CIccTransform> CIccTransform::Create(const IccProfile& from, const IccProfile& to, int intent) {
    if (!from.IsValid() || !to.IsValid()) return Status::Failed(u"颜色配置文件缺失或无法读取"_s);
    const cmsUInt32Number fromPixels = PixelsOf(from);
    const cmsUInt32Number toPixels = PixelsOf(to);
    if (!fromPixels || !toPixels)
        return Status::Failed(
            u"颜色配置文件的颜色空间（%1）不适用"_s.arg((fromPixels ? to : from).ColorSpace()));
    CIccTransform made;
    // Alpha can only be copied where both sides have one; in a CMYK pixel the fourth byte is
    // black.
    const cmsUInt32Number flags = fromPixels == toPixels ? cmsFLAGS_COPY_ALPHA : 0;
    if (void* transform = cmsCreateTransform(from.Handle(), fromPixels, to.Handle(), toPixels,
                                             std::clamp(intent, 0, 3), flags))
        made.m_transform.reset(transform, [](void* open) { cmsDeleteTransform(open); });
    else
        return Status::Failed(u"无法用颜色配置文件“%1”进行转换"_s.arg(to.Name()));
    return made;
}

void CIccTransform::ApplyToRow(const QRgb* from, QRgb* to, int count) const {
    // An empty transform still has to fill `to`, unless that is the same row.
    if (m_transform)
        cmsDoTransform(m_transform.get(), from, to, count);
    else if (from != to)
        std::copy_n(from, count, to);
}

void CIccTransform::ApplyTo(QImage& picture) const {
    if (!m_transform) return;
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) { ApplyToRow(rows[y], rows[y], rows.Width()); });
}

ConvertedPicture ConvertToCmykImage(const QImage& source, const IccProfile& input, const IccProfile& output,
                                    int intent) {
    ConvertedPicture made;
    // An input that is not RGB is replaced by sRGB; an output that is not CMYK leaves the
    // transform empty, and the ink tables then work alone.
    const bool ownInput = input.ColorSpace() != u"RGB"_s;
    const bool ownOutput = output.ColorSpace() != u"CMYK"_s;
    if (ownInput) made.notice = u"RGB 配置文件缺失或不是 RGB 颜色空间，已改用内置的 sRGB。"_s;
    if (ownOutput) made.notice += u"CMYK 配置文件缺失或不是 CMYK 颜色空间，已改用内置的颜色表。"_s;
    CIccTransform transform;
    if (!ownOutput) {
        if (const auto wanted = CIccTransform::Create(ownInput ? IccProfile::Srgb() : input, output, intent))
            transform = *wanted;
        else
            made.notice += wanted.Reason() + u"，已改用内置的颜色表。"_s;
    }
    made.picture = NewPicture(source.width(), source.height());
    if (made.picture.isNull()) return made;

    const PunColorTables& tables = PunColorTables::OfThisProgram();
    const ConstRows from = ReadRows(source);
    const Rows to = WriteRows(made.picture);
    const int width = source.width();
    ForEachBand(source.height(), [&](int first, int end) {
        // Each band has its own buffer, reused from row to row, so that bands do not write into
        // each other's colours.
        std::vector<QRgb> onPaper(width);
        for (int y = first; y < end; ++y) {
            // The flattened colours stay in their own row, because the tables need them after the
            // transform has filled to[y] with inks.
            std::transform(from[y], from[y] + width, onPaper.begin(), OnWhite);
            if (transform.IsValid()) transform.ApplyToRow(onPaper.data(), to[y], width);
            for (int x = 0; x < width; ++x) {
                const QRgb c = onPaper[x];
                const InkAmounts own = tables.At(qRed(c), qGreen(c), qBlue(c));
                const InkAmounts icc = transform.IsValid() ? InksOf(to[y][x]) : own;
                // With own inks C 200, K 40 and the profile's C 180, K 90, the pixel gets C 200, K
                // 40. Without a transform both sides are the same.
                to[y][x] = PixelOf({std::max(own.c, icc.c), std::max(own.m, icc.m), std::max(own.y, icc.y),
                                    std::min(own.k, icc.k)});
            }
        }
    });
    return made;
}

ConvertedPicture ConvertFromCmykImage(const QImage& source, const IccProfile& input, int intent) {
    ConvertedPicture made;
    IccProfile profile = input;
    if (profile.ColorSpace() != u"CMYK"_s) {
        made.notice = u"CMYK 配置文件缺失或不是 CMYK 颜色空间，已改用内置的配置文件。"_s;
        // This may fail as well; Create then refuses the invalid profile and the plain formula
        // below takes over.
        profile = IccProfile::FromFile(DefaultColorSettings().m_strCmykProfile);
    }
    const auto transform = CIccTransform::Create(profile, IccProfile::Srgb(), intent);
    made.picture = NewPicture(source.width(), source.height());
    if (made.picture.isNull()) return made;

    const ConstRows from = ReadRows(source);
    const Rows to = WriteRows(made.picture);
    ForEachRow(source.height(), [&](int y) {
        if (transform) transform->ApplyToRow(from[y], to[y], source.width());
        for (int x = 0; x < source.width(); ++x) {
            const InkAmounts ink = InksOf(from[y][x]);
            // Ink and black are both subtracted from white: 100 with black 50 leaves 105, and 200
            // with black 100 stops at 0.
            const auto light = [&ink](int amount) { return std::max(0, 255 - amount - ink.k); };
            // The transform supplies no alpha from CMYK, so the pixel is made opaque here.
            to[y][x] = transform ? to[y][x] | 0xff000000u : qRgb(light(ink.c), light(ink.m), light(ink.y));
        }
    });
    return made;
}

Status ApplyProfile(QImage& picture, const IccProfile& profile, int intent) {
    if (profile.ColorSpace() != u"RGB"_s)
        return Status::Failed(u"RGB 配置文件缺失或不是 RGB 颜色空间，图像保持 sRGB。"_s);
    // Everything that can fail comes before the first pixel is changed.
    const auto transform = CIccTransform::Create(IccProfile::Srgb(), profile, intent);
    if (!transform) return Status::Failed(transform.Reason() + u"，图像保持 sRGB。"_s);
    transform->ApplyTo(picture);
    return {};
}
