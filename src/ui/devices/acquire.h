#pragma once

#include <QObject>
#include <memory>

#include "ui/devices/scanner.h"

class CMainFrame;

// Takes pictures from scanners and cameras; each becomes a document of its own.
class Acquisition : public QObject {
    Q_OBJECT

  public:
    using SystemMaker = std::function<std::unique_ptr<ScanSystem>()>;

    explicit Acquisition(CMainFrame& frame, SystemMaker makeSystem = ScanSystem::Make);

    // Lets the user choose the device; false when there is none, or none was chosen.
    bool ChooseSource();
    // Opens the device and its window.
    void StartAcquisition();

  private:
    ScanSystem& System();
    std::vector<ScanDevice> ListDevices();
    void CreateScannedDocument(const QImage& picture);

    CMainFrame& m_frame;
    SystemMaker m_makeSystem;
    std::unique_ptr<ScanSystem> m_system;  // made when it is first asked for
    ScanDevice m_source;                   // without an id until one is known
    int m_scanCount = 0;
};

void AddScanCommands(CMainFrame& frame);
