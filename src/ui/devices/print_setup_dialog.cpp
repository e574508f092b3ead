/*
 * Builds a form of three lists whose rows carry their values as item data, so that Setup() reads
 * the answer from the current rows and not from their texts. Choosing another printer refills the
 * paper list. The paper of the incoming setup is preselected only for the printer it came with;
 * another printer starts with its usual one.
 */
#include "ui/devices/print_setup_dialog.h"

#include <QComboBox>
#include <QPrinterInfo>
#include <QPushButton>
#include <QVBoxLayout>
#include <algorithm>

#include "ui/widgets/field_row.h"
#include "ui/widgets/ok_cancel.h"

using namespace Qt::Literals::StringLiterals;

void ChoosePaper(QComboBox& papers, const QPageSize& paper) {
    int row = papers.findData(QVariant::fromValue(paper));
    // findData gives -1 when no row holds this very paper; only then does the loop look for the
    // first one of equal size.
    for (int i = 0; row < 0 && i < papers.count(); ++i)
        if (papers.itemData(i).value<QPageSize>().isEquivalentTo(paper)) row = i;
    if (row < 0) {
        row = papers.count();
        papers.addItem(paper.name(), QVariant::fromValue(paper));
    }
    papers.setCurrentIndex(row);
}

PrintSetupDialog::PrintSetupDialog(const PrintSetup& setup, QWidget* parent)
    : QDialog(parent), m_printer(new QComboBox), m_paper(new QComboBox), m_orientation(new QComboBox) {
    setWindowTitle(u"打印设置"_s);

    // The last row stands for a file; its printer has no name.
    for (const QString& name : QPrinterInfo::availablePrinterNames()) m_printer->addItem(name, name);
    m_printer->addItem(u"打印到文件 (PDF)"_s, QString());
    m_printer->setCurrentIndex(m_printer->findData(setup.printer));
    // A printer that is gone gives -1. The first row is taken then, which is the file when the
    // system has no printers, so some row is always current.
    if (m_printer->currentIndex() < 0) m_printer->setCurrentIndex(0);
    // The setup is captured by value, because the slot still runs after the constructor's argument
    // may be gone.
    const auto listPapers = [this, setup] {
        const QString printer = m_printer->currentData().toString();
        ListPapers(printer == setup.printer ? setup.page.pageSize() : UsualPaper(printer));
    };
    connect(m_printer, &QComboBox::currentIndexChanged, this, listPapers);
    listPapers();
    m_orientation->addItem(u"纵向"_s, QPageLayout::Portrait);
    m_orientation->addItem(u"横向"_s, QPageLayout::Landscape);
    m_orientation->setCurrentIndex(m_orientation->findData(setup.page.orientation()));

    auto* buttons = OkCancel(this);

    auto* rows = new QVBoxLayout(this);
    rows->addWidget(new FieldRow(u"打印机"_s, m_printer));
    rows->addWidget(new FieldRow(u"纸张"_s, m_paper));
    rows->addWidget(new FieldRow(u"方向"_s, m_orientation));
    rows->addWidget(buttons);
    rows->setSizeConstraint(QLayout::SetFixedSize);
}

void PrintSetupDialog::ListPapers(const QPageSize& chosen) {
    // A file, or a printer that reports no sizes, yields an empty list and gets the common papers
    // below instead.
    QList<QPageSize> papers =
        QPrinterInfo::printerInfo(m_printer->currentData().toString()).supportedPageSizes();
    if (papers.isEmpty())
        for (const auto id : {QPageSize::A4, QPageSize::A3, QPageSize::A5, QPageSize::A6, QPageSize::JisB4,
                              QPageSize::JisB5, QPageSize::Letter, QPageSize::Legal, QPageSize::Tabloid})
            papers.append(QPageSize(id));
    m_paper->clear();
    for (const QPageSize& paper : papers) {
        const QSizeF size = paper.size(QPageSize::Millimeter);
        m_paper->addItem(u"%1（%2 × %3 毫米）"_s.arg(paper.name())
                             .arg(size.width(), 0, 'f', 0)
                             .arg(size.height(), 0, 'f', 0),
                         QVariant::fromValue(paper));
    }
    // If the printer does not list the chosen paper, this adds a row for it, so the list can be
    // longer than what the printer reports.
    ChoosePaper(*m_paper, chosen);
}

PrintSetup PrintSetupDialog::Setup() const {
    PrintSetup setup;
    setup.printer = m_printer->currentData().toString();
    setup.page.setPageSize(m_paper->currentData().value<QPageSize>());
    setup.page.setOrientation(m_orientation->currentData().value<QPageLayout::Orientation>());
    return setup;
}
