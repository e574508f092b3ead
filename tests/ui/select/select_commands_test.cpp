/*
 * Runs the commands of the selection menu through the whole program and checks the selection they
 * leave on the current layer. Selecting opens a white picture with a known rectangle selected, and
 * Count tells how many pixels are fully selected. Dialogs are worked by functions handed to
 * Choose, which look at the selection while the dialog is still open and then accept or reject it.
 * Most expected counts follow from the 200 by 120 picture and the 100 by 50 rectangle.
 */
#include "ui/select/select_commands.h"

#include <QFile>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPointer>
#include <QRadioButton>
#include <QTemporaryDir>

#include "ui/dialogs.h"
#include "ui/panels/selection_page.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Covers columns 40 to 139 and rows 30 to 79, so 5000 pixels.
constexpr QRect kPlace(40, 30, 100, 50);
constexpr QRgb kWhite = 0xffffffff, kRed = 0xffff0000;

struct Selecting : Program {
    explicit Selecting(const QImage& picture = NewPicture(200, 120, kWhite)) {
        Add(picture);
        Select(kPlace);
    }
    void Select(const QRect& place) {
        Selection().SelectRect(place, Combine::New, Layer().Bounds());
        // SelectRect changes only the selection itself; the rest of the program has to be told by
        // the document.
        Document().TellSelectionChanged();
    }
    CObjSelect& Selection() { return Layer().selection; }
    int Count() {
        int count = 0;
        // Only the full value 255 counts, so softened edges make the number smaller.
        for (int y = 0; y < Selection().GetHeight(); ++y)
            for (int x = 0; x < Selection().GetWidth(); ++x) count += Selection().GetPixel(x, y) == 255;
        return count;
    }
};

// Goes down through the submenus and leaves out places without a positive id.
void Collect(const std::vector<MenuPlace>& places, QSet<int>& ids) {
    for (const MenuPlace& place : places) {
        if (place.id > 0) ids.insert(place.id);
        Collect(place.places, ids);
    }
}

QImage TwoRedSquares() {
    QImage picture = NewPicture(200, 120, 0xff000000);
    // The second square lies 100 to the right and 50 down. The two don't touch, and each has 1600
    // pixels.
    for (int y = 20; y < 60; ++y)
        for (int x = 20; x < 60; ++x) picture.setPixel(x, y, kRed), picture.setPixel(x + 100, y + 50, kRed);
    return picture;
}

}  // namespace

TEST(SelectCommands, AreThereWhenTheyHaveSomethingToDo) {
    QSet<int> all;
    Collect(PlacesOf(u"选择(&S)"_s), all);
    EXPECT_EQ(all.size(), 20);
    Selecting program;
    const auto enabled = [&] {
        QSet<int> ids;
        for (const int id : all)
            if (program.frame.Commands().Action(id)->isEnabled()) ids.insert(id);
        return ids;
    };
    EXPECT_EQ(enabled(), all);
    Choose(program, kSelectNone);
    // Without a selection only the commands that can make one are left, and without a document
    // none.
    EXPECT_EQ(enabled(), (QSet<int>{kSelectAll, kSelectReselect, kSelectColorRange, kSelectLoad}));
    program.frame.CloseWithoutAsking(&program.Document());
    EXPECT_EQ(enabled(), QSet<int>());
}

TEST(SelectCommands, ARemovedSelectionComesBack) {
    Selecting program;
    // No selection has been removed yet, so a message comes instead and has to be accepted.
    Choose(program, kSelectReselect, {[](QDialog& message) { message.accept(); }});
    EXPECT_EQ(program.Selection().GetRect(), kPlace) << "nothing to come back: nothing is lost";

    Choose(program, kSelectAll);
    EXPECT_EQ(program.Count(), 200 * 120);
    // Each call exchanges the present selection with the one before it, so the rectangle and the
    // whole picture take turns.
    for (const QRect& back : {kPlace, QRect(0, 0, 200, 120), kPlace}) {
        Choose(program, kSelectReselect);
        EXPECT_EQ(program.Selection().GetRect(), back) << "the two change places";
    }
    Choose(program, kSelectInverse);
    EXPECT_EQ(program.Count(), 200 * 120 - 100 * 50);
    EXPECT_FALSE(program.Selection().HitTest(kPlace.center()));
    Choose(program, kSelectNone);
    EXPECT_FALSE(program.Selection().IsValid());
    Choose(program, kSelectReselect);
    // What comes back is the inverted selection removed last, not the rectangle from the
    // beginning.
    EXPECT_EQ(program.Count(), 200 * 120 - 100 * 50);
    EXPECT_EQ(program.Layer().steps.size(), 1u) << "selections are no steps of the history";
}

