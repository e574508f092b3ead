#pragma once

#include <QByteArray>
#include <QString>

#include "core/base/gradient.h"
#include "core/base/status.h"

// Colour schemes, "*.cip": one gradient, 40 bytes and 12 for each stop, little-endian.
Status SaveGradient(const QString& path, const CGradient& gradient);
Result<CGradient> LoadGradient(const QString& path);

// The bytes of such a file. Reading holds every value to its range and fails when the length does not fit.
QByteArray SerializeGradient(const CGradient& gradient);
Result<CGradient> DeserializeGradient(const QByteArray& bytes);
