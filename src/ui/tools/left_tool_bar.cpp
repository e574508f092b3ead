/*
 * Builds the tool box: a strip that folds it, a grid of buttons for the tool groups, and below it
 * the colours and screen buttons. Clicks and shortcuts both go to OpenGroup(), which chooses a
 * tool through ToolSettings. Its ToolChanged signal leads back to ShowCurrent(), which marks the
 * button, so changes made elsewhere show here too. m_buttons and m_shown are keyed by group id and
 * filled by AddGroups(), which must run before ShowCurrent().
 */
#include "ui/tools/left_tool_bar.h"

#include <QAction>
#include <QFrame>
#include <QGridLayout>
#include <QMenu>
#include <QMouseEvent>
#include <QPainter>
#include <QTimer>
#include <QToolButton>
#include <QVBoxLayout>
#include <algorithm>

#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/look/icons.h"
#include "ui/shell/key_guard.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/tool_table.h"
#include "ui/widgets/color_board.h"
#include "ui/widgets/finish_entry.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kButton = 28;
constexpr int kStrip = 14;  // all that is left of a folded tool box

QToolButton* MakeButton(QWidget* parent, const QIcon& icon, const QString& tip, int size = kButton) {
    auto* button = new QToolButton(parent);
    button->setAutoRaise(true);
    button->setFixedSize(size, size);
    button->setIcon(icon);
    button->setIconSize(QSize(size - 6, size - 6));
    button->setToolTip(tip);
    // A click leaves the keyboard focus where it was.
    button->setFocusPolicy(Qt::NoFocus);
    return button;
}

// A digit works from the keypad too, with Num Lock on or off. KeyGuard keeps the ordinary keys out.
QList<QKeySequence> KeysOf(const ToolGroup& group) {
    // The part after the last "+" picks the keypad key: "Alt+3" gives entry 3. A longer last part
    // adds nothing. A single letter would convert to 0 and take that entry, so one-character keys
    // must be digits.
    QList<QKeySequence> keys{QKeySequence(group.keys)};
    if (const QString digit = group.keys.section(u'+', -1); digit.size() == 1)
        keys << QKeySequence(Qt::AltModifier | kKeypadWithoutNumLock[digit.toInt()]);
    return keys;
}

// The foreground colour in front of the background colour; a click on either opens the colour board.
class ColorPair : public QWidget {
  public:
    ColorPair(ToolSettings& settings, CMainFrame& frame) : m_settings(settings), m_frame(frame) {
        setFixedSize(2 * kButton, 44);
        setToolTip(u"前景色和背景色"_s);
        // Without tracking, moves arrive just while a button is down, and the help would not
        // follow the mouse.
        setMouseTracking(true);
        connect(&settings, &ToolSettings::ColorsChanged, this, qOverload<>(&QWidget::update));
    }

  protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        const auto swatch = [&](const QRect& rect, QRgb color) {
            painter.fillRect(rect, QColor(90, 90, 90));
            painter.fillRect(rect.adjusted(1, 1, -1, -1), Qt::white);
            painter.fillRect(rect.adjusted(2, 2, -2, -2), QColor::fromRgb(color));
        };
        // The back goes first, since the front covers part of it. Three nested fills make a grey
        // edge, a white one and the colour.
        swatch(Back(), m_settings.options.background);
        swatch(Front(), m_settings.options.foreground);
    }
    void mouseMoveEvent(QMouseEvent* event) override {
        const QPoint at = event->position().toPoint();
        if (Front().contains(at))
            m_frame.ShowHelp(u"左工具栏-前景色"_s);
        else if (Back().contains(at))
            m_frame.ShowHelp(u"左工具栏-背景色"_s);
    }
    void mousePressEvent(QMouseEvent* event) override {
        const QPoint at = event->position().toPoint();
        // The squares overlap, and the front wins as it does in the painting: (26,20) lies in both
        // and counts as foreground.
        const bool front = Front().contains(at);
        if (!front && !Back().contains(at)) return;
        const ToolOptions& o = m_settings.options;
        const auto picked = CColorBoardDlg::Ask(this, front ? o.foreground : o.background);
        // Empty when the board was left without a choice; the colour then stays.
        if (!picked) return;
        if (front)
            m_settings.SetForeground(*picked | 0xff000000);
        else
            m_settings.SetBackground(*picked | 0xff000000);
    }

  private:
    // Front and Back serve painting, help and clicks alike, so they must stay within the widget's
    // fixed 56 by 44 pixels.
    static QRect Front() { return {4, 2, 28, 28}; }
    static QRect Back() { return {24, 14, 28, 28}; }

    ToolSettings& m_settings;
    CMainFrame& m_frame;
};

