#pragma once

#include <QImage>
#include <QPoint>
#include <QString>
#include <QStringList>
#include <QTransform>
#include <vector>

#include "core/base/status.h"
#include "core/color/channels.h"
#include "core/document/picture_store.h"
#include "core/select/obj_select.h"

// A channel that the user added to a layer: a picture of the layer's size. The colour channels of a picture
// are worked out when they are asked for and stored nowhere.
struct ExtraChannel {
    QString name;
    QImage picture;
};

// What a history step is, whatever its name reads.
enum class StepKind {
    Opening,    // the state that a document or layer began with
    Edit,       // pixels changed
    Style,      // a shape got shadows, glows, bevels or overlays
    Blend,      // the layer was blended with itself in its blend mode
    ColorMode,  // the colour mode changed
    Channels,   // channels were added, removed or edited
};

struct StoredChannel {
    QString name;
    PictureStore::Handle picture;
    qint64 cacheKey = 0;  // of the picture in memory that it equals
};

struct HistoryStep {
    StepKind kind = StepKind::Edit;
    QString name;  // as listed: what was done, "_图层" and the layer's number
    ColorMode mode = ColorMode::Rgb;
    int blendMode = -1;  // the layer's, when the step was recorded
    QPoint grown;        // the same
    QTransform shape;    // the same
    std::vector<StoredChannel> channels;
    QList<int> deletedChannels;
    PictureStore::Handle picture;
};

enum class LayerKind { Normal = 0, Background = 1, Fill = 5, Text = 6 };

enum class Align { None, Start, Middle, End };

struct Note {
    QPoint position;  // layer pixels
    QString text;
};

// A layer: its whole picture, where it stands, how it shows, its selections and its history. Plain data; a
// document owns it and tells the world when it changes.
class CLayerImage {
  public:
    explicit CLayerImage(const QImage& picture_ = {}, const QString& name_ = {})
        : picture(picture_), name(name_) {}

    int GetWidth() const { return picture.width(); }
    int GetHeight() const { return picture.height(); }
    QRect Bounds() const { return picture.rect(); }
    // Whichever channel the layer shows.
    const QImage& WholePicture() const { return composite.isNull() ? picture : composite; }
    // Whether a mask covers any pixel of the layer, however faintly.
    bool Meets(const CMaskBitmap& mask) const;
    // Fails, with the words for the user, when there is a selection and no pixel of the layer is in it.
    Status CheckSelection() const;
    // For Reselect, before the selection goes or another one takes its place. It tells nobody.
    void KeepSelection();

    QImage picture;    // what the canvas shows and every change works on
    QImage composite;  // the whole picture, while `picture` is one of its channels; else null
    QString name;
    LayerKind kind = LayerKind::Normal;
    ColorMode mode = ColorMode::Rgb;
    int id = 0;  // unique in its document and never used again
    bool visible = true;
    int opacity = 255;   // 0 … 255
    int blendMode = -1;  // row of the layer mode list that was last tried; -1 none
    QPoint offset;       // the bottom layer: on the canvas; every other: from the bottom layer
    QPoint grown;        // columns and rows that its steps have put before the left and the top edge, or cut
    QTransform shape;    // how its steps have turned, scaled and cut it: from a place of the opening picture
    // The move bar may line an upper layer up with the bottom one; its own offset waits meanwhile.
    Align alignX = Align::None, alignY = Align::None;

    CObjSelect selection;
    CObjSelect lastSelection;  // the last one that was removed, or replaced by a tool, for Reselect

    std::vector<Note> notes;

    std::vector<ExtraChannel> extraChannels;
    QList<int> deletedChannels;  // rows of the mode that the channel list leaves out, until a mode is chosen
    int shownChannel = 0;        // row of the channel list on the canvas; 0 is the composite

    std::vector<HistoryStep> steps;
    int position = -1;  // the step that the layer shows
};
