/*
 * Finds the icons for tools, panels and plain names, and paints the mouse cursors of the tools.
 * One table ties a tool number to an icon name and a hot spot, and both ToolIcon and ToolCursor
 * look it up through PictureOf. The icons come from NamedIcon, which tries the program's data
 * folder first and the icon theme second. ToolCursor paints such an icon on a grid of 32 by 32,
 * gives it a light outline and returns it with its hot spot; this needs a running QGuiApplication.
 */
#include "ui/look/icons.h"

#include <QFileInfo>
#include <QGuiApplication>
#include <QPainter>
#include <QPixmap>
#include <algorithm>
#include <iterator>
#include <optional>

#include "core/base/folders.h"
#include "core/tools/tool_id.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kIconSide = 22;
constexpr int kCursorSide = 32;

// `hot` is the cursor's hot spot. A picture with a `tip` (a brush, a lens) is the cursor, laid so that its
// tip is there; for the others a small cross marks the spot and the picture stands beside it.
struct ToolPicture {
    ToolId tool;
    QString icon;
    // Counted from the upper left corner of the 32 by 32 cursor, before any scaling for the
    // screen.
    QPoint hot;
    // Counted inside the icon when it is 22 wide and high.
    std::optional<QPoint> tip = {};
};

// With a tip, hot minus tip is the icon's corner in the cursor. It has to stay between 1 and 9
// both ways, so that 22 pixels and the outline of one pixel fit into 32. The text and hand tools
// have an empty hot spot because ToolCursor answers with a system cursor before reading it; they
// are listed for their icons.
const ToolPicture kTools[] = {
    {kToolZoomIn, u"zoom-in"_s, {12, 12}, {{9, 9}}},
    {kToolZoomOut, u"zoom-out"_s, {12, 12}, {{9, 9}}},
    {kToolPen, u"pen"_s, {8, 22}, {{3, 18}}},
    {kToolFreePen, u"pen-free"_s, {12, 18}, {{8, 13}}},
    {kToolDeleteShape, u"shape-delete"_s, {8, 8}},
    {kToolStretchShape, u"shape-stretch"_s, {8, 8}},
    {kToolRotateShape, u"shape-rotate"_s, {7, 7}},
    {kToolCopyShape, u"shape-copy"_s, {8, 13}},
    {kToolBrush, u"brush"_s, {9, 22}, {{3, 18}}},
    {kToolPencil, u"document-edit"_s, {8, 22}, {{3, 18}}},
    {kToolColorReplace, u"brush-color"_s, {10, 23}, {{3, 18}}},
    {kToolGlassPen, u"brush-glass"_s, {8, 25}, {{3, 18}}},
    {kToolHistoryBrush, u"brush-history"_s, {9, 21}, {{3, 18}}},
    {kToolArtHistoryBrush, u"brush-history-art"_s, {9, 22}, {{3, 18}}},
    {kToolMagicWand, u"tools-wizard"_s, {10, 10}},
    {kToolQuickSelect, u"brush-select"_s, {10, 22}, {{3, 18}}},
    {kToolBlur, u"blur"_s, {8, 22}},
    {kToolSharpen, u"sharpenimage"_s, {8, 22}},
    {kToolSmudge, u"smudge"_s, {10, 22}, {{9, 18}}},
    {kToolSlice, u"slice"_s, {9, 21}},
    {kToolRectShape, u"draw-rectangle"_s, {9, 7}},
    {kToolRoundRectShape, u"draw-rectangle-rounded"_s, {9, 9}},
    {kToolEllipseShape, u"draw-ellipse"_s, {8, 10}},
    {kToolPolygonShape, u"draw-polygon"_s, {8, 8}},
    {kToolLineShape, u"draw-line"_s, {9, 10}},
    {kToolCustomShape, u"shape-custom"_s, {8, 10}},
    {kToolLasso, u"lasso"_s, {10, 22}},
    {kToolPolygonLasso, u"lasso-polygon"_s, {8, 8}},
    {kToolMagneticLasso, u"lasso-magnetic"_s, {9, 8}},
    {kToolText, u"draw-text"_s, {}},
    {kToolEraser, u"eraser"_s, {9, 20}, {{8, 18}}},
    {kToolBackgroundEraser, u"eraser-background"_s, {9, 20}, {{8, 18}}},
    {kToolMagicEraser, u"eraser-magic"_s, {9, 20}, {{8, 18}}},
    {kToolEyedropper, u"color-picker"_s, {8, 22}, {{3, 18}}},
    {kToolMeasure, u"tool-measure"_s, {9, 21}},
    {kToolSpotHealing, u"heal-spot"_s, {7, 23}},
    {kToolHealingBrush, u"heal"_s, {8, 24}},
    {kToolPatch, u"patch"_s, {9, 9}},
    {kToolRedEye, u"redeyes"_s, {9, 10}},
    {kToolRectMarquee, u"select-rectangular"_s, {8, 9}},
    {kToolEllipseMarquee, u"marquee-ellipse"_s, {7, 8}},
    {kToolFreehandMarquee, u"edit-select-lasso"_s, {8, 9}},
    {kToolGradient, u"color-gradient"_s, {9, 10}},
    {kToolPaintBucket, u"color-fill"_s, {7, 10}},
    {kToolAnnotation, u"note"_s, {9, 8}},
    {kToolDodge, u"dodge"_s, {8, 22}},
    {kToolBurn, u"burn"_s, {7, 19}},
    {kToolSponge, u"sponge"_s, {10, 21}},
    {kToolMove, u"move"_s, {16, 16}, {{11, 11}}},
    {kToolCrop, u"crop"_s, {8, 8}},
    {kToolHand, u"hand"_s, {}},
    {kToolCloneStamp, u"stamp"_s, {15, 22}, {{11, 17}}},
    {kToolPatternStamp, u"stamp-pattern"_s, {15, 22}, {{11, 17}}},
};

