/*
 * Asks for a name, a format and the format's options, then writes the picture. Two tables tie
 * formats to filter texts and endings; whether the picture is CMYK decides which table is used.
 * FileSaveAsDlg keeps the filter, the typed ending and the profile box in step. AskAndSave runs
 * it, then the option dialog, then the saving behind a progress window, and puts the path into the
 * request only on success.
 */
#include "ui/file/file_save_dialog.h"

#include <QCheckBox>
#include <QFileInfo>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QMessageBox>
#include <span>

#include "core/file/file_types.h"
#include "ui/file/save_options_dialogs.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/progress_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// The position of a row counts: Filters lists the rows in table order, and RowOfEnding returns an
// index that is passed on to SetFilterIndex.
struct SaveRow {
    SaveFormat format;
    // ChosenRow finds a row by this text, so no name may be the beginning of a later one in the
    // same table.
    QString name;
    QStringList extensions;  // the first is given to names without one
};

const SaveRow kRgbRows[] = {
    {SaveFormat::Bmp, u"Bitmap文件(WINDOWS/OS2)"_s, {u"bmp"_s, u"dib"_s}},
    {SaveFormat::Jpeg, u"jpeg(独立JPEG小组)文件(jpg)"_s, {u"jpeg"_s, u"jpg"_s, u"jif"_s, u"jpe"_s}},
    {SaveFormat::Tiff, u"标签图像文件格式位图(tif)"_s, {u"tif"_s, u"tiff"_s}},
    {SaveFormat::Png, u"便携网络图形位图(png)"_s, {u"png"_s}},
    {SaveFormat::Ico, u"ICO文件"_s, {u"ico"_s}},
    {SaveFormat::Exr, u"EXR文件"_s, {u"exr"_s}},
    {SaveFormat::Hdr, u"HDR文件"_s, {u"hdr"_s}},
    {SaveFormat::J2k, u"JPEG2000文件(j2k)"_s, {u"j2k"_s}},
    {SaveFormat::Jp2, u"JPEG2000文件(jp2)"_s, {u"jp2"_s}},
    {SaveFormat::Pnm, u"可移植的位图(pnm)"_s, {u"pnm"_s}},
    {SaveFormat::Tga, u"TruevisionTarga文件(TGA)"_s, {u"tga"_s}},
};

const SaveRow kCmykRows[] = {
    {SaveFormat::Tiff, u"标签图像文件格式(TIFF)位图"_s, {u"tif"_s, u"tiff"_s}},
    {SaveFormat::Jpeg, u"jpeg(独立JPEG小组)文件"_s, {u"jpg"_s, u"jpeg"_s, u"jif"_s, u"jpe"_s}},
};

std::span<const SaveRow> KindsFor(bool isCmyk) {
    return isCmyk ? std::span<const SaveRow>(kCmykRows) : std::span<const SaveRow>(kRgbRows);
}

QStringList Filters(bool isCmyk) {
    QStringList filters;
    // The TIFF row, for one, ends in "(*.tif *.tiff)", the form in which QFileDialog reads
    // patterns.
    for (const SaveRow& row : KindsFor(isCmyk))
        filters << row.name + u" (*."_s + row.extensions.join(u" *."_s) + u')';
    return filters;
}

// The row that a name's ending belongs to; -1 for none.
int RowOfEnding(const QString& name, bool isCmyk) {
    const std::span<const SaveRow> rows = KindsFor(isCmyk);
    // Only what follows the last dot counts, in either case: "a.jpg.PNG" gives row 3 of the RGB
    // table. A name without an ending matches no row.
    for (size_t i = 0; i < rows.size(); ++i)
        if (rows[i].extensions.contains(QFileInfo(name).suffix(), Qt::CaseInsensitive)) return int(i);
    return -1;
}

// The dialog shows the names without their patterns, and answers with what it shows.
const SaveRow& ChosenRow(const QFileDialog& dialog, bool isCmyk) {
    const std::span<const SaveRow> rows = KindsFor(isCmyk);
    for (const SaveRow& row : rows)
        if (dialog.selectedNameFilter().startsWith(row.name)) return row;
    // A filter text that fits no row falls back on the first: BMP, or TIFF for CMYK.
    return rows.front();
}

// Runs the option dialog of a format that has one. False when it is cancelled.
bool AskOptions(QWidget* parent, const SaveRequest& request, SaveOptions& options) {
    // The dialogs come in as temporaries that live until the call is over. The options keep their
    // defaults unless the dialog is accepted.
    const auto ask = [](auto&& dialog, auto& chosen) {
        if (dialog.exec() != QDialog::Accepted) return false;
        chosen = dialog.Options();
        return true;
    };
    switch (options.format) {
        case SaveFormat::Bmp:
            return ask(CFileSaveAsBmpDlg(request.picture, parent), options.bmp);
        case SaveFormat::Jpeg:
            return ask(CFileSaveAsJpegDlg(request.picture, parent), options.jpeg);
        case SaveFormat::Tiff:
            return ask(CFileSaveAsTiffDlg(request.picture, request.isCmyk, parent), options.tiff);
        case SaveFormat::Png:
            return ask(CFileSaveAsPngDlg(parent), options.png);
        // Formats without a dialog go on with the default options.
        default:
            return true;
    }
}

QWidget* StorageOptions(QCheckBox* embed, bool isCmyk) {
    // Makes boxes that only show a state: they are disabled, and their tooltip says that they do
    // not affect the file.
    const auto unread = [](const QString& text, bool checked) {
        auto* box = new QCheckBox(text);
        box->setChecked(checked);
        box->setEnabled(false);
        box->setToolTip(u"此项对保存的文件没有作用"_s);
        return box;
    };
    auto* group = new QGroupBox(u"存储选项"_s);
    auto* row = new QHBoxLayout(group);
    row->addWidget(new QLabel(u"颜色:"_s));
    row->addWidget(embed);
    row->addWidget(unread(u"使用校样设置:工作中的CMYK"_s, isCmyk));
    row->addStretch();
    row->addWidget(new QLabel(u"图像存储:"_s));
    row->addWidget(unread(u"作为副本"_s, false));
    return group;
}

}  // namespace

