/*
 * Runs the dialog that collects size, resolution, background and colour handling for a new
 * picture, and builds the document from them. The user's changes are written into m_setup, and the
 * Show functions write m_setup back with the number fields' signals blocked, so that a display
 * update isn't taken for input. Sizes are held in pixels, while each side also remembers its
 * unrounded length for changes of resolution. Choosing a preset refills m_setup and redraws the
 * controls. On OK, accept builds the document, records the settings and closes; TakeDocument then
 * hands the result over.
 */
#include "ui/file/new_dialog.h"

#include <QComboBox>
#include <QDoubleSpinBox>
#include <QLabel>
#include <QLineEdit>
#include <QLocale>
#include <QMessageBox>
#include <QPainter>
#include <QPushButton>
#include <QSignalBlocker>
#include <QToolButton>
#include <QVBoxLayout>

#include "core/base/memory.h"
#include "core/base/safe_file.h"
#include "core/color/icc_transform.h"
#include "core/document/document.h"
#include "core/picture/picture.h"
#include "ui/canvas/tool_settings.h"
#include "ui/file/new_preset_dialog.h"
#include "ui/look/style.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/number_field.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

// A length in any unit: as many decimals as it needs.
class LengthField : public NumberField<QDoubleSpinBox> {
  public:
    LengthField() {
        setDecimals(4);
        setAlignment(Qt::AlignRight);
    }
    // Trailing zeros go, then a bare decimal point: 2.5400 becomes 2.54 and 21.0000 becomes 21.
    // Without decimals nothing may be stripped, or 2480 pixels would read 248.
    QString textFromValue(double value) const override {
        QString text = QDoubleSpinBox::textFromValue(value);
        while (text.endsWith(u'0') && decimals() > 0) text.chop(1);
        if (!text.isEmpty() && !text.back().isDigit()) text.chop(1);
        return text;
    }
};

namespace {

// Counts the separators too, so it must move along when StandardSizes gains or loses a row above
// A4.
constexpr int kA4 = 14;  // rows of the standard sizes
constexpr int kCustom = 0;
constexpr double kCentimetres = 2.54;

// Two controls of one width as one field: a number and its unit.
QWidget* Together(QWidget* first, QWidget* second) {
    auto* both = new QWidget;
    auto* row = new QHBoxLayout(both);
    row->setContentsMargins(0, 0, 0, 0);
    row->addWidget(first, 1);
    row->addWidget(second, 1);
    both->setFocusProxy(first);
    return both;
}

QIcon ColorIcon(QRgb color) {
    QPixmap picture(house::kThumbnail, house::kThumbnail);
    QPainter painter(&picture);
    painter.fillRect(picture.rect(), house::kLine);
    painter.fillRect(picture.rect().adjusted(1, 1, -1, -1), QColor::fromRgb(color));
    return picture;
}

}  // namespace

