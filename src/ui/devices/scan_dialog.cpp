/*
 * Shows a scanner's settings as rows and runs scans beside the user interface. Start() calls
 * TakeNext(), whose worker scans and posts progress and the finished picture back to the dialog's
 * thread; Take() passes the picture on and starts the next one while a feeder is in use. Stopping
 * is only a request: the progress callback reads m_stop, and the series ends when the worker's
 * result arrives. While m_runs is set the scanner belongs to the worker, so the settings are
 * disabled and not rebuilt.
 */
#include "ui/devices/scan_dialog.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QVBoxLayout>
#include <algorithm>

#include "core/base/workers.h"
#include "ui/widgets/value_row.h"

using namespace Qt::Literals::StringLiterals;

namespace {

QString LabelOf(ScanSetting::Name name) {
    // The name is the index, so the labels must keep the order of ScanSetting::Name.
    static const QString labels[] = {u"来源"_s, u"颜色"_s, u"分辨率"_s, u"亮度"_s, u"对比度"_s,
                                     u"左"_s,   u"上"_s,   u"右"_s,     u"下"_s};
    return labels[name];
}

// 0 when the device does not say.
int DotsPerMeter(const Scanner& scanner) {
    for (const ScanSetting& setting : scanner.Settings()) {
        if (setting.name != ScanSetting::Resolution) continue;
        // With a list the value is a row, so the number is parsed from that row's text. 300 dpi
        // gives 300 / 0.0254, rounded to 11811 dots per meter.
        const double perInch = setting.items.isEmpty()
                                   ? setting.value
                                   : setting.items.value(static_cast<int>(setting.value)).toDouble();
        return qRound(perInch / 0.0254);
    }
    return 0;
}

}  // namespace

ScanDialog::ScanDialog(Scanner& scanner, const QString& name, QWidget* parent)
    : QDialog(parent),
      m_scanner(scanner),
      m_rows(new QVBoxLayout(this)),
      m_message(new QLabel),
      m_progress(new QProgressBar),
      m_scan(new QPushButton(u"扫描"_s)),
      m_close(new QPushButton(u"关闭"_s)) {
    setWindowTitle(u"设备获取 - %1"_s.arg(name));
    m_message->setWordWrap(true);
    m_message->setVisible(false);
    m_progress->setVisible(false);
    m_scan->setDefault(true);
    auto* buttons = new QHBoxLayout;
    buttons->addStretch(1);
    buttons->addWidget(m_scan);
    buttons->addWidget(m_close);
    m_rows->addWidget(m_message);
    m_rows->addWidget(m_progress);
    m_rows->addLayout(buttons);
    m_rows->setSizeConstraint(QLayout::SetFixedSize);
    connect(m_scan, &QPushButton::clicked, this, &ScanDialog::Start);
    connect(m_close, &QPushButton::clicked, this, &ScanDialog::reject);
    ShowSettings();
}

ScanDialog::~ScanDialog() {
    // The worker uses this dialog and the scanner, so it has to end before the members go. The
    // flag makes the scan give up at its next progress call.
    m_stop = true;
    if (m_work.valid()) m_work.wait();
}

// One setting may bring others or take them away, so all rows are made anew.
void ScanDialog::ShowSettings() {
    if (m_runs) return;  // Enter in a number starts the scan, and the device is busy with that
    auto* settings = new QWidget;
    settings->setMinimumWidth(320);  // the name of the device is in the title
    auto* rows = new QVBoxLayout(settings);
    for (const ScanSetting& setting : m_scanner.Settings()) {
        const ScanSetting::Name name = setting.name;
        if (setting.items.isEmpty()) {
            // Only the four edges can be fine, and only over short ranges: 0 to 216 mm is, 0 to
            // 5100 pixels is not.
            const bool isFine = setting.high - setting.low < 1000 && setting.name >= ScanSetting::Left;
            auto* row =
                new ValueRow(LabelOf(name), setting.low, setting.high, setting.value, setting.unit, isFine);
            connect(row, &ValueRow::Finished, this, [this, name](double value) { Change(name, value); });
            rows->addWidget(row);
        } else {
            auto* list = new QComboBox;
            for (const QString& item : setting.items)
                list->addItem(setting.unit.isEmpty() ? item : item + u' ' + setting.unit);
            list->setCurrentIndex(static_cast<int>(setting.value));
            connect(list, &QComboBox::activated, this, [this, name](int row) { Change(name, row); });
            rows->addWidget(new FieldRow(LabelOf(name), list));
        }
    }
    if (m_settings) m_settings->deleteLater();
    m_settings = settings;
    m_rows->insertWidget(0, settings);
}

void ScanDialog::Change(ScanSetting::Name name, double value) {
    const Status status = m_scanner.Set(name, value);
    m_message->setText(status.Reason());
    m_message->setVisible(!status);
    // A refused value goes on to the rebuild as well, so that its row shows again what the device
    // really holds.
    if (status && name > ScanSetting::Resolution) return;  // these change no others
    // The row that is being used must not go under the hand.
    QMetaObject::invokeMethod(this, &ScanDialog::ShowSettings, Qt::QueuedConnection);
}

void ScanDialog::Start() {
    if (m_runs) {
        m_stop = true;
        return;
    }
    m_stop = false;
    // Asked before the worker starts, because the device must not be queried while it scans.
    m_dotsPerMeter = DotsPerMeter(m_scanner);
    ShowRunning(true);
    TakeNext();
}

void ScanDialog::TakeNext() {
    m_work = RunBeside([this] {
        auto picture = m_scanner.Scan([this](int percent) {
            QMetaObject::invokeMethod(this, [this, percent] {
                // A negative percentage means an unknown length; the range 0 to 0 turns the bar
                // into a plain busy sign.
                m_progress->setRange(0, percent < 0 ? 0 : 100);
                m_progress->setValue(std::max(0, percent));
            });
            return !m_stop;
        });
        if (picture && m_dotsPerMeter > 0) {
            picture->setDotsPerMeterX(m_dotsPerMeter);
            picture->setDotsPerMeterY(m_dotsPerMeter);
        }
        QMetaObject::invokeMethod(this, [this, picture] { Take(picture); });
    });
}

void ScanDialog::Take(const Result<QImage>& picture) {
    // The worker queued this call as its last step, so the wait is short. It ensures that one
    // worker is over before TakeNext() starts another on the same scanner.
    m_work.wait();
    if (picture && !picture->isNull()) {
        emit PictureTaken(*picture);
        if (m_scanner.IsFed() && !m_stop) return TakeNext();
    }
    // The order counts: the device must be idle before its settings are read, ShowSettings() does
    // nothing while m_runs is set, and ShowRunning() hides the message, so that comes last. An
    // emptied feeder is a success and shows no message.
    m_scanner.Finish();
    ShowRunning(false);
    ShowSettings();
    m_message->setText(picture.Reason());
    m_message->setVisible(!picture);
}

void ScanDialog::ShowRunning(bool runs) {
    m_runs = runs;
    m_settings->setEnabled(!runs);
    m_close->setEnabled(!runs);
    m_message->setVisible(false);
    m_progress->setRange(0, 0);
    m_progress->setVisible(runs);
    m_scan->setText(runs ? u"停止"_s : u"扫描"_s);
}

void ScanDialog::reject() {
    m_stop = true;
    // During a scan this only asks for a stop, and the dialog stays open until it is closed again.
    if (!m_runs) QDialog::reject();
}
