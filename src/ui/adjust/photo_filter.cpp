/*
 * Offers a dialog that filters the picture with a preset colour or one of the user's own. The
 * combo box and the swatch each record their choice in the fields and call TellChanged. A follower
 * then settles which colour counts and shows it in the swatch, so Apply needs only the one colour
 * field and not the choice behind it.
 */
#include "core/adjust/photo_filter.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/button_rows.h"
#include "ui/widgets/color_picker_combo.h"
#include "ui/widgets/color_swatch.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The rows of the combo box are added in this order and the preset field is an index into it, so
// both must stay in step. The first entry is also the colour at the start.
const struct {
    QString name;
    QRgb color;
} kPresets[] = {
    {u"加温滤镜(85)"_s, qRgb(213, 137, 0)},  {u"加温滤镜(LBA)"_s, qRgb(227, 148, 0)},
    {u"加温滤镜(81)"_s, qRgb(235, 177, 19)}, {u"冷却滤镜(80)"_s, qRgb(0, 108, 255)},
    {u"冷却滤镜(LBB)"_s, qRgb(0, 93, 255)},  {u"冷却滤镜(82)"_s, qRgb(0, 179, 255)},
    {u"红色"_s, qRgb(234, 26, 26)},          {u"橙色"_s, qRgb(243, 132, 23)},
    {u"黄色"_s, qRgb(243, 226, 61)},         {u"绿色"_s, qRgb(25, 201, 25)},
    {u"青色"_s, qRgb(29, 203, 234)},         {u"蓝色"_s, qRgb(29, 54, 234)},
    {u"紫色"_s, qRgb(155, 29, 234)},         {u"洋红色"_s, qRgb(227, 24, 227)},
    {u"棕褐色"_s, qRgb(172, 122, 51)},       {u"深红"_s, qRgb(242, 0, 0)},
    {u"深蓝"_s, qRgb(0, 39, 200)},           {u"深绿"_s, qRgb(0, 139, 0)},
    {u"深黄"_s, qRgb(245, 212, 0)},          {u"水下"_s, qRgb(104, 192, 176)},
};

struct CImageFilterGlassDlg {
    enum { kPreset, kOwnColor };

    int use = kPreset;
    int preset = 0;
    QRgb color = kPresets[0].color;
    int density = 25;
    bool preserveLight = true;

    // Choosing a preset or a colour also says which of the two is used.
    void Rows(BoundForm& form) {
        auto* presets = new CColorPickerCombo;
        for (const auto& [name, shade] : kPresets) presets->AddColor(shade, name);
        // The activated signal comes from a choice by the user, not from a row set in code.
        QObject::connect(presets, &QComboBox::activated, &form, [this, &form](int row) {
            preset = row;
            use = kPreset;
            form.TellChanged();
        });
        auto* swatch = new ColorSwatch;
        QObject::connect(swatch, &ColorSwatch::ColorChanged, &form, [this, &form](QRgb chosen) {
            color = chosen;
            // Has to be set before TellChanged, or the follower would put the preset's colour back
            // over the chosen one.
            use = kOwnColor;
            form.TellChanged();
        });
        form.Follow([this, swatch] {
            // A preset overwrites the user's own colour. Going the other way, the preset's colour
            // stays as a start: after row 9 that is (25, 201, 25).
            if (use == kPreset) color = kPresets[preset].color;
            swatch->SetColor(color);
        });
        AddChoices(form, u"使用"_s, use, {u"滤镜"_s, u"颜色"_s});
        form.Add(u"滤镜"_s, presets);
        form.Add(u"颜色"_s, swatch);
        form.Number(u"浓度"_s, density, 1, 100, u"%"_s);
        form.Check(u"保留亮度"_s, preserveLight);
    }

    void Apply(QImage& picture) const { ApplyPhotoFilter(picture, color, density, preserveLight); }
};

}  // namespace

void AddPhotoFilter(CMainFrame& frame) {
    frame.Commands().Handle(kAdjustPhotoFilter,
                            OpensDialog<CImageFilterGlassDlg>({.title = u"滤镜"_s, .step = u"照片滤镜"_s}));
}
