#pragma once

#include <QLayout>
#include <QList>

// Puts widgets side by side and goes on in a new row when the width is used up. What does not fit into one
// row stands in columns of equal width, so that the rows line up; where one long text would make a column of
// them, the rows are filled as they come.
class FlowLayout : public QLayout {
  public:
    explicit FlowLayout(QWidget* parent = nullptr, int gap = 2);
    ~FlowLayout() override;

    void addItem(QLayoutItem* item) override { m_items.append(item); }
    int count() const override { return static_cast<int>(m_items.size()); }
    QLayoutItem* itemAt(int index) const override { return m_items.value(index); }
    QLayoutItem* takeAt(int index) override;
    Qt::Orientations expandingDirections() const override { return {}; }
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override { return Arrange(QRect(0, 0, width, 0), false); }
    QSize sizeHint() const override;
    QSize minimumSize() const override;
    void setGeometry(const QRect& rect) override;

  private:
    struct Row {
        int first;
        int end;
        int width;  // that its widgets ask for
    };
    QList<QLayoutItem*> Shown() const;
    QList<Row> Fill(const QList<QLayoutItem*>& items, int width) const;
    int Arrange(const QRect& rect, bool place) const;

    QList<QLayoutItem*> m_items;
    int m_gap;
};
