#pragma once

#include <QDialog>

class CLayerImage;
class CVEMOView;

// The text of one note. It stays open beside other work, writes into the layer that it was opened for, and
// closes with that layer or with its note. A note is known by its place: no two of a layer share one.
class CZhushiDlg : public QDialog {
  public:
    // Brings up the window of the current layer's note at a pixel, or of a new one there.
    static void Open(CVEMOView& view, QPoint position, QPoint onScreen);

  private:
    CZhushiDlg(CVEMOView& view, QPoint position);
    void Store(const QString& text);

    CVEMOView& m_view;
    CLayerImage& m_layer;
    const QPoint m_position;
};

// Removes the note of the current layer that was written last, or else its newest.
void OnNotesClearCurrent(CVEMOView& view);
void OnNotesClearAll(CVEMOView& view);
