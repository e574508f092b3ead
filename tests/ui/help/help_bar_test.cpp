/*
 * Checks the help pages on disk and the bar that shows them. The HelpPages tests read the files of
 * the helpHTM folder directly: pages that the program names must exist and hold text, and pages
 * and pictures must match. The HelpBar and HelpSettings tests start a Program, hover, choose or
 * follow links, and then compare the bar's page name or the browser's text. A page asked for by
 * hovering arrives with a delay, so its text is polled for, while the page name can be read at
 * once.
 */
#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QRegularExpression>
#include <QTextBlock>
#include <QTextDocument>
#include <QToolBar>
#include <QToolButton>
#include <algorithm>

#include "core/base/folders.h"
#include "ui/canvas/tool_settings.h"
#include "ui/dialogs.h"
#include "ui/help/help_bar.h"
#include "ui/help/html_ctrl.h"
#include "ui/tools/tool_table.h"
#include "ui/widgets/stack_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Every page that the program can ask for.
QSet<QString> PagesNamed(Program& program) {
    // These four names are added by hand; the rest is gathered from the command and tool tables
    // and the live window. Being a set, it holds a page shared by several commands once.
    QSet<QString> pages{u"帮助首页"_s, u"快捷键表"_s, u"左工具栏-调换按钮"_s, u"左工具栏-强制黑白按钮"_s};
    for (const Command& row : AllCommands()) pages << row.helpPage;
    for (const ToolRow& row : AllTools()) pages << row.helpPage;
    auto* bar = program.frame.findChild<helpbar*>();
    for (QAction* button : program.frame.findChild<QToolBar*>(u"RightBar"_s)->actions()) {
        // Hovering makes the bar take on the button's page name at once, so it is read here
        // without waiting for the text.
        button->hover();
        pages << bar->Page();
    }
    for (CStackDialog* stack : program.frame.findChildren<CStackDialog*>())
        for (int id = 0; id < 10; ++id)
            if (stack->Page(id)) {
                // HelpPage() takes no id and speaks for the page in front, so each page has to be
                // brought forward before it is asked. Ids from 0 to 9 without a page are passed
                // over.
                stack->SetPage(id);
                pages << stack->HelpPage();
            }
    return pages;
}

CHtmlCtrl& Browser(Program& program) {
    return *program.frame.findChild<CHtmlCtrl*>();
}

// Pages come when the pointer rests.
bool Shows(Program& program, const QString& text) {
    // Polls while events run, and gives false once Qt's default limit of five seconds is over.
    return QTest::qWaitFor([&] { return Browser(program).toPlainText().contains(text); });
}

}  // namespace

TEST(HelpPages, EveryNamedPageExplainsItself) {
    Program program;
    const QSet<QString> pages = PagesNamed(program);
    // Guards the loop below: if the gathering broke and gave few names or none, the loop would
    // pass without having checked much.
    EXPECT_GT(pages.size(), 160);
    for (const QString& page : pages) {
        QFile file(DataPath(u"helpHTM/%1.html"_s.arg(page)));
        ASSERT_TRUE(file.open(QFile::ReadOnly)) << qPrintable(page);
        QTextDocument text;
        text.setHtml(QString::fromUtf8(file.readAll()));
        // Heading, text, and the line of links at the end.
        qsizetype letters = 0;
        // Blocks that mention 帮助首页 are taken for the line of links and not counted. A page with a
        // four-letter heading and links alone thus counts 4 and fails, as at least 19 are needed.
        for (QTextBlock block = text.begin(); block.isValid(); block = block.next())
            if (!block.text().contains(u"帮助首页"_s)) letters += block.text().size();
        EXPECT_GT(letters, 18) << qPrintable(page);
    }
}

// Desktops close the program by it.
TEST(HelpPages, GiveNoToolAltF4) {
    for (const QString& page : {u"快捷键表"_s, u"左工具栏-画笔工具"_s}) {
        QFile file(DataPath(u"helpHTM/%1.html"_s.arg(page)));
        ASSERT_TRUE(file.open(QFile::ReadOnly));
        EXPECT_FALSE(file.readAll().contains("Alt+F4")) << qPrintable(page);
    }
}

