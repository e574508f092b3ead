/*
 * Joins the mesh view and the rows of radial effects to one ShapeAdjustment. Rows write their
 * values and Changed leads to Preview, while the view changes the mesh directly. The page has no
 * picture to show until SetThumbnail is called.
 */
#include "ui/transform/shape_adjust_page.h"

#include <QCheckBox>

#include "ui/transform/mesh_view.h"
#include "ui/transform/unified_adjust_dialog.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

// The lists are bound to ints, so the mesh's enums are copied to them here and back in Preview.
// The view refers to m_shape.mesh itself, so Shape includes a drag without any signal.
CShapeAdjustPage::CShapeAdjustPage(const QImage& ground)
    : m_edgesRow(static_cast<int>(m_shape.mesh.edges)),
      m_frontRow(static_cast<int>(m_shape.mesh.front)),
      m_view(new MeshView(m_shape.mesh)) {
    m_view->SetGround(ground);
    auto* form = new BoundForm;
    form->List({}, m_edgesRow, {u"曲线构成"_s, u"直线构成"_s});
    form->List(u"扭曲方向设置"_s, m_frontRow,
               {u"左上在前"_s, u"左下在前"_s, u"右上在前"_s, u"右下在前"_s, u"选定为前"_s});
    auto* preview = new QCheckBox(u"预览"_s);
    preview->setChecked(true);
    EnableIfRead(preview, false, u"不起作用：预览图总是随时更新"_s);
    form->Add({}, preview);
    form->Gap();
    form->Number(u"鱼眼变形"_s, m_shape.fisheye, -100, 100);
    form->Number(u"漩涡变形"_s, m_shape.swirl, -180, 180);
    form->Number(u"径向缩放"_s, m_shape.zoom, 0, 100);
    form->Number(u"径向旋转"_s, m_shape.rotation, 0, 180);
    connect(form, &BoundForm::Changed, this, &CShapeAdjustPage::Preview);
    LayOutUnifiedPage(*this, m_view, form);
}

void CShapeAdjustPage::SetThumbnail(const QImage& thumbnail) {
    m_thumbnail = thumbnail;
    Preview();
}

void CShapeAdjustPage::Preview() {
    m_shape.mesh.edges = static_cast<Mesh::Edges>(m_edgesRow);
    m_shape.mesh.front = static_cast<Mesh::Front>(m_frontRow);
    // Each preview starts from the untouched thumbnail, so effects do not pile up.
    QImage picture = m_thumbnail;
    ApplyRadialEffects(picture, m_shape, m_thumbnail.height());
    m_view->SetPicture(picture);
}
