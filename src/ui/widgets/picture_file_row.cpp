/*
 * Loads a picture the user picks and offers this as a form row with a small view. The file chooser
 * is set from outside; the row's button calls AskForPicture, stores the result and tells the form,
 * whose follower then updates the view.
 */
#include "ui/widgets/picture_file_row.h"

#include <QHBoxLayout>
#include <QMessageBox>
#include <QPushButton>

#include "core/file/load_picture.h"
#include "ui/widgets/long_work.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QSize kView(96, 64);

// Built at the first call, so it can be set at any time during start-up.
PictureFileChooser& Chooser() {
    static PictureFileChooser chooser;
    return chooser;
}

}  // namespace

void SetPictureFileChooser(PictureFileChooser chooser) {
    Chooser() = std::move(chooser);
}

QImage AskForPicture(QWidget* parent, const QString& failure) {
    const std::optional<QString> path = Chooser() ? Chooser()(parent) : std::nullopt;
    if (!path) return {};
    Result<LoadedPicture> loaded = Status();
    if (const Status status = RunLong(
            parent, [&] { loaded = LoadPicture(*path); }, u"正在打开…"_s);
        !status)
        loaded = status;
    if (loaded) return loaded->picture;
    // A failure without a reason stays silent. Trimming drops the line break when `failure` is
    // empty.
    if (!loaded.Reason().isEmpty())
        QMessageBox::warning(parent, QString(), (failure + u'\n' + loaded.Reason()).trimmed());
    return {};
}

FieldRow* AddPictureFileRow(BoundForm& form, const QString& label, Bound<QImage> picture) {
    auto* view = new PictureView;
    view->setFixedSize(kView);
    view->SetEnlarges(true);
    auto* button = new QPushButton(u"选择图片..."_s);
    // Otherwise Enter in a dialog could press this button.
    button->setAutoDefault(false);
    auto* field = new QWidget;
    field->setFocusProxy(button);
    auto* row = new QHBoxLayout(field);
    row->setContentsMargins({});
    row->addWidget(view);
    row->addWidget(button);
    row->addStretch();
    QObject::connect(button, &QPushButton::clicked, &form, [&form, picture] {
        const QImage chosen = AskForPicture(form.window());
        // Cancelling or failing keeps the former picture.
        if (chosen.isNull()) return;
        *picture = chosen;
        form.TellChanged();
    });
    // Copies of a QImage share their cache key, so the view is set only when the picture has
    // changed.
    form.Follow([view, picture] {
        if (view->Picture().cacheKey() != (*picture).cacheKey()) view->SetPicture(*picture);
    });
    return form.Add(label, field);
}
