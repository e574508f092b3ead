/*
 * Asks for the options of the BMP, JPEG, TIFF and PNG formats before a picture is saved.
 * SaveOptionsDialog supplies the window, a titled group and the buttons; the derived dialogs fill
 * the group from their constructors with radio buttons or a quality slider. After the dialog is
 * accepted, Options turns the state of the controls into the format's option struct. Radio buttons
 * are known by their position, so the order of the texts is part of the logic.
 */
#include "ui/file/save_options_dialogs.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

#include "ui/canvas/tool_settings.h"
#include "ui/widgets/field_row.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Indexed by the button ids of the BMP dialog, so it must keep the order of its choices.
constexpr int kDepths[] = {4, 8, 16, 24, 32};

// The names of the quality levels: where each begins, and the level that it stands for when it is chosen.
struct Grade {
    QString name;
    int first;
    int level;
};
const Grade kGrades[] = {{u"低"_s, 0, 3}, {u"中"_s, 5, 6}, {u"高"_s, 8, 8}, {u"最佳"_s, 10, 12}};

// Finds the last grade that begins at or below the level: 7 gives row 1, since 8 begins the next,
// and 12 gives row 3. This needs kGrades sorted by first.
int GradeOf(int level) {
    int row = 0;
    while (row + 1 < int(std::size(kGrades)) && level >= kGrades[row + 1].first) ++row;
    return row;
}

}  // namespace

SaveOptionsDialog::SaveOptionsDialog(const QString& title, const QString& group, QWidget* parent)
    : QDialog(parent), m_group(new QGroupBox(group)) {
    setWindowTitle(title);
    new QVBoxLayout(m_group);
    auto* buttons = OkCancel(this);
    m_group->setMinimumWidth(260);
    auto* rows = new QVBoxLayout(this);
    rows->addWidget(m_group);
    rows->addWidget(buttons);
    rows->setSizeConstraint(QLayout::SetFixedSize);
}

QButtonGroup* SaveOptionsDialog::AddChoices(const QStringList& choices) {
    auto* group = new QButtonGroup(this);
    for (const QString& choice : choices) {
        auto* button = new QRadioButton(choice);
        // The id is the number of buttons already there, so ids run from 0 in the order of the
        // texts. The list mustn't be empty, because button 0 is checked below.
        group->addButton(button, static_cast<int>(group->buttons().size()));
        m_group->layout()->addWidget(button);
    }
    group->button(0)->setChecked(true);
    return group;
}

QWidget* SaveOptionsDialog::AddWhiteNote(const QImage& picture) {
    // Null tells the caller that the picture has no transparency to lose; the BMP dialog tests for
    // it before touching the note.
    if (!IsSeenThrough(picture)) return nullptr;
    auto* note = new QLabel(u"透明的地方在文件里是白色"_s);
    QSizePolicy place = note->sizePolicy();
    place.setRetainSizeWhenHidden(true);  // or the choices move under the hand that hides it
    note->setSizePolicy(place);
    m_group->layout()->addWidget(note);
    return note;
}

CFileSaveAsBmpDlg::CFileSaveAsBmpDlg(const QImage& picture, QWidget* parent)
    : SaveOptionsDialog(u"BMP选项"_s, u"深度"_s, parent),
      m_depths(AddChoices({u"四位"_s, u"八位"_s, u"十六位"_s, u"二十四位"_s, u"三十二位"_s})),
      m_rle(new QCheckBox(u"RLE压缩"_s)) {
    m_depths->button(3)->setChecked(true);
    m_group->layout()->addWidget(m_rle);
    // The format packs eight bits alone, and 32 hold transparency.
    const auto follow = [this, white = AddWhiteNote(picture)] {
        const int depth = kDepths[m_depths->checkedId()];
        m_rle->setEnabled(depth == 8);
        if (white) white->setVisible(depth < 32);
    };
    connect(m_depths, &QButtonGroup::idToggled, this, follow);
    // The 24-bit button was checked before the connection existed, so the first state has to be
    // set by hand.
    follow();
}

