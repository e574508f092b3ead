/*
 * Lets the user name a preset and tick which groups of settings go into it. The constructor pairs
 * each tick box with its PresetPart in m_parts, and Parts reads the boxes back into flags after
 * the dialog was accepted. It stores nothing itself: the caller passes name and parts on.
 */
#include "ui/file/new_preset_dialog.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

#include "ui/widgets/field_row.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

CFileNewPresetDlg::CFileNewPresetDlg(const QString& proposedName, QWidget* parent)
    : QDialog(parent), m_name(new QLineEdit(proposedName)) {
    setWindowTitle(u"新建文档预设"_s);
    m_name->selectAll();

    auto* group = new QGroupBox(u"包含于存储设置中"_s);
    auto* boxes = new QGridLayout(group);
    const std::pair<PresetPart, QString> parts[] = {{PresetPart::Resolution, u"分辨率(&R)"_s},
                                                    {PresetPart::Content, u"内容(&C)"_s},
                                                    {PresetPart::Mode, u"模式(&M)"_s},
                                                    {PresetPart::Profile, u"配置文件(&O)"_s},
                                                    {PresetPart::Scaling, u"像素长宽比(&X)"_s}};
    for (const auto& [part, text] : parts) {
        auto* box = new QCheckBox(text);
        box->setChecked(true);
        // The count so far gives the cell in two columns: the third box, place 2, goes to row 1,
        // column 0. Five boxes leave row 2, column 1 free for the depth box, which a sixth part
        // would collide with.
        const int place = static_cast<int>(m_parts.size());
        boxes->addWidget(box, place / 2, place % 2);
        m_parts.emplaceBack(part, box);
    }
    // Stays out of m_parts, so Parts doesn't report it.
    auto* depth = new QCheckBox(u"位深度(&B)"_s);
    depth->setChecked(true);
    depth->setEnabled(false);
    depth->setToolTip(u"此项没有作用：每个通道总是8位"_s);
    boxes->addWidget(depth, 2, 1);
    auto* note = new QLabel(u"请您注意:未包含在存储预设中的值,将默认为最后使用的值."_s);
    auto* pixels = new QLabel(
        u"图形实际设置像素与名称是相同的，这个像素与您所设置的像素如果不同，要么是分辨率改变，要么是精度问题。"_s);
    pixels->setWordWrap(true);

    auto* buttons = OkCancel(this);
    QPushButton* ok = buttons->button(QDialogButtonBox::Ok);
    connect(m_name, &QLineEdit::textChanged, ok,
            [ok](const QString& name) { ok->setEnabled(!name.trimmed().isEmpty()); });

    auto* rows = new QVBoxLayout(this);
    rows->addWidget(new FieldRow(u"预设名称(&P):"_s, m_name));
    rows->addWidget(group);
    rows->addWidget(note);
    rows->addWidget(pixels);
    rows->addWidget(buttons);
    rows->setSizeConstraint(QLayout::SetFixedSize);
}

QString CFileNewPresetDlg::PresetName() const {
    // Trimmed like the text that the OK button is checked against, so a name of mere spaces can't
    // be confirmed.
    return m_name->text().trimmed();
}

PresetParts CFileNewPresetDlg::Parts() const {
    PresetParts parts;
    for (const auto& [part, box] : m_parts) parts.setFlag(part, box->isChecked());
    return parts;
}
