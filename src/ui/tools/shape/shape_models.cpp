/*
 * Offers the picture files of a data folder as figures in a tool window. Changes of the tool and
 * of the active document both lead to FollowTool, which shows or hides the window. The drawing
 * side asks for the chosen figure with LoadSelectedModel, which reads the file anew on each call.
 */
#include "ui/tools/shape/shape_models.h"

#include <QVBoxLayout>

#include "core/base/folders.h"
#include "core/file/load_picture.h"
#include "ui/canvas/tool_settings.h"
#include "ui/canvas/view.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/picture_list.h"

using namespace Qt::Literals::StringLiterals;

CFreeShapeModelDlg::CFreeShapeModelDlg(CMainFrame& frame)
    : QDialog(&frame, Qt::Tool), m_frame(frame), m_list(new PictureList(this)) {
    setWindowTitle(u"自由形状模板"_s);
    setAttribute(Qt::WA_ShowWithoutActivating);
    auto* column = new QVBoxLayout(this);
    column->addWidget(m_list);
    m_list->SetFolder(DataPath(u"ShapeModel"_s));
    // first() must not be called on an empty list, so an empty folder leaves nothing chosen.
    if (!m_list->Files().isEmpty()) m_list->SetPicture(m_list->Files().first());
    resize(260, 420);
    connect(&frame.Tools(), &ToolSettings::ToolChanged, this, &CFreeShapeModelDlg::FollowTool);
    connect(&frame, &CMainFrame::ActiveDocumentChanged, this, &CFreeShapeModelDlg::FollowTool);
}

QImage CFreeShapeModelDlg::LoadSelectedModel() const {
    const QString path = m_list->Picture();
    if (path.isEmpty()) return {};
    const auto loaded = LoadPicture(path);
    return loaded ? loaded->picture : QImage();
}

// Comes up at the right side of the canvas, without taking the keys.
void CFreeShapeModelDlg::FollowTool() {
    const CVEMOView* view = m_frame.ActiveView();
    const bool inUse = view && m_frame.Tools().Current() == kToolCustomShape;
    // Placed just when it comes up, so a window that the user has moved stays put while the tool
    // remains in use. For a canvas of 1000 by 800 and a window of 260 by 420 the point is (716,
    // 190).
    if (inUse && !isVisible()) {
        const QWidget* canvas = view->viewport();
        move(canvas->mapToGlobal(QPoint(canvas->width() - width() - 24, (canvas->height() - height()) / 2)));
    }
    setVisible(inUse);
}
