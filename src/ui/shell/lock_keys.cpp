#include "ui/shell/lock_keys.h"

#include <QGuiApplication>
#include <QLabel>
#include <QStatusBar>
#include <QTimer>

// Last, because its macros take names that the toolkit uses.
#include <X11/XKBlib.h>

using namespace Qt::Literals::StringLiterals;

void ShowLockKeys(QStatusBar& bar) {
    const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    Display* display = x11 ? x11->display() : nullptr;
    if (!display) return;
    // The keys may be pressed while another program has them, so they are asked for.
    auto* timer = new QTimer(&bar);
    timer->start(300);
    for (const auto& [lamp, text] :
         {std::pair{"Caps Lock", u"大写"_s}, {"Num Lock", u"数字"_s}, {"Scroll Lock", u"滚动"_s}}) {
        auto* label = new QLabel;
        label->setAlignment(Qt::AlignCenter);
        label->setFixedWidth(label->fontMetrics().horizontalAdvance(text) + 8);
        bar.addPermanentWidget(label);
        const Atom name = XInternAtom(display, lamp, False);
        QObject::connect(timer, &QTimer::timeout, label, [display, name, label, text = text] {
            if (!label->isVisible()) return;
            Bool on = False;
            XkbGetNamedIndicator(display, name, nullptr, &on, nullptr, nullptr);
            label->setText(on ? text : QString());
        });
    }
}
