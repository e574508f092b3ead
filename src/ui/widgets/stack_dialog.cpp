/*
 * Keeps a stack of pages in step with a row of checkable tab buttons. AddPage wraps each page in
 * an area and records it in m_entries, where Find looks up ids; tab clicks and callers alike
 * change pages through SetPage, which alone sets m_current.
 */
#include "ui/widgets/stack_dialog.h"

#include <QKeyEvent>
#include <QStackedWidget>
#include <QToolButton>
#include <QVBoxLayout>

#include "ui/look/style.h"
#include "ui/widgets/flow_layout.h"
#include "ui/widgets/page_area.h"

CStackDialog::CStackDialog(QWidget* parent) : QWidget(parent) {
    auto* rows = new QVBoxLayout(this);
    m_tabs = new QWidget;
    new FlowLayout(m_tabs, 0);
    rows->addWidget(m_tabs);
    m_stack = new QStackedWidget;
    rows->addWidget(m_stack, 1);
    m_stack->addWidget(new QWidget);  // what is seen while no page is shown
}

const CStackDialog::Entry* CStackDialog::Find(int id) const {
    // The first entry wins if an id is there twice. The pointer holds only until the next AddPage,
    // which may move the entries.
    const auto found =
        std::find_if(m_entries.begin(), m_entries.end(), [id](const Entry& entry) { return entry.id == id; });
    return found == m_entries.end() ? nullptr : &*found;
}

void CStackDialog::AddPage(int id, const QString& title, QWidget* page, const QString& helpPage) {
    auto* area = new PageArea(page);
    m_stack->addWidget(area);
    auto* tab = new QToolButton;
    tab->setText(title);
    tab->setCheckable(true);
    tab->setAutoRaise(true);
    tab->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    tab->setFocusPolicy(Qt::TabFocus);
    tab->setProperty(house::kTab, true);
    // A click on the checked tab unchecks it; SetPage checks it again, which is why it sets the
    // marks before it returns early for an unchanged page.
    connect(tab, &QToolButton::clicked, this, [this, id] {
        SetPage(id);
        emit TabClicked(id);
    });
    m_tabs->layout()->addWidget(tab);
    m_entries.push_back({id, helpPage, page, area, tab});
    if (m_entries.size() == 1) SetPage(id);
}

void CStackDialog::SetPage(int id) {
    const Entry* next = Find(id);
    for (const Entry& entry : m_entries) entry.tab->setChecked(&entry == next);
    m_stack->setCurrentWidget(next ? next->area : m_stack->widget(0));
    const int now = next ? id : -1;
    if (now == m_current) return;
    m_current = now;
    emit PageChanged(now);
}

void CStackDialog::ShowTab(int id, bool shown) {
    // Hiding the tab of the page that is shown leaves that page in view.
    if (const Entry* entry = Find(id)) entry->tab->setVisible(shown);
}

int CStackDialog::CurrentPage() const {
    return m_current;
}

QWidget* CStackDialog::Page(int id) const {
    const Entry* entry = Find(id);
    return entry ? entry->page : nullptr;
}

QString CStackDialog::HelpPage() const {
    const Entry* entry = Find(m_current);
    return entry ? entry->helpPage : QString();
}

void CStackDialog::keyPressEvent(QKeyEvent* event) {
    switch (event->key()) {
        case Qt::Key_Return:
        case Qt::Key_Enter:
        case Qt::Key_Escape:
            // An ignored key would go on to the parent, where a QDialog closes on Escape and
            // presses its default button on Enter.
            event->accept();
            break;
        default:
            QWidget::keyPressEvent(event);
    }
}
