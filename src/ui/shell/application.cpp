#include "ui/shell/application.h"

#include <QSessionManager>
#include <QThread>
#include <QTimer>

#include "core/base/memory.h"
#include "core/base/workers.h"
#include "core/picture/picture_memory.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"

CVEMOApp::CVEMOApp(int& argc, char** argv) : QApplication(argc, argv) {
    SecureToolkitThreads();
    // The user logs out.
    connect(this, &QGuiApplication::commitDataRequest, this, [](QSessionManager& session) {
        CMainFrame* frame = GetMainFrame();
        if (!frame || !frame->ActiveDocument() || !session.allowsInteraction()) return;
        if (!frame->CloseAllDocuments()) session.cancel();
    });
}

bool CVEMOApp::notify(QObject* receiver, QEvent* event) {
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
