/*
 * Lets the user shape one curve in a box and applies it as a table of bytes to the chosen channel.
 * The box's signals lead to a function that copies its table into the dialog and reports a change;
 * Apply then picks the routine by the list row. There is one table for all rows, so changing the
 * channel moves the same curve to another channel. The mouse buttons keep no state of their own
 * but follow the box.
 */
#include <QLabel>
#include <QPushButton>
#include <utility>
#include "core/effect/channel_curves.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/adjust/point_buttons.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/button_rows.h"
#include "ui/widgets/curve_box.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/shade_button.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Rows of the channel list; those between kBlue and kContrast are the CurveChannels in their order.
enum { kRgb, kRed, kGreen, kBlue, kContrast = 13 };

void AddReadout(BoundForm& form, CurveBox* box) {
    auto* readout = new QLabel;
    const auto show = [readout](const QString& input, const QString& output) {
        readout->setText(u"输入：%1　输出：%2"_s.arg(input, output));
    };
    // The label is the context of both connections, so they end with it.
    QObject::connect(box, &CurveBox::Pointed, readout, [show](int input, int output) {
        show(QString::number(input), QString::number(output));
    });
    QObject::connect(box, &CurveBox::PointedAway, readout, [show] { show({}, {}); });
    // Shows the empty text at once, before the mouse has been in the box.
    show({}, {});
    form.Add(QString(), readout);
}

// The buttons say what the mouse does in the box. 黑场 and 白场 let it move the ends of the curve.
void AddHandButtons(BoundForm& form, CurveBox* box) {
    using Hand = CurveBox::Hand;
    auto* curve = new CShadeButton(u"曲线"_s);
    auto* free = new CShadeButton(u"自由"_s);
    curve->SetToolTipText(u"在曲线上点击添加控制点，拖动移动，右击删除"_s);
    free->SetToolTipText(u"直接用鼠标画出曲线"_s);
    for (CShadeButton* button : {curve, free}) button->SetShade(6, 8, 30, 0, 0);
    QPushButton* automatic = NewButton(u"自动"_s, {});
    AddSideBySide(form, QString(), {curve, free, automatic});
    const auto points = AddPointButtons(form);
    // Both buttons stay in the row but are greyed, with the reason as their tip.
    for (QWidget* unread : QList<QWidget*>{automatic, points[kGreyPoint]})
        EnableIfRead(unread, false, u"此项对曲线没有作用"_s);

    const std::pair<QAbstractButton*, Hand> hands[] = {{curve, Hand::Points},
                                                       {free, Hand::Draw},
                                                       {points[kBlackPoint], Hand::Start},
                                                       {points[kWhitePoint], Hand::End}};
    for (const auto& [button, hand] : hands) {
        button->setCheckable(true);
        QObject::connect(button, &QAbstractButton::clicked, box, [box, hand = hand, &form](bool on) {
            // Pressing an active button again goes back to moving points: 黑场 pressed twice gives
            // Points. Drawing is the exception and stays on, so 曲线 is the way out of it.
            box->SetHand(on || hand == Hand::Draw ? hand : Hand::Points);
            // Makes the functions given to Follow run, so that the other buttons are released when
            // the hand changes.
            form.Refresh();
        });
        form.Follow([box, button = button, hand = hand] { button->setChecked(box->GetHand() == hand); });
    }
}

struct CImageGammaDlg {
    int channel = kRgb;
    ByteTable table = ControlCurve().Table();

    void Rows(BoundForm& form) {
        form.List(u"通道"_s, channel,
                  {u"RGB"_s, u"红"_s, u"绿"_s, u"蓝"_s, u"CMYK"_s, u"青"_s, u"洋红"_s, u"黄"_s, u"黑"_s,
                   u"HSV"_s, u"色相"_s, u"饱和度"_s, u"明度"_s, u"对比度"_s});
        auto* box = new CurveBox;
        const auto take = [this, box, &form] {
            ByteTable next = box->Table();
            // A freehand curve has no control points to take ends from, so only a curve made of
            // points passes its ends along.
            box->IsDrawn() ? TakeInLooseEnds(next) : TakeInLooseEnds(next, box->Curve().Ends());
            // The exchange stores the new table and returns the old one for comparison. When
            // Finished brings the table that Moved already brought, nothing is reported twice.
            if (std::exchange(table, next) != next) form.TellChanged();
        };
        QObject::connect(box, &CurveBox::Moved, &form, take);
        QObject::connect(box, &CurveBox::Finished, &form, take);
        form.Add(QString(), box);
        AddReadout(form, box);
        AddHandButtons(form, box);
    }

    void Apply(QImage& picture) const {
        // Must come before the next test, since 13 is also greater than kBlue.
        if (channel == kContrast) return ApplyGreyContrastTable(picture, table);
        // Moves the list rows to the enumeration's start: CMYK, row 4, becomes 4 - 3 - 1 = 0, and
        // 明度, row 12, becomes 8. New list rows must keep both in step.
        if (channel > kBlue) return ApplyChannelTable(picture, table, CurveChannel(channel - kBlue - 1));
        ChannelTables tables;
        // The RGB row sets all three tables; a single colour sets its own and leaves the other two
        // as ChannelTables starts them.
        if (channel == kRgb || channel == kRed) tables.red = table;
        if (channel == kRgb || channel == kGreen) tables.green = table;
        if (channel == kRgb || channel == kBlue) tables.blue = table;
        ApplyTables(picture, tables);
    }
};

}  // namespace

void AddCurves(CMainFrame& frame) {
    frame.Commands().Handle(
        kAdjustCurves, OpensDialog<CImageGammaDlg>(
                           {.title = u"全面的曲线调整"_s, .step = u"统一的曲线调整"_s, .modeless = true}));
}
