/*
 * Ties the option bar and the current layer's selection together in both directions. A finished
 * entry goes through ReapplyToolOptions to Rework, which scales the selection, repeats the wand's
 * click or leaves the shape alone, and then softens it. The document is then told of the change,
 * which leads back to ShowSelectionSize, so the size fields show what really came out. A table of
 * member pointers lets the same code serve tools that keep their options under different names.
 * FollowSelectionOptions makes the connections and has to run before any of this happens by
 * itself.
 */
#include "ui/tools/select/selection_options.h"

#include "ui/canvas/tool_settings.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/busy.h"

const SelectionOptions* SelectionOptionsOf(ToolId tool) {
    using O = ToolOptions;
    // The rows must last for the whole run, since their addresses are handed out and SelectionTool
    // keeps a reference to one. Members that a row leaves out stay null, which marks a tool
    // without size fields or tolerance.
    static const SelectionOptions all[] = {
        {kToolRectMarquee, &O::m_nRectMarqueeMode, &O::m_nRectMarqueeFeather, &O::m_bRectMarqueeAntiAlias},
        {kToolEllipseMarquee, &O::m_nEllipseMarqueeMode, &O::m_nEllipseMarqueeFeather,
         &O::m_bEllipseMarqueeAntiAlias},
        {kToolFreehandMarquee, &O::m_nFreehandMarqueeMode, &O::m_nFreehandMarqueeFeather,
         &O::m_bFreehandMarqueeAntiAlias, &O::m_nFreehandMarqueeStyle, &O::m_nFreehandMarqueeWidth,
         &O::m_nFreehandMarqueeHeight},
        {kToolLasso, &O::m_nLassoMode, &O::m_nLassoFeather, &O::m_bLassoAntiAlias},
        {kToolPolygonLasso, &O::m_nPolygonLassoMode, &O::m_nPolygonLassoFeather, &O::m_bLassoAntiAlias},
        {kToolMagneticLasso, &O::m_nMagneticLassoMode, &O::m_nMagneticLassoFeather,
         &O::m_bMagneticLassoAntiAlias},
        {.tool = kToolMagicWand,
         .mode = &O::m_nMagicWandMode,
         .feather = &O::m_nMagicWandFeather,
         .antiAlias = &O::m_bMagicWandAntiAlias,
         .tolerance = &O::m_nMagicWandTolerance},
        {kToolQuickSelect, &O::m_nQuickSelectMode, &O::m_nQuickSelectFeather, &O::m_bQuickSelectAntiAlias}};
    for (const SelectionOptions& names : all)
        if (names.tool == tool) return &names;
    return nullptr;
}

Status SoftenSelection(CLayerImage& layer, const SelectionOptions& names, const ToolOptions& options) {
    constexpr int kSmoothEdge = 3;
    const int feather = options.*names.feather;
    // The feather goes before the smooth edge: feather 5 gives 5, while feather 0 gives 3 with a
    // smooth edge and 0 without. A feather of 1 ends as a hard edge too, for only radii above 1
    // soften.
    const int radius = feather > 0 ? feather : options.*names.antiAlias ? kSmoothEdge : 0;
    if (radius <= 1) {
        layer.selection.Unfeather();
        return {};
    }
    const Status status = layer.selection.Feather(radius, layer.Bounds());
    // Nobody misses a smooth edge on a selection of a few pixels.
    return feather > 0 ? status : Status();
}

