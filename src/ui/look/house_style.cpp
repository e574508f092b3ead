/*
 * Gives the program's widgets one look on top of Qt's Fusion style. Qt asks the style for metrics,
 * hints, sizes and rectangles to lay a widget out, and then calls the draw methods, which paint
 * with the functions of house_paint. What a method doesn't handle goes on to QProxyStyle, and so
 * to Fusion. The sizes and the painting depend on each other: rectangles from subControlRect are
 * used again when drawing, and some insets fit only the metrics given here. Widgets can ask for
 * another look through the dynamic properties house::kTab and house::kFlat.
 */
#include "ui/look/house_style.h"

#include <QAbstractSpinBox>
#include <QComboBox>
#include <QDateTime>
#include <QDockWidget>
#include <QGroupBox>
#include <QLabel>
#include <QLayout>
#include <QMenu>
#include <QMessageBox>
#include <QPainter>
#include <QScreen>
#include <QScrollBar>
#include <QSlider>
#include <QStyleFactory>
#include <QStyleOption>
#include <QTabWidget>
#include <QToolButton>
#include <algorithm>
#include <cmath>

#include "ui/look/house_paint.h"
#include "ui/look/message_icon.h"
#include "ui/look/style.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kArrowWidth = 20;
constexpr int kPopupRow = 22;  // of the list that a box opens

// The rows of a long menu move together until it fits under the menu bar: not every desktop lets a menu that
// is too long slide up.
int HighestRowOf(const QMenu& menu) {
    constexpr int kAround = 150;  // the desktop's panels, the title and the menu bar
    // At least 1, because an empty menu would otherwise divide by zero.
    const int rows = std::max<int>(1, menu.actions().size());
    // A menu that was never shown doesn't know its screen yet.
    const QWidget* owner = &menu;
    while (qobject_cast<const QMenu*>(owner) && owner->parentWidget()) owner = owner->parentWidget();
    return std::max(menu.fontMetrics().height(), (owner->screen()->size().height() - kAround) / rows);
}

// A property that was never set reads as false, and so does a null widget.
bool IsMarked(const QWidget* widget, const char* property) {
    return widget && widget->property(property).toBool();
}

// The list below a combo box.
bool IsInPopup(const QWidget* widget) {
    // The class is private to Qt, so it can be known only by its name and not by a cast.
    return widget && widget->inherits("QComboBoxListView");
}

int RowHeight(const QStyleOption* option) {
    return std::max(option->fontMetrics.height() + 6, house::kRowHeight);
}

}  // namespace

// QProxyStyle takes ownership of the Fusion style.
HouseStyle::HouseStyle() : QProxyStyle(QStyleFactory::create(u"Fusion"_s)) {}

void HouseStyle::polish(QPalette& palette) {
    // The constructor derives a full palette from two colours. The roles set below then replace
    // what it worked out.
    palette = QPalette(house::kButton, house::kWindow);
    const auto set = [&palette](QPalette::ColorRole role, const QColor& color, double faint) {
        palette.setColor(QPalette::All, role, color);
        // This must follow the line above, since QPalette::All writes the disabled group as well.
        // `faint` says how far the disabled colour moves towards the window's: 0 leaves it as it
        // is, 0.6 takes it more than halfway.
        palette.setColor(QPalette::Disabled, role, Mix(color, house::kWindow, faint));
    };
    set(QPalette::WindowText, house::kText, 0.6);
    set(QPalette::Text, house::kText, 0.6);
    set(QPalette::ButtonText, house::kText, 0.6);
    set(QPalette::Base, house::kField, 0.7);
    set(QPalette::AlternateBase, QColor(0xf0, 0xf0, 0xf0), 0.7);
    set(QPalette::Highlight, house::kChosenRow, 0.5);
    set(QPalette::HighlightedText, house::kText, 0.4);
    set(QPalette::PlaceholderText, QColor(0x8a, 0x8a, 0x8a), 0.5);
    set(QPalette::Light, QColor(0xff, 0xff, 0xff), 0);
    set(QPalette::Midlight, QColor(0xf0, 0xf0, 0xf0), 0);
    set(QPalette::Mid, QColor(0xb8, 0xb8, 0xb8), 0);
    set(QPalette::Dark, house::kLine, 0);
    set(QPalette::Link, house::kAccent, 0.4);
    set(QPalette::ToolTipBase, QColor(0xff, 0xff, 0xf4), 0);
    set(QPalette::ToolTipText, house::kText, 0);
}

