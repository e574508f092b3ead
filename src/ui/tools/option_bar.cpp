/*
 * Builds the row of controls for the current tool from its table of OptionItem descriptions and
 * keeps it in step with the shared ToolSettings. Choosing a tool clears the bar and builds it
 * anew, and the controls leave closures in m_show and m_enable that later refresh their values and
 * their enabled state. A user's entry mostly goes the other way through Store, which writes the
 * option and announces it, and that refreshes the whole bar. A control must therefore accept a
 * value from its closure without reporting it as an entry, or the two directions would feed each
 * other.
 */
#include "ui/tools/option_bar.h"

#include <QCheckBox>
#include <QLabel>
#include <QLayout>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalBlocker>
#include <QSpinBox>
#include <QToolButton>
#include <algorithm>

#include "core/tools/tool_brush.h"
#include "ui/canvas/tool_settings.h"
#include "ui/look/icons.h"
#include "ui/look/style.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/bar_title.h"
#include "ui/tools/tool_table.h"
#include "ui/vector/text_commands.h"
#include "ui/widgets/flat_combo.h"
#include "ui/widgets/mode_combo.h"
#include "ui/widgets/number_field.h"

using namespace Qt::Literals::StringLiterals;

OptionBar::OptionBar(CMainFrame& frame)
    : QToolBar(u"选项栏"_s, &frame), m_frame(frame), m_settings(frame.Tools()) {
    setObjectName(u"OptionBar"_s);
    setMovable(false);
    setMinimumHeight(house::kRowHeight + house::kGap);  // the same for every tool
    layout()->setSpacing(6);
    connect(&m_settings, &ToolSettings::ToolChanged, this, &OptionBar::Build);
    connect(&m_settings, &ToolSettings::OptionsChanged, this, &OptionBar::ShowValues);
    // Another document changes what can be used but no option, so the values need no refresh here.
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, &OptionBar::ShowEnabled);
    Build();
}

const ToolOptions& OptionBar::Options() const {
    return m_settings.options;
}

void OptionBar::ClearAllBarItem() {
    // The closures hold plain pointers to the controls, so they have to go before the controls do.
    // A later ShowValues would otherwise reach into deleted widgets.
    m_show.clear();
    m_enable.clear();
    // A place may be the one that has just chosen another tool: it goes when it has finished.
    for (QAction* place : actions()) {
        // Removal empties the bar at once, while deletion waits for the event loop. The action
        // made by addWidget owns its control, so deleting the place deletes both.
        removeAction(place);
        place->deleteLater();
    }
}

void OptionBar::Build() {
    // Painting is held back until the new controls have their values, so the half-built bar
    // doesn't flicker.
    setUpdatesEnabled(false);
    ClearAllBarItem();
    const ToolId tool = m_settings.Current();
    auto* icon = new QLabel(this);
    icon->setObjectName(u"ToolIcon"_s);
    icon->setPixmap(ToolIcon(tool).pixmap(22, 22));
    icon->setToolTip(BarTitle(tool));
    icon->setContentsMargins(4, 0, 2, 0);
    addWidget(icon);
    // A tool without a table gets an empty list here, and its bar then shows just the icon.
    const std::vector<OptionItem>& items = OptionBarOf(tool);
    if (!items.empty()) addSeparator();
    for (const OptionItem& item : items) AddItem(item);
    // The controls are made without values. This call, after all of them exist, fills them in and
    // hides the places whose `when` fails.
    ShowValues();
    ShowEnabled();
    setUpdatesEnabled(true);
}

void OptionBar::AddItem(const OptionItem& item) {
    QAction* place = nullptr;
    if (item.kind == OptionItem::Gap) {
        place = addSeparator();
    } else {
        QWidget* control = MakeControl(item);
        control->setToolTip(item.tip);
        control->setStatusTip(item.tip);
        // The item is copied into the closure, as the closure outlives this call. A control is
        // usable when its `counts` condition holds or is absent, and when a document is open or
        // not needed.
        m_enable.push_back([this, control, item] {
            const bool counts = !item.counts || item.counts(Options());
            if (item.counts)
                control->setToolTip(counts ? item.tip : item.tip + u"（在当前的选项下没有作用）"_s);
            control->setEnabled(counts && (!item.needsDocument || m_frame.ActiveDocument()));
        });
        // A `counts` condition depends on the options, so the same closure must also run when they
        // change. Without this copy in m_show it would run just at building and on a change of
        // document.
        if (item.counts) m_show.push_back(m_enable.back());
        place = addWidget(control);
    }
    // In a tool bar the action decides whether its widget is seen, so the place is hidden and not
    // the control.
    if (item.when) m_show.push_back([this, place, when = item.when] { place->setVisible(when(Options())); });
}

