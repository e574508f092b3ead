/*
 * Edits the font and colour of the text tool and turns text into an image or a selection. A choice
 * goes out through Take or SetTextColor; the values come back with OptionsChanged, which renews
 * the copy in m_style and refreshes the form. The refresh runs the callbacks given to Follow, and
 * these must set their controls without setting off another choice. So the controls either report
 * user actions only or have their signals blocked.
 */
#include "ui/panels/text_page.h"

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QHBoxLayout>
#include <QSpinBox>
#include <QTimer>

#include "core/vector/text_line_manager.h"
#include "ui/canvas/tool_settings.h"
#include "ui/panels/layer_host.h"
#include "ui/shell/main_frame.h"
#include "ui/vector/text_box.h"
#include "ui/vector/text_commands.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/color_swatch.h"
#include "ui/widgets/number_field.h"
#include "ui/widgets/once_button.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kSizes[] = {1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12,
                          14, 16, 18, 20, 22, 24, 26, 28, 32, 36, 48, 72};
constexpr int kFarthestBaseline = 200;

// Turns a listed size into the unit of TextFont::height, capped at the largest height allowed.
// Both the list entries and the choice go through here, so that they agree.
int HeightOf(int size) {
    return std::min(size * TextFont::kHeightOfSize, TextFont::kMostHeight);
}

}  // namespace

CPropertyLayerTxtDlg::CPropertyLayerTxtDlg(CMainFrame& frame)
    : m_frame(frame), m_form(new BoundForm), m_style(frame.Tools().options.text) {
    AddFaces();
    AddSizes();
    AddColor();
    // The only row that tells of itself through the form.
    m_form->List(u"字重"_s, m_style.font.weightRow, TextWeightNames());
    connect(m_form, &BoundForm::Changed, this,
            [this] { Take(&TextFont::weightRow, m_style.font.weightRow); });
    AddChecks();
    AddNumber(u"字体高度"_s, &TextFont::height, TextFont::kLeastHeight, TextFont::kMostHeight,
              u"以十分之一像素计，按建立文本框时的显示比例"_s);
    AddNumber(u"基线偏移"_s, &TextFont::baseline, -kFarthestBaseline, kFarthestBaseline,
              u"文字高出这一行多少像素"_s);
    auto* column = new QVBoxLayout(this);
    column->addLayout(Buttons());
    column->addWidget(m_form);
    column->addStretch();
    // The copy is renewed before the refresh, because the Follow callbacks read m_style and not
    // the options.
    connect(&frame.Tools(), &ToolSettings::OptionsChanged, this, [this] {
        m_style = m_frame.Tools().options.text;
        m_form->Refresh();
    });
}

template <class Value>
void CPropertyLayerTxtDlg::Take(Value TextFont::*part, const Value& value) {
    // Hands over an edit rather than a whole font, so the members that were not chosen keep the
    // values of whichever font is being edited.
    SetTextFont(m_frame, [&](TextFont& font) { font.*part = value; });
}

void CPropertyLayerTxtDlg::AddFaces() {
    auto* faces = new QComboBox;
    faces->addItems(TypeFaces());
    faces->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);  // some names are very long
    faces->setMinimumContentsLength(12);
    // textActivated comes only from the user, even for the entry that is shown already.
    // setCurrentIndex below does not send it, so a refresh changes no text.
    connect(faces, &QComboBox::textActivated, this,
            [this](const QString& face) { Take(&TextFont::face, face); });
    m_form->Follow([this, faces] { faces->setCurrentIndex(TypeFaceRow(m_style.font.face)); });
    m_form->Add(u"选择字体"_s, faces);
}

void CPropertyLayerTxtDlg::AddSizes() {
    auto* sizes = new QComboBox;
    for (const int size : kSizes) sizes->addItem(QString::number(size), HeightOf(size));
    // Rows match kSizes because the entries were added in that order; sorting the list would break
    // this.
    connect(sizes, &QComboBox::activated, this,
            [this](int row) { Take(&TextFont::height, HeightOf(kSizes[row])); });
    // A height that is not in the list gives -1, and the box then shows no size.
    m_form->Follow([this, sizes] { sizes->setCurrentIndex(sizes->findData(m_style.font.height)); });
    m_form->Add(u"字体大小"_s, sizes);
}

