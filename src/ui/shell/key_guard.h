#pragma once

#include <QObject>
#include <QPointer>
#include <QWidget>
#include <map>
#include <utility>

class CMainFrame;
class QKeyEvent;

// Leads the keys back to where the user was working: to the dialog that asked a question once it is answered,
// and to the picture once a bar or panel has got its number or its answer. A held Enter or Esc answers only
// the window where it was pressed.
class KeyGuard : public QObject {
  public:
    explicit KeyGuard(CMainFrame& frame);

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    bool HoldsPanels(const QWidget* window) const;
    bool IsRepeat(const QKeyEvent& press) const;
    void BackTo(QWidget& window);
    void BackToPicture();

    CMainFrame& m_frame;
    std::map<const QWidget*, QPointer<QWidget>> m_askers;  // of the modal windows that are open
    std::pair<int, quint64> m_released;                    // the last key that was let go, and when
    QPointer<QWidget> m_pressedIn;                         // the window that Enter or Esc was pressed in
};
