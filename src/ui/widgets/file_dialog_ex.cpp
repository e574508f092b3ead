#include "ui/widgets/file_dialog_ex.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QCompleter>
#include <QDialogButtonBox>
#include <QFileIconProvider>
#include <QFileSystemModel>
#include <QGridLayout>
#include <QHeaderView>
#include <QLineEdit>
#include <QListView>
#include <QMessageBox>
#include <QPushButton>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QTreeView>
#include <QUrl>
#include <QWindow>

#include "core/file/file_types.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// "png" and "apng" of "PNG 图像 (*.png *.apng)".
QStringList ExtensionsOf(const QString& filter) {
    static const QRegularExpression pattern(u"\\*\\.(\\w+)"_s);
    QStringList extensions;
    for (const QRegularExpressionMatch& match : pattern.globalMatch(filter)) extensions += match.captured(1);
    return extensions;
}

// The toolkit's names for kinds of files are not translated.
class FileKinds : public QFileIconProvider {
  public:
    QString type(const QFileInfo& info) const override {
        if (info.isDir()) return u"文件夹"_s;
        return info.suffix().isEmpty() ? u"文件"_s : info.suffix().toUpper() + u" 文件"_s;
    }
};

}  // namespace

CFileDialogEx::CFileDialogEx(Kind kind, const QString& title, const QStringList& filters, QWidget* parent)
    : QFileDialog(parent, title) {
    setOption(DontUseNativeDialog);
    setAcceptMode(kind == Open ? AcceptOpen : AcceptSave);
    setFileMode(kind == Open ? ExistingFile : AnyFile);
    if (!filters.isEmpty()) setNameFilters(filters);
    static FileKinds kinds;
    setIconProvider(&kinds);
    resize(820, 520);
    if (const auto* list = findChild<QTreeView*>()) {
        QHeaderView* header = list->header();
        header->setStretchLastSection(false);
        header->setSectionResizeMode(0, QHeaderView::Stretch);
        for (int i = 1; i < header->count(); ++i)
            header->setSectionResizeMode(i, QHeaderView::ResizeToContents);
    }

    // A folder in the toolkit's lists would take the files that are dropped on it, on the disk.
    for (auto* files :
         {findChild<QAbstractItemView*>(u"listView"_s), findChild<QAbstractItemView*>(u"treeView"_s)})
        files->setDragDropMode(QAbstractItemView::DragOnly);

    QList<QUrl> places;
    for (const auto place : {QStandardPaths::HomeLocation, QStandardPaths::DesktopLocation,
                             QStandardPaths::PicturesLocation, QStandardPaths::DocumentsLocation}) {
        const QUrl url = QUrl::fromLocalFile(QStandardPaths::writableLocation(place));
        if (QDir(url.toLocalFile()).exists() && !places.contains(url)) places += url;
    }
    places += QUrl::fromLocalFile(u"/"_s);
    // The toolkit keeps the list for all its programs. What the user has put there stays.
    for (const QUrl& url : sidebarUrls())
        if (!url.path().isEmpty() && !places.contains(url)) places += url;
    setSidebarUrls(places);
    // As a popup, the list of proposals would take the keys, and what is being composed with them: each
    // window has its own state of the input method.
    Field()->completer()->popup()->setParent(this, Qt::ToolTip);
    Field()->installEventFilter(this);
    connect(Field(), &QLineEdit::textChanged, this, &CFileDialogEx::MarkQuotedName);
    // The toolkit's own answer to a chosen kind replaces all that follows the last dot of the name.
    auto* filterList = findChild<QComboBox*>(u"fileTypeCombo"_s);
    disconnect(filterList, &QComboBox::activated, this, nullptr);
    connect(filterList, &QComboBox::activated, this, &CFileDialogEx::SetFilterIndex);
}

void CFileDialogEx::showEvent(QShowEvent* event) {
    QFileDialog::showEvent(event);
    windowHandle()->installEventFilter(this);
}

// The list of proposals is no popup, so the keys that choose from it come from here, and so does its end when
// the user turns to something else.
bool CFileDialogEx::eventFilter(QObject* watched, QEvent* event) {
    QAbstractItemView* proposals = Field()->completer()->popup();
    if (!proposals->isVisible()) return QFileDialog::eventFilter(watched, event);
    switch (event->type()) {
        case QEvent::KeyPress:
            if (watched != Field()) break;
            QCoreApplication::sendEvent(proposals, event);  // what it has no use for comes back to the field
            event->accept();
            return true;
        case QEvent::Move:
        case QEvent::Resize:
            if (watched == Field()) break;  // it moves by a pixel when the button gets another text
            [[fallthrough]];
        case QEvent::FocusOut:
        case QEvent::MouseButtonPress:
            proposals->hide();
            break;
        default:
            break;
    }
    return QFileDialog::eventFilter(watched, event);
}

QString CFileDialogEx::Path() const {
    return result() == Accepted ? m_path : QString();
}

int CFileDialogEx::FilterIndex() const {
    return static_cast<int>(nameFilters().indexOf(selectedNameFilter()));
}

