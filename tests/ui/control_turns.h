#pragma once

#include "core/blend/modes.h"
#include "core/promises.h"
#include "ui/controls.h"
#include "ui/dialogs.h"
#include "ui/widgets/curve_box.h"
#include "ui/widgets/hand.h"

// Tables that follow each control of a page to the picture. Beside the page the test keeps values of its own,
// which it hands to the core; a row says which of them a control stands for.

// The row of a list of the core that has this label.
template <class List>
int RowCalled(const List& list, const QString& label) {
    return static_cast<int>(std::ranges::find(list, label, &List::value_type::label) - list.begin());
}

// One turn of a control; `nth` tells those with one label apart.
struct Turn {
    using Hand = std::function<void(QWidget& page)>;

    Turn(const QString& label, Hand hand, std::function<void()> means)
        : label(label), hand(std::move(hand)), means(std::move(means)) {}
    template <class Value>
    Turn(const QString& label, const Setting& setting, Value& variable, Value value, int nth = 0)
        : Turn(
              label, [=](QWidget& page) { Set(page, label, setting, nth); },
              [&variable, value] { variable = value; }) {}

    Turn(const QString& label, int number, int& variable, int nth = 0)
        : Turn(label, Setting(number), variable, number, nth) {}
    Turn(const QString& label, bool on, bool& variable) : Turn(label, Setting(on), variable, on) {}
    Turn(const QString& label, QRgb color, QRgb& variable)
        : Turn(label, Setting(QColor(color)), variable, color) {}
    Turn(const QString& label, Blend mode, int& row, ModeList list = ModeList::Pixel)
        : Turn(label, Setting(BlendLabel(mode)), row,
               static_cast<int>(std::ranges::find(ModesOf(list), mode) - ModesOf(list).begin())) {}
    template <class Row>
    Turn(const QString& label, const QString& item, int& row, const std::vector<Row>& list, int nth = 0)
        : Turn(label, Setting(item), row, RowCalled(list, item), nth) {}

    QString label;
    Hand hand;
    std::function<void()> means;
};

// Clicks the button with this text, or the one in the row with this label.
inline void ClickOn(const QWidget& page, const QString& label, int nth = 0) {
    QWidget* control = ControlOf(page, label, nth);
    ASSERT_TRUE(control && control->isEnabled()) << label.toStdString();
    auto* button = qobject_cast<QAbstractButton*>(control);
    (button ? button : control->findChild<QAbstractButton*>())->click();
}

// Lifts the middle of the curve in the editor that a button opens; the test `takes` the curve from there.
inline Turn Bends(const QString& button, const std::function<void(const CurveBox&)>& takes, int nth = 0) {
    const Use bend = [takes](QDialog& editor) {
        auto* box = editor.findChild<CurveBox*>();
        hand::Key(box, Qt::Key_PageDown);
        for (int i = 0; i < 5; ++i) hand::Key(box, Qt::Key_Up, {}, Qt::ShiftModifier);
        takes(*box);
        Accept(editor);
    };
    return {button, [=](QWidget& page) { Answer({bend}, [&] { ClickOn(page, button, nth); }); }, [] {}};
}

// Makes the turns one on top of the other. Each must change what the core makes of the test's values, so
// that a value which nothing reads fails too, and the page must come to show just that.
inline void ExpectEachTurnShows(QWidget& page, const std::vector<Turn>& turns,
                                const std::function<QImage()>& wanted,
                                const std::function<bool(const QImage& wanted)>& shows) {
    QImage before = wanted();
    for (const Turn& turn : turns) {
        SCOPED_TRACE(testing::Message() << turn.label.toStdString() << ", row " << &turn - turns.data());
        ASSERT_NO_FATAL_FAILURE(turn.hand(page));
        turn.means();
        const QImage after = wanted();
        EXPECT_TRUE(after != before) << "changes nothing";
        ASSERT_TRUE(shows(after)) << "shows something else";
        before = after;
    }
}

// Colours of all hues and levels with edges between them, alike in no two directions.
inline QImage Patchwork(int width, int height) {
    return Painted(width, height, [](int x, int y) {
        const int patch = (x + y / 3) / 11 * 7 + y / 9 * 13;
        const QRgb color =
            QColor::fromHsv(patch * 47 % 360, 60 + patch * 29 % 150, 50 + patch * 53 % 170).rgb();
        return qRgb(qRed(color) + x % 11, qGreen(color) + y % 9, qBlue(color) + (x * y) % 7);
    });
}
