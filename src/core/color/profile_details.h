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
