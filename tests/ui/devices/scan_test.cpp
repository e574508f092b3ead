/*
 * Scans through the real acquisition code, once with the SANE test device and then with a scan
 * system made up here. The scan window is modal and holds up the caller, so a timer plays the
 * user: it presses the button, reads messages and closes the window. A case sets the number of
 * devices and sheets and how the feeder ends; the outcome is the count of documents and the texts
 * the user was told.
 */
#include <gtest/gtest.h>

#include <QLabel>
#include <QMessageBox>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTimer>

#include "ui/devices/acquire.h"
#include "ui/devices/scan_dialog.h"
#include "ui/program_fixture.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// Presses the button of the scan window when it opens, and closes the window when the scanner rests again.
// Messages are read and closed on the way.
struct User : QObject {
    // The timer also fires inside the event loop of a modal window. A User must therefore exist
    // before the scan starts, or nobody would close the window.
    User() {
        connect(&m_clock, &QTimer::timeout, this, &User::Look);
        m_clock.start(10);
    }

    QStringList told;  // the messages, and what the scan window says at the end

  private:
    // Looks at the topmost modal window only, so a message over the scan window is dealt with
    // before the window itself.
    void Look() {
        QWidget* window = QApplication::activeModalWidget();
        if (auto* message = qobject_cast<QMessageBox*>(window)) {
            told.append(message->text());
            message->accept();
        } else if (auto* dialog = qobject_cast<ScanDialog*>(window)) {
            const auto buttons = dialog->findChildren<QPushButton*>();
            // Pressed once; later ticks wait until the second button is enabled, which marks the
            // end of scanning.
            if (!m_pressed) {
                m_pressed = true;
                buttons[0]->click();
            } else if (buttons[1]->isEnabled()) {
                // Direct children only, which leaves out labels that sit inside other controls.
                for (const QLabel* label : dialog->findChildren<QLabel*>(Qt::FindDirectChildrenOnly))
                    if (label->isVisible()) told.append(label->text());
                buttons[1]->click();
            }
        }
    }

    QTimer m_clock;
    bool m_pressed = false;
};

// A feeder with this many sheets; then it is empty, or jammed.
struct Feeder : Scanner {
    explicit Feeder(int sheets_, QString end_) : sheets(sheets_), end(std::move(end_)) {}
    std::vector<ScanSetting> Settings() const override { return {}; }
    Status Set(ScanSetting::Name, double) override { return {}; }
    bool IsFed() const override { return true; }
    Result<QImage> Scan(const std::function<bool(int)>& progress) override {
        // Reports half a page first; an answer of false means that the scan was stopped.
        if (!progress(50)) return Result<QImage>::Failed(u"stopped"_s);
        if (sheets-- > 0) return NewPicture(30, 20, qRgb(10, 20, 30));
        // A null image without an error says that the feeder is empty. With one sheet the first
        // call gives a picture and the second comes here.
        if (end.isEmpty()) return QImage();
        return Result<QImage>::Failed(end);
    }
    void Finish() override {}
    int sheets;
    QString end;
};

// Gives out any number of like devices, none included. Fewer than 0 sheets stands for a device
// that won't open; each scanner opened gets its own count of sheets.
struct System : ScanSystem {
    System(int devices_, int sheets_, QString end_)
        : devices(devices_), sheets(sheets_), end(std::move(end_)) {}
    std::vector<ScanDevice> Devices() override {
        return std::vector<ScanDevice>(devices, ScanDevice{u"feeder"_s, u"Feeder"_s});
    }
    Result<std::unique_ptr<Scanner>> Open(const QString&) override {
        if (sheets < 0) return Status::Failed(u"busy"_s);
        return std::unique_ptr<Scanner>(std::make_unique<Feeder>(sheets, end));
    }
    int devices;
    int sheets;
    QString end;
};

// The scan system's own test device, which draws a pattern of colours.
TEST(Acquisition, ThePictureOfARealDeviceBecomesADocument) {
    QTemporaryDir settings;
    // The file is closed when the lambda returns, so its text is on disk before SANE reads it.
    const auto write = [&](const QString& name, const QByteArray& text) {
        QFile file(settings.filePath(name));
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(text);
    };
    // Names the test backend alone, so a scanner attached to the machine isn't picked up.
    write(u"dll.conf"_s, "test\n");
    write(u"test.conf"_s,
          "number_of_devices 1\nmode Color\ndepth 8\nresolution 100.0\ntest-picture \"Color pattern\"\n"
          "tl-x 0.0\ntl-y 0.0\nbr-x 80.0\nbr-y 100.0\n");
    qputenv("SANE_CONFIG_DIR", settings.path().toUtf8());

    Program program;
    User user;
    program.frame.Commands().Run(kFileAcquire);
    EXPECT_EQ(user.told, QStringList());
    ASSERT_TRUE(program.frame.ActiveDocument());
    EXPECT_EQ(program.Document().Title(), u"扫描仪图像 0"_s);
    EXPECT_EQ(program.Layer().name, u"背景-扫描仪图像"_s);
    const QImage picture = program.Layer().picture;
    // 80 mm give 314.96 dots and 100 mm 393.7, both cut to whole dots.
    EXPECT_EQ(picture.size(), QSize(314, 393));  // 80 × 100 mm at 100 dots an inch
    EXPECT_EQ(picture.dotsPerMeterX(), 3937);
    std::set<QRgb> colors;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) colors.insert(picture.pixel(x, y));
    EXPECT_TRUE(colors.contains(qRgb(255, 0, 0)));
    EXPECT_TRUE(colors.contains(qRgb(0, 0, 255)));
    // The set is sorted and alpha is the top byte of a QRgb, so if the smallest colour is opaque,
    // all are.
    EXPECT_EQ(qAlpha(*colors.begin()), 255);
}

TEST(Acquisition, TakesWhatThereIsAndSaysWhatIsWrong) {
    // Pages scanned before a jam are kept: the second case expects one document and the message as
    // well.
    const struct {
        const char* what;
        int devices, sheets;
        QString end;
        size_t documents;
        QStringList told;
    } cases[] = {
        {"three sheets", 1, 3, {}, 3, {}},
        {"jammed at the second", 1, 1, u"jam"_s, 1, {u"jam"_s}},
        {"does not open", 1, -1, {}, 0, {u"busy"_s}},
        {"no device", 0, 0, {}, 0, {u"没有找到扫描仪，请检查连接和电源"_s}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Program program;
        // Takes a maker of scan systems instead of a finished one, which lets the made-up system
        // stand in for the real one.
        Acquisition acquisition(program.frame,
                                [&] { return std::make_unique<System>(c.devices, c.sheets, c.end); });
        User user;
        acquisition.StartAcquisition();
        EXPECT_EQ(program.frame.Documents().size(), c.documents);
        EXPECT_EQ(user.told, c.told);
    }
}

}  // namespace
