/*
 * Fills the brush panel with its pages and keeps the tabs in step with the tool. Each ToolChanged
 * leads to ShowPagesFor, which shows the tabs that the tool uses, hides the rest and leaves a page
 * that has just lost its tab.
 */
#include "ui/brush/brush_panel.h"

#include "core/tools/tool_brush.h"
#include "ui/brush/brush_page.h"
#include "ui/canvas/tool_settings.h"
#include "ui/shell/main_frame.h"

using namespace Qt::Literals::StringLiterals;

CRBrushProperty::CRBrushProperty(CMainFrame& frame) {
    AddPage(Shape, u"形状"_s, new CBrushEngine(frame), u"右工具栏-画笔类-形状"_s);
    AddPage(Texture, u"纹理"_s, new CRBrushProperty_Mask(frame), u"右工具栏-画笔类-纹理"_s);
    AddPage(Mix, u"笔尖与图层结合方式"_s, new CRBrushProperty_Mix(frame), u"右工具栏-画笔类-结合方式"_s);
    AddPage(Element, u"多笔尖"_s, new CRBrushProperty_Element(frame), u"右工具栏-画笔类-多笔尖"_s);
    AddPage(Color, u"动作更替"_s, new CRBrushProperty_Clr(frame), u"右工具栏-画笔类-动作更替"_s);
    // An option bar may ask for a page that the tool hides.
    connect(this, &CStackDialog::PageChanged, this, [this](int page) { ShowTab(page, true); });
    connect(&frame.Tools(), &ToolSettings::ToolChanged, this, &CRBrushProperty::ShowPagesFor);
}

void CRBrushProperty::ShowPagesFor(ToolId tool) {
    const BrushPages pages = BrushPagesOf(tool);
    // The order has to be that of the enum, since CurrentPage() serves as an index into this array
    // below.
    const std::pair<int, bool> tabs[] = {{Shape, pages.shape},
                                         {Texture, pages.texture},
                                         {Mix, pages.mix},
                                         {Element, pages.element},
                                         {Color, pages.color}};
    for (const auto& [page, used] : tabs) ShowTab(page, used);
    // A page that the tool still uses stays open. Otherwise Shape is opened, or Texture for a tool
    // without a shape.
    if (!tabs[CurrentPage()].second) SetPage(pages.shape ? Shape : Texture);
}
