#pragma once

#include <QPointer>

#include "core/document/document.h"
#include "core/style/layer_blend.h"
#include "ui/style/style_page.h"

class CMainFrame;

// How another layer of a document is merged into its current one. The lists hold layers, not their rows, and
// follow the document.
class CStyleBlendPage : public StylePage {
  public:
    CStyleBlendPage(CMainFrame& frame, CVEMODoc& document);

    // The settings, with the layers as they are now.
    LayerBlend Blending() const;

  private:
    static constexpr int kNoLayer = -1;

    // `none` is a last row that stands for kNoLayer.
    void AddLayerList(const QString& label, int& layerId, const QString& none = {});
    int IndexOf(int layerId) const;  // kNoLayer when it is gone

    const QPointer<CVEMODoc> m_document;
    LayerBlend m_blend;  // without its pictures
    int m_addedId;
    int m_maskId = kNoLayer;
};
