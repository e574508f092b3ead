#include "core/base/ini_file.h"

#include <QFileInfo>
#include <algorithm>
#include <climits>

#include "core/base/encoding.h"
#include "core/base/safe_file.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr qint64 kLargestFile = 16 << 20;

// The lines as they stand in the file. Only those that change are ever encoded again.
struct Lines {
    QList<QByteArray> bytes;
    bool isUtf8 = false;

    // GB18030 writes every character of GBK in the same two bytes, and has room for all others.
    QString Text(qsizetype i) const {
        return QString::fromUtf8(isUtf8 ? bytes[i] : ConvertEncoding(bytes[i], "GB18030", "UTF-8"));
    }
    QByteArray Encoded(const QString& text) const {
        return isUtf8 ? text.toUtf8() : ConvertEncoding(text.toUtf8(), "UTF-8", "GB18030");
    }
};

// Two bytes of GBK can pass for a Latin or Greek letter of UTF-8, hardly ever for a Chinese one.
bool IsUtf8(const QByteArray& bytes) {
    const QString text = QString::fromUtf8(bytes);
    return !text.contains(QChar::ReplacementCharacter) &&
           std::any_of(text.begin(), text.end(), [](QChar letter) { return letter.unicode() >= 0x800; });
}

Result<Lines> Read(const QString& path) {
    Lines lines;
    if (!path.isEmpty() && !QFileInfo::exists(path)) return lines;
    Result<QByteArray> bytes = ReadWhole(path, kLargestFile);
    if (!bytes) return bytes.GetStatus();
    const bool marked = bytes->startsWith("\xef\xbb\xbf");
    if (marked) bytes->remove(0, 3);
    lines.isUtf8 = marked || IsUtf8(*bytes);
    lines.bytes = bytes->split('\n');
    if (lines.bytes.last().isEmpty()) lines.bytes.removeLast();
    for (QByteArray& line : lines.bytes)
        if (line.endsWith('\r')) line.chop(1);
    return lines;
}

QStringView Trim(QStringView text) {
    const auto isBlank = [](QChar letter) { return letter == u' ' || (letter >= u'\t' && letter <= u'\r'); };
    while (!text.isEmpty() && isBlank(text.front())) text = text.mid(1);
    while (!text.isEmpty() && isBlank(text.back())) text.chop(1);
    return text;
}

// Where a key stands, or where it would.
struct Place {
    qsizetype line = -1;        // of the key; -1 when the section has none
    qsizetype sectionEnd = -1;  // -1 when there is no such section
    QString value;
};

// Only the first section of a name counts, and in it the first line with the key.
Place Find(const Lines& lines, const QString& section, const QString& key) {
    Place place;
    bool inside = false;
    for (qsizetype i = 0; i < lines.bytes.size(); ++i) {
        // Of other sections only the headers are worth decoding.
        if (!inside && !lines.bytes[i].trimmed().startsWith('[')) continue;
        const QString line = lines.Text(i);
        const QStringView text = Trim(line);
        if (text.startsWith(u'[')) {
            if (inside) {
                place.sectionEnd = i;
                return place;
            }
            const qsizetype close = text.indexOf(u']');
            inside = Trim(close < 0 ? QStringView() : text.mid(1, close - 1)) == section;
            continue;
        }
        const qsizetype sign = text.indexOf(u'=');
        if (sign < 0 || place.line >= 0 || Trim(text.left(sign)) != key) continue;
        place.line = i;
        place.value = Trim(text.mid(sign + 1)).toString();
    }
    if (inside) place.sectionEnd = lines.bytes.size();
    return place;
}

}  // namespace

QString CIniFile::GetString(const QString& section, const QString& key, const QString& defaultValue) const {
    const Result<Lines> lines = Read(m_strFilePath);
    if (!lines) return defaultValue;
    const Place place = Find(*lines, section, key);
    return place.line < 0 ? defaultValue : place.value;
}

int CIniFile::GetInt(const QString& section, const QString& key, int defaultValue) const {
    const QString text = GetString(section, key, QString::number(defaultValue));
    const bool negative = text.startsWith(u'-');
    qint64 number = 0;
    for (qsizetype i = negative || text.startsWith(u'+') ? 1 : 0; i < text.size(); ++i) {
        if (text[i] < u'0' || text[i] > u'9') break;
        number = std::min<qint64>(number * 10 + (text[i].unicode() - u'0'), INT_MAX);
    }
    return static_cast<int>(negative ? -number : number);
}

Status CIniFile::WriteString(const QString& section, const QString& key, const QString& value) const {
    return Write({{section, key, value}});
}

Status CIniFile::WriteInt(const QString& section, const QString& key, int value) const {
    return WriteString(section, key, QString::number(value));
}

Status CIniFile::Write(const QList<Entry>& entries) const {
    Result<Lines> lines = Read(m_strFilePath);
    if (!lines) return lines.GetStatus();  // what can't be read is not replaced
    for (const Entry& entry : entries) {
        const Place place = Find(*lines, entry.section, entry.key);
        QString text = entry.key + u'=' + entry.value;
        // A line break would begin an entry of its own.
        text.replace(u'\r', u' ').replace(u'\n', u' ');
        const QByteArray line = lines->Encoded(text);
        if (place.line >= 0) {
            lines->bytes[place.line] = line;
        } else if (place.sectionEnd >= 0) {
            lines->bytes.insert(place.sectionEnd, line);
        } else {
            lines->bytes << lines->Encoded(u'[' + entry.section + u']') << line;
        }
    }
    QByteArray bytes;
    for (const QByteArray& line : lines->bytes) bytes += line + "\r\n";
    return WriteSafely(m_strFilePath, bytes);
}
