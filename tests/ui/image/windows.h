#pragma once

#include <gtest/gtest.h>

#include <QApplication>
#include <QPointer>
#include <QTimer>
#include <functional>
#include <vector>

// Answers the windows that come up one after the other, each when it is in front, as a person would. To be
// made before the call that opens the first.
class Answers {
  public:
    using Answer = std::function<void(QWidget&)>;

    explicit Answers(std::vector<Answer> answers) : m_answers(std::move(answers)) {
        s_latest = this;
        Wait();
    }
    ~Answers() {
        if (s_latest == this) s_latest = nullptr;
    }

    int Left() const { return static_cast<int>(m_answers.size()); }

  private:
    void Wait() {
        QTimer::singleShot(10, &m_context, [this] { Look(); });
    }
    void Look() {
        if (s_latest != this) return;
        QWidget* window = QApplication::activeModalWidget();
        if (!window || window == m_last) return Wait();
        if (m_answers.empty()) {
            ADD_FAILURE() << "nobody expects " << window->metaObject()->className();
            window->close();
            return Wait();
        }
        const Answer answer = m_answers.front();
        m_answers.erase(m_answers.begin());
        m_last = window;
        // The answer may bring up the next window and return only after that is gone.
        Wait();
        answer(*window);
    }

    static inline Answers* s_latest = nullptr;  // the others have done their part
    std::vector<Answer> m_answers;
    QPointer<QWidget> m_last;
    QObject m_context;
};
