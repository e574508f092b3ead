#pragma once

#include <QImage>
#include <QString>
#include <functional>

class CVEMOView;

// For tools whose work is one quick change of the current layer: shows it and records its step. The layer
// stays as it was when `change` returns false, or when memory runs out; of that the user is told.
void ChangeAtOnce(CVEMOView& view, const QString& step, const std::function<bool(QImage&)>& change);
