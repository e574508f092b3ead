#pragma once

#include <QTemporaryDir>

#include "ui/control_turns.h"
#include "ui/dialogs.h"

// Tables of turns for dialogs, followed to what 确定 leaves in the layer.

// Does what brings up a dialog, whether it waits for it or not, and uses that dialog.
inline void UseNextDialog(const std::function<void()>& open, const Use& use) {
    const auto shown = [] {
        QSet<QDialog*> dialogs;
        for (QWidget* window : QApplication::topLevelWidgets())
            if (auto* dialog = qobject_cast<QDialog*>(window); dialog && dialog->isVisible())
                dialogs << dialog;
        return dialogs;
    };
    const QSet<QDialog*> before = shown();
    bool used = false;
    const auto look = [&] {
        const QSet<QDialog*> fresh = shown() - before;
        if (!fresh.isEmpty() && !std::exchange(used, true)) use(**fresh.begin());
    };
    QTimer looking;
    QObject::connect(&looking, &QTimer::timeout, look);
    looking.start(0);
    open();
    looking.stop();
    look();
    EXPECT_TRUE(used) << "no dialog came";
}

// An item of a list and a round button, each with the value that it stands for.
inline Turn Item(const QString& label, const QString& item, int& variable, int value, int nth = 0) {
    return Turn(label, Setting(item), variable, value, nth);
}
template <class Value>
Turn Choice(const QString& text, Value& variable, std::type_identity_t<Value> value) {
    return Turn(text, Setting(true), variable, value);
}

// A button that asks something in a dialog of its own.
inline Turn Asked(const QString& text, const Use& answer, const std::function<void()>& means) {
    return Turn(
        text,
        [=](QWidget& page) {
            auto* button = qobject_cast<QAbstractButton*>(ControlOf(page, text));
            ASSERT_TRUE(button && button->isEnabled());
            UseNextDialog([=] { button->click(); }, answer);
        },
        means);
}

// For a control that shows only together with another one.
inline Turn operator+(const Turn& first, const Turn& second) {
    return Turn(
        first.label + u'+' + second.label, [=](QWidget& page) { first.hand(page), second.hand(page); },
        [=] { first.means(), second.means(); });
}

struct DialogTurns : testing::Test {
    using Change = std::function<void(QImage&)>;

    DialogTurns() { qputenv("XDG_DATA_HOME", folder.path().toUtf8()); }

    // The layer after `work`, in a document of its own.
    QImage After(const std::function<void()>& work) {
        program.Add(picture);
        program.Layer().selection = selection;
        program.Document().TellSelectionChanged();
        work();
        const QImage after = program.Layer().picture;
        program.frame.CloseWithoutAsking(&program.Document());
        return after;
    }
    QImage Changed(const Change& change) const {
        QImage changed = picture;
        change(changed);
        return changed;
    }

    // Confirms the dialog as it opens, then with the first turn, with the first two, and so on. Each turn
    // must alter what `change` makes of the test's values, and the layer must be just that.
    void Follow(const std::function<void(const Use&)>& open, const Change& change,
                const std::vector<Turn>& turns) {
        QImage before;
        for (size_t count = 0; count <= turns.size(); ++count) {
            SCOPED_TRACE(count == 0
                             ? "as it opens"
                             : turns[count - 1].label.toStdString() + ", turn " + std::to_string(count));
            if (count > 0) turns[count - 1].means();
            const QImage wanted = Changed(change);
            const Use use = [&](QDialog& dialog) {
                for (size_t i = 0; i < count; ++i) turns[i].hand(dialog);
                Accept(dialog);
            };
            EXPECT_TRUE(wanted != std::exchange(before, wanted)) << "changes nothing";
            ASSERT_TRUE(After([&] { open(use); }) == wanted) << "leaves something else";
        }
    }
    void Follow(int command, const Change& change, const std::vector<Turn>& turns) {
        const auto run = [=, this] { program.frame.Commands().Run(command); };
        Follow([&](const Use& use) { UseNextDialog(run, use); }, change, turns);
    }

    // Commands that ask nothing. No two may come to the same on this picture.
    void FollowCommands(const std::vector<std::pair<int, Change>>& commands) {
        QList<QImage> results{picture};
        for (const auto& [command, change] : commands) {
            SCOPED_TRACE(program.frame.Commands().Action(command)->text().toStdString());
            const QImage wanted = Changed(change);
            EXPECT_FALSE(results.contains(wanted));
            results << wanted;
            EXPECT_TRUE(After([this, id = command] { Choose(program, id); }) == wanted);
        }
    }

    // Chooses a file that holds this picture.
    Use FileOf(const QImage& content) {
        const QString path = folder.filePath(QStringLiteral("%1.png").arg(content.cacheKey()));
        EXPECT_TRUE(content.save(path));
        return ChooseFile(path);
    }

    QTemporaryDir folder;
    Program program;
    QImage picture = Patchwork(64, 48);
    CObjSelect selection;
};
