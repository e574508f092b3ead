/*
 * Leads from a scanner to new documents. A device is found or chosen, opened and handed to
 * ScanDialog, whose PictureTaken signal makes a document of each picture. m_source remembers the
 * device between calls, so the next acquisition goes straight to opening it; a failed opening
 * forgets it. Searching and opening run under a progress window.
 */
#include "ui/devices/acquire.h"

#include <QInputDialog>

#include "ui/devices/scan_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/widgets/progress_dialog.h"

using namespace Qt::Literals::StringLiterals;

Acquisition::Acquisition(CMainFrame& frame, SystemMaker makeSystem)
    : QObject(&frame), m_frame(frame), m_makeSystem(std::move(makeSystem)) {}

ScanSystem& Acquisition::System() {
    if (!m_system) m_system = m_makeSystem();
    return *m_system;
}

std::vector<ScanDevice> Acquisition::ListDevices() {
    std::vector<ScanDevice> devices;
    // Asking the network for scanners takes a while.
    CProgressDlg(&m_frame, u"正在查找扫描仪…"_s).Run([&] { devices = System().Devices(); });
    if (devices.empty()) m_frame.Tell(u"没有找到扫描仪，请检查连接和电源"_s);
    return devices;
}

bool Acquisition::ChooseSource() {
    const std::vector<ScanDevice> devices = ListDevices();
    if (devices.empty()) return false;
    QStringList names;
    int current = 0;
    for (const ScanDevice& device : devices) {
        // The size so far is the index that this device's row is about to get, so the list opens
        // on the device in use. If that is unknown or no longer there, it opens on the first row.
        if (device.id == m_source.id) current = static_cast<int>(names.size());
        // Two of one kind are told apart by their connection.
        names.append(u"%1（%2）"_s.arg(device.name, device.id));
    }
    bool chosen = false;
    const QString name =
        QInputDialog::getItem(&m_frame, u"选择设备"_s, u"设备"_s, names, current, false, &chosen);
    // Names and devices have the same order, so the index of one serves for the other. indexOf
    // stops at the first match, which is why the label must hold the id and not the name alone.
    if (chosen) m_source = devices[names.indexOf(name)];
    return chosen;
}

// Without a remembered device, a single one found is taken unasked, and several lead to
// ChooseSource. Finding none or choosing none ends it here.
void Acquisition::StartAcquisition() {
    if (m_source.id.isEmpty()) {
        const std::vector<ScanDevice> devices = ListDevices();
        if (devices.empty()) return;
        if (devices.size() == 1)
            m_source = devices.front();
        else if (!ChooseSource())
            return;
    }
    Result<std::unique_ptr<Scanner>> scanner = Status::Failed({});
    CProgressDlg(&m_frame, u"正在打开扫描仪…"_s).Run([&] { scanner = System().Open(m_source.id); });
    if (!scanner) {
        m_source = {};  // it may be gone for good: ask again
        return m_frame.Tell(scanner.Reason());
    }
    // The dialog borrows the scanner. Declared after it, the dialog is also destroyed before it.
    ScanDialog dialog(**scanner, m_source.name, &m_frame);
    connect(&dialog, &ScanDialog::PictureTaken, this, &Acquisition::CreateScannedDocument);
    dialog.exec();
}

void Acquisition::CreateScannedDocument(const QImage& picture) {
    // The number rises after use: the first picture gets 0, the next 1, whichever device they come
    // from.
    auto document = std::make_unique<CVEMODoc>(picture, u"扫描仪图像 %1"_s.arg(m_scanCount++));
    document->Layer(0).name = u"背景-扫描仪图像"_s;
    m_frame.AddDocument(std::move(document));
}

void AddScanCommands(CMainFrame& frame) {
    // One object serves both commands, so a device chosen with the first is the one that the
    // second opens. The frame is its parent and deletes it.
    auto* acquisition = new Acquisition(frame);
    frame.Commands().Handle(kFileChooseSource,
                            [acquisition](const CommandContext&) { acquisition->ChooseSource(); });
    frame.Commands().Handle(kFileAcquire,
                            [acquisition](const CommandContext&) { acquisition->StartAcquisition(); });
}
