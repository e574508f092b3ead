#include <QBuffer>
#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QPointer>
#include <algorithm>

#include "core/file/clipboard_picture.h"
#include "core/file/save_picture.h"
#include "core/layer/cut_out.h"
#include "core/picture/paint.h"
#include "core/picture/pixel_pass.h"
#include "ui/edit/edit_commands.h"
#include "ui/preview/changes_layer.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/busy.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// On one processor: the others may be gone with the application object.
void LayOnWhite(QImage& picture) {
    for (int y = 0; y < picture.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(picture.scanLine(y));
        std::transform(row, row + picture.width(), row, OnWhite);
    }
}

// The alpha of our own pictures means what it says, even where nothing of them is visible.
class OwnPicture : public QMimeData {
  public:
    // One clipboard manager drops the first, which must not be the one that keeps the alpha.
    QStringList formats() const override { return {u"image/bmp"_s, u"image/png"_s}; }

  protected:
    // Desktops fetch each copy at once, while the user waits, so it is packed lightly. Some fetch only when
    // the application object is gone: nothing here may need it.
    QVariant retrieveData(const QString& format, QMetaType type) const override {
        if (!formats().contains(format)) return QMimeData::retrieveData(format, type);
        QByteArray packed;
        QBuffer file(&packed);
        QImage picture = qvariant_cast<QImage>(imageData());
        const bool keepsAlpha = format == u"image/png";
        if (!keepsAlpha && IsSeenThrough(picture)) LayOnWhite(picture);
        picture.save(&file, keepsAlpha ? "PNG" : "BMP", 80);
        return packed;
    }
};

// False when the clipboard did not take it.
bool PutOnClipboard(QImage picture) {
    ForgetHiddenColors(picture);
    const QPointer<QMimeData> data = new OwnPicture;
    data->setImageData(picture);
    QGuiApplication::clipboard()->setMimeData(data);
    return data && QGuiApplication::clipboard()->mimeData() == data;
}

QImage PictureOnClipboard() {
    const BusyCursor busy;
    const QMimeData* data = QGuiApplication::clipboard()->mimeData();
    if (dynamic_cast<const OwnPicture*>(data)) return qvariant_cast<QImage>(data->imageData());
    return data ? ClipboardPicture(*data) : QImage();
}

void OnEditCopy(const CommandContext& context) {
    context.document->PutBackPreviews();
    const CLayerImage& layer = context.document->CurrentLayer();
    const QImage copy =
        layer.selection.IsValid() ? CopySelected(layer.picture, layer.selection) : layer.picture;
    if (copy.isNull()) return context.frame.Tell(u"内存不够，创建复制图失败"_s);
    if (!PutOnClipboard(copy)) context.frame.Tell(u"Unable to set Clipboard data"_s);
}

void OnEditCut(const CommandContext& context) {
    if (!HasSelectionOrTell(context)) return;
    context.document->PutBackPreviews();
    const CLayerImage& layer = context.document->CurrentLayer();
    const QImage cut = CopySelected(layer.picture, layer.selection);
    if (cut.isNull()) return context.frame.Tell(u"内存不够，创建剪切图失败"_s);
    if (!PutOnClipboard(cut)) return context.frame.Tell(u"无法在剪贴板建立数据"_s);
    ChangeLayer(
        context, u"剪切"_s,
        [selection = layer.selection](QImage& picture) { ClearSelected(picture, selection); },
        Scope::Unconfined);
}

void OnEditPaste(const CommandContext& context) {
    const QImage picture = PictureOnClipboard();
    if (picture.isNull()) return context.frame.Tell(u"剪贴板里没有可以粘贴的图像"_s);
    auto layer = std::make_unique<CLayerImage>(picture, u"黏贴"_s);
    layer->mode = context.document->Mode();
    context.document->AddLayer(std::move(layer), u"黏贴"_s);
}

void OnEditPasteInto(const CommandContext& context) {
    const QImage picture = PictureOnClipboard();
    if (picture.isNull())
        return context.frame.Tell(
            u"内存中无图像，必须先使用“剪切”或者“复制”保障内存中有图像，然后可以移动选区到需要黏贴到的地方。"_s);
    if (HasSelectionOrTell(context)) OpenPasteInDialog(context, picture);
}

}  // namespace

void AddClipboardCommands(CMainFrame& frame) {
    CommandTable& commands = frame.Commands();
    commands.Handle(kEditCopy, OnEditCopy);
    commands.Handle(kEditCut, OnEditCut);
    commands.Handle(kEditPasteAsNew, OnEditPaste);
    commands.Handle(kEditPasteInto, OnEditPasteInto);
    // An empty offer, since giving the clipboard up leaves what another program has put there.
    commands.Handle(kEditClearClipboard,
                    [](const CommandContext&) { QGuiApplication::clipboard()->setMimeData(new QMimeData); });
}
