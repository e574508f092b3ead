/*
 * Puts the header and tags of an ICC profile into Chinese words, and tries out whether a profile
 * can be worked with at all. Both public functions end in DetailsOf, one to hand its rows to the
 * caller, the other only to have the tags parsed once. The trial goes from cheap to costly:
 * validity and size, then the tags read under a memory budget, then DetailsOf without that budget,
 * and last a transform to sRGB. kKnownTags serves both paths, naming the tags for display and
 * choosing those that the budgeted pass reads.
 */
#include "core/color/profile_details.h"

#include <lcms2.h>
#include <lcms2_plugin.h>

#include <QDateTime>
#include <QFileInfo>
#include <algorithm>
#include <cstdlib>
#include <vector>

#include "core/color/icc_transform.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A class outside the seven known ones is shown by its signature, so the row still says something.
QString ClassText(cmsProfileClassSignature profileClass) {
    switch (profileClass) {
        case cmsSigInputClass:
            return u"输入设备"_s;
        case cmsSigDisplayClass:
            return u"显示设备"_s;
        case cmsSigOutputClass:
            return u"输出设备"_s;
        case cmsSigLinkClass:
            return u"设备链接"_s;
        case cmsSigAbstractClass:
            return u"抽象"_s;
        case cmsSigColorSpaceClass:
            return u"颜色空间转换"_s;
        case cmsSigNamedColorClass:
            return u"命名颜色"_s;
        default:
            return SignText(profileClass);
    }
}

QString XyzText(const cmsCIEXYZ& c) {
    return u"X %1  Y %2  Z %3"_s.arg(c.X, 0, 'f', 4).arg(c.Y, 0, 'f', 4).arg(c.Z, 0, 'f', 4);
}

// How the value behind a tag is read; Little CMS decides it by the tag's name.
enum class TagKind { Text, Xyz, Curve, Table, Sign, Time, Other };
// The kind must match the type that Little CMS returns for the sign, because TagText casts an
// untyped pointer by it. A wrong kind compiles and then reads foreign memory.
struct KnownTag {
    cmsTagSignature sign;
    TagKind kind;
    const char16_t* name;
};
// Tags marked Other get their name from here but no value in words; DetailsOf shows their size
// instead.
constexpr KnownTag kKnownTags[] = {
    {cmsSigProfileDescriptionTag, TagKind::Text, u"描述"},
    {cmsSigCopyrightTag, TagKind::Text, u"版权"},
    {cmsSigDeviceMfgDescTag, TagKind::Text, u"设备制造商"},
    {cmsSigDeviceModelDescTag, TagKind::Text, u"设备型号"},
    {cmsSigViewingCondDescTag, TagKind::Text, u"观察条件说明"},
    {cmsSigCharTargetTag, TagKind::Text, u"特性数据"},
    {cmsSigMediaWhitePointTag, TagKind::Xyz, u"介质白点"},
    {cmsSigMediaBlackPointTag, TagKind::Xyz, u"介质黑点"},
    {cmsSigLuminanceTag, TagKind::Xyz, u"亮度"},
    {cmsSigRedColorantTag, TagKind::Xyz, u"红原色"},
    {cmsSigGreenColorantTag, TagKind::Xyz, u"绿原色"},
    {cmsSigBlueColorantTag, TagKind::Xyz, u"蓝原色"},
    {cmsSigRedTRCTag, TagKind::Curve, u"红色调曲线"},
    {cmsSigGreenTRCTag, TagKind::Curve, u"绿色调曲线"},
    {cmsSigBlueTRCTag, TagKind::Curve, u"蓝色调曲线"},
    {cmsSigGrayTRCTag, TagKind::Curve, u"灰色调曲线"},
    {cmsSigAToB0Tag, TagKind::Table, u"设备到连接空间（可感知）"},
    {cmsSigAToB1Tag, TagKind::Table, u"设备到连接空间（相对比色）"},
    {cmsSigAToB2Tag, TagKind::Table, u"设备到连接空间（饱和度）"},
    {cmsSigBToA0Tag, TagKind::Table, u"连接空间到设备（可感知）"},
    {cmsSigBToA1Tag, TagKind::Table, u"连接空间到设备（相对比色）"},
    {cmsSigBToA2Tag, TagKind::Table, u"连接空间到设备（饱和度）"},
    {cmsSigGamutTag, TagKind::Table, u"色域"},
    {cmsSigTechnologyTag, TagKind::Sign, u"技术"},
    {cmsSigCalibrationDateTimeTag, TagKind::Time, u"校准时间"},
    {cmsSigChromaticAdaptationTag, TagKind::Other, u"色适应矩阵"},
    {cmsSigChromaticityTag, TagKind::Other, u"原色色度"},
    {cmsSigMeasurementTag, TagKind::Other, u"测量条件"},
    {cmsSigViewingConditionsTag, TagKind::Other, u"观察条件"},
    {cmsSigNamedColor2Tag, TagKind::Other, u"命名颜色"},
    {cmsSigVcgtTag, TagKind::Other, u"显卡校准曲线"},
    {cmsSigMetaTag, TagKind::Other, u"附加信息"},
};

