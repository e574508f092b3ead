#pragma once

#include <QImage>
#include <functional>
#include <optional>

#include "ui/widgets/bound_form.h"

// A row of a form with a small view of a picture, and a button that loads another one from a file. The
// picture may be null to begin with; a file that can't be read leaves it as it was, with a message.
FieldRow* AddPictureFileRow(BoundForm& form, const QString& label, Bound<QImage> picture);

// The button alone: asks for a picture file and loads it. Null when the user cancelled, or was told why not;
// `failure` then stands above the reason.
QImage AskForPicture(QWidget* parent, const QString& failure = {});

// How the program asks for a picture file; set by the room that knows the dialog with the preview.
using PictureFileChooser = std::function<std::optional<QString>(QWidget* parent)>;
void SetPictureFileChooser(PictureFileChooser chooser);
