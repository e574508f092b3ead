/*
 * Holds the tables from which the option bars are built and the short functions that describe
 * their places. A tool's bar is registered once under its ToolId and handed out by reference when
 * the bar is built. Buttons whose work belongs elsewhere carry a BarAction instead of a function,
 * and WorkOf joins the two through a second table. The functions in `option` just fill in
 * descriptions; the widgets are made by whoever reads them.
 */
#include "ui/tools/option_item.h"

#include <QPainter>
#include <QPixmap>
#include <map>

#include "core/base/random.h"
#include "core/brush/brush_tip.h"
#include "core/file/load_picture.h"
#include "core/tools/tool_brush.h"
#include "ui/brush/brush_panel.h"
#include "ui/canvas/tool_settings.h"
#include "ui/look/icons.h"
#include "ui/look/style.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kPicture = 20;

using Work = std::function<void(CMainFrame&)>;

// The table is made at the first call, so bars can be registered while other static objects are
// still being set up.
std::map<ToolId, std::vector<OptionItem>>& Bars() {
    static std::map<ToolId, std::vector<OptionItem>> bars;
    return bars;
}

std::map<BarAction, Work>& Actions() {
    static std::map<BarAction, Work> actions;
    return actions;
}

// The tip as it paints: dark where the paint is thick.
QIcon TipIcon(const ToolOptions& options) {
    // Just the tip, angle and roundness are taken over, since the option bar redraws the icon when
    // one of these changes. Another property used here would also have to go into the key in
    // OptionBar::MakePicture.
    BrushSettings shape;
    shape.tipPath = options.brush.tipPath;
    shape.angle = options.brush.angle;
    shape.roundness = options.brush.roundness;
    shape.size = kPicture;
    TipSources sources;
    // A fixed seed gives the same icon each time for the same brush.
    Random random(1);
    // The loop below writes whole QRgb values into the rows, which needs 32 bits per pixel.
    QImage tip = BuildBrushTip(shape, sources, random).convertToFormat(QImage::Format_ARGB32);
    for (int y = 0; y < tip.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(tip.scanLine(y));
        // Grey turns into opacity: 255 gives a solid dark pixel, 0 a transparent one.
        for (int x = 0; x < tip.width(); ++x) row[x] = qRgba(30, 30, 30, qGray(row[x]));
    }
    return QIcon(QPixmap::fromImage(tip));
}

QIcon TextureIcon(const ToolOptions& options) {
    const auto loaded = LoadReducedPicture(options.brush.texturePath, QSize(kPicture, kPicture));
    // No texture, or one that can't be loaded, shows the general icon.
    if (!loaded) return NamedIcon(u"texture"_s);
    QPixmap picture = QPixmap::fromImage(loaded->picture);
    QPainter painter(&picture);
    painter.setPen(house::kLine);
    // A line one pixel wide is drawn on the right and lower edge of the rectangle too. For a
    // picture 20 pixels wide the rectangle is 19, so the frame lies on columns 0 and 19.
    painter.drawRect(picture.rect().adjusted(0, 0, -1, -1));
    painter.end();
    return QIcon(picture);
}

}  // namespace

void HandleBarAction(BarAction action, Work run) {
    // A second registration for the same action replaces the first.
    Actions()[action] = std::move(run);
}

void AddOptionBar(ToolId tool, std::vector<OptionItem> items) {
    Bars()[tool] = std::move(items);
}

const std::vector<OptionItem>& OptionBarOf(ToolId tool) {
    // Asking for an unknown tool adds an empty bar for it. References handed out earlier stay
    // valid, because a map doesn't move its entries.
    return Bars()[tool];
}

const Work* WorkOf(const OptionItem& item) {
    // An action takes precedence over `run`. The pointer leads into the item itself here, so it
    // holds only as long as that item does.
    if (!item.action) return item.run ? &item.run : nullptr;
    const auto found = Actions().find(*item.action);
    return found == Actions().end() ? nullptr : &found->second;
}

