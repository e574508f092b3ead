/*
 * Runs a dialog that either styles a selection or merges another layer, shows the result in its
 * own preview and writes it to the layer on accept. m_pBlendPage tells the two uses apart: it is
 * null for styles. A change on a page leads to ShowPreview; a change of the document drops the
 * cached shape and starts a timer that leads there too. Preview and final change both get their
 * pixels from Rendering, whose functions hold copies of what they need. Both accept and reject end
 * in done, which cuts the tie to the document.
 */
#include "ui/style/layer_style_dialog.h"

#include <QApplication>
#include <QBoxLayout>
#include <QCheckBox>
#include <QRandomGenerator>
#include <QScrollArea>
#include <QStackedWidget>
#include <QToolButton>
#include <utility>

#include "core/picture/look_alike.h"
#include "core/picture/picture.h"
#include "core/style/text_ink.h"
#include "core/vector/text_line_manager.h"
#include "ui/canvas/layer_hints.h"
#include "ui/canvas/view.h"
#include "ui/look/style.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/style/blend_page.h"
#include "ui/style/effect_pages.h"
#include "ui/style/style_preview.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/finish_entry.h"
#include "ui/widgets/ok_cancel.h"
#include "ui/widgets/window_place.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr QSize kPreview(440, 480);
constexpr int kPageWidth = 340;
constexpr int kSurroundings = 24;  // pixels that the preview shows around the styles, at the least
constexpr int kRest = 120;         // milliseconds after a change of the document

struct EffectRow {
    QStringView caption;
    bool& (*on)(LayerStyles&);
    BoundForm* (*newPage)(LayerStyles&);
};

// The member pointer is a template argument, so the lambdas capture nothing and turn into plain
// function pointers, which lets the table be constexpr.
template <class Page, auto member>
constexpr EffectRow RowOf(QStringView caption) {
    return {caption, [](LayerStyles& styles) -> bool& { return (styles.*member).on; },
            [](LayerStyles& styles) -> BoundForm* { return new Page(styles); }};
}

// By StyleEffect.
constexpr EffectRow kEffects[] = {
    RowOf<CStyleDropShadowPage, &LayerStyles::dropShadow>(u"外投影"),
    RowOf<CStyleInnerShadowPage, &LayerStyles::innerShadow>(u"内投影"),
    RowOf<CStyleOuterGlowPage, &LayerStyles::outerGlow>(u"外发光"),
    RowOf<CStyleInnerGlowPage, &LayerStyles::innerGlow>(u"内发光"),
    RowOf<CStyleBevelPage, &LayerStyles::bevel>(u"斜面和浮雕"),
    RowOf<CStyleSatinPage, &LayerStyles::satin>(u"光泽"),
    RowOf<CStyleColorPage, &LayerStyles::colorOverlay>(u"颜色叠加"),
    RowOf<CStyleGradPage, &LayerStyles::gradientOverlay>(u"渐变叠加"),
    RowOf<CStylePicPage, &LayerStyles::patternOverlay>(u"图案叠加"),
};

// A selection, or a text that has become an image. The user is told when there is none.
bool HasShape(CMainFrame& frame, const CObjSelect& shape) {
    if (shape.IsValid()) return true;
    QString text = NeedsSelection(*frame.ActiveView());
    if (frame.ActiveDocument()->Texts().HasText())
        text += u"\n\n要给文字加样式，请先在图层类面板的“字段”页中按“转为图像”。"_s;
    frame.Tell(text);
    return false;
}

// The user is told when it does not.
bool Suits(CMainFrame& frame, const CObjSelect& selection, StyleEffect effect) {
    if (effect != StyleEffect::Bevel || HasRoomForBevel(selection)) return true;
    frame.Tell(u"选区太小，无法建立浮雕"_s);
    return false;
}

}  // namespace

void CLayerStyleDlg::Open(const CommandContext& context, std::optional<StyleEffect> effect) {
    if (effect) {
        const CObjSelect shape = Busily([&] { return ShapeToStyle(context.document->CurrentLayer()); });
        // Settled before anything is closed, so that a refusal leaves an open dialog as it was.
        if (!HasShape(context.frame, shape) || !Suits(context.frame, shape, *effect)) return;
    }
    // A dialog that is done but not yet deleted has a null m_document and is passed over.
    for (auto* open : context.frame.findChildren<CLayerStyleDlg*>(Qt::FindDirectChildrenOnly))
        if (open->m_document == context.document) open->reject();
    context.document->PutBackPreviews();
    auto* dialog = new CLayerStyleDlg(context, effect);
    // Over the canvas, which shows nothing of it, rather than over the layer panel.
    MoveOver(*dialog, QRect(context.view->mapToGlobal(QPoint()), context.view->size()));
    dialog->show();
    dialog->activateWindow();
    // After show, because PreviewedArea reads the size that the layout has given the preview.
    dialog->ShowPreview();
}

