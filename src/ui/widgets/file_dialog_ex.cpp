#include "ui/widgets/file_dialog_ex.h"

#include <QFileIconProvider>
#include <QGridLayout>
#include <QHeaderView>
#include <QLineEdit>
#include <QListView>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QTreeView>
#include <QUrl>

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

    QList<QUrl> places;
    for (const auto place : {QStandardPaths::HomeLocation, QStandardPaths::DesktopLocation,
                             QStandardPaths::PicturesLocation, QStandardPaths::DocumentsLocation}) {
        const QUrl url = QUrl::fromLocalFile(QStandardPaths::writableLocation(place));
        if (QDir(url.toLocalFile()).exists() && !places.contains(url)) places += url;
    }
    places += QUrl::fromLocalFile(u"/"_s);
    setSidebarUrls(places);
}

QString CFileDialogEx::Path() const {
    return result() == Accepted ? selectedFiles().value(0) : QString();
}

int CFileDialogEx::FilterIndex() const {
    return static_cast<int>(nameFilters().indexOf(selectedNameFilter()));
}

void CFileDialogEx::SetFilterIndex(int row) {
    const QString filter = nameFilters().value(row);
    if (!filter.isEmpty()) selectNameFilter(filter);
}

void CFileDialogEx::accept() {
    if (acceptMode() == AcceptSave) CompleteName();
    QFileDialog::accept();
}

void CFileDialogEx::CompleteName() {
    auto* field = findChild<QLineEdit*>(u"fileNameEdit"_s);
    if (!field || field->text().isEmpty() || QFileInfo(selectedFiles().value(0)).isDir()) return;
    // A dialog that shows its rows without their patterns answers with what it shows.
    QStringList extensions;
    for (const QString& filter : nameFilters())
        if (extensions.isEmpty() && filter.startsWith(selectedNameFilter()))
            extensions = ExtensionsOf(filter);

    QString name = field->text();
    if (!extensions.isEmpty() && !extensions.contains(QFileInfo(name).suffix(), Qt::CaseInsensitive))
        name +=
            u'.' + (extensions.contains(m_extension, Qt::CaseInsensitive) ? m_extension : extensions.first());
    // What stands in the field counts, not a row of the list that is still marked.
    if (auto* list = findChild<QListView*>(u"listView"_s)) list->clearSelection();
    field->setFocus();
    field->setText(name);
}

void CFileDialogEx::AddPanel(QWidget* panel) {
    auto* grid = qobject_cast<QGridLayout*>(layout());
    if (grid) grid->addWidget(panel, 0, grid->columnCount(), grid->rowCount(), 1);
}
