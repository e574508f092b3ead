#pragma once

#include <QObject>
#include <QRect>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "core/base/status.h"
#include "core/document/layer_image.h"

class CShapeManager;
class CSliceSet;
class CTextLineManager;
class PreviewSession;

// One open picture: its layers, the current one and its file. Panels and views are views of
// it: they read, change it through these functions, and hear of changes by its signals.
//
// Canvas coordinates are pixels from the place where the bottom layer stood when the document began; rows
// count from the top.
class CVEMODoc : public QObject {
    Q_OBJECT

  public:
    // A document is complete when it exists: one layer "背景" with its opening step.
    CVEMODoc(const QImage& picture, const QString& title, ColorMode mode = ColorMode::Rgb);
    ~CVEMODoc() override;

    int Serial() const { return m_serial; }
    const QString& Title() const { return m_title; }
    // The file it came from or was saved in last; empty for a new picture. The document is called after it.
    const QString& Path() const { return m_path; }
    void SetPath(const QString& path);

    // Each layer has its colour mode; these are about the current one.
    ColorMode Mode() const { return CurrentLayer().mode; }
    void SetMode(ColorMode mode);

    QByteArray iccProfile;  // embedded in the file it came from

    // Layers, from the bottom up.
    int LayerCount() const { return static_cast<int>(m_layers.size()); }
    CLayerImage& Layer(int index) { return *m_layers[index]; }
    const CLayerImage& Layer(int index) const { return *m_layers[index]; }
    int CurrentIndex() const { return m_current; }
    CLayerImage& CurrentLayer() { return *m_layers[m_current]; }
    const CLayerImage& CurrentLayer() const { return *m_layers[m_current]; }
    int IndexOf(const CLayerImage* layer) const;  // -1 when it is gone
    // A layer that is left shows its whole picture again.
    void SetCurrentLayer(int index);

    // Puts a layer on top, gives it its number and the bottom layer's resolution, makes it current and
    // records `step` as its first: a copy of another layer begins a history of its own.
    CLayerImage& AddLayer(std::unique_ptr<CLayerImage> layer, const QString& step);
    // The bottom layer can't be deleted.
    Status DeleteLayer(int index);

    // Where a layer lies on the canvas, and all visible layers together (all layers, when none is visible).
    QRect LayerRect(int index) const;
    QRect CurrentRect() const { return LayerRect(m_current); }
    // The topmost layer that shows something at a canvas pixel; -1 when none does.
    int LayerSeenAt(QPoint canvas) const;
    QRect Extent() const;
    // What a file holds: no less than the bottom layer's size, for whoever hides it wants a transparent
    // ground.
    QRect SavedRect() const { return Extent() | LayerRect(0); }
    // Where the bottom layer lies unless it was moved by hand: rulers measure from it.
    QRect Page() const { return Layer(0).Bounds().translated(-Layer(0).grown); }

    // Every change of a layer's pixels ends with one step. The name is what was done; it is listed with
    // "_图层" and the layer's number. Steps after the current position are dropped.
    void AddHistoryStep(const QString& name, StepKind kind = StepKind::Edit);
    // Turns, crops or rescales the current layer: `change` makes the new picture from the old one, and from
    // each channel that the user added, which must stay as large as the layer. It gets the whole picture,
    // whichever channel is shown. One step is recorded; when a result is null, nothing changes. `corner` is
    // where the new picture's top left corner lies in the old one: what the layer keeps stays where it was
    // against everything else, also on the way back through the history. `turn` is how the change turns and
    // scales the picture about its middle.
    Status ReshapeLayer(const QString& step, const std::function<QImage(const QImage&)>& change,
                        QPoint corner = {}, const QTransform& turn = {});
    // Shows another step of a layer: its picture, channels and colour mode. Everything stays as it was when
    // the picture can't be read.
    Status GoToHistoryStep(int layer, int step);

    // Puts a row of the current layer's channel list on the canvas, where it is changed like any picture. The
    // step that ends the change merges it and brings the composite back, and so does row 0.
    void ShowChannel(int row);
    // The same for all layers: what is saved or printed is the whole picture.
    void ShowComposites();

    // Which step the history brushes paint from.
    struct BrushSource {
        int layerId = 0;
        int step = 0;
        std::optional<HistoryStep> dropped = {};  // the step itself, once the history has it no more
    } brushSource;

    // What lies over the picture and is no part of it. Whoever changes it calls TellOverlaysChanged.
    CShapeManager& Shapes() const { return *m_shapes; }
    CTextLineManager& Texts() const { return *m_texts; }
    CSliceSet& Slices() const { return *m_slices; }
    // Where the layer lies that the slices belong to; empty without slices.
    QRect SlicedRect() const;

    // To be called by whoever changed something directly. Rectangles are on the canvas; a null one is
    // everything.
    void TellPictureChanged(const QRect& canvas = {}) { emit PictureChanged(canvas); }
    void TellLayersChanged() { emit LayersChanged(); }
    void TellSelectionChanged() { emit SelectionChanged(); }
    void TellOverlaysChanged() { emit OverlaysChanged(); }
    void TellWorkDone(bool changed) { emit WorkDone(changed); }

    // Puts back the pixels that a preview replaced. Whatever changes or stores pixels calls it first.
    void PutBackPreviews();

    // Bytes that all layers take, at four a pixel.
    qint64 PictureBytes() const;

  signals:
    void PictureChanged(const QRect& canvas);
    void LayersChanged();  // number, order, names, places, visibility
    void CurrentLayerChanged();
    void HistoryChanged();
    void SelectionChanged();
    void ModeChanged();      // of the current layer, or because another one is current
    void ChannelsChanged();  // of the current layer: which there are, or which one is shown
    void LayerAboutToGo(CLayerImage* layer);
    void OverlaysChanged();  // notes, shapes, texts, slices
    // A command or dialog is done with the current layer, and has changed it or not. It comes after the other
    // signals of that work. In a document of one layer nobody looks for a change.
    void WorkDone(bool changed);

  private:
    friend class PreviewSession;

    void RecordStep(CLayerImage& layer, const QString& name, StepKind kind);
    void MergeShownChannel(CLayerImage& layer);
    void MoveCorner(CLayerImage& layer, QPoint grown);
    void TellCurrentLayerChanged();

    int m_serial;
    QString m_title;
    QString m_path;
    std::vector<std::unique_ptr<CLayerImage>> m_layers;
    int m_current = 0;
    int m_nextLayerId = 0;
    std::vector<PreviewSession*> m_previews;
    std::unique_ptr<CShapeManager> m_shapes;
    std::unique_ptr<CTextLineManager> m_texts;
    std::unique_ptr<CSliceSet> m_slices;
};
