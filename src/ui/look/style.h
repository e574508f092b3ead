#pragma once

#include <QColor>

class QApplication;

// The look of every window: neutral greys that do not colour the judgement of a photograph, one font, one set
// of distances. Nothing else in the program sets a font, a colour or a margin of its own: layouts take theirs
// from here. Windows, docks, tab pages and group boxes have margins, widgets inside them have none.
void ApplyHouseStyle(QApplication& app);

namespace house {

constexpr int kMargin = 12;      // between a window's edge and what it holds
constexpr int kPanelMargin = 8;  // the same in a dock
constexpr int kGap = 8;          // between neighbours
constexpr int kRowHeight = 26;   // buttons, fields, boxes
constexpr int kThumbnail = 24;   // small pictures in rows
constexpr int kRound = 3;        // corners
constexpr int kFontSize = 13;

inline constexpr QColor kWindow{0xdc, 0xdc, 0xdc};
inline constexpr QColor kButton{0xec, 0xec, 0xec};
inline constexpr QColor kField{0xfa, 0xfa, 0xfa};
inline constexpr QColor kCanvas{0x8c, 0x8c, 0x8c};  // around pictures
inline constexpr QColor kLine{0xa6, 0xa6, 0xa6};
inline constexpr QColor kText{0x1e, 0x1e, 0x1e};
inline constexpr QColor kFaintText{0x60, 0x60, 0x60};
inline constexpr QColor kAccent{0x2f, 0x73, 0x99};
inline constexpr QColor kChosenRow{130, 181, 205};  // the current row of a list, a button that is on

// Dynamic properties by which widgets ask for a shape of their own.
constexpr char kFlat[] = "houseFlat";  // a combo box whose frame shows only under the mouse or with the focus
constexpr char kTab[] = "houseTab";    // a tool button that is the tab of a page

}  // namespace house
