#pragma once

#include <QRgb>
#include <span>

// The one colour that a duotone is tinted with: each ink is mixed half and half with the mix of those before
// it. Black for no ink.
QRgb MixInks(std::span<const QRgb> inks);
