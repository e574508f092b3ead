#pragma once

#include <QFlags>
#include <QList>
#include <QString>

#include "core/base/status.h"

constexpr int kMostNewSide = 30000;  // pixels
constexpr int kMostNewPpi = 9999;

// What the New dialog is filled in with. Members that are rows are those of its lists.
struct NewSetup {
    QString name;
    int width = 2480;  // pixels
    int height = 3508;
    int ppi = 300;
    int widthUnit = 0;
    int heightUnit = 0;
    int resolutionUnit = 0;
    int colorMode = 0;
    int background = 0;
    int profile = 0;
    int scaling = 0;
    QString profilePath;  // of the profile that colour management has chosen, for the records
};

// Units of length by their rows; the first is the pixel.
struct LengthUnit {
    QString name;
    double perInch;
};
const QList<LengthUnit>& LengthUnits();
double LengthFromPixels(int pixels, int unit, int ppi);
int PixelsFromLength(double length, int unit, int ppi);  // held to what a new picture may have

// The sizes that the program knows. One without a text separates groups; one without a size is the user's
// own.
struct StandardSize {
    QString text;
    int width = 0;
    int height = 0;
};
const QList<StandardSize>& StandardSizes();

// The presets that the user has stored. Each may leave things out, which then stay as they are.
enum class PresetPart { Resolution = 1, Content = 2, Mode = 4, Profile = 8, Scaling = 16 };
using PresetParts = QFlags<PresetPart>;
constexpr PresetParts kWholePreset = PresetParts(31);

class NewPresets {
  public:
    struct Name {
        int number;
        QString name;
    };
    static QList<Name> Names();
    // The number of the new preset.
    static Result<int> Store(const QString& name, const NewSetup& setup, PresetParts parts = kWholePreset);
    static void Load(int number, NewSetup& setup);

    // Keeps what the dialog was last confirmed with, and how often it was.
    static void RecordUse(const NewSetup& setup);
};
