/*
 * Connects the hue and saturation command to a modeless dialog. Rows binds the controls to the
 * fields of the struct, and Apply turns those fields into a tone for the whole picture or for one
 * colour channel.
 */
#include "core/adjust/tone.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CImageSbbDlg {
    enum { kWhole, kRed, kGreen, kBlue };

    int channel = kWhole;
    int hue = 0;
    int saturation = 0;
    int lightness = 0;

    void Rows(BoundForm& form) {
        form.List(u"编辑"_s, channel, {u"全图"_s, u"红色"_s, u"绿色"_s, u"蓝色"_s});
        form.Number(u"色相"_s, hue, -180, 180);
        form.Number(u"饱和度"_s, saturation, -100, 100);
        form.Number(u"明度"_s, lightness, -100, 100);
    }

    void Apply(QImage& picture) const {
        // The rows rest at 0 while the tone counts from 100, so a lightness of -30 becomes a
        // brightness of 70. Hue is passed on unshifted.
        const ChannelTone tone{.brightness = 100 + lightness, .hue = hue, .saturation = 100 + saturation};
        if (channel == kWhole)
            return ApplyToneAdjustments(
                picture, {.brightness = tone.brightness, .hue = hue, .saturation = tone.saturation});
        // The two channels that aren't chosen keep their default tone.
        ChannelToneOptions options;
        (channel == kRed ? options.red : channel == kGreen ? options.green : options.blue) = tone;
        AdjustChannels(picture, options);
    }
};

}  // namespace

void AddHueSaturation(CMainFrame& frame) {
    frame.Commands().Handle(kAdjustHueSaturation,
                            OpensDialog<CImageSbbDlg>(
                                {.title = u"色相/饱和度/明度"_s, .step = u"色彩饱和度"_s, .modeless = true}));
}