void HouseStyle::polish(QWidget* widget) {
    QProxyStyle::polish(widget);
    // Without WA_Hover these widgets need not be repainted when the mouse enters or leaves, and
    // the colours that depend on State_MouseOver would lag behind.
    if (qobject_cast<QComboBox*>(widget) || qobject_cast<QAbstractSpinBox*>(widget) ||
        qobject_cast<QSlider*>(widget) || qobject_cast<QScrollBar*>(widget))
        widget->setAttribute(Qt::WA_Hover);
    // A layout may have been measured before its widget had its place in the window.
    if (widget->layout()) widget->layout()->invalidate();
    // A short message stands beside the middle of its sign.
    if (qobject_cast<QMessageBox*>(widget)) {
        // These are object names that Qt gives to the labels inside a message box. If either isn't
        // found, the box keeps its usual layout.
        const auto* sign = widget->findChild<QLabel*>(u"qt_msgboxex_icon_label"_s);
        auto* text = widget->findChild<QLabel*>(u"qt_msgbox_label"_s);
        if (sign && text)
            text->setMinimumHeight(std::max(sign->sizeHint().height(), text->sizeHint().height()));
    }
}

int HouseStyle::pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const {
    switch (metric) {
        case PM_LayoutLeftMargin:
        case PM_LayoutTopMargin:
        case PM_LayoutRightMargin:
        case PM_LayoutBottomMargin: {
            // Only outer containers get margins. Other nested layouts get 0, so that their
            // contents line up with their surroundings and margins don't add up with the depth.
            if (!widget) return 0;
            const QWidget* parent = widget->parentWidget();
            if (qobject_cast<const QDockWidget*>(parent)) return house::kPanelMargin;
            // A page of a QTabWidget is a child of the stack inside it, so the tab widget is the
            // page's grandparent.
            const bool frames = widget->isWindow() || qobject_cast<const QGroupBox*>(widget) ||
                                (parent && qobject_cast<const QTabWidget*>(parent->parentWidget()));
            return frames ? house::kMargin : 0;
        }
        case PM_LayoutHorizontalSpacing:
        case PM_LayoutVerticalSpacing:
            return house::kGap;
        // DrawSlider insets its groove by half of kSliderHandle. These metrics must stay equal to
        // it, or the handle's centre would no longer run from one end of the groove to the other.
        case PM_SliderLength:
        case PM_SliderThickness:
        case PM_SliderControlThickness:
            return kSliderHandle;
        // drawPrimitive insets the bar of a half-checked box and the dot of a radio button by
        // fixed amounts meant for 16 pixels, and the check box of a group box is placed with the
        // same 16.
        case PM_IndicatorWidth:
        case PM_IndicatorHeight:
        case PM_ExclusiveIndicatorWidth:
        case PM_ExclusiveIndicatorHeight:
            return 16;
        case PM_CheckBoxLabelSpacing:
        case PM_RadioButtonLabelSpacing:
            return 6;
        case PM_ScrollBarExtent:
            return 12;
        case PM_ScrollBarSliderMin:
            return 28;
        // The label of a button stays in place while it is pressed; FaceOf shows the press by a
        // darker face.
        case PM_ButtonShiftHorizontal:
        case PM_ButtonShiftVertical:
            return 0;
        case PM_ToolBarItemSpacing:
            return 4;
        case PM_DockWidgetTitleBarButtonMargin:
            return 3;
        case PM_TitleBarButtonIconSize:
            return 16;
        case PM_DockWidgetTitleMargin:
            return 5;
        case PM_FocusFrameHMargin:  // beside the text of a row; in a popup it stands below that of its box
            return IsInPopup(widget) ? 6 : QProxyStyle::pixelMetric(metric, option, widget);
        case PM_MessageBoxIconSize:
            return 32;
        default:
            return QProxyStyle::pixelMetric(metric, option, widget);
    }
}