QWidget* OptionBar::MakeControl(const OptionItem& item) {
    switch (item.kind) {
        case OptionItem::Gap:
        case OptionItem::Label:
            return MakeLabel(item);
        case OptionItem::List:
            return MakeList(item);
        case OptionItem::Modes:
            return MakeModes(item);
        case OptionItem::Number:
            return MakeNumber(item);
        case OptionItem::Check:
            return MakeCheck(item);
        case OptionItem::Radio:
            return MakeRadio(item);
        case OptionItem::Button:
            return MakeButton(item);
        case OptionItem::Picture:
            return MakePicture(item);
        case OptionItem::Reading:
            return MakeReading(item);
        case OptionItem::Faces:
            return MakeFaces(item);
        case OptionItem::ToolList:
            return MakeToolList(item);
        case OptionItem::ToolButton:
            return MakeToolButton(item);
    }
    // Reached just for a value outside the enumeration, as each kind returns above.
    return nullptr;
}

QWidget* OptionBar::MakeLabel(const OptionItem& item) {
    auto* label = new QLabel(item.text, this);
    label->setContentsMargins(2, 0, 0, 0);
    return label;
}

QWidget* OptionBar::MakeList(const OptionItem& item) {
    auto* list = new CFlatComboBox(this);
    list->addItems(item.items);
    // `activated` comes from a choice by the user and not from setCurrentIndex, so the closure
    // below can set the row without storing it again.
    connect(list, &QComboBox::activated, this, [this, item](int row) { Store(item, row); });
    m_show.push_back([this, list, value = item.value] { list->setCurrentIndex(Options().*value); });
    return list;
}

QWidget* OptionBar::MakeModes(const OptionItem& item) {
    auto* modes = new ModeCombo(item.modes, this);
    modes->setProperty(house::kFlat, true);
    connect(modes, &ModeCombo::RowChanged, this, [this, item](int row) { Store(item, row); });
    m_show.push_back([this, modes, value = item.value] { modes->SetRow(Options().*value); });
    return modes;
}

QWidget* OptionBar::MakeNumber(const OptionItem& item) {
    auto* number = new NumberField<QSpinBox>(this);
    number->setRange(item.low, item.high);
    // Without this, typing 125 would store 1, then 12, then 125. Now the value is reported when
    // the entry is finished.
    number->setKeyboardTracking(false);
    connect(number, &QSpinBox::valueChanged, this, [this, item](int v) { Store(item, v); });
    m_show.push_back([this, number, value = item.value] {
        // Unlike the signals of the lists and boxes, valueChanged is also sent when code sets the
        // value. Without the blocker each refresh would come back through Store.
        const QSignalBlocker quiet(number);
        // Setting an equal number would rewrite the text of the field and lose what is being typed
        // in it.
        if (number->value() != Options().*value) number->setValue(Options().*value);
    });
    return number;
}

QWidget* OptionBar::MakeCheck(const OptionItem& item) {
    auto* check = new QCheckBox(item.text, this);
    // `clicked` isn't sent by setChecked, so a refresh stores nothing.
    connect(check, &QCheckBox::clicked, this, [this, item](bool on) { Store(item, on); });
    m_show.push_back([this, check, value = item.value] { check->setChecked(Options().*value); });
    return check;
}

QWidget* OptionBar::MakeRadio(const OptionItem& item) {
    auto* radio = new QRadioButton(item.text, this);
    // Qt would otherwise group the buttons by itself and refuse to clear the marked one from code.
    // ChooseRadio keeps the group instead, and the refresh after it sets each button from its
    // option.
    radio->setAutoExclusive(false);
    connect(radio, &QRadioButton::clicked, this, [this, item] { ChooseRadio(item); });
    m_show.push_back([this, radio, value = item.value] { radio->setChecked(Options().*value); });
    return radio;
}

// Exactly one radio button of a bar is on. Where there are only two, a click on the marked one changes over
// to the other.
void OptionBar::ChooseRadio(const OptionItem& item) {
    std::vector<OptionItem> all;
    for (const OptionItem& one : OptionBarOf(m_settings.Current()))
        if (one.kind == OptionItem::Radio) all.push_back(one);
    const OptionItem* chosen = &item;
    // With A on and B off, a click on A takes B. With three or more buttons, a click on the marked
    // one chooses it again.
    if (all.size() == 2 && Options().*item.value) chosen = all[0].value == item.value ? &all[1] : &all[0];
    // All options of the group are cleared before Store sets one, so whoever hears the
    // announcement finds exactly one of them on.
    for (const OptionItem& one : all) m_settings.options.*one.value = 0;
    Store(*chosen, 1);
}

