/*
 * Adds a panel to the file dialog that follows the selection. Follow clears the old facts, shows
 * at once what the file system knows, and starts a short pause. When that runs out, PreviewReader
 * loads a reduced picture on a worker thread and hands it back to the dialog's thread, where
 * ShowPicture fills in the rest. A result counts only while its path still equals m_path.
 */
#include "ui/file/file_open_dialog.h"

#include <QDateTime>
#include <QFileInfo>
#include <QFormLayout>
#include <QLabel>
#include <QListView>
#include <QLocale>
#include <QVBoxLayout>

#include "core/base/work.h"
#include "core/base/workers.h"
#include "core/file/file_types.h"
#include "ui/look/style.h"
#include "ui/widgets/picture_view.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kPreviewSide = 120;
constexpr int kPanelWidth = 224;
constexpr int kPause = 200;  // milliseconds of rest on a file before it is read

const QString kNothingYet = u"... ..."_s;

QString SizeText(qint64 bytes) {
    if (bytes < 1024) return u"%1 Byte"_s.arg(bytes);
    // Whole kilobytes, rounded down, with English grouping: 1500000 bytes become "1,464 Kb".
    return QLocale(QLocale::English).toString(bytes / 1024) + u" Kb"_s;
}

// Not every file system knows every time, such as that of creation; an invalid one shows the
// placeholder.
QString TimeText(const QDateTime& time, const QString& format) {
    return time.isValid() ? time.toString(format) : kNothingYet;
}

}  // namespace

// Reads one file after the other on a thread of its own. A file is given up when the user moves on. The
// reader outlives the dialog until its thread has noticed.
class PreviewReader : public QObject {
    Q_OBJECT

  public:
    // Called by the dialog alone.
    static void Ask(const std::shared_ptr<PreviewReader>& reader, const QString& path) {
        // One file is read at a time. While that lasts, a new path waits in m_wanted and replaces
        // one that waited before; the end of the running read starts it.
        reader->m_wanted = path;
        if (!reader->m_work) Start(reader);
    }

    void GiveUp() {
        m_wanted.clear();
        // The work is only told to stop, not destroyed, because the thread still uses it. The
        // callback in Start clears it.
        if (m_work) m_work->GiveUp();
    }

  signals:
    void Read(const QString& path, const std::shared_ptr<LoadedPicture>& loaded);

  private:
    static void Start(const std::shared_ptr<PreviewReader>& reader) {
        reader->m_work = std::make_unique<Work>();
        // Emptied here, so that a path found in m_wanted after the read is a newer wish.
        const QString path = std::exchange(reader->m_wanted, QString());
        // The captured shared pointer keeps the reader alive, and with it the Work behind the raw
        // pointer, since m_work is reset only in the callback below.
        Workers::Common().Start([reader, path, work = reader->m_work.get()] {
            Result<LoadedPicture> loaded = Status();
            (void)work->Run([&] { loaded = LoadReducedPicture(path, QSize(kPreviewSide, kPreviewSide)); });
            // A failed read is reported too, as a null pointer: the callback must run in any case
            // to clear m_work and start the waiting file.
            auto result = loaded ? std::make_shared<LoadedPicture>(*loaded) : nullptr;
            // Runs on the thread the reader lives in, so that m_wanted and m_work are touched by
            // that thread alone and need no lock.
            QMetaObject::invokeMethod(reader.get(), [reader, path, result] {
                reader->m_work.reset();
                emit reader->Read(path, result);
                if (!reader->m_wanted.isEmpty()) Start(reader);
            });
        });
    }

    QString m_wanted;
    std::unique_ptr<Work> m_work;  // while a file is read
};