CLayerStyleDlg::CLayerStyleDlg(const CommandContext& context, std::optional<StyleEffect> effect)
    : QDialog(&context.frame),
      m_frame(context.frame),
      m_document(context.document),
      m_pages(new QStackedWidget),
      m_preview(new StylePreview) {
    setWindowTitle(effect ? u"选区样式"_s : u"图层混合"_s);
    // Drawn once, so that the previews and the final change all use one seed.
    m_styles.seed = QRandomGenerator::global()->generate();
    auto* all = new QHBoxLayout(this);
    if (effect) {
        m_layer = &m_document->CurrentLayer();
        all->addLayout(NewEffectBoxes(*effect));
    } else {
        AddPage(m_pBlendPage = new CStyleBlendPage(m_frame, *m_document));
    }
    m_pages->setFixedWidth(kPageWidth);
    m_preview->setMinimumSize(kPreview);
    auto* right = new QVBoxLayout;
    right->addWidget(m_preview, 1);
    right->addWidget(OkCancel(this));
    all->addWidget(m_pages);
    all->addLayout(right, 1);
    FollowDocument();
}

// Each box has an arrow that leads back to its page without switching the effect off.
QBoxLayout* CLayerStyleDlg::NewEffectBoxes(StyleEffect first) {
    auto* column = new QVBoxLayout;
    // One counter serves as row of kEffects, as StyleEffect and as page number, so each turn has
    // to add exactly one page.
    for (int index = 0; index < std::ssize(kEffects); ++index) {
        const EffectRow& effect = kEffects[index];
        BoundForm* page = effect.newPage(m_styles);
        AddPage(page);
        auto* box = new QCheckBox(effect.caption.toString());
        auto* arrow = new QToolButton;
        arrow->setArrowType(Qt::RightArrow);
        arrow->setAutoRaise(true);
        arrow->setAutoExclusive(true);
        arrow->setCheckable(true);
        arrow->setToolTip(u"显示“%1”的设置"_s.arg(effect.caption));
        auto* row = new QHBoxLayout;
        row->addWidget(box, 1);
        row->addWidget(arrow);
        column->addLayout(row);

        // setChecked below emits nothing for a box that stays unchecked, so the page of an effect
        // that is off has to be disabled here.
        page->setEnabled(false);
        connect(arrow, &QToolButton::toggled, this, [=, this](bool shown) {
            if (!shown) return;
            page->Refresh();  // two pages share the pattern
            m_pages->setCurrentIndex(index);
        });
        // toggled also follows changes made by the program, so OnCheck can take an effect back by
        // unchecking its box.
        connect(box, &QCheckBox::toggled, this, [=, this](bool on) {
            kEffects[index].on(m_styles) = on;
            page->setEnabled(on);
            if (on) arrow->setChecked(true);
        });
        // clicked comes from the user's click and after toggled, so the effect is already on when
        // OnCheck tests it.
        connect(box, &QCheckBox::clicked, this, [=, this] { OnCheck(StyleEffect(index), *box); });
        // Last, since the handlers have to be connected: with OuterGlow as `first`, box 2 switches
        // the effect on, enables page 2 and shows it.
        box->setChecked(StyleEffect(index) == first);
    }
    column->addStretch();
    return column;
}

void CLayerStyleDlg::AddPage(BoundForm* page) {
    static_cast<QBoxLayout*>(page->layout())->addStretch(1);
    page->layout()->setContentsMargins(house::kGap, 0, house::kGap, 0);
    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidgetResizable(true);
    area->setWidget(page);
    m_pages->addWidget(area);
    connect(page, &BoundForm::Changed, this, &CLayerStyleDlg::ShowPreview);
}

