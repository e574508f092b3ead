/*
 * Drives a row made of a name, a slider and a number field, and checks when a change counts as
 * finished. The fixture records two signals: Moved for values on the way and Finished for the
 * final one. Typing, dragging, keys, wheel and double click each have to end in the right Finished
 * value, while SetValue stays silent. The last test compares the geometry of two rows under one
 * parent.
 */
#include "ui/widgets/value_row.h"

#include <gtest/gtest.h>

#include <QDoubleSpinBox>
#include <QLabel>
#include <QLineEdit>
#include <QVBoxLayout>

#include "ui/widgets/hand.h"
#include "ui/widgets/release_slider.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Row {
    // Must stay the first member: the slider and the field below are looked up inside it while the
    // members are initialized.
    ValueRow row{u"大小"_s, 20, 500, 100, u"像素"_s};
    QList<double> moved, finished;
    CReleaseSliderCtrl* slider = row.findChild<CReleaseSliderCtrl*>();
    QLineEdit* field = row.findChild<QLineEdit*>();

    Row() {
        QObject::connect(&row, &ValueRow::Moved, [this](double value) { moved += value; });
        QObject::connect(&row, &ValueRow::Finished, [this](double value) {
            // A final value has to be announced by Moved first, so a listener that follows Moved
            // alone still ends at the right value.
            EXPECT_EQ(moved.last(), value);
            finished += value;
        });
        row.resize(400, 30);
        row.show();
    }
};

TEST(ValueRow, TypedNumbersCountWhenTheEntryIsFinished) {
    Row r;
    r.field->selectAll();
    // 3 is below the lower limit of 20 but may grow into 350, so the row keeps 100 until the entry
    // is finished.
    hand::Type(r.field, u"3"_s);
    EXPECT_EQ(r.row.Value(), 100) << "a beginning is not a value";
    hand::Type(r.field, u"50"_s);
    EXPECT_TRUE(r.finished.isEmpty());
    hand::Key(r.field, Qt::Key_Return);
    EXPECT_EQ(r.finished, QList<double>{350});
    EXPECT_EQ(r.slider->value(), 350);

    r.field->selectAll();
    hand::Type(r.field, u"7"_s);
    hand::Key(r.field, Qt::Key_Return);
    EXPECT_EQ(r.finished.last(), 20) << "the lower limit applies at the end";
    // 4711 is cut to the upper limit of 500, and 80 lies within the limits and is taken as typed.
    for (const auto& [typed, value] : {std::pair{u"4711"_s, 500}, {u""_s, 500}, {u"80"_s, 80}}) {
        r.field->selectAll();
        hand::Key(r.field, Qt::Key_Delete);
        hand::Type(r.field, typed);
        hand::Key(r.field, Qt::Key_Return);
        EXPECT_EQ(r.row.Value(), value) << typed.toStdString();
    }
}

TEST(ValueRow, DragIsFinalAtTheRelease) {
    Row r;
    const double y = r.slider->height() / 2.0;
    hand::Press(r.slider, {10, y});
    hand::Move(r.slider, {60, y});
    hand::Move(r.slider, {90, y});
    EXPECT_GE(r.moved.size(), 2);
    EXPECT_TRUE(r.finished.isEmpty());
    hand::Release(r.slider, {90, y});
    EXPECT_EQ(r.finished, QList<double>{r.moved.last()});
}

TEST(ValueRow, KeysWheelAndDoubleClickAreFinalAtOnce) {
    Row r;
    hand::Key(r.slider, Qt::Key_Right);
    hand::Wheel(r.slider, 1);
    hand::Wheel(r.field->parentWidget(), 1);
    // Each of the three inputs moves the value by one from the start value 100 and is finished by
    // itself.
    EXPECT_EQ(r.finished, (QList<double>{101, 102, 103}));
    hand::DoubleClick(r.slider, {5, r.slider->height() / 2.0});
    EXPECT_EQ(r.row.Value(), 100);
    EXPECT_EQ(r.finished.last(), 100);
    r.row.SetValue(300);
    EXPECT_EQ(r.finished.last(), 100) << "the program's own changes tell nobody";
}

TEST(ValueRow, RowsOfOneParentLineUp) {
    QWidget column;
    auto* layout = new QVBoxLayout(&column);
    auto* first = new ValueRow(u"宽"_s, 0, 1, 0, {}, 2);
    layout->addWidget(first);
    // Shown before the second row exists, so the first row already has its place and must move
    // when the longer name arrives.
    column.show();
    auto* second = new ValueRow(u"一个长得多的名称"_s, 0, 10000, 0, u"像素"_s);
    layout->addWidget(second);
    QApplication::processEvents();
    const auto left = [](const ValueRow* row) { return row->Field()->x(); };
    const auto right = [](const ValueRow* row) { return row->Field()->geometry().right(); };
    EXPECT_EQ(left(first), left(second));
    EXPECT_EQ(right(first), right(second));
}

}  // namespace
