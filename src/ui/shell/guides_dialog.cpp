/*
 * Puts the settings for grid, rulers and workspace colour behind the command kGuides, which edits
 * a copy in a dialog and hands it to the frame.
 */
#include "ui/shell/guides_dialog.h"

#include "ui/shell/main_frame.h"
#include "ui/widgets/ask.h"
#include "ui/widgets/bound_form.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CGuidesDlg {
    bool showGrid;
    bool showRulers;
    QRgb workspace;

    void Rows(BoundForm& form) {
        form.Check(u"显示网格"_s, showGrid);
        form.Check(u"显示标尺"_s, showRulers);
        form.Color(u"工作区底色"_s, workspace);
    }
};

}  // namespace

void AddGuidesCommand(CMainFrame& frame) {
    frame.Commands().Handle(kGuides, [](const CommandContext& c) {
        // Filled by position, so the order of the fields matters. The frame changes only if Ask
        // returns true.
        CGuidesDlg guides{c.frame.ShowGrid(), c.frame.ShowRulers(), c.frame.WorkspaceColor()};
        if (Ask(&c.frame, u"视图辅助线"_s, guides))
            c.frame.SetDisplay(guides.showGrid, guides.showRulers, guides.workspace);
    });
}
