/*
 * Works the filter panel control by control and checks how previews behave on the pictures of a
 * running program: when one appears, what 固定 keeps, what 取消 takes back and which values survive on
 * a page. The helpers find a control on the page in front by its label and its place among equals,
 * so a test has to open a picture and a page first, and lookups change when the page does. A
 * preview may arrive late, so its pixels are waited for, while the result of 固定 is read at once.
 */
#include "ui/filter/filter_panel.h"

#include <QCheckBox>
#include <QDockWidget>
#include <QTemporaryDir>

#include "core/pictures.h"
#include "ui/adjust_hand.h"
#include "ui/dialogs.h"
#include "ui/light/light_dialog.h"
#include "ui/shell/command_id.h"
#include "ui/widgets/curve_box.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QRgb Grey(int level) {
    return qRgb(level, level, level);
}

struct FilterPanel : ::testing::Test {
    void Open(const QImage& picture, int page) {
        program.Add(picture);
        Choose(program, kFilterPanel);
        panel = program.frame.findChild<QDockWidget*>(u"FilterPanel"_s)->findChild<CStackDialog*>();
        panel->SetPage(page);
        Settle();
    }
    // The `nth` of the page in front that is seen and fits.
    template <class Widget, class Fits>
    Widget* Find(const Fits& fits, int nth) {
        // nth goes down just on a visible widget that fits, because && stops before it otherwise,
        // so hidden ones are not counted. Finding nothing throws, which ends the whole test and
        // not merely the helper.
        for (auto* widget : panel->Page(panel->CurrentPage())->findChildren<Widget*>())
            if (widget->isVisible() && fits(*widget) && nth-- == 0) return widget;
        throw std::runtime_error("no such control");
    }
    template <class Field>
    Field* FieldOf(const QString& label, int nth = 0) {
        // The label has to match in full, with its colon where the row has one.
        return Find<FieldRow>([&](FieldRow& row) { return row.Label() == label; }, nth)
            ->template findChild<Field*>();
    }
    QAbstractButton* ButtonOf(const QString& text, int nth = 0) {
        return Find<QAbstractButton>([&](QAbstractButton& button) { return button.text() == text; }, nth);
    }
    // click does nothing on a disabled button, so a test that cares about that asks isEnabled.
    void Click(const QString& text, int nth = 0) { ButtonOf(text, nth)->click(); }
    // activated is sent even when the row stays the same, which is how choosing an old value again
    // is tried.
    void Pick(const QString& label, const QString& text, int nth = 0) {
        auto* list = FieldOf<QComboBox>(label, nth);
        ASSERT_TRUE(list->isEnabled());
        list->setCurrentIndex(list->findText(text));
        emit list->activated(list->currentIndex());
    }
    void Enter(const QString& label, int value, int nth = 0) {
        auto* field = FieldOf<QDoubleSpinBox>(label, nth);
        ASSERT_TRUE(field->isEnabled());
        field->setFocus();
        field->selectAll();
        QTest::keyClicks(field, QString::number(value));
        QTest::keyClick(field, Qt::Key_Return);
    }
    double Value(const QString& label) { return FieldOf<QDoubleSpinBox>(label)->value(); }
    bool Shows(QRgb color, int x = 0) {
        return Soon([&] { return program.Pixel(x, 0) == color; });
    }
    QString LastStep() { return program.Layer().steps.back().name; }

    Program program;
    CStackDialog* panel = nullptr;
};

}  // namespace

