/*
 * Shows two pairs of slice sizes in read-only fields and offers buttons that run the slice
 * functions on the main window. The sizes are read from the tool options each time OptionsChanged
 * is sent; nothing flows back from the fields.
 */
#include "ui/panels/slice_page.h"

#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

#include "ui/canvas/tool_settings.h"
#include "ui/shell/main_frame.h"
#include "ui/tools/shape/slice_commands.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QWidget* Sizes(ToolSettings& tools) {
    auto* group = new QGroupBox(u"尺寸"_s);
    auto* grid = new QGridLayout(group);
    // The connection keeps a reference to the value, not a copy, so the number must live in the
    // tool settings as long as the field does.
    const auto add = [&](const QString& label, const int& value) {
        auto* field = new QLineEdit;
        field->setObjectName(label);
        field->setReadOnly(true);
        field->setFocusPolicy(Qt::NoFocus);
        field->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        // Each call adds a label and a field, so the count goes 0, 2, 4, 6: the third pair finds 4
        // and starts row 1 at column 0.
        const int count = grid->count();
        grid->addWidget(new QLabel(label), count / 4, count % 4);
        grid->addWidget(field, count / 4, count % 4 + 1);
        grid->setColumnStretch(count % 4 + 1, 1);
        // A negative size means there is none to show, and leaves the field blank.
        QObject::connect(&tools, &ToolSettings::OptionsChanged, field,
                         [field, &value] { field->setText(value < 0 ? QString() : QString::number(value)); });
    };
    // rwidth() gives a reference to the member itself; width() would give a temporary that is gone
    // before the first signal.
    add(u"实际长"_s, tools.options.sliceInPicture.rwidth());
    add(u"实际高"_s, tools.options.sliceInPicture.rheight());
    add(u"屏幕长"_s, tools.options.sliceOnScreen.rwidth());
    add(u"屏幕高"_s, tools.options.sliceOnScreen.rheight());
    return group;
}

}  // namespace

CPropertyLayerSliceDlg::CPropertyLayerSliceDlg(CMainFrame& frame) {
    auto* grid = new QGridLayout(this);
    grid->addWidget(Sizes(frame.Tools()), 0, 0, 1, 2);
    const auto button = [&](const QString& text, void (*run)(CMainFrame&)) {
        auto* made = new QPushButton(text);
        connect(made, &QPushButton::clicked, this, [&frame, run] { run(frame); });
        return made;
    };
    grid->addWidget(button(u"平均创建切片"_s, OnSliceSplitEvenly), 1, 0);
    grid->addWidget(button(u"删除所有切片"_s, OnSliceDeleteAll), 1, 1);
    grid->addWidget(button(u"保存全图为HTML"_s, OnSliceSaveHtml), 2, 0, 1, 2);
    grid->setRowStretch(3, 1);
}
