#pragma once

#include <QWidget>
#include <vector>

class CVEMOView;

// The ruler along the upper or left edge of a view: a mark every 25 pixels of the picture, numbered in fives,
// and a line where the pointer is. It covers the picture, not the space around it.
class CRulerView : public QWidget {
    Q_OBJECT

  public:
    static constexpr int kThickness = 16;

    CRulerView(Qt::Orientation orientation, CVEMOView& view, QWidget* parent);

    struct Tick {
        int at;         // in the ruler's window
        QString label;  // empty where the numbers would touch
    };
    // Those from one place of the ruler's window to another.
    std::vector<Tick> Ticks(int from, int end) const;

  protected:
    void paintEvent(QPaintEvent* event) override;

  private:
    // Where the picture begins and ends in the ruler's window.
    int Start() const;
    int End() const;
    int Length() const;
    void MoveMark(int at);
    QRect Across(int from, int length) const;

    bool m_across;
    const CVEMOView& m_view;
    int m_mark = -1;  // none
};
