// Walks the command table and the tool table through the real window: whatever is added to them is used here.

#include <gtest/gtest.h>

#include <QAbstractPrintDialog>
#include <QClipboard>
#include <QFileDialog>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <map>
#include <set>
#include <utility>

#include "ui/dialogs.h"
#include "ui/tools/option_item.h"
#include "ui/tools/tool_table.h"
#include "ui/widgets/hand.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Says yes to every dialog but the one that would print. It goes by what is open, never by the clock.
class Confirmer {
  public:
    explicit Confirmer(const QDir& folder) : m_folder(folder) { LookAtModalDialog(); }

    void ConfirmModelessDialogs() {
        for (bool again = true; std::exchange(again, false);) {
            Settle();
            for (QWidget* window : QApplication::topLevelWidgets()) {
                auto* dialog = qobject_cast<QDialog*>(window);
                if (!dialog || !dialog->isVisible()) continue;
                Confirm(*dialog);
                again = true;
                break;  // the list may hold windows that are gone by now
            }
        }
    }

    // The messages that asked nothing, since the last call.
    QString TakeMessages() { return std::exchange(m_messages, {}); }

  private:
    static constexpr int kMostTries = 3;
    static constexpr int kPatience = 60000;  // milliseconds; only a fault makes it run out

    void LookAtModalDialog() {
        // Not a repeating timer, which would rest during an answer.
        QTimer::singleShot(1, &m_alive, [this] {
            LookAtModalDialog();
            if (QWidget* menu = QApplication::activePopupWidget()) menu->close();
            auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            if (dialog && !m_inHand.contains(dialog)) Confirm(*dialog);
        });
    }

    void Confirm(QDialog& dialog) {
        const int tries = dialog.property("tries").toInt();
        dialog.setProperty("tries", tries + 1);
        if (tries == 0)
            QObject::connect(&dialog, &QDialog::finished, [&dialog] { dialog.setProperty("tries", 0); });
        if (tries == kMostTries) {
            ADD_FAILURE() << "can't be confirmed: " << dialog.windowTitle().toStdString();
            return dialog.hide();
        }
        m_inHand.insert(&dialog);
        if (qobject_cast<QAbstractPrintDialog*>(&dialog)) {
            dialog.reject();
        } else if (auto* files = qobject_cast<QFileDialog*>(&dialog)) {
            ChooseFile(m_folder.filePath(NameFor(*files)))(dialog);
        } else {
            if (auto* box = qobject_cast<QMessageBox*>(&dialog); box && box->buttons().size() == 1)
                m_messages += box->text();
            ChangeFirstNumber(dialog);
            QAbstractButton* yes = YesButton(dialog);
            if (auto* picture = dialog.findChild<PictureView*>(); picture && yes && !yes->isEnabled()) {
                hand::Click(picture, QRectF(picture->rect()).center());  // it waits for a colour
                EXPECT_TRUE(QTest::qWaitFor([yes] { return yes->isEnabled(); }, kPatience));
            }
            yes ? yes->click() : void(dialog.close());
        }
        m_inHand.erase(&dialog);
    }

    // A new name to save under, or the first file of the kind that is asked for.
    QString NameFor(const QFileDialog& dialog) {
        if (dialog.acceptMode() == QFileDialog::AcceptSave) return u"saved%1"_s.arg(++m_saved);
        QStringList patterns;
        for (const auto& match :
             QRegularExpression(uR"(\*\.\w+)"_s).globalMatch(dialog.nameFilters().join(u' ')))
            patterns << match.captured();
        return m_folder.entryList(patterns, QDir::Files, QDir::Name).value(0);
    }

    // Most dialogs begin with values that change nothing.
    static void ChangeFirstNumber(QDialog& dialog) {
        for (auto* field : dialog.findChildren<QDoubleSpinBox*>())
            if (field->isVisible() && field->isEnabled() && !field->isReadOnly())
                return field->stepBy(field->value() < field->maximum() ? 5 : -5);
    }

    static QAbstractButton* YesButton(QDialog& dialog) {
        for (const auto* box : dialog.findChildren<QDialogButtonBox*>())
            for (QAbstractButton* button : box->buttons()) {
                const QDialogButtonBox::ButtonRole role = box->buttonRole(button);
                if (role == QDialogButtonBox::AcceptRole || role == QDialogButtonBox::YesRole) return button;
            }
        for (auto* button : dialog.findChildren<QPushButton*>())
            if (button->isDefault()) return button;
        return nullptr;
    }

    const QDir m_folder;
    int m_saved = 0;
    QString m_messages;
    std::set<const QDialog*> m_inHand;  // an answer may bring up the next dialog before it returns
    QObject m_alive;
};

// Patches of colour, with edges and slopes for everything to work on.
QImage Patches(int shift) {
    QImage picture = NewPicture(96, 72, 0);
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            picture.setPixel(x, y, qRgb(40 + (x / 12 * 70 + shift) % 180, 30 + y / 9 * 50 % 170, 20 + x + y));
    return picture;
}

struct WholeProgram : ::testing::Test {
    WholeProgram() {
        // No scanner and no printer is found there.
        for (const char* name : {"SANE_CONFIG_DIR", "CUPS_SERVER"})
            qputenv(name, QFile::encodeName(folder.path()));
        const QString path = folder.filePath(u"first.png"_s);
        EXPECT_TRUE(Patches(0).save(path) && program.frame.OpenPicture(path));
    }