CFileNewDlg::CFileNewDlg(CMainFrame& frame)
    : QDialog(&frame),
      m_frame(frame),
      m_form(new BoundForm),
      m_name(new QLineEdit),
      m_preset(new QComboBox),
      m_advanced(new QToolButton),
      m_summary(new QLabel),
      m_warning(new QLabel) {
    setWindowTitle(u"新建"_s);
    m_preset->setMaxVisibleItems(static_cast<int>(StandardSizes().size()));
    m_advanced->setText(u"高级"_s);
    m_advanced->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    m_advanced->setAutoRaise(true);

    m_form->Add(u"文件名称(&N):"_s, m_name);
    m_form->Add(u"预设(&P):"_s, m_preset);
    m_form->Add(QString(), MakePresetButtons());
    m_form->Gap();
    m_form->Add(u"宽度(&W):"_s, MakeSide(m_sides[0], &NewSetup::width, &NewSetup::widthUnit));
    m_form->Add(u"高度(&H):"_s, MakeSide(m_sides[1], &NewSetup::height, &NewSetup::heightUnit));
    m_form->Add(u"分辨率(&R):"_s, MakeResolution());
    const FieldRow* background = m_form->List(u"背景内容(&C):"_s, m_setup.background,
                                              {u"白色"_s, u"左工具条前景色"_s, u"左工具条背景色"_s});
    const ToolOptions& tools = frame.Tools().options;
    const QRgb colors[] = {qRgb(255, 255, 255), tools.foreground, tools.background};
    for (int i = 0; i < 3; ++i)
        static_cast<QComboBox*>(background->Field())->setItemIcon(i, ColorIcon(colors[i]));
    m_form->Add(QString(), m_advanced);
    m_advancedRows = {
        m_form->List(u"颜色模式(&M):"_s, m_setup.colorMode, {u"位图"_s, u"灰度"_s, u"RGB色"_s, u"CMYK色"_s}),
        m_form->List(u"颜色配置文件(&O)"_s, m_setup.profile,
                     {u"不要对此文件进行颜色管理"_s, u"颜色管理选定的配置文件"_s}),
        m_form->List(u"像素缩放方式(&X)："_s, m_setup.scaling,
                     {u"正常"_s, u"方型"_s, u"双线性"_s, u"B样条"_s, u"2维立方"_s, u"Catmull-Rom样条"_s,
                      u"Lanczos样条"_s})};
    EnableIfRead(m_advancedRows.back(), false, u"此项没有作用：新的图像不需要缩放"_s);

    auto* buttons = OkCancel(this);
    m_ok = buttons->button(QDialogButtonBox::Ok);
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(m_form);
    rows->addSpacing(house::kGap);
    rows->addWidget(m_summary);
    rows->addWidget(m_warning);
    rows->addWidget(buttons);
    // Ties the window to its size hint, so that it grows and shrinks as the advanced rows and the
    // warning come and go.
    rows->setSizeConstraint(QLayout::SetFixedSize);

    connect(m_name, &QLineEdit::textEdited, this, [this](const QString& name) { m_setup.name = name; });
    connect(m_preset, &QComboBox::activated, this, &CFileNewDlg::ChoosePreset);
    connect(m_advanced, &QToolButton::clicked, this, [this] { Unfold(m_advancedRows[0]->isHidden()); });
    // Has to wait until the widgets are complete: it ends in ShowSummary, which uses m_ok and the
    // labels. The name is selected afterwards, because Show sets its text anew and that drops a
    // selection.
    ShowStandardPresets();
    m_name->selectAll();
}

// Defined here, where CVEMODoc is complete: the header merely declares it, and the unique_ptr must
// be able to delete it.
CFileNewDlg::~CFileNewDlg() = default;

QWidget* CFileNewDlg::MakePresetButtons() {
    auto* store = new QPushButton(u"存储自定预设(&S)"_s);
    m_switchPresets = new QPushButton;
    for (QPushButton* button : {store, m_switchPresets}) button->setAutoDefault(false);
    connect(store, &QPushButton::clicked, this, &CFileNewDlg::StorePreset);
    connect(m_switchPresets, &QPushButton::clicked, this, [this] {
        if (m_bCustomPresets)
            ShowStandardPresets();
        else
            ShowOwnPresets(0);
    });
    return Together(store, m_switchPresets);
}

QWidget* CFileNewDlg::MakeSide(Side& side, int NewSetup::*pixels, int NewSetup::*unitRow) {
    side = {new LengthField, new QComboBox, pixels, unitRow, 0};
    for (const LengthUnit& unit : LengthUnits()) side.unit->addItem(unit.name);
    // Runs for the user's input, since ShowLength blocks the signal while it fills the field. The
    // typed number becomes the meant length, and the pixels follow from it.
    connect(side.number, &QDoubleSpinBox::valueChanged, this, [this, &side](double length) {
        side.length = length;
        m_setup.*side.pixels = PixelsFromLength(length, m_setup.*side.unitRow, m_setup.ppi);
        TellCustom();
        ShowSummary();
    });
    connect(side.unit, &QComboBox::activated, this, [this, &side](int row) {
        m_setup.*side.unitRow = row;
        ShowSide(side);
    });
    return Together(side.number, side.unit);
}

