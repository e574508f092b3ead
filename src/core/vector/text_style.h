#pragma once

#include <QRgb>
#include <QString>
#include <QStringList>

// The font of a character, as the text page shows it.
struct TextFont {
    static constexpr int kLeastHeight = 2, kMostHeight = 1300;
    static constexpr int kHeightOfSize = 20;  // the size 24 is the height 480

    QString face = QStringLiteral("Arial");
    int height = 480;  // tenths of a pixel
    int weightRow = 5;
    bool italic = false;
    bool underline = false;
    bool strikeOut = false;
    int baseline = 0;  // pixels above the line

    bool operator==(const TextFont&) const = default;
};

struct TextStyle {
    TextFont font;
    QRgb color = qRgb(0, 0, 0);

    bool operator==(const TextStyle&) const = default;
};

// The rows of the list of weights, and the weight (100 … 900) of each.
QStringList TextWeightNames();
int TextWeight(int row);

// The families that can be drawn at any size.
const QStringList& TypeFaces();
// The row among them of a face, or of the one that the system draws in its place.
int TypeFaceRow(const QString& face);
