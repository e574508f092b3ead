#pragma once

#include <QImage>
#include <functional>

struct CommandContext;

// Cuts the current layer down to `kept`, a box of its pixels, and records one step. False when nothing was
// cut; the user knows why.
bool CropLayer(const CommandContext& context, const QString& step, const QRect& kept,
               const std::function<QImage(const QImage&)>& cut);
