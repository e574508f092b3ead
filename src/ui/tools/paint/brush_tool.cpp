/*
 * Paints brush strokes in one of three ways. A plain brush stamps its tip at each point as the
 * mouse moves, a spraying one paints on a timer, and a dynamic one records the way, shows it as a
 * red line and paints it all in Finish. Begin fixes the brush, tip, opacity and first colour for
 * the stroke, so it must succeed before anything else runs. All three ways end in Render, which
 * always supplies the layer as it was before the stroke.
 */
#include "ui/tools/paint/brush_tool.h"

#include <QDateTime>
#include <cstdlib>

#include "core/brush/multi_tip.h"
#include "core/tools/tool_brush.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/long_work.h"

using namespace Qt::Literals::StringLiterals;

namespace {
constexpr int kSprayTime = 100;  // milliseconds
constexpr int kDotRadius = 5;    // of the way that a changing brush shows, in pixels of the window

// The system hands such memory out empty, place by place as the stroke gets there.
QImage NothingCovered(const QSize& size) {
    // Rows are rounded up to a multiple of four bytes: a width of 21 takes 24.
    const qsizetype step = (size.width() + 3) / 4 * 4;
    void* memory = std::calloc(size.height(), step);
    // Without memory the result is a null image, and Render then passes no cover on.
    if (!memory) return {};
    return QImage(static_cast<uchar*>(memory), size.width(), size.height(), step, QImage::Format_Grayscale8,
                  std::free, memory);
}

}  // namespace

// The clock as seed makes random tips and colours differ from one run to the next.
ToolBrush::ToolBrush(CVEMOView& view)
    : StrokeTool(view), m_random(static_cast<uint32_t>(QDateTime::currentMSecsSinceEpoch())) {
    m_spray.setInterval(kSprayTime);
    connect(&m_spray, &QTimer::timeout, this, &ToolBrush::Spray);
}

QString ToolBrush::StepName() const {
    return u"画笔类"_s;
}

bool ToolBrush::Begin(const CanvasEvent& event) {
    m_brush = BrushOf(Settings().Current(), Options());
    m_tip = BuildBrushTip(m_brush, m_sources, m_random);
    if (m_tip.isNull()) return false;
    if (m_brush.fromPicture) {
        m_covered = NothingCovered(Before().size());
        // Taken once here, as the dabs of such a stroke all share one bias. For other brushes
        // NextBias takes a new one each time.
        m_bias = Settings().TakeBias();
    }
    m_opacity = PercentToByte(m_brush.maxOpacity);
    // The foreground comes first because PixelAt falls back on m_color: a press outside the
    // picture keeps this colour.
    m_color = Options().foreground;
    m_replaces =
        Settings().Current() == kToolColorReplace && m_brush.colorSource != BrushSettings::Foreground;
    if (m_brush.colorOnly && m_brush.colorSource == BrushSettings::Background) m_color = Options().background;
    if (m_brush.colorOnly && m_brush.colorSource == BrushSettings::PickedAtPress)
        m_color = PixelAt(Layer().picture, event.layer);
    m_mouse = event.layer;
    // A dynamic brush paints nothing before Finish, so it needs no timer even when it sprays.
    if (m_brush.spray && !m_brush.IsDynamic()) m_spray.start();
    return true;
}

QRgb ToolBrush::PixelAt(const QImage& painted, QPoint point) const {
    // Brushes that work from the picture, and colour replacement, read the layer as it was before
    // the stroke, so their own paint doesn't affect the colour they pick.
    const QImage& picture = m_brush.fromPicture || m_replaces ? Before() : painted;
    return picture.valid(point) ? picture.pixel(point) : m_color;
}

// Dabs that start from the layer as it was don't add up, but such strokes do.
std::optional<int> ToolBrush::NextBias() {
    if (Settings().Current() == kToolColorReplace) return {};
    if (!m_brush.fromPicture) m_bias = Settings().TakeBias();
    return m_bias;
}

QRgb ToolBrush::NextColor(QPoint point) {
    if (m_brush.colorOnly && m_brush.colorSource == BrushSettings::PickedAtDab)
        m_color = PixelAt(Layer().picture, point);
    if (m_brush.colorWay == BrushSettings::AnyColor) {
        // Three separate declarations fix the order of the draws. As arguments of one call they
        // could be evaluated in any order.
        const int r = m_random.Below(255), g = m_random.Below(255), b = m_random.Below(255);
        m_color = qRgb(r, g, b);
    }
    return m_color;
}

void ToolBrush::FirstDab(QPoint point) {
    if (m_brush.IsDynamic() || !m_brush.spray) Change(Dab(point));
}

QRect ToolBrush::Dabs(const std::vector<QPoint>& way) {
    if (m_brush.IsDynamic()) {
        m_way.insert(m_way.end(), way.begin(), way.end());
        Repaint();
        // The empty rectangle says that no pixel has changed yet; Repaint just shows the longer
        // way.
        return {};
    }
    if (m_brush.spray && !m_brush.arrange) return {};  // the timer paints
    if (!m_brush.colorOnly || m_brush.colorSource != BrushSettings::PickedAtDab) return Stamp(way);
    QRect changed;  // each dab may have changed the colour that the next one picks
    for (const QPoint& point : way) changed |= Stamp({point});
    return changed;
}