// The pointer leads into the constant table, so nobody frees it. Null means that the tool is not
// listed, which callers must check.
const ToolPicture* PictureOf(int toolId) {
    const auto* found = std::find_if(std::begin(kTools), std::end(kTools),
                                     [&](const ToolPicture& t) { return t.tool == toolId; });
    return found == std::end(kTools) ? nullptr : found;
}

// The same with a light line around everything that is painted, to be seen on any photograph.
QPixmap Outlined(const QPixmap& picture) {
    QPixmap light = picture;
    QPainter tint(&light);
    // SourceIn keeps the alpha that is already there and replaces the colour, so a half
    // transparent edge becomes half transparent white.
    tint.setCompositionMode(QPainter::CompositionMode_SourceIn);
    tint.fillRect(QRect(0, 0, kCursorSide, kCursorSide), Qt::white);
    tint.end();

    // Starting from a copy keeps the size and the device pixel ratio; the fill then empties it.
    QPixmap result = picture;
    result.fill(Qt::transparent);
    QPainter painter(&result);
    // Nine white copies, each shifted by at most one pixel, turn a single painted pixel into a
    // block of 3 by 3. The picture itself must come last, or the white would cover it.
    for (int dx = -1; dx <= 1; ++dx)
        for (int dy = -1; dy <= 1; ++dy) painter.drawPixmap(dx, dy, light);
    painter.drawPixmap(0, 0, picture);
    return result;
}

}  // namespace

QIcon NamedIcon(const QString& name) {
    // Without a desktop there is no theme until the program names one.
    [[maybe_unused]] static const bool themed = [] {
        // The static initialiser runs once, at the first call, and so before the first look into
        // the theme below.
        QIcon::setThemeSearchPaths(QIcon::themeSearchPaths() << u"/usr/share/icons"_s);
        QIcon::setThemeName(u"breeze"_s);
        return true;
    }();
    const QString own = DataPath(u"icons/"_s + name + u".svg"_s);
    // QIcon loads a file only on demand and would not report a missing one here, so the file is
    // looked for before the theme is given up.
    return QFileInfo::exists(own) ? QIcon(own) : QIcon::fromTheme(name);
}

QIcon ToolIcon(int toolId) {
    const ToolPicture* picture = PictureOf(toolId);
    return picture ? NamedIcon(picture->icon) : QIcon();
}

