#include "ui/shell/application.h"

#include <qpa/qplatformscreen.h>
#include <qpa/qwindowsysteminterface.h>

#include <QMouseEvent>
#include <QScreen>
#include <QSessionManager>
#include <QThread>
#include <QTimer>

#include "core/base/memory.h"
#include "core/base/workers.h"
#include "core/picture/picture_memory.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"

namespace {

// X11 knows one work area for all monitors together. The toolkit leaves it aside when it starts with several,
// but cuts each one down to it when one is plugged in or moved. No menu opens where nothing is left.
void KeepScreensWhole() {
    const QList<QScreen*> screens = QGuiApplication::screens();
    if (screens.size() < 2) return;
    for (QScreen* screen : screens) {
        if (screen->availableGeometry() == screen->geometry()) continue;
        const QRect whole = screen->handle()->geometry();  // in the monitor's own pixels
        QWindowSystemInterface::handleScreenGeometryChange(screen, whole, whole);
    }
}

}  // namespace

CVEMOApp::CVEMOApp(int& argc, char** argv) : QApplication(argc, argv) {
    SecureToolkitThreads();
    const auto watch = [this](QScreen* screen) {
        connect(screen, &QScreen::availableGeometryChanged, this, KeepScreensWhole);
    };
    for (QScreen* screen : screens()) watch(screen);
    connect(this, &QGuiApplication::screenAdded, this, watch);
    connect(this, &QGuiApplication::screenAdded, this, KeepScreensWhole);
    // The user logs out.
    connect(this, &QGuiApplication::commitDataRequest, this, [](QSessionManager& session) {
        CMainFrame* frame = GetMainFrame();
        if (!frame || !frame->ActiveDocument() || !session.allowsInteraction()) return;
        if (!frame->CloseAllDocuments()) session.cancel();
    });
}

// An open menu or list also gets the presses beside it.
void CVEMOApp::RememberPress(QWindow* window, const QMouseEvent& press) {
    m_pressedBefore = m_pressed;
    m_pressed = activePopupWidget() ? QGuiApplication::topLevelAt(press.globalPosition().toPoint()) : window;
}

bool CVEMOApp::notify(QObject* receiver, QEvent* event) {
    if (receiver->isWindowType()) {
        if (event->type() == QEvent::MouseButtonPress)
            RememberPress(static_cast<QWindow*>(receiver), *static_cast<QMouseEvent*>(event));
        if (event->type() == QEvent::MouseButtonDblClick && m_pressedBefore != receiver) return true;
    }
    // A message about a painting that failed would bring the next one.
    const bool isTold = event->type() != QEvent::Paint;
    bool taken = true;
    if (WhileMemoryLasts([&] { taken = QApplication::notify(receiver, event); })) return taken;
    DropSpareImages();
    if (isTold && QThread::currentThread() == thread() && !m_telling) {
        m_telling = true;
        QTimer::singleShot(0, this, &CVEMOApp::TellOfMemory);
    }
    return taken;
}

void CVEMOApp::TellOfMemory() {
    if (CMainFrame* frame = GetMainFrame()) {
        if (CVEMOView* view = frame->ActiveView()) view->CancelTool();
        frame->Tell(kMemoryMessage);
    }
    m_telling = false;
}
