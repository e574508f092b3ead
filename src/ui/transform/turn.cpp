/*
 * Mirrors and rotates the current layer. Each command supplies two changes, one for a whole layer,
 * whose size may change, and one for a selection's box, whose size may not; Turn picks between
 * them and passes the matching transform along with the first. Angles count anticlockwise
 * throughout.
 */
#include "core/transform/turn.h"

#include "core/transform/lay_back.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/transform/image_commands.h"
#include "ui/widgets/ask.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

namespace {

using Change = PreviewSession::Change;

// The whole layer may get another size; the box of a selection must keep its own.
void Turn(const CommandContext& context, const QString& step, const QTransform& turn, const Change& layer,
          const Change& box) {
    if (context.document->CurrentLayer().selection.IsValid()) {
        ChangeLayer(context, step, box);
        return;
    }
    // A Change works in place, but ReshapeLayer wants a picture returned, so the parameter is
    // taken by value and serves as the copy.
    const auto change = [&](QImage picture) {
        layer(picture);
        return picture;
    };
    ReshapeLayer(context, step, change, {}, turn);
}

CommandHandler Mirrors(const QString& step, double across, double down, const Change& mirror) {
    return [=](const CommandContext& context) {
        // Mirroring keeps the size, so one change serves both the layer and the box.
        Turn(context, step, QTransform::fromScale(across, down), mirror, mirror);
    };
}

// In a selection the turned piece stands in the bottom left corner of the box.
CommandHandler TurnsQuarter(const QString& step, int degrees) {
    return [=](const CommandContext& context) {
        // QTransform turns clockwise on screen, where y runs downwards, hence the minus.
        Turn(
            context, step, QTransform().rotate(-degrees),
            [=](QImage& picture) { picture = RotatePicture(picture, degrees); },
            [=](QImage& box) {
                // A box 300 wide and 100 high turns into 100 × 300. Placed at y = 100 - 300 =
                // -200, its lower edge meets the box's at 100.
                LayBackWhole(box, RotatePicture(box, degrees), {0, box.height() - box.width()});
            });
    };
}

struct CImageRotateDlg {
    int angle = 0;
    bool inOutline = false;
    int startX = 0, startY = 0, axisX = 50, axisY = 50;  // per cent

    void Rows(BoundForm& form) {
        form.Number(u"角度"_s, angle, -360, 360, u"度"_s)->setToolTip(u"逆时针方向，负数是顺时针"_s);
        form.Check(u"原轮廓内旋转"_s, inOutline);
        const auto percent = [&](const QString& label, int& value) {
            ValueRow* row = form.Number(label, value, 0, 100, u"%"_s);
            // Turned reads these four values only when inOutline is set, so their rows follow that
            // check box.
            form.Follow([=, this] { EnableIfRead(row, inOutline, u"只在原轮廓内旋转时起作用"_s); });
        };
        percent(u"起始点X"_s, startX);
        percent(u"起始点Y"_s, startY);
        percent(u"中心轴X"_s, axisX);
        percent(u"中心轴Y"_s, axisY);
        form.setMinimumWidth(320);
    }

    QImage Turned(const QImage& picture) const {
        if (!inOutline) return RotatePicture(picture, angle);
        const double width = picture.width(), height = picture.height();
        // The shift is in whole pixels and the axis is not: 50 per cent of a width of 333 gives a
        // shift of 166 but an axis at 166.5.
        const QPoint shift(picture.width() * startX / 100, picture.height() * startY / 100);
        return RotateInPlace(picture, angle, {width * axisX / 100, height * axisY / 100}, shift);
    }
};

void OnImageRotate(const CommandContext& context) {
    context.document->PutBackPreviews();
    CImageRotateDlg values;
    if (!Ask(&context.frame, u"自由旋转"_s, values)) return;
    // Rotating inside the outline leaves the layer's box as it was, so no turn is passed on.
    Turn(
        context, u"任意旋转"_s, values.inOutline ? QTransform() : QTransform().rotate(-values.angle),
        [=](QImage& picture) { picture = values.Turned(picture); },
        [=](QImage& box) {
            // The turned piece is centred on the box: 140 wide on a box of 100 starts at -20, and
            // what sticks out at the sides is lost.
            const QImage turned = values.Turned(box);
            LayBackVisible(box, turned,
                           {(box.width() - turned.width()) / 2, (box.height() - turned.height()) / 2});
        });
}

}  // namespace

void AddTurnCommands(CommandTable& commands) {
    commands.Handle(kFlipHorizontal, Mirrors(u"水平翻转"_s, -1, 1, FlipHorizontal));
    commands.Handle(kFlipVertical, Mirrors(u"垂直翻转"_s, 1, -1, FlipVertical));
    // Two flips, one after the other, make a half turn, which matches the scale of -1 both ways.
    commands.Handle(kRotateHalf, Mirrors(u"旋转180度"_s, -1, -1, [](QImage& picture) {
                        FlipHorizontal(picture);
                        FlipVertical(picture);
                    }));
    // 270 degrees anticlockwise is the quarter turn clockwise.
    commands.Handle(kRotateClockwise, TurnsQuarter(u"顺时针旋转90度"_s, 270));
    commands.Handle(kRotateAnticlockwise, TurnsQuarter(u"逆时针旋转90度"_s, 90));
    commands.Handle(kRotateFree, OnImageRotate);
}