TEST(SelectCommands, ModifyByANumber) {
    // The last two numbers are the selection's values in the leftmost column, at half height, and
    // in the middle. A border of 10 reaches 5 outwards, from 40 to 35, and leaves the middle
    // empty. Contracting by 7 moves the left side to 47 and takes 14 off the width, giving 86.
    // Smoothing and feathering keep the rectangle but weaken its edge to 153.
    const struct {
        int command;
        QString title, label;
        int value;
        QRect place;
        int atLeftSide, inTheMiddle;
    } cases[] = {
        {kSelectBorder, u"边界"_s, u"宽度"_s, 10, {35, 25, 110, 60}, 255, 0},
        {kSelectSmooth, u"平滑"_s, u"取样半径"_s, 5, kPlace, 153, 255},
        {kSelectExpand, u"扩展"_s, u"扩展量"_s, 5, {35, 25, 110, 60}, 255, 255},
        {kSelectContract, u"收缩"_s, u"收缩量"_s, 7, {47, 37, 86, 36}, 255, 255},
        {kSelectFeather, u"羽化"_s, u"羽化半径"_s, 5, kPlace, 153, 255},
    };
    Selecting program;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.command);
        const auto check = [&] {
            const QPoint middle = c.place.center();
            EXPECT_EQ(program.Selection().GetRect(), c.place);
            EXPECT_EQ(program.Selection().ValueAt(c.place.left(), middle.y()), c.atLeftSide);
            EXPECT_EQ(program.Selection().ValueAt(middle.x(), middle.y()), c.inTheMiddle);
        };
        Choose(program, c.command, {[&](QDialog& dialog) {
                   EXPECT_EQ(dialog.windowTitle(), c.title);
                   // The box has to offer 5 each time, whatever number was agreed to in an earlier
                   // dialog.
                   EXPECT_EQ(dialog.findChild<QDoubleSpinBox*>()->value(), 5);
                   QStringList labels;
                   for (const QLabel* label : dialog.findChildren<QLabel*>()) labels << label->text();
                   EXPECT_TRUE(labels.contains(c.label));
                   Type(dialog, {c.value});
                   // The selection follows the number while the dialog is still open; rejecting
                   // has to give the old one back.
                   check();
                   Reject(dialog);
               }});
        EXPECT_EQ(program.Selection().GetRect(), kPlace);
        EXPECT_EQ(program.Count(), 100 * 50) << "cancelled";
        // The number is still being typed when Enter agrees to it.
        Choose(program, c.command, {[&](QDialog& dialog) {
                   auto* number = dialog.findChild<QDoubleSpinBox*>();
                   number->selectAll();
                   QTest::keyClicks(number, QString::number(c.value));
                   QTest::keyClick(number, Qt::Key_Return);
               }});
        check();
        // The next command has to start from the plain rectangle again.
        program.Select(kPlace);
    }
    Choose(program, kSelectContract, {[&](QDialog& dialog) {
               // Taking 25 from above and below uses up all 50 rows. Nothing would be left, so OK
               // is off and the selection stays as it was.
               Type(dialog, {25});
               EXPECT_FALSE(Button(dialog, QDialogButtonBox::Ok)->isEnabled());
               EXPECT_EQ(program.Selection().GetRect(), kPlace);
               Reject(dialog);
           }});
}

TEST(SelectCommands, SofteningAndShrinkingKeepWhatLiesAlongTheEdgesOfTheLayer) {
    for (const int command : {kSelectSmooth, kSelectContract, kSelectFeather}) {
        Selecting program;
        // Now everything but the rectangle is selected, right up to the edges of the layer.
        Choose(program, kSelectInverse);
        const int before = program.Count();
        Choose(program, command, {[](QDialog& dialog) {
                   Type(dialog, {20});
                   Accept(dialog);
               }});
        EXPECT_LT(program.Count(), before) << command;
        // The selection may only give way around the hole. If the outside of the layer counted as
        // unselected, the corners would be weakened or lost as well.
        for (const QPoint corner : {QPoint(0, 0), QPoint(199, 0), QPoint(0, 119), QPoint(199, 119)})
            EXPECT_EQ(program.Selection().ValueAt(corner.x(), corner.y()), 255) << command;
    }
}

