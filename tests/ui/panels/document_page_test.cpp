/*
 * Counts how often a page is asked to show its document. Requests close together must end in one
 * call, a hidden page gets none until it is shown, and only the active document matters.
 */
#include "ui/panels/document_page.h"

#include <gtest/gtest.h>

#include "ui/program_fixture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct Seen : DocumentPage {
    using DocumentPage::DocumentPage;
    void ShowDocument(CVEMODoc* document) override {
        last = document;
        ++times;
    }
    // How often the page was asked since the last call, once all is quiet.
    int Times() {
        // The wait lets a delayed request arrive before the count is read and set back to zero.
        QTest::qWait(250);
        return std::exchange(times, 0);
    }
    CVEMODoc* last = nullptr;
    int times = 0;
};

}  // namespace

TEST(DocumentPage, IsAskedOnceForChangesThatComeTogetherAndOnlyWhileItIsSeen) {
    Program program;
    program.Add(NewPicture(30, 30, 0xffffffff));
    Seen page(program.frame);
    EXPECT_EQ(page.Times(), 0);
    page.show();
    EXPECT_EQ(page.Times(), 1);
    EXPECT_EQ(page.last, &program.Document());

    program.frame.Tools().Choose(kToolBrush);
    program.Drag({{2, 2}, {25, 25}, {2, 25}});
    EXPECT_EQ(page.Times(), 1);
    page.hide();
    program.Drag({{2, 2}, {25, 25}});
    EXPECT_EQ(page.Times(), 0);
    page.show();
    EXPECT_EQ(page.Times(), 1);

    CVEMODoc& first = program.Document();
    program.Add(NewPicture(5, 5, 0xff000000));
    EXPECT_EQ(page.Times(), 1);
    EXPECT_EQ(page.last, &program.Document());
    // This document is no longer the active one, so its change must not reach the page.
    first.TellPictureChanged();
    EXPECT_EQ(page.Times(), 0);

    while (CVEMODoc* document = program.frame.ActiveDocument()) program.frame.CloseWithoutAsking(document);
    // Called for its wait; the count does not matter here, only that the last document shown is
    // null.
    page.Times();
    EXPECT_EQ(page.last, nullptr);
}
