#pragma once

#include <QTextBrowser>
#include <QTimer>

// Shows one help page at a time. A page is read when it is seen and the pointer has come to rest, so that
// running along a menu costs nothing. Links that begin with "app:" are commands to the program.
class CHtmlCtrl : public QTextBrowser {
    Q_OBJECT

  public:
    explicit CHtmlCtrl(QWidget* parent = nullptr);

    // A page is named without folder and ending.
    void Navigate(const QString& page);
    const QString& Page() const { return m_page; }

  signals:
    void AppCommand(const QString& command);

  protected:
    void showEvent(QShowEvent* event) override;
    QVariant loadResource(int type, const QUrl& name) override;

  private:
    void OnBeforeNavigate(const QUrl& address);
    void Load();

    QString m_page;
    QString m_loaded;
    QTimer m_rest;
};
