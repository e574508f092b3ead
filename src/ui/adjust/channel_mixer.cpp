/*
 * Edits three mixes, one for each output channel, through a single set of rows. The output list
 * only decides which mix the rows show; Apply uses all three, including those not in sight.
 */
#include "core/adjust/channel_mixer.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CImageChannelMixDlg {
    int output = 0;
    ChannelMix mixes[3];  // red, green, blue

    void Rows(BoundForm& form) {
        const auto row = [&](const QString& label, int ChannelMix::*source) {
            // The row asks for its number through a function, because the target changes with the
            // list: with output 1, the blue row reads and writes mixes[1].blue. The member pointer
            // is captured by value, as it must outlast Rows.
            form.Number(
                label, [this, source]() -> int& { return mixes[output].*source; }, -100, 100);
        };
        form.List(u"输出通道"_s, output, {u"红色"_s, u"绿色"_s, u"蓝色"_s});
        form.Heading(u"源通道"_s);
        row(u"红色"_s, &ChannelMix::red);
        row(u"绿色"_s, &ChannelMix::green);
        row(u"蓝色"_s, &ChannelMix::blue);
        row(u"常数"_s, &ChannelMix::constant);
    }

    void Apply(QImage& picture) const { MixChannels(picture, mixes[0], mixes[1], mixes[2]); }
};

}  // namespace

void AddChannelMixer(CMainFrame& frame) {
    frame.Commands().Handle(kAdjustChannelMixer, OpensDialog<CImageChannelMixDlg>(
                                                     {.title = u"通道混合器"_s, .step = u"通道混合"_s}));
}
