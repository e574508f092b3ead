/*
 * Drives the dialog for a new picture through its labelled fields and checks what comes out: the
 * setup it reports, the document it builds and the files it leaves in the user's folder. The
 * fixture holds one open dialog that its helpers work on, so a test about another dialog has to
 * put that one there first. Edits go in through focus, keys or the signal of a list. Expected
 * pixel counts are length in cm / 2.54 * resolution, rounded.
 */
#include "ui/file/new_dialog.h"

#include <gtest/gtest.h>

#include <QLabel>
#include <QTemporaryDir>

#include "core/base/folders.h"
#include "core/base/ini_file.h"
#include "core/base/safe_file.h"
#include "ui/dialogs.h"
#include "ui/widgets/field_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The dialog as a person sees it: fields are found by their labels.
struct NewDialog : ::testing::Test {
    NewDialog() {
        // Members are built before this body runs, so the folder exists, and the variable is set
        // before the first dialog opens. A fresh folder gives each test an empty start, which the
        // counts of 2 presets and 1 use below depend on.
        qputenv("XDG_DATA_HOME", folder.path().toUtf8());
        Reopen();
    }
    void Reopen() {
        dialog = std::make_unique<CFileNewDlg>(program.frame);
        dialog->show();
    }

    // The first row whose label begins with the text wins, so a test may leave out whatever
    // follows. No match records a failure and gives null.
    QWidget* Field(const QString& label) {
        for (const FieldRow* row : dialog->findChildren<FieldRow*>())
            if (row->Label().startsWith(label)) return row->Field();
        ADD_FAILURE() << label.toStdString();
        return nullptr;
    }
    QComboBox* List(const QString& label) {
        QWidget* field = Field(label);
        auto* list = qobject_cast<QComboBox*>(field);
        return list ? list : field->findChild<QComboBox*>();
    }
    // setCurrentIndex alone does not emit activated, the signal of a user's choice, so it is sent
    // by hand.
    void Choose(const QString& label, const QString& row) {
        QComboBox* list = List(label);
        ASSERT_GE(list->findText(row), 0) << row.toStdString();
        list->setCurrentIndex(list->findText(row));
        emit list->activated(list->currentIndex());
    }
    // Needs an active window, because the focus, and the Tab that ends the edit by moving it,
    // depend on one.
    void Type(const QString& label, const QString& text) {
        QWidget* field = Field(label);
        auto* edit = qobject_cast<QLineEdit*>(field);
        if (!edit) edit = field->findChild<QLineEdit*>();
        dialog->activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(dialog.get()));
        field->setFocus();
        edit->selectAll();
        edit->insert(text);  // as an input method does
        QTest::keyClick(edit, Qt::Key_Tab);
    }
    QString Shown(const QString& label) { return Field(label)->findChild<QLineEdit*>()->text(); }
    void Press(const QString& text) { ::Press(text)(*dialog); }
    // Presses "存储自定预设" and answers the question for a name.
    QString Store(const QString& name = QString()) {
        QString proposed;
        const Use enter = [&](QDialog& question) {
            auto* field = question.findChild<QLineEdit*>();
            proposed = field->text();
            if (!name.isEmpty()) field->setText(name);
            Accept(question);
        };
        Answer({enter}, [this] { Press(u"存储自定预设"_s); });
        return proposed;
    }
    QSize Size() { return {dialog->Setup().width, dialog->Setup().height}; }

    // Members are destroyed from the last to the first, so the dialog goes before the frame it was
    // built on, and the folder goes last.
    QTemporaryDir folder;
    Program program;
    std::unique_ptr<CFileNewDlg> dialog;
};

TEST_F(NewDialog, KnowsPaperSizes) {
    EXPECT_EQ(List(u"预设"_s)->currentText(), u"A4"_s);
    // A4 is 21 by 29.7 cm: 21 / 2.54 * 300 = 2480.3 and 29.7 / 2.54 * 300 = 3507.9.
    EXPECT_EQ(Size(), QSize(2480, 3508));
    EXPECT_EQ(Shown(u"分辨率"_s), u"300"_s);
    Choose(u"宽度"_s, u"厘米"_s);
    Choose(u"预设"_s, u"B5(JIS)"_s);
    EXPECT_EQ(Size(), QSize(2150, 3035));
    // The preset also puts the unit back from centimetres to pixels.
    EXPECT_EQ(List(u"宽度"_s)->currentText(), u"像素"_s);
    Choose(u"预设"_s, u"自定"_s);
    EXPECT_EQ(Size(), QSize(2150, 3035));
}