// tm counts years from 1900 and months from 0, so tm_year 124 with tm_mon 0 is January 2024. A
// zeroed tm has day 0, which is no valid date, and gives 未注明.
QString TimeText(const tm& time) {
    const QDateTime moment(QDate(time.tm_year + 1900, time.tm_mon + 1, time.tm_mday),
                           QTime(time.tm_hour, time.tm_min, time.tm_sec));
    return moment.isValid() ? moment.toString(u"yyyy-MM-dd HH:mm:ss"_s) : u"未注明"_s;
}

// The value of a tag in words; empty when it has none that can be said in a line.
QString TagText(cmsHPROFILE profile, const KnownTag& tag) {
    if (tag.kind == TagKind::Other) return {};
    // The value belongs to the profile and must not be freed here. It is null when the tag is
    // absent or can't be parsed.
    const void* value = cmsReadTag(profile, tag.sign);
    if (!value) return {};
    switch (tag.kind) {
        case TagKind::Text: {
            const auto* text = static_cast<const cmsMLU*>(value);
            // Without a buffer the call returns the bytes needed, terminator included. With a
            // two-byte wchar_t "sRGB" takes 10 bytes, so the vector gets 10 / 2 + 1 = 6 letters;
            // the spare one keeps it terminated even when the size is 0.
            const cmsUInt32Number size = cmsMLUgetWide(text, "zh", "CN", nullptr, 0);
            std::vector<wchar_t> letters(size / sizeof(wchar_t) + 1, L'\0');
            cmsMLUgetWide(text, "zh", "CN", letters.data(), size);
            // Line breaks and runs of blanks become single spaces, so that the text fits a row.
            // Text of blanks alone becomes empty, and the caller then shows the size.
            return QString::fromWCharArray(letters.data()).simplified();
        }
        case TagKind::Xyz:
            return XyzText(*static_cast<const cmsCIEXYZ*>(value));
        case TagKind::Curve: {
            const auto* curve = static_cast<const cmsToneCurve*>(value);
            if (cmsIsToneCurveLinear(curve)) return u"线性"_s;
            // The estimate is negative when the curve strays too far from a single power; such a
            // curve is only called 曲线. A pure power of 2.2 reads "Gamma 2.20".
            const double gamma = cmsEstimateGamma(curve, 0.01);
            return gamma > 0 ? u"Gamma %1"_s.arg(gamma, 0, 'f', 2) : u"曲线"_s;
        }
        case TagKind::Table: {
            const auto* table = static_cast<const cmsPipeline*>(value);
            return u"查找表，%1 → %2 通道"_s.arg(cmsPipelineInputChannels(table))
                .arg(cmsPipelineOutputChannels(table));
        }
        case TagKind::Sign:
            return SignText(*static_cast<const cmsUInt32Number*>(value));
        case TagKind::Time:
            return TimeText(*static_cast<const tm*>(value));
        case TagKind::Other:
            break;
    }
    return {};
}

// The L in %L1 groups the digits as the default locale does: 3144 becomes 3,144 where commas are
// used.
QString SizeText(qint64 bytes) {
    return u"%L1 字节"_s.arg(bytes);
}

