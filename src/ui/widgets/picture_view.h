#pragma once

#include <QImage>
#include <QPixmap>
#include <QTransform>
#include <QWidget>
#include <functional>

// A picture fitted into a frame, centred, with its proportions kept. The mouse speaks in pixels of the
// picture.
class PictureView : public QWidget {
    Q_OBJECT

  public:
    explicit PictureView(QWidget* parent = nullptr);

    void SetPicture(const QImage& picture);
    const QImage& Picture() const { return m_picture; }
    // Small pictures stay at their size unless this is asked for.
    void SetEnlarges(bool enlarges);

    // Draws over the picture, in the picture's coordinates.
    void SetOverlay(const std::function<void(QPainter&)>& paint);

    QRectF Frame() const;                           // where the picture lies in the widget
    QTransform ToWidget() const;                    // from pixels of the picture
    QPoint PixelAt(const QPointF& position) const;  // the nearest pixel

    QSize sizeHint() const override { return QSize(240, 180); }

  signals:
    void Pressed(const QPoint& pixel);  // only on the picture itself
    void Dragged(const QPoint& pixel);
    void Released(const QPoint& pixel);

  protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

  private:
    QImage m_picture;
    QPixmap m_scaled;
    std::function<void(QPainter&)> m_overlay;
    bool m_enlarges = false;
    bool m_held = false;
};