QIcon HouseStyle::standardIcon(StandardPixmap which, const QStyleOption* option,
                               const QWidget* widget) const {
    switch (which) {
        case SP_TitleBarCloseButton:
        case SP_DockWidgetCloseButton:
        case SP_TitleBarNormalButton:
            return TitleIcon(which);
        case SP_MessageBoxInformation:
        case SP_MessageBoxQuestion:
        case SP_MessageBoxWarning:
        case SP_MessageBoxCritical:
            return MessageIcon(which);
        default:
            return QProxyStyle::standardIcon(which, option, widget);
    }
}

int HouseStyle::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                          QStyleHintReturn* data) const {
    switch (hint) {
        // A left click on the groove takes the handle straight there instead of moving it by a
        // page.
        case SH_Slider_AbsoluteSetButtons:
            return Qt::LeftButton;
        case SH_ComboBox_Popup:
            return 0;  // lists open below their box and scroll
        case SH_ComboBox_AllowWheelScrolling:
            return 0;  // a choice may change the picture: scrolling past it must not
        case SH_EtchDisabledText:
            return 0;
        case SH_DialogButtonBox_ButtonsHaveIcons:
            return 0;
        case SH_FormLayoutLabelAlignment:
            return Qt::AlignLeft | Qt::AlignVCenter;
        case SH_Menu_AllowActiveAndDisabled:
            return 1;  // the help explains what cannot be chosen now, too
        // Items are activated by a double click or a key, even on a desktop set to single clicks.
        case SH_ItemView_ActivateItemOnSingleClick:
            return 0;
        default:
            return QProxyStyle::styleHint(hint, option, widget, data);
    }
}

QSize HouseStyle::sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& size,
                                   const QWidget* widget) const {
    QSize result = QProxyStyle::sizeFromContents(type, option, size, widget);
    switch (type) {
        case CT_PushButton: {
            const auto* button = qstyleoption_cast<const QStyleOptionButton*>(option);
            // A button without text needs less room at its sides. 28 also marks a button with
            // text, which is at least 72 wide: contents of 30 give 58 and become 72, contents of
            // 60 give 88.
            const int room = button && button->text.isEmpty() ? 12 : 28;
            result = QSize(std::max(size.width() + room, room == 28 ? 72 : 0),
                           std::max(size.height() + 4, RowHeight(option)));
            break;
        }
        case CT_LineEdit:
        case CT_SpinBox:
            result.setHeight(RowHeight(option));
            break;
        case CT_ComboBox:
            // Counted from the bare contents, not from Fusion's result. subControlRect takes 6 on
            // the left and kArrowWidth on the right from the edit field, which leaves 4 pixels to
            // spare.
            result = QSize(size.width() + kArrowWidth + 10, RowHeight(option));
            break;
        case CT_ItemViewItem:
            if (IsInPopup(widget)) result.setHeight(std::max(result.height(), kPopupRow));
            break;
        case CT_MenuItem:
            // The limit can only lower a row, so short menus and separators keep the height that
            // Fusion gave them.
            if (const auto* menu = qobject_cast<const QMenu*>(widget))
                result.setHeight(std::min(result.height(), HighestRowOf(*menu)));
            break;
        case CT_ToolButton:
            if (IsMarked(widget, house::kTab)) result = QSize(size.width() + 14, house::kRowHeight + 2);
            break;
        default:
            break;
    }
    return result;
}

