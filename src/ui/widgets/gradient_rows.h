#pragma once

#include <QObject>

#include "core/base/gradient.h"

class BoundForm;
class CGradientCtrl;

// Whether whoever draws a gradient looks at the opacity of its stops.
enum class StopOpacity { Read, Unread };

// The tool tips of a strip whose stops are added by a double click. `stop` is what they call one.
QString GradientTooltips(const QString& stop);

// The rows of a form in which a gradient is edited: its strip, the selected stop, new stops and steps. The
// gradient is up to date whenever the form tells of a change. They belong to the form.
class GradientRows : public QObject {
  public:
    // `stop` is what the texts call a stop.
    GradientRows(BoundForm& form, CGradient& gradient, const QString& stop,
                 StopOpacity opacity = StopOpacity::Read);

    // Takes another gradient, and tells of it.
    void Replace(const CGradient& gradient);

  private:
    void AddPegRows(const QString& stop, StopOpacity opacity);
    void AddButtons(const QString& stop);
    void AddBandRows();

    void ReadPeg();
    void TakeRows();
    void AddPeg(QRgb color, float position, int method);
    void OnPegCreate(float position);
    void OnPegEditColour();
    void OnAddPeg();

    BoundForm& m_form;
    CGradient& m_owners;
    CGradientCtrl* m_control;

    // Of the selected stop.
    QRgb m_color = qRgb(0, 0, 0);
    int m_opacity = 100;
    int m_method = 0;
    double m_position = 0;

    double m_newPosition = 0.5;
    bool m_quantize = false;
    int m_steps = 12;
    bool m_waves = false;
    int m_waveCount = 6;
};
