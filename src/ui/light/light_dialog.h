#pragma once

#include <QDialog>
#include <QPointer>
#include <QTimer>
#include <QTransform>
#include <optional>

#include "core/light/light_pass.h"

class CLayerImage;
class CMainFrame;
class CVEMODoc;
class PictureView;
class QComboBox;
class QStackedWidget;

// Puts lights together and tries them on a picture of its own; only 执行并固定 changes a layer. There is one
// such dialog, and it keeps its lights while it is hidden.
class CLightBuildDlg : public QDialog {
    Q_OBJECT

  public:
    static CLightBuildDlg& Of(CMainFrame& frame);

    // Empties the list of lights; the settings of each kind stay.
    void ClearComponents();

    void accept() override;
    void reject() override;

  protected:
    void keyPressEvent(QKeyEvent* event) override;
    void showEvent(QShowEvent* event) override;

  private:
    // The layer that a light was placed on, as it was then.
    struct Ground {
        QPointer<CVEMODoc> document;
        int layerId = 0;
        QTransform shape;

        bool IsLayerOf(const Ground& other) const {
            return document == other.document && layerId == other.layerId;
        }
        static Ground Of(CVEMODoc& document, const CLayerImage& layer);
        // Where a pixel of it lies on a layer: if that is the same one, on the same landmark, or at the
        // nearest edge when that was cut off.
        QPoint ToLayer(QPoint pixel, const Ground& now, const QSize& size) const;
    };
    // Lights that were tried. They are written into the layer that they were tried on, and into no other.
    struct Trial {
        Ground ground;
        Ground placedOn;  // the centre of the lights
        LightComposition lights;
        QImage before;
        QImage picture;

        int LayerIndex() const;  // -1 when it is gone
    };

    explicit CLightBuildDlg(CMainFrame& frame);
    QLayout* ListRows();
    QLayout* Buttons();

    void OnAddComponent();
    void OnDeleteComponent();
    void ShowComponentSettings();
    void OnTry();
    void OnPictureClicked(QPoint shown);
    void MarkCentre(QPainter& painter) const;
    bool Try(CVEMODoc& document, const CLayerImage& layer, LightComposition lights, const Ground& placedOn);
    void Follow(CVEMODoc* document);
    void ShowPicture();

    CMainFrame& m_frame;
    LightComposition m_lights;
    std::optional<Trial> m_trial;
    Ground m_placedOn;    // the centre of m_lights
    Ground m_shown;       // what the preview stands for
    QSize m_pictureSize;  // the same
    QPointer<CVEMODoc> m_followed;
    QTimer m_lag;
    PictureView* m_preview;
    QComboBox* m_kinds;
    QComboBox* m_components;
    QStackedWidget* m_settings;  // a page for each kind, and an empty one behind them
    QPushButton* m_delete;
    QPushButton* m_try;
    QPushButton* m_fix;
};

// Shows the dialog, or brings it to the front.
void OpenLightDialog(CMainFrame& frame);