// The selected characters may have another colour than the one that is shown, so each choice counts.
void CPropertyLayerTxtDlg::AddColor() {
    auto* swatch = new ColorSwatch(m_style.color);
    connect(swatch, &ColorSwatch::ColorChosen, this, [this](QRgb color) { SetTextColor(m_frame, color); });
    m_form->Follow([this, swatch] { swatch->SetColor(m_style.color); });
    m_form->Add(u"字体颜色"_s, swatch);
}

// No slider: without a text box, each of its steps would bring a message.
void CPropertyLayerTxtDlg::AddNumber(const QString& label, int TextFont::*value, int least, int most,
                                     const QString& tip) {
    auto* number = new NumberField<QSpinBox>;
    number->setRange(least, most);
    // The value arrives when the entry ends, not at each digit: typing 120 would otherwise set 1,
    // then 12, then 120.
    number->setKeyboardTracking(false);
    // Takes a typed value unless the field has lost the focus and no text box is open; then the
    // refresh puts the stored value back.
    const auto take = [this, number, value](int typed) {
        // A click elsewhere has ended the entry: a message now would come between its press and its release.
        if (!number->hasFocus() && !CTxtRichEdit::Of(m_frame.ActiveView())) return m_form->Refresh();
        Take(value, typed);
    };
    connect(number, &QSpinBox::valueChanged, this, take);
    m_form->Follow([this, number, value] {
        // setValue sends valueChanged, also when called from code, so without the blocker a
        // refresh would look like typing.
        const QSignalBlocker quiet(number);
        if (const int shown = m_style.font.*value; number->value() != shown) number->setValue(shown);
    });
    m_form->Add(label, number)->setToolTip(tip);
}

void CPropertyLayerTxtDlg::AddChecks() {
    auto* checks = new QWidget;
    auto* row = new QHBoxLayout(checks);
    row->setContentsMargins({});
    for (const auto& [text, value] : {std::pair{u"斜体字"_s, &TextFont::italic},
                                      {u"下划线"_s, &TextFont::underline},
                                      {u"删除线"_s, &TextFont::strikeOut}}) {
        auto* check = new QCheckBox(text);
        // clicked is sent for the user alone, whereas toggled would also answer setChecked in the
        // refresh below. The member pointer is captured by copy, since the loop variable ends with
        // its round.
        connect(check, &QCheckBox::clicked, this, [this, value = value](bool on) { Take(value, on); });
        m_form->Follow([this, check, value = value] { check->setChecked(m_style.font.*value); });
        row->addWidget(check);
    }
    m_form->Add(checks);
}

// Builds the row of the two conversions. Each function tells by its result whether it did its
// work; if not, the page stays in front.
QLayout* CPropertyLayerTxtDlg::Buttons() {
    auto* row = new QHBoxLayout;
    for (const auto& [text, run] :
         {std::pair{u"转为图像"_s, &TextToImage}, {u"转为选区"_s, &TextToSelection}}) {
        auto* button = new OnceButton(text);
        connect(button, &QPushButton::clicked, this, [this, run = run] {
            if (!run(m_frame)) return;
            // Not before the second press of a double click, which would open the list that lies there.
            QTimer::singleShot(QApplication::doubleClickInterval(), this, &CPropertyLayerTxtDlg::ShowLayers);
        });
        row->addWidget(button);
    }
    return row;
}

// Once there is nothing left to do here.
void CPropertyLayerTxtDlg::ShowLayers() {
    // The state is looked at after the delay, when the page may be hidden, the document gone or a
    // new text box open. The layers come forward only if the document has no text left.
    const CVEMODoc* document = m_frame.ActiveDocument();
    if (isVisible() && document && !document->Texts().HasText() && !CTxtRichEdit::Of(m_frame.ActiveView()))
        m_frame.ShowPanel(u"LayerPanel"_s, CLayerAllDlg::Layers);
}