QWidget* CFileNewDlg::MakeResolution() {
    m_resolution = new NumberField<QSpinBox>;
    m_resolution->setAlignment(Qt::AlignRight);
    // valueChanged waits until the entry is finished, so typing 300 doesn't recompute the picture
    // for 3 and 30 on the way.
    m_resolution->setKeyboardTracking(false);
    m_resolutionUnit = new QComboBox;
    m_resolutionUnit->addItems({u"像素/英寸"_s, u"像素/厘米"_s});
    connect(m_resolution, &QSpinBox::valueChanged, this, &CFileNewDlg::TakeResolution);
    connect(m_resolutionUnit, &QComboBox::activated, this, [this](int row) {
        m_setup.resolutionUnit = row;
        ShowResolution();
    });
    return Together(m_resolution, m_resolutionUnit);
}

void CFileNewDlg::Unfold(bool open) {
    m_advanced->setArrowType(open ? Qt::DownArrow : Qt::RightArrow);
    for (QWidget* row : m_advancedRows) row->setVisible(open);
}

void CFileNewDlg::ShowStandardPresets() {
    m_bCustomPresets = false;
    m_switchPresets->setText(u"装载自定预设(&D)"_s);
    m_preset->clear();
    for (const StandardSize& size : StandardSizes()) {
        // Separators occupy rows of the combo box just as the empty entries do in the list, so
        // ChoosePreset can index StandardSizes by the combo row.
        if (size.text.isEmpty())
            m_preset->insertSeparator(m_preset->count());
        else
            m_preset->addItem(size.text);
    }
    m_setup.name = u"感谢您选择使用Vemo"_s;
    Unfold(false);
    // setCurrentIndex doesn't emit activated, so the choice is applied by a direct call. The name
    // must be set before it, because ChoosePreset carries the name over.
    m_preset->setCurrentIndex(kA4);
    ChoosePreset(kA4);
}

void CFileNewDlg::ShowOwnPresets(int number) {
    m_bCustomPresets = true;
    m_switchPresets->setText(u"装载标准预设(&D)"_s);
    m_preset->clear();
    m_preset->addItem(StandardSizes()[kCustom].text, 0);
    for (const NewPresets::Name& preset : NewPresets::Names()) m_preset->addItem(preset.name, preset.number);
    // Row 0 is the custom entry, with number 0. Asking for 0 or for a number that isn't listed
    // ends at the last row; with no stored presets that is the custom row itself, and the setup
    // stays as it is.
    const int row = m_preset->findData(number);
    m_preset->setCurrentIndex(row > 0 ? row : m_preset->count() - 1);
    ChoosePreset(m_preset->currentIndex());
}

// A stored preset is laid over the present setup, so what it leaves out keeps its value. A
// standard size starts from a fresh NewSetup and carries over the name alone: resolution returns
// to 300, units to pixels, the background to white.
void CFileNewDlg::ChoosePreset(int row) {
    if (row == kCustom) return;  // whatever is there now
    if (m_bCustomPresets) {
        NewPresets::Load(m_preset->itemData(row).toInt(), m_setup);
    } else {
        const QString name = m_setup.name;
        m_setup = NewSetup();
        m_setup.name = name;
        m_setup.width = StandardSizes()[row].width;
        m_setup.height = StandardSizes()[row].height;
    }
    Show();
}

void CFileNewDlg::StorePreset() {
    QString proposal;
    for (const Side& side : m_sides) {
        const int unit = m_setup.*side.unitRow;
        if (!proposal.isEmpty()) proposal += u'X';
        proposal += QString::number(side.number->value(), 'f', unit == 0 ? 0 : 3) + LengthUnits()[unit].name;
    }
    CFileNewPresetDlg dialog(proposal, this);
    if (dialog.exec() != Accepted) return;
    m_setup.profilePath = ProfilePath();
    const Result<int> stored = NewPresets::Store(dialog.PresetName(), m_setup, dialog.Parts());
    if (stored)
        ShowOwnPresets(*stored);
    else
        QMessageBox::warning(this, windowTitle(), stored.Reason());
}

