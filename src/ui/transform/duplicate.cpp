/*
 * Asks for a name and opens the current layer as a document of its own, with the layer's
 * properties and the colour profile carried over. Previews are put back before the question, and
 * once more before the layer is read for the copy.
 */
#include <QLabel>
#include <memory>

#include "ui/shell/main_frame.h"
#include "ui/transform/image_commands.h"
#include "ui/widgets/ask.h"
#include "ui/widgets/bound_form.h"

using namespace Qt::Literals::StringLiterals;

namespace {

struct CImageCopyDlg {
    QString sourceName;
    QString newName;

    void Rows(BoundForm& form) {
        auto* source = new QLabel(sourceName);
        source->setTextFormat(Qt::PlainText);
        form.Add(u"复制"_s, source);
        form.Text(u"为"_s, newName, 255);
        form.setMinimumWidth(320);
    }
};

// The current layer alone, with a history that begins here.
std::unique_ptr<CVEMODoc> DuplicateOf(CVEMODoc& document, const QString& title) {
    document.PutBackPreviews();
    const CLayerImage& from = document.CurrentLayer();
    auto copy = std::make_unique<CVEMODoc>(from.WholePicture(), title, from.mode);
    copy->iccProfile = document.iccProfile;
    CLayerImage& to = copy->CurrentLayer();
    to.name = from.name;
    to.kind = from.kind;
    to.visible = from.visible;
    to.opacity = from.opacity;
    to.blendMode = from.blendMode;
    to.extraChannels = from.extraChannels;
    to.deletedChannels = from.deletedChannels;
    // The copy drops its own steps too, and the opening step comes last, when the layer already
    // has its name, mode and channels.
    to.steps.clear();
    to.position = -1;
    copy->AddHistoryStep(u"复制图像"_s, StepKind::Opening);
    return copy;
}

}  // namespace

CommandHandler DuplicatesImage() {
    // The counter lives as long as the handler and grows only when the name is left as it was: two
    // copies of "a" become 复制0a and 复制1a, while a changed name shows the present number without
    // using it up.
    return [counter = std::make_shared<int>(0)](const CommandContext& context) {
        context.document->PutBackPreviews();
        CImageCopyDlg names{context.document->Title(), context.document->Title()};
        if (!Ask(&context.frame, u"复制图像"_s, names)) return;
        const QString title = u"复制"_s + QString::number(*counter) + names.newName;
        if (names.newName == names.sourceName) ++*counter;
        context.frame.AddDocument(DuplicateOf(*context.document, title));
    };
}
