#pragma once

#include <QDialog>
#include <atomic>
#include <future>

#include "ui/devices/scanner.h"

class QLabel;
class QProgressBar;
class QPushButton;
class QVBoxLayout;

// The window of an open scanner: what can be set, and a button that takes pictures. It stays until the user
// closes it; a closed window stops a scan that runs.
class ScanDialog : public QDialog {
    Q_OBJECT

  public:
    ScanDialog(Scanner& scanner, const QString& name, QWidget* parent);
    ~ScanDialog() override;

    void reject() override;

  signals:
    void PictureTaken(const QImage& picture);

  private:
    void ShowSettings();
    void Change(ScanSetting::Name name, double value);
    void Start();
    void TakeNext();
    void Take(const Result<QImage>& picture);
    void ShowRunning(bool runs);

    Scanner& m_scanner;
    QWidget* m_settings = nullptr;
    QVBoxLayout* m_rows;
    QLabel* m_message;
    QProgressBar* m_progress;
    QPushButton* m_scan;
    QPushButton* m_close;
    std::future<void> m_work;  // while a picture is taken
    std::atomic<bool> m_stop = false;
    int m_dotsPerMeter = 0;
    bool m_runs = false;
};
