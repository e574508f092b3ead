/*
 * Describes the aspects in one table and builds the option dialog of an aspect from its row, so
 * that texts and special cases stand in one place. AskAspectOptions puts an AspectQuestion around
 * a copy of the options, and Rows decides from the table row which controls appear.
 */
#include "ui/imitate/aspect_rows.h"

#include <QRadioButton>

#include "ui/widgets/ask.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

// The place of a mode in its list is the number stored in AspectOptions::mode, so the order
// matters. The table is static, so references to its rows stay good.
const std::vector<AspectRow>& AspectRows() {
    using O = ImitationOptions;
    // clang-format off
    static const std::vector<AspectRow> rows = {
        {u"色面细节模仿"_s, u"模仿光感"_s, &O::light, u"光感模仿设置"_s, u"光感模仿"_s,
         {u"正常"_s, u"玻璃反光"_s, u"增加质感"_s, u"开裂的墙皮"_s, u"光感强化"_s}, false, true},
        {{}, u"模仿灰度"_s, &O::grey, u"灰度仿色设置"_s, u"模仿方式："_s,
         {u"正常"_s, u"升位模仿"_s, u"逆向模仿"_s, u"降位模仿"_s}, true, true},
        {{}, u"模仿色阶"_s, &O::step, u"模仿色阶设置"_s, u"模仿方式："_s,
         {u"正常"_s, u"扩散模仿"_s, u"强化模仿"_s, u"强化平均色模仿"_s}, false, true},
        {u"HSV整体模仿"_s, u"模仿色彩"_s, &O::hue, u"模仿色彩设置"_s, {},
         {u"贴近仿色"_s, u"比例仿色"_s, u"仿高亮色"_s, u"仿中间色"_s, u"仿低亮色"_s}},
        {{}, u"模仿饱和度"_s, &O::saturation, u"模仿饱和度设置"_s, u"模仿方式："_s,
         {u"贴近模仿"_s, u"逆向模仿"_s, u"均衡模仿"_s}, true},
        {{}, u"模仿亮度"_s, &O::value, u"模仿亮度设置"_s, u"模仿方式："_s,
         {u"贴近亮度模仿"_s, u"逆向亮度模仿"_s, u"均衡亮度模仿"_s}, true},
    };
    // clang-format on
    return rows;
}

namespace {

struct AspectQuestion {
    const AspectRow* aspect;
    AspectOptions options;

    void Rows(BoundForm& form) {
        if (aspect->modeLabel.isEmpty())
            for (int mode = 0; mode < aspect->modes.size(); ++mode) AddChoice(form, mode);
        else
            form.List(aspect->modeLabel, options.mode, aspect->modes);
        if (!aspect->hasTendency) return;

        FieldRow* tendency = form.List(u"模仿倾向性："_s, options.tendency,
                                       {u"正常"_s, u"倾向亮色"_s, u"倾向中间色"_s, u"倾向暗色"_s});
        // For the grey aspect mode 0 is idle and the tendency is switched off; for saturation no
        // mode is idle, so it stays on.
        form.Follow([this, tendency] {
            EnableIfRead(tendency, !aspect->IsIdle(options), u"模仿方式是“正常”时不起作用"_s);
        });
    }

    void AddChoice(BoundForm& form, int mode) {
        auto* choice = new QRadioButton(aspect->modes[mode]);
        choice->setChecked(mode == options.mode);
        // Both the button going off and the one going on send toggled; only the latter may write
        // its mode.
        QObject::connect(choice, &QRadioButton::toggled, &form, [this, mode](bool chosen) {
            if (chosen) options.mode = mode;
        });
        form.Add(choice);
    }
};

}  // namespace

void AskAspectOptions(QWidget* parent, const AspectRow& aspect, AspectOptions& options) {
    AspectQuestion question{&aspect, options};
    if (Ask(parent, aspect.title, question)) options = question.options;
}
