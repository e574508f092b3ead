/*
 * Replaces picked colours of a layer by a shifted one. The source swatch and clicks in the small
 * view add samples, the number rows set the tolerance and the shift, and the followers refresh the
 * last sample, the swatches and the view. The view runs the same Apply as the real picture, but on
 * a thinned copy, and mixes in the selection itself.
 */
#include "core/adjust/replace_color.h"
#include <vector>
#include "ui/adjust/adjust_commands.h"
#include "ui/canvas/tool_settings.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/button_rows.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QSize kView(360, 240);
constexpr int kFirstTolerance = 32;
// The three shift rows run from 0 to 200, with the middle as no change.
constexpr int kAtRest = 100;

struct CImageReplaceColorDlg {
    enum { kNewSample, kAddSample, kTakeAway };
    enum { kShowsMask, kShowsPicture };

    // Picture and selection are taken once, when the dialog opens, and the small view is built
    // from them.
    QImage original;
    CObjSelect selection;
    QRgb source;
    std::vector<ColorSample> samples;  // the last one is `source`, and follows the tolerance
    int tolerance = kFirstTolerance;
    int sampleMode = kNewSample;
    int shows = kShowsMask;
    int hue = kAtRest;
    int saturation = kAtRest;
    int lightness = kAtRest;

    explicit CImageReplaceColorDlg(const CommandContext& context)
        : original(context.document->CurrentLayer().picture),
          selection(context.document->CurrentLayer().selection),
          source(context.frame.Tools().options.foreground) {}

    // Hue goes in as a signed shift, so 130 on the row means 30. Saturation and lightness are
    // passed on as the rows have them.
    QRgb ResultColor() const { return ShiftColor(source, hue - kAtRest, saturation, lightness); }

    void Rows(BoundForm& form) {
        // Comes before the followers of the swatches and the view, which depend on the source and
        // samples.
        form.Follow([this] { FollowRows(); });
        auto* sourceSwatch = new ColorSwatch;
        QObject::connect(sourceSwatch, &ColorSwatch::ColorChanged, &form, [this, &form](QRgb color) {
            Pick(color);
            form.TellChanged();
        });
        form.Add(u"原色"_s, sourceSwatch);
        form.Number(u"颜色容差"_s, tolerance, 0, 100);
        AddChoices(form, u"吸管"_s, sampleMode, {u"新取样"_s, u"添加"_s, u"减去"_s});
        ViewRows(form);
        form.Heading(u"替换"_s);
        form.Number(u"色相"_s, hue, 0, 200);
        form.Number(u"饱和度"_s, saturation, 0, 200);
        form.Number(u"明度"_s, lightness, 0, 200);
        auto* resultSwatch = new ColorSwatch;
        // This colour is calculated, so the swatch takes neither the mouse nor the keyboard focus.
        resultSwatch->setAttribute(Qt::WA_TransparentForMouseEvents);
        resultSwatch->setFocusPolicy(Qt::NoFocus);
        form.Add(u"结果色"_s, resultSwatch);
        form.Follow([=, this] {
            sourceSwatch->SetColor(source);
            resultSwatch->SetColor(ResultColor());
        });
    }

    // Nothing is replaced until a colour is picked, or a number is moved for the one that it began with.
    void FollowRows() {
        const bool moved =
            tolerance != kFirstTolerance || hue != kAtRest || saturation != kAtRest || lightness != kAtRest;
        // A sample made this way stays, even if the numbers go back to where they began.
        if (samples.empty() && moved) samples.push_back({source, tolerance});
        // Earlier samples keep their tolerance: two picked at 32, followed by a move to 50, end up
        // with 32 and 50.
        if (!samples.empty()) samples.back().tolerance = tolerance;
    }

    void Pick(QRgb color) {
        // A fully transparent pixel changes neither the samples nor the source.
        if (qAlpha(color) == 0) return;
        if (sampleMode == kNewSample) samples.clear();
        source = color;
        // The new sample goes last, which ties it to the tolerance row. In the take-away mode it
        // is marked as one to subtract.
        samples.push_back({color, tolerance, sampleMode == kTakeAway});
    }

    void ViewRows(BoundForm& form) {
        // Thinned out, not averaged: it holds only colours that the layer has.
        const QSize size = original.size().scaled(kView, Qt::KeepAspectRatio).expandedTo(QSize(1, 1));
        const QImage small = size.width() < original.width() || size.height() < original.height()
                                 ? ToPicture(original.scaled(size))
                                 : original;
        auto* view = new PictureView;
        view->setMinimumSize(kView + QSize(2, 2));
        view->SetEnlarges(true);
        view->setCursor(Qt::CrossCursor);
        view->setToolTip(u"点击要替换的颜色"_s);
        QObject::connect(view, &PictureView::Pressed, &form, [this, small, &form](QPoint pixel) {
            // The colour is read from the thinned original, not from the mask or the replaced
            // picture that may be on show.
            Pick(small.pixel(pixel));
            form.TellChanged();
        });
        form.Heading(u"选区"_s);
        form.Add(view);
        AddChoices(form, QString(), shows, {u"选区"_s, u"图像"_s});
        form.Follow([=, this] {
            // A copy for each run, so that the thinned original stays untouched for the next one
            // and for picking.
            QImage shown = small;
            // An empty mask would leave nothing to aim at.
            shows == kShowsMask && !samples.empty() ? BuildMask(shown, samples) : ApplyInSelection(shown);
            view->SetPicture(shown);
        });
    }

    void ApplyInSelection(QImage& small) const {
        // Keeps the old colours for the mix below, as Apply writes to the other copy.
        const QImage before = small;
        Apply(small);
        const SelectionGate gate(selection);
        const auto from = ReadRows(before);
        const auto to = WriteRows(small);
        // The mask counts where the middle of a small pixel lies on the layer.
        const auto onLayer = [](int i, int count, int full) { return (2 * i + 1) * full / (2 * count); };
        // With 360 small pixels for 3600 on the layer, the first reads the mask at 5 and the last
        // at 3595, so no index leaves the layer.
        for (int y = 0; y < to.Height(); ++y)
            for (int x = 0; x < to.Width(); ++x)
                to[y][x] = MixByMask(from[y][x], to[y][x],
                                     gate.MaskAt(onLayer(x, to.Width(), original.width()),
                                                 onLayer(y, to.Height(), original.height())));
    }

    void Apply(QImage& picture) const { ReplaceColor(picture, samples, ResultColor()); }

    void Accepted(const CommandContext& context) const { EndSelection(context); }
};

}  // namespace

void AddReplaceColor(CMainFrame& frame) {
    frame.Commands().Handle(kAdjustReplaceColor, OpensDialog<CImageReplaceColorDlg>(
                                                     {.title = u"替换颜色"_s, .step = u"替换颜色"_s}));
}
