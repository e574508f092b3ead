/*
 * Declares one form page for each layer effect. Every constructor but that of the shared base
 * GlowPage takes the whole LayerStyles, so a caller can make the pages all in the same way. The
 * styles come by reference and have to outlive the pages bound to them.
 */
#pragma once

#include "core/style/layer_styles.h"
#include "ui/style/style_page.h"

// The page of each effect, bound to its part of the styles.

struct CStyleDropShadowPage : StylePage {
    explicit CStyleDropShadowPage(LayerStyles& styles);
};

struct CStyleInnerShadowPage : StylePage {
    explicit CStyleInnerShadowPage(LayerStyles& styles);
};

class GlowPage : public StylePage {
  protected:
    // `hasSize` decides whether there is a row for the size; the outer glow has one and the inner
    // glow has none.
    GlowPage(const QString& effect, Glow& glow, bool hasSize);

  private:
    void AddSources(Glow& glow);
};

struct CStyleOuterGlowPage : GlowPage {
    explicit CStyleOuterGlowPage(LayerStyles& styles);
};

struct CStyleInnerGlowPage : GlowPage {
    explicit CStyleInnerGlowPage(LayerStyles& styles);
};

class CStyleBevelPage : public StylePage {
  public:
    explicit CStyleBevelPage(LayerStyles& styles);

  private:
    void AddStructure(Bevel& bevel);
    void AddLight(Bevel& bevel);
    void AddTexture(Bevel& bevel, QImage& texture);
};

struct CStyleSatinPage : StylePage {
    explicit CStyleSatinPage(LayerStyles& styles);
};

struct CStyleColorPage : StylePage {
    explicit CStyleColorPage(LayerStyles& styles);
};

struct CStyleGradPage : StylePage {
    explicit CStyleGradPage(LayerStyles& styles);
};

class CStylePicPage : public StylePage {
  public:
    explicit CStylePicPage(LayerStyles& styles);

  private:
    void AddScale(int& scale);
};
