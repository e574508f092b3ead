#pragma once

#include <pthread.h>

// While it lives the system gives no thread to whoever asks for the usual stack: that is larger than any
// memory.
class NoThreads {
  public:
    NoThreads() {
        pthread_getattr_default_np(&m_usual);
        pthread_attr_t huge;
        pthread_attr_init(&huge);
        pthread_attr_setstacksize(&huge, size_t(1) << 50);
        pthread_setattr_default_np(&huge);
        pthread_attr_destroy(&huge);
    }
    ~NoThreads() {
        pthread_setattr_default_np(&m_usual);
        pthread_attr_destroy(&m_usual);
    }

  private:
    pthread_attr_t m_usual;
};
