/*
 * Keeps pictures in memory up to a budget and writes them to TIFF files in the background, so that
 * their pixels can be let go and read again. Keep returns a shared handle at once, while a worker
 * writes the whole picture or just the rectangle that differs from its base. Fetch rebuilds such a
 * part on top of its base, and Trim frees the pictures that were used longest ago. m_mutex guards
 * the list and the byte count, a handle's mutex its pixels and file; where both are held, m_mutex
 * is taken first.
 */
#include "core/document/picture_store.h"

#include <QDir>
#include <QFile>
#include <algorithm>
#include <cstring>

#include "core/base/folders.h"
#include "core/base/memory.h"
#include "core/base/work.h"
#include "core/file/packed_tiff.h"
#include "core/picture/picture.h"
#include "core/picture/picture_memory.h"

namespace {

// After this many files that hold only a part, a whole picture is written again.
constexpr int kMostParts = 24;

// Where two pictures of one size differ.
QRect Difference(const QImage& a, const QImage& b) {
    // Copies of a QImage share their pixels until one is changed.
    if (a.constBits() == b.constBits()) return {};
    const ConstRows left = ReadRows(a), right = ReadRows(b);
    const int width = a.width();
    QRect box;
    for (int y = 0; y < a.height(); ++y) {
        const QRgb *p = left[y], *q = right[y];
        if (std::memcmp(p, q, sizeof(QRgb) * width) == 0) continue;
        // The row is known to differ, so both searches stop inside it.
        int first = 0, last = width - 1;
        while (p[first] == q[first]) ++first;
        while (p[last] == q[last]) --last;
        box |= QRect(QPoint(first, y), QPoint(last, y));
    }
    return box;
}

qint64 BytesOf(const QImage& picture) {
    return picture.sizeInBytes();
}

}  // namespace

// A part holds its base, so the base's file stays as long as a part needs it.
StoredPicture::~StoredPicture() {
    if (!m_file.isEmpty()) QFile::remove(m_file);
}

PictureStore::PictureStore(const QString& folder) : m_folder(folder) {
    QDir().mkpath(m_folder);
    // A quarter of the available memory, but at least 256 MB and at most 8 GB: 4 GB available give
    // 1 GB.
    m_budget = std::clamp<qint64>(AvailableMemory() / 4, qint64(256) << 20, qint64(8) << 30);
}

PictureStore::~PictureStore() {
    m_writers.DropWaiting();
    // Jobs that are running use this object, so they have to end before it goes.
    m_writers.WaitForAll();
}

PictureStore& PictureStore::OfThisProcess() {
    static PictureStore store(TemporaryRoot::OfThisProcess().Path());
    return store;
}

PictureStore::Handle PictureStore::Keep(const QImage& picture, const Handle& previous) {
    WaitForRoom(BytesOf(picture));
    auto handle = std::make_shared<StoredPicture>();
    handle->m_dotsPerMeter = QSize(picture.dotsPerMeterX(), picture.dotsPerMeterY());
    handle->m_picture = picture;
    handle->m_size = picture.size();
    QImage before;
    if (previous) {
        QMutexLocker lock(&previous->m_mutex);
        // A base must have the same size and a chain that isn't too long: after one of depth 24,
        // the next picture is written whole.
        if (previous->m_size == picture.size() && previous->m_depth < kMostParts) {
            before = previous->m_picture;
            // A base whose pixels have left memory isn't read back for this; the new picture is
            // written whole.
            handle->m_depth = before.isNull() ? 0 : previous->m_depth + 1;
        }
    }
    if (!before.isNull()) handle->m_base = previous;
    Remember(handle);
    // The writer holds the picture itself, so that its memory is counted until the file is complete.
    m_writers.Start([this, handle, picture, before] {
        if (const Status status = Work().Run([&] { Write(handle, picture, before); });
            !status && !m_told.exchange(true))
            emit WriteFailed(status.Reason());
        QMutexLocker lock(&m_mutex);
        // Given back after a failure too, or WaitForRoom could wait for ever.
        m_unwritten -= BytesOf(picture);
        m_written.wakeAll();
    });
    return handle;
}

// Holds the caller up while the writers are behind. When nothing is waiting to be written, even a
// picture larger than the budget is let through.
void PictureStore::WaitForRoom(qint64 bytes) {
    QMutexLocker lock(&m_mutex);
    while (m_unwritten > 0 && m_unwritten + bytes > m_budget) m_written.wait(&m_mutex);
    m_unwritten += bytes;
}

