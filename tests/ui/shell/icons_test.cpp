/*
 * Draws the icon and cursor of each tool in the table and inspects the pixels, so a missing,
 * doubled or misplaced drawing is noticed without anyone looking at the toolbar.
 */
#include "ui/look/icons.h"

#include <gtest/gtest.h>

#include <QImage>
#include <QPixmap>
#include <map>

#include "ui/tools/tool_table.h"

namespace {

// Faint pixels, with an alpha of 100 or less, count as nothing, since a shadow alone is no icon.
bool IsBlank(const QImage& picture) {
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (qAlpha(picture.pixel(x, y)) > 100) return false;
    return true;
}

TEST(Icons, EveryToolHasAPictureOfItsOwn) {
    std::map<QByteArray, int> seen;
    // The theme has other drawings for the sizes of finer screens.
    for (const int side : {22, 28, 33, 44})
        for (const ToolRow& row : AllTools()) {
            const QImage picture =
                ToolIcon(row.id).pixmap(side, side).toImage().convertToFormat(QImage::Format_ARGB32);
            ASSERT_FALSE(IsBlank(picture)) << "tool " << row.id;
            // The raw pixels are the key. Pictures of different sizes differ in length, so tools
            // can only clash within one size.
            const QByteArray bytes(reinterpret_cast<const char*>(picture.constBits()), picture.sizeInBytes());
            const auto [other, isNew] = seen.emplace(bytes, row.id);
            EXPECT_TRUE(isNew) << "tools " << row.id << " and " << other->second;
        }
}

TEST(Icons, CursorsWorkWhereTheyPoint) {
    for (const ToolRow& row : AllTools()) {
        const QCursor cursor = ToolCursor(row.id);
        // Cursors of a standard shape have no picture of their own to check.
        if (cursor.shape() != Qt::BitmapCursor) continue;
        const QImage picture = cursor.pixmap().toImage();
        ASSERT_TRUE(picture.rect().contains(cursor.hotSpot())) << "tool " << row.id;
        // The hot spot must lie on a drawn pixel, not in the transparent part beside it.
        EXPECT_GT(qAlpha(picture.pixel(cursor.hotSpot())), 100) << "tool " << row.id;
    }
}

}  // namespace
