/*
 * Runs a dialog with a form on the left and a preview of its values on the right. A change in the
 * form starts a timer, and its timeout makes the picture anew; when that work fails, the view is
 * emptied.
 */
#include "ui/layer/preview_question.h"

#include <QDialog>
#include <QGridLayout>
#include <QTimer>
#include <algorithm>

#include "core/base/work.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/picture_view.h"

namespace {
constexpr QSize kView(300, 240);
constexpr int kFormWidth = 360;
}  // namespace

double PreviewRatio(const QSize& size) {
    // The tighter side decides: 1280 x 320 gives the least of 1, 0.5 and 2, which is 0.5.
    return std::min(
        {1.0, 1.0 * kPreviewSize.width() / size.width(), 1.0 * kPreviewSize.height() / size.height()});
}

bool AskWithPreview(QWidget* parent, const QString& title, const std::function<void(BoundForm&)>& rows,
                    const std::function<QImage()>& preview) {
    QDialog dialog(parent);
    dialog.setWindowTitle(title);
    auto* form = new BoundForm;
    form->setMinimumWidth(kFormWidth);
    rows(*form);
    auto* view = new PictureView;
    view->setMinimumSize(kView);
    view->SetEnlarges(true);
    auto* all = new QGridLayout(&dialog);
    all->addWidget(form, 0, 0, Qt::AlignTop);
    all->addWidget(view, 0, 1);
    all->addWidget(OkCancel(&dialog), 1, 0, 1, 2);
    all->setColumnStretch(1, 1);

    const auto show = [&] {
        QImage picture;
        const Status status = Work().Run([&] { picture = preview(); });
        view->SetPicture(status ? picture : QImage());
    };
    // However many moves of a slider wait, they make one picture.
    QTimer soon;
    // With no interval set it is 0, so the timer fires as soon as the waiting events are handled.
    soon.setSingleShot(true);
    QObject::connect(&soon, &QTimer::timeout, show);
    QObject::connect(form, &BoundForm::Changed, &soon, qOverload<>(&QTimer::start));
    // The first picture is made directly, as no change has started the timer yet.
    show();
    return dialog.exec() == QDialog::Accepted;
}