TEST(HelpPages, HaveTheirPictures) {
    const QDir folder(DataPath(u"helpHTM"_s));
    // The address may hold no colon, so one with a scheme, such as data:, is not taken for a file
    // of this folder. The match also needs src to be the first attribute of the tag.
    const QRegularExpression address(u"<img src=\"([^\":]+)\""_s);
    QSet<QString> shown;
    for (const QString& page : folder.entryList({u"*.html"_s})) {
        QFile file(folder.filePath(page));
        ASSERT_TRUE(file.open(QFile::ReadOnly));
        for (const auto& match : address.globalMatch(QString::fromUtf8(file.readAll())))
            shown << match.captured(1);
    }
    // remove() is false for a picture that no page names. What is left in the set after this loop
    // are addresses without a png file, so the next check depends on the loop having run.
    for (const QString& picture : folder.entryList({u"*.png"_s}))
        EXPECT_TRUE(shown.remove(picture)) << "on no page: " << qPrintable(picture);
    EXPECT_TRUE(shown.isEmpty()) << "missing: " << qPrintable(shown.values().join(u' '));
}

TEST(HelpBar, FollowsMenusToolsAndLinks) {
    Program program;
    EXPECT_TRUE(Shows(program, u"欢迎"_s));

    // Running along a menu reads only the page where the pointer stops.
    for (const int id : {kFileOpen, kFileClose, kFileNew}) program.frame.Commands().Action(id)->hover();
    // Read before the event loop runs again, so the three hovers have not yet replaced the welcome
    // text. The wait that follows then finds the page of the last one, kFileNew.
    EXPECT_TRUE(Browser(program).toPlainText().contains(u"欢迎"_s));
    EXPECT_TRUE(Shows(program, u"背景内容"_s));

    program.frame.Tools().Choose(kToolMagicWand);
    EXPECT_TRUE(Shows(program, u"魔棒工具"_s));

    // A click on the tab in front asks for its page again.
    auto* panel = program.frame.Panel(u"BrushPanel"_s)->findChild<CStackDialog*>();
    const auto tabs = panel->findChildren<QToolButton*>();
    (*std::ranges::find_if(tabs, &QToolButton::isChecked))->click();
    EXPECT_EQ(program.frame.findChild<helpbar*>()->Page(), panel->HelpPage());

    // A link is followed at once, unlike a hover, so the text is compared without waiting.
    emit Browser(program).anchorClicked(QUrl(u"快捷键表.html"_s));
    EXPECT_TRUE(Browser(program).toPlainText().contains(u"Ctrl+N"_s));

    // A name without a page still has to give the reader a text that says so.
    program.frame.ShowHelp(u"文件-没有的页"_s);
    EXPECT_TRUE(Shows(program, u"还没有说明"_s));
}

TEST(HelpBar, AppLinksAreCommands) {
    Program program;
    auto* bar = program.frame.findChild<helpbar*>();
    const QString page = bar->Page();
    emit Browser(program).anchorClicked(QUrl(u"app:nothing"_s));
    EXPECT_TRUE(bar->isVisible());
    // QUrl turns the scheme into lower case and leaves the path as written, so the bar receives
    // app and OK. The command hides the bar but must not be taken for a page, so the page name
    // stays.
    emit Browser(program).anchorClicked(QUrl(u"APP:OK"_s));
    EXPECT_FALSE(bar->isVisible());
    EXPECT_EQ(bar->Page(), page);
}

TEST(HelpSettings, BringTheBarBack) {
    Program program;
    auto* bar = program.frame.findChild<helpbar*>();
    for (const QString& choice : {u"显示快捷键表"_s, u"显示实时帮助"_s}) {
        // Closed anew in each round, so that the bar can be visible afterwards only because of the
        // choice.
        bar->close();
        Choose(program, kHelpSettings, {Press(choice)});
        EXPECT_TRUE(bar->isVisible());
        EXPECT_TRUE(Shows(program, u"Ctrl+N"_s));  // the second choice keeps the page
    }
}