TEST_F(NewDialog, ConvertsLengths) {
    Choose(u"宽度"_s, u"厘米"_s);
    Type(u"宽度"_s, u"21"_s);
    EXPECT_EQ(Size().width(), 2480);
    EXPECT_EQ(List(u"预设"_s)->currentText(), u"自定"_s);

    // A length on paper stays as it was typed, whatever it is in pixels meanwhile.
    Type(u"分辨率"_s, u"72"_s);
    // 21 / 2.54 * 72 = 595.3. The height is still in pixels, so it does not follow the resolution.
    EXPECT_EQ(Size(), QSize(595, 3508));
    Type(u"分辨率"_s, u"300"_s);
    EXPECT_EQ(Size().width(), 2480);
    EXPECT_EQ(Shown(u"宽度"_s), u"21"_s);
    Choose(u"宽度"_s, u"英寸"_s);
    // Worked out from the whole pixels, 2480 / 300 = 8.2667; the typed 21 cm would give 8.2677.
    EXPECT_EQ(Shown(u"宽度"_s), u"8.2667"_s);
    EXPECT_EQ(Size().width(), 2480);

    Choose(u"分辨率"_s, u"像素/厘米"_s);
    EXPECT_EQ(Shown(u"分辨率"_s), u"118"_s);
    EXPECT_EQ(dialog->Setup().ppi, 300);
    auto* resolution = Field(u"分辨率"_s)->findChild<QSpinBox*>();
    resolution->setFocus();
    resolution->selectAll();
    QTest::keyClicks(resolution, u"118.11"_s);
    QTest::keyClick(resolution, Qt::Key_Tab);
    EXPECT_EQ(Shown(u"分辨率"_s), u"118"_s);
    EXPECT_EQ(dialog->Setup().ppi, 300) << "what is shown has not changed";

    Type(u"高度"_s, u"0"_s);
    EXPECT_EQ(Size().height(), 1);
    Type(u"高度"_s, u"99999"_s);
    EXPECT_LE(Size().height(), 30000);
}

TEST_F(NewDialog, IsFilledInFromTheKeyboard) {
    dialog->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(dialog.get()));
    // Alt with the letter moves the focus to a field, and Ctrl+A makes the digits replace its old
    // value.
    for (const auto& [key, text] : {std::pair(Qt::Key_W, "640"), {Qt::Key_H, "480"}, {Qt::Key_R, "96"}}) {
        QTest::keyClick(dialog.get(), key, Qt::AltModifier);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_A, Qt::ControlModifier);
        QTest::keyClicks(QApplication::focusWidget(), QString::fromLatin1(text));
    }
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    const auto document = dialog->TakeDocument();
    ASSERT_TRUE(document);
    EXPECT_EQ(document->Layer(0).picture.size(), QSize(640, 480));
    // 96 / 0.0254 = 3779.5, cut to a whole number.
    EXPECT_EQ(document->Layer(0).picture.dotsPerMeterX(), 3779);
}

TEST_F(NewDialog, KeepsPresets) {
    EXPECT_EQ(Store(), u"2480像素X3508像素"_s);
    Choose(u"预设"_s, u"自定"_s);
    Type(u"宽度"_s, u"640"_s);
    Type(u"高度"_s, u"480"_s);
    Type(u"分辨率"_s, u"96"_s);
    Choose(u"背景内容"_s, u"左工具条背景色"_s);
    Store(u"我的"_s);
    EXPECT_EQ(CIniFile(UserPath(u"FileNewPresetPad.ini"_s)).GetInt(u"自定总况"_s, u"总数"_s), 2);

    Reopen();
    // A reopened dialog starts from the standard presets; loading the custom ones then picks the
    // one stored last.
    EXPECT_EQ(Size(), QSize(2480, 3508));
    Press(u"装载自定预设"_s);
    EXPECT_EQ(List(u"预设"_s)->currentText(), u"我的"_s);
    EXPECT_EQ(Size(), QSize(640, 480));
    EXPECT_EQ(dialog->Setup().ppi, 96);
    EXPECT_EQ(dialog->Setup().background, 2);
    Choose(u"预设"_s, u"自定"_s);
    EXPECT_EQ(Size(), QSize(640, 480));
    Press(u"装载标准预设"_s);
    EXPECT_EQ(Size(), QSize(2480, 3508));
}

