/*
 * Turns RGB colours into ink amounts with 256 mapped tables, or by formula if even one table is
 * unusable. The tables are opened on first use and then shared by all who ask OfThisProgram.
 */
#include "core/color/pun_color.h"

#include <QFile>
#include <algorithm>

#include "core/base/folders.h"
#include "core/picture/picture.h"

using namespace Qt::Literals::StringLiterals;

// Takes values from 0 to 255. For 200, 150, 100 the lightest is 200, which gives cyan 0, magenta
// 50, yellow 100 and black 55.
InkAmounts InksWithFullBlack(int r, int g, int b) {
    const int light = std::max({r, g, b});
    const auto ink = [](int value) { return static_cast<uint8_t>(value); };
    return {ink(light - r), ink(light - g), ink(light - b), ink(255 - light)};
}

PunColorTables::PunColorTables(const QString& folder) {
    QStringList bad;
    for (int red = 0; red < 256; ++red) {
        auto file = std::make_unique<QFile>(folder + u'/' + QString::number(red) + u".pun"_s);
        const bool whole = file->open(QFile::ReadOnly) && file->size() >= kFileSize;
        m_tables[red] = whole ? file->map(0, kFileSize) : nullptr;
        if (!m_tables[red]) bad << file->fileName();
        file->close();  // the mapping stays as long as the object
        m_files.push_back(std::move(file));
    }
    if (bad.isEmpty()) return;
    // Destroying a QFile ends its mapping, so the pointers are cleared along with the files; At
    // then sees null and uses the formula.
    m_tables.fill(nullptr);
    m_files.clear();
    QString names = bad.mid(0, 3).join(u'\n');
    if (bad.size() > 3) names += u"\n…"_s;
    m_status = Status::Failed(
        u"%1 个颜色表文件缺失或不完整，CMYK 油墨量改用公式计算：\n%2"_s.arg(bad.size()).arg(names));
}

PunColorTables::~PunColorTables() = default;

const PunColorTables& PunColorTables::OfThisProgram() {
    static const PunColorTables tables(DataPath(u"puncolor"_s));
    return tables;
}

// The old alpha is ignored and overwritten with black. A second run would take ink for colour.
void ApplyPunColorToImage(QImage& picture) {
    const PunColorTables& tables = PunColorTables::OfThisProgram();
    const Rows rows = WriteRows(picture);
    ForEachRow(rows.Height(), [&](int y) {
        QRgb* row = rows[y];
        for (int x = 0; x < rows.Width(); ++x)
            row[x] = PixelOf(tables.At(qRed(row[x]), qGreen(row[x]), qBlue(row[x])));
    });
}