TEST_F(FilterPanel, PreviewsDoNotPileUpAndStayWithTheirPicture) {
    Open(NewPicture(8, 8, Grey(100)), CRProperty_Filter::Light);
    Enter(u"对比度"_s, 200);
    // Contrast works about 128: 128 + (100 - 128) * 2 = 72. At 150 the result is 128 - 28 * 1.5 =
    // 86; laid on top of the first preview it would be 128 - 56 * 1.5 = 44.
    EXPECT_TRUE(Shows(Grey(72)));
    Enter(u"对比度"_s, 150);
    EXPECT_TRUE(Shows(Grey(86)));
    Click(u"固定"_s);
    EXPECT_EQ(LastStep(), u"亮源特效_图层0"_s);

    Enter(u"对比度"_s, 0);
    EXPECT_TRUE(Shows(Grey(128)));
    // Taken before the next Add, after which Layer() means the new picture. 取消 must bring this one
    // back to the fixed 86 although another is in front.
    const CLayerImage& first = program.Layer();
    program.Add(NewPicture(8, 8, Grey(30)));
    Click(u"取消"_s);
    EXPECT_EQ(first.picture, NewPicture(8, 8, Grey(86)));
    EXPECT_EQ(program.Layer().picture, NewPicture(8, 8, Grey(30)));
    EXPECT_EQ(Value(u"对比度"_s), 100);

    Click(u"制造光源"_s);
    EXPECT_TRUE(CLightBuildDlg::Of(program.frame).isVisible());
    Click(u"曲线调整"_s);
    EXPECT_TRUE(Soon([&] {
        const auto* curve = program.frame.findChild<CurveBox*>();
        return curve && curve->isVisible();
    }));
}

// What was set up for one photograph can be laid on the next.
TEST_F(FilterPanel, AnOldValueShowsItselfAgain) {
    const QString amount = u"描绘程度"_s;
    const auto chooseSame = [this](const QString& label) {
        Pick(label, FieldOf<QComboBox>(label)->currentText());
    };
    const auto key = [](QWidget* control, Qt::Key key) {
        control->setFocus();
        QTest::keyClick(control, key);
    };
    // The functions run after Open below; while the table is built, panel is still null. shows
    // tells whether the hand should lay the page's present values on a new picture.
    const struct {
        const char* hand;
        std::function<void()> use;
        bool shows = true;
    } cases[] = {
        {"clicks on a slider at its end",
         [&] {
             auto* slider = FieldOf<CReleaseSliderCtrl>(amount);
             hand::Click(slider, QPointF(slider->width() - 1, slider->height() / 2.0));
         }},
        {"types the same number", [&] { Enter(amount, 100); }},
        {"chooses the same colour",
         [&] { Answer({Accept}, [&] { FieldOf<QAbstractButton>(u"配色"_s)->click(); }); }},
        {"chooses what was added", [&] { chooseSame(u"已添加"_s); }},
        {"still holds the Enter that closed a dialog",
         [&] {
             auto* field = FieldOf<QDoubleSpinBox>(amount);
             field->setFocus();
             // Sends two pairs of a release and a press, as a held key does: the first pair marked
             // as a repeat with the time 1001, the second unmarked, with 1000 for both of its
             // events.
             for (const bool told : {true, false}) {  // that it is a repeat
                 for (const auto type : {QEvent::KeyRelease, QEvent::KeyPress}) {
                     QKeyEvent event(type, Qt::Key_Return, Qt::NoModifier, u"\r"_s, told);
                     event.setTimestamp(1000 + told);
                     QApplication::sendEvent(field, &event);
                 }
             }
         },
         false},
        {"leaves a number", [&] { key(FieldOf<QDoubleSpinBox>(amount), Qt::Key_Tab); }, false},
        {"presses Enter on a list", [&] { key(FieldOf<QComboBox>(u"已添加"_s), Qt::Key_Return); }, false},
        {"presses Enter on a button", [&] { key(ButtonOf(u"曲线"_s), Qt::Key_Return); }, false},
        {"chooses what could be added", [&] { chooseSame(u"描绘方式"_s); }, false},
        {"chooses the same mode",
         [&] {
             // Changes the page, so this case has to stay last: the others look up controls of the
             // colour page.
             panel->SetPage(CRProperty_Filter::Displace);
             chooseSame(u"像素"_s);
         }},
    };
    const QImage picture = NewPicture(4, 4, Grey(60));
    Open(picture, CRProperty_Filter::Colour);
    Pick(u"效果"_s, u"颜色合并"_s);
    Pick(u"描绘方式"_s, u"亮度收缩"_s);
    Click(u"添加"_s);
    Enter(amount, 100);
    for (const auto& [hand, use, shows] : cases) {
        SCOPED_TRACE(hand);
        // A new picture has no preview yet, so 固定 is disabled until the hand brings one.
        program.Add(picture);
        EXPECT_FALSE(ButtonOf(u"固定"_s)->isEnabled());
        use();
        EXPECT_EQ(ButtonOf(u"固定"_s)->isEnabled(), shows);
    }
}

