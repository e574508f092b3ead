// Channels, and what the panels work out about a picture.

#include "bench.h"
#include "core/adjust/level_counts.h"
#include "core/color/channel_merge.h"
#include "core/document/compositor.h"
#include "core/document/document.h"

void AddRows() {
    Group("Channels");
    const auto show = [](const std::string& name, ColorMode mode, int row) {
        // Must ends the program if no picture comes back, so a failure cannot pass for a quick
        // row. `mode` and `row` are copied, as the parameters are gone when the row runs.
        Row("show " + name, {.milliseconds = 150},
            [=] { Must(!ChannelPicture(Photo(), mode, row).isNull()); });
    };
    show("green", ColorMode::Rgb, 2);
    show("cyan", ColorMode::Cmyk, 1);
    show("black", ColorMode::Cmyk, 4);
    Change("bring edited green back", {.milliseconds = 150},
           [](QImage& photo) { Must(MergeChannel(photo, ColorMode::Rgb, 2, Photo(2))); });
    Change("delete green", {.milliseconds = 500},
           [](QImage& photo) { RemoveColorChannel(photo, ColorMode::Rgb, 2); });
    const auto merge = [](const std::string& name, MergeModel model) {
        // Just `model` has to be kept for later; the name is used at once.
        Change("merge as " + name, {.milliseconds = 1000}, [model](QImage& photo) {
            MergeChannels(photo, ColorMode::Rgb, model, {MergeSource{3}, {2}, {1}});
        });
    };
    merge("RGB", MergeModel::Rgb);
    merge("HSB", MergeModel::Hsb);
    merge("CMYK", MergeModel::Cmyk);

    // They begin 100 milliseconds after the last change.
    Group("Panels");
    Row("histogram", {.milliseconds = 100}, [] { Must(PictureLevels::Of(Photo()).red.Total() > 0); });
    Row("navigator", {.milliseconds = 100}, [] {
        // Built in the first run and kept, so later runs time just the composing. The small size
        // keeps the picture's shape: 6000 / 264 and 4000 / 176 are both about 22.7.
        static const CVEMODoc document(Photo(), {});
        Must(!Compose(document, document.Extent(), QSize(264, 176)).isNull());
    });
}
