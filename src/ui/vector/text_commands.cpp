/*
 * Carries out what the text page and the text bar ask of the document's current text line. Font
 * and colour share one helper, which changes the selected characters and the style for what is
 * typed next, and needs an open box. Becoming a layer or a selection shares another: it closes the
 * box, renders the line, hands the pixels to a function and removes the line only after success.
 * Bending the whole line builds on the conversion to a selection, then starts the curve warp and
 * keeps copies from before, so that the line can come back.
 */
#include "ui/vector/text_commands.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QPointer>
#include <algorithm>
#include <utility>

#include "core/vector/shape_manager.h"
#include "core/vector/shape_renderer.h"
#include "core/vector/text_line_manager.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/select/transform_tool.h"
#include "ui/shell/main_frame.h"
#include "ui/vector/shape_commands.h"
#include "ui/vector/text_box.h"
#include "ui/vector/text_warp_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

const QString kNoBox = u"只有选择了文字工具，并在工作区域建立了文本框以后才可以使用，否则皆为无效操作"_s;
const QString kNoLine = u"无文字对象"_s;
const QString kNoPixels = u"文字太大、太小或内存不够，无法完成"_s;

bool HasText(const CMainFrame& frame) {
    return frame.ActiveDocument() && frame.ActiveDocument()->Texts().HasText();
}

// Stands first in both conversions: its false ends the && chain before the current line is
// dereferenced, which happens further on without a test.
bool MayConvert(CMainFrame& frame) {
    if (!HasText(frame)) frame.Tell(u"没有文字，无法完成"_s);
    return HasText(frame);
}

// The line goes only when `use` has made something of its pixels. The keys are for commands then: no other
// line is opened, which may lie out of sight.
bool ConvertCurrentLine(CMainFrame& frame, const std::function<Status(CVEMODoc&, const RenderedText&)>& use) {
    CVEMOView& view = *frame.ActiveView();
    CVEMODoc& document = *view.GetDocument();
    if (view.IsPressed()) view.CancelTool();  // the line may be in a hand
    // Asked before the box closes, since afterwards there is none to be found.
    const bool hadBox = CTxtRichEdit::Of(&view) != nullptr;
    CTxtRichEdit::Close(view);
    document.Texts().TakeLeftOpen();  // a lent tool that ends with this must not open the line that goes
    // The rendering is a value of its own, so the line can be removed once `use` is through with
    // the pixels.
    const RenderedText text = RenderText(*document.Texts().Current());
    // A null picture never reaches `use`. It counts as a failure, and so the line stays.
    const Status status = text.picture.isNull() ? Status::Failed(kNoPixels) : use(document, text);
    if (status) document.Texts().RemoveCurrentLine();
    document.TellOverlaysChanged();
    frame.activateWindow();  // the page may float
    if (hadBox && !status)
        CTxtRichEdit::Open(view);
    else
        view.setFocus();
    return frame.Succeeded(status);
}

Status AddTextLayer(CVEMODoc& document, const RenderedText& text) {
    auto layer = std::make_unique<CLayerImage>(text.picture, u"文字图层"_s);
    layer->kind = LayerKind::Text;
    layer->mode = document.Layer(0).mode;
    // A layer's offset counts from the corner of layer 0, the text's place from that of the
    // canvas. Text at (120, 80) over a layer 0 at (20, 30) gets the offset (100, 50).
    layer->offset = text.place - document.LayerRect(0).topLeft();
    document.AddLayer(std::move(layer), u"+文字图层(存为图形)"_s);
    return {};
}

Status ConvertToSelection(CVEMODoc& document, const RenderedText& text) {
    CObjSelect selection;
    selection.CombineWith(text.Mask(document.CurrentRect().topLeft()), Combine::New);
    // Both tests come before the layer is touched, so a conversion that fails leaves its selection
    // as it was.
    if (!selection.IsValid()) return Status::Failed(kNoPixels);
    if (!document.CurrentLayer().Meets(selection))
        return Status::Failed(u"文字在当前图层之外，无法成为选区。请先换一个图层。"_s);
    // Has to run while the layer still holds the old selection; the next line overwrites that.
    document.CurrentLayer().KeepSelection();
    document.CurrentLayer().selection = selection;
    document.TellSelectionChanged();
    return {};
}

// Otherwise the line is left as it is, with its box and caret.
bool LiesOnNoShape(CMainFrame& frame) {
    CVEMOView& view = *frame.ActiveView();
    const CVEMODoc& document = *view.GetDocument();
    const CShapeManager& shapes = document.Shapes();
    if (shapes.Count() == 0) return true;
    // Letters still being composed become text first, so that the test below renders them too.
    CTxtRichEdit::FinishComposing(view);
    const auto wouldBeHidden = [&, &line = *document.Texts().TopmostText()] {
        const RenderedText text = RenderText(line);
        return WouldBeHidden(text.picture, text.place, shapes.Below(shapes.Count()));
    };
    // The test goes along as a function, so the line is rendered only if it is called for.
    if (AgreesToBeHidden(frame, u"文字"_s, u"把文字转为图像"_s, wouldBeHidden)) return true;
    frame.activateWindow();  // the page may float
    view.setFocus();
    return false;
}

