/*
 * Lets the user add to a selection or take from it with an elliptical pen, through a modeless
 * dialog and a tool that it lends to the view. At each press the tool asks the dialog for the pen,
 * then writes straight into the layer's selection and tells the document after each move. Return
 * and Esc on the canvas close the dialog; another tool, layer or document accepts it.
 */
#include "ui/select/select_manual_dialog.h"

#include <QButtonGroup>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QRadioButton>
#include <QVBoxLayout>
#include <optional>

#include "core/select/manual_pen.h"
#include "ui/canvas/rubber_line.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Draws into the selection as its dialog says, and shows the pen's outline at the mouse.
class ManualPenTool : public CanvasTool {
  public:
    ManualPenTool(CVEMOView& view, CSelectManualDlg& dialog) : CanvasTool(view), m_dialog(dialog) {
        connect(&view, &CVEMOView::PointerLeft, this, [this] {
            m_mouse.reset();
            Repaint();
        });
    }

    void Press(const CanvasEvent& event) override {
        // Kept for Cancel, which takes back this one stroke and leaves the earlier ones.
        m_before = Layer().selection;
        // A number that is being typed counts now; the dialog may not know yet that it was left.
        if (QWidget* field = m_dialog.focusWidget()) field->clearFocus();
        // Size and way hold for the whole stroke; what is changed in the dialog counts from the
        // next press.
        m_pen.emplace(m_dialog.Pen().width(), m_dialog.Pen().height(), m_dialog.Adds());
        m_pen->Press(event.layer);
    }
    void Move(const CanvasEvent& event) override {
        Hover(event);
        // Without a pressed button only the outline follows the mouse.
        if (!m_pen) return;
        m_pen->MoveTo(event.layer, Layer().selection, Layer().Bounds());
        Document().TellSelectionChanged();
    }
    void Hover(const CanvasEvent& event) override {
        m_mouse = event.canvas;
        Repaint();
    }
    void Release(const CanvasEvent&) override { m_pen.reset(); }
    void Cancel() override {
        if (!m_pen) return;
        m_pen.reset();
        Layer().selection = m_before;
        Document().TellSelectionChanged();
    }
    bool Key(QKeyEvent& event) override {
        const bool enter = event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
        if (!enter && event.key() != Qt::Key_Escape) return false;
        // This gives the tool back to the view, so nothing of the tool is used afterwards.
        m_dialog.done(enter ? QDialog::Accepted : QDialog::Rejected);
        return true;
    }
    void Paint(QPainter& painter, const ViewMap& map) override {
        if (!m_mouse) return;
        const QSize pen = m_dialog.Pen();
        QPainterPath outline;
        // Width and height are measured from the middle: a pen of 20 by 10 at (100, 100) has its
        // outline from (80, 90), 40 wide and 20 high.
        outline.addEllipse(map.ToView(QRectF(*m_mouse - QPoint(pen.width(), pen.height()), 2 * pen)));
        painter.setRenderHint(QPainter::Antialiasing);
        DrawRubberLine(painter, outline);
    }

  private:
    CSelectManualDlg& m_dialog;
    std::optional<ManualSelectionPen> m_pen;  // while it draws
    CObjSelect m_before;
    std::optional<QPoint> m_mouse;  // on the canvas
};

}  // namespace

CSelectManualDlg::CSelectManualDlg(CVEMOView& view)
    : SelectionDialog(u"手动增减"_s, view),
      m_width(new ValueRow(u"宽："_s, 1, 200, 20, u"像素"_s)),
      m_height(new ValueRow(u"高："_s, 1, 200, 20, u"像素"_s)),
      m_way(new QButtonGroup(this)) {
    setAttribute(Qt::WA_DeleteOnClose);
    Rows()->addWidget(m_width);
    Rows()->addWidget(m_height);
    auto* ways = new QHBoxLayout;
    for (const QString& text : {u"增加选区"_s, u"减少选区"_s}) {
        auto* button = new QRadioButton(text);
        // The number of buttons before this one is its id: 0 adds and 1 takes away. Adds depends
        // on this order.
        m_way->addButton(button, static_cast<int>(m_way->buttons().size()));
        ways->addWidget(button);
    }
    ways->addStretch();
    m_way->button(0)->setChecked(true);
    Rows()->addLayout(ways);
    Say(u"在图像上拖动，增减选区"_s);

    // The view owns the tool, which refers to this dialog, so it has to be given back before the
    // dialog is deleted.
    view.LendTool(std::make_unique<ManualPenTool>(view, *this), Qt::CrossCursor);
    // Whoever chooses another tool, layer or picture is content with the selection as it is.
    connect(&view, &CVEMOView::ToolGivenBack, this, &QDialog::accept);
    connect(view.GetDocument(), &CVEMODoc::CurrentLayerChanged, this, &QDialog::accept);
    connect(&FrameOf(view), &CMainFrame::ActiveDocumentChanged, this, &QDialog::accept);
}

QSize CSelectManualDlg::Pen() const {
    return {m_width->Int(), m_height->Int()};
}

bool CSelectManualDlg::Adds() const {
    return m_way->checkedId() == 0;
}

QRect CSelectManualDlg::KeepFree() const {
    return View().GetDocument()->CurrentRect();
}

void CSelectManualDlg::done(int result) {
    // The connections go first: giving the tool back makes the view emit ToolGivenBack, which
    // would otherwise accept the dialog and enter this method again, even after a rejection.
    View().disconnect(this);
    View().GetDocument()->disconnect(this);
    FrameOf(View()).disconnect(this);
    SelectionDialog::done(result);
    View().GiveToolBack();
}
