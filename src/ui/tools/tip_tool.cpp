#include "ui/tools/tip_tool.h"

#include <QRandomGenerator>

#include "core/base/random.h"
#include "core/brush/brush_tip.h"
#include "core/tools/tool_brush.h"

bool TipTool::Begin(const CanvasEvent& event) {
    m_brush = BrushOf(Settings().Current(), Options());
    const QImage tip = BuildOneTip(m_brush);
    m_dab = tip.isNull() ? nullptr : Prepare(event, tip);
    return m_dab != nullptr;
}

QImage BuildOneTip(const BrushSettings& brush) {
    static TipSources sources;  // so that no press waits for a file that the last one has read
    Random random(QRandomGenerator::global()->generate());
    return BuildBrushTip(brush, sources, random);
}