TEST(SelectCommands, FollowColors) {
    Selecting program(TwoRedSquares());
    // Starts inside the first red square. Growing fills just this square, as the other one doesn't
    // touch it; the similar colours then bring in both.
    program.Select({30, 30, 10, 10});
    Choose(program, kSelectGrow);
    EXPECT_EQ(program.Selection().GetRect(), QRect(20, 20, 40, 40));
    EXPECT_EQ(program.Count(), 40 * 40);
    Choose(program, kSelectSimilar);
    EXPECT_EQ(program.Count(), 2 * 40 * 40);

    Choose(program, kSelectNone);
    const auto click = [](QDialog& dialog, QPoint pixel) {
        auto* picture = dialog.findChildren<PictureView*>().first();
        // Takes the middle of the pixel through the view's own mapping, so the click hits it at
        // whatever size the picture is shown.
        QTest::mouseClick(picture, Qt::LeftButton, {},
                          picture->ToWidget().map(QPointF(pixel) + QPointF(0.5, 0.5)).toPoint());
        Settle();
    };
    Choose(program, kSelectColorRange, {[&](QDialog& dialog) {
               // There is no selection and no colour chosen yet, so there is nothing to agree to.
               EXPECT_FALSE(Button(dialog, QDialogButtonBox::Ok)->isEnabled());
               click(dialog, {30, 30});
               EXPECT_EQ(program.Count(), 2 * 40 * 40);
               // The second button adds to what is chosen: red and then black make the whole
               // picture. The third takes away, which leaves all but the 3200 red pixels.
               dialog.findChildren<QRadioButton*>()[1]->click();
               click(dialog, {100, 10});
               EXPECT_EQ(program.Count(), 200 * 120);
               dialog.findChildren<QRadioButton*>()[2]->click();
               click(dialog, {30, 30});
               Accept(dialog);
           }});
    EXPECT_EQ(program.Count(), 200 * 120 - 2 * 40 * 40);

    // The upper 60 rows hold the first red square completely and nothing of the second, which
    // begins at row 70. So 12000 - 1600 pixels are left.
    program.Select({0, 0, 200, 60});
    Choose(program, kSelectColorRange, {[&](QDialog& dialog) {
               dialog.findChildren<QRadioButton*>()[2]->click();
               click(dialog, {30, 30});
               Accept(dialog);
           }});
    EXPECT_EQ(program.Count(), 200 * 60 - 40 * 40) << "taken from the selection that was there";
}

TEST(SelectCommands, ThePenAddsAndTakesAway) {
    Selecting program;
    const auto open = [&] {
        // A closed dialog is deleted only when its deferred delete is carried out. Until then
        // findChild could find the old one instead of the new.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        Choose(program, kSelectManual);
        auto* dialog = program.View().findChild<QDialog*>();
        Type(*dialog, {10, 5});
        return dialog;
    };
    QPointer<QDialog> dialog = open();  // gone soon after it is closed
    program.Click({150, 90});
    EXPECT_EQ(program.Count(), 100 * 50) << "the press itself leaves nothing";
    program.Drag({{150, 90}, {170, 90}});
    // The stroke reaches 10 to the right of its last point and 5 below it, the two numbers typed:
    // 170 + 10 is 40 + 140, and 90 + 5 is 30 + 65.
    EXPECT_EQ(program.Selection().GetRect(), QRect(40, 30, 140, 65));
    dialog->findChildren<QRadioButton*>()[1]->click();
    program.Drag({{80, 50}, {100, 50}});
    EXPECT_FALSE(program.Selection().HitTest({100, 50}));
    // Ten rows below the path, out of the pen's reach, so still selected.
    EXPECT_TRUE(program.Selection().HitTest({100, 60}));
    Accept(*dialog);
    // The pen borrows the view while its dialog is open, and has to give it back on OK.
    EXPECT_FALSE(program.View().IsToolLent());
    const int kept = program.Count();

    dialog = open();
    program.Drag({{60, 50}, {80, 50}, {10, 10}});
    EXPECT_NE(program.Count(), kept);
    // Escape on the canvas, not in the dialog, also ends the pen and drops the whole stroke.
    QTest::keyClick(&program.View(), Qt::Key_Escape);
    // The pointer becomes null by itself if the dialog has been deleted already, so both cases
    // pass.
    EXPECT_FALSE(dialog && dialog->isVisible());
    EXPECT_EQ(program.Count(), kept);

    // The pen belongs to its picture, and goes with it.
    dialog = open();
    program.Add(NewPicture(80, 60, kWhite));
    EXPECT_FALSE(dialog && dialog->isVisible());
    program.Select({0, 0, 80, 60});
    // This time the picture itself is closed under the pen. The first document comes to the front
    // again with its selection as it was and no borrowed tool.
    open();
    program.frame.CloseWithoutAsking(&program.Document());
    EXPECT_EQ(program.Count(), kept);
    EXPECT_FALSE(program.View().IsToolLent());
}

