/*
 * Offers the working profiles and policies on the left and the contents of one profile on the
 * right. Two copies of the settings carry the state: the window edits m_chosen, and m_settings
 * holds what is in force. OK copies the first over the second and emits Chosen; cancelling copies
 * the other way. The rows of the form write to m_chosen by themselves, but the two profile lists
 * don't: Show sets them from it and accept reads them back.
 */
#include "ui/color/color_settings_dialog.h"

#include <QCloseEvent>
#include <QComboBox>
#include <QFileInfo>
#include <QHeaderView>
#include <QMessageBox>
#include <QPushButton>
#include <QTreeWidget>
#include <QVBoxLayout>

#include "core/color/profile_details.h"
#include "ui/look/style.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/file_dialog_ex.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QComboBox* ProfileList() {
    auto* list = new QComboBox;
    // The width follows the 26 characters below and not the longest entry, so one long profile
    // name doesn't stretch the window.
    list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    list->setMinimumContentsLength(26);
    return list;
}

// A profile that is in no list, because its file went or came from elsewhere, still gets its row.
void Choose(QComboBox* list, const QString& path) {
    // The added row is named after the file without its last suffix: "Press.v2.icc" shows as
    // "Press.v2". An empty path adds no row, and a path that isn't found gives -1, which leaves
    // the list with nothing selected.
    if (list->findData(path) < 0 && !path.isEmpty()) list->addItem(QFileInfo(path).completeBaseName(), path);
    list->setCurrentIndex(list->findData(path));
}

}  // namespace

CColorSettingsDlg::CColorSettingsDlg(const ColorSettings& settings, QWidget* parent)
    : QDialog(parent), m_settings(settings), m_chosen(settings) {
    setWindowTitle(u"颜色管理预设面板"_s);

    auto* columns = new QHBoxLayout;
    columns->addWidget(MakeChoices(), 0, Qt::AlignTop);
    columns->addSpacing(house::kGap);
    columns->addWidget(MakeInspector(), 1);

    auto* buttons = OkCancel(this);

    auto* all = new QVBoxLayout(this);
    all->addLayout(columns, 1);
    all->addWidget(buttons);

    // The lists get their rows first, so that Show finds the chosen paths among them under their
    // proper names and needn't add rows for them.
    FillProfiles();
    Show();
}

QWidget* CColorSettingsDlg::MakeChoices() {
    m_rgbProfile = ProfileList();
    m_cmykProfile = ProfileList();
    const QStringList policies{u"关"_s, u"保留嵌入的配置文件"_s, u"转换为工作中的配置文件"_s};
    m_form = new BoundForm;
    m_form->Add(u"RGB 工作空间"_s, m_rgbProfile);
    m_form->Add(u"CMYK 工作空间"_s, m_cmykProfile);
    m_form
        ->List(u"渲染意图"_s, m_chosen.m_nRenderingIntent,
               {u"可感知"_s, u"相对比色"_s, u"饱和度"_s, u"绝对比色"_s})
        ->setToolTip(u"目标颜色空间里没有的颜色怎样处理"_s);
    m_form->Gap();
    m_form->List(u"RGB 策略"_s, m_chosen.m_nRgbPolicy, policies);
    m_form->List(u"CMYK 策略"_s, m_chosen.m_nCmykPolicy, policies);
    m_form->Gap();
    m_form->Check(u"打开带有配置文件的图像时先提示"_s, m_chosen.m_bAskWhenOpening);
    m_form->Check(u"把图像中的配置文件另存一份"_s, m_chosen.m_bSaveProfileSeparately)
        ->setToolTip(u"存到“My色彩文件”，之后可以在这里选用和查看"_s);
    // Both ways of using a list lead to Inspect: focus through the event filter, another row
    // through the signal. Inspect writes to m_details, so no row may be chosen here before
    // MakeInspector has run.
    for (QComboBox* list : {m_rgbProfile, m_cmykProfile}) {
        list->installEventFilter(this);
        connect(list, &QComboBox::currentIndexChanged, this,
                [this, list] { Inspect(list->currentData().toString()); });
    }
    return m_form;
}

QWidget* CColorSettingsDlg::MakeInspector() {
    m_details = new QTreeWidget;
    m_details->setColumnCount(2);
    m_details->setRootIsDecorated(false);
    m_details->setAlternatingRowColors(true);
    m_details->setSelectionMode(QAbstractItemView::NoSelection);
    m_details->setFocusPolicy(Qt::StrongFocus);
    m_details->header()->setSectionResizeMode(0, QHeaderView::ResizeToContents);
    m_details->setMinimumSize(420, 400);

    auto* add = new QPushButton(u"添加配置文件..."_s);
    connect(add, &QPushButton::clicked, this, &CColorSettingsDlg::AddProfile);

    auto* inspector = new QWidget;
    auto* rows = new QVBoxLayout(inspector);
    rows->addWidget(m_details, 1);
    rows->addWidget(add, 0, Qt::AlignLeft);
    return inspector;
}

