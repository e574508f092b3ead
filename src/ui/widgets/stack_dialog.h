#pragma once

#include <QString>
#include <QWidget>
#include <vector>

class QStackedWidget;
class QToolButton;

// Pages of one panel or dialog in one place, with a row of tab buttons above them that wraps when it must.
// Pages keep their state while another one is shown; a page may react to being shown in its showEvent. Enter
// and Escape inside a page end nothing.
class CStackDialog : public QWidget {
    Q_OBJECT

  public:
    explicit CStackDialog(QWidget* parent = nullptr);

    // Takes the page over. The first page added is shown until another one is asked for.
    void AddPage(int id, const QString& title, QWidget* page, const QString& helpPage = QString());
    // Shows a page; none for an id that no page has.
    void SetPage(int id);
    // Some pages are of no use for some tools: their tab buttons can go for a while.
    void ShowTab(int id, bool shown);

    int CurrentPage() const;  // -1 while no page is shown
    QWidget* Page(int id) const;
    QString HelpPage() const;  // of the page that is shown

  signals:
    void PageChanged(int id);
    void TabClicked(int id);  // after it, and also when the page was shown already

  protected:
    void keyPressEvent(QKeyEvent* event) override;

  private:
    struct Entry {
        int id;
        QString helpPage;
        QWidget* page;
        QWidget* area;
        QToolButton* tab;
    };
    const Entry* Find(int id) const;

    std::vector<Entry> m_entries;
    QWidget* m_tabs;
    QStackedWidget* m_stack;
    int m_current = -1;
};
