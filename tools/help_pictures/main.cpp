// Takes the pictures of the help pages and of the README: the program works on a small painting, and its
// canvas, panels and window are photographed. Run it with `ninja help_pictures` when the look of the program
// has changed.
#include <QDir>
#include <QLinearGradient>
#include <QPainterPath>
#include <cmath>

#include "core/adjust/recolor.h"
#include "core/adjust/shadow_highlight.h"
#include "core/adjust/tone.h"
#include "ui/look/style.h"
#include "ui/panels/history_page.h"
#include "ui/panels/layer_page.h"
#include "ui/program_fixture.h"
#include "ui/widgets/cell_list.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QSize kWhole(208, 130);  // as wide as a page of the help bar
constexpr QSize kHalf(101, 76);

QPainterPath Hill(QSize size, double base, double height, double phase) {
    QPainterPath path(QPointF(0, size.height()));
    for (int x = 0; x <= size.width(); ++x) {
        const double t = 6.0 * x / size.width() + phase;
        path.lineTo(x, size.height() * (base - height * (std::sin(t) + 0.5 * std::sin(2.3 * t))));
    }
    path.lineTo(size.width(), size.height());
    return path;
}

// A red balloon over hills in the evening.
QImage Painting(QSize size) {
    const QSize large = size * 4;
    QImage picture(large, QImage::Format_ARGB32);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    QLinearGradient sky(0, 0, 0, large.height());
    sky.setColorAt(0, QColor(92, 142, 190));
    sky.setColorAt(0.6, QColor(236, 206, 168));
    painter.fillRect(picture.rect(), sky);
    const struct {
        double base, height, phase;
        QColor color;
    } hills[] = {
        {0.66, 0.05, 1, {128, 146, 158}}, {0.76, 0.06, 3, {84, 112, 96}}, {0.9, 0.05, 5, {38, 58, 44}}};
    for (const auto& hill : hills) {
        painter.setBrush(hill.color);
        painter.drawPath(Hill(large, hill.base, hill.height, hill.phase));
    }

    const double r = large.height() * 0.2;
    const QPointF middle(large.width() * 0.62, large.height() * 0.34);
    QPainterPath balloon;
    balloon.addEllipse(middle, r, r);
    QPolygonF skirt{{middle.x() - 0.86 * r, middle.y() + 0.5 * r},
                    {middle.x() + 0.86 * r, middle.y() + 0.5 * r},
                    {middle.x() + 0.2 * r, middle.y() + 1.5 * r},
                    {middle.x() - 0.2 * r, middle.y() + 1.5 * r}};
    QPainterPath low;
    low.addPolygon(skirt);
    low.closeSubpath();
    balloon = balloon.united(low);
    QLinearGradient red(middle.x() - r, 0, middle.x() + r, 0);
    red.setColorAt(0, QColor(222, 72, 52));
    red.setColorAt(1, QColor(168, 34, 34));
    painter.fillPath(balloon, red);
    painter.fillRect(QRectF(middle.x() - 0.18 * r, middle.y() + 1.65 * r, 0.36 * r, 0.3 * r),
                     QColor(70, 46, 32));
    painter.end();
    return picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

QDir g_folder;

void Keep(const QImage& picture, const QString& name) {
    picture.convertToFormat(QImage::Format_RGB888).save(g_folder.filePath(name + u".png"_s), "PNG", 0);
}

// The painting before and after a change.
void KeepPair(const QString& name, const std::function<void(QImage&)>& change, int darken = 100) {
    QImage before = Painting(kHalf);
    if (darken != 100) ApplyToneAdjustments(before, {.brightness = darken});
    QImage after = before;
    change(after);
    QImage both(kWhole.width(), kHalf.height(), QImage::Format_ARGB32);
    both.fill(house::kField);
    QPainter painter(&both);
    painter.drawImage(0, 0, before);
    painter.drawImage(both.width() - after.width(), 0, after);
    painter.end();
    Keep(both, name);
}

void KeepCanvas(Program& program, const QString& name) {
    const QRectF canvas = program.View().Map().ToView(QRectF(QPointF(), QSizeF(kWhole)));
    Keep(program.View().viewport()->grab(canvas.toRect()).toImage(), name);
}

void KeepList(const QWidget* page, int height, const QString& name) {
    const std::unique_ptr<CellList> list(page->findChild<CellList*>());
    list->setParent(nullptr);
    list->resize(kWhole.width(), height);
    Keep(list->grab().toImage(), name);
}

std::vector<QPoint> Wave(int y, int height) {
    std::vector<QPoint> way;
    for (int x = 20; x <= kWhole.width() - 20; x += 3)
        way.emplace_back(x, y + qRound(height * std::sin(x / 24.0)));
    return way;
}

void TakeCanvas() {
    Program program;
    program.Add(Painting(kWhole));
    program.frame.Tools().Choose(kToolRectMarquee);
    program.Drag({{88, 10}, {120, 60}, {170, 104}});
    KeepCanvas(program, u"marquee"_s);

    program.frame.Tools().Choose(kToolMagicWand);
    program.Options().m_nMagicWandTolerance = 60;
    program.Click({130, 45});
    KeepCanvas(program, u"wand"_s);
}

void TakeBrush() {
    Program program;
    QImage paper(kWhole, QImage::Format_ARGB32);
    paper.fill(Qt::white);
    program.Add(paper);
    const struct {
        int size, y;
        QRgb color;
    } strokes[] = {{6, 24, qRgb(40, 90, 140)}, {16, 62, qRgb(200, 60, 45)}, {28, 104, qRgb(225, 165, 60)}};
    for (const auto& stroke : strokes) {
        program.Options().m_nBrushSize = stroke.size;
        program.frame.Tools().Choose(kToolBrush);
        program.frame.Tools().SetForeground(stroke.color);
        program.Drag(Wave(stroke.y, 8));
    }
    KeepCanvas(program, u"brush"_s);
}

void TakePanels() {
    Program program;
    program.Add(Painting(kWhole), u"气球"_s);
    for (const QString& name : {u"云"_s, u"文字"_s}) {
        QImage clear(kWhole, QImage::Format_ARGB32);
        clear.fill(Qt::transparent);
        program.Document().AddLayer(std::make_unique<CLayerImage>(clear, name), u"新图层"_s);
    }
    program.Document().SetCurrentLayer(0);
    KeepList(program.frame.findChild<CPropertyLayerLayerDlg*>(), 86, u"layers"_s);
}

void TakeHistory() {
    Program program;
    program.Add(Painting(kWhole), u"气球"_s);
    program.frame.Tools().Choose(kToolBrush);
    program.Drag(Wave(60, 4));
    program.frame.Commands().Run(kAdjustDesaturate);
    program.frame.Commands().Run(kAdjustInvert);
    program.frame.Commands().Run(kStepBack);
    KeepList(program.frame.findChild<CPropertyInfoHistoryDlg*>(), 114, u"history"_s);
}

// The whole window at work, for the front page of the project.
void TakeWindow(const QString& file) {
    Program program;
    program.frame.resize(1360, 920);
    program.Add(Painting({780, 560}), u"气球.jpg"_s);
    program.frame.Tools().Choose(kToolMagicWand);
    program.Options().m_nMagicWandTolerance = 60;
    program.Click({470, 190});
    program.frame.Tools().Choose(kToolBrush);
    program.frame.Tools().SetForeground(qRgb(245, 190, 70));
    program.Drag({{380, 150}, {480, 180}, {590, 150}});
    program.Drag({{380, 215}, {480, 245}, {590, 215}});
    QTest::qWait(1000);  // the thumbnails of the tips are made in the background
    program.frame.grab().save(file);
}

}  // namespace

int main(int argc, char** argv) {
    QApplication app(argc, argv);
    ApplyHouseStyle(app);
    if (argc != 3) return 2;
    g_folder = QDir(QString::fromLocal8Bit(argv[1]));

    KeepPair(
        u"brightness"_s, [](QImage& p) { ApplyToneAdjustments(p, {.brightness = 125, .contrast = 125}); },
        75);
    KeepPair(
        u"shadow"_s, [](QImage& p) { ShadowHighlight(p, {.shadowAmount = 100, .shadowThreshold = 70}); }, 75);
    KeepPair(u"desaturate"_s, Desaturate);
    KeepPair(u"invert"_s, Invert);
    KeepPair(u"threshold"_s, [](QImage& p) { Threshold(p, 128); });
    KeepPair(u"posterize"_s, [](QImage& p) { Posterize(p, 4); });
    TakeCanvas();
    TakeBrush();
    TakePanels();
    TakeHistory();
    TakeWindow(QString::fromLocal8Bit(argv[2]));
    return 0;
}
