#pragma once

#include <QDir>
#include <QImage>
#include <functional>

constexpr QSize kWhole(208, 130);  // as wide as a page of the help bar
constexpr QSize kHalf(101, 76);    // two stand side by side

using Change = std::function<void(QImage&)>;

// The folder that the pictures are kept in.
struct Album {
    QDir folder;

    void Keep(const QImage& picture, const QString& name) const;
    // A picture of the size kHalf before and after a change.
    void KeepPair(const QImage& before, const Change& change, const QString& name) const;
    // One of a gallery of a help page. The change is made on `before`, which may be larger than kHalf.
    void KeepTile(QImage before, const Change& change, const QString& gallery, const QString& caption) const;
};

// A red balloon over hills in the evening.
QImage Painting(QSize size);

void TakeAdjustments(const Album& album);  // effects.cpp
void TakeLights(const Album& album);
void TakeImitation(const Album& album);
void TakeFilters(const Album& album);         // filters.cpp
void TakeStyles(const Album& album);          // styles.cpp
void TakeToolsAndPanels(const Album& album);  // windows.cpp