void CFileDialogEx::SetFilterIndex(int row) {
    const QString filter = nameFilters().value(row);
    if (filter.isEmpty()) return;
    const QString name = Field()->text();
    {
        const QSignalBlocker quiet(Field());
        Field()->clear();  // or the toolkit would change it
        selectNameFilter(filter);
        Field()->setText(name);
    }
    if (acceptMode() == AcceptSave && IsPictureFile(name) && WithExtension(name) != name)
        SetName(WithExtension(name.left(name.lastIndexOf(u'.'))));
}

QLineEdit* CFileDialogEx::Field() const {
    return findChild<QLineEdit*>(u"fileNameEdit"_s);
}

bool CFileDialogEx::GoesIntoMarkedFolder() const {
    // Typing a whole path marks all folders on its way, also those that the list does not show. Only a hand
    // in the list moves its current row.
    const QItemSelectionModel* rows = findChild<QListView*>(u"listView"_s)->selectionModel();
    const QFileInfo marked(selectedFiles().value(0));
    return marked.isDir() && marked.absolutePath() == directory().absolutePath() && !Field()->hasFocus() &&
           rows->isSelected(rows->currentIndex());
}

void CFileDialogEx::SetName(const QString& name) {
    if (auto* list = findChild<QListView*>(u"listView"_s)) list->clearSelection();
    Field()->setText(name);
}

QString CFileDialogEx::Named() const {
    QString name = Field()->text();
    if (name.contains(u'/')) return name;
    // The toolkit shortens a path to its last name while the field has no focus.
    for (const QString& marked : selectedFiles())
        if (QFileInfo(marked).fileName() == QFileInfo(name).fileName()) name = marked;
    return name;
}

bool CFileDialogEx::NamesFile() const {
    const QString name = Named();
    return !name.isEmpty() && !GoesIntoMarkedFolder() && !QFileInfo(PathOf(name)).isDir();
}

QString CFileDialogEx::PathOf(const QString& name) const {
    const bool isAtHome = name == u"~"_s || name.startsWith(u"~/"_s);
    return QDir::cleanPath(isAtHome ? QDir::homePath() + name.mid(1) : directory().absoluteFilePath(name));
}

void CFileDialogEx::MarkQuotedName(const QString& name) {
    auto* list = findChild<QListView*>(u"listView"_s);
    const auto* files = list ? qobject_cast<QFileSystemModel*>(list->model()) : nullptr;
    if (!name.contains(u'"') || !files) return;
    const QSignalBlocker quiet(Field());
    list->selectionModel()->select(files->index(PathOf(name)),
                                   QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    if (Field()->text() != name) Field()->setText(name);
    const auto choose = acceptMode() == AcceptSave ? QDialogButtonBox::Save : QDialogButtonBox::Open;
    findChild<QDialogButtonBox*>()->button(choose)->setEnabled(true);
}

void CFileDialogEx::AcceptQuotedName(const QString& name) {
    const QFileInfo file(PathOf(name));
    if (file.isDir()) {
        setDirectory(file.filePath());
        Field()->clear();
        return;
    }
    if (acceptMode() == AcceptOpen ? !file.exists() : !file.dir().exists()) {
        const QString missing = acceptMode() == AcceptOpen ? file.fileName() : file.path();
        QMessageBox::warning(this, windowTitle(), u"找不到 %1，请检查名称是否正确。"_s.arg(missing));
        return;
    }
    if (acceptMode() == AcceptSave && file.exists() &&
        QMessageBox::warning(this, windowTitle(), u"%1 已经存在。要替换它吗？"_s.arg(file.fileName()),
                             QMessageBox::Yes | QMessageBox::No, QMessageBox::No) != QMessageBox::Yes)
        return;
    Remember(file.filePath());
    QDialog::accept();
}

void CFileDialogEx::Remember(const QString& path) {
    m_path = path;
    setDirectory(QFileInfo(path).path());  // where the next dialog begins
}

void CFileDialogEx::accept() {
    QString named;
    if (!GoesIntoMarkedFolder()) {
        // What is named counts, not the rows of the list that are still marked.
        const bool isNew = acceptMode() == AcceptSave && NamesFile();
        const QString name = isNew ? WithExtension(Named()) : Named();
        if (name.contains(u'"')) return AcceptQuotedName(name);
        named = PathOf(name);
        Field()->setFocus();
        SetName(name);
    }
    QFileDialog::accept();
    if (result() == Accepted)
        Remember(selectedFiles().value(0));
    else if (directory().path() == named)
        Field()->clear();  // the next name is typed in this folder
}

QString CFileDialogEx::WithExtension(const QString& name) const {
    // A dialog that shows its rows without their patterns answers with what it shows.
    QStringList extensions;
    for (const QString& filter : nameFilters())
        if (extensions.isEmpty() && filter.startsWith(selectedNameFilter()))
            extensions = ExtensionsOf(filter);
    if (extensions.isEmpty() || extensions.contains(QFileInfo(name).suffix(), Qt::CaseInsensitive))
        return name;
    return name + u'.' +
           (extensions.contains(m_extension, Qt::CaseInsensitive) ? m_extension : extensions.first());
}

void CFileDialogEx::AddPanel(QWidget* panel) {
    auto* grid = qobject_cast<QGridLayout*>(layout());
    if (grid) grid->addWidget(panel, 0, grid->columnCount(), grid->rowCount(), 1);
}
