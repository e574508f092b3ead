/*
 * Connects the shape, text, crop and slice tools to a main window: it registers the tools, their
 * bars, the bar's actions and a menu command. It also supplies the overlay that draws shapes,
 * texts, slices and the crop frame, and the finders through which the move tool takes hold of such
 * things. A finder makes its find the current one and returns a function that moves it step by
 * step. AddShapeTools runs for a window, but the overlay and the finders are added once for the
 * process.
 */
#include "ui/tools/shape/shape_tools.h"

#include <utility>

#include "core/vector/shape_manager.h"
#include "core/vector/text_line_manager.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/option_item.h"
#include "ui/tools/shape/crop_tool.h"
#include "ui/tools/shape/custom_shape_tool.h"
#include "ui/tools/shape/pen_tools.h"
#include "ui/tools/shape/shape_edit_tools.h"
#include "ui/tools/shape/shape_models.h"
#include "ui/tools/shape/slice_tool.h"
#include "ui/tools/shape/text_tool.h"
#include "ui/tools/tool_table.h"
#include "ui/vector/text_box.h"
#include "ui/vector/text_commands.h"

namespace {

void DrawOverlays(QPainter& painter, const CVEMOView& view) {
    const ViewMap& map = view.Map();
    const CVEMODoc& document = *view.GetDocument();
    // Shapes get zoom and origin as arguments, so they must be drawn before the painter itself is
    // transformed.
    document.Shapes().DrawShapes(painter, map.zoom, map.origin, view.viewport()->size());
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // The translation comes before the scaling, so the origin is not scaled along. With origin
    // (10, 20) and zoom 2, the canvas point (5, 5) lands on (20, 30).
    painter.translate(map.origin);
    painter.scale(map.zoom, map.zoom);
    document.Texts().DrawLines(painter);
    // DrawSlices maps its rectangles to the view by itself; with the transformation still set,
    // they would be mapped twice.
    painter.restore();
    DrawSlices(painter, view);
    DrawCropFrame(painter, view);
}

// What the move tool takes hold of is what the panels work on next.
template <class Things>
ToolMove::Mover MoveCurrent(CVEMODoc& document, Things& things, bool isChosen) {
    if (!isChosen) return {};
    document.TellOverlaysChanged();
    // The mover keeps references to the document and its manager, so it must not outlive them. It
    // asks for Current() at each step instead of holding a pointer to one thing.
    return [&](QPoint by) {
        things.Current()->Move(by);
        document.TellOverlaysChanged();
    };
}

ToolMove::Mover FindLetter(const CVEMOView& view, const CanvasEvent& press) {
    CTextLineManager& texts = view.GetDocument()->Texts();
    return MoveCurrent(*view.GetDocument(), texts, texts.ChooseLineAt(view.Map().ToCanvas(press.view)));
}

ToolMove::Mover FindShape(const CVEMOView& view, const CanvasEvent& press) {
    CShapeManager& shapes = view.GetDocument()->Shapes();
    const ViewMap& map = view.Map();
    return MoveCurrent(*view.GetDocument(), shapes, shapes.ChoosePaintedAt(press.view, map.zoom, map.origin));
}

// After the shapes, which can be seen where a text has no letter.
ToolMove::Mover FindTextAround(const CVEMOView& view, const CanvasEvent& press) {
    CTextLineManager& texts = view.GetDocument()->Texts();
    return MoveCurrent(*view.GetDocument(), texts, texts.ChooseLineAround(view.Map().ToCanvas(press.view)));
}

void FollowTool(CMainFrame& frame) {
    // The text box gives way whenever another tool is chosen or a document comes to the front
    // under another tool.
    if (CVEMOView* view = frame.ActiveView(); view && frame.Tools().Current() != kToolText)
        CTxtRichEdit::Leave(*view);
}

}  // namespace

void AddShapeTools(CMainFrame& frame) {
    AddTool<ToolRectShape>(kToolRectShape);
    AddTool<ToolRoundRectShape>(kToolRoundRectShape);
    AddTool<ToolEllipseShape>(kToolEllipseShape);
    AddTool<ToolPolygonShape>(kToolPolygonShape);
    AddTool<ToolLineShape>(kToolLineShape);
    AddTool<ToolCustomShape>(kToolCustomShape);
    AddTool<ToolPen>(kToolPen);
    AddTool<ToolFreePen>(kToolFreePen);
    AddTool<ToolDeleteShape>(kToolDeleteShape);
    AddTool<ToolStretchShape>(kToolStretchShape);
    AddTool<ToolRotateShape>(kToolRotateShape);
    AddTool<ToolCopyShape>(kToolCopyShape);
    AddTool<ToolText>(kToolText);
    AddTool<ToolCrop>(kToolCrop);
    AddTool<ToolSlice>(kToolSlice);
    AddShapeBars();
    HandleBarAction(BarAction::ApplyCrop, OnCropCommit);
    HandleBarAction(BarAction::CancelCrop, OnCropCancel);
    HandleBarAction(BarAction::WarpCharacter, OnTextWarpChar);
    HandleBarAction(BarAction::WarpText, OnTextWarpAll);
    frame.Commands().Handle(kLayerNewText,
                            [](const CommandContext& c) { c.frame.Tools().Choose(kToolText); });
    // The window is a child of the frame, which deletes it, and it shows and hides itself by the
    // signals it connects to.
    new CFreeShapeModelDlg(frame);

    QObject::connect(&frame, &CMainFrame::ActiveDocumentChanged, &frame, [&frame] { FollowTool(frame); });
    QObject::connect(&frame.Tools(), &ToolSettings::ToolChanged, &frame, [&frame](ToolId tool) {
        FollowTool(frame);
        if (DrawsShapes(tool) && frame.ActiveView()) frame.ShowPanel(QStringLiteral("ShapePanel"));
    });

    // These hold for every window of the process.
    static bool s_added = false;
    // The exchange yields false on the first call alone. Later windows return here, or the overlay
    // and the finders would be added again.
    if (std::exchange(s_added, true)) return;
    CVEMOView::AddOverlay(30, DrawOverlays);
    for (const auto find : {FindLetter, FindShape, FindTextAround, FindSlice}) ToolMove::AddMovable(find);
}
