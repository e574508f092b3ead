/*
 * Connects opening and saving with the main frame. An opened path passes a check of its file type
 * before the frame gets it; for saving, the document is flattened into one picture and sent with
 * its colour data through the save dialog.
 */
#include "ui/file/file_commands.h"

#include "core/document/compositor.h"
#include "core/file/file_types.h"
#include "ui/file/file_open_dialog.h"
#include "ui/file/file_save_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/picture_file_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Told while the picture is being chosen, so that nobody has to click a message away for each photo.
QString ProfileNote(const ColorSettings& colors) {
    // With an empty note the open dialog keeps its profile line hidden.
    if (!colors.m_bAskWhenOpening) return {};
    if (!colors.m_bSaveProfileSeparately) return u"该图包含色彩文件信息。"_s;
    return u"该图包含色彩文件信息,如果打开该图,我们将把它存到My色彩文件文件夹,方便您使用颜色管理器查看和使用该色彩文件。"_s;
}

void Open(const CommandContext& context) {
    const std::optional<QString> path = AskPictureToOpen(&context.frame, ProfileNote(context.frame.colors));
    if (!path) return;
    if (IsPictureFile(*path))
        context.frame.OpenPicture(*path);
    else
        context.frame.Tell(u"该文件非指定的格式文档,无法打开"_s);
}

SaveResult Save(CMainFrame& frame, CVEMODoc& document) {
    SaveRequest request;
    request.picture = Busily([&] { return Flatten(document); });
    if (request.picture.isNull()) {
        frame.Tell(u"内存不足，无法保存图像"_s);
        return SaveResult::Failed;
    }
    request.path = document.Path();
    request.colors = frame.colors;
    request.embeddedProfile = document.iccProfile;
    // The mode of the last layer decides for the whole document which formats are offered.
    request.isCmyk = document.Layer(document.LayerCount() - 1).mode == ColorMode::Cmyk;
    const SaveResult result = AskAndSave(&frame, request);
    // The request gets the new path only after a successful save, so a cancelled or failed one
    // leaves the document's path alone.
    if (result == SaveResult::Saved) document.SetPath(request.path);
    return result;
}

}  // namespace

void AddFileCommands(CMainFrame& frame) {
    SetPictureFileChooser([](QWidget* parent) { return AskPictureToOpen(parent); });
    frame.Commands().Handle(kFileOpen, Open);
    frame.SetSaver([&frame](CVEMODoc& document) { return Save(frame, document); });
}