void CFileNewDlg::TellCustom() {
    m_preset->setCurrentIndex(kCustom);
}

void CFileNewDlg::Show() {
    m_name->setText(m_setup.name);
    m_resolutionUnit->setCurrentIndex(m_setup.resolutionUnit);
    m_form->Refresh();
    ShowResolution();
    for (Side& side : m_sides) ShowSide(side);
    ShowSummary();
}

// For a changed pixel count or unit: the meant length is derived anew. After a change of
// resolution ShowLength is called directly, because the length must survive.
void CFileNewDlg::ShowSide(Side& side) {
    side.length = LengthFromPixels(m_setup.*side.pixels, m_setup.*side.unitRow, m_setup.ppi);
    ShowLength(side);
}

void CFileNewDlg::ShowLength(Side& side) {
    const int unit = m_setup.*side.unitRow;
    // Each setter below can change the field's value; unblocked, the handler would store the
    // rounded number as the length and switch the preset to custom. Decimals and range come before
    // the value, which is rounded and clamped by them. In centimetres at 300 ppi the range ends at
    // 254, for 30000 pixels.
    const QSignalBlocker quiet(side.number);
    side.unit->setCurrentIndex(unit);
    side.number->setDecimals(unit == 0 ? 0 : 4);
    side.number->setRange(LengthFromPixels(1, unit, m_setup.ppi),
                          LengthFromPixels(kMostNewSide, unit, m_setup.ppi));
    side.number->setValue(side.length);
}

void CFileNewDlg::ShowResolution() {
    const double scale = m_setup.resolutionUnit == 0 ? 1 : kCentimetres;
    // What is shown is cut off and mustn't be read back: 300 ppi shows as 118 per centimetre, and
    // 118 taken as input would make 299 ppi.
    const QSignalBlocker quiet(m_resolution);
    m_resolution->setRange(1, static_cast<int>(kMostNewPpi / scale));
    m_resolution->setValue(static_cast<int>(m_setup.ppi / scale));
}

// A size in pixels stays as many pixels, a size on paper stays as long.
void CFileNewDlg::TakeResolution() {
    const double scale = m_setup.resolutionUnit == 0 ? 1 : kCentimetres;
    m_setup.ppi = static_cast<int>(m_resolution->value() * scale);
    for (Side& side : m_sides) {
        // Starts from the remembered length, not from the rounded one in the field. 2480 pixels at
        // 300 ppi are 20.99733 cm; at 600 ppi that gives 4960 pixels, while the 20.9973 on show
        // would give 4959.
        m_setup.*side.pixels = PixelsFromLength(side.length, m_setup.*side.unitRow, m_setup.ppi);
        ShowLength(side);
    }
    TellCustom();
    ShowSummary();
}

void CFileNewDlg::ShowSummary() {
    // 64 bits, because the products below outgrow an int: 30000 × 30000 pixels at four bytes are
    // 3.6 billion. A4 at 300 ppi shows as 33.2 MB.
    const qint64 pixels = qint64(m_setup.width) * m_setup.height;
    const bool possible = IsPictureSize(m_setup.width, m_setup.height);
    m_summary->setText(
        u"%1 × %2 像素，占用内存 %3"_s.arg(m_setup.width)
            .arg(m_setup.height)
            .arg(QLocale::c().formattedDataSize(pixels * 4, 1, QLocale::DataSizeTraditionalFormat)));
    const uint64_t memory = AvailableMemory();
    // Zero raises no warning. For the 8,699,840 pixels of A4 the warning begins when
    // AvailableMemory gives less than 1,670,369,280. Being heavy leaves OK enabled; an impossible
    // size disables it.
    const bool heavy = memory > 0 && memory / 6 < static_cast<uint64_t>(pixels) * 32;
    m_warning->setText(possible ? u"图形过大，程序执行艰难,未来有程序崩溃的可能"_s
                                : u"图形过大，最多 %1 亿像素"_s.arg(kMaxPictureArea / 100'000'000));
    m_warning->setVisible(heavy || !possible);
    m_ok->setEnabled(possible);
}