// Makes the rows of both lists anew and keeps what was chosen. The path, held as the row's data,
// is noted before clearing and chosen again afterwards, with a row of its own if it is no longer
// listed.
void CColorSettingsDlg::FillProfiles() {
    const auto fill = [](QComboBox* list, const QString& colorSpace) {
        // Clearing and refilling moves the current index, and without this each move would read a
        // profile into the inspector.
        const QSignalBlocker quiet(list);
        const QString chosen = list->currentData().toString();
        list->clear();
        for (const ProfileEntry& entry : ListProfiles(colorSpace)) list->addItem(entry.name, entry.path);
        Choose(list, chosen);
    };
    fill(m_rgbProfile, u"RGB"_s);
    fill(m_cmykProfile, u"CMYK"_s);
}

// Choosing a row calls Inspect through the signal, but not when the index stays the same. The call
// at the end makes the RGB profile the one on view in both cases.
void CColorSettingsDlg::Show() {
    Choose(m_cmykProfile, m_chosen.m_strCmykProfile);
    Choose(m_rgbProfile, m_chosen.m_strRgbProfile);
    m_form->Refresh();
    Inspect(m_chosen.m_strRgbProfile);
}

// Replaces what the tree shows with the header and tags of one profile. If it can't be read, the
// file name stands in the heading and the reason is the single row, across both columns.
void CColorSettingsDlg::Inspect(const QString& path) {
    m_details->clear();
    const auto details = ReadProfileDetails(path);
    m_details->setHeaderLabels({u"配置文件"_s, details ? details->name : QFileInfo(path).fileName()});
    if (!details) {
        new QTreeWidgetItem(m_details, {details.Reason()});
        m_details->topLevelItem(0)->setFirstColumnSpanned(true);
        return;
    }
    const auto add = [this](const QString& title, const QList<ProfileField>& fields) {
        auto* section = new QTreeWidgetItem(m_details, {title});
        // Spanning and expanding take effect only on an item that is already in a tree, so both
        // come after it has been made with its parent.
        section->setFirstColumnSpanned(true);
        for (const ProfileField& field : fields) {
            auto* row = new QTreeWidgetItem(section, {field.name, field.value});
            row->setToolTip(1, field.value);
        }
        section->setExpanded(true);
    };
    add(u"文件头"_s, details->header);
    add(u"标记"_s, details->tags);
}

// A cancelled file dialog leaves the path empty and nothing happens. An added profile is chosen in
// the window, but comes into force only with OK.
void CColorSettingsDlg::AddProfile() {
    CFileDialogEx dialog(CFileDialogEx::Open, u"添加配置文件"_s, {u"颜色配置文件 (*.icc *.icm)"_s}, this);
    dialog.exec();
    if (dialog.Path().isEmpty()) return;
    const auto added = AddUserProfile(dialog.Path());
    if (!added) {
        QMessageBox::warning(this, windowTitle(), added.Reason());
        return;
    }
    FillProfiles();
    // The lists have just been refilled, so the new file normally has its row by now. Inspect
    // follows by itself only if the index moves, hence the call below for a profile that was
    // chosen already.
    Choose(added->colorSpace == u"CMYK"_s ? m_cmykProfile : m_rgbProfile, added->path);
    Inspect(added->path);
}

// The lists are read here because they aren't bound to m_chosen; one without a selection gives an
// empty path. m_settings is set before the signal, so whoever answers it and asks Settings() gets
// the new values.
void CColorSettingsDlg::accept() {
    m_chosen.m_strRgbProfile = m_rgbProfile->currentData().toString();
    m_chosen.m_strCmykProfile = m_cmykProfile->currentData().toString();
    m_settings = m_chosen;
    emit Chosen(m_settings);
    QDialog::accept();
}

// The window is hidden first, so the user doesn't see the fields jump back to the settings in
// force.
void CColorSettingsDlg::reject() {
    QDialog::reject();
    m_chosen = m_settings;
    Show();
}

void CColorSettingsDlg::showEvent(QShowEvent* event) {
    FillProfiles();  // pictures opened since may have left theirs
    QDialog::showEvent(event);
}

// QDialog's own handler would go through reject() and so throw away what was edited. Hiding alone
// keeps m_chosen and the lists as they are.
void CColorSettingsDlg::closeEvent(QCloseEvent* event) {
    hide();
    event->accept();
}

bool CColorSettingsDlg::eventFilter(QObject* watched, QEvent* event) {
    // The profile of the list that is being used is the one looked into.
    if (event->type() == QEvent::FocusIn)
        if (const auto* list = qobject_cast<QComboBox*>(watched)) Inspect(list->currentData().toString());
    return QDialog::eventFilter(watched, event);
}
