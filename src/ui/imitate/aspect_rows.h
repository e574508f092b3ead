#pragma once

#include <QStringList>
#include <vector>

#include "core/imitate/imitation_options.h"

class QWidget;

// One aspect that can be imitated, as the panel and its option dialog show it.
struct AspectRow {
    QString group;  // the heading that begins with this row, if any
    QString name;
    AspectOptions ImitationOptions::*options;
    QString title;      // of the dialog
    QString modeLabel;  // none: the modes stand one under the other, not in a list
    QStringList modes;
    bool hasTendency = false;
    bool firstModeIsIdle = false;

    bool IsIdle(const AspectOptions& chosen) const { return firstModeIsIdle && chosen.mode == 0; }
};

// From the top of the panel down.
const std::vector<AspectRow>& AspectRows();

// The option dialog of an aspect. The options change only when the user agrees.
void AskAspectOptions(QWidget* parent, const AspectRow& aspect, AspectOptions& options);