// m_wantsProfile holds the user's wish apart from what the box shows. It begins as true when the
// picture came with an RGB profile.
FileSaveAsDlg::FileSaveAsDlg(const SaveRequest& request, QWidget* parent)
    : CFileDialogEx(Save, u"保存对话框"_s, Filters(request.isCmyk), parent),
      m_size(request.picture.size()),
      m_isCmyk(request.isCmyk),
      m_converts(request.colors.m_nRgbPolicy == kPolicyConvertToWorking),
      m_embed(new QCheckBox(u"嵌入ICC配置文件"_s)),
      m_wantsProfile(ReadProfileColorSpace(request.embeddedProfile) == u"RGB"_s) {
    setOption(HideNameFilterDetails);
    if (auto* grid = qobject_cast<QGridLayout*>(layout()))
        grid->addWidget(StorageOptions(m_embed, m_isCmyk), grid->rowCount(), 0, 1, -1);
    // `clicked` comes from the user alone. `toggled` would also answer to setChecked in
    // UpdateCmykOptions and overwrite the wish.
    connect(m_embed, &QCheckBox::clicked, this, [this](bool wanted) { m_wantsProfile = wanted; });
    connect(this, &QFileDialog::filterSelected, this, &FileSaveAsDlg::UpdateCmykOptions);

    const QFileInfo file(request.path);
    PreferExtension(file.suffix());  // a picture that is saved again keeps it
    // Only RGB pictures take the filter from their old ending.
    if (!m_isCmyk) SetFilterIndex(RowOfEnding(request.path, m_isCmyk));
    if (!request.path.isEmpty()) {
        setDirectory(file.absolutePath());
        // Without its own ending, "a.jpg.png" would be saved as the JPEG "a.jpg".
        QString name = file.completeBaseName();
        if (IsPictureFile(name)) name = file.fileName();
        // A folder of that name would be opened.
        selectFile(QFileInfo(file.dir(), name).isDir() ? WithExtension(name) : name);
    }
    UpdateCmykOptions();
}

SaveFormat FileSaveAsDlg::Format() const {
    return ChosenRow(*this, m_isCmyk).format;
}

bool FileSaveAsDlg::EmbedsProfile() const {
    return m_embed->isChecked();
}

// Inks and converted colours mean nothing without their profile, so that a file that can hold one gets it.
void FileSaveAsDlg::UpdateCmykOptions() {
    const bool canHold = m_isCmyk ? Format() == SaveFormat::Tiff : HoldsProfile(Format());
    // A format that cannot hold the profile shows the box off and locked; one that must have it
    // shows it on and locked. Otherwise the box is free and shows the wish, which survives a
    // detour through another format. CMYK as TIFF is thus locked on, CMYK as JPEG locked off.
    const bool must = m_isCmyk || m_converts;
    m_embed->setEnabled(canHold && !must);
    m_embed->setChecked(canHold && (must || m_wantsProfile));
    m_embed->setToolTip(!canHold ? u"这种格式不嵌入配置文件"_s
                        : must   ? u"转换过的颜色总是带上它的配置文件"_s
                                 : QString());
}

void FileSaveAsDlg::FollowTypedEnding() {
    // The typed ending wins over the filter: "a.tif" typed under the PNG filter switches to TIFF.
    // An ending that is unknown, or belongs to the current format, changes nothing.
    const int row = RowOfEnding(findChild<QLineEdit*>(u"fileNameEdit"_s)->text(), m_isCmyk);
    if (row < 0 || KindsFor(m_isCmyk)[row].format == Format()) return;
    SetFilterIndex(row);
    // Done by hand, as filterSelected tells of choices the user makes in the list.
    UpdateCmykOptions();
}

void FileSaveAsDlg::accept() {
    if (NamesFile()) {
        // Has to come before the size check, which depends on the format. A picture too large for
        // it leaves the dialog open, so that another format can be chosen.
        FollowTypedEnding();
        if (const Status status = CheckSaveSize(m_size, Format()); !status) {
            QMessageBox::information(this, windowTitle(), status.Reason());
            return;
        }
    }
    CFileDialogEx::accept();
}

SaveResult AskAndSave(QWidget* parent, SaveRequest& request) {
    FileSaveAsDlg dialog(request, parent);
    if (dialog.exec() != QDialog::Accepted) return SaveResult::Cancelled;
    SaveOptions options;
    options.format = dialog.Format();
    // The file dialog is already closed here; cancelling the options gives up the whole save.
    if (!AskOptions(parent, request, options)) return SaveResult::Cancelled;

    const SaveColors colors{request.colors, request.embeddedProfile, request.isCmyk, dialog.EmbedsProfile()};
    const QString path = dialog.Path();
    Result<QString> saved = Status();
    {
        // The block ends the progress window before a message is shown.
        CProgressDlg progress(parent, u"正在保存…"_s);
        progress.Run([&] { saved = SavePictureInColors(request.picture, path, options, colors); });
    }
    if (!saved) {
        QMessageBox::warning(parent, u"保存"_s, saved.Reason());
        return SaveResult::Failed;
    }
    // A save that succeeded may still bring a remark for the user.
    if (!saved->isEmpty()) QMessageBox::information(parent, u"保存"_s, *saved);
    request.path = path;
    return SaveResult::Saved;
}
