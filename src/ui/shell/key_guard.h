#pragma once

#include <QObject>
#include <QPointer>
#include <QWidget>
#include <map>
#include <utility>

class CMainFrame;
class QFocusEvent;
class QKeyEvent;

// What the digits of the keypad are without Num Lock, from 0.
inline constexpr Qt::Key kKeypadWithoutNumLock[] = {
    Qt::Key_Insert, Qt::Key_End,   Qt::Key_Down, Qt::Key_PageDown, Qt::Key_Left,
    Qt::Key_Clear,  Qt::Key_Right, Qt::Key_Home, Qt::Key_Up,       Qt::Key_PageUp};

// Leads the keys back to where the user was working: to the dialog that asked a question once it is answered,
// to the picture once a bar or panel has got its number or its answer, and when a bar or panel has no use for
// them, to a text that is being written there or to a frame or outline that waits for Enter or Esc. Enter
// answers a dialog on every desktop; a held Enter or Esc answers only the window where it was pressed, and a
// held key starts a large command once.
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
    void BackToWhatWaits();
    void FollowList(QWidget* widget, const QFocusEvent& event);

    CMainFrame& m_frame;
    std::map<const QWidget*, QPointer<QWidget>> m_askers;  // of the modal windows that are open
    std::pair<int, quint64> m_released;                    // the last key that was let go, and when
    QPointer<QWidget> m_pressedIn;                         // the window that Enter or Esc was pressed in
    bool m_isHeld = false;                                 // the key that may start a command next
    const QWidget* m_openList = nullptr;                   // of a bar or panel
    int m_rowBefore = -1;                                  // that it showed when it was opened
};
