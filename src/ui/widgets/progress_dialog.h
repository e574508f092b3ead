#pragma once

#include <QElapsedTimer>
#include <QWidget>
#include <functional>

class QLabel;
class QProgressBar;
class QPushButton;

// Shows that long work runs. It lives on the stack beside the work: made, moved on with SetPos, gone at the
// end of the block. While it is there the windows go on painting, but whatever the user clicks or types is
// dropped and timers wait, so that nothing else can start inside the work.
//
//     CProgressDlg progress(this, u"正在载入…"_s);
//     for (int y = 0; y < height; ++y) { ...; progress.SetPos(100 * y / height); }
class CProgressDlg : public QWidget {
    Q_OBJECT

  public:
    explicit CProgressDlg(QWidget* parent, const QString& text = QString());
    ~CProgressDlg() override;

    void SetPos(int percent);

    // For work on another thread; called often. Until it has a percent to tell, the bar just keeps moving.
    void Follow(int percent);
    // Shows the button 取消, which answers to Esc too.
    void OfferWayOut(std::function<void()> giveUp);

    // Calls `then` when no long work runs any more: at once, if none does. A message that opened inside the
    // work could not be answered.
    static void Afterwards(QObject* context, std::function<void()> then);

    // Work that can't tell how far it is, and touches no window: it runs on another thread, while the bar
    // here keeps moving. Returns when it is done.
    void Run(const std::function<void()>& work);

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

  private:
    void Breathe();

    QLabel* m_text;
    QProgressBar* m_bar;
    QPushButton* m_wayOut = nullptr;
    QElapsedTimer m_sinceBreath;
    bool m_breathing = false;
};
