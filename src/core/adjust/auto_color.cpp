#include "core/adjust/auto_color.h"

#include <algorithm>

#include "core/adjust/level_counts.h"
#include "core/adjust/levels.h"
#include "core/base/ini_file.h"
#include "core/base/work.h"

using namespace Qt::Literals::StringLiterals;

namespace {

const QString kSection = u"1"_s;
constexpr int kNearStrongest = 8;  // levels: more than noise sets the channels of a grey apart
constexpr int kSampledPixels = 1'000'000, kSampledRows = 200;

struct Span {
    int least;
    int most;
};

// Counting takes far longer than the correction, so of a large picture evenly spread rows are counted, unless
// they show too little of it.
PictureLevels SampleLevels(const QImage& picture) {
    const qint64 area = qint64(picture.width()) * picture.height();
    // Odd, so that lines in every other row are met as often as they occur.
    const int step =
        static_cast<int>(std::min<qint64>(area / kSampledPixels, picture.height() / kSampledRows)) | 1;
    if (step > 1) {
        const PictureLevels levels =
            PictureLevels::Of(QImage(picture.constBits(), picture.width(), picture.height() / step,
                                     picture.bytesPerLine() * step, picture.format()));
        if (levels.red.Total() >= kSampledPixels / 10) return levels;
    }
    return PictureLevels::Of(picture);
}

// The greys at which the clips cut.
Span ClipLimits(const AutoColorOptions& options) {
    constexpr int kFree = 10;  // per cent
    const int low = options.shadowClip, high = 100 - options.highlightClip;
    // Unless it is aligned, the middle of the whole range pulls both limits its way.
    const double shift = options.alignMidtones ? 0 : (50.0 - low) * 100 / (high - low) - 50;
    const double dark = low + shift - kFree, light = high + shift + kFree;
    return {ClampToByte((dark < 0 ? 1 : std::min(dark, 99.0)) * 255 / 100),
            ClampToByte(std::clamp(light, 1.0, 100.0) * 255 / 100)};
}

ChannelLevels LevelsOf(const AutoColorOptions& options, int (*part)(QRgb)) {
    if (options.method == AutoColorOptions::kStrongestChannel &&
        part(options.highlight) < StrongestChannel(options.highlight) - kNearStrongest)
        return {};
    const Span clip = ClipLimits(options);
    const bool alike = options.method == AutoColorOptions::kAllAlike;
    const int dark = alike ? std::max(clip.least, WeakestChannel(options.shadow)) : part(options.shadow);
    const int light = alike ? StrongestChannel(options.highlight) : part(options.highlight);
    const double black = clip.least + dark + part(options.shadowTarget);
    const double white = std::min({clip.most, light, part(options.highlightTarget)});
    const double gain = part(options.midtone) / 128.0;
    // A channel without a spread between its limits has nothing to stretch.
    return black < white ? ChannelLevels{.black = black, .white = white, .gain = gain}
                         : ChannelLevels{.gain = gain};
}

// Calls `number(key, value, most)` for all that is stored, in the order of the file.
template <class Number>
void ForEachKey(AutoColorOptions& options, Number number) {
    const auto color = [&](const QString& name, QRgb& value) {
        int red = qRed(value), green = qGreen(value), blue = qBlue(value);
        number(name + u"RGBR"_s, red, 255);
        number(name + u"RGBG"_s, green, 255);
        number(name + u"RGBB"_s, blue, 255);
        value = qRgb(red, green, blue);
    };
    int align = options.alignMidtones;
    number(u"计算方法"_s, options.method, AutoColorOptions::kDarkAndLight);
    number(u"对齐中间调"_s, align, 1);
    color(u"阴影"_s, options.shadow);
    number(u"阴影裁剪率"_s, options.shadowClip, 100);
    color(u"中间调"_s, options.midtone);
    color(u"高光"_s, options.highlight);
    number(u"高光裁剪率"_s, options.highlightClip, 100);
    options.alignMidtones = align != 0;
}

}  // namespace

void AutoColorOptions::FindExtremes(const QImage& picture) {
    const PictureLevels levels = SampleLevels(picture);
    const qint64 visible = levels.red.Total(), few = visible / 1000;
    if (visible == 0) return;
    shadow = qRgb(levels.red.Lowest(few), levels.green.Lowest(few), levels.blue.Lowest(few));
    highlight = qRgb(levels.red.Highest(few), levels.green.Highest(few), levels.blue.Highest(few));
}

AutoColorOptions AutoColorOptions::LoadSettings(const QString& path) {
    const CIniFile file(path);
    AutoColorOptions options;
    ForEachKey(options, [&](const QString& key, int& value, int most) {
        const int read = file.GetInt(kSection, key, value);
        if (read >= 0 && read <= most) value = read;
    });
    return options;
}

Status AutoColorOptions::SaveSettings(const QString& path) const {
    QList<CIniFile::Entry> entries;
    AutoColorOptions options = *this;
    ForEachKey(options, [&](const QString& key, int value, int) {
        entries.append({kSection, key, QString::number(value)});
    });
    return CIniFile(path).Write(entries);
}

void AutoColorCorrect(QImage& picture, AutoColorOptions options) {
    if (options.shadowClip + options.highlightClip >= 100) return;
    ExpectPasses(2);
    options.FindExtremes(picture);
    LevelsOptions levels;
    levels.red = LevelsOf(options, qRed);
    levels.green = LevelsOf(options, qGreen);
    levels.blue = LevelsOf(options, qBlue);
    ApplyLevels(picture, levels);
}