QCursor ToolCursor(int toolId) {
    const ToolPicture* tool = PictureOf(toolId);
    if (!tool) return Qt::ArrowCursor;
    // These two must be answered before the drawing, since their hot spots in the table are empty.
    if (toolId == kToolText) return Qt::IBeamCursor;
    if (toolId == kToolHand) return Qt::OpenHandCursor;

    // The pixmap has the screen's real pixels while the painter goes on counting to 32: at a ratio
    // of 2 it is 64 pixels wide, and a point at 8 lands on pixel 16.
    const double scale = qGuiApp->devicePixelRatio();
    QPixmap picture(QSize(kCursorSide, kCursorSide) * scale);
    picture.setDevicePixelRatio(scale);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    const auto draw = [&](QPoint at, int side) {
        // The ratio is passed on so that the icon is rendered for the real pixels and not enlarged
        // afterwards.
        painter.drawPixmap(at, NamedIcon(tool->icon).pixmap(QSize(side, side), scale));
    };
    const QPoint hot = tool->hot;
    if (tool->tip) {
        // The brush has its hot spot at 9, 22 and its tip at 3, 18, so the icon's corner goes to
        // 6, 4 and the tip falls on the hot spot.
        draw(hot - *tool->tip, kIconSide);
    } else {
        constexpr int kArm = 6, kGap = 2, kSmall = 16;
        // The arms to the left and upwards run from the larger coordinate to the smaller;
        // normalized() turns them into rectangles that can be filled.
        for (const QPoint& arm : {QPoint(1, 0), QPoint(-1, 0), QPoint(0, 1), QPoint(0, -1)})
            painter.fillRect(QRect(hot + arm * kGap, hot + arm * kArm).normalized(),
                             QColor(0x23, 0x26, 0x29));
        painter.fillRect(QRect(hot, QSize(1, 1)), QColor(0x23, 0x26, 0x29));
        // The small icon goes above the spot if there is room, else below, but never past the
        // lower edge. For a hot spot at height 22 it starts at 3; at 8 the result would be -11, so
        // it starts at 12; at 13 it would start at 17 and is held at 16.
        const int above = hot.y() - 3 - kSmall;
        draw({hot.x() + 4, above >= 0 ? above : std::min(hot.y() + 4, kCursorSide - kSmall)}, kSmall);
    }
    // Painting must be over before Outlined copies the pixmap.
    painter.end();
    // On X11 the toolkit takes the hot spot in the picture's own pixels.
    const QPoint spot = QGuiApplication::platformName() == u"xcb" ? hot * scale : hot;
    return QCursor(Outlined(picture), spot.x(), spot.y());
}

// The switch has no default, so a compiler can warn when a new PanelIcon gets no name. The empty
// name after it is reached only by a value outside the enumeration.
QIcon IconOf(PanelIcon picture) {
    const auto name = [&] {
        switch (picture) {
            case PanelIcon::EyeOpen:
                return u"view-visible"_s;
            case PanelIcon::EyeClosed:
                return u"view-hidden"_s;
            case PanelIcon::HistoryMark:
                return u"draw-brush"_s;
            case PanelIcon::NoMark:
                return u"no-mark"_s;
            case PanelIcon::Trash:
                return u"trash-empty"_s;
            case PanelIcon::NewLayer:
                return u"layer-new"_s;
            case PanelIcon::LayerStyle:
                return u"layer-style"_s;
            case PanelIcon::Merge:
                return u"layer-merge"_s;
            case PanelIcon::Add:
                return u"list-add"_s;
            case PanelIcon::Remove:
                return u"list-remove"_s;
            case PanelIcon::SwapColors:
                return u"colors-swap"_s;
            case PanelIcon::DefaultColors:
                return u"colors-default"_s;
            case PanelIcon::NormalScreen:
                return u"view-restore"_s;
            case PanelIcon::FullScreen:
                return u"view-fullscreen"_s;
            case PanelIcon::InfoPanels:
                return u"documentinfo"_s;
            case PanelIcon::LayerPanels:
                return u"layers"_s;
            case PanelIcon::BrushPanels:
                return u"brush"_s;
            case PanelIcon::ShapePanels:
                return u"shapes"_s;
            case PanelIcon::FilterPanel:
                return u"tool_imageeffects"_s;
            case PanelIcon::Program:
                return u"vemo"_s;
        }
        return QString();
    };
    return NamedIcon(name());
}
