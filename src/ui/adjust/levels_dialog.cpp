/*
 * Sets input and output levels through stops on grey ramps, number rows and colours picked from
 * the canvas. All three write to the fields inherited from LevelsSettings. A dragged stop changes
 * a field and calls TellChanged; the followers then bring the white points and the ramps back in
 * line with the fields. Apply reads nothing but the resulting options.
 */
#include <QKeyEvent>
#include <algorithm>
#include <vector>
#include "core/adjust/levels.h"
#include "ui/adjust/adjust_commands.h"
#include "ui/adjust/point_buttons.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/gradient_ctrl.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kLeastRange = 2;  // levels between a black and a white point

// A grey ramp whose stops can be moved, but neither added nor removed.
class LevelsBar : public CGradientCtrl {
  public:
    explicit LevelsBar(const std::vector<int>& greys) {
        SetPegSide(GradientBar::RightOrTop, false);
        SetPegSide(GradientBar::LeftOrBottom, true);
        SetTooltipTemplate({});
        for (const int grey : greys) {
            const int index = GetGradient().AddPeg(qRgb(grey, grey, grey), grey / 255.0f, 0);
            // The id is kept because an index only tells a peg's present place on the ramp. The
            // order of the greys fixes which stop is which.
            m_ids.push_back(GetGradient().GetPeg(index).GetId());
        }
    }

    // Stops count as they were given, wherever the hand has taken them.
    int StopAt(int index) const {
        // An id that isn't in the list gives the number of stops, one past the last.
        return static_cast<int>(std::ranges::find(m_ids, GetGradient().GetPeg(index).GetId()) -
                                m_ids.begin());
    }
    double LevelAt(int index) const { return GetGradient().GetPeg(index).position * 255.0; }

    // Expects one level per stop, in the order of the constructor's greys.
    void ShowLevels(const std::vector<double>& levels) {
        for (size_t stop = 0; stop < m_ids.size(); ++stop) {
            const int index = GetGradient().IndexFromId(m_ids[stop]);
            // The colour is read back and set again, so only the position changes: level 51 lands
            // at 0.2.
            GetGradient().SetPeg(index, GetGradient().GetPeg(index).color,
                                 static_cast<float>(levels[stop] / 255), 0);
        }
        update();
    }

  protected:
    // The squares at the ends don't move, so a hand that takes one gets the stop of that end.
    void mousePressEvent(QMouseEvent* event) override {
        // The base class goes first, since the lines below correct the selection that it makes.
        CGradientCtrl::mousePressEvent(event);
        if (GetSelIndex() == CGradient::kStartPeg) SetSelIndex(0);
        if (GetSelIndex() == CGradient::kEndPeg) SetSelIndex(GetGradient().GetPegCount() - 1);
    }

    // Enter belongs to the dialog.
    void keyPressEvent(QKeyEvent* event) override {
        // An ignored key event goes on to the parent widget. Delete and Backspace are kept from
        // the base class too, so that no stop listed in m_ids is lost to them.
        switch (event->key()) {
            case Qt::Key_Delete:
            case Qt::Key_Backspace:
            case Qt::Key_Return:
            case Qt::Key_Enter:
                return event->ignore();
            default:
                CGradientCtrl::keyPressEvent(event);
        }
    }

  private:
    std::vector<int> m_ids;
};

// Black halts two levels below white: with white at 100, a drag to 120 gives 98. White is held
// only to its least value of 3 here; dragged to 40 while black is 50, it is raised to 52 by the
// follower in Rows.
void MoveEnd(bool isBlack, double level, int& black, int& white) {
    if (isBlack)
        black = std::min(qRound(level), white - kLeastRange);
    else
        white = std::max(qRound(level), 3);
}

struct CImageColorStepDlg : LevelsSettings {
    CanvasPicker picker;

    explicit CImageColorStepDlg(const CommandContext& context) : picker(*context.view) {
        picked = NothingPicked(context.document->CurrentLayer().WholePicture());
    }

    void Rows(BoundForm& form) {
        form.Follow([this] {
            // A white point gives way to its black one.
            white = std::max(white, black + kLeastRange);
            // The black rows end at 253, so a white point raised this way is at most 255.
            outputWhite = std::max(outputWhite, outputBlack + kLeastRange);
        });
        form.List(u"通道"_s, channel, {u"RGB"_s, u"R通道"_s, u"G通道"_s, u"B通道"_s});
        InputRows(form);
        OutputRows(form);
        form.Gap();
        AddEyedroppers(form, picker, [this](TonePoint point, QRgb color) { TakeColor(point, color); });
    }

    void InputRows(BoundForm& form) {
        enum { kBlackStop, kGreyStop };
        auto* bar = new LevelsBar({0, 128, 255});
        QObject::connect(bar, &CGradientCtrl::Moved, &form, [=, this, &form](int index) {
            // The index is the peg's place on the ramp, so StopAt has to say which stop was moved.
            const double level = bar->LevelAt(index);
            if (bar->StopAt(index) == kGreyStop)
                midpoint = std::clamp(qRound((level - black) * 100 / (white - black)), 1, 99) / 100.0;
            else
                MoveEnd(bar->StopAt(index) == kBlackStop, level, black, white);
            form.TellChanged();
        });
        // Drawing from the fields puts a stop that was dragged too far back at its limit, and
        // moves the grey stop along with either end.
        form.Follow([=, this] {
            bar->ShowLevels({1.0 * black, black + (white - black) * midpoint, 1.0 * white});
        });
        form.Heading(u"输入色阶"_s);
        form.Add(bar);
        form.Number(u"黑"_s, black, 0, 253);
        form.Number(u"中间"_s, midpoint, 0.01, 0.99, 2);
        form.Number(u"白"_s, white, 3, 255);
    }

    void OutputRows(BoundForm& form) {
        auto* bar = new LevelsBar({0, 255});
        QObject::connect(bar, &CGradientCtrl::Moved, &form, [=, this, &form](int index) {
            MoveEnd(bar->StopAt(index) == 0, bar->LevelAt(index), outputBlack, outputWhite);
            form.TellChanged();
        });
        form.Follow([=, this] { bar->ShowLevels({1.0 * outputBlack, 1.0 * outputWhite}); });
        form.Heading(u"输出色阶"_s);
        form.Add(bar);
        form.Number(u"黑"_s, outputBlack, 0, 253);
        form.Number(u"白"_s, outputWhite, 3, 255);
    }

    // A black or a white point takes the place of all that was picked before.
    void TakeColor(TonePoint point, QRgb color) {
        // Only the layer survives the reset. Picking black, then grey, then white leaves just the
        // white pick.
        if (point != kGreyPoint) picked = {.layer = picked.layer};
        (point == kBlackPoint ? picked.black : point == kGreyPoint ? picked.grey : picked.white) = color;
    }

    void Apply(QImage& picture) const { ApplyLevels(picture, Options()); }
};

}  // namespace

void AddLevels(CMainFrame& frame) {
    frame.Commands().Handle(kAdjustLevels, OpensDialog<CImageColorStepDlg>(
                                               {.title = u"色阶"_s, .step = u"色阶"_s, .modeless = true}));
}
