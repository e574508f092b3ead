#pragma once

#include <QString>
#include <optional>
#include <utility>

// What an operation that can fail returns: success, or the reason, worded for the user.
// Nothing downstairs shows a message; the window above does, with Reason().
class [[nodiscard]] Status {
  public:
    Status() = default;
    static Status Failed(const QString& reason) {
        Status status;
        status.m_failed = true;
        status.m_reason = reason;
        return status;
    }
    // The one way to say that a change failed for want of memory.
    static Status NoMemory() { return Failed(QStringLiteral("内存不够，图像没有改变")); }
    // The user wanted it no more, and needs no reason.
    static Status GivenUp() { return Failed({}); }

    bool Ok() const { return !m_failed; }
    explicit operator bool() const { return Ok(); }
    const QString& Reason() const { return m_reason; }

  private:
    bool m_failed = false;
    QString m_reason;
};

// A value, or the reason why there is none.
template <class T>
class [[nodiscard]] Result {
  public:
    Result(T value) : m_value(std::move(value)) {}
    Result(const Status& failure) : m_status(failure) {}
    static Result Failed(const QString& reason) { return Result(Status::Failed(reason)); }

    bool Ok() const { return m_value.has_value(); }
    explicit operator bool() const { return Ok(); }
    const QString& Reason() const { return m_status.Reason(); }
    Status GetStatus() const { return m_status; }

    T& operator*() { return *m_value; }
    const T& operator*() const { return *m_value; }
    T* operator->() { return &*m_value; }
    const T* operator->() const { return &*m_value; }

  private:
    std::optional<T> m_value;
    Status m_status;
};
