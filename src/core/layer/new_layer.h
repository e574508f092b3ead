#pragma once

#include <QImage>
#include <memory>

#include "core/blend/modes.h"
#include "core/document/document.h"

// What new layers begin with. Their opacity counts once, in the layer, and never in the pixels.

// Lays a picture on itself in a mode; `t` is the share that stays as it was.
void BlendWithItself(QImage& picture, Blend mode, int t);

// A layer for CVEMODoc::AddLayer that lies where the layer `model` does and has its colour mode, but RGB in
// place of grey and duotone, since it may hold any colour.
std::unique_ptr<CLayerImage> LayerLike(const CVEMODoc& document, int model, const QImage& picture,
                                       const QString& name);

// The current layer's whole picture, place and look, without its selections, notes and added channels.
std::unique_ptr<CLayerImage> DuplicateLayer(const CVEMODoc& document, const QString& name);
