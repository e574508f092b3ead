#include <QDir>
#include <QLineEdit>
#include <map>
#include <memory>
#include <optional>

#include "core/document/preview_session.h"
#include "ui/devices/print.h"
#include "ui/devices/print_area_dialog.h"
#include "ui/devices/print_dialog.h"
#include "ui/devices/print_setup_dialog.h"
#include "ui/shell/loose_objects.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/progress_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// What later prints begin with. Only what was confirmed gets here.
struct Remembered {
    std::optional<PrintSetup> setup;
    std::map<int, PrintArea> areas;  // by the document's serial number
};

// Until something is confirmed, the system's own printer counts, also one that was switched on late.
PrintSetup SetupOf(const Remembered& remembered) {
    return remembered.setup ? *remembered.setup : PrintSetup::Usual();
}

// Where the toolkit proposes only a folder for a PDF file, the document gives it a name. The printer gets
// none: that would turn a real one into a PDF file.
void ProposeFileName(const QPrintDialog& dialog, const QString& title) {
    auto* field = dialog.findChild<QLineEdit*>(u"filename"_s);
    if (field && QFileInfo(field->text()).isDir())
        field->setText(QDir(field->text()).filePath(QFileInfo(title).completeBaseName() + u".pdf"_s));
}

void AskAndPrint(const CommandContext& c, Remembered& remembered) {
    CVEMODoc& document = *c.document;
    const PrintSetup setup = SetupOf(remembered);
    PrintArea& area = remembered.areas[document.Serial()];
    CFilePrintDlg place(document, setup.page.fullRect().size(), area, &c.frame);
    if (place.exec() != QDialog::Accepted) return;
    area = place.Area();

    const std::unique_ptr<QPrinter> printer = setup.MakePrinter();
    printer->setDocName(document.Title());
    PrintDialog dialog(*printer, setup, &c.frame);
    dialog.setWindowTitle(u"打印"_s);
    dialog.setOption(QAbstractPrintDialog::PrintPageRange, false);
    ProposeFileName(dialog, document.Title());
    if (dialog.exec() != QDialog::Accepted) return;
    remembered.setup = PrintSetup::Of(*printer);

    Status status;
    CProgressDlg(&c.frame, u"正在打印…"_s).Run([&] { status = PrintDocument(*printer, document, area); });
    if (!status) c.frame.Tell(status.Reason());
}

void Print(const CommandContext& c, Remembered& remembered) {
    if (AgreesWithoutLooseObjects(&c.frame, *c.document, u"打印"_s))
        PreviewSession::SetAside(*c.document, [&] { AskAndPrint(c, remembered); });
}

}  // namespace

void AddPrintCommands(CMainFrame& frame) {
    const auto remembered = std::make_shared<Remembered>();
    frame.Commands().Handle(kFilePrint, [remembered](const CommandContext& c) { Print(c, *remembered); });
    frame.Commands().Handle(kFilePrintSetup, [remembered](const CommandContext& c) {
        PrintSetupDialog dialog(SetupOf(*remembered), &c.frame);
        if (dialog.exec() == QDialog::Accepted) remembered->setup = dialog.Setup();
    });
    QObject::connect(&frame, &CMainFrame::DocumentAboutToClose, &frame,
                     [remembered](CVEMODoc* document) { remembered->areas.erase(document->Serial()); });
}
