/*
 * Asks before something is lost that is seen on the canvas but not kept in the file. One check
 * gathers shapes, texts and unrecorded previews into a single question, the other warns of notes.
 * Both return true without asking when there is nothing to lose.
 */
#include "ui/shell/loose_objects.h"

#include <QMessageBox>

#include "core/document/preview_session.h"
#include "core/vector/shape_manager.h"
#include "core/vector/text_line_manager.h"

using namespace Qt::Literals::StringLiterals;

namespace {

bool Agrees(QWidget* window, const QString& question) {
    return QMessageBox::question(window, u"Vemo"_s, question, QMessageBox::Ok | QMessageBox::Cancel,
                                 QMessageBox::Cancel) == QMessageBox::Ok;
}

}  // namespace

bool AgreesWithoutLooseObjects(QWidget* window, const CVEMODoc& document, const QString& doing) {
    // Filled in step: what names the kinds for the sentence, how gives one line of advice for
    // each.
    QStringList what, how;
    if (document.Shapes().Count() > 0) {
        what << u"形状"_s;
        how << u"形状：在“形状属性”面板中按“合并到图像”。"_s;
    }
    if (document.Texts().HasText()) {
        what << u"文字"_s;
        how << u"文字：在图层类面板的“字段”页中按“转为图像”，之后文字不能再改。"_s;
    }
    if (PreviewSession::ShowsUnrecorded(document)) {
        what << u"预览效果"_s;
        how << u"预览效果：在它的面板或对话框中按“固定”、“完成”或“确定”。"_s;
    }
    if (what.isEmpty()) return true;
    // With shapes and texts, %1 becomes 形状和文字 and %3 two lines; doing fills both places of %2.
    const QString question = u"还有尚未并入图像的%1，%2的图像中不会有它们。仍要%2吗？\n\n%3"_s.arg(
        what.join(u"和"_s), doing, how.join(u'\n'));
    return Agrees(window, question);
}

QString LossByClosing(const CVEMODoc& document) {
    // One layer with notes is enough, as the text gives no number.
    for (int i = 0; i < document.LayerCount(); ++i)
        if (!document.Layer(i).notes.empty()) return u"图像上的注释不会存进文件，关闭后就没有了。"_s;
    return {};
}

bool AgreesToClose(QWidget* window, const CVEMODoc& document) {
    const QString loss = LossByClosing(document);
    return loss.isEmpty() || Agrees(window, u"图像已经保存。%1仍要关闭吗？"_s.arg(loss));
}
