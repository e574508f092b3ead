/*
 * Translates between what the text page lists and what Qt draws with: rows of a fixed table become
 * font weights, and face names become rows of the list of scalable families. The table's order is
 * what a stored weight row refers to, so new rows may only go at the end.
 */
#include "core/vector/text_style.h"

#include <QFontDatabase>
#include <QFontInfo>
#include <algorithm>

namespace {

struct Weight {
    QStringView name;
    int weight;
};

constexpr Weight kWeights[] = {{u"忽视", 400},           {u"细型", 100},   {u"非常薄(extra)", 200},
                               {u"超薄(ultra)", 200},    {u"普通薄", 300}, {u"默认", 400},
                               {u"正规", 400},           {u"中型", 500},   {u"半粗体(semi)", 600},
                               {u"多半粗体(demi)", 600}, {u"粗体", 700},   {u"加粗体(extra)", 800},
                               {u"超粗体(ultra)", 800},  {u"重型", 900},   {u"黑色", 900}};

}  // namespace

QStringList TextWeightNames() {
    QStringList names;
    for (const Weight& row : kWeights) names << row.name.toString();
    return names;
}

int TextWeight(int row) {
    // Rows outside the table go to its nearest end: -1 gives row 0 with 400, and 99 gives row 14
    // with 900.
    return kWeights[std::clamp<int>(row, 0, std::size(kWeights) - 1)].weight;
}

const QStringList& TypeFaces() {
    // Filled at the first call and kept, so rows stay the same while the program runs.
    static const QStringList faces = [] {
        QStringList all = QFontDatabase::families();
        all.removeIf([](const QString& face) {
            return QFontDatabase::isPrivateFamily(face) || !QFontDatabase::isSmoothlyScalable(face);
        });
        return all;
    }();
    return faces;
}

int TypeFaceRow(const QString& face) {
    const auto find = [](const QString& name) {
        const QStringList& faces = TypeFaces();
        // A family that several makers offer is listed as "name [maker]".
        const auto found = std::ranges::find_if(faces, [&](const QString& row) {
            // The bracket is part of the test so that "Arial" finds "Arial [maker]" but not "Arial
            // Black".
            return row.compare(name, Qt::CaseInsensitive) == 0 || row.startsWith(name + QStringLiteral(" ["));
        });
        return found == faces.end() ? -1 : static_cast<int>(found - faces.begin());
    };
    const int row = find(face);
    // An unlisted face is looked up again under the family Qt would really use; if that isn't
    // listed either, the result is -1.
    return row >= 0 ? row : find(QFontInfo(QFont(face)).family());
}
