#pragma once

#include <QStringList>
#include <functional>
#include <vector>

#include "core/base/random.h"
#include "ui/widgets/bound_form.h"

// Rows that several pages of the filter panel have.

template <class Table>
QStringList LabelsOf(const Table& table) {
    QStringList labels;
    for (const auto& row : table) labels << row.label;
    return labels;
}

// A list in which an empty label is a line between two groups.
FieldRow* GroupedList(BoundForm& form, const QString& label, int& row, const QStringList& labels);

struct EffectListRows {
    int offered = 0;    // of the labels
    int selected = -1;  // of the list
};

// Two rows: one chooses an effect and adds it to `list`, the other shows the list and removes from it. The
// first label stands for no effect.
void AddEffectList(BoundForm& form, const QString& label, const QStringList& labels, std::vector<int>& list,
                   EffectListRows& rows);

// Keeps a control grey, with a tool tip that says why, while nothing reads it.
void GreyUnless(BoundForm& form, QWidget* control, const std::function<bool()>& isRead);

// Chance that stays the same from preview to preview, and is another one for each call.
Random NewChance();