// The strip on top of the tool box. Like the colours it shows its help page under the mouse.
class FoldStrip : public QToolButton {
  public:
    explicit FoldStrip(CMainFrame& frame) : m_frame(frame) {
        setAutoRaise(true);
        setToolTip(u"折叠或展开工具箱"_s);
        ShowFolded(false);
    }
    void ShowFolded(bool folded) {
        setArrowType(folded ? Qt::RightArrow : Qt::LeftArrow);
        // Folded, the strip stands upright, 14 by 56; open, it lies across the two columns of
        // buttons, 56 by 14.
        setFixedSize(folded ? QSize(kStrip, 2 * kButton) : QSize(2 * kButton, kStrip));
    }

  protected:
    void enterEvent(QEnterEvent* event) override {
        // The base class needs the event too, to show the raised look under the mouse.
        QToolButton::enterEvent(event);
        m_frame.ShowHelp(u"左工具栏-缩放左工具栏"_s);
    }

  private:
    CMainFrame& m_frame;
};

}  // namespace

CLeftToolBar::CLeftToolBar(CMainFrame& frame)
    : CToolBarEx(u"工具箱"_s, &frame), m_frame(frame), m_body(new QWidget(this)) {
    // QMainWindow's saveState() and restoreState() know a tool bar by its object name.
    setObjectName(u"LeftToolBar"_s);
    auto* whole = new QWidget(this);
    auto* column = new QVBoxLayout(whole);
    column->setContentsMargins(2, 0, 2, 2);
    column->setSpacing(2);
    auto* fold = new FoldStrip(frame);
    connect(fold, &QToolButton::clicked, this, [this, fold] {
        // A body that is visible now is the one to fold.
        const bool folds = m_body->isVisible();
        m_body->setVisible(!folds);
        fold->ShowFolded(folds);
        // Put off to the next turn of the event loop, when the layout has taken in the change; a
        // docked bar is sized by the main window.
        if (isFloating()) QTimer::singleShot(0, this, &QWidget::adjustSize);
    });
    column->addWidget(fold);
    column->addWidget(m_body);
    column->addStretch();

    auto* grid = new QGridLayout(m_body);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->setSpacing(0);
    AddGroups(grid);
    AddColors(grid);
    addWidget(whole);
    connect(&frame.Tools(), &ToolSettings::ToolChanged, this, &CLeftToolBar::ShowCurrent);
    // The signal reports later changes only, so the present tool is marked here, once the buttons
    // exist.
    ShowCurrent(frame.Tools().Current());
}

void CLeftToolBar::AddGroups(QGridLayout* grid) {
    int row = 0, column = 0;
    for (const ToolGroup& group : ToolGroups()) {
        // Id 0 stands for a dividing line, not a group. It first ends a half-filled row: after
        // three groups the line goes to row 2 and the next button to row 3.
        if (group.id == 0) {
            if (column > 0) ++row;
            auto* line = new QFrame(m_body);
            line->setFrameShape(QFrame::HLine);
            line->setFrameShadow(QFrame::Sunken);
            grid->addWidget(line, row++, 0, 1, 2);
            column = 0;
            continue;
        }
        const ToolId first = group.Face();
        auto* button = MakeButton(m_body, ToolIcon(first), {});
        button->setCheckable(true);
        m_buttons[group.id] = button;
        // Until one of its tools is chosen, the group shows its Face().
        m_shown[group.id] = first;
        connect(button, &QToolButton::clicked, this, [this, id = group.id] { OpenGroup(id); });
        grid->addWidget(button, row, column);
        if (++column == 2) {
            column = 0;
            ++row;
        }
        if (!group.keys.isEmpty()) {
            // Goes to the frame instead of the button, because shortcuts of hidden widgets do not
            // fire and folding hides the buttons.
            auto* key = new QAction(this);
            key->setShortcuts(KeysOf(group));
            connect(key, &QAction::triggered, this, [this, id = group.id] { OpenGroup(id); });
            m_frame.addAction(key);
        }
    }
}

