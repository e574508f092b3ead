/*
 * Binds a form to m_look, a working copy of either the current shape's look or the next shape's.
 * Read fills the copy when the document, its overlays or the tool options change; Write carries an
 * edited row back to the shape or to the options. m_shown keeps the state before the edit, so that
 * Write can tell which members the user changed. Both directions send or receive the same signals,
 * and Read ends the circle by returning when nothing differs. The buttons on top run the commands
 * on the current shape.
 */
#include "ui/vector/shape_panel.h"

#include <QHBoxLayout>
#include <QPointer>
#include <QPushButton>
#include <QScrollArea>

#include "core/vector/shape_manager.h"
#include "ui/canvas/tool_settings.h"
#include "ui/look/icons.h"
#include "ui/shell/main_frame.h"
#include "ui/vector/new_shape.h"
#include "ui/vector/shape_commands.h"
#include "ui/vector/shape_gradient_dialog.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/once_button.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kFarthestCentre = 2000;

// `to` takes over those members in which `chosen` differs from what was shown.
template <class T, class... Member>
void PassOnChanges(T& to, const T& chosen, const T& shown, Member T::*... members) {
    ((to.*members = chosen.*members != shown.*members ? chosen.*members : to.*members), ...);
}

// Shows and changes the look of the current shape, or without one that of the next. Width, colours and
// gradients that are set here hold for the shapes to come as well.
class CShapePropertyDlg : public QWidget {
  public:
    explicit CShapePropertyDlg(CMainFrame& frame);

    QSize sizeHint() const override { return m_form->sizeHint() + QSize(40, 64); }

  private:
    void AddOutlineRows();
    void AddFillRows();
    void AddNodeRows();
    QWidget* AddGradientButton(const QString& label, CShapeGradientSetDlg::Target target);
    QLayout* Buttons();
    void OnlyIf(QWidget* row, const QString& otherwise, std::function<bool()> counts);
    void OnlyWithShape(QWidget* row);

    ToolOptions& Options() const { return m_frame.Tools().options; }
    // Null without a document as well as without a current shape; the QPointer also turns null
    // when the document is destroyed.
    CShape* Shape() const { return m_document ? m_document->Shapes().Current() : nullptr; }
    void Follow(CVEMODoc* document);
    void TakeToolColors();
    void Read();
    void Write();

    CMainFrame& m_frame;
    QPointer<CVEMODoc> m_document;
    BoundForm* m_form = new BoundForm;
    ShapeLook m_look;   // what the rows are bound to
    ShapeLook m_shown;  // the same before a row changed it
    // Kept beside the look because a shape may look just like the next one: when it goes, the rows
    // that need a shape must still be updated.
    bool m_hadShape = false;
};

CShapePropertyDlg::CShapePropertyDlg(CMainFrame& frame) : m_frame(frame) {
    // Fills m_look before any row is bound to it. The signals are connected last, so building the
    // rows can't run Write.
    TakeToolColors();
    AddOutlineRows();
    AddFillRows();
    AddNodeRows();
    // The stretch keeps the rows together at the top. The cast relies on the form's layout being a
    // box layout.
    static_cast<QBoxLayout*>(m_form->layout())->addStretch();
    auto* rows = new QScrollArea;
    rows->setFrameShape(QFrame::NoFrame);
    rows->setWidgetResizable(true);
    rows->setWidget(m_form);
    rows->setMinimumWidth(m_form->minimumSizeHint().width());
    m_form->setAutoFillBackground(false);
    rows->viewport()->setAutoFillBackground(false);
    auto* column = new QVBoxLayout(this);
    column->addLayout(Buttons());
    column->addWidget(rows);

    connect(m_form, &BoundForm::Changed, this, &CShapePropertyDlg::Write);
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, &CShapePropertyDlg::Follow);
    connect(&frame.Tools(), &ToolSettings::ColorsChanged, this, &CShapePropertyDlg::TakeToolColors);
    connect(&frame.Tools(), &ToolSettings::OptionsChanged, this, &CShapePropertyDlg::Read);
}

