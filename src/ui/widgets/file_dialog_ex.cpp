#include "ui/widgets/file_dialog_ex.h"

#include <QFileIconProvider>
#include <QGridLayout>
#include <QHeaderView>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QTreeView>
#include <QUrl>

using namespace Qt::Literals::StringLiterals;

namespace {

// "png" of "PNG 图像 (*.png *.apng)".
QString ExtensionOf(const QString& filter) {
    static const QRegularExpression pattern(u"\\(\\*\\.(\\w+)"_s);
    return pattern.match(filter).captured(1);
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

    if (kind == Save) {
        const auto follow = [this](const QString& filter) { setDefaultSuffix(ExtensionOf(filter)); };
        connect(this, &QFileDialog::filterSelected, this, follow);
        follow(selectedNameFilter());
    }
}

QString CFileDialogEx::Path() const {
    return result() == Accepted ? selectedFiles().value(0) : QString();
}

int CFileDialogEx::FilterIndex() const {
    return static_cast<int>(nameFilters().indexOf(selectedNameFilter()));
}

void CFileDialogEx::SetFilterIndex(int row) {
    const QString filter = nameFilters().value(row);
    if (filter.isEmpty()) return;
    selectNameFilter(filter);
    if (acceptMode() == AcceptSave) setDefaultSuffix(ExtensionOf(filter));
}

void CFileDialogEx::AddPanel(QWidget* panel) {
    auto* grid = qobject_cast<QGridLayout*>(layout());
    if (grid) grid->addWidget(panel, 0, grid->columnCount(), grid->rowCount(), 1);
}