QRect ToolBrush::Stamp(const std::vector<QPoint>& points) {
    std::vector<BrushDab> dabs;
    for (const QPoint& point : points) {
        // The colour is also drawn once per point and not per tip. If TipRow gives 3 places, 4
        // points make 12 dabs from 4 calls.
        const QRgb color = NextColor(point);
        const std::optional<int> bias = NextBias();  // one for a whole row of tips
        if (m_replaces)
            dabs.push_back({point, Options().foreground, color});
        else if (m_brush.arrange)
            for (const QPoint& place : TipRow(point, m_brush, m_tip.width()))
                dabs.push_back({place, color, {}, bias});
        else
            dabs.push_back({point, color, {}, bias});
    }
    return Render(Target().picture, m_tip, m_brush, dabs, m_opacity);
}

QRect ToolBrush::Render(QImage& picture, const QImage& tip, const BrushSettings& brush,
                        const std::vector<BrushDab>& dabs, int opacity) {
    StrokeTarget target{picture, Before()};
    if (!m_covered.isNull()) target.covered = &m_covered;
    return RenderBrushStroke(target, tip, brush, dabs, opacity);
}

void ToolBrush::Spray() {
    const SprayDab dab = NextSprayDab(m_mouse, m_tip.size(), m_opacity, m_brush, m_random);
    // The tip is rebuilt before the dab is painted, so the new one counts from this dab on.
    if (dab.newTip) m_tip = BuildBrushTip(m_brush, m_sources, m_random);
    Change(Render(Target().picture, m_tip, m_brush, {{dab.place, NextColor(dab.place), {}, NextBias()}},
                  dab.opacity));
}

bool ToolBrush::Finish() {
    if (!m_brush.IsDynamic()) return true;
    // A way of fewer than two points is given up and leaves the layer as it was.
    if (m_way.size() < 2) return false;
    // Each place of the way has a tip of its own, which takes long. The window draws the layer meanwhile.
    QImage picture = Target().picture;
    QRect changed;
    // The work paints into a copy, which parts from the shared pixels at the first write. The
    // layer gets the result only after success, so work that is broken off leaves no half-painted
    // stroke.
    const Status status = RunLong(&View(), [&] { changed = PaintRecorded(picture); });
    if (!FrameOf(View()).Succeeded(status)) return false;
    Target().picture = picture;
    Change(changed);
    return true;
}

QRect ToolBrush::PaintRecorded(QImage& picture) {
    const int count = static_cast<int>(m_way.size());
    std::vector<QRgb> colors;
    if (m_brush.colorWay == BrushSettings::GradientColor) colors = m_brush.gradient.BuildColourTable(count);
    // A table with one colour per place overrides the brush colour. Without a gradient it is empty
    // and m_color is used.
    const bool ownColors = static_cast<int>(colors.size()) == count;
    QRect changed;
    WorkPass pass(count);
    // The progress moves on in the loop header, so places skipped by `continue` are counted as
    // well.
    for (int i = 0; i < count; ++i, pass.Advance()) {
        const BrushSettings brush = AlongStroke(m_brush, i, count);
        // Zoomed out, most of a way may lie beside the layer: those tips need not be built.
        const QPoint reach(brush.size, brush.size);
        // The reach is the full brush size on every side. With size 40, a point at x = -50 covers
        // about -90 to -10 and is skipped.
        if (!QRect(m_way[i] - reach, m_way[i] + reach).intersects(picture.rect())) continue;
        const QImage tip = BuildBrushTip(brush, m_sources, m_random);
        if (m_brush.colorOnly && m_brush.colorSource == BrushSettings::PickedAtPress)
            m_color = PixelAt(picture, m_way[i]);
        const QRgb color = ownColors ? colors[i] : m_color;
        // A gradient brings its own opacity: an entry with alpha 128 is painted at 128, and
        // m_opacity is left out.
        changed |= Render(picture, tip, brush, {{m_way[i], color, {}, NextBias()}},
                          ownColors ? qAlpha(color) : m_opacity);
    }
    return changed;
}

void ToolBrush::Reset() {
    m_spray.stop();
    m_way.clear();
    // Drops the cover, so the next stroke doesn't find places marked by this one.
    m_covered = QImage();
    Repaint();
}

void ToolBrush::Paint(QPainter& painter, const ViewMap&) {
    if (m_way.empty()) return;
    // The recorded points are in layer pixels, so the map passed in isn't the one to use.
    const ViewMap map = View().LayerMap();
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(Qt::red, 2 * kDotRadius, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    QPolygonF way;
    for (const QPoint& point : m_way) {
        // Half a pixel leads to the middle: at four times the size, pixel 10 lies at 42 from the
        // layer's edge and not at 40.
        const QPointF at = map.ToView(QPointF(point) + QPointF(0.5, 0.5));
        // Points less than 5 window pixels from the last one kept are left out, which keeps the
        // line short when zoomed out.
        if (way.isEmpty() || (at - way.last()).manhattanLength() >= kDotRadius) way << at;
    }
    painter.drawPolyline(way);
    painter.restore();
}
