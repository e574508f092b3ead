/*
 * Turns a picture and its slices into an HTML table with one PNG file for each cell. The
 * constructor settles the whole layout, cells and file names alike, and the other methods only
 * read it, so the names in the page and on the disk agree. ExportHtml makes the folder, saves the
 * cells and then writes what WriteHtmlPage returns. Texts are escaped where they enter the page,
 * and ToGbk converts the finished page as a whole.
 */
#include "core/document/slice_html.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>
#include <QSet>
#include <QUrl>
#include <algorithm>
#include <set>

#include "core/base/encoding.h"
#include "core/base/safe_file.h"
#include "core/base/work.h"
#include "core/file/save_picture.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// At up to 4 bytes a character in UTF-8 this makes 240, which leaves 15 for the cell's number,
// added underscores and the ending.
constexpr int kLongestName = 60;  // characters; a file name has 255 bytes

QString Escaped(const QString& text) {
    // toHtmlEscaped leaves the single quote alone, hence the extra step.
    return text.toHtmlEscaped().replace(u'\'', u"&#39;"_s);
}

// Inside a script's quotes inside an attribute: the browser undoes the page's escapes before the script's.
QString ScriptEscaped(QString text) {
    // Backslashes are doubled first, or those added before quotes would be doubled as well. So
    // it's becomes it\'s and then it\&#39;s, which the browser turns back into it\'s for the
    // script. Line breaks become spaces, since a quoted script text can't run over a line's end.
    return Escaped(
        text.replace(u'\\', u"\\\\"_s).replace(u'\'', u"\\'"_s).replace(u'\n', u' ').replace(u'\r', u' '));
}

// The last part of a name that may be a path, without what some system forbids in a file's name.
QString FileStem(const QString& name) {
    // Greedy, so it takes everything up to the last slash of either kind: "art/..a:b" leaves
    // "..a:b", and the second pattern makes that "ab". The result may be empty; the cell's number
    // then makes the name.
    static const QRegularExpression folders(uR"(^.*[/\\])"_s, QRegularExpression::DotMatchesEverythingOption);
    static const QRegularExpression forbidden(uR"([\x00-\x1f:*?"<>|]|^\.+)"_s);
    // Cut by whole characters and not by UTF-16 units, so that no surrogate pair is split.
    const QList<uint> letters = QString(name).remove(folders).remove(forbidden).toUcs4().mid(0, kLongestName);
    QString stem;
    for (const uint letter : letters) stem += QStringView(QChar::fromUcs4(letter));
    return stem;
}

QString LinkBlock(const CSliceRecord& slice) {
    // One call of arg fills all places at once, so a "%1" in the user's text stays as it is.
    // Without an address the link goes to "#", which lets a slice with a status text alone still
    // have one.
    return u"<a href=\"%1\" target=\"%2\"\nonmouseover=\"window.status='%3';  return true;\"\n"
           u"onmouseout=\"window.status='';  return true;\">\n"_s.arg(
               slice.url.isEmpty() ? u"#"_s : Escaped(slice.url), Escaped(slice.target),
               ScriptEscaped(slice.text));
}

QByteArray ToGbk(const QString& text) {
    QByteArray bytes;
    // Converted one by one, so that a character GBK lacks doesn't affect its neighbours.
    for (const uint letter : text.toUcs4()) {
        if (letter < 0x80) {
            bytes += static_cast<char>(letter);
            continue;
        }
        const QByteArray code =
            ConvertEncoding(QStringView(QChar::fromUcs4(letter)).toUtf8(), "UTF-8", "GBK");
        // Anything but two bytes, or a question mark in front, counts as lacking. U+1F600 is then
        // written as &#128512;.
        const bool isThere = code.size() == 2 && code[0] != '?';
        bytes += isThere ? code : "&#" + QByteArray::number(letter) + ';';
    }
    return bytes;
}

QDir FolderBeside(const QString& page) {
    return QFileInfo(page).dir().filePath(SliceHtml::kFolder);
}

}  // namespace

