#pragma once

#include <QImage>
#include <QMutex>
#include <QObject>
#include <QRect>
#include <QWaitCondition>
#include <atomic>
#include <deque>
#include <memory>

#include "core/base/workers.h"

// A picture of the history. It is in memory, in a file, or in both; where little has changed since the
// picture before it, the file holds the changed part alone.
class StoredPicture {
  public:
    ~StoredPicture();

  private:
    friend class PictureStore;

    QMutex m_mutex;
    QImage m_picture;  // null once it was written and its memory was wanted
    QSize m_size;
    QSize m_dotsPerMeter;
    QString m_file;                         // empty until written
    QRect m_changed;                        // what the file holds
    std::shared_ptr<StoredPicture> m_base;  // the picture that the rest comes from
    int m_depth = 0;                        // files to read until a whole one
    bool m_asked = false;                   // somebody is reading it ahead
};

// Keeps the pictures of all histories of the program. Storing waits only while more than the budget is
// unwritten: the newest pictures stay in memory, all are written as packed TIFF files behind the user's back.
// A picture that could not be written stays in memory.
class PictureStore : public QObject {
    Q_OBJECT

  public:
    using Handle = std::shared_ptr<StoredPicture>;

    explicit PictureStore(const QString& folder);
    ~PictureStore() override;

    // `previous` is the picture that this one grew out of, or null.
    Handle Keep(const QImage& picture, const Handle& previous = {});

    // The picture, read from its file if need be; null when that fails.
    QImage Fetch(const Handle& handle);

    // Reads a picture that will be wanted soon into memory.
    void FetchAhead(const Handle& handle);

    // Waits until everything is written.
    void Flush();

    // Gives up the memory of all pictures that can be read again, when memory is short.
    void FreeMemory();

    // How many bytes of pictures may stay in memory.
    void SetBudget(qint64 bytes);
    qint64 BytesInMemory() const;

    // The store of the running program, in its temporary folder.
    static PictureStore& OfThisProcess();

  signals:
    // A picture could not be written; sent once.
    void WriteFailed(const QString& reason);

  private:
    void Write(const Handle& handle, const QImage& picture, const QImage& previous);
    void Remember(const Handle& handle);
    void Trim(qint64 most);
    void WaitForRoom(qint64 bytes);
    QImage Read(const Handle& handle);

    const QString m_folder;
    Workers m_writers{2};
    mutable QMutex m_mutex;
    std::deque<std::weak_ptr<StoredPicture>> m_inMemory;  // the one not used for longest first
    std::atomic<qint64> m_budget;
    qint64 m_unwritten = 0;  // bytes that wait for a writer
    QWaitCondition m_written;
    quint64 m_next = 0;
    std::atomic<bool> m_told = false;
};
