/*
 * Sets up the option bars of gradient and paint bucket, with each control bound to a field of
 * ToolOptions. Only the gradient asks for the mode list with dissolve.
 */
#include "core/effect/gradient_fill.h"
#include "ui/tools/option_item.h"
#include "ui/tools/paint/paint_tools.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

// Gradient and paint bucket.
void AddFillBars() {
    using O = ToolOptions;
    AddOptionBar(kToolGradient,
                 {List(&O::m_nGradientType, GradientStyleNames(), u"选择渐变的方式"_s), Space(),
                  Text(u"模式:"_s), ModeRows(&O::m_nGradientMode, u"填充模式"_s, ModeList::WithDissolve),
                  Space(), Text(u"不透明度:"_s), Number(&O::m_nGradientOpacity, 1, 100, u"不透明度"_s)});

    // The rows of the source list must keep the order of the Source enum in
    // ToolPaintBucket::Press: 0 is the foreground, 1 the pattern.
    AddOptionBar(kToolPaintBucket,
                 {List(&O::m_nBucketSource, {u"前景"_s, u"图案"_s}, u"设置填充区域的源"_s),
                  TexturePicker(u"选择源的图"_s), Space(), Text(u"模式:"_s),
                  ModeRows(&O::m_nBucketMode, u"填充模式"_s), Space(), Text(u"不透明度:"_s),
                  Number(&O::m_nBucketOpacity, 1, 100, u"为填充设置不透明度"_s), Space(), Text(u"容差:"_s),
                  Number(&O::m_nBucketTolerance, 1, 100, u"填充色范围"_s)});
}
