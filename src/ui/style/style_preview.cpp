#include "ui/style/style_preview.h"

#include <QCoreApplication>
#include <QPointer>
#include <QThreadPool>
#include <utility>

#include "core/transform/rescale.h"

namespace {

constexpr int kMoment = 150;  // milliseconds

// Small enough that the window has little left to do, and that no copy of a whole layer is kept.
QImage Reduced(const QImage& picture, const QSize& room) {
    const QSize size = picture.size().scaled(2 * room, Qt::KeepAspectRatio).expandedTo(QSize(1, 1));
    return size.width() < picture.width() ? Rescale(picture, size, Resampling::Box) : picture;
}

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
    QThreadPool::globalInstance()->start(
        [render = std::exchange(m_waiting, {}), work = m_work, room = size(), view = QPointer(this)] {
            QImage picture;
            if (!work->Run([&] { picture = Reduced(render(), room); })) picture = {};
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
