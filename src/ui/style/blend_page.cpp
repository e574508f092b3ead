/*
 * Builds the form that sets how another layer is merged into the current one, and turns its
 * settings into a LayerBlend. The rows are bound to m_blend and the two layer ids; a change in the
 * document's layers refreshes the form, which refills the lists. The pictures are looked up only
 * when Blending is called, so a caller has to ask again after the document has changed.
 */
#include "ui/style/blend_page.h"

#include <QComboBox>
#include <QLabel>
#include <QPushButton>

#include "ui/shell/main_frame.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

namespace {

constexpr int kLayersPage = 0;  // of the layer panel

QLabel* NewNote(const QString& text) {
    auto* note = new QLabel(text);
    note->setWordWrap(true);
    return note;
}

}  // namespace

CStyleBlendPage::CStyleBlendPage(CMainFrame& frame, CVEMODoc& document)
    : m_document(&document), m_addedId(document.Layer(0).id) {
    const QStringList channels = {u"RGB"_s, u"R"_s, u"G"_s, u"B"_s};
    Heading(u"混合"_s);
    Modes(u"混合模式"_s, m_blend.mode);
    ValueRow* ratio = Number(u"混合比"_s, m_blend.ratio, 0, 255);
    AddLayerList(u"添加层"_s, m_addedId);
    Number(u"透明度"_s, m_blend.transparency, 0, 255);
    List(u"参与混合的当前层通道"_s, m_blend.currentChannel, channels);
    List(u"参与混合的添加层通道"_s, m_blend.addedChannel, channels);
    Add(NewNote(u"当前层为目标层。最终合并到当前层"_s));
    QPushButton* pick = NewButton(u"选择当前层"_s);
    connect(pick, &QPushButton::clicked, this, [&frame] { frame.ShowPanel(u"LayerPanel"_s, kLayersPage); });
    Add(QString(), pick);

    Heading(u"混合中的屏蔽"_s);
    AddLayerList(u"用于屏蔽的图层"_s, m_maskId, u"不使用屏蔽功能"_s);
    FieldRow* maskChannel = List(u"用于屏蔽的图层通道"_s, m_blend.maskChannel, channels);
    Add(
        NewNote(u"混合时屏蔽层的尺寸会被理解为当前层与添加层的重叠区，或各层选区与其他层选区的重叠区。"
                u"屏蔽层的选区无效。越暗透过率越高。白色完全透不过去。"_s));

    Follow([=, this] {
        EnableIfRead(ratio, m_blend.mode != 0, u"混合模式为“正常”时不起作用"_s);
        EnableIfRead(maskChannel, m_maskId != kNoLayer, u"选择了用于屏蔽的图层后才起作用"_s);
    });
    connect(&document, &CVEMODoc::LayersChanged, this, &BoundForm::Refresh);
}

void CStyleBlendPage::AddLayerList(const QString& label, int& layerId, const QString& none) {
    auto* list = new QComboBox;
    list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    // activated comes only from a choice by the user, so refilling the list below does not count
    // as a change. layerId refers to a member of this page.
    connect(list, &QComboBox::activated, this, [=, this, &layerId](int row) {
        layerId = list->itemData(row).toInt();
        TellChanged();
    });
    Follow([=, this, &layerId] {
        if (!m_document) return;
        // A chosen layer that is gone gives way to the bottom layer, or to kNoLayer in a list that
        // has a row for none.
        if (IndexOf(layerId) == kNoLayer) layerId = none.isEmpty() ? m_document->Layer(0).id : kNoLayer;
        list->clear();
        for (int i = 0; i < m_document->LayerCount(); ++i)
            list->addItem(m_document->Layer(i).name, m_document->Layer(i).id);
        if (!none.isEmpty()) list->addItem(none, kNoLayer);
        // Found by id, so the choice survives when layers change places.
        list->setCurrentIndex(list->findData(layerId));
    });
    Add(label, list);
}

int CStyleBlendPage::IndexOf(int layerId) const {
    for (int i = 0; i < m_document->LayerCount(); ++i)
        if (m_document->Layer(i).id == layerId) return i;
    return kNoLayer;
}

LayerBlend CStyleBlendPage::Blending() const {
    LayerBlend blend = m_blend;
    // An added layer that is gone counts as layer 0; a mask that is gone is left out.
    const int added = std::max(IndexOf(m_addedId), 0), mask = IndexOf(m_maskId);
    blend.added = m_document->Layer(added).picture;
    blend.addedSelection = m_document->Layer(added).selection;
    // With the added layer at (30, 10) and the current one at (10, 40) this is (20, -30).
    blend.addedAt = m_document->LayerRect(added).topLeft() - m_document->CurrentRect().topLeft();
    if (mask != kNoLayer) blend.mask = m_document->Layer(mask).picture;
    return blend;
}