void CShapePropertyDlg::AddOutlineRows() {
    m_form->Heading(u"轮廓"_s);
    OnlyWithShape(m_form->Check(u"显示轮廓"_s, m_look.outlined));
    OnlyWithShape(m_form->Check(u"首尾相连"_s, m_look.closed));
    m_form->Number(u"轮廓宽度"_s, m_look.outlineWidth, 1, 50);
    m_form->List(u"轮廓颜色"_s, m_look.outlineSource, {u"前景色"_s, u"背景色"_s, u"渐变色"_s});
    const auto graded = [this] { return m_look.outlineSource == ShapeLook::OutlineGradient; };
    OnlyIf(m_form->Color(u"轮廓颜色设置"_s, m_look.outlineColor), u"轮廓颜色是渐变色时不起作用"_s,
           std::not_fn(graded));
    OnlyIf(AddGradientButton(u"轮廓渐变"_s, CShapeGradientSetDlg::Outline), u"轮廓颜色是渐变色时才起作用"_s,
           graded);
}

void CShapePropertyDlg::AddFillRows() {
    m_form->Heading(u"填充"_s);
    m_form->List(u"填充方式"_s, m_look.fill, {u"无填充"_s, u"单色填充"_s, u"渐变填充"_s});
    OnlyIf(m_form->Color(u"填充颜色"_s, m_look.fillColor), u"单色填充时才起作用"_s,
           [this] { return m_look.fill == ShapeLook::SolidFill; });
    const auto graded = [this] { return m_look.fill == ShapeLook::GradientFill; };
    const QString otherwise = u"渐变填充时才起作用"_s;
    OnlyIf(m_form->List(u"渐变方式"_s, m_look.gradientKind,
                        {u"方形渐变"_s, u"角度圆锥渐变"_s, u"圆形渐变"_s, u"多边形渐变"_s, u"线性渐变"_s}),
           otherwise, graded);
    OnlyIf(AddGradientButton(u"填充渐变"_s, CShapeGradientSetDlg::Fill), otherwise, graded);
    // The pointers lead into m_look itself, so the rows change the two coordinates in place. The
    // centre belongs to one shape: Write does not pass it on to the options, hence the rows need a
    // current shape.
    for (const auto& [label, offset] : {std::pair{u"中心左右"_s, &m_look.gradientOffset.rx()},
                                        {u"中心上下"_s, &m_look.gradientOffset.ry()}})
        OnlyIf(m_form->Number(label, *offset, -kFarthestCentre, kFarthestCentre),
               u"当前形状用渐变填充时才起作用"_s, [this, graded] { return Shape() && graded(); });
}

void CShapePropertyDlg::AddNodeRows() {
    m_form->Heading(u"节点"_s);
    OnlyWithShape(m_form->Check(u"显示节点"_s, m_look.showsNodes));
    m_form->Color(u"节点颜色"_s, m_look.nodeColor);
}

QWidget* CShapePropertyDlg::AddGradientButton(const QString& label, CShapeGradientSetDlg::Target target) {
    auto* button = new QPushButton(u"设置…"_s);
    connect(button, &QPushButton::clicked, this, [this, target] {
        // The dialog works directly on m_look, and each of its changes, including the return to
        // the old look on cancel, goes through Write like that of a row.
        CShapeGradientSetDlg(
            m_look, target, [this] { Write(); }, window())
            .exec();
    });
    return m_form->Add(label, button);
}

QLayout* CShapePropertyDlg::Buttons() {
    auto* row = new QHBoxLayout;
    for (const auto& [text, run] : {std::pair{u"合并到图像"_s, &MergeCurrentShape},
                                    {u"转为选区"_s, &CurrentShapeToSelection},
                                    {u"删除形状"_s, &DeleteCurrentShape}}) {
        auto* button = new OnceButton(text);
        // The function pointer is copied into the handler, which outlives the list that the loop
        // runs over.
        connect(button, &QPushButton::clicked, this, [this, run = run] { run(m_frame); });
        row->addWidget(button);
    }
    return row;
}

