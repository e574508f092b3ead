#pragma once

#include <QImage>
#include <functional>

class BoundForm;
class QWidget;

// Pictures for such a question are made at this size at most, and shown smaller still.
constexpr QSize kPreviewSize(640, 640);

// By how much something of this size must shrink for that; 1 when it fits.
double PreviewRatio(const QSize& size);

// A dialog that asks as AskRows does, and shows beside its rows what `preview` makes of their values.
bool AskWithPreview(QWidget* parent, const QString& title, const std::function<void(BoundForm&)>& rows,
                    const std::function<QImage()>& preview);