// Expects a valid profile, which both callers check first. The byte count is only displayed.
ProfileDetails DetailsOf(const IccProfile& profile, qint64 bytes) {
    const cmsHPROFILE handle = profile.Handle();
    // In the order of the intent numbers 0 to 3. The header may hold a larger number, hence the
    // bounds check where the array is used.
    static const QString intents[] = {u"可感知"_s, u"相对比色"_s, u"饱和度"_s, u"绝对比色"_s};
    const cmsUInt32Number intent = cmsGetHeaderRenderingIntent(handle);
    tm created{};
    cmsGetHeaderCreationDateTime(handle, &created);

    ProfileDetails details;
    details.name = profile.Name();
    details.header = {
        {u"文件大小"_s, SizeText(bytes)},
        {u"版本"_s, QString::number(cmsGetProfileVersion(handle), 'f', 1)},
        {u"类别"_s, ClassText(cmsGetDeviceClass(handle))},
        {u"颜色空间"_s, profile.ColorSpace()},
        {u"连接空间"_s, SignText(cmsGetPCS(handle))},
        {u"渲染意图"_s, intent < 4 ? intents[intent] : u"未知"_s},
        {u"创建时间"_s, TimeText(created)},
        {u"制造商"_s, SignText(cmsGetHeaderManufacturer(handle))},
        {u"型号"_s, SignText(cmsGetHeaderModel(handle))},
    };
    // Header fields without a value are dropped, whereas tags below always get a row.
    details.header.removeIf([](const ProfileField& field) { return field.value.isEmpty(); });

    for (int i = 0; i < cmsGetTagCount(handle); ++i) {
        const cmsTagSignature sign = cmsGetTagSignature(handle, i);
        const auto* known = std::find_if(std::begin(kKnownTags), std::end(kKnownTags),
                                         [sign](const KnownTag& tag) { return tag.sign == sign; });
        // With no buffer this only asks for the length, which stands in wherever the tag has no
        // words: an unknown sign, the kind Other, or a value that is empty or unreadable.
        const qint64 size = cmsReadRawTag(handle, sign, nullptr, 0);
        const bool named = known != std::end(kKnownTags);
        QString value = named ? TagText(handle, *known) : QString();
        if (value.isEmpty()) value = SizeText(size);
        details.tags << ProfileField{named ? QString::fromUtf16(known->name) : SignText(sign), value};
    }
    return details;
}

// Little CMS believes the counts in a tag: it takes and clears up to 512 MB before it sees that the bytes for
// them are missing, each time that the tag is asked for.
bool TagsFitTheirBytes(const QByteArray& bytes) {
    // The library also asks for memory before its context is ready, so the count can't lie in there.
    thread_local qint64 left;
    // A budget for all requests together; freeing gives nothing back. A profile of 1 MB may ask
    // for 8 + 16 = 24 MB in total.
    left = (8 << 20) + 16 * bytes.size();
    // Little CMS takes plain function pointers, so the lambdas can't capture, and the count has to
    // be static. A refused request is still subtracted: with 100 left, asking for 150 leaves -50,
    // and everything after it is refused too.
    cmsPluginMemHandler counting{
        .base = {cmsPluginMagicNumber, 2000, cmsPluginMemHandlerSig, nullptr},
        .MallocPtr = [](cmsContext,
                        cmsUInt32Number size) { return (left -= size) < 0 ? nullptr : std::malloc(size); },
        .FreePtr = [](cmsContext, void* memory) { std::free(memory); },
        .ReallocPtr =
            [](cmsContext, void* memory, cmsUInt32Number size) {
                // Charges the whole new size, not just the growth. On refusal the old block stays
                // valid, as with a failed realloc.
                return (left -= size) < 0 ? nullptr : std::realloc(memory, size);
            }};
    const cmsContext context = cmsCreateContext(&counting, nullptr);
    if (!context) return false;
    if (const cmsHPROFILE profile = cmsOpenProfileFromMemTHR(context, bytes.constData(), bytes.size())) {
        // Reads the same kinds that TagText reads. Results are ignored, since a missing tag is no
        // fault; only the budget matters here.
        for (const KnownTag& tag : kKnownTags)
            if (tag.kind != TagKind::Other) cmsReadTag(profile, tag.sign);
        // The profile has to go before its context, whose handlers free its memory.
        cmsCloseProfile(profile);
    }
    cmsDeleteContext(context);
    // The count never rises, so a negative one shows that some request was refused. Bytes that
    // merely fail to open pass here; the caller tests validity itself.
    return left >= 0;
}

}  // namespace

Result<ProfileDetails> ReadProfileDetails(const QString& path) {
    const IccProfile profile = IccProfile::FromFile(path);
    if (!profile.IsValid()) return Status::Failed(u"无法读取颜色配置文件：%1"_s.arg(path));
    return DetailsOf(profile, QFileInfo(path).size());
}

bool IsSoundProfile(const QByteArray& bytes) {
    const IccProfile profile = IccProfile::FromMemory(bytes);
    // The order matters: DetailsOf below parses the tags without a budget, so TagsFitTheirBytes
    // must have agreed before.
    if (!profile.IsValid() || bytes.size() > kLargestProfile || !TagsFitTheirBytes(bytes)) return false;
    // The rows are thrown away; the call is made for the reading it does.
    DetailsOf(profile, bytes.size());
    // Profiles of other colour spaces, such as GRAY, pass without the trial transform.
    const bool isConverted = profile.ColorSpace() == u"RGB"_s || profile.ColorSpace() == u"CMYK"_s;
    return !isConverted || CIccTransform::Create(profile, IccProfile::Srgb(), INTENT_PERCEPTUAL).Ok();
}
