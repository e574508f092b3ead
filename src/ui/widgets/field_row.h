#pragma once

#include <QWidget>

class QLabel;

// A label with its field. Rows under each other in one parent line up by themselves: all their labels are as
// wide as the widest. Every dialog and panel puts its lists, boxes and sliders into such rows.
class FieldRow : public QWidget {
    Q_OBJECT

  public:
    explicit FieldRow(const QString& label, QWidget* field, QWidget* parent = nullptr);

    QString Label() const;
    QWidget* Field() const { return m_field; }

  protected:
    void showEvent(QShowEvent* event) override;

    QLabel* m_label;

  private:
    QWidget* m_field;
};