QRect HouseStyle::subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                                 const QWidget* widget) const {
    const QRect& all = option->rect;
    if (control == CC_ComboBox) {
        // QRect::right() is x + width - 1, hence the + 1: in a box 100 wide at x = 0 the arrow
        // takes the pixels 80 to 99. visualRect mirrors the place for languages written from right
        // to left.
        if (part == SC_ComboBoxArrow)
            return visualRect(option->direction, all,
                              QRect(all.right() - kArrowWidth + 1, all.y(), kArrowWidth, all.height()));
        if (part == SC_ComboBoxEditField)
            return visualRect(option->direction, all, all.adjusted(6, 2, -kArrowWidth, -2));
    }
    if (control == CC_GroupBox) {
        const auto* box = qstyleoption_cast<const QStyleOptionGroupBox*>(option);
        // A check box needs the title's line even when there is no text beside it.
        const bool titled = box && (!box->text.isEmpty() || box->subControls & SC_GroupBoxCheckBox);
        const int title = titled ? option->fontMetrics.height() : 0;
        // 16 for the box and 6 between it and the label.
        const int check = box && box->subControls & SC_GroupBoxCheckBox ? 22 : 0;
        switch (part) {
            case SC_GroupBoxFrame:
                return all;
            // The label ends at 6 + title, but the contents start at 2 + title. The margin of the
            // layout in the group box has to make up for these 4 pixels and for the gap below the
            // title.
            case SC_GroupBoxContents:
                return all.adjusted(0, titled ? title + 2 : 0, 0, 0);
            case SC_GroupBoxCheckBox:
                // Centred on the line of the title: with a font 20 high the box stands 2 pixels
                // below the label's top.
                return visualRect(option->direction, all,
                                  QRect(all.x() + house::kMargin, all.y() + 6 + (title - 16) / 2, 16, 16));
            case SC_GroupBoxLabel:
                // The label is as wide as its text and 4 pixels more, but it ends at the right
                // margin, so a long title can't run over the frame.
                return visualRect(
                    option->direction, all,
                    QRect(all.x() + house::kMargin + check, all.y() + 6,
                          std::min(all.width() - 2 * house::kMargin - check,
                                   option->fontMetrics.horizontalAdvance(box ? box->text : QString()) + 4),
                          title));
            default:
                return {};
        }
    }
    if (control == CC_ScrollBar) {
        // No buttons at the ends: the whole length is groove.
        const auto* bar = qstyleoption_cast<const QStyleOptionSlider*>(option);
        if (!bar) return {};
        const bool across = bar->orientation == Qt::Horizontal;
        const int length = across ? all.width() : all.height();
        // In 64 bits, because the difference of two ints, and the product of page step and length
        // below, may not fit in an int.
        const qint64 range = qint64(bar->maximum) - bar->minimum;
        int slider = length;
        // The handle takes the share of the bar that the page has of the whole: length 200, page
        // 100 and range 300 give 50. With a range of 9900 it would be 2 and is raised to the least
        // length of 28. The inner std::min keeps the lower limit from exceeding the upper one on a
        // very short bar. With no range the handle fills the bar.
        if (range > 0)
            slider = std::clamp(static_cast<int>(qint64(bar->pageStep) * length / (range + bar->pageStep)),
                                std::min(length, pixelMetric(PM_ScrollBarSliderMin, option, widget)), length);
        // The handle's start can move over what its own length leaves free, so at the maximum its
        // end touches the end of the bar.
        const int start = sliderPositionFromValue(bar->minimum, bar->maximum, bar->sliderPosition,
                                                  length - slider, bar->upsideDown);
        const auto along = [&](int from, int size) {
            return across ? QRect(all.x() + from, all.y(), size, all.height())
                          : QRect(all.x(), all.y() + from, all.width(), size);
        };
        // The part before the handle, the handle and the part after it cover the bar without gaps
        // or overlap.
        switch (part) {
            case SC_ScrollBarSlider:
                return along(start, slider);
            case SC_ScrollBarGroove:
                return all;
            case SC_ScrollBarSubPage:
                return along(0, start);
            case SC_ScrollBarAddPage:
                return along(start + slider, length - start - slider);
            default:
                return {};
        }
    }
    return QProxyStyle::subControlRect(control, option, part, widget);
}

QRect HouseStyle::subElementRect(SubElement element, const QStyleOption* option,
                                 const QWidget* widget) const {
    const QRect rect = QProxyStyle::subElementRect(element, option, widget);
    return element == SE_LineEditContents ? rect.adjusted(3, 0, -3, 0) : rect;
}

