#include "ui/tools/option_bar.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalBlocker>
#include <QSpinBox>
#include <algorithm>
#include <map>

#include "core/document/tool_brush.h"
#include "ui/shell/icons.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/tool_table.h"
#include "ui/widgets/mode_combo.h"

using namespace Qt::Literals::StringLiterals;

namespace option {

OptionItem Text(const QString& label) { return {.kind = OptionItem::Label, .text = label}; }
OptionItem List(OptionValue value, const QStringList& items, const QString& tip) {
    return {.kind = OptionItem::List, .tip = tip, .value = value, .items = items};
}
OptionItem ModeRows(OptionValue value, const QString& tip, ModeList modes) {
    return {.kind = OptionItem::Modes, .tip = tip, .value = value, .modes = modes};
}
OptionItem Number(OptionValue value, int low, int high, const QString& tip) {
    return {.kind = OptionItem::Number, .tip = tip, .value = value, .low = low, .high = high};
}
OptionItem Check(OptionValue value, const QString& text, const QString& tip) {
    return {.kind = OptionItem::Check, .text = text, .tip = tip, .value = value};
}
OptionItem Radio(OptionValue value, const QString& text, const QString& tip) {
    return {.kind = OptionItem::Radio, .text = text, .tip = tip, .value = value};
}
OptionItem Push(const QString& text, std::function<void(CMainFrame&)> run, const QString& tip, bool needsDocument) {
    return {.kind = OptionItem::Button, .text = text, .tip = tip, .run = std::move(run), .needsDocument = needsDocument};
}
OptionItem Space() { return {}; }

}  // namespace option

namespace {

std::map<ToolId, std::vector<OptionItem>>& Bars() {
    static std::map<ToolId, std::vector<OptionItem>> bars;
    return bars;
}

// Its value changes when an entry is finished. Digits beyond the range can be typed; the nearest limit counts.
class NumberField : public QSpinBox {
  public:
    explicit NumberField(QWidget* parent) : QSpinBox(parent) { setKeyboardTracking(false); }

  protected:
    QValidator::State validate(QString& text, int& position) const override {
        const QValidator::State state = QSpinBox::validate(text, position);
        return state == QValidator::Invalid && IsNumber(text) ? QValidator::Intermediate : state;
    }
    void fixup(QString& text) const override {
        if (IsNumber(text)) text = textFromValue(static_cast<int>(std::clamp<double>(text.toDouble(), minimum(), maximum())));
    }

  private:
    static bool IsNumber(const QString& text) {
        return !text.isEmpty() && std::all_of(text.begin(), text.end(), [](QChar c) { return c.isDigit(); });
    }
};

}  // namespace

void AddOptionBar(ToolId tool, std::vector<OptionItem> items) { Bars()[tool] = std::move(items); }

OptionBar::OptionBar(CMainFrame& frame) : QToolBar(u"选项栏"_s, &frame), m_frame(frame), m_settings(frame.Tools()) {
    setObjectName(u"OptionBar"_s);
    setMovable(false);
    connect(&m_settings, &ToolSettings::ToolChanged, this, &OptionBar::Build);
    connect(&m_settings, &ToolSettings::OptionsChanged, this, &OptionBar::ShowValues);
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, [this](CVEMODoc* document) {
        for (QWidget* widget : m_needDocument) widget->setEnabled(document != nullptr);
    });
    Build();
}

void OptionBar::ClearAllBarItem() {
    m_show.clear();
    m_needDocument.clear();
    clear();
}

void OptionBar::Build() {
    ClearAllBarItem();
    const ToolId tool = m_settings.Current();
    auto* icon = new QLabel(this);
    icon->setPixmap(ToolIcon(tool).pixmap(22, 22));
    icon->setToolTip(ToolRowOf(tool).name);
    icon->setContentsMargins(6, 0, 6, 0);
    addWidget(icon);
    addSeparator();
    const auto bar = Bars().find(tool);
    if (bar != Bars().end())
        for (const OptionItem& item : bar->second) AddItem(item);
    ShowValues();
}

void OptionBar::AddItem(const OptionItem& item) {
    QWidget* control = nullptr;
    const auto value = item.value;
    const auto show = [this](auto set) { m_show.push_back(std::move(set)); };
    switch (item.kind) {
        case OptionItem::Gap:
            addSeparator();
            return;
        case OptionItem::Label: {
            auto* label = new QLabel(item.text, this);
            label->setContentsMargins(6, 0, 4, 0);
            control = label;
            break;
        }
        case OptionItem::List: {
            auto* list = new QComboBox(this);
            list->addItems(item.items);
            connect(list, &QComboBox::activated, this, [this, item](int row) { Store(item, row); });
            show([=, this] { list->setCurrentIndex(m_settings.options.*value); });
            control = list;
            break;
        }
        case OptionItem::Modes: {
            auto* modes = new ModeCombo(item.modes, this);
            connect(modes, &ModeCombo::RowChanged, this, [this, item](int row) { Store(item, row); });
            show([=, this] { modes->SetRow(m_settings.options.*value); });
            control = modes;
            break;
        }
        case OptionItem::Number: {
            auto* number = new NumberField(this);
            number->setRange(item.low, item.high);
            connect(number, &QSpinBox::valueChanged, this, [this, item](int v) { Store(item, v); });
            show([=, this] {
                const QSignalBlocker quiet(number);
                if (number->value() != m_settings.options.*value) number->setValue(m_settings.options.*value);
            });
            control = number;
            break;
        }
        case OptionItem::Check: {
            auto* check = new QCheckBox(item.text, this);
            connect(check, &QCheckBox::clicked, this, [this, item](bool on) { Store(item, on); });
            show([=, this] { check->setChecked(m_settings.options.*value); });
            control = check;
            break;
        }
        case OptionItem::Radio: {
            auto* radio = new QRadioButton(item.text, this);
            radio->setAutoExclusive(false);
            connect(radio, &QRadioButton::clicked, this, [=, this] {
                // The other radio buttons of the bar go off; each has a value of its own.
                for (const OptionItem& other : Bars()[m_settings.Current()])
                    if (other.kind == OptionItem::Radio) m_settings.options.*other.value = 0;
                Store(item, 1);
            });
            show([=, this] { radio->setChecked(m_settings.options.*value); });
            control = radio;
            break;
        }
        case OptionItem::Button: {
            auto* button = new QPushButton(item.text, this);
            connect(button, &QPushButton::clicked, this, [this, run = item.run] { run(m_frame); });
            control = button;
            break;
        }
    }
    control->setToolTip(item.tip);
    if (item.needsDocument) {
        control->setEnabled(m_frame.ActiveDocument() != nullptr);
        m_needDocument.push_back(control);
    }
    addWidget(control);
}

void OptionBar::Store(const OptionItem& item, int value) {
    ToolOptions& options = m_settings.options;
    options.*item.value = value;
    if (item.stored) item.stored(options);
    PrepareBrush(m_settings.Current(), options);
    m_settings.TellChanged();
    if (item.run && m_frame.ActiveDocument()) item.run(m_frame);
    emit EntryFinished(item.value);
}

void OptionBar::ShowValues() {
    for (const auto& show : m_show) show();
}
