/*
 * Builds a page with a form whose number, check box and colour rows edit one light's settings.
 * Rows that this kind of light doesn't always use also get a callback that greys them and gives
 * the reason.
 */
#include "ui/light/light_form.h"

#include <QBoxLayout>

#include "core/light/light_kinds.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

// The page has no parent yet, so the caller must place it. `settings` must outlive the form, whose
// callbacks hold a reference to it.
QWidget* NewLightForm(const LightKind& kind, LightComponentSettings& settings) {
    auto* form = new BoundForm;
    const auto greyIfUnread = [&](QWidget* row, LightUse use) {
        if (use == LightUse::Always) return;
        // Built now, so that the callback needs nothing of `kind`. WithSecondFlag requires a kind
        // with at least two flags.
        const QString why = use == LightUse::Never ? u"这一项对“%1”不起作用"_s.arg(kind.name)
                                                   : u"勾选“%1”之后才起作用"_s.arg(kind.flags[1].label);
        form->Follow(
            [=, &settings] { EnableIfRead(row, use == LightUse::WithSecondFlag && settings.flags[1], why); });
    };
    for (size_t i = 0; i < kind.rows.size(); ++i)
        greyIfUnread(form->Number(kind.rows[i].label, settings.rows[i], kLeastSetting, kFullSetting),
                     kind.rows[i].use);
    for (size_t i = 0; i < kind.flags.size(); ++i)
        greyIfUnread(form->Check(kind.flags[i].label, settings.flags[i]), kind.flags[i].use);
    for (size_t i = 0; i < kind.colors.size(); ++i)
        greyIfUnread(form->Color(kind.colors[i].label, settings.colors[i]), kind.colors[i].use);

    auto* page = new QWidget;
    auto* top = new QVBoxLayout(page);
    top->setContentsMargins({});
    top->addWidget(form);
    top->addStretch();
    return page;
}
