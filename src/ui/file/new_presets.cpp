/*
 * Keeps the presets for new pictures in an ini file, and holds the tables of units and standard
 * sizes with the conversion between pixels and lengths. The kKeys table drives both directions:
 * EntriesOf writes the numbers by it, and Load reads and limits them by it. Each preset has a
 * section named by its number, counted from 1, and a general section holds the total. RecordUse
 * writes the same entries to a separate file.
 */
#include "ui/file/new_presets.h"

#include <algorithm>
#include <climits>

#include "core/base/folders.h"
#include "core/base/ini_file.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kMostPresets = 999;

CIniFile PresetFile() {
    return CIniFile(UserPath(u"FileNewPresetPad.ini"_s));
}

// The numbers of a setup, as they are kept in files.
struct Key {
    const char16_t* name;
    int NewSetup::*number;
    int least;
    int most;
    PresetParts part;  // none: always kept
};
// A row here saves and loads a member without further code. The limits matter beyond the file:
// values such as colorMode index arrays in the dialog, so they must match the number of rows in
// its lists.
constexpr Key kKeys[] = {
    {u"宽度数", &NewSetup::width, 1, kMostNewSide, {}},
    {u"宽度单位", &NewSetup::widthUnit, 0, 5, {}},
    {u"高度", &NewSetup::height, 1, kMostNewSide, {}},
    {u"高度单位", &NewSetup::heightUnit, 0, 5, {}},
    {u"分辨率", &NewSetup::ppi, 1, kMostNewPpi, PresetPart::Resolution},
    {u"分辨率单位", &NewSetup::resolutionUnit, 0, 1, PresetPart::Resolution},
    {u"颜色模式", &NewSetup::colorMode, 0, 3, PresetPart::Mode},
    {u"背景内容", &NewSetup::background, 0, 2, PresetPart::Content},
    {u"颜色配置选择", &NewSetup::profile, 0, 1, PresetPart::Profile},
    {u"像素长宽比", &NewSetup::scaling, 0, 6, PresetPart::Scaling},
};

QList<CIniFile::Entry> EntriesOf(const NewSetup& setup, const QString& section, PresetParts parts) {
    QList<CIniFile::Entry> entries;
    for (const Key& key : kKeys)
        if (!key.part || key.part & parts)
            entries << CIniFile::Entry{section, QString::fromUtf16(key.name),
                                       QString::number(setup.*key.number)};
    // The path is text and doesn't fit the table of numbers. Load leaves it alone, as the dialog
    // works it out anew before storing.
    if (parts & PresetPart::Profile)
        entries << CIniFile::Entry{section, u"颜色配置文件名"_s, setup.profilePath};
    return entries;
}

}  // namespace

const QList<LengthUnit>& LengthUnits() {
    // The pixel has no length per inch; its 0 would be a divisor, so both conversions test for
    // unit 0 first.
    static const QList<LengthUnit> units{{u"像素"_s, 0},    {u"英寸"_s, 1}, {u"厘米"_s, 2.54},
                                         {u"毫米"_s, 25.4}, {u"点"_s, 72},  {u"派卡"_s, 6}};
    return units;
}

double LengthFromPixels(int pixels, int unit, int ppi) {
    return unit == 0 ? pixels : pixels * LengthUnits()[unit].perInch / ppi;
}

int PixelsFromLength(double length, int unit, int ppi) {
    // 8.5 inches at 300 ppi make 2550 pixels. A length of 0 still gives 1 pixel, and anything too
    // long gives 30000.
    const double pixels = unit == 0 ? length : length * ppi / LengthUnits()[unit].perInch;
    // Whole pixels only; a hair's breadth less than one is what the division left of it.
    return static_cast<int>(std::clamp(pixels + 1e-6, 1.0, double(kMostNewSide)));
}

const QList<StandardSize>& StandardSizes() {
    static const QList<StandardSize> sizes{
        {u"自定"_s},
        {u"美国信纸"_s, 2550, 3300},
        {u"美国法定用纸"_s, 2550, 4200},
        {u"小报用纸"_s, 3300, 5100},
        {},
        {u"2X3"_s, 600, 900},
        {u"4X6"_s, 1200, 1800},
        {u"5X7"_s, 1500, 2100},
        {u"8X10"_s, 2400, 3000},
        {},
        {u"640X480"_s, 640, 480},
        {u"800X600"_s, 800, 600},
        {u"1024X768"_s, 1024, 768},
        {},
        {u"A4"_s, 2480, 3508},
        {u"A3"_s, 3508, 4961},
        {},
        {u"B5"_s, 2079, 2953},
        {u"B4"_s, 2953, 4169},
        {u"B3"_s, 4169, 5906},
        {},
        {u"B5(JIS)"_s, 2150, 3035},
        {u"B4(JIS)"_s, 3035, 4299},
        {u"B3(JIS)"_s, 4299, 6083},
        {},
        {u"日本明信片 100X148"_s, 1181, 1748},
    };
    return sizes;
}

QList<NewPresets::Name> NewPresets::Names() {
    const CIniFile file = PresetFile();
    // A damaged total can't make the loop run past 999, and a negative one yields an empty list.
    // Sections without a name are passed over, but the others keep their own numbers, which Load
    // needs.
    const int count = std::min(file.GetInt(u"自定总况"_s, u"总数"_s), kMostPresets);
    QList<Name> names;
    for (int i = 1; i <= count; ++i) {
        const QString name = file.GetString(QString::number(i), u"预设名称"_s);
        if (!name.isNull()) names << Name{i, name};
    }
    return names;
}

Result<int> NewPresets::Store(const QString& name, const NewSetup& setup, PresetParts parts) {
    const CIniFile file = PresetFile();
    // A new preset goes behind the last: with a total of 4 it becomes section 5, and 5 is written
    // as the new total along with its entries.
    const int number = std::max(0, file.GetInt(u"自定总况"_s, u"总数"_s)) + 1;
    if (number > kMostPresets) return Status::Failed(u"自定预设已满"_s);
    const QString section = QString::number(number);
    const QList<CIniFile::Entry> head{{u"自定总况"_s, u"总数"_s, section},
                                      {section, u"文件名称"_s, setup.name},
                                      {section, u"预设名称"_s, name}};
    const Status status = file.Write(head + EntriesOf(setup, section, parts));
    if (!status) return status;
    return number;
}

void NewPresets::Load(int number, NewSetup& setup) {
    const CIniFile file = PresetFile();
    const QString section = QString::number(number);
    setup.name = file.GetString(section, u"文件名称"_s, setup.name);
    for (const Key& key : kKeys) {
        int& value = setup.*key.number;
        // The present value is the fallback for a key that the preset left out. Clamping covers
        // files changed by hand: a resolution of 20000 comes in as 9999.
        value = std::clamp(file.GetInt(section, QString::fromUtf16(key.name), value), key.least, key.most);
    }
}

// Nobody waits for these records, and nobody misses them.
void NewPresets::RecordUse(const NewSetup& setup) {
    const CIniFile file(UserPath(u"FileNewOkPad.ini"_s));
    // Held below INT_MAX before the 1 is added, so the count can't overflow; a negative count
    // starts again at 1.
    const int uses = std::clamp(file.GetInt(u"使用次数"_s, u"总数"_s), 0, INT_MAX - 1) + 1;
    const QList<CIniFile::Entry> head{{u"使用次数"_s, u"总数"_s, QString::number(uses)},
                                      {u"最后记录情况"_s, u"名称"_s, setup.name}};
    (void)file.Write(head + EntriesOf(setup, u"最后记录情况"_s, kWholePreset));
}
