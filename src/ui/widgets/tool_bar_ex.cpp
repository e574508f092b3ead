#include "ui/widgets/tool_bar_ex.h"

#include <QPainter>

#include "ui/widgets/style.h"

namespace {

class Grip : public QWidget {
  public:
    using QWidget::QWidget;
    QSize sizeHint() const override { return QSize(24, 10); }

  protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        const int middle = width() / 2;
        for (int i = -3; i <= 3; ++i)
            for (int y = 3; y <= 6; y += 3) painter.fillRect(middle + 3 * i, y, 1, 1, house::kFaintText);
    }
};

}  // namespace

CToolBarEx::CToolBarEx(const QString& title, QWidget* parent) : QDockWidget(title, parent) {
    setFeatures(DockWidgetMovable | DockWidgetFloatable);
    setAllowedAreas(Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea);
    setTitleBarWidget(new Grip);
}
