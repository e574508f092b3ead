#pragma once

#include <QCursor>
#include <QGuiApplication>

// The wait cursor, as long as it lives.
class BusyCursor {
  public:
    BusyCursor() { QGuiApplication::setOverrideCursor(Qt::WaitCursor); }
    ~BusyCursor() { QGuiApplication::restoreOverrideCursor(); }
    BusyCursor(const BusyCursor&) = delete;
    BusyCursor& operator=(const BusyCursor&) = delete;
};

// Does work under the wait cursor, which is gone before anybody speaks of the result.
template <class Work>
auto Busily(Work&& work) {
    const BusyCursor busy;
    return work();
}
