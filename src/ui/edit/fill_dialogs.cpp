/*
 * Provides the dialogs for filling, stroking and laying on a skin texture. Each is a struct whose
 * Rows binds the controls and whose Apply changes the picture by the bound values. Fill and stroke
 * start with the layer's selection and the foreground colour of the tools, and open only when
 * there is a selection. The skin texture works without one.
 */
#include "core/base/folders.h"
#include "core/file/load_picture.h"
#include "core/layer/pattern.h"
#include "core/layer/skin_texture.h"
#include "core/layer/stroke_edge.h"
#include "ui/canvas/tool_settings.h"
#include "ui/edit/edit_commands.h"
#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/picture_file_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// One of the program's own textures, so that there is something to see before a file is chosen.
QImage OwnTexture(const QString& name) {
    // A texture that cannot be loaded gives a null picture and no message, so whoever uses the
    // result has to reckon with null.
    const Result<LoadedPicture> loaded = LoadPicture(DataPath(u"mask/"_s + name));
    return loaded ? loaded->picture : QImage();
}

struct CEditFillDlg {
    explicit CEditFillDlg(const CommandContext& context)
        : selection(context.document->CurrentLayer().selection),
          color(context.frame.Tools().options.foreground) {}

    // In the order of the list in Rows, since `content` holds the row chosen there.
    enum Content { Color, Pattern };
    CObjSelect selection;
    int content = Color;
    QRgb color;
    QImage pattern = OwnTexture(u"05-wood.png"_s);
    int scale = 100;
    int mode = 0;
    int opacity = 100;

    void Rows(BoundForm& form) {
        form.List(u"内容"_s, content, {u"颜色"_s, u"图案"_s});
        QWidget* const colorRow = form.Color(u"颜色"_s, color);
        QWidget* const patternRows[] = {AddPictureFileRow(form, u"图案"_s, pattern),
                                        form.Number(u"图案缩放"_s, scale, 10, 500, u"%"_s)};
        form.Modes(u"模式"_s, mode);
        form.Number(u"不透明度"_s, opacity, 0, 100, u"%"_s);
        // Apply reads either the colour or the pattern with its scale, so the rows of the other
        // content are disabled. Mode and opacity count for both and stay enabled.
        form.Follow([=, this] {
            const QString why = u"对现在选的“内容”不起作用"_s;
            EnableIfRead(colorRow, content == Color, why);
            for (QWidget* row : patternRows) EnableIfRead(row, content == Pattern, why);
        });
    }
    void Apply(QImage& picture) const {
        // Without a pattern there is nothing to lay, and the picture stays as it is. A fill with
        // colour goes on, whatever became of the pattern.
        if (content == Pattern && pattern.isNull()) return;
        // The rows cover the whole picture, and the selection confines them. The colour is made
        // opaque first, so that its own alpha does not weaken the fill on top of the chosen
        // opacity.
        LayRows(picture, picture.rect(), selection,
                {.mode = ModeAt(ModeList::Pixel, mode), .opacity = PercentToByte(opacity)},
                content == Color
                    ? ColorRows(WithAlpha(color, 255))
                    : PatternRows(pattern, {.tile = TileSize(pattern.size(), scale)}, picture.size()));
    }
};

struct CEditEdgeDlg {
    explicit CEditEdgeDlg(const CommandContext& context)
        : selection(context.document->CurrentLayer().selection),
          stroke{.color = context.frame.Tools().options.foreground} {}

    CObjSelect selection;
    EdgeStroke stroke;
    int mode = 0;

    void Rows(BoundForm& form) {
        form.Number(u"宽度"_s, stroke.width, 1, 100, u"像素"_s);
        form.List(u"位置"_s, stroke.place, {u"内部"_s, u"居中"_s, u"外部"_s});
        form.Modes(u"模式"_s, mode);
        form.Number(u"不透明度"_s, stroke.opacity, 0, 100, u"%"_s);
    }
    void Apply(QImage& picture) const {
        EdgeStroke chosen = stroke;
        // The form binds `mode` as a row of its list, so the mode inside `stroke` is filled in
        // only here, in the copy.
        chosen.mode = ModeAt(ModeList::Pixel, mode);
        StrokeEdge(picture, selection, chosen);
    }
};

struct CEditPastePicDlg {
    QImage texture = OwnTexture(u"11-leather.png"_s);
    int scale = 100;
    int strength = 50;

    void Rows(BoundForm& form) {
        AddPictureFileRow(form, u"纹理"_s, texture);
        form.Number(u"缩放"_s, scale, 10, 500, u"%"_s);
        form.Number(u"强度"_s, strength, 0, 100, u"%"_s);
    }
    void Apply(QImage& picture) const { ApplySkinTexture(picture, texture, scale, strength); }
};

// The inner handler is built once, at registration, and kept in the lambda. The selection is
// checked anew each time the command runs, before the dialog opens.
template <class Values>
CommandHandler OpensDialogForSelection(const QString& title, const QString& step) {
    return [open = OpensDialog<Values>({.title = title, .step = step, .scope = Scope::Unconfined})](
               const CommandContext& context) {
        if (HasSelectionOrTell(context)) open(context);
    };
}

}  // namespace

void AddFillCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kEditFill, OpensDialogForSelection<CEditFillDlg>(u"填充"_s, u"填充"_s));
    commands.Handle(kEditStroke, OpensDialogForSelection<CEditEdgeDlg>(u"边缘"_s, u"描边"_s));
    // Its Apply takes no selection, unlike the two above, so it is registered without the check
    // and leaves the scope at its default.
    commands.Handle(kEditSkinTexture,
                    OpensDialog<CEditPastePicDlg>({.title = u"皮肤贴图"_s, .step = u"皮肤贴图"_s}));
}
