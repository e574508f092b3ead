#pragma once

#include <QMimeData>
#include <QPlainTextEdit>

// A field for several lines of text. The toolkit's own crashes when an empty clipboard is pasted into it.
class TextField : public QPlainTextEdit {
  public:
    using QPlainTextEdit::QPlainTextEdit;

  protected:
    void insertFromMimeData(const QMimeData* source) override {
        if (source && source->hasText()) QPlainTextEdit::insertFromMimeData(source);
    }
};