TEST(SelectCommands, MakeANet) {
    Selecting program;
    Choose(program, kSelectWeb, {[](QDialog& dialog) {
               Type(dialog, {20, 10, 2});
               Accept(dialog);
           }});
    // Five lines down and five across, two pixels wide.
    EXPECT_EQ(program.Count(), 100 * 50 - 5 * 18 * 5 * 8);
    // The second upright line covers columns 60 and 61, and row 35 lies between two level lines.
    // Column 62 is therefore the first of a hole.
    EXPECT_TRUE(program.Selection().HitTest({61, 35}));
    EXPECT_FALSE(program.Selection().HitTest({62, 35}));
}

TEST(SelectCommands, AFileKeepsTheSelection) {
    const QTemporaryDir folder;
    const auto enter = [&](const QString& name) {
        // The path is copied into the function, since the name is gone by the time the dialog
        // calls it. The field is the file name entry of Qt's own file dialog.
        return [path = folder.filePath(name)](QDialog& dialog) {
            auto* field = dialog.findChild<QLineEdit*>(u"fileNameEdit"_s);
            field->setText(path);
            QTest::keyClick(field, Qt::Key_Return);
        };
    };
    const Use accept = [](QDialog& message) { message.accept(); };
    Selecting program;
    // Soft edges make the file prove that it keeps partial values, not just selected or not.
    ASSERT_TRUE(program.Selection().Feather(5));
    const CObjSelect saved = program.Selection();
    Choose(program, kSelectSave, {enter(u"一"_s)});
    // The ending is added to the typed name. The file has 16 bytes and then one for each pixel of
    // the rectangle.
    EXPECT_EQ(QFile(folder.filePath(u"一.SEL"_s)).size(), 16 + 100 * 50);
    // The folder doesn't exist, so saving fails with a message and must not create it.
    Choose(program, kSelectSave, {enter(u"没有/一"_s), accept});
    EXPECT_FALSE(QFile::exists(folder.filePath(u"没有"_s)));

    program.Add(NewPicture(80, 60, kWhite));
    Choose(program, kSelectLoad, {enter(u"一.SEL"_s)});
    // The rectangle reaches to column 139 although this picture is only 80 wide; loading does not
    // cut it.
    EXPECT_EQ(program.Selection().GetRect(), kPlace);
    EXPECT_EQ(program.Selection().Image(), saved.Image());

    QFile bad(folder.filePath(u"坏.SEL"_s));
    ASSERT_TRUE(bad.open(QFile::WriteOnly));
    // Forty bytes that are no selection file. Loading them brings a message and has to leave the
    // present selection alone.
    bad.write(QByteArray(40, 'x'));
    bad.close();
    Choose(program, kSelectLoad, {enter(u"坏.SEL"_s), accept});
    EXPECT_EQ(program.Selection().Image(), saved.Image());
}

TEST(SelectionPage, RunsTheCommands) {
    Selecting program;
    auto* page = program.frame.findChild<CPropertyLayerSelectionDlg*>();
    ASSERT_TRUE(page);
    const auto button = [&](const QString& text) -> QPushButton* {
        for (auto* button : page->findChildren<QPushButton*>())
            if (button->text() == text) return button;
        // ASSERT_TRUE can't be used in a function that returns a value, so the missing button is
        // reported this way.
        ADD_FAILURE() << text.toStdString();
        return nullptr;
    };
    const auto commands = [&](const QString& text) {
        QList<QAction*> actions;
        // Separators are left out, so the lists compare only commands, and in the order of the
        // menu.
        for (QAction* action : button(text)->menu()->actions())
            if (!action->isSeparator()) actions << action;
        return actions;
    };
    const CommandTable& table = program.frame.Commands();
    const auto actions = [&](std::initializer_list<int> ids) {
        QList<QAction*> actions;
        // The page's menus have to hold the command table's own actions, not copies, so that both
        // are switched on and off together.
        for (const int id : ids) actions << table.Action(id);
        return actions;
    };
    EXPECT_EQ(commands(u"变形"_s), actions({kSelectRotate, kSelectScale, kSelectCurveWarp, kSelectLineWarp}));
    EXPECT_EQ(commands(u"修改"_s),
              actions({kSelectBorder, kSelectSmooth, kSelectExpand, kSelectContract, kSelectFeather}));
    button(u"反选"_s)->click();
    EXPECT_EQ(program.Count(), 200 * 120 - 100 * 50);
    button(u"取消"_s)->click();
    EXPECT_FALSE(program.Selection().IsValid());
    // With the selection gone, the page's buttons have nothing to work on and must follow the
    // commands in being switched off.
    for (const QString& text : {u"取消"_s, u"反选"_s, u"变形"_s, u"修改"_s})
        EXPECT_FALSE(button(text)->isEnabled()) << text.toStdString();
}
