#pragma once

#include <QImage>
#include <QPoint>
#include <QString>
#include <functional>

class CObjSelect;
class CVEMOView;

// For tools whose work is one change of the current layer: runs it beside the windows, shows it and records
// its step. There is no step when `change` returns false, changes nothing or is given up, or when memory runs
// out; of that the user is told. `place` is where the user clicked on the layer, or the middle of what was
// drawn there. `change` gets the layer's selection, and none when it is tried whether that alone has kept it
// out, which it has not where `place` is selected.
void ChangeAtOnce(CVEMOView& view, const QString& step, QPoint place,
                  const std::function<bool(QImage&, const CObjSelect& selection)>& change);
