#pragma once

#include <QRgb>
#include <array>

class BoundForm;

// What the command 双色调 asks: one to four inks. The layer is tinted with their mix.
struct CImageModeTwoToneDlg {
    static constexpr QRgb kBlack = 0xff000000;

    int lastInk = 0;
    std::array<QRgb, 4> inks = {kBlack, kBlack, kBlack, kBlack};

    void Rows(BoundForm& form);
    QRgb Mix() const;
};
