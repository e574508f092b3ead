/*
 * Lets the user choose working profiles, rendering intent and policies, and shows what is inside a
 * profile. The controls hold the choices while the dialog is open and m_settings holds the last
 * accepted ones: Show copies settings into the controls, accept copies the controls back and emits
 * them, reject shows m_settings again. The profile lists and the details tree are tied together by
 * Inspect, which runs when a list changes or gets the focus. The lists are read anew at each
 * showing without losing the chosen row.
 */
#include "ui/image/color_settings_dialog.h"

#include <QCheckBox>
#include <QCloseEvent>
#include <QComboBox>
#include <QFileInfo>
#include <QHeaderView>
#include <QMessageBox>
#include <QPushButton>
#include <QTreeWidget>
#include <QVBoxLayout>

#include "core/image/profile_details.h"
#include "ui/widgets/field_row.h"
#include "ui/widgets/file_dialog_ex.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/style.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QComboBox* List(const QStringList& rows) {
    auto* list = new QComboBox;
    list->addItems(rows);
    return list;
}

// The width follows a fixed 26 characters instead of the longest profile name, which could
// otherwise stretch the dialog.
QComboBox* ProfileList() {
    auto* list = new QComboBox;
    list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    list->setMinimumContentsLength(26);
    return list;
}

// The position of a row is the number kept in m_nRgbPolicy and m_nCmykPolicy, so reordering or
// inserting rows changes what existing settings mean.
const QStringList& Policies() {
    static const QStringList rows = {u"关"_s, u"保留嵌入的配置文件"_s, u"转换为工作中的配置文件"_s};
    return rows;
}

// A profile that is in no list, because its file went or came from elsewhere, still gets its row.
void Choose(QComboBox* list, const QString& path) {
    // The path is the row's data and its identity; the text is only for reading. If findData still
    // gives -1, the list shows no row as chosen.
    if (list->findData(path) < 0 && !path.isEmpty()) list->addItem(QFileInfo(path).completeBaseName(), path);
    list->setCurrentIndex(list->findData(path));
}

}  // namespace

CColorSettingsDlg::CColorSettingsDlg(const ColorSettings& settings, QWidget* parent)
    : QDialog(parent), m_settings(settings) {
    setWindowTitle(u"颜色管理预设面板"_s);

    auto* columns = new QHBoxLayout;
    columns->addWidget(MakeChoices());
    columns->addSpacing(house::kGap);
    columns->addWidget(MakeInspector(), 1);

    auto* buttons = OkCancel(this);

    auto* all = new QVBoxLayout(this);
    all->addLayout(columns, 1);
    all->addWidget(buttons);

    FillProfiles();
    Show(m_settings);
}