// `change` works on the selected characters, `style` is the whole style for what is typed next.
// Without a box neither is applied: the listeners are told all the same and find the old style,
// and the user gets the message.
void SetTextStyle(CMainFrame& frame, const TextStyle& style,
                  const std::function<void(CTextObject&)>& change) {
    CTxtRichEdit* box = CTxtRichEdit::Of(frame.ActiveView());
    if (box) {
        box->Line().ChangeSelected(change);
        frame.Tools().options.text = style;
        box->ShowLine();
        // Typing goes on in the text, unless it is a number that is being typed.
        if (!qobject_cast<QAbstractSpinBox*>(QApplication::focusWidget())) {
            frame.activateWindow();  // the page may float
            box->setFocus();
        }
    }
    frame.Tools().TellChanged();
    if (!box) frame.Tell(kNoBox);
}

}  // namespace

// `choose` runs once on the style for new text and once on each selected character's own font.
// Letters in different fonts therefore keep their differences in all that it doesn't set.
void SetTextFont(CMainFrame& frame, const std::function<void(TextFont&)>& choose) {
    TextStyle style = frame.Tools().options.text;
    choose(style.font);
    SetTextStyle(frame, style, [&](CTextObject& character) {
        TextFont font = character.Font();
        choose(font);
        character.SetFont(font);
    });
}

void SetTextColor(CMainFrame& frame, QRgb color) {
    TextStyle style = frame.Tools().options.text;
    style.color = color;
    SetTextStyle(frame, style, [=](CTextObject& character) { character.color = color; });
}

// The question about shapes comes between the two steps, as a new layer could lie hidden beneath
// them. A selection adds no layer, so TextToSelection doesn't ask.
bool TextToImage(CMainFrame& frame) {
    return MayConvert(frame) && LiesOnNoShape(frame) && ConvertCurrentLine(frame, AddTextLayer);
}

bool TextToSelection(CMainFrame& frame) {
    return MayConvert(frame) && ConvertCurrentLine(frame, ConvertToSelection);
}

void OnTextWarpChar(CMainFrame& frame) {
    if (!HasText(frame)) return frame.Tell(kNoLine);
    CTextLine& line = *frame.ActiveDocument()->Texts().Current();
    if (line.SelectedCount() > 1) return frame.Tell(u"选择的文字不是一个，因此不能使用单字变形"_s);
    const auto chosen = std::ranges::find(line.Characters(), true, &CTextObject::selected);
    // The end is tested first, because with no character selected there is nothing to dereference.
    if (chosen == line.Characters().end() || chosen->IsBlank())
        return frame.Tell(u"鼠标左键按下，直接拖动鼠标选中一个文字，才可以使用单字变形"_s);
    // Outline and warp are handed over apart, and the dialog's warp replaces the old one. The
    // dialog bends a copy, so a cancelled one leaves the character alone.
    CTxtShapeDlg dialog(chosen->PlainOutline(), chosen->Warp(), &frame);
    if (dialog.exec() != QDialog::Accepted) return;
    line.ChangeSelected([&](CTextObject& character) { character.SetWarp(dialog.Warp()); });
    frame.ActiveDocument()->TellOverlaysChanged();
    frame.ActiveView()->setFocus();
}

void OnTextWarpAll(CMainFrame& frame) {
    // The second press of a double click would take the next text as well, and Esc brings back only one.
    static QPointer<TransformTool> bending;
    // The pointer turns null when the tool is deleted, so this holds only while the tool started
    // here is still the view's current one.
    if (bending && bending == frame.ActiveView()->Tool()) return frame.ActiveView()->setFocus();
    if (!HasText(frame)) return frame.Tell(kNoLine);
    CVEMOView& view = *frame.ActiveView();
    CVEMODoc& document = *view.GetDocument();
    const bool hadBox = CTxtRichEdit::Of(&view) != nullptr;
    CTxtRichEdit::Close(view);
    // Line, selections and step are copied before the conversion changes them. If the step was 5
    // and is 6 when this runs, nothing is put back; at 5 the line and both selections return, and
    // the box too if there was one.
    const auto takeBack = [&document, &view, hadBox, line = *document.Texts().Current(),
                           selection = document.CurrentLayer().selection,
                           last = document.CurrentLayer().lastSelection,
                           step = document.CurrentLayer().position] {
        // Letters that were filled or cut out meanwhile would stand there twice.
        if (document.CurrentLayer().position > step) return;
        document.Texts().PutBackLine(line);
        document.CurrentLayer().selection = selection;
        document.CurrentLayer().lastSelection = last;
        document.TellSelectionChanged();
        document.TellOverlaysChanged();
        if (hadBox) CTxtRichEdit::Open(view);
    };
    if (!ConvertCurrentLine(frame, ConvertToSelection)) return;
    frame.Commands().Run(kSelectCurveWarp);
    // Null when the command has not left a transform tool in the view. The line is already gone by
    // then, so it is put back at once.
    bending = qobject_cast<TransformTool*>(view.Tool());
    if (bending)
        QObject::connect(bending, &TransformTool::TakenBack, &view, takeBack);
    else
        takeBack();
}
