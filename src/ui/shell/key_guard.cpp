#include "ui/shell/key_guard.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QDockWidget>
#include <QGroupBox>
#include <QKeyEvent>
#include <QPushButton>
#include <QTimer>
#include <algorithm>
#include <utility>

#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/once_button.h"

namespace {

// Some desktops let Enter tick boxes and open lists, and a box around a group keeps it even from its numbers.
bool LeavesEnterToDialog(const QWidget* widget) {
    if (!qobject_cast<const QDialog*>(widget->window())) return false;
    if (const auto* button = qobject_cast<const QPushButton*>(widget)) return !button->autoDefault();
    return qobject_cast<const QAbstractButton*>(widget) || qobject_cast<const QComboBox*>(widget) ||
           qobject_cast<const QGroupBox*>(widget);
}

// Anywhere else in a bar or panel, letters would start commands. A list of choices keeps the keys for its
// arrows; a list of rows only says that it takes text.
bool HasUseForKeys(const QWidget* widget) {
    if (!widget || qobject_cast<const QAbstractItemView*>(widget)) return false;
    return widget->testAttribute(Qt::WA_InputMethodEnabled) || qobject_cast<const QComboBox*>(widget);
}

}  // namespace

KeyGuard::KeyGuard(CMainFrame& frame) : QObject(&frame), m_frame(frame) {
    qApp->installEventFilter(this);
}

bool KeyGuard::HoldsPanels(const QWidget* window) const {
    return window == &m_frame || qobject_cast<const QDockWidget*>(window);
}

// A window manager would rather give the keys to the main window than to a dialog that floats over it. And on
// the button of a panel, letters that are meant for the text on the canvas would start commands.
void KeyGuard::BackTo(QWidget& window) {
    const QWidget* modal = QApplication::activeModalWidget();
    if (!window.isVisible() || (modal && modal != &window)) return;
    if (!HoldsPanels(&window))
        window.activateWindow();
    else if (qobject_cast<QAbstractButton*>(window.focusWidget()))
        BackToPicture();
}

void KeyGuard::BackToPicture() {
    m_pressedIn = nullptr;  // the key that leads there may still be held
    m_frame.activateWindow();
    if (CVEMOView* view = m_frame.ActiveView()) view->setFocus();
}

// While a text box is open, it stands in for the view. A dialog that the click has brought to the front keeps
// the keys: the main window asks for them only when it must take them from a panel that floats.
void KeyGuard::BackToWhatWaits() {
    CVEMOView* view = m_frame.ActiveView();
    if (!view || QApplication::activePopupWidget() || QApplication::activeModalWidget()) return;
    // The second click on a button that has used something up does nothing but take the keys.
    const bool isUsedUp = dynamic_cast<const OnceButton*>(QApplication::focusWidget());
    if (!isUsedUp && !view->focusProxy() && !(view->Tool() && view->Tool()->WaitsForKeys())) return;
    if (qobject_cast<QDockWidget*>(QApplication::activeWindow()))
        BackToPicture();
    else
        view->setFocus();
}

// A list that was chosen from keeps the keys, for its arrows. It learns what was chosen after it has closed.
void KeyGuard::FollowList(QWidget* widget, const QFocusEvent& event) {
    auto* list = qobject_cast<QComboBox*>(widget);
    if (!list || event.reason() != Qt::PopupFocusReason || !HoldsPanels(list->window())) return;
    if (event.lostFocus()) {
        const QWidget* popup = QApplication::activePopupWidget();
        m_openList = popup && popup->parentWidget() == list ? list : nullptr;
        m_rowBefore = list->currentIndex();
    } else if (std::exchange(m_openList, nullptr) == list) {
        QTimer::singleShot(0, list, [this, list, row = m_rowBefore] {
            if (list->currentIndex() == row) BackToWhatWaits();
        });
    }
}

// X11 repeats a held key by letting it go and pressing it at one moment, which the toolkit often takes for a
// new press. Events that are made here have no time.
bool KeyGuard::IsRepeat(const QKeyEvent& press) const {
    return press.isAutoRepeat() ||
           (press.timestamp() > 0 && m_released == std::pair(press.key(), press.timestamp()));
}

bool KeyGuard::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::Shortcut) {
        const auto* command = qobject_cast<const QAction*>(watched);
        return m_isHeld && command && !command->autoRepeat();
    }
    if (!watched->isWidgetType()) return false;
    auto* widget = static_cast<QWidget*>(watched);
    if (event->type() == QEvent::ShortcutOverride) {
        // A progress window may come and go before the toolkit has seen it, which then takes no window for
        // the active one and starts no command.
        if (widget->window() == &m_frame && !QApplication::activeWindow())
            QApplication::setActiveWindow(&m_frame);
        const auto* key = static_cast<QKeyEvent*>(event);
        m_isHeld = IsRepeat(*key);
        // X11 looks shortcuts up without the mark of the keypad, so the tools' keys there would also be found
        // for Alt+Down, which opens lists.
        if (key->modifiers() == Qt::AltModifier &&
            std::ranges::count(kKeypadWithoutNumLock, Qt::Key(key->key()))) {
            event->accept();
            return true;
        }
    }
    if (event->type() == QEvent::FocusIn || event->type() == QEvent::FocusOut)
        FollowList(widget, *static_cast<QFocusEvent*>(event));
    // A floating panel may get the keys only some time after a quick click.
    if (event->type() == QEvent::MouseButtonRelease && HoldsPanels(widget->window()))
        for (const int delay : {0, 150})
            QTimer::singleShot(delay, widget->window(), [this, window = widget->window()] {
                if (!QGuiApplication::mouseButtons() && !HasUseForKeys(window->focusWidget()))
                    BackToWhatWaits();
            });
    if (event->type() == QEvent::KeyRelease) {
        const auto* key = static_cast<QKeyEvent*>(event);
        m_released = {key->key(), key->timestamp()};
    }
    if (event->type() == QEvent::KeyPress) {
        const auto* press = static_cast<QKeyEvent*>(event);
        const bool isEnter = press->key() == Qt::Key_Return || press->key() == Qt::Key_Enter;
        // Only keys that answer: others may be held while a list of proposals comes and goes.
        if (isEnter || press->key() == Qt::Key_Escape) {
            if (!IsRepeat(*press)) m_pressedIn = widget->window();
            if (m_pressedIn != widget->window()) return true;
            if (isEnter && qobject_cast<QAbstractSpinBox*>(widget) && HoldsPanels(widget->window()))
                QTimer::singleShot(0, this, &KeyGuard::BackToPicture);
            if (isEnter && LeavesEnterToDialog(widget)) {
                event->ignore();
                return true;
            }
        }
    }
    if (event->spontaneous() || !widget->isWindow()) return false;
    if (event->type() == QEvent::Show && widget->isModal()) {
        m_pressedIn = nullptr;  // a progress window keeps its keys to itself, also the Esc that gives up
        // When one question follows another, no window has the keys in between.
        QWidget* asker = QApplication::activeWindow();
        if (!asker || !asker->isVisible()) asker = widget->parentWidget();
        m_askers[widget] = asker ? asker->window() : nullptr;
    }
    if (event->type() == QEvent::Hide) {
        const auto closed = m_askers.extract(widget);
        // Whoever has gone on to another program keeps the keys there.
        if (QWidget* asker = closed ? closed.mapped().data() : nullptr; asker && QApplication::focusWindow())
            QTimer::singleShot(0, this, [this, asker = QPointer(asker)] {
                if (asker) BackTo(*asker);
            });
    }
    return false;
}