SliceHtml::SliceHtml(const CSliceSet& set, const QImage& picture, const QString& title, int tableNumber)
    : m_picture(picture), m_title(title), m_tableNumber(tableNumber) {
    // The picture's own borders are always edges, and equal edges count once. A slice of 30 x 40
    // at (20, 10) in a picture of 100 x 80 gives columns at 0, 20, 50, 100 and rows at 0, 10, 50,
    // 80, so nine cells. A null picture gives none.
    std::set<int> xs{0, picture.width()}, ys{0, picture.height()};
    for (const CSliceRecord& slice : set.slices) {
        const QRect rect = slice.rect & picture.rect();
        if (rect.isEmpty()) continue;
        // Left plus width, because QRect::right() is one pixel less.
        xs.insert({rect.left(), rect.left() + rect.width()});
        ys.insert({rect.top(), rect.top() + rect.height()});
    }
    m_columns = static_cast<int>(xs.size()) - 1;
    QSet<QString> taken;  // "a1" in cell 1 and "a" in cell 11 are two files
    for (auto y = ys.begin(); std::next(y) != ys.end(); ++y)
        for (auto x = xs.begin(); std::next(x) != xs.end(); ++x) {
            Cell cell{QRect(*x, *y, *std::next(x) - *x, *std::next(y) - *y)};
            // No slice edge runs through a cell, so its first pixel speaks for all of it.
            if (const int index = set.IndexAt(cell.rect.topLeft()); index >= 0)
                cell.slice = set.slices[index];
            // Compared in lower case, because some file systems don't tell the cases apart. The
            // second of two names "a11" becomes "a11_".
            QString name = FileStem(cell.slice.name) + QString::number(m_cells.size());
            while (taken.contains(name.toLower())) name += u'_';
            taken.insert(name.toLower());
            cell.file = name + u".png"_s;
            m_cells.push_back(cell);
        }
}

QByteArray SliceHtml::WriteHtmlPage() const {
    QString page = u"<HTML>\n<head>\n<CENTER>\n<title>"_s + Escaped(m_title) + u"</title>\n"_s;
    page +=
        u"<meta http-equiv=\"Content-Type\" content=\"text/html; charset=gb2312\">\n</head>\n"
        u"<body bgcolor=\"#FFFFFF\" leftmargin=\"0\" topmargin=\"0\" marginwidth=\"0\" marginheight=\"0\">\n"
        u"<table id=\"__%1\" width=\"%2\" height=\"%3\" border=\"0\" cellpadding=\"0\" cellspacing=\"0\">\n"_s
            .arg(m_tableNumber)
            .arg(m_picture.width())
            .arg(m_picture.height());
    for (size_t i = 0; i < m_cells.size(); ++i) {
        const Cell& cell = m_cells[i];
        // A target or an alt text alone makes no link.
        const bool isLink = !cell.slice.url.isEmpty() || !cell.slice.text.isEmpty();
        // Filled in one call as well: an encoded name holds signs such as "%20", which a further
        // arg would take for a place.
        const QString image = u"<img src=\"%1/%2\" width=\"%3\" height=\"%4\" border=\"0\" alt=\"%5\">"_s.arg(
            kFolder, QString::fromLatin1(QUrl::toPercentEncoding(cell.file)),
            QString::number(cell.rect.width()), QString::number(cell.rect.height()), Escaped(cell.slice.alt));
        // Cells lie row by row, so with three columns cell 3 opens the second row and cell 5
        // closes it.
        if (i % m_columns == 0) page += u"<tr>\n"_s;
        page += u"<td>\n"_s + (isLink ? LinkBlock(cell.slice) + image + u"</a>"_s : image) + u"</td>\n"_s;
        if ((i + 1) % m_columns == 0) page += u"</tr>\n"_s;
    }
    return ToGbk(page + u"</table>\n</body>\n</html>\n"_s);
}

bool SliceHtml::ReplacesPictures(const QString& path) const {
    const QDir folder = FolderBeside(path);
    return std::ranges::any_of(m_cells, [&](const Cell& cell) { return folder.exists(cell.file); });
}

Status SliceHtml::ExportHtml(const QString& path) const {
    const QDir folder = FolderBeside(path);
    // mkdir makes one level only; the page's own folder must exist.
    if (!folder.exists() && !QDir().mkdir(folder.path()))
        return Status::Failed(u"无法建立文件夹 "_s + folder.path());
    WorkPass pass(static_cast<int>(m_cells.size()));
    for (const Cell& cell : m_cells) {
        const QImage part = CopyRect(m_picture, cell.rect);
        const QString file = folder.filePath(cell.file);
        const Status saved = part.isNull() ? Status::NoMemory() : SavePicture(part, file, {SaveFormat::Png});
        // The first failure ends the export. Pictures saved until then stay, and the page is not
        // written.
        if (!saved) return Status::Failed(u"无法写入 %1\n\n%2"_s.arg(file, saved.Reason()));
        pass.Advance();
    }
    return WriteSafely(path, WriteHtmlPage());
}
