#pragma once

#include <QImage>
#include <QStringList>
#include <functional>
#include <memory>
#include <vector>

#include "core/base/status.h"

// Scanners and cameras as the program sees them. What the system offers for them stands behind this
// interface.

// One thing that can be set before a scan.
struct ScanSetting {
    enum Name { Source, Mode, Resolution, Brightness, Contrast, Left, Top, Right, Bottom };

    Name name;
    QStringList items;  // what there is to choose from; empty when any number of the range will do
    double low = 0;
    double high = 0;
    double value = 0;  // a row of the items, or the number
    QString unit;
};

// A device that is open.
class Scanner {
  public:
    virtual ~Scanner() = default;

    // What can be set now, in the order of the names.
    virtual std::vector<ScanSetting> Settings() const = 0;
    // May change other settings, or come out a little different: read them again.
    virtual Status Set(ScanSetting::Name name, double value) = 0;

    // Whether it takes one sheet after the other.
    virtual bool IsFed() const = 0;
    // Takes the next picture; a null one when there are no more sheets. `progress` hears how far it is, in
    // percent (-1: nobody knows), and says whether to go on. Runs on any thread, one at a time.
    virtual Result<QImage> Scan(const std::function<bool(int)>& progress) = 0;
    // After the last picture of a row.
    virtual void Finish() = 0;
};

struct ScanDevice {
    QString id;
    QString name;  // for people
};

class ScanSystem {
  public:
    virtual ~ScanSystem() = default;
    virtual std::vector<ScanDevice> Devices() = 0;  // may take seconds
    virtual Result<std::unique_ptr<Scanner>> Open(const QString& id) = 0;

    // That of the running system.
    static std::unique_ptr<ScanSystem> Make();
};
