/*
 * Gives the filter pages their shared rows: grouped lists, the pair of lists for collecting
 * effects, and controls that turn grey when unused. The widgets hold no state that counts. Clicks
 * write into the page's variables, then Refresh or TellChanged follows, and the Follow rules set
 * the widgets from those variables. Variables passed by reference must therefore live as long as
 * the form.
 */
#include "ui/filter/filter_rows.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QPushButton>
#include <QRandomGenerator>

#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Long labels must not widen the panel.
void Fill(QComboBox* list, const QStringList& labels) {
    list->clear();
    // A separator takes up an index of its own, so the rows of the list stay equal to those of the
    // table behind the labels.
    for (const QString& label : labels)
        label.isEmpty() ? list->insertSeparator(list->count()) : list->addItem(label);
    list->setMaxVisibleItems(20);
    list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    list->setMinimumContentsLength(6);
}

QWidget* WithButton(QWidget* field, QWidget* button) {
    auto* both = new QWidget;
    auto* row = new QHBoxLayout(both);
    row->setContentsMargins(0, 0, 0, 0);
    row->addWidget(field, 1);
    row->addWidget(button);
    // Focus given to the pair goes on to the field.
    both->setFocusProxy(field);
    return both;
}

}  // namespace

FieldRow* GroupedList(BoundForm& form, const QString& label, int& row, const QStringList& labels) {
    FieldRow* field = form.List(label, row, {});
    // Relies on form.List making a QComboBox as the field of its row.
    auto* list = static_cast<QComboBox*>(field->Field());
    Fill(list, labels);
    // The list was made empty, so the stored row can be chosen only now that the labels are there.
    list->setCurrentIndex(row);
    return field;
}

void AddEffectList(BoundForm& form, const QString& label, const QStringList& labels, std::vector<int>& list,
                   EffectListRows& rows) {
    auto *offers = new QComboBox, *listed = new QComboBox;
    auto *add = new QPushButton(u"添加"_s), *remove = new QPushButton(u"删除"_s);
    Fill(offers, labels);
    Fill(listed, {});
    form.Add(label, WithButton(offers, add));
    form.Add(u"已添加"_s, WithButton(listed, remove));

    // Choosing changes nothing in the picture.
    const auto choose = [&form](QComboBox* box, int& row) {
        // activated comes from the user's choice alone, so the setCurrentIndex calls in the Follow
        // rule below do not lead back here.
        QObject::connect(box, &QComboBox::activated, &form, [&form, &row](int chosen) {
            row = chosen;
            form.Refresh();
        });
    };
    choose(offers, rows.offered);
    choose(listed, rows.selected);
    // Connected after `choose`, so rows.selected is already new when Finished goes out.
    QObject::connect(listed, &QComboBox::activated, &form, &BoundForm::Finished);
    const auto listChanged = [&] {
        // Selects the last entry after adding as well as after removing. When the last one is gone
        // this gives 0 - 1 = -1, which means no selection.
        rows.selected = static_cast<int>(list.size()) - 1;
        form.TellChanged();
    };
    // The captured references are to the caller's objects, but listChanged is local to this
    // function and has to be copied.
    QObject::connect(add, &QPushButton::clicked, &form, [&, listChanged] {
        list.push_back(rows.offered);
        listChanged();
    });
    QObject::connect(remove, &QPushButton::clicked, &form, [&, listChanged] {
        // Needs a valid rows.selected; the remove button is grey while the list is empty.
        list.erase(list.begin() + rows.selected);
        listChanged();
    });
    form.Follow([=, &list, &rows] {
        offers->setCurrentIndex(rows.offered);
        // Built anew each time, since the same effect may be listed twice and entries are known by
        // position only.
        listed->clear();
        for (const int row : list) listed->addItem(labels[row]);
        listed->setCurrentIndex(rows.selected);
        // Row 0 stands for no effect and must not get into the list.
        EnableIfRead(add, rows.offered > 0, u"先选择一种效果"_s);
        for (QWidget* widget : std::initializer_list<QWidget*>{listed, remove})
            EnableIfRead(widget, !list.empty(), u"还没有添加效果"_s);
    });
}

// The test is copied and asked again at each following, so whatever it refers to must outlive the
// form.
void GreyUnless(BoundForm& form, QWidget* control, const std::function<bool()>& isRead) {
    form.Follow([control, isRead] { EnableIfRead(control, isRead(), u"当前选择的效果不使用这一项"_s); });
}

Random NewChance() {
    return Random(QRandomGenerator::global()->generate());
}
