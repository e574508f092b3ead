/*
 * Carries out the commands on slices: dividing a layer evenly, deleting, editing the content of
 * one slice and saving the page as HTML. The dialogs are plain structs whose Rows fills a form
 * bound to their fields, and Ask tells whether the result is to be used. Changes go straight into
 * the document's slice set, followed by a notice to the overlays where the drawing changes. Saving
 * first renders the page, then asks about pictures that would be replaced, and writes last.
 */
#include "ui/tools/shape/slice_commands.h"

#include <QMessageBox>

#include "core/document/compositor.h"
#include "core/document/preview_session.h"
#include "core/document/slice_html.h"
#include "ui/shell/loose_objects.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/ask.h"
#include "ui/widgets/bound_form.h"
#include "ui/widgets/busy.h"
#include "ui/widgets/enable_if_read.h"
#include "ui/widgets/file_dialog_ex.h"
#include "ui/widgets/long_work.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CSliceSplitDlg {
    bool across = true, down = true;
    int columns = 1, rows = 1;

    void Rows(BoundForm& form) {
        const auto direction = [&](const QString& text, bool& split, int& count, const QString& unit) {
            form.Check(text, split);
            ValueRow* number = form.Number({}, count, 1, 100, unit);
            // The row pointer is copied because it is local to this call, while split refers to
            // the field of the struct and so shows the present state of the tick. The struct must
            // live as long as the form.
            form.Follow([number, &split] { EnableIfRead(number, split, u"这个方向没有勾选，不划分"_s); });
        };
        direction(u"水平划分"_s, across, columns, u"个横向切片，平均划分"_s);
        direction(u"垂直划分"_s, down, rows, u"个纵向切片，平均划分"_s);
    }
};

struct CSliceContentDlg {
    CSliceRecord slice;
    int type = 0;

    void Rows(BoundForm& form) {
        constexpr int kLongest = 2000, kLeastWidth = 380;
        EnableIfRead(form.List(u"类型："_s, type, {u"图像"_s, u"无图像"_s}), false,
                     u"不起作用：每个切片都存为图像"_s);
        form.Text(u"名称:"_s, slice.name, kLongest)->setToolTip(u"图片文件名的开头"_s);
        form.Text(u"URL:"_s, slice.url, kLongest)->setToolTip(u"点击这个切片时打开的网址"_s);
        form.Text(u"目标:"_s, slice.target, kLongest)->setToolTip(u"在哪个窗口中打开，例如 _blank"_s);
        form.Text(u"文本:"_s, slice.text, kLongest)->setToolTip(u"浏览器状态栏中的文字"_s);
        form.Text(u"Alt:"_s, slice.alt, kLongest)->setToolTip(u"图片不能显示时代替它的文字"_s);
        form.setMinimumWidth(kLeastWidth);
    }
};

// What the canvas shows where the sliced layer lies, so that a caption on a layer of its own goes along.
QImage PictureOfPage(const CVEMODoc& document) {
    // Flatten serves when there is no sliced area or just one layer. Otherwise the layers are
    // composed over the area at its own size, without scaling.
    const QRect area = document.SlicedRect();
    return area.isEmpty() || document.LayerCount() == 1 ? Flatten(document)
                                                        : Compose(document, area, area.size());
}

}  // namespace

int LayerToSlice(const CVEMODoc& document) {
    if (document.CurrentLayer().kind != LayerKind::Text) return document.CurrentIndex();
    // Searches from the top down and stops at 0 without testing it, so the bottom layer is also
    // the answer when none matches. With four layers and slices on layer 1, a current caption
    // gives 3, 2, 1 and returns 1.
    int index = document.LayerCount() - 1;
    while (index > 0 && document.Layer(index).id != document.Slices().LayerId()) --index;
    return index;
}

void OnSliceSplitEvenly(CMainFrame& frame) {
    CVEMODoc* document = frame.ActiveDocument();
    CSliceSplitDlg split;
    if (!document || !Ask(&frame, u"平均创建切片"_s, split)) return;
    const CLayerImage& layer = document->Layer(LayerToSlice(*document));
    // A direction without a tick counts as one part, whatever its number says: 4 columns and 3
    // rows with the second tick off give 4 by 1.
    document->Slices().SplitEvenly(layer.id, split.across ? split.columns : 1, split.down ? split.rows : 1,
                                   layer.picture.size());
    document->TellOverlaysChanged();
}

void OnSliceDeleteAll(CMainFrame& frame) {
    if (CVEMODoc* document = frame.ActiveDocument()) {
        // Replaces the whole set by a fresh one, instead of removing the records one by one.
        document->Slices() = {};
        document->TellOverlaysChanged();
    }
}

void OnSliceDeleteCurrent(CMainFrame& frame, QPoint point) {
    if (CVEMODoc* document = frame.ActiveDocument()) {
        document->Slices().DeleteAt(point);
        document->TellOverlaysChanged();
    }
}

void OnSliceEditContent(CMainFrame& frame, QPoint point) {
    CVEMODoc* document = frame.ActiveDocument();
    // No document and no slice at the point both end up as -1.
    const int index = document ? document->Slices().IndexAt(point) : -1;
    if (index < 0) return;
    // The dialog works on a copy of the record, so cancelling leaves the slice as it was.
    CSliceContentDlg content{document->Slices().slices[index]};
    if (Ask(&frame, u"切片内容编辑"_s, content)) document->Slices().slices[index] = content.slice;
}

void OnSliceSaveHtml(CMainFrame& frame) {
    CVEMODoc* document = frame.ActiveDocument();
    if (!document || !AgreesWithoutLooseObjects(&frame, *document, u"保存"_s)) return;
    CFileDialogEx dialog(CFileDialogEx::Save, u"保存为HTML"_s, {u"HTML文件与图像文件夹 (*.html *.htm)"_s},
                         &frame);
    if (dialog.exec() != QDialog::Accepted) return;
    const QString path = dialog.Path();
    QImage picture;
    // The picture is made inside both calls and comes out through the captured variable, which
    // stays null if the rendering fails.
    PreviewSession::SetAside(*document, [&] { picture = Busily([&] { return PictureOfPage(*document); }); });
    if (picture.isNull()) return frame.Tell(u"内存不足，无法保存图像"_s);
    const SliceHtml page(document->Slices(), picture, document->Title(), document->CurrentIndex());
    const QString question =
        u"文件夹 %1 中已经有同名的图片，可能属于别的网页。要替换它们吗？"_s.arg(SliceHtml::kFolder);
    // The question comes up just when pictures would be replaced, and any answer but Ok ends the
    // command before a file is written.
    if (page.ReplacesPictures(path) &&
        QMessageBox::question(&frame, u"Vemo"_s, question, QMessageBox::Ok | QMessageBox::Cancel) !=
            QMessageBox::Ok)
        return;
    Status written;
    const Status ran = RunLong(
        &frame, [&] { written = page.ExportHtml(path); }, u"正在保存网页…"_s);
    // There are two results: ran is for the long work as such, written for the export inside it.
    // The export's result counts only if the work ran.
    frame.Succeeded(ran ? written : ran);
}
