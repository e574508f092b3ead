#pragma once

#include <QRgb>
#include <QStringList>
#include <array>

class BoundForm;

// What the information page shows, and how its numbers are worded.
struct CPropertyInfoPicInfo_SetDlg {
    enum Model { Rgb, Hsb, Cmyk, Grey, Alpha };
    enum Unit { Pixels, Inches, Centimetres, Millimetres, Points, Picas };
    // From the top of the page.
    enum Line {
        PixelSize,
        ColorFile,
        DocumentInfo,
        MeasureScale,
        Efficiency,
        FreeMemory,
        ToolName,
        ToolHint,
        kLines
    };

    std::array<int, 2> models = {Rgb, Hsb};
    int unit = Pixels;
    std::array<bool, kLines> shown = {true, true, true, true, true, true, true, true};

    void Rows(BoundForm& form);

    // Without a resolution there are only pixels.
    double UnitFromPixels(int pixels, int pixelsPerInch) const;

    // A letter for each value of a model, and the values of a colour in the same order.
    static QString LettersOf(int model);
    static QList<int> ValuesOf(int model, QRgb color);
};