void PictureStore::Write(const Handle& handle, const QImage& picture, const QImage& previous) {
    QString file;
    {
        QMutexLocker lock(&m_mutex);
        file = m_folder + QStringLiteral("/%1.tiff").arg(m_next++);
    }
    // Nobody else holds it: the step is gone again, and need not be written.
    if (handle.use_count() == 1) return;
    QRect changed = picture.rect();
    if (!previous.isNull()) {
        changed = Difference(picture, previous);
        // Equal pictures still get a file, of one pixel, so that Read finds a part to lay over the
        // base.
        if (changed.isEmpty()) changed = QRect(0, 0, 1, 1);
        // In a picture of 1000 × 800, a change of 600 × 600 is stored as a part; one of 700 × 600
        // is over half, so all is written.
        const bool isPart =
            qint64(changed.width()) * changed.height() < qint64(picture.width()) * picture.height() / 2;
        if (!isPart) changed = picture.rect();
    }
    const Status status = SavePackedTiff(CopyRect(picture, changed), file);
    if (!status) {
        // `m_file` stays empty, and Trim therefore never frees the pixels of a picture that has no
        // file.
        QFile::remove(file);
        if (!m_told.exchange(true)) emit WriteFailed(status.Reason());
        return;
    }
    Handle base;  // let go outside the lock: it may be the last hold on its file
    {
        QMutexLocker lock(&handle->m_mutex);
        handle->m_file = file;
        handle->m_changed = changed;
        if (changed == picture.rect()) {
            base.swap(handle->m_base);
            handle->m_depth = 0;
        }
    }
    Trim(m_budget);
}

QImage PictureStore::Read(const Handle& handle) {
    QString file;
    QRect changed;
    Handle base;
    QSize size;
    {
        // Copied under the lock, so that the file is read without holding it.
        QMutexLocker lock(&handle->m_mutex);
        if (!handle->m_picture.isNull()) return handle->m_picture;
        file = handle->m_file;
        changed = handle->m_changed;
        base = handle->m_base;
        size = handle->m_size;
    }
    auto part = LoadTiff(file);
    if (!part || part->size() != changed.size()) return {};
    if (changed.size() == size) return *part;
    QImage whole = base ? Read(base) : QImage();
    // A base that can't be read is null and has another size, so a broken chain gives null all the
    // way up.
    if (whole.size() != size) return {};
    const Rows to = WriteRows(whole);
    const ConstRows from = ReadRows(*part);
    ForEachRow(changed.height(), [&](int y) {
        std::memcpy(to[changed.top() + y] + changed.left(), from[y], sizeof(QRgb) * changed.width());
    });
    return whole;
}

QImage PictureStore::Fetch(const Handle& handle) {
    if (!handle) return {};
    QImage picture = Read(handle);
    if (picture.isNull()) return picture;
    // Difference compares only pixels, so a picture rebuilt on its base can bring the base's
    // resolution.
    if (QSize(picture.dotsPerMeterX(), picture.dotsPerMeterY()) != handle->m_dotsPerMeter) {
        picture.setDotsPerMeterX(handle->m_dotsPerMeter.width());
        picture.setDotsPerMeterY(handle->m_dotsPerMeter.height());
    }
    {
        QMutexLocker lock(&handle->m_mutex);
        handle->m_picture = picture;
        handle->m_asked = false;
    }
    Remember(handle);
    return picture;
}

void PictureStore::FetchAhead(const Handle& handle) {
    if (!handle) return;
    {
        QMutexLocker lock(&handle->m_mutex);
        // `m_asked` keeps a second request from queueing while the first one waits; Fetch clears
        // it.
        if (!handle->m_picture.isNull() || handle->m_asked) return;
        handle->m_asked = true;
    }
    m_writers.TryStart([this, handle] { (void)WhileMemoryLasts([&] { Fetch(handle); }); },
                       Workers::Turn::Next);
}

void PictureStore::Remember(const Handle& handle) {
    {
        QMutexLocker lock(&m_mutex);
        // Taking the handle out and adding it at the end keeps the list in order of use, the
        // latest last.
        std::erase_if(m_inMemory, [&](const auto& other) {
            const Handle held = other.lock();
            return !held || held == handle;
        });
        m_inMemory.push_back(handle);
    }
    Trim(m_budget);
}

void PictureStore::Trim(qint64 most) {
    std::vector<Handle> held;  // let go after the lock
    std::vector<QImage> freed;
    QMutexLocker lock(&m_mutex);
    qint64 bytes = 0;
    for (const auto& weak : m_inMemory) {
        Handle handle = weak.lock();
        if (!handle) continue;
        QMutexLocker own(&handle->m_mutex);
        bytes += BytesOf(handle->m_picture);
        own.unlock();
        held.push_back(std::move(handle));
    }
    for (const Handle& handle : held) {
        // The last one used stays in memory whatever the limit, even at 0.
        if (bytes <= most || handle == held.back()) break;
        QMutexLocker own(&handle->m_mutex);
        if (handle->m_file.isEmpty() || handle->m_picture.isNull()) continue;
        bytes -= BytesOf(handle->m_picture);
        // Collected here so that the memory is released after the lock.
        freed.push_back(std::move(handle->m_picture));
        handle->m_picture = QImage();
    }
    lock.unlock();
}

void PictureStore::Flush() {
    m_writers.WaitForAll();
}

void PictureStore::FreeMemory() {
    // Trim can free only what has a file, so the writers finish first.
    Flush();
    Trim(0);
    DropSpareImages();
}

void PictureStore::SetBudget(qint64 bytes) {
    m_budget = bytes;
    Trim(m_budget);
}

qint64 PictureStore::BytesInMemory() const {
    QMutexLocker lock(&m_mutex);
    qint64 bytes = 0;
    for (const auto& weak : m_inMemory)
        if (const Handle handle = weak.lock()) {
            QMutexLocker own(&handle->m_mutex);
            bytes += BytesOf(handle->m_picture);
        }
    return bytes;
}
