#pragma once

#include <QDockWidget>

#include "ui/dialogs.h"
#include "ui/widgets/field_row.h"

// The program with a picture and a tool, and what a person does with its bars and panels.
struct VectorProgram : Program {
    explicit VectorProgram(ToolId tool, const QImage& picture = NewPicture(400, 300, 0xffffffff)) {
        Add(picture);
        Take(tool);
    }
    void Take(ToolId tool) {
        frame.Tools().Choose(tool);
        Settle();
    }
    // The visible button with this text.
    QAbstractButton* Button(const QString& text) {
        Settle();
        for (QAbstractButton* button : frame.findChildren<QAbstractButton*>())
            if (button->text() == text && button->isVisible()) return button;
        ADD_FAILURE() << "no button " << text.toStdString();
        return nullptr;
    }
    void Push(const QString& text, const std::vector<Use>& answers = {}) {
        if (QAbstractButton* button = Button(text)) Answer(answers, [button] { button->click(); });
    }
    // What the message says that `work` brings.
    static QString Told(const std::function<void()>& work) {
        QString text;
        Answer({Reply(QMessageBox::Ok, &text)}, work);
        return text;
    }
    // Picks an item of the visible list with this label.
    void Pick(const QString& label, const QString& item) {
        for (FieldRow* row : frame.findChildren<FieldRow*>())
            if (auto* list = qobject_cast<QComboBox*>(row->Field());
                list && row->isVisible() && row->Label() == label) {
                list->setCurrentText(item);
                emit list->activated(list->currentIndex());
                return;
            }
        ADD_FAILURE() << "no list " << label.toStdString();
    }
};