    // A picture on which every command can run: two layers, the upper one in the middle of its history and
    // with a selection; another picture beside it, and one on the clipboard.
    void Prepare() {
        program.frame.show();
        for (CVEMODoc* open : program.frame.Documents()) program.frame.CloseWithoutAsking(open);
        QApplication::clipboard()->setImage(Patches(10));
        program.Add(Patches(20));
        program.Add(Patches(30)).SetZoom(1);
        document = &program.Document();
        CLayerImage& layer = document->AddLayer(std::make_unique<CLayerImage>(Patches(40)), u"layer"_s);
        for (const int shift : {80, 120}) {
            layer.picture = Patches(shift);
            document->AddHistoryStep(u"step"_s);
        }
        ASSERT_TRUE(document->GoToHistoryStep(1, 1));
        program.frame.Tools().Choose(kToolRectMarquee);
        program.Drag({{12, 10}, {82, 62}});
        ASSERT_TRUE(layer.selection.IsValid());
        layer.lastSelection = layer.selection;
        program.frame.Tools().Choose(kToolHand);

        former.clear();
        for (int i = 0; i < document->LayerCount(); ++i) {
            const CLayerImage& one = document->Layer(i);
            former[one.id] = {one.position, one.picture.copy()};
        }
    }

    // All the ways in which tools are used: drags, an outline that is clicked and closed, Enter, the right
    // button.
    void UseCanvas() {
        const auto then = [this](const std::function<void()>& gesture) {
            gesture();
            confirmer.ConfirmModelessDialogs();
        };
        then([&] { program.Drag({{26, 24}, {44, 20}, {60, 22}, {66, 50}, {48, 54}, {30, 48}}); });
        then([&] { program.Drag({{44, 34}, {56, 40}}); });
        for (const QPoint corner : {QPoint(20, 18), QPoint(70, 24), QPoint(40, 54)})
            then([&] { program.Click(corner); });
        then([&] {
            program.Send(QEvent::MouseButtonDblClick, {40, 54}, Qt::LeftButton);
            program.Send(QEvent::MouseButtonRelease, {40, 54}, Qt::NoButton);
        });
        then([&] { QTest::keyClick(&program.View(), Qt::Key_Return); });
        then([&] {
            QTest::mouseClick(program.View().viewport(), Qt::RightButton, {}, program.At({30, 40}));
        });
        program.View().CancelTool();
    }

    void Run(int command) { program.frame.Commands().Action(command)->trigger(); }

    // Each layer goes to its former step and shows its former pixels there, then returns to what was made.
    // True when any had other pixels.
    bool ExpectWayBack() {
        if (!document) return false;
        program.frame.Activate(document);
        bool changed = false;
        for (int i = 0; i < document->LayerCount(); ++i) {
            const CLayerImage& layer = document->Layer(i);
            if (!former.contains(layer.id)) continue;
            const State made{layer.position, layer.WholePicture().copy()};
            changed |= made.picture != former[layer.id].picture;
            document->SetCurrentLayer(i);
            for (const State& state : {former[layer.id], made}) {
                const int way = state.position - layer.position;
                for (int step = 0; step < std::abs(way); ++step) Run(way < 0 ? kStepBack : kStepForward);
                EXPECT_TRUE(layer.picture == state.picture) << "layer " << i << ", step " << state.position;
            }
        }
        return changed;
    }

    struct State {
        int position;
        QImage picture;
    };

    QTemporaryDir folder;
    Program program;
    Confirmer confirmer{folder.path()};
    QPointer<CVEMODoc> document;
    std::map<int, State> former;  // by the layer's number
};

TEST_F(WholeProgram, EveryCommandRunsAndCanBeTakenBack) {
    const std::set<int> telling = {kFileAcquire, kFileChooseSource, kAbout};  // no other has cause to
    std::set<int> changing;
    for (const Command& row : AllCommands()) {
        if (row.id == kModeEightBits) continue;  // only a tick
        SCOPED_TRACE(row.text.toStdString());
        Prepare();
        const QAction* action = program.frame.Commands().Action(row.id);
        program.frame.Commands().Refresh();
        if (!action->isEnabled()) document->SetMode(ColorMode::Gray);  // some modes are reached from there
        EXPECT_TRUE(action->isEnabled());
        Run(row.id);
        confirmer.ConfirmModelessDialogs();
        if (document && program.View().IsToolLent()) UseCanvas();
        if (ExpectWayBack()) changing.insert(row.id);
        const QString messages = confirmer.TakeMessages();
        EXPECT_EQ(!messages.isEmpty(), telling.contains(row.id)) << messages.toStdString();
    }
    // The walk does reach the pixels: at once, through a modeless and a modal dialog, and by the canvas.
    for (const int id : {kAdjustInvert, kAdjustBrightness, kRotateFree, kLayerToGradient})
        EXPECT_TRUE(changing.contains(id)) << CommandTable::Row(id).text.toStdString();
}

TEST_F(WholeProgram, EveryToolWorksAndCanBeTakenBack) {
    std::set<ToolId> changing;
    for (const ToolRow& row : AllTools()) {
        SCOPED_TRACE(row.name.toStdString());
        EXPECT_TRUE(HasTool(row.id));
        for (const OptionItem& item : OptionBarOf(row.id))
            EXPECT_TRUE(item.kind != OptionItem::Button || WorkOf(item)) << item.text.toStdString();
        Prepare();
        program.frame.Tools().Choose(kToolRectShape);
        program.Drag({{4, 4}, {21, 19}});  // a shape, for those that work on one
        program.frame.Tools().Choose(row.id);
        program.Drag({{50, 30}}, Qt::ControlModifier);  // the source, for those that copy
        confirmer.ConfirmModelessDialogs();
        UseCanvas();
        if (ExpectWayBack()) changing.insert(row.id);
    }
    for (const ToolId id : {kToolBrush, kToolCloneStamp, kToolPaintBucket, kToolGradient})
        EXPECT_TRUE(changing.contains(id)) << ToolRowOf(id).name.toStdString();
}

}  // namespace