// The table is indexed by the row of the colour mode list, so both need the same order. Rows 0 and
// 2 both give an RGB document.
ColorMode CFileNewDlg::Mode() const {
    constexpr ColorMode modes[] = {ColorMode::Rgb, ColorMode::Gray, ColorMode::Rgb, ColorMode::Cmyk};
    return modes[m_setup.colorMode];
}

QString CFileNewDlg::ProfilePath() const {
    if (m_setup.profile == 0) return {};
    return Mode() == ColorMode::Cmyk ? m_frame.colors.m_strCmykProfile : m_frame.colors.m_strRgbProfile;
}

Result<std::unique_ptr<CVEMODoc>> CFileNewDlg::MakeDocument() const {
    const BusyCursor busy;
    const ToolOptions& tools = m_frame.Tools().options;
    // Same order as the rows of the background list. The fill is then made opaque, whatever alpha
    // a tool colour carries.
    const QRgb colors[] = {qRgb(255, 255, 255), tools.foreground, tools.background};
    QRgb fill = colors[m_setup.background] | 0xff000000;
    if (Mode() == ColorMode::Gray) fill = qRgb(GreyLevel(fill), GreyLevel(fill), GreyLevel(fill));

    QByteArray profile;
    if (const QString path = ProfilePath(); !path.isEmpty()) {
        const Result<QByteArray> bytes = ReadWhole(path, kLargestProfile);
        if (!bytes || !IccProfile::FromMemory(*bytes).IsValid())
            return Status::Failed(u"无法读取颜色配置文件：%1"_s.arg(path));
        profile = *bytes;
    }

    QImage picture = NewPicture(m_setup.width, m_setup.height, fill);
    if (picture.isNull()) return Status::Failed(u"内存不够，创建新图像失败"_s);
    const int dotsPerMeter = static_cast<int>(m_setup.ppi / 2.54 * 100);
    picture.setDotsPerMeterX(dotsPerMeter);
    picture.setDotsPerMeterY(dotsPerMeter);

    static int count = 0;  // tells new pictures apart that were given no name of their own
    // The counter rises only once the picture exists, and its number follows whatever name is set:
    // "Sky" as the first picture becomes "Sky1".
    auto document = std::make_unique<CVEMODoc>(picture, m_setup.name + QString::number(++count), Mode());
    document->iccProfile = profile;
    return document;
}

void CFileNewDlg::accept() {
    // The default button may be pressed while a number is still being typed.
    for (const Side& side : m_sides) side.number->interpretText();
    // Taking over typed text can emit valueChanged, whose handlers refresh m_ok through
    // ShowSummary; the check has to come after that.
    m_resolution->interpretText();
    if (!m_ok->isEnabled()) return;
    auto made = MakeDocument();
    if (!made) {
        QMessageBox::warning(this, windowTitle(), made.Reason());
        return;
    }
    m_document = std::move(*made);
    m_setup.profilePath = ProfilePath();
    NewPresets::RecordUse(m_setup);
    QDialog::accept();
}

std::unique_ptr<CVEMODoc> CFileNewDlg::TakeDocument() {
    return std::move(m_document);
}

void AddNewCommand(CMainFrame& frame) {
    frame.Commands().Handle(kFileNew, [](const CommandContext& c) {
        CFileNewDlg dialog(c.frame);
        if (dialog.exec() == QDialog::Accepted) c.frame.AddDocument(dialog.TakeDocument());
    });
}