namespace option {

OptionItem Space() {
    return {};
}
OptionItem Text(const QString& label) {
    return {.kind = OptionItem::Label, .text = label};
}
OptionItem List(OptionValue value, const QStringList& items, const QString& tip) {
    return {.kind = OptionItem::List, .tip = tip, .value = value, .items = items};
}
OptionItem ModeRows(OptionValue value, const QString& tip, ModeList modes) {
    return {.kind = OptionItem::Modes, .tip = tip, .value = value, .modes = modes};
}
OptionItem Number(OptionValue value, int low, int high, const QString& tip) {
    return {.kind = OptionItem::Number, .tip = tip, .value = value, .low = low, .high = high};
}
OptionItem Check(OptionValue value, const QString& text, const QString& tip) {
    return {.kind = OptionItem::Check, .text = text, .tip = tip, .value = value};
}
OptionItem Radio(OptionValue value, const QString& text, const QString& tip) {
    return {.kind = OptionItem::Radio, .text = text, .tip = tip, .value = value};
}
OptionItem Push(const QString& text, Work run, const QString& tip, bool needsDocument) {
    return {.kind = OptionItem::Button,
            .text = text,
            .tip = tip,
            .run = std::move(run),
            .needsDocument = needsDocument};
}
OptionItem Push(const QString& text, BarAction action, const QString& tip) {
    return {.kind = OptionItem::Button, .text = text, .tip = tip, .action = action, .needsDocument = true};
}
OptionItem Reading(std::function<QString(const ToolOptions&)> read, const QString& tip) {
    return {.kind = OptionItem::Reading, .tip = tip, .read = std::move(read)};
}
OptionItem Faces(const QString& tip) {
    return {.kind = OptionItem::Faces, .tip = tip};
}

OptionItem ToolChoice(const std::vector<std::pair<ToolId, QString>>& tools, const QString& tip) {
    OptionItem item{.kind = OptionItem::ToolList, .tip = tip};
    for (const auto& [tool, text] : tools) {
        // Both lists grow together, because the row chosen in the box is used as the index into
        // `tools`.
        item.tools.push_back(tool);
        item.items.push_back(text);
    }
    return item;
}
OptionItem ToolPush(ToolId tool, const QString& tip) {
    return {.kind = OptionItem::ToolButton, .tip = tip, .tools = {tool}};
}

OptionItem TipPicker(const QString& tip) {
    return {.kind = OptionItem::Picture, .tip = tip, .icon = TipIcon, .run = [](CMainFrame& frame) {
                frame.ShowPanel(u"BrushPanel"_s, CRBrushProperty::Shape);
            }};
}

OptionItem TexturePicker(const QString& tip, std::function<void(ToolOptions&)> stored) {
    return {.kind = OptionItem::Picture,
            .tip = tip,
            .icon = TextureIcon,
            .run = [stored = std::move(stored)](CMainFrame& frame) {
                ToolOptions& options = frame.Tools().options;
                // A click while no texture is in use switches one on, and a mode already chosen is
                // kept.
                if (options.brush.textureMode == BrushSettings::NoTexture)
                    options.brush.textureMode = BrushSettings::FullColor;
                // The brush is remembered with its new mode, then the caller's hook adds what
                // follows from it. The announcement comes after both, so the bar shows the final
                // state.
                RememberBrush(frame.Tools().Current(), options);
                if (stored) stored(options);
                frame.Tools().TellChanged();
                frame.ShowPanel(u"BrushPanel"_s, CRBrushProperty::Texture);
            }};
}

OptionItem Only(std::function<bool(const ToolOptions&)> when, OptionItem item) {
    // The item is passed through by value and just this field is set, so Only and CountsIf can be
    // nested in either order.
    item.when = std::move(when);
    return item;
}

OptionItem CountsIf(std::function<bool(const ToolOptions&)> counts, OptionItem item) {
    item.counts = std::move(counts);
    return item;
}

}  // namespace option
