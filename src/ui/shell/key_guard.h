#pragma once

#include <QObject>
#include <QPointer>
#include <QWidget>
#include <map>

class CMainFrame;

// Leads the keys back to where the user was working: to the dialog that asked a question once it is answered,
// and to the picture once a bar or panel has got its number or its answer.
class KeyGuard : public QObject {
  public:
    explicit KeyGuard(CMainFrame& frame);

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    bool HoldsPanels(const QWidget* window) const;
    void BackTo(QWidget& window);
    void BackToPicture();

    CMainFrame& m_frame;
    std::map<const QWidget*, QPointer<QWidget>> m_askers;  // of the modal windows that are open
};
