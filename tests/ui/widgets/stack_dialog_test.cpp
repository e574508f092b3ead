/*
 * Builds a stack of pages with tab buttons and checks which page is shown and reported, whether
 * the tab texts fit at several widths, and where the keys typed in a page end up. Each test makes
 * its own widgets and drives them by clicks, resizes or keys, so no state passes from one test to
 * the next.
 */
#include "ui/widgets/stack_dialog.h"

#include <gtest/gtest.h>

#include <QDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QToolButton>
#include <QVBoxLayout>

#include "ui/widgets/hand.h"

using namespace Qt::Literals::StringLiterals;

namespace {

TEST(StackDialog, ShowsOnePageAndKeepsTheOthers) {
    CStackDialog stack;
    QList<int> told;
    // Connected before the first page is added, because the expected list at the end begins with
    // 519, which no line here selects.
    QObject::connect(&stack, &CStackDialog::PageChanged, [&told](int id) { told += id; });
    auto* name = new QLineEdit;
    stack.AddPage(519, u"历史"_s, name, u"历史类"_s);
    stack.AddPage(520, u"信息"_s, new QWidget);
    stack.show();
    EXPECT_EQ(stack.CurrentPage(), 519);
    EXPECT_EQ(stack.HelpPage(), u"历史类"_s);
    name->setText(u"x"_s);

    stack.findChildren<QToolButton*>()[1]->click();
    EXPECT_EQ(stack.CurrentPage(), 520);
    EXPECT_FALSE(name->isVisible());
    // No page has the number 7, so the stack shows none, and -1 is both the current page and the
    // number reported.
    stack.SetPage(7);
    EXPECT_EQ(stack.CurrentPage(), -1);
    EXPECT_FALSE(stack.Page(520)->isVisible());
    stack.SetPage(519);
    EXPECT_TRUE(name->isVisible());
    EXPECT_EQ(name->text(), u"x"_s);
    EXPECT_EQ(told, (QList<int>{519, 520, -1, 519}));
}

TEST(StackDialog, TabTextsAreNeverCut) {
    CStackDialog stack;
    for (const QString& title : {u"形状"_s, u"纹理"_s, u"混合画笔"_s, u"多重画笔"_s, u"颜色动态"_s})
        stack.AddPage(static_cast<int>(title.size()) * 100 + title[0].unicode(), title, new QWidget);
    for (const int width : {160, 260, 360, 700}) {
        stack.resize(width, 400);
        stack.show();
        QApplication::processEvents();
        // If the tabs forced a larger minimum width, the checks below would measure the wrong
        // width, so the test stops here.
        ASSERT_EQ(stack.width(), width);
        QRegion covered;
        for (const QToolButton* tab : stack.findChildren<QToolButton*>()) {
            const QRect place(tab->mapTo(&stack, QPoint()), tab->size());
            EXPECT_GE(place.width(), tab->fontMetrics().horizontalAdvance(tab->text())) << width;
            EXPECT_TRUE(stack.rect().contains(place)) << width;
            EXPECT_FALSE(covered.intersects(place)) << width;
            covered += place;
        }
    }
}

TEST(StackDialog, EnterAndEscapeInAPageEndNothing) {
    QDialog dialog;
    auto* layout = new QVBoxLayout(&dialog);
    auto* stack = new CStackDialog;
    auto* field = new QLineEdit;
    stack->AddPage(1, u"页"_s, field);
    layout->addWidget(stack);
    layout->addWidget(new QPushButton(u"确定"_s));
    // The tabs are QToolButtons, so this search can only find the button of the dialog.
    QObject::connect(dialog.findChild<QPushButton*>(), &QPushButton::clicked, &dialog, &QDialog::accept);
    dialog.show();
    hand::Key(field, Qt::Key_Return);
    hand::Key(field, Qt::Key_Escape);
    EXPECT_TRUE(dialog.isVisible());
    // The same key sent to the dialog itself does close it, which shows that the stack held it
    // back before.
    hand::Key(&dialog, Qt::Key_Escape);
    EXPECT_FALSE(dialog.isVisible());
}

}  // namespace
