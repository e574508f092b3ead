/*
 * Tells whether a colour survives printing, by separating it into CMYK, turning the inks back into
 * sRGB and measuring in Lab how far it moved. GamutTest opens the three transforms for this once.
 * IsInsideCmykGamut keeps the latest test together with its path and makes a new one when another
 * profile is asked for.
 */
#include "core/color/print_gamut.h"

#include <lcms2.h>

#include <memory>
#include <mutex>

#include "core/color/icc_transform.h"
#include "core/color/profiles.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// A colour, separated and seen on paper again, against the colour itself. The black of the print stands for
// black in both directions, else no dark colour would ever pass.
class GamutTest {
  public:
    explicit GamutTest(const QString& path) {
        const IccProfile print = IccProfile::FromFile(path);
        // Without a CMYK profile the transforms stay empty, and Contains then accepts every
        // colour.
        if (print.ColorSpace() != u"CMYK"_s) return;
        const IccProfile srgb = IccProfile::Srgb();
        m_print = Open(srgb.Handle(), TYPE_RGB_16, print.Handle(), TYPE_CMYK_16);
        m_seen = Open(print.Handle(), TYPE_CMYK_16, srgb.Handle(), TYPE_RGB_16);
        // The profiles are closed at the end of the constructor; finished transforms no longer
        // need them.
        const std::unique_ptr<void, void (*)(void*)> lab(cmsCreateLab4Profile(nullptr),
                                                         [](void* p) { cmsCloseProfile(p); });
        m_lab = Open(srgb.Handle(), TYPE_RGB_16, lab.get(), TYPE_Lab_DBL);
    }

    bool Contains(QRgb color) const {
        if (!m_print || !m_seen || !m_lab) return true;
        const cmsUInt16Number before[] = {Wide(qRed(color)), Wide(qGreen(color)), Wide(qBlue(color))};
        cmsUInt16Number inks[4], after[3];
        cmsDoTransform(m_print.get(), before, inks, 1);
        cmsDoTransform(m_seen.get(), inks, after, 1);
        cmsCIELab wanted, printed;
        cmsDoTransform(m_lab.get(), before, &wanted, 1);
        cmsDoTransform(m_lab.get(), after, &printed, 1);
        // A CIEDE2000 difference of 3.9 still counts as inside, 4 does not.
        return cmsCIE2000DeltaE(&wanted, &printed, 1, 1, 1) < kVisible;
    }

  private:
    static constexpr double kVisible = 4;

    // 255 * 257 is 65535, so black and white hit the ends of the 16-bit range exactly.
    static cmsUInt16Number Wide(int byte) { return static_cast<cmsUInt16Number>(byte * 257); }
    static std::shared_ptr<void> Open(cmsHPROFILE from, cmsUInt32Number fromPixels, cmsHPROFILE to,
                                      cmsUInt32Number toPixels) {
        void* transform = cmsCreateTransform(from, fromPixels, to, toPixels, INTENT_RELATIVE_COLORIMETRIC,
                                             cmsFLAGS_BLACKPOINTCOMPENSATION);
        return transform ? std::shared_ptr<void>(transform, cmsDeleteTransform) : nullptr;
    }

    std::shared_ptr<void> m_print, m_seen, m_lab;
};

}  // namespace

bool IsInsideCmykGamut(QRgb color, const QString& cmykProfile) {
    // Asked for one colour after the other, nearly always with the same profile.
    static std::mutex mutex;
    static QString path;
    static std::shared_ptr<const GamutTest> test;
    // This copy keeps the test alive if another thread replaces the shared one, so the colour can
    // be tested outside the lock.
    std::shared_ptr<const GamutTest> now;
    {
        const std::lock_guard lock(mutex);
        // An empty path is resolved before the comparison, so a changed default profile also leads
        // to a new test.
        const QString asked = cmykProfile.isEmpty() ? DefaultColorSettings().m_strCmykProfile : cmykProfile;
        if (!test || path != asked) {
            test = std::make_shared<GamutTest>(asked);
            path = asked;
        }
        now = test;
    }
    return now->Contains(color);
}
