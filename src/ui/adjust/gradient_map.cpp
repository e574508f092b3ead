/*
 * Colours a layer by a gradient, either by mapping its pixels or along a line drawn by hand. Rows,
 * the file buttons and the canvas picker all change the dialog's fields, and Apply chooses between
 * the two ways from them. The dialog is modeless, so selection and layers may change while it is
 * open; the refresh function keeps the origin current for that reason.
 */
#include "core/adjust/gradient_map.h"
#include <QCheckBox>
#include <QLabel>
#include <QLayout>
#include <QPushButton>
#include <algorithm>
#include <optional>
#include "core/base/gradient_file.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/canvas/view.h"
#include "ui/look/style.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/preview/canvas_picker.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/button_rows.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/file_dialog_ex.h"
#include "ui/widgets/gradient_rows.h"
#include "ui/widgets/gradient_template_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr float kFirstMiddle = 0.45f;

// Empty when the user cancels.
QString AskSchemePath(CFileDialogEx::Kind kind, const QString& title, QWidget* parent) {
    CFileDialogEx dialog(kind, title, {u"Colour Scheme (*.cip)"_s}, parent);
    if (kind == CFileDialogEx::Save) dialog.selectFile(u"Untitled.cip"_s);
    return dialog.exec() == QDialog::Accepted ? dialog.Path() : QString();
}

struct CImageGradientDlg {
    CGradient gradient = GradientTemplate(kFirstMiddle);
    // Kept as a number for the list, whose rows must therefore stand in the order of
    // GradientMapping.
    int mapping = static_cast<int>(GradientMapping::Grey);
    bool reverse = false;
    std::optional<QLine> line;  // on the layer; drawn by hand
    int radius = 10;
    QPoint origin;  // on the layer, of the part that Apply is given

    // Must be declared before the picker, which is constructed from it.
    CVEMOView* view;
    const CLayerImage* layer;
    CanvasPicker picker;

    explicit CImageGradientDlg(const CommandContext& context)
        : view(context.view), layer(&context.document->CurrentLayer()), picker(*view) {}

    bool IsFill() const { return mapping == static_cast<int>(GradientMapping::Across); }
    // The line is kept when another mapping is chosen but doesn't count there; going back to 自由填充
    // brings it into use again.
    bool IsManual() const { return IsFill() && line; }

    void Rows(BoundForm& form) {
        // So many rows must stand closer to fit a screen 768 high that has a task bar.
        form.layout()->setSpacing(house::kGap / 2);
        form.List(u"方式"_s, mapping,
                  {u"按灰度映射"_s, u"按红色映射"_s, u"按绿色映射"_s, u"按蓝色映射"_s, u"自由填充"_s});
        FieldRow* reverseRow = form.Check(u"反向"_s, reverse);
        form.Follow(
            [=, this] { EnableIfRead(reverseRow, !IsManual(), u"手工应用时，方向由画出的线决定"_s); });
        // The gradient rows are made before FileRow is called, because its load button holds a
        // reference to them. They must last as long as that button.
        FileRow(form, *new GradientRows(form, gradient, u"节点"_s));
        ManualRows(form);
    }

    void ManualRows(BoundForm& form) {
        form.Heading(u"手工渐变参数"_s);
        auto* manual = new QCheckBox(u"手工应用"_s);
        QObject::connect(manual, &QCheckBox::clicked, &form, [this, &form](bool on) {
            // The old line goes first, so ticking the box has no effect on the picture until a new
            // line has been drawn.
            line.reset();
            if (!on) return form.TellChanged();
            picker.PickLine(form, [this](QLine drawn) {
                // A line whose two ends are the same point gives no direction. It is dropped, and
                // the next refresh unticks the box.
                if (!drawn.isNull()) line = drawn;
            });
        });
        FieldRow* manualRow = form.Add(QString(), manual);
        ValueRow* radiusRow = form.Number(u"渐变宽度(半径）"_s, radius, 1, 100);
        auto* limits = new QLabel(u"最小值为1，最大值为：本图长度和宽度的最小值"_s);
        form.Add(limits);
        QObject::connect(radiusRow, &ValueRow::Finished, &form, [this] { CheckRadius(); });
        // A new selection moves the origin, which is worked out in the refresh function below.
        QObject::connect(view->GetDocument(), &CVEMODoc::SelectionChanged, &form, &BoundForm::Refresh);
        form.Follow([=, this] {
            manual->setChecked(line.has_value());
            EnableIfRead(manualRow, IsFill(), u"只在“自由填充”时起作用"_s);
            EnableIfRead(radiusRow, IsManual(), u"只在“手工应用”时起作用"_s);
            limits->setEnabled(IsManual());
            // The layer may have left the document in the meantime; its pointer must not be
            // followed then, and the last origin stays.
            if (view->GetDocument()->IndexOf(layer) < 0) return;
            // Cut to the layer, since a selection can reach beyond it: one that starts at (-10,
            // 20) gives the origin (0, 20). Without a selection the origin is (0, 0).
            origin = layer->selection.IsValid() ? (layer->selection.GetRect() & layer->Bounds()).topLeft()
                                                : QPoint();
        });
    }

    void CheckRadius() const {
        const int side = std::min(layer->picture.width(), layer->picture.height());
        // Only tells and leaves the number as it is. On a layer of 300 by 80, a radius of 80
        // passes and 81 brings the message.
        if (side < radius)
            FrameOf(*view).Tell(
                u"您输入的数值已经超过全图的总长度，无法处理。全图可处理的最大长度为：%1。"_s.arg(side));
    }

    void FileRow(BoundForm& form, GradientRows& rows) {
        const auto save = [this, &form] {
            const QString path = AskSchemePath(CFileDialogEx::Save, u"保存"_s, form.window());
            if (!path.isEmpty()) FrameOf(*view).Succeeded(SaveGradient(path, gradient));
        };
        const auto load = [this, &form, &rows] {
            const QString path = AskSchemePath(CFileDialogEx::Open, u"载入"_s, form.window());
            if (path.isEmpty()) return;
            const Result<CGradient> loaded = LoadGradient(path);
            // The result is read only after success; a failed load is reported and leaves the
            // present gradient in place.
            if (FrameOf(*view).Succeeded(loaded.GetStatus())) rows.Replace(*loaded);
        };
        AddSideBySide(form, QString(), {NewButton(u"保存"_s, save), NewButton(u"载入"_s, load)});
    }

    void Apply(QImage& picture) const {
        // The line is in layer coordinates but the picture may be only a part: with the origin
        // (100, 50), a line from (120, 80) starts at (20, 30) here. Reverse isn't passed on, as
        // the line has its own direction.
        if (IsManual())
            ApplyAlongLine(picture, gradient, line->translated(-origin), radius);
        else
            MapImage(picture, gradient, GradientMapping(mapping), reverse);
    }
};

}  // namespace

void AddGradientMap(CMainFrame& frame) {
    frame.Commands().Handle(
        kAdjustGradientMap,
        OpensDialog<CImageGradientDlg>({.title = u"渐变映射"_s, .step = u"渐变映射"_s, .modeless = true}));
}
