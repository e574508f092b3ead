#include "ui/widgets/field_row.h"

#include <QHBoxLayout>
#include <QLabel>
#include <algorithm>

namespace {

class RowLabel : public QLabel {
  public:
    using QLabel::QLabel;
    QSize sizeHint() const override {
        QSize size = QLabel::sizeHint();
        const QWidget* row = parentWidget();
        const QWidget* column = row ? row->parentWidget() : nullptr;
        if (!column) return size;
        for (const FieldRow* other : column->findChildren<FieldRow*>(Qt::FindDirectChildrenOnly))
            for (const QLabel* label : other->findChildren<QLabel*>(Qt::FindDirectChildrenOnly))
                if (const auto* rowLabel = dynamic_cast<const RowLabel*>(label))
                    size = size.expandedTo(rowLabel->OwnSize());
        return size;
    }
    QSize minimumSizeHint() const override { return sizeHint(); }

  private:
    QSize OwnSize() const { return QLabel::sizeHint(); }
};

}  // namespace

FieldRow::FieldRow(const QString& label, QWidget* field, QWidget* parent)
    : QWidget(parent), m_label(new RowLabel(label)), m_field(field) {
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->addWidget(m_label);
    // A field that keeps its size stands at the left of its place.
    const bool grows = field->sizePolicy().horizontalPolicy() != QSizePolicy::Fixed;
    row->addWidget(field, 1, grows ? Qt::Alignment() : Qt::AlignLeft | Qt::AlignVCenter);
    m_label->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    // A field of several controls names the one that the label's key leads to.
    m_label->setBuddy(field->focusProxy() ? field->focusProxy() : field);
}

QString FieldRow::Label() const {
    return m_label->text();
}

// A row that comes later may have the longest label: the others measure again.
void FieldRow::showEvent(QShowEvent* event) {
    if (const QWidget* column = parentWidget())
        for (const FieldRow* row : column->findChildren<FieldRow*>(Qt::FindDirectChildrenOnly))
            for (QWidget* part : row->findChildren<QWidget*>(Qt::FindDirectChildrenOnly))
                part->updateGeometry();
    QWidget::showEvent(event);
}
