// The program works on the painting, and its canvas, panels and window are photographed.
#include <cmath>

#include "album.h"
#include "ui/panels/history_page.h"
#include "ui/panels/layer_page.h"
#include "ui/program_fixture.h"
#include "ui/widgets/cell_list.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Asks the view where the picture lies and grabs just that part of the widget, so marks that the
// view draws over the picture are included. It counts on a picture of the size kWhole.
void KeepCanvas(const Album& album, Program& program, const QString& name) {
    const QRectF canvas = program.View().Map().ToView(QRectF(QPointF(), QSizeF(kWhole)));
    album.Keep(program.View().viewport()->grab(canvas.toRect()).toImage(), name);
}

void KeepList(const Album& album, const QWidget* page, int height, const QString& name) {
    // Takes the list out of its page for good. Without a parent it is free of the page's layout
    // and can be given its own size, and the pointer alone owns it. It is deleted at the end, so
    // the panel must not be needed again; both callers do this last.
    const std::unique_ptr<CellList> list(page->findChild<CellList*>());
    list->setParent(nullptr);
    list->resize(kWhole.width(), height);
    album.Keep(list->grab().toImage(), name);
}

// The way of a drag, a point every 3 pixels from x = 20 to 188. The sine swings by `height` to
// both sides of y and repeats after about 151 pixels.
std::vector<QPoint> Wave(int y, int height) {
    std::vector<QPoint> way;
    for (int x = 20; x <= kWhole.width() - 20; x += 3)
        way.emplace_back(x, y + qRound(height * std::sin(x / 24.0)));
    return way;
}

void TakeCanvas(const Album& album) {
    Program program;
    program.Add(Painting(kWhole));
    program.frame.Tools().Choose(kToolRectMarquee);
    // The rectangle from (88, 10) to (170, 104) encloses the balloon, which at this size spans
    // about x 103 to 155 and y 18 to 95.
    program.Drag({{88, 10}, {120, 60}, {170, 104}});
    KeepCanvas(album, program, u"marquee"_s);

    program.frame.Tools().Choose(kToolMagicWand);
    program.Options().m_nMagicWandTolerance = 60;
    // Lies on the middle of the balloon, at about (129, 44). The numbers hang on Painting, as
    // those of the marquee do.
    program.Click({130, 45});
    KeepCanvas(album, program, u"wand"_s);
}

void TakeBrush(const Album& album) {
    Program program;
    QImage paper(kWhole, QImage::Format_ARGB32);
    paper.fill(Qt::white);
    program.Add(paper);
    const struct {
        int size, y;
        QRgb color;
    } strokes[] = {{6, 24, qRgb(40, 90, 140)}, {16, 62, qRgb(200, 60, 45)}, {28, 104, qRgb(225, 165, 60)}};
    // The waves swing by 8, so their middle lines keep to y 16 to 32, 54 to 70 and 96 to 112 and
    // leave room for the growing width of the brush.
    for (const auto& stroke : strokes) {
        program.Options().m_nBrushSize = stroke.size;
        program.frame.Tools().Choose(kToolBrush);
        program.frame.Tools().SetForeground(stroke.color);
        program.Drag(Wave(stroke.y, 8));
    }
    KeepCanvas(album, program, u"brush"_s);
}

void TakePanels(const Album& album) {
    Program program;
    program.Add(Painting(kWhole), u"气球"_s);
    // Two clear layers above the painting give the list three rows.
    for (const QString& name : {u"云"_s, u"文字"_s}) {
        QImage clear(kWhole, QImage::Format_ARGB32);
        clear.fill(Qt::transparent);
        program.Document().AddLayer(std::make_unique<CLayerImage>(clear, name), u"新图层"_s);
    }
    // Comes after the adding, so that the photograph shows this layer as the current one.
    program.Document().SetCurrentLayer(0);
    KeepList(album, program.frame.findChild<CPropertyLayerLayerDlg*>(), 86, u"layers"_s);
}

void TakeHistory(const Album& album) {
    Program program;
    program.Add(Painting(kWhole), u"气球"_s);
    program.frame.Tools().Choose(kToolBrush);
    program.Drag(Wave(60, 4));
    program.frame.Commands().Run(kAdjustDesaturate);
    program.frame.Commands().Run(kAdjustInvert);
    // One step back after the last command, so the list also shows a step that has been undone.
    program.frame.Commands().Run(kStepBack);
    KeepList(album, program.frame.findChild<CPropertyInfoHistoryDlg*>(), 114, u"history"_s);
}

}  // namespace

// Each of the four builds a Program of its own, so no document, tool or option passes from one to
// the next.
void TakeToolsAndPanels(const Album& album) {
    TakeCanvas(album);
    TakeBrush(album);
    TakePanels(album);
    TakeHistory(album);
}
