/*
 * Builds the bars of the annotation, eyedropper and measure tools. The measure bar only reads the
 * optional measurement in ToolOptions, and its clear button resets it.
 */
#include "ui/canvas/tool_settings.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/navigate/navigate_tools.h"
#include "ui/tools/option_item.h"

using namespace Qt::Literals::StringLiterals;
using namespace option;

namespace {

OptionItem Found(std::function<QString(const Measurement&)> text) {
    // Without a measurement the field stays blank, so the given function can count on having one.
    return Reading([text = std::move(text)](const ToolOptions& o) {
        return o.measured ? text(*o.measured) : QString();
    });
}

OptionItem Found(int Measurement::*value) {
    // Takes a pointer to a member, so one function serves all the whole-number fields.
    return Found([value](const Measurement& m) { return QString::number(m.*value); });
}

void AddMeasureBar() {
    using M = Measurement;
    const auto clear = [](CMainFrame& frame) {
        frame.Tools().options.measured.reset();
        // The reset alone tells nobody; this announces it.
        frame.Tools().TellChanged();
    };
    // The angle is shown with one decimal, so 12.34 reads 12.3; the other values are integers and
    // go through the member overload.
    AddOptionBar(kToolMeasure,
                 {Text(u"X:"_s), Found(&M::x), Text(u"Y:"_s), Found(&M::y), Space(), Text(u"W:"_s),
                  Found(&M::width), Text(u"H:"_s), Found(&M::height), Space(), Text(u"A:"_s),
                  Found([](const M& m) { return QString::number(m.angle, 'f', 1); }), Text(u"D1:"_s),
                  Found(&M::length), Space(), Push(u"清除"_s, clear, u"清除测量结果"_s)});
}

}  // namespace

// Notes, eyedropper and measure.
void AddSampleBars() {
    AddOptionBar(kToolAnnotation, {Push(u"清除当前注释"_s, BarAction::ClearNote, u"清除当前的一个注释"_s),
                                   Push(u"清除全部"_s, BarAction::ClearAllNotes, u"清除文档中的所有注释"_s)});
    AddOptionBar(kToolEyedropper, {Text(u"取样大小:"_s), List(&ToolOptions::m_nEyedropperSample,
                                                              {u"取样点"_s, u"3x3平均"_s, u"5x5平均"_s},
                                                              u"吸管取样的最大像素数目"_s)});
    AddMeasureBar();
}