TEST_F(FilterPanel, SelectAllGivesWhatNoSelectionGives) {
    const QImage ramp = GrayRamp(40);
    Open(ramp, CRProperty_Filter::Clarity);
    Pick(u"方式"_s, u"马赛克"_s);
    Pick(u"方式"_s, u"模糊玻璃"_s, 1);
    Enter(u"程度"_s, 60);
    Click(u"固定"_s);
    const QImage whole = program.Layer().picture;
    // Without this check two unchanged ramps would pass as equal below.
    EXPECT_NE(whole, ramp);

    program.Add(ramp);
    Choose(program, kSelectAll);
    // The page still holds 60 from the first picture, so the value goes to 50 and comes back.
    Enter(u"程度"_s, 50);
    Enter(u"程度"_s, 60);
    Click(u"固定"_s);
    EXPECT_EQ(program.Layer().picture, whole);
    EXPECT_EQ(LastStep(), u"清晰度特效_图层0"_s);
}

TEST_F(FilterPanel, OneClarityGroupLeavesTheOtherAloneAndCancelForgetsHiddenValues) {
    Open(GraysOf({0, 100, 200, 200}), CRProperty_Filter::Clarity);
    Pick(u"方式"_s, u"模糊"_s);
    Enter(u"程度"_s, 120);
    Pick(u"方式"_s, u"马赛克"_s, 1);
    EXPECT_TRUE(Shows(Grey(150)));
    Pick(u"方式"_s, u"无"_s, 1);
    // Switching off the second group must leave the blur of the first: pixel 0 goes to 50, not
    // back to its own 0.
    EXPECT_TRUE(Shows(Grey(50)));
    Pick(u"色面"_s, u"增强"_s);
    Enter(u"色面透明度"_s, 3);
    EXPECT_EQ(Value(u"色面透明度"_s), 3);

    Click(u"取消"_s);
    // A mode chosen after 取消 must start from fresh values. If the old degree, the blur or 色面 came
    // back with it, the fixed pixels could differ from the start.
    Pick(u"方式"_s, u"风化"_s, 1);
    Click(u"固定"_s);
    EXPECT_EQ(GreensOf(program.Layer().picture), std::vector({0, 100, 200, 200}));
}

TEST_F(FilterPanel, ContourPageKeepsItsSizeOverCancel) {
    Open(GraysOf({40, 40, 180, 180}), CRProperty_Filter::Contour);
    EXPECT_FALSE(FieldOf<QDoubleSpinBox>(u"幅度"_s)->isEnabled());
    Pick(u"描线"_s, u"轮廓线"_s);
    EXPECT_TRUE(Shows(Grey(148), 2));
    Pick(u"特效强化"_s, u"缝纹"_s);
    Enter(u"幅度"_s, 4);
    Click(u"取消"_s);
    EXPECT_EQ(GreensOf(program.Layer().picture), std::vector({40, 40, 180, 180}));
    // 取消 puts the list back on its first row, yet 幅度 keeps the 4 that was typed.
    EXPECT_EQ(FieldOf<QComboBox>(u"特效强化"_s)->currentIndex(), 0);
    EXPECT_EQ(Value(u"幅度"_s), 4);
}

