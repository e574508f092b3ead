#pragma once

#include <QList>
#include <QString>

#include "core/base/status.h"

// A profile's header and tags in words.
struct ProfileField {
    QString name;
    QString value;
};
struct ProfileDetails {
    QString name;
    QList<ProfileField> header;
    QList<ProfileField> tags;
};
Result<ProfileDetails> ReadProfileDetails(const QString& path);

// Does with a profile from outside what the program may do with it later. A damaged one can crash or freeze
// this, too, so it is for the helper that decodes files.
bool IsSoundProfile(const QByteArray& bytes);
