/*
 * Finds the picture of a command by its id. A fixed table pairs ids with icon names, and the icon
 * itself is asked for only when a caller wants it. A command that has no row gets a null icon,
 * which callers must expect.
 */
#include "ui/shell/command_icons.h"

#include <algorithm>

#include "ui/look/icons.h"
#include "ui/shell/command_id.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// One row of the table: a command id and the name that NamedIcon takes.
struct CommandPicture {
    int command;
    QString icon;
};

// The rows are grouped by menu for the reader only; the search needs no order. An id should stand
// here once, since a second row for it would never be reached. Names may repeat: kRotateClockwise
// and kSelectRotate both use "object-rotate-right". The strings are set up with the program's
// globals, so a global in another source file can't count on them while it is being built.
const CommandPicture kCommands[] = {
    // 文件
    {kFileNew, u"document-new"_s},
    {kFileOpen, u"document-open"_s},
    {kClearRecentFiles, u"edit-clear-history"_s},
    {kFileClose, u"document-close"_s},
    {kFileSave, u"document-save"_s},
    {kFileSaveAs, u"document-save-as"_s},
    {kFilePrintSetup, u"document-properties"_s},
    {kFilePrint, u"document-print"_s},
    {kFileAcquire, u"document-scan"_s},
    {kColorSettings, u"color-management"_s},
    {kExit, u"application-exit"_s},
    // 编辑
    {kUndo, u"edit-undo"_s},
    {kStepForward, u"edit-redo"_s},
    {kStepNewest, u"go-last"_s},
    {kStepFirst, u"go-first"_s},
    {kEditFade, u"edit-opacity"_s},
    {kEditCut, u"edit-cut"_s},
    {kEditCopy, u"edit-copy"_s},
    {kEditPasteAsNew, u"edit-paste"_s},
    {kEditClearClipboard, u"edit-clear-all"_s},
    {kEditFill, u"color-fill"_s},
    {kEditStroke, u"format-stroke-color"_s},
    {kEditColorSettings, u"color-management"_s},
    {kHistogramView, u"view-object-histogram-linear"_s},
    // 图像
    {kAdjustCurves, u"adjustcurves"_s},
    {kImageDuplicate, u"document-multiple"_s},
    {kImageSize, u"transform-scale"_s},
    {kRotateHalf, u"transform-rotate"_s},
    {kRotateClockwise, u"object-rotate-right"_s},
    {kRotateAnticlockwise, u"object-rotate-left"_s},
    {kFlipHorizontal, u"object-flip-horizontal"_s},
    {kFlipVertical, u"object-flip-vertical"_s},
    {kImageQuickCrop, u"crop"_s},
    {kImageTrim, u"trim-margins"_s},
    // 调整与样式
    {kAdjustLevels, u"adjustlevels"_s},
    {kAdjustBrightness, u"contrast"_s},
    {kAdjustHueSaturation, u"adjusthsl"_s},
    {kAdjustDesaturate, u"bwtonal"_s},
    {kAdjustChannelMixer, u"channelmixer"_s},
    {kAdjustGradientMap, u"color-gradient"_s},
    {kAdjustExposure, u"whitebalance"_s},
    {kAdjustInvert, u"invertimage"_s},
    // 图层
    {kLayerNew, u"layer-new"_s},
    {kLayerNewGradient, u"color-gradient"_s},
    {kLayerNewText, u"draw-text"_s},
    {kLayerDuplicate, u"edit-copy"_s},
    {kLayerDelete, u"trash-empty"_s},
    {kLayerStyle, u"layer-merge"_s},
    // 选择
    {kSelectAll, u"edit-select-all"_s},
    {kSelectNone, u"edit-select-none"_s},
    {kSelectInverse, u"edit-select-invert"_s},
    {kSelectColorRange, u"color-picker"_s},
    {kSelectRotate, u"object-rotate-right"_s},
    {kSelectScale, u"transform-scale"_s},
    // 滤镜, 附助工具, 帮助
    {kFilterPanel, u"tool_imageeffects"_s},
    {kGuides, u"guides"_s},
    {kNormalScreen, u"view-restore"_s},
    {kToolbarFullScreen, u"view-fullscreen"_s},
    {kHelpSettings, u"configure"_s},
    {kAbout, u"vemo"_s},
};

}  // namespace

QIcon CommandIcon(int commandId) {
    // Goes row by row from the top, which is quick enough for so short a table. For kUndo it stops
    // at the row with "edit-undo".
    const auto* found = std::find_if(std::begin(kCommands), std::end(kCommands),
                                     [&](const CommandPicture& c) { return c.command == commandId; });
    // The end must be tested before the row is read, as it points past the last one.
    return found == std::end(kCommands) ? QIcon() : NamedIcon(found->icon);
}