void CLayerStyleDlg::FollowDocument() {
    m_afterChange.setSingleShot(true);
    m_afterChange.setInterval(kRest);
    // Not in the middle of a stroke, which would have to copy the layer for every look at it.
    connect(&m_afterChange, &QTimer::timeout, this,
            [this] { QApplication::mouseButtons() ? m_afterChange.start() : ShowPreview(); });
    // start() begins the wait anew, so changes at 0, 50 and 100 ms give one preview at 220 ms. The
    // shape is dropped at once, since accept may come before that.
    const auto changed = [this] {
        m_shape.reset();
        m_afterChange.start();
    };
    connect(m_document, &CVEMODoc::PictureChanged, this, changed);
    for (const auto signal : {&CVEMODoc::HistoryChanged, &CVEMODoc::SelectionChanged,
                              &CVEMODoc::LayersChanged, &CVEMODoc::CurrentLayerChanged})
        connect(m_document, signal, this, changed);

    // m_layer is null while merging, so the loss of a layer does not close the dialog then.
    connect(m_document, &CVEMODoc::LayerAboutToGo, this, [this](const CLayerImage* layer) {
        if (layer == m_layer) reject();
    });
    connect(&m_frame, &CMainFrame::DocumentAboutToClose, this, [this](const CVEMODoc* document) {
        if (document == m_document) reject();
    });
    // After done m_document is null; without the first test it would equal a null `active` and the
    // dialog would be shown again.
    connect(&m_frame, &CMainFrame::ActiveDocumentChanged, this,
            [this](const CVEMODoc* active) { setVisible(active && active == m_document); });
}

void CLayerStyleDlg::OnCheck(StyleEffect effect, QCheckBox& box) {
    if (m_document && box.isChecked() && !Suits(m_frame, Shape(), effect)) box.setChecked(false);
    ShowPreview();
}

CLayerImage& CLayerStyleDlg::Layer() const {
    return m_layer ? *m_layer : m_document->CurrentLayer();
}

const CObjSelect& CLayerStyleDlg::Shape() const {
    // Computed on first use after a change. The reference ends with the next reset, so functions
    // that run later take a copy.
    if (!m_shape) m_shape = ShapeToStyle(Layer());
    return *m_shape;
}

// What was pasted fills its layer, which then grows for the styles that lie around it; never beyond the
// bottom layer, since that would make the whole picture larger.
QRect CLayerStyleDlg::GrownBounds() const {
    const CLayerImage& layer = Layer();
    if (!ReachesOut(m_styles) || !Shape().IsValid() || layer.shownChannel != 0) return layer.Bounds();
    // Moves the bottom layer into this layer's coordinates: for a layer at (50, 40), a bottom
    // layer of 800 x 600 at (0, 0) begins at (-50, -40). Styles that begin at x = -60 are then cut
    // at -50.
    const QPoint corner = m_document->LayerRect(m_document->IndexOf(&layer)).topLeft();
    const QRect bottom = m_document->LayerRect(0).translated(-corner);
    return layer.Bounds() | (StyledBox(Shape(), m_styles) & bottom);
}

// The styles with what lies around them, as large as they are if they fit.
QRect CLayerStyleDlg::PreviewedArea() const {
    const CLayerImage& layer = Layer();
    if (m_pBlendPage || !Shape().IsValid()) return layer.Bounds();
    const QRect bounds = GrownBounds(), styled = StyledBox(Shape(), m_styles) & bounds;
    if (styled.isEmpty()) return layer.Bounds();
    const QSize needed = styled.size().grownBy(QMargins() + kSurroundings);
    const QSize room = m_preview->size().shrunkBy(QMargins() + 1);
    // Styles of 600 x 300 need 648 x 348 with their margins. A room of 438 x 478 grows in its own
    // proportions until it covers that, which gives 648 x 707; for a small shape it stays 438 x
    // 478.
    const QSize size = room.scaled(needed, Qt::KeepAspectRatioByExpanding).expandedTo(room);
    QRect area(QPoint(), size.boundedTo(bounds.size()));
    area.moveCenter(styled.center());
    // The size was bounded by the layer's, so the upper limit is never below the lower one, as
    // std::clamp demands.
    area.moveTo(std::clamp(area.left(), bounds.x(), bounds.x() + bounds.width() - area.width()),
                std::clamp(area.top(), bounds.y(), bounds.y() + bounds.height() - area.height()));
    return area | styled;
}

// The function holds copies and no pointer to the dialog, so it can still run when the settings
// have changed or the dialog is gone. `area` counts for styles only; merging works on the whole
// picture.
std::function<QImage(const QImage&)> CLayerStyleDlg::Rendering(const QRect& area) const {
    if (!m_pBlendPage) {
        LayerStyles styles = m_styles;
        styles.takesInRim = Layer().selection.IsValid();  // the ink of letters has all of them
        return [shape = Shape(), area, styles](const QImage& picture) {
            return ApplyLayerStyles(picture, shape, styles, area);
        };
    }
    return [selection = Layer().selection, blend = m_pBlendPage->Blending()](QImage picture) {
        RenderLayerBlend(picture, selection, blend);
        return picture;
    };
}