// The last reference to the reader may be dropped on the worker thread. deleteLater leaves the
// deletion to the reader's own thread.
CFileOpenDlg::CFileOpenDlg(QWidget* parent, const QString& profileNote)
    : CFileDialogEx(Open, u"Select Image"_s, OpenFilters(), parent),
      m_wndPreview(new PictureView),
      m_reader(new PreviewReader, [](PreviewReader* reader) { reader->deleteLater(); }) {
    setOption(HideNameFilterDetails);
    resize(980, 560);

    m_wndPreview->setFixedSize(kPreviewSide + 2, kPreviewSide + 2);
    m_wndPreview->SetEnlarges(true);
    auto* panel = new QWidget;
    panel->setFixedWidth(kPanelWidth);  // whatever is known of a file, the list keeps its place
    auto* column = new QVBoxLayout(panel);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(new QLabel(u"文件状态:"_s));
    column->addWidget(m_wndPreview, 0, Qt::AlignHCenter);
    auto* facts = new QFormLayout;
    const auto fact = [facts](const QString& label) {
        auto* value = new QLabel(kNothingYet);
        facts->addRow(label, value);
        return value;
    };
    m_width = fact(u"图形宽:"_s);
    m_height = fact(u"图形高:"_s);
    m_depth = fact(u"图色位:"_s);
    m_size = fact(u"图大小:"_s);
    m_created = fact(u"创建时间:"_s);
    m_modified = fact(u"修改时间:"_s);
    m_accessed = fact(u"访问时间:"_s);
    m_attributes = fact(u"属性:"_s);
    column->addLayout(facts);
    m_profile = new QLabel(profileNote);
    m_profile->setWordWrap(true);
    m_profile->hide();
    column->addSpacing(house::kGap);
    column->addWidget(m_profile);
    column->addStretch();
    AddPanel(panel);

    m_pause.setSingleShot(true);
    m_pause.setInterval(kPause);
    // Also tells of the file whose name is being typed.
    if (const auto* list = findChild<QListView*>(u"listView"_s))
        connect(list->selectionModel(), &QItemSelectionModel::selectionChanged, this,
                [this] { Follow(selectedFiles().value(0)); });
    connect(&m_pause, &QTimer::timeout, this, [this] { PreviewReader::Ask(m_reader, m_path); });
    connect(m_reader.get(), &PreviewReader::Read, this,
            [this](const QString& path, const std::shared_ptr<LoadedPicture>& loaded) {
                // The user may have moved on during the read; a late picture must not appear
                // beside the facts of another file.
                if (path == m_path && loaded) ShowPicture(*loaded);
            });
}

CFileOpenDlg::~CFileOpenDlg() {
    m_reader->GiveUp();
}

void CFileOpenDlg::Follow(const QString& path) {
    const bool isFile = QFileInfo(path).isFile();
    // A repeated report of the same file must not throw away its preview. Folders and unfinished
    // names go on, with an empty m_path, so that the panel is cleared.
    if (isFile && path == m_path) return;
    m_path = isFile ? path : QString();
    m_reader->GiveUp();
    m_wndPreview->SetPicture({});
    for (QLabel* label : {m_width, m_height, m_depth}) label->setText(kNothingYet);
    m_profile->hide();
    ShowFile(path);
    // Starting a running timer begins its time anew, so files passed in quick steps are not read.
    if (isFile && IsPictureFile(path))
        m_pause.start();
    else
        m_pause.stop();
}

void CFileOpenDlg::ShowFile(const QString& path) {
    const QFileInfo file(path);
    const QString moment = u"yyyy年MM月dd日 HH:mm:ss"_s;
    m_size->setText(file.isFile() ? SizeText(file.size()) : kNothingYet);
    m_created->setText(TimeText(file.birthTime(), moment));
    m_modified->setText(TimeText(file.lastModified(), moment));
    m_accessed->setText(TimeText(file.lastRead(), u"yyyy年MM月dd日"_s));
    QStringList attributes;
    // A missing file counts as not writable too, hence the question whether it exists.
    if (file.exists() && !file.isWritable()) attributes << u"只读"_s;
    if (file.isHidden()) attributes << u"隐藏"_s;
    m_attributes->setText(attributes.join(u' '));
}

void CFileOpenDlg::ShowPicture(const LoadedPicture& loaded) {
    m_wndPreview->SetPicture(loaded.picture);
    // The size in the file, as the loaded picture itself is reduced for the preview.
    m_width->setText(QString::number(loaded.fileSize.width()));
    m_height->setText(QString::number(loaded.fileSize.height()));
    m_depth->setText(u"%1 Bits"_s.arg(loaded.bitsPerPixel));
    m_profile->setVisible(!loaded.iccProfile.isEmpty() && !m_profile->text().isEmpty());
}

std::optional<QString> AskPictureToOpen(QWidget* parent, const QString& profileNote) {
    CFileOpenDlg dialog(parent, profileNote);
    if (dialog.exec() != QDialog::Accepted) return {};
    return dialog.Path();
}

#include "file_open_dialog.moc"