QWidget* CColorSettingsDlg::MakeChoices() {
    m_rgbProfile = ProfileList();
    m_cmykProfile = ProfileList();
    // The row number itself is kept in m_nRenderingIntent. The order is that of the ICC rendering
    // intents, from 0 for perceptual to 3 for absolute.
    m_intent = List({u"可感知"_s, u"相对比色"_s, u"饱和度"_s, u"绝对比色"_s});
    m_intent->setToolTip(u"目标颜色空间里没有的颜色怎样处理"_s);
    m_rgbPolicy = List(Policies());
    m_cmykPolicy = List(Policies());
    m_ask = new QCheckBox(u"打开带有配置文件的图像时先提示"_s);
    m_saveSeparately = new QCheckBox(u"把图像中的配置文件另存一份"_s);
    m_saveSeparately->setToolTip(u"存到“My色彩文件”，之后可以在这里选用和查看"_s);

    auto* choices = new QWidget;
    auto* rows = new QVBoxLayout(choices);
    rows->addWidget(new FieldRow(u"RGB 工作空间"_s, m_rgbProfile));
    rows->addWidget(new FieldRow(u"CMYK 工作空间"_s, m_cmykProfile));
    rows->addWidget(new FieldRow(u"渲染意图"_s, m_intent));
    rows->addSpacing(house::kMargin);
    rows->addWidget(new FieldRow(u"RGB 策略"_s, m_rgbPolicy));
    rows->addWidget(new FieldRow(u"CMYK 策略"_s, m_cmykPolicy));
    rows->addSpacing(house::kMargin);
    rows->addWidget(m_ask);
    rows->addWidget(m_saveSeparately);
    rows->addStretch();
    // Two ways lead to Inspect: the change signal when another row is chosen, and the event filter
    // when the user merely steps into a list.
    for (QComboBox* list : {m_rgbProfile, m_cmykProfile}) {
        list->installEventFilter(this);
        connect(list, &QComboBox::currentIndexChanged, this,
                [this, list] { Inspect(list->currentData().toString()); });
    }
    return choices;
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

void CColorSettingsDlg::FillProfiles() {
    const auto fill = [](QComboBox* list, const QString& colorSpace) {
        // Clearing and adding rows change the current index, and each change would read a profile
        // through Inspect. The blocker lasts to the end of the lambda, so Choose is quiet as well.
        const QSignalBlocker quiet(list);
        // Must be taken before clear, which drops the row data.
        const QString chosen = list->currentData().toString();
        list->clear();
        for (const ProfileEntry& entry : ListProfiles(colorSpace)) list->addItem(entry.name, entry.path);
        Choose(list, chosen);
    };
    fill(m_rgbProfile, u"RGB"_s);
    fill(m_cmykProfile, u"CMYK"_s);
}

void CColorSettingsDlg::Show(const ColorSettings& settings) {
    Choose(m_cmykProfile, settings.m_strCmykProfile);
    Choose(m_rgbProfile, settings.m_strRgbProfile);
    m_intent->setCurrentIndex(settings.m_nRenderingIntent);
    m_rgbPolicy->setCurrentIndex(settings.m_nRgbPolicy);
    m_cmykPolicy->setCurrentIndex(settings.m_nCmykPolicy);
    m_ask->setChecked(settings.m_bAskWhenOpening);
    m_saveSeparately->setChecked(settings.m_bSaveProfileSeparately);
    // Needed although Choose may already have caused it: an unchanged index sends no signal, and
    // the details might still be those of another profile.
    Inspect(settings.m_strRgbProfile);
}

void CColorSettingsDlg::Inspect(const QString& path) {
    m_details->clear();
    const auto details = ReadProfileDetails(path);
    m_details->setHeaderLabels({u"配置文件"_s, details ? details->name : QFileInfo(path).fileName()});
    if (!details) {
        // The reason for the failure takes the place of the sections. A row can span the columns
        // only once it is in a tree, hence the tree as its parent.
        new QTreeWidgetItem(m_details, {details.Reason()});
        m_details->topLevelItem(0)->setFirstColumnSpanned(true);
        return;
    }
    const auto add = [this](const QString& title, const QList<ProfileField>& fields) {
        auto* section = new QTreeWidgetItem(m_details, {title});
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
    Choose(added->colorSpace == u"CMYK"_s ? m_cmykProfile : m_rgbProfile, added->path);
    // Adding the profile that is already chosen moves no index, so the details are asked for
    // directly.
    Inspect(added->path);
}

// The new values go into m_settings before the signal and the closing, so a later reject returns
// to them and not to those given to the constructor.
void CColorSettingsDlg::accept() {
    m_settings.m_strRgbProfile = m_rgbProfile->currentData().toString();
    m_settings.m_strCmykProfile = m_cmykProfile->currentData().toString();
    m_settings.m_nRenderingIntent = m_intent->currentIndex();
    m_settings.m_nRgbPolicy = m_rgbPolicy->currentIndex();
    m_settings.m_nCmykPolicy = m_cmykPolicy->currentIndex();
    m_settings.m_bAskWhenOpening = m_ask->isChecked();
    m_settings.m_bSaveProfileSeparately = m_saveSeparately->isChecked();
    emit Chosen(m_settings);
    QDialog::accept();
}

// Closing comes first, so the controls do not jump back before the user's eyes. Choices that were
// not accepted are then overwritten from m_settings.
void CColorSettingsDlg::reject() {
    QDialog::reject();
    Show(m_settings);
}

void CColorSettingsDlg::showEvent(QShowEvent* event) {
    FillProfiles();  // pictures opened since may have left theirs
    QDialog::showEvent(event);
}

// Hides without going through reject, so the controls keep what was set while m_settings keeps
// what was last accepted.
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