void CShapePropertyDlg::OnlyIf(QWidget* row, const QString& otherwise, std::function<bool()> counts) {
    // `counts` is asked within the callback, not once here, because its answer changes with m_look
    // and with the current shape.
    m_form->Follow([=] { EnableIfRead(row, counts(), otherwise); });
}

void CShapePropertyDlg::OnlyWithShape(QWidget* row) {
    OnlyIf(row, u"只对当前形状起作用：先画出或点选一个形状"_s, [this] { return Shape() != nullptr; });
}

void CShapePropertyDlg::Follow(CVEMODoc* document) {
    // Without this, a document left behind would go on refreshing the panel. A null document is
    // fine: Read then shows the look of the next shape.
    if (m_document) m_document->disconnect(this);
    m_document = document;
    if (document) connect(document, &CVEMODoc::OverlaysChanged, this, &CShapePropertyDlg::Read);
    Read();
}

// New tool colours go to the next shape only and replace colours set for it before; the current
// shape keeps its own. An outline with a gradient gets the foreground as its plain colour.
void CShapePropertyDlg::TakeToolColors() {
    ShapeLook& next = Options().shape;
    next.fillColor = next.nodeColor = Options().foreground;
    next.outlineColor =
        next.outlineSource == ShapeLook::Background ? Options().background : Options().foreground;
    Read();
}

void CShapePropertyDlg::Read() {
    const ShapeLook look = Shape() ? Shape()->look : NextShapeLook(Options());
    if (look == m_look && m_hadShape == (Shape() != nullptr)) return;  // as at every step of a drag
    m_hadShape = Shape() != nullptr;
    // Both copies start out equal, so the next Write sees just what a row has changed since.
    m_shown = m_look = look;
    m_form->Refresh();
}

// Passes an edit on in two ways: changed members to the options for later shapes, and the whole
// look to the current shape. If a shape of width 3 is set to 5, the next shapes get width 5 too,
// but not this shape's fill colour, which was not touched.
void CShapePropertyDlg::Write() {
    ToolOptions& options = Options();
    // Only a switch of the source fetches the tool colour. A colour picked by hand leaves the
    // source alone and so is not overwritten here.
    if (m_look.outlineSource != m_shown.outlineSource && m_look.outlineSource != ShapeLook::OutlineGradient)
        m_look.outlineColor =
            m_look.outlineSource == ShapeLook::Background ? options.background : options.foreground;
    // Must come before PassOnChanges, so that a gradient made just now reaches the options as
    // well.
    ProvideGradients(m_look, options);
    using L = ShapeLook;
    PassOnChanges(options.shape, m_look, m_shown, &L::outlineWidth, &L::outlineSource, &L::outlineColor,
                  &L::fillColor, &L::nodeColor, &L::gradientKind, &L::gradientAngle, &L::outlineGradient,
                  &L::fillGradient);
    // Only after PassOnChanges, which would otherwise find no difference.
    m_shown = m_look;
    m_form->Refresh();
    if (CShape* shape = Shape()) {
        // The look is stored before the signal goes out, so the Read that it causes finds it equal
        // to m_look and returns.
        shape->look = m_look;
        m_document->TellOverlaysChanged();
    } else {
        // Indexed by the fill value, in the order of the list of fillings: 0 for none gives Path,
        // 1 gives ColorFill, 2 gives GradientFill. A new kind of filling needs an entry here, or
        // the index runs past the end.
        constexpr int kBarRows[] = {ToolOptions::Path, ToolOptions::ColorFill, ToolOptions::GradientFill};
        // The filling of the next shape is kept as the bar's fill type, from which NextShapeLook
        // works it out again. That is why `fill` is missing from the members passed on above.
        options.m_nShapeFillType = kBarRows[m_look.fill];
        m_frame.Tools().TellChanged();
    }
}

}  // namespace

void AddShapePanel(CMainFrame& frame) {
    frame.AddPanel(u"ShapePanel"_s, u"形状属性"_s, IconOf(PanelIcon::ShapePanels),
                   new CShapePropertyDlg(frame), CMainFrame::PanelPlace::Shared);
}
