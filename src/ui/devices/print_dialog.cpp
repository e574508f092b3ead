/*
 * Keeps papers by printer and one page direction beside the toolkit's print dialog, and writes
 * them to the QPrinter once the dialog is accepted. The toolkit's properties dialogs are caught as
 * children when they are polished: their widgets are found by object name, filled from the kept
 * values, and read back on confirmation. Which paper counts depends on the printer that the
 * QPrinter names at that moment, so the same lookup serves showing and accepting.
 */
#include "ui/devices/print_dialog.h"

#include <QChildEvent>
#include <QComboBox>
#include <QDoubleSpinBox>
#include <QRadioButton>

#include "ui/devices/print_setup_dialog.h"

using namespace Qt::Literals::StringLiterals;

namespace {
QComboBox* PapersOf(const QDialog& properties) {
    return properties.findChild<QComboBox*>(u"pageSizeCombo"_s);
}
}  // namespace

// With a named printer the map starts with two entries, that printer and the file. Without a name
// both keys are the same and one entry remains.
PrintDialog::PrintDialog(QPrinter& printer, const PrintSetup& setup, QWidget* parent)
    : QPrintDialog(&printer, parent),
      // A file takes any paper, and so the chosen one.
      m_papers{{setup.printer, setup.page.pageSize()}, {QString(), setup.page.pageSize()}},
      m_orientation(setup.page.orientation()) {
    if (setup.printer.isEmpty()) printer.setOutputFormat(QPrinter::PdfFormat);
}

QPageSize PrintDialog::Paper() const {
    const QString name = PrintSetup::Of(*printer()).printer;
    const auto chosen = m_papers.find(name);
    return chosen != m_papers.end() ? chosen->second : UsualPaper(name);
}

void PrintDialog::accept() {
    QPrintDialog::accept();
    // The base class can turn the confirmation down, and then the printer's page stays as it is.
    // Setting the page afterwards gives these values the last word.
    if (result() != Accepted) return;
    printer()->setPageSize(Paper());
    printer()->setPageOrientation(m_orientation);
}

// Each printer has its own properties; they are made when they are opened first.
void PrintDialog::childEvent(QChildEvent* event) {
    QPrintDialog::childEvent(event);
    const auto* properties = qobject_cast<QDialog*>(event->child());
    // A child is fully built only by the polished event; when it is merely added, the cast and the
    // search for its combo box would fail.
    if (!event->polished() || !properties || !PapersOf(*properties)) return;
    ShowPage(*properties);
    connect(properties, &QDialog::accepted, this, [=, this] { TakePage(*properties); });
    connect(properties, &QDialog::rejected, this, [=, this] { ShowPage(*properties); });
}

void PrintDialog::ShowPage(const QDialog& properties) const {
    const bool isUpright = m_orientation == QPageLayout::Portrait;
    // click() also emits clicked, which setChecked() does not, so slots on that signal run too.
    properties.findChild<QRadioButton*>(isUpright ? u"portrait"_s : u"landscape"_s)->click();
    ChoosePaper(*PapersOf(properties), Paper());
}

void PrintDialog::TakePage(const QDialog& properties) {
    const bool isUpright = properties.findChild<QRadioButton*>(u"portrait"_s)->isChecked();
    m_orientation = isUpright ? QPageLayout::Portrait : QPageLayout::Landscape;
    auto paper = PapersOf(properties)->currentData().value<QPageSize>();
    if (!paper.isValid()) {  // a size of one's own, as the page lies
        const auto side = [&](const QString& name) {
            return properties.findChild<QDoubleSpinBox*>(name)->value();
        };
        const QSizeF page(side(u"pageWidth"_s), side(u"pageHeight"_s));
        const auto unit =
            properties.findChild<QComboBox*>(u"unitCombo"_s)->currentData().value<QPageLayout::Unit>();
        // The size is kept upright and the direction apart: 297 × 210 across becomes 210 × 297
        // with Landscape.
        paper = QPageSize(isUpright ? page : page.transposed(), QPageSize::Unit(unit));
        // Printers don't know the rarer units.
        paper = QPageSize(paper.size(QPageSize::Millimeter), QPageSize::Millimeter);
    }
    m_papers[PrintSetup::Of(*printer()).printer] = paper;
}
