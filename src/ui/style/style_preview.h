#pragma once

#include <QElapsedTimer>
#include <memory>

#include "core/base/work.h"
#include "ui/widgets/picture_view.h"

// A picture in a dialog that is worked out beside the windows, so that no slider sticks. One is worked out at
// a time and the newest may wait; one that has taken more than a moment is given up for it.
class StylePreview : public PictureView {
  public:
    // Runs on any thread, and so owns all it needs.
    using Render = std::function<QImage()>;

    ~StylePreview() override;

    void Show(Render render);
    bool IsWorking() const { return m_work != nullptr; }

  private:
    void Start();
    void Take(const QImage& picture);

    Render m_waiting;
    std::shared_ptr<Work> m_work;
    QElapsedTimer m_sinceStart;
};