QWidget* OptionBar::MakeButton(const OptionItem& item) {
    auto* button = new QPushButton(item.text, this);
    connect(button, &QPushButton::clicked, this, [this, item] {
        // The work is looked up at the click and not when the bar is built, so a handler may be
        // registered after the bar exists. A button whose action has no handler does nothing.
        if (const auto* work = WorkOf(item)) (*work)(m_frame);
    });
    return button;
}

QWidget* OptionBar::MakePicture(const OptionItem& item) {
    auto* button = new QToolButton(this);
    button->setFixedSize(house::kRowHeight + 4, house::kRowHeight);
    button->setIconSize(QSize(20, 20));
    connect(button, &QToolButton::clicked, this, [this, run = item.run] { run(m_frame); });
    // `shown` lives in the closure and remembers what the icon was last drawn from, hence
    // `mutable`. Drawing may build a tip or load a picture, which is too much for every change of
    // an option. The first run draws in any case, since the key always contains its bars and
    // `shown` starts empty.
    m_show.push_back([this, button, icon = item.icon, shown = QString()]() mutable {
        const BrushSettings& brush = Options().brush;
        const QString now =
            u"%1|%2|%3|%4"_s.arg(brush.tipPath, brush.texturePath).arg(brush.angle).arg(brush.roundness);
        if (now == shown) return;
        shown = now;
        button->setIcon(icon(Options()));
    });
    return button;
}

QWidget* OptionBar::MakeReading(const OptionItem& item) {
    auto* reading = new QLabel(this);
    // Room for six digits keeps the neighbours from moving about while a reading changes.
    reading->setMinimumWidth(reading->fontMetrics().horizontalAdvance(u"000000"_s));
    m_show.push_back([this, reading, read = item.read] { reading->setText(read(Options())); });
    return reading;
}

QWidget* OptionBar::MakeFaces(const OptionItem&) {
    auto* faces = new CFlatComboBox(this);
    faces->addItems(TypeFaces());
    faces->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);  // some names are very long
    faces->setMinimumContentsLength(20);
    connect(faces, &QComboBox::textActivated, this,
            [this](const QString& face) { SetTextFont(m_frame, [&](TextFont& font) { font.face = face; }); });
    m_show.push_back([this, faces] { faces->setCurrentIndex(TypeFaceRow(Options().text.font.face)); });
    return faces;
}

QWidget* OptionBar::MakeToolList(const OptionItem& item) {
    auto* list = new CFlatComboBox(this);
    list->addItems(item.items);
    // The row is set once and needs no closure in m_show, since a change of tool builds the whole
    // bar again.
    const auto current = std::find(item.tools.begin(), item.tools.end(), m_settings.Current());
    list->setCurrentIndex(static_cast<int>(current - item.tools.begin()));
    connect(list, &QComboBox::activated, this,
            [this, tools = item.tools](int row) { m_settings.Choose(tools[row]); });
    return list;
}

QWidget* OptionBar::MakeToolButton(const OptionItem& item) {
    auto* button = new QToolButton(this);
    // The item must name at least one tool; just the first is used.
    const ToolId tool = item.tools.front();
    button->setFixedSize(house::kRowHeight + 4, house::kRowHeight);
    button->setIcon(ToolIcon(tool));
    button->setIconSize(QSize(20, 20));
    button->setCheckable(true);
    button->setChecked(tool == m_settings.Current());
    connect(button, &QToolButton::clicked, this, [this, tool] { m_settings.Choose(tool); });
    return button;
}

void OptionBar::Store(const OptionItem& item, int value) {
    ToolOptions& options = m_settings.options;
    options.*item.value = value;
    // What follows from the new value is worked out before anybody is told, so listeners see a
    // consistent set of options. The work of the item and EntryFinished come last and find the
    // options and the bar already up to date.
    if (item.stored) item.stored(options);
    FollowOptionBar(m_settings.Current(), options);
    m_settings.TellChanged();
    // Without a document the option is still stored; just the work on the document is left out.
    if (item.run && m_frame.ActiveDocument()) item.run(m_frame);
    emit EntryFinished(item.value);
}

void OptionBar::ShowValues() {
    for (const auto& show : m_show) show();
}

void OptionBar::ShowEnabled() {
    for (const auto& enable : m_enable) enable();
}