void CLayerStyleDlg::ShowPreview() {
    if (!m_document) return;
    m_afterChange.stop();
    m_preview->Show(
        [render = Rendering(PreviewedArea()), picture = Layer().picture] { return render(picture); });
}

void CLayerStyleDlg::accept() {
    FinishEntry();
    if (!m_document || (!m_pBlendPage && !HasShape(m_frame, Shape()))) return;
    m_document->PutBackPreviews();
    // The context in Record names the document but no layer, so the styled layer has to be made
    // the current one again.
    m_document->SetCurrentLayer(m_document->IndexOf(&Layer()));
    if (Record()) QDialog::accept();
}

bool CLayerStyleDlg::Record() {
    const CommandContext context{m_frame, m_document, m_frame.ActiveView()};
    if (!m_frame.Succeeded(Layer().CheckSelection())) return false;
    const QString step = u"图层样式"_s;
    const QRect bounds = GrownBounds();
    const auto isCut = std::make_shared<std::atomic<bool>>(false);  // a change that is given up ends later
    const auto render = RenderingWithin(bounds, isCut);
    // The added channels come after the picture, and only grow with it.
    bool isPicture = true;
    // exchange gives true at the first call only: the picture is rendered, and each further image
    // is merely brought to the new bounds.
    const auto grow = [&](const QImage& picture) {
        return std::exchange(isPicture, false) ? render(picture) : CopyRect(picture, bounds);
    };
    const bool done =
        bounds == Layer().Bounds()
            ? ChangeLayer(
                  context, step, [render](QImage& picture) { picture = render(picture); }, Scope::Unconfined)
            : ReshapeLayer(context, step, grow, bounds.topLeft());
    if (!done || m_pBlendPage) return done;
    if (HistoryStep& recorded = Layer().steps[Layer().position]; recorded.kind == StepKind::Edit)
        recorded.kind = StepKind::Style;
    if (*isCut) HintOutcome(*context.view, Outcome::CutOff);
    return true;
}

// What an upper layer's styles lay beyond the page is lost, and missed when the layer is moved: `isCut` tells
// whether there was anything to be seen.
std::function<QImage(const QImage&)> CLayerStyleDlg::RenderingWithin(
    const QRect& bounds, const std::shared_ptr<std::atomic<bool>>& isCut) const {
    const bool isUpper = m_document->IndexOf(&Layer()) > 0 && Layer().shownChannel == 0;
    const QRect all = isUpper && ReachesOut(m_styles) ? bounds | StyledBox(Shape(), m_styles) : bounds;
    if (all == bounds) return Rendering(bounds);
    // A shape that reaches beyond the page itself looks otherwise when that part is there, and so does noise
    // that begins there.
    const bool isNoisy = m_styles.dropShadow.noise + m_styles.outerGlow.noise + m_styles.outerGlow.jitter > 0;
    if (bounds.contains(Shape().GetRect()) && !isNoisy)
        return [=, whole = Rendering(all)](const QImage& picture) {
            const QImage styled = whole(picture);
            // With bounds at (0, 0) and `all` beginning at (-30, -10), the part to keep begins at
            // (30, 10) of the rendered image.
            const QRect inside = bounds.translated(-all.topLeft());
            *isCut = ShowsBeside(styled, inside);
            return CopyRect(styled, inside);
        };
    std::vector<std::function<QImage(const QImage&)>> beside;
    // At most four strips are left around the bounds. They are rendered only to see whether
    // anything shows there; the result itself comes from `part`.
    for (const QRect& part : QRegion(all) - bounds) beside.push_back(Rendering(part));
    return [=, part = Rendering(bounds)](const QImage& picture) {
        *isCut = std::ranges::any_of(
            beside, [&](const auto& render) { return ShowsBeside(render(picture), QRect()); });
        return part(picture);
    };
}

void CLayerStyleDlg::done(int result) {
    // Cleared first, so that a timer that still fires before the deletion finds no document;
    // ShowPreview then returns at once.
    m_document = nullptr;
    m_layer = nullptr;
    QDialog::done(result);
    // Not deleted on the spot, because done can be reached from a signal handler of this dialog or
    // from the loop in Open.
    deleteLater();
}
