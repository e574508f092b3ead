#pragma once

#include <QImage>
#include <QString>
#include <functional>

class CVEMOView;

// For tools whose work is one change of the current layer: runs it beside the windows, shows it and records
// its step. There is no step when `change` returns false, changes nothing or is given up, or when memory runs
// out; of that the user is told.
void ChangeAtOnce(CVEMOView& view, const QString& step, const std::function<bool(QImage&)>& change);