BmpOptions CFileSaveAsBmpDlg::Options() const {
    // A tick set at eight bits remains on the box when another depth is chosen, so it counts only
    // while the box is enabled.
    return {kDepths[m_depths->checkedId()], m_rle->isEnabled() && m_rle->isChecked()};
}

CFileSaveAsJpegDlg::CFileSaveAsJpegDlg(const QImage& picture, QWidget* parent)
    : SaveOptionsDialog(u"JPEG选项"_s, u"图像选项"_s, parent),
      m_quality(new ValueRow(u"品质:"_s, 0, 12, JpegOptions().level)) {
    auto* grades = new QComboBox;
    for (const Grade& grade : kGrades) grades->addItem(grade.name);
    auto* ends = new QWidget;
    auto* row = new QHBoxLayout(ends);
    row->setContentsMargins(0, 0, 76, 0);  // beside them lies the number
    row->addWidget(new QLabel(u"小文件"_s));
    row->addStretch();
    row->addWidget(new QLabel(u"大文件"_s));
    m_group->layout()->addWidget(new FieldRow(QString(), grades));
    m_group->layout()->addWidget(m_quality);
    m_group->layout()->addWidget(new FieldRow(QString(), ends));
    AddWhiteNote(picture);

    // Slider and list follow each other without a loop: setCurrentIndex here doesn't emit
    // activated, which the handler below listens to.
    const auto follow = [grades](double level) { grades->setCurrentIndex(GradeOf(int(level))); };
    connect(m_quality, &ValueRow::Moved, this, follow);
    follow(m_quality->Value());
    connect(grades, &QComboBox::activated, this, [this](int chosen) {
        // A level already inside the chosen grade is kept: at 7, choosing the second grade again
        // changes nothing, while choosing the third sets 8 and the fourth 12.
        if (GradeOf(m_quality->Int()) != chosen) m_quality->SetValue(kGrades[chosen].level);
    });
}

JpegOptions CFileSaveAsJpegDlg::Options() const {
    return {m_quality->Int()};
}

CFileSaveAsTiffDlg::CFileSaveAsTiffDlg(const QImage& picture, bool isCmyk, QWidget* parent)
    : SaveOptionsDialog(u"TIFF选项"_s, u"压缩选项"_s, parent),
      m_packings(AddChoices({u"默认"_s, u"无压缩"_s, u"PACKBITS压缩"_s, u"DEFLATE压缩"_s,
                             u"ADOBE DEFLATE压缩"_s, u"LZW压缩"_s, u"JPEG压缩"_s})) {
    // The buttons' ids are cast to and from TiffPacking, so the texts above must follow the order
    // of its values. When JPEG can't hold this picture, its button is disabled and the tooltip
    // gives the reason.
    const Status holds = CheckTiffPacking(picture, isCmyk, TiffPacking::Jpeg);
    QAbstractButton* jpeg = m_packings->button(static_cast<int>(TiffPacking::Jpeg));
    jpeg->setEnabled(holds.Ok());
    jpeg->setToolTip(holds ? u"文件小，但会损失一点细节"_s : holds.Reason());
    if (isCmyk) AddWhiteNote(picture);
}

TiffOptions CFileSaveAsTiffDlg::Options() const {
    return {static_cast<TiffPacking>(m_packings->checkedId())};
}

CFileSaveAsPngDlg::CFileSaveAsPngDlg(QWidget* parent)
    : SaveOptionsDialog(u"PNG选项"_s, u"图像选项"_s, parent),
      m_modes(AddChoices({u"默认"_s, u"消除Gamma修正"_s})) {}

// The second choice has only ever made the file quicker to write.
PngOptions CFileSaveAsPngDlg::Options() const {
    // Id 1 is the second choice; the default yields false.
    return {m_modes->checkedId() == 1};
}