void HouseStyle::drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                               const QWidget* widget) const {
    const QRectF rect = option->rect;
    switch (element) {
        case PE_PanelButtonCommand: {
            const auto* button = qstyleoption_cast<const QStyleOptionButton*>(option);
            // The default button is told by its outline in the accent colour, but not while it is
            // disabled.
            const bool main =
                button && button->features & QStyleOptionButton::DefaultButton && Has(option, State_Enabled);
            DrawBox(painter, rect, FaceOf(option), main ? house::kAccent : LineOf(option));
            return;
        }
        case PE_PanelButtonTool: {
            if (IsMarked(widget, house::kTab)) {
                DrawTab(painter, option, Has(option, State_On));
                return;
            }
            const bool lively = option->state & (State_On | State_Sunken) ||
                                (Has(option, State_MouseOver) && Has(option, State_Enabled));
            // A tool button with State_AutoRaise stays without a box until it is on, pressed or,
            // if enabled, under the mouse.
            if (lively || !Has(option, State_AutoRaise))
                DrawBox(painter, rect, FaceOf(option), LineOf(option));
            return;
        }
        case PE_FrameFocusRect:
            // Outlines tell where the focus is; only what has none gets a frame.
            if (!qobject_cast<const QAbstractButton*>(widget) || IsMarked(widget, house::kTab))
                DrawBox(painter, rect, Qt::transparent, house::kAccent);
            return;
        case PE_PanelLineEdit: {
            const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option);
            // A line edit without a frame still needs its background. The one inside a spin box is
            // left out, since the spin box paints its field in drawComplexControl when it has a
            // frame.
            if (frame && frame->lineWidth > 0)
                DrawBox(painter, rect, FieldOf(option), LineOf(option));
            else if (!qobject_cast<const QAbstractSpinBox*>(widget ? widget->parentWidget() : nullptr))
                painter->fillRect(rect, FieldOf(option));
            return;
        }
        case PE_FrameLineEdit:
            return;  // drawn with the panel
        case PE_IndicatorCheckBox: {
            // The half-checked state counts as on for the fill; the mark drawn on it tells the two
            // apart.
            const bool on = option->state & (State_On | State_NoChange);
            const bool enabled = Has(option, State_Enabled);
            const QColor fill = on && enabled ? house::kAccent : on ? house::kLine : FieldOf(option);
            // A filled box takes the fill for its outline too, so focus and mouse change the
            // outline only while the box is empty.
            DrawBox(painter, rect, fill, on ? fill : LineOf(option));
            if (Has(option, State_On)) DrawTick(painter, rect, house::kField);
            // In a box of 16 pixels these insets leave a bar 8 wide and 2 high.
            if (Has(option, State_NoChange)) painter->fillRect(rect.adjusted(4, 7, -4, -7), house::kField);
            return;
        }
        case PE_IndicatorRadioButton: {
            const bool on = Has(option, State_On);
            const QColor fill =
                on ? (Has(option, State_Enabled) ? house::kAccent : house::kLine) : FieldOf(option);
            // Rounding by half the width makes the box a circle. The inset of 5 leaves 6 pixels
            // for the dot, which a radius of 3 makes round as well.
            DrawBox(painter, rect, fill, on ? fill : LineOf(option), rect.width() / 2);
            if (on) DrawBox(painter, rect.adjusted(5, 5, -5, -5), house::kField, Qt::transparent, 3);
            return;
        }
        case PE_IndicatorArrowDown:
            return DrawChevron(painter, rect, Qt::DownArrow, InkOf(option), 3.5);
        case PE_IndicatorArrowUp:
            return DrawChevron(painter, rect, Qt::UpArrow, InkOf(option), 3.5);
        case PE_IndicatorArrowLeft:
            return DrawChevron(painter, rect, Qt::LeftArrow, InkOf(option), 3.5);
        case PE_IndicatorArrowRight:
            return DrawChevron(painter, rect, Qt::RightArrow, InkOf(option), 3.5);
        case PE_FrameGroupBox:
            DrawBox(painter, rect, Qt::transparent, Mix(house::kLine, house::kWindow, 0.35));
            return;
        case PE_IndicatorTabClose:
            if (Has(option, State_MouseOver)) DrawBox(painter, rect, house::kLine, Qt::transparent);
            DrawCross(painter, rect, Has(option, State_MouseOver) ? house::kText : house::kFaintText, 3.5);
            return;
        // The tabs draw their own line towards the page in DrawTab.
        case PE_FrameTabBarBase:
            return;
        case PE_Frame:
            if (const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option);
                frame && frame->lineWidth > 0) {
                painter->setPen(house::kLine);
                // A pen one pixel wide reaches one pixel past the right and bottom of the
                // rectangle it is given, so the size is reduced by one.
                painter->drawRect(rect.adjusted(0, 0, -1, -1));
            }
            return;
        default:
            QProxyStyle::drawPrimitive(element, option, painter, widget);
    }
}

