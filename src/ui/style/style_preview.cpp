#include "ui/style/style_preview.h"

#include <QCoreApplication>
#include <QPointer>
#include <utility>

#include "core/base/workers.h"
#include "core/transform/rescale.h"

namespace {

constexpr int kMoment = 150;  // milliseconds

}  // namespace

StylePreview::~StylePreview() {
    if (m_work) m_work->GiveUp();
}

void StylePreview::Show(Render render) {
    m_waiting = std::move(render);
    if (!m_work)
        Start();
    else if (m_sinceStart.hasExpired(kMoment))
        m_work->GiveUp();
}

void StylePreview::Start() {
    m_work = std::make_shared<Work>();
    m_sinceStart.start();
    setCursor(Qt::BusyCursor);
    Workers::Common().Start(
        [render = std::exchange(m_waiting, {}), work = m_work, room = size(), view = QPointer(this)] {
            QImage picture;
            // Small enough that the window has little left to do, and that no copy of a whole layer is kept.
            if (!work->Run([&] { picture = Reduced(render(), 2 * room); })) picture = {};
            QMetaObject::invokeMethod(qApp, [view, picture] {
                if (view) view->Take(picture);
            });
        });
}

void StylePreview::Take(const QImage& picture) {
    // What failed shows nothing, rather than the picture of other values.
    if (!m_work->IsGivenUp()) SetPicture(picture);
    m_work = nullptr;
    unsetCursor();
    if (m_waiting) Start();
}
