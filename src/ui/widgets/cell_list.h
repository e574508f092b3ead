#pragma once

#include <QListView>

// The list of the history, layer and channel panels. Each row is drawn from three cells: a small one with a
// label or thumbnail, one with a marker icon, and the name. The current row is told by the model, which reads
// the document; a click only says what was hit.
class CellList : public QListView {
    Q_OBJECT

  public:
    enum Role {
        // Qt::DisplayRole is the name, Qt::DecorationRole the marker (QIcon or QPixmap)
        LabelRole = Qt::UserRole + 1,  // a short text ("12"), or
        ThumbnailRole,                 // a QImage or QPixmap in its place
        CurrentRole                    // bool: the highlighted row
    };
    enum Cell { Label, Marker, Name };

    explicit CellList(QWidget* parent = nullptr);

    // Space for the label cell; the default holds three digits.
    void SetLabelWidth(int width);

    // Where a cell lies in the list, for tests and drags.
    QRect CellRect(int row, Cell cell) const;

    QSize sizeHint() const override { return QSize(220, 200); }

  signals:
    // Also by keyboard: up and down choose a neighbour's name, the space bar the marker of the current row.
    void CellClicked(int row, CellList::Cell cell);

  protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void dataChanged(const QModelIndex& topLeft, const QModelIndex& bottomRight,
                     const QList<int>& roles) override;
    void rowsInserted(const QModelIndex& parent, int first, int last) override;

  public slots:
    void reset() override;

  private:
    int CurrentRow() const;
    void ShowCurrentRow();

    int m_labelWidth;
    int m_shown = -1;
};
