/*
 * Runs the dialog that changes colours and shape in one step. The pages work on a thumbnail: the
 * colour page's result becomes the shape page's input whenever that page is shown. On OK the same
 * order, colours, radial effects, then mesh, is applied to the real layer. How the result is put
 * back depends on whether the mesh was touched and whether there is a selection.
 */
#include "ui/transform/unified_adjust_dialog.h"

#include <QBoxLayout>
#include <QKeyEvent>
#include <QScreen>
#include <algorithm>
#include <utility>

#include "core/adjust/luminance.h"
#include "core/transform/lay_back.h"
#include "core/transform/mesh_warp.h"
#include "core/transform/rescale.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/transform/color_adjust_page.h"
#include "ui/transform/shape_adjust_page.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/page_area.h"
#include "ui/widgets/stack_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kThumbnailSide = 500;  // of the whole layer's longer side
constexpr int kRowsWidth = 320;

// Enter and Escape are for the dialog.
class Pages : public CStackDialog {
    // An ignored key goes on to the parent widget, and so reaches the dialog.
    void keyPressEvent(QKeyEvent* event) override { event->ignore(); }
};

// Of the layer, or of its selection's box with what is not selected in dark grey.
QImage ThumbnailOf(CVEMODoc& document) {
    document.PutBackPreviews();
    const CLayerImage& layer = document.CurrentLayer();
    QImage part = layer.picture;
    // An invalid selection, or one wholly outside the layer, leaves the whole layer as the
    // thumbnail.
    if (const QRect box = layer.selection.GetRect() & layer.Bounds();
        layer.selection.IsValid() && !box.isEmpty()) {
        part = CopyRect(part, box);
        const Rows rows = WriteRows(part);
        ForEachRow(rows.Height(), [&](int y) {
            for (int x = 0; x < rows.Width(); ++x) {
                if (layer.selection.ValueAt(box.x() + x, box.y() + y) != 0) continue;
                const QRgb color = rows[y][x];
                // A quarter of the mean of three channels: a sum of 360 gives 30. Alpha stays as
                // it was.
                const int grey = ChannelSum(color) / 12;
                rows[y][x] = qRgba(grey, grey, grey, qAlpha(color));
            }
        });
    }
    // The scale comes from the layer even for a selection: in a layer of 2000 × 1000, a box of 400
    // × 200 becomes 100 × 50. A very thin part would round to 0 and is kept at one pixel.
    const int longer = std::max(layer.GetWidth(), layer.GetHeight());
    const QSize size(part.width() * kThumbnailSide / longer, part.height() * kThumbnailSide / longer);
    return Rescale(part, size.expandedTo({1, 1}), Resampling::Box);
}

// Of what the stretch of 白扩展 measures: the layer, or the selection's box.
QImage SamplesOf(const CLayerImage& layer) {
    const QRect box = layer.selection.GetRect() & layer.Bounds();
    return SampleColors(layer.picture, box.isEmpty() ? layer.Bounds() : box);
}

}  // namespace

void LayOutUnifiedPage(QWidget& page, QWidget* preview, QWidget* rows) {
    preview->setMinimumSize(kThumbnailSide + 2, kThumbnailSide + 2);
    rows->setFixedWidth(kRowsWidth);
    auto* both = new QHBoxLayout(&page);
    // The preview takes all the spare width, since the rows are fixed.
    both->addWidget(preview, 1);
    both->addWidget(rows, 0, Qt::AlignTop);
}

// The thumbnail must be made before the pages: both may receive it, and making it puts previews
// back before SamplesOf reads the layer.
CUnifiedAdjustDlg::CUnifiedAdjustDlg(const CommandContext& context, Page first)
    : QDialog(&context.frame),
      m_context(context),
      m_thumbnail(ThumbnailOf(*context.document)),
      m_colorPage(new CColorAdjustPage(m_thumbnail, SamplesOf(context.document->CurrentLayer()))),
      m_shapePage(new CShapeAdjustPage(
          context.document->CurrentLayer().selection.IsValid() ? m_thumbnail : QImage())) {
    setWindowTitle(u"图像综合修改"_s);
    auto* pages = new Pages;
    pages->AddPage(ColorPage, u"颜色与亮度"_s, m_colorPage);
    pages->AddPage(ShapePage, u"形状调整"_s, m_shapePage);
    // Connected before SetPage, so that a dialog opening at the shape page can get its thumbnail
    // too.
    connect(pages, &CStackDialog::PageChanged, this, [this](int page) {
        if (page == ShapePage) m_shapePage->SetThumbnail(m_colorPage->Previewed());
    });
    pages->SetPage(first);
    auto* all = new QVBoxLayout(this);
    all->addWidget(pages, 1);
    all->addWidget(OkCancel(this));
    // Left alone, a dialog takes no more than two thirds of the screen.
    const int highest = context.frame.screen()->availableSize().height() * 9 / 10;
    QSize size = sizeHint();
    // On a screen with 1080 usable rows the limit is 972. A dialog cut to it gets wider by a
    // scroll bar, so the bar takes no room from the rows.
    if (size.height() > highest) size = QSize(size.width() + PageArea::BarWidth(), highest);
    resize(size);
}

void CUnifiedAdjustDlg::accept() {
    const QString step = u"统一的形状与颜色调整"_s;
    const ShapeAdjustment shape = m_shapePage->Shape();
    // The radial effects are given the thumbnail's height here as in the preview. All values are
    // copied, so the changes do not depend on the pages.
    const auto adjusted = [shape, colors = m_colorPage->Now(), height = m_thumbnail.height()](
                              QImage picture, bool withColors) {
        if (withColors) colors.ApplyToImage(picture);
        ApplyRadialEffects(picture, shape, height);
        return MeshWarp(picture, shape.mesh);
    };
    bool done;
    // With an untouched mesh the size stays the same, so the layer can be changed in place, with
    // or without a selection.
    if (shape.mesh.IsUntouched()) {
        done =
            ChangeLayer(m_context, step, [=](QImage& picture) { picture = adjusted(picture, true).picture; });
    } else if (m_context.document->CurrentLayer().selection.IsValid()) {
        done = ChangeLayer(m_context, step, [=](QImage& box) {
            // The box must keep its size, so the bent piece is laid back over it and what reaches
            // beyond is lost.
            const Warped warped = adjusted(box, true);
            LayBackVisible(box, warped.picture, warped.place);
        });
    } else {
        // The added channels come after the picture; they are bent along, and keep their colours.
        bool isPicture = true;
        // exchange gives true for the first call and false for those after it, so only the picture
        // gets the colours.
        const auto bend = [&](const QImage& picture) {
            return adjusted(picture, std::exchange(isPicture, false)).picture;
        };
        // The new place is worked out from the real layer's size, not the thumbnail's, and before
        // the layer is reshaped.
        const QSize size = m_context.document->CurrentRect().size();
        done = ReshapeLayer(m_context, step, bend, WarpedPlace(size, shape.mesh));
    }
    // After a failure the dialog stays open and keeps its values.
    if (done) QDialog::accept();
}
