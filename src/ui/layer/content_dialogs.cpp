/*
 * Offers commands on the content of a layer: laying a colour over it, retouching its outline and
 * removing fringes. The two structs are both the values of a dialog and its work: Rows ties the
 * fields to controls, and Apply turns them into a change of the picture. Defringing has no values
 * to ask for and so needs no struct.
 */
#include "core/effect/outline.h"
#include "core/layer/lay_rows.h"
#include "ui/layer/layer_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CLayerChangeColorDlg {
    explicit CLayerChangeColorDlg(const CommandContext& context)
        : selection(context.document->CurrentLayer().selection) {}

    // Copied when the command starts, because Apply is given only the picture and must know the
    // selection for itself.
    CObjSelect selection;
    QRgb color = qRgb(255, 255, 0);
    int mode = 0;
    int opacity = 50;

    void Rows(BoundForm& form) {
        form.Color(u"图层颜色"_s, color);
        form.Modes(u"模式"_s, mode);
        form.Number(u"透明度"_s, opacity, 0, 100, u"%"_s);
    }
    void Apply(QImage& picture) const {
        LayRows(picture, picture.rect(), selection,
                {Laying::Tint, ModeAt(ModeList::Pixel, mode), PercentToByteBelowFull(opacity)},
                ColorRows(color));
    }
};

struct CLayerEditEdgeDlg {
    int mode = 0;
    int hue = 180;
    int saturation = 50;
    int lightness = 50;
    int density = 50;
    bool invert = false;

    void Rows(BoundForm& form) {
        form.Number(u"色相"_s, hue, 0, 360);
        form.Number(u"饱和度"_s, saturation, 0, 100, u"%"_s);
        form.Number(u"明度"_s, lightness, 0, 100, u"%"_s);
        form.Check(u"反色"_s, invert);
        form.Modes(u"混合模式"_s, mode);
        ValueRow* densityRow = form.Number(u"混合浓度"_s, density, 0, 100, u"%"_s);
        form.Follow([=, this] { EnableIfRead(densityRow, mode != 0, u"混合模式为“正常”时不起作用"_s); });
    }
    // The controls have their neutral point in the middle, while RetouchOutline takes signed
    // shifts: hue 180 becomes 0 and hue 360 becomes 180, saturation 50 becomes 0 and saturation 20
    // becomes -30.
    void Apply(QImage& picture) const {
        RetouchOutline(picture, {ModeAt(ModeList::Pixel, mode), PercentToByteBelowFull(density), hue - 180,
                                 saturation - 50, lightness - 50, invert});
    }
};

}  // namespace

void AddContentCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kLayerToColor,
                    OpensDialog<CLayerChangeColorDlg>(
                        {.title = u"颜色"_s, .step = u"转换-纯色"_s, .scope = Scope::Unconfined}));
    commands.Handle(kLayerRetouchOutline,
                    OpensDialog<CLayerEditEdgeDlg>({.title = u"修饰轮廓"_s, .step = u"修饰轮廓"_s}));
    commands.Handle(kLayerDefringe,
                    ChangesLayer(
                        u"去边"_s, [](QImage& picture) { DefringeImage(picture, 1); }, Scope::WholePicture));
}