void HouseStyle::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                             const QWidget* widget) const {
    const QRectF rect = option->rect;
    switch (element) {
        case CE_ToolBar:
            painter->fillRect(rect, house::kWindow);
            return;
        case CE_TabBarTabShape: {
            const auto* tab = qstyleoption_cast<const QStyleOptionTab*>(option);
            // DrawTab knows only lines above or below a tab. Tabs at the sides and triangular ones
            // are left to Fusion, as `break` leads to the call at the end.
            if (!tab || (tab->shape != QTabBar::RoundedNorth && tab->shape != QTabBar::RoundedSouth)) break;
            DrawTab(painter, option, Has(option, State_Selected), tab->shape == QTabBar::RoundedSouth);
            return;
        }
        case CE_HeaderSection:
        case CE_HeaderEmptyArea:
            painter->fillRect(rect, house::kButton);
            // `rect` is a QRectF, so bottom() - 1 and right() - 1 are where the last row and
            // column of pixels begin.
            painter->fillRect(QRectF(rect.left(), rect.bottom() - 1, rect.width(), 1), house::kLine);
            if (element == CE_HeaderSection)
                painter->fillRect(QRectF(rect.right() - 1, rect.top(), 1, rect.height()), house::kLine);
            return;
        case CE_DockWidgetTitle: {
            const auto* dock = qstyleoption_cast<const QStyleOptionDockWidget*>(option);
            if (!dock || dock->verticalTitleBar) break;
            // The title's rectangle comes from the style below, and its text is shortened to what
            // is left after 4 more pixels on the left.
            const QRect text = subElementRect(SE_DockWidgetTitleBarText, option, widget).adjusted(4, 0, 0, 0);
            painter->setPen(house::kText);
            painter->drawText(text, Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine,
                              dock->fontMetrics.elidedText(dock->title, Qt::ElideRight, text.width()));
            return;
        }
        case CE_ProgressBarGroove: {
            // The contents below use the same top and height, so that they lie exactly on the
            // groove: in a rectangle 20 high, both take the rows from 7 to 14.
            DrawBox(painter, QRectF(rect.left(), rect.center().y() - 3, rect.width(), 7), house::kField,
                    house::kLine);
            return;
        }
        case CE_ProgressBarContents: {
            const auto* bar = qstyleoption_cast<const QStyleOptionProgressBar*>(option);
            if (!bar) return;
            QRectF part(rect.left(), rect.center().y() - 3, rect.width(), 7);
            if (bar->maximum > bar->minimum) {
                // rect.width() is a double, so nothing is cut off: 30 of 100 on a width of 200
                // gives 60. A progress below the minimum gives a negative width, which the check
                // below leaves undrawn.
                part.setWidth(rect.width() * (bar->progress - bar->minimum) / (bar->maximum - bar->minimum));
            } else {
                // Nobody knows how long: a piece that wanders.
                const double at = QDateTime::currentMSecsSinceEpoch() % 1600 / 1600.0;
                // The piece is a quarter of the width and goes there and back in 1600 ms. The
                // cosine slows it down at the ends: at 0 ms it is at the left, at 400 ms in the
                // middle, at 800 ms at the right. Its place follows from the clock alone, so
                // nothing has to be stored.
                part = QRectF(
                    rect.left() + (rect.width() - rect.width() / 4) * (0.5 - 0.5 * std::cos(at * 2 * M_PI)),
                    part.top(), rect.width() / 4, 7);
            }
            // DrawBox takes a pixel off the width, so a narrower piece would leave little or
            // nothing to fill.
            if (part.width() >= 2) DrawBox(painter, part, house::kAccent, house::kAccent);
            return;
        }
        default:
            break;
    }
    // Reached by elements not named above and by those cases that end in `break`; a case that has
    // painted must return, or Fusion would paint over it.
    QProxyStyle::drawControl(element, option, painter, widget);
}