TEST_F(NewDialog, TheNotesAboutAPresetAreSeenWhole) {
    const Use look = [](QDialog& question) {
        int notes = 0;
        for (const auto* label : question.findChildren<QLabel*>()) {
            // expandedTo takes the larger of each side, so equality means that the label is at
            // least as big as its text needs. A wrapped label has no fixed width to ask for.
            const QSize needed(label->wordWrap() ? 0 : label->sizeHint().width(),
                               label->heightForWidth(label->width()));
            EXPECT_EQ(label->size(), label->size().expandedTo(needed)) << label->text().toStdString();
            notes += label->text().endsWith(u'.') || label->text().endsWith(u'。');
        }
        EXPECT_EQ(notes, 2);
        Reject(question);
    };
    Answer({look}, [this] { Press(u"存储自定预设"_s); });
}

TEST_F(NewDialog, SurvivesADamagedPresetFile) {
    ASSERT_TRUE(WriteSafely(UserPath(u"FileNewPresetPad.ini"_s),
                            u"[自定总况]\n总数=2000000000\n[1]\n预设名称=坏\n宽度数=-5\n高度=2000000000\n"
                            "宽度单位=666\n分辨率=0\n分辨率单位=-1\n颜色模式=99\n背景内容=99\n"_s.toUtf8()));
    Press(u"装载自定预设"_s);
    EXPECT_EQ(List(u"预设"_s)->currentText(), u"坏"_s);
    // Sizes are brought into the range 1 to 30000: -5 becomes 1 and 2000000000 becomes 30000.
    EXPECT_EQ(Size(), QSize(1, 30000));
    dialog->accept();
    const auto document = dialog->TakeDocument();
    ASSERT_TRUE(document);
    EXPECT_EQ(document->Layer(0).picture.size(), QSize(1, 30000));
}

TEST_F(NewDialog, TheCommandMakesTheDocumentItDescribes) {
    program.Options().foreground = qRgb(10, 20, 30);
    const Use fillIn = [&](QDialog& open) {
        // The dialog belongs to the command. The fixture borrows it so that the helpers work on
        // it, and releases it before accept so that it does not delete what it does not own. The
        // cast is unchecked: the first dialog to open must be a CFileNewDlg.
        dialog.reset(static_cast<CFileNewDlg*>(&open));
        Choose(u"预设"_s, u"800X600"_s);
        Choose(u"背景内容"_s, u"左工具条前景色"_s);
        Type(u"文件名称"_s, u"海报"_s);
        dialog.release()->accept();
    };
    dialog.reset();
    ::Choose(program, kFileNew, {fillIn});
    ASSERT_EQ(program.frame.Documents().size(), 1u);
    EXPECT_TRUE(program.Document().Title().startsWith(u"海报"_s));
    ASSERT_EQ(program.Document().LayerCount(), 1);
    EXPECT_EQ(program.Layer().picture.size(), QSize(800, 600));
    EXPECT_EQ(program.Layer().picture.dotsPerMeterX(), 11811);
    EXPECT_EQ(program.Pixel(799, 599), qRgb(10, 20, 30));
    const CIniFile record(UserPath(u"FileNewOkPad.ini"_s));
    EXPECT_EQ(record.GetInt(u"使用次数"_s, u"总数"_s), 1);
    EXPECT_EQ(record.GetString(u"最后记录情况"_s, u"名称"_s), u"海报"_s);
}

TEST_F(NewDialog, AnUnreadableProfileMakesNoDocument) {
    program.frame.colors.m_strRgbProfile = folder.filePath(u"none.icc"_s);
    Choose(u"颜色配置文件"_s, u"颜色管理选定的配置文件"_s);
    // The profile that cannot be read stops the accept: once the message is answered, the dialog
    // is still open and there is no document to take.
    Answer({Reply(QMessageBox::Ok)}, [this] { dialog->accept(); });
    EXPECT_TRUE(dialog->isVisible());
    EXPECT_FALSE(dialog->TakeDocument());
}

}  // namespace
