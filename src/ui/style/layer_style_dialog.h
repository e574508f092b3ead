#pragma once

#include <QDialog>
#include <QTimer>
#include <atomic>
#include <optional>

#include "core/style/layer_styles.h"
#include "ui/shell/command_table.h"

class BoundForm;
class CLayerImage;
class CStyleBlendPage;
class QBoxLayout;
class QCheckBox;
class QStackedWidget;
class StylePreview;

// In the order of their boxes.
enum class StyleEffect {
    DropShadow,
    InnerShadow,
    OuterGlow,
    InnerGlow,
    Bevel,
    Satin,
    ColorOverlay,
    GradientOverlay,
    PatternOverlay
};

// The dialog of the styles of a selection or text, or of merging another layer into the current one. It shows
// its result in a frame of its own and changes the layer only at 确定, from the pixels that it has then. The
// user goes on working beside it: styles stay with the layer that they were opened for, merging follows the
// current one. A document has one such dialog at most.
class CLayerStyleDlg : public QDialog {
    Q_OBJECT

  public:
    // With one effect switched on, or without one for merging.
    static void Open(const CommandContext& context, std::optional<StyleEffect> effect);

    void accept() override;
    void done(int result) override;

  private:
    CLayerStyleDlg(const CommandContext& context, std::optional<StyleEffect> effect);

    QBoxLayout* NewEffectBoxes(StyleEffect first);
    void AddPage(BoundForm* page);
    void FollowDocument();
    void OnCheck(StyleEffect effect, QCheckBox& box);
    void ShowPreview();
    bool Record();

    CLayerImage& Layer() const;
    const CObjSelect& Shape() const;  // that the styles go by
    QRect GrownBounds() const;
    QRect PreviewedArea() const;
    // The part `area` of a picture as the dialog would have it now. May run on any thread.
    std::function<QImage(const QImage&)> Rendering(const QRect& area) const;
    std::function<QImage(const QImage&)> RenderingWithin(
        const QRect& bounds, const std::shared_ptr<std::atomic<bool>>& isCut) const;

    CMainFrame& m_frame;
    CVEMODoc* m_document;            // null once the dialog is done
    CLayerImage* m_layer = nullptr;  // of the styles
    LayerStyles m_styles;
    mutable std::optional<CObjSelect> m_shape;  // until the document changes
    CStyleBlendPage* m_pBlendPage = nullptr;
    QStackedWidget* m_pages;
    StylePreview* m_preview;
    QTimer m_afterChange;  // of the document
};