namespace {

// Gives the selection the size that stands on the bar, of which `changed` was typed.
void Resize(CLayerImage& layer, const SelectionOptions& names, const ToolOptions& options,
            OptionValue changed) {
    const int style = options.*names.style;
    if (style == ToolOptions::FixedSize) return;
    const bool keepsRatio = style == ToolOptions::KeptRatio;
    CObjSelect& selection = layer.selection;
    const QRect now = selection.GetRect();
    // If 200 x 100 is selected and the ratio kept, a typed width of 300 gives the height 300 * 100
    // / 200 = 150, and a typed height of 50 gives the width 100. The product is taken in 64 bits,
    // as that of two large sides may not fit an int.
    QSize size(options.*names.width, options.*names.height);
    if (keepsRatio && changed == names.width)
        size.setHeight(static_cast<int>(qint64(size.width()) * now.height() / now.width()));
    else if (keepsRatio)
        size.setWidth(static_cast<int>(qint64(size.height()) * now.width() / now.height()));
    // QRect's bottomRight is the last pixel inside, hence the added one. The top left corner stays
    // put: with room for 240 x 200, a size of 300 x 150 becomes 240 x 120 at a kept ratio, and 240
    // x 150 otherwise.
    const QPoint end = SelectionBounds(layer.picture.size()).bottomRight() + QPoint(1, 1);
    const QSize most(end.x() - now.x(), end.y() - now.y());
    if (size != size.boundedTo(most))
        size = keepsRatio ? size.scaled(most, Qt::KeepAspectRatio) : size.boundedTo(most);
    selection.Unfeather();
    // Rounding down can leave a side of 0, as when 400 x 10 gets the width 20 at a kept ratio; it
    // is raised to 1.
    selection.ScaleTo(QRect(now.topLeft(), size.expandedTo(QSize(1, 1))));
}

Status Rework(CLayerImage& layer, const SelectionOptions& names, const ToolOptions& options,
              OptionValue changed) {
    const BusyCursor busy;
    CObjSelect& selection = layer.selection;
    if (changed == names.tolerance) {
        // Only a selection that comes from one click can be made anew.
        if (selection.seed.x() < 0) return {};
        // Tried on a copy, so that a tolerance that finds too little leaves the selection and its
        // seed as they were.
        CObjSelect again = selection;
        again.MagicWand(selection.seed, options.*changed, layer.picture, Combine::New);
        // What is left may be too little for a selection, and the click must be there for the next try.
        if (!again.IsValid()) return {};
        selection = again;
    } else if (changed == names.width || changed == names.height) {
        Resize(layer, names, options, changed);
    } else if (changed != names.feather && changed != names.antiAlias) {
        // Other options, such as the mode, do not alter a selection that is already there.
        return {};
    }
    return SoftenSelection(layer, names, options);
}

// The size fields of a bar follow the selection.
void ShowSelectionSize(CMainFrame& frame) {
    ToolSettings& tools = frame.Tools();
    const SelectionOptions* names = SelectionOptionsOf(tools.Current());
    const CVEMODoc* document = frame.ActiveDocument();
    if (!names || !names->width || !document || !document->CurrentLayer().selection.IsValid()) return;
    const QSize size = document->CurrentLayer().selection.GetRect().size();
    int &width = tools.options.*names->width, &height = tools.options.*names->height;
    if (QSize(width, height) == size) return;
    width = size.width();
    height = size.height();
    tools.TellChanged();
}

}  // namespace

void ReapplyToolOptions(CMainFrame& frame, OptionValue changed) {
    const SelectionOptions* names = SelectionOptionsOf(frame.Tools().Current());
    CVEMODoc* document = frame.ActiveDocument();
    if (!names || !document || !document->CurrentLayer().selection.IsValid()) return;
    const Status status = Rework(document->CurrentLayer(), *names, frame.Tools().options, changed);
    document->TellSelectionChanged();
    if (!status) frame.Tell(status.Reason());
}

void FollowSelectionOptions(CMainFrame& frame, OptionBar& bar) {
    QObject::connect(&bar, &OptionBar::EntryFinished, &bar,
                     [&frame](OptionValue changed) { ReapplyToolOptions(frame, changed); });
    const auto showSize = [&frame] { ShowSelectionSize(frame); };
    QObject::connect(&frame.Tools(), &ToolSettings::ToolChanged, &bar, showSize);
    QObject::connect(&frame, &CMainFrame::ActiveDocumentChanged, &bar,
                     [&bar, showSize, last = QMetaObject::Connection()](CVEMODoc* document) mutable {
                         // The earlier connection goes first, else a document in the background
                         // would still set off updates of the bar. On the first call the
                         // connection is empty and this does nothing.
                         QObject::disconnect(last);
                         if (!document) return;
                         last = QObject::connect(document, &CVEMODoc::SelectionChanged, &bar, showSize);
                         showSize();
                     });
}