TEST_F(FilterPanel, ColourStagesAndCurves) {
    Open(NewPicture(4, 4, Grey(0)), CRProperty_Filter::Colour);
    Pick(u"描绘方式"_s, u"亮度收缩"_s);
    Click(u"添加"_s);
    Enter(u"描绘程度"_s, 100);
    // The stage takes 0 to 127, and a second copy of it takes that back to 0. Each 删除 removes one
    // copy, and with none left the button is disabled.
    EXPECT_TRUE(Shows(Grey(127)));
    Click(u"添加"_s);
    EXPECT_TRUE(Shows(Grey(0)));
    Click(u"删除"_s);
    EXPECT_TRUE(Shows(Grey(127)));
    Click(u"删除"_s);
    EXPECT_FALSE(ButtonOf(u"删除"_s)->isEnabled());

    const Use liftBlack = [](QDialog& dialog) {
        Press(u"起点"_s)(dialog);
        auto* box = dialog.findChild<CurveBox*>();
        // Lifts the start of the curve to half the height, so black comes out near 128.
        hand::Click(box, QPointF(11, box->height() / 2.0));
        EXPECT_EQ(box->GetHand(), CurveBox::Hand::Points);
        Accept(dialog);
    };
    Answer({liftBlack}, [&] { Click(u"曲线"_s, 2); });
    Click(u"固定"_s);
    EXPECT_NEAR(qGreen(program.Pixel(0, 0)), 128, 2);
    // A curve that is left straight changes nothing.
    const QRgb fixed = program.Pixel(0, 0);
    // If the earlier bend were still in force after 固定, accepting the editor would lift the grey
    // again.
    Answer({Accept}, [&] { Click(u"曲线"_s, 2); });
    Click(u"固定"_s);
    EXPECT_EQ(program.Pixel(0, 0), fixed);
}

TEST_F(FilterPanel, TheMaskBoxIsCheckedOnlyWithAMask) {
    const QTemporaryDir folder;
    ASSERT_TRUE(NewPicture(3, 3, Grey(200)).save(folder.filePath(u"mask.png"_s)));
    QFile broken(folder.filePath(u"broken.png"_s));
    // flush hands the bytes over while the file is still open, so that the panel meets a file with
    // content that is no picture.
    ASSERT_TRUE(broken.open(QIODevice::WriteOnly) && broken.write("no picture") > 0 && broken.flush());

    Open(NewPicture(20, 20, Grey(100)), CRProperty_Filter::Displace);
    Pick(u"选项"_s, u"圆形变形"_s);
    Click(u"添加"_s);
    EXPECT_EQ(Value(u"始角度:"_s), 0);
    EXPECT_EQ(Value(u"终角度:"_s), 100);
    QAbstractButton* box = ButtonOf(u"轮廓合并的掩膜选择"_s);
    // A click ticks the box by itself, so after a refused or failed load the tick has to be taken
    // back.
    const auto click = [box] { box->click(); };
    Answer({Reject}, click);
    EXPECT_FALSE(box->isChecked());
    QString told;
    Answer({ChooseFile(broken.fileName()), Reply(QMessageBox::Ok, &told)}, click);
    EXPECT_TRUE(told.startsWith(u"装载掩膜图像失败"_s));
    EXPECT_FALSE(box->isChecked());
    Answer({ChooseFile(folder.filePath(u"mask.png"_s))}, click);
    EXPECT_TRUE(box->isChecked());
    // The point (10, 10) lies outside the mask's own 3 by 3 pixels, so the mask has to reach
    // across the whole 20 by 20 picture.
    EXPECT_TRUE(Soon([&] { return program.Pixel(10, 10) == Grey(200); }));
    Click(u"取消"_s);
    EXPECT_FALSE(box->isChecked());
    EXPECT_EQ(program.Pixel(10, 10), Grey(100));
}