void CLeftToolBar::AddColors(QGridLayout* grid) {
    ToolSettings& tools = m_frame.Tools();
    // Counts the rows in use, so AddGroups() has to come first.
    int row = grid->rowCount();
    grid->setRowMinimumHeight(row++, 4);
    grid->addWidget(new ColorPair(tools, m_frame), row++, 0, 1, 2);
    auto* swap = MakeButton(m_body, IconOf(PanelIcon::SwapColors), u"调换前景色和背景色"_s);
    auto* reset = MakeButton(m_body, IconOf(PanelIcon::DefaultColors), u"恢复黑色前景和白色背景"_s);
    // Capturing by reference works because `tools` is itself a reference, to settings that belong
    // to the frame. A plain local such as `row` would be gone by the time of the click.
    connect(swap, &QToolButton::clicked, this, [&] {
        tools.SwapColors();
        m_frame.ShowHelp(u"左工具栏-调换按钮"_s);
    });
    connect(reset, &QToolButton::clicked, this, [&] {
        tools.SetDefaultColors();
        m_frame.ShowHelp(u"左工具栏-强制黑白按钮"_s);
    });
    grid->addWidget(swap, row, 0);
    grid->addWidget(reset, row++, 1);
    auto* normal = MakeButton(m_body, IconOf(PanelIcon::NormalScreen), u"正常屏幕"_s);
    auto* full = MakeButton(m_body, IconOf(PanelIcon::FullScreen), u"工具条全屏"_s);
    connect(normal, &QToolButton::clicked, this, [this] {
        m_frame.Commands().Run(kNormalScreen);
        m_frame.ShowHelp(u"左工具栏-正常显示按钮"_s);
    });
    connect(full, &QToolButton::clicked, this, [this] {
        m_frame.Commands().Run(kToolbarFullScreen);
        m_frame.ShowHelp(u"左工具栏-带工具栏全屏按钮"_s);
    });
    grid->addWidget(normal, row, 0);
    grid->addWidget(full, row, 1);
}

// A single tool is chosen at once; a group offers its tools beside the button.
void CLeftToolBar::OpenGroup(int id) {
    // The tool must not change under a drag that is still going on in the view.
    if (const CVEMOView* view = m_frame.ActiveView(); view && view->IsPressed()) return;
    // Neither these buttons nor the shortcuts take the focus from a field, so this is called
    // before the tool can change.
    FinishEntry();
    for (const ToolGroup& group : ToolGroups()) {
        if (group.id != id) continue;
        ToolSettings& tools = m_frame.Tools();
        if (group.tools.size() == 1) {
            tools.Choose(group.tools.front());
            // Leaves the loop rather than the method, so that ShowCurrent() still runs.
            break;
        }
        QMenu menu(this);
        for (const ToolId tool : group.tools) {
            if (tool == kToolNone) {
                menu.addSeparator();
                continue;
            }
            QAction* action = menu.addAction(ToolIcon(tool), ToolRowOf(tool).text);
            action->setCheckable(true);
            action->setChecked(tool == tools.Current());
            connect(action, &QAction::triggered, this, [&tools, tool] { tools.Choose(tool); });
            connect(action, &QAction::hovered, this,
                    [this, tool] { m_frame.ShowHelp(ToolRowOf(tool).helpPage); });
        }
        const QToolButton* button = m_buttons[id];
        // Opens at the button's right edge and waits; the result is null when the menu is closed
        // without a choice.
        const QAction* chosen = menu.exec(button->mapToGlobal(QPoint(button->width(), 0)));
        // The zoom bar has buttons of its own, which serve without a choice here.
        if (!chosen && group.tools.front() == kToolZoomIn) tools.Choose(kToolZoomIn);
    }
    // A click toggles a checkable button by itself. When the tool has not changed no signal may
    // come, so the marks are set right here.
    ShowCurrent(m_frame.Tools().Current());
}

// Checks the button of the group that holds the tool and gives it that tool's icon. The other
// groups keep the tool they showed last. For a tool in no group `own` stays 0, and no button is
// checked.
void CLeftToolBar::ShowCurrent(ToolId tool) {
    int own = 0;
    for (const ToolGroup& group : ToolGroups())
        if (std::count(group.tools.begin(), group.tools.end(), tool)) own = group.id;
    for (const ToolGroup& group : ToolGroups()) {
        if (group.id == 0) continue;
        const bool here = group.id == own;
        if (here) m_shown[group.id] = tool;
        QToolButton* button = m_buttons[group.id];
        // Read after m_shown has been updated, so icon and tip belong to the new tool.
        const ToolRow& row = ToolRowOf(m_shown[group.id]);
        button->setChecked(here);
        button->setIcon(ToolIcon(row.id));
        button->setToolTip(group.keys.isEmpty() ? row.name : u"%1 (%2)"_s.arg(row.name, group.keys));
    }
}