void HouseStyle::drawComplexControl(ComplexControl control, const QStyleOptionComplex* option,
                                    QPainter* painter, const QWidget* widget) const {
    switch (control) {
        case CC_Slider:
            if (const auto* slider = qstyleoption_cast<const QStyleOptionSlider*>(option);
                slider && slider->tickPosition == QSlider::NoTicks) {
                const QRect handle = proxy()->subControlRect(control, option, SC_SliderHandle, widget);
                DrawSlider(slider, painter, handle);
                return;
            }
            break;
        case CC_ToolButton: {
            const auto* button = qstyleoption_cast<const QStyleOptionToolButton*>(option);
            if (!button || !IsMarked(widget, house::kTab)) break;
            proxy()->drawPrimitive(PE_PanelButtonTool, option, painter, widget);
            // The text of the chosen tab keeps its full colour even while the button is disabled.
            painter->setPen(Has(option, State_On) ? house::kText : InkOf(option));
            painter->drawText(option->rect, Qt::AlignCenter | Qt::TextSingleLine, button->text);
            // The frame appears only when the focus came by the keyboard, so a click on a tab
            // doesn't leave one behind.
            if (Has(option, State_HasFocus) && Has(option, State_KeyboardFocusChange))
                DrawBox(painter, option->rect.adjusted(2, 3, -2, -4), Qt::transparent, house::kAccent);
            return;
        }
        case CC_ComboBox: {
            const auto* combo = qstyleoption_cast<const QStyleOptionComboBox*>(option);
            const bool lively = option->state & (State_HasFocus | State_MouseOver | State_On | State_Sunken);
            // A combo box marked kFlat shows just its text and arrow until it is enabled and has
            // the focus, the mouse, or is open or pressed.
            if (combo && combo->frame &&
                (!IsMarked(widget, house::kFlat) || (lively && Has(option, State_Enabled)))) {
                // FaceOf would paint a box that is On in the colour of a chosen row, so the flag
                // is taken from a copy. The copy holds the base part of the option, which is
                // enough because FaceOf reads nothing but the state.
                QStyleOption face(*option);
                face.state &= ~State_On;
                DrawBox(painter, option->rect, combo->editable ? FieldOf(option) : FaceOf(&face),
                        LineOf(option));
            }
            DrawChevron(painter, proxy()->subControlRect(control, option, SC_ComboBoxArrow, widget),
                        Qt::DownArrow, InkOf(option), 3.5);
            return;
        }
        case CC_SpinBox: {
            const auto* spin = qstyleoption_cast<const QStyleOptionSpinBox*>(option);
            if (!spin) break;
            if (spin->frame) DrawBox(painter, option->rect, FieldOf(option), LineOf(option));
            if (spin->buttonSymbols == QAbstractSpinBox::NoButtons) return;
            for (const SubControl part : {SC_SpinBoxUp, SC_SpinBoxDown}) {
                const bool up = part == SC_SpinBoxUp;
                const QRectF place = proxy()->subControlRect(control, option, part, widget);
                // At the highest value of a spin box that doesn't wrap, StepUpEnabled is missing,
                // and its upper arrow gets the colour of lines, even under the mouse.
                const bool can = spin->stepEnabled &
                                 (up ? QAbstractSpinBox::StepUpEnabled : QAbstractSpinBox::StepDownEnabled);
                const bool touched = option->activeSubControls == part && Has(option, State_MouseOver);
                // Cutting 2 pixels off the outer side moves the chevron's centre by 1, so the two
                // arrows stand closer together.
                DrawChevron(painter, place.adjusted(0, up ? 2 : 0, -1, up ? 0 : -2),
                            up ? Qt::UpArrow : Qt::DownArrow,
                            touched && can                      ? house::kAccent
                            : can && Has(option, State_Enabled) ? house::kFaintText
                                                                : house::kLine,
                            2.5);
            }
            return;
        }
        case CC_ScrollBar: {
            const QRectF handle = proxy()->subControlRect(control, option, SC_ScrollBarSlider, widget);
            painter->fillRect(option->rect, Mix(house::kWindow, house::kField, 0.3));
            // A disabled scroll bar shows its groove without a handle.
            if (!Has(option, State_Enabled)) return;
            const bool held = option->activeSubControls & SC_ScrollBarSlider &&
                              option->state & (State_Sunken | State_MouseOver);
            // Of the 12 pixels that pixelMetric gives the bar, 8 remain for the handle, and a
            // radius of 4 rounds its ends fully.
            DrawBox(painter, handle.adjusted(2, 2, -2, -2), held ? house::kFaintText : house::kLine,
                    Qt::transparent, 4);
            return;
        }
        default:
            break;
    }
    QProxyStyle::drawComplexControl(control, option, painter, widget);
}
