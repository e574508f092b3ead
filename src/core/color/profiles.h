#pragma once

#include <QByteArray>
#include <QList>
#include <QString>

#include "core/base/status.h"

// What happens to the profile of a picture that is opened or saved; rows of the lists in the colour settings.
enum ProfilePolicy { kPolicyOff, kPolicyKeepEmbedded, kPolicyConvertToWorking };

// The choices of colour management, as the settings dialog makes them.
struct ColorSettings {
    int m_nRenderingIntent = 0;  // the intent numbers of Little CMS: 0 perceptual … 3 absolute colorimetric
    QString m_strRgbProfile;     // working profiles, by path
    QString m_strCmykProfile;
    int m_nRgbPolicy = kPolicyOff;
    int m_nCmykPolicy = kPolicyOff;
    bool m_bAskWhenOpening = true;
    bool m_bSaveProfileSeparately = true;

    bool operator==(const ColorSettings&) const = default;
};

// The settings of a fresh start: sRGB and the print profile that comes with the program.
ColorSettings DefaultColorSettings();

// Name of a profile's data colour space ("RGB", "CMYK", "GRAY" …), from its header; empty when the file or
// the bytes are no profile.
QString ReadProfileColorSpace(const QString& path);
QString ReadProfileColorSpace(const QByteArray& bytes);

struct ProfileEntry {
    QString name;  // as the profile calls itself
    QString path;
    QString colorSpace;
};

// The profiles that can be chosen for a colour space: those of the folder "常用ICC", the user's own, and
// those saved from opened pictures, each with the folders below.
QList<ProfileEntry> ListProfiles(const QString& colorSpace);

// Copies an RGB or CMYK profile to the user's own, so that it is in the list from now on.
Result<ProfileEntry> AddUserProfile(const QString& path);
