/*
 * Fills and runs the dialog that blends a source channel with a merge channel. The constructor
 * copies what can be read of every layer in the open documents, and Rows binds two groups of lists
 * to m_source and m_merge, which hold nothing but row numbers. When a list changes, the rows that
 * depend on it are put right before the form follows. Apply then turns both choices into operands
 * and leaves the blending to ApplyImage.
 */
#include "core/effect/apply_image.h"

#include <QComboBox>
#include <QLabel>
#include <vector>

#include "ui/preview/adjust_dialog.h"
#include "ui/shell/main_frame.h"
#include "ui/transform/image_commands.h"
#include "ui/widgets/enable_if_read.h"

using namespace Qt::Literals::StringLiterals;

namespace {

// What can be read of a layer, as it was when the dialog opened: no preview ever feeds the next one.
struct OfferedLayer {
    // The names of the extra channels follow those of the mode, in the order of `added`. OperandOf
    // counts on this order to get from a row back to its channel.
    explicit OfferedLayer(const CLayerImage& layer)
        : whole{.picture = layer.WholePicture(),
                .mode = layer.mode,
                .part = layer.selection.IsValid() ? layer.selection.GetRect() : QRect()},
          channelNames(ChannelNames(layer.mode)),
          added(layer.extraChannels) {
        for (const ExtraChannel& channel : added) channelNames << channel.name;
    }

    ApplyOperand whole;
    QStringList channelNames;
    std::vector<ExtraChannel> added;
};

struct OfferedDocument {
    QStringList layerNames;
    std::vector<OfferedLayer> layers;
};

// Rows of the three lists of a group.
struct Choice {
    int document = 0, layer = 0, channel = 0;
    bool invert = false;
};

// A list whose items depend on other rows. `chosen` runs when the user has picked another one.
FieldRow* AddList(BoundForm& form, const QString& label, int& row, const std::function<QStringList()>& items,
                  const std::function<void()>& chosen) {
    auto* list = new QComboBox;
    list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    QObject::connect(list, &QComboBox::activated, &form, [&form, &row, chosen](int picked) {
        // Stores the new row and compares the old one in one step; picking the same item again
        // must not reset the lists that depend on it.
        if (std::exchange(row, picked) == picked) return;
        // Before TellChanged, since the lists are then read again: layer row 4 kept for a document
        // of two layers would index past its end.
        chosen();
        form.TellChanged();
    });
    // Refills the list only when its items differ from those shown last. The row is set afterwards
    // in either case, because clear() loses it and another list may have changed it. Setting it
    // here does not emit activated, so nothing runs in a circle.
    form.Follow([list, &row, items, shown = QStringList()]() mutable {
        if (shown != items()) {
            list->clear();
            list->addItems(shown = items());
        }
        list->setCurrentIndex(row);
    });
    return form.Add(label, list);
}

class CImageApplyDlg {
  public:
    // It begins by merging into the current layer itself, so that nothing changes before something is chosen.
    explicit CImageApplyDlg(const CommandContext& context) {
        for (CVEMODoc* document : context.frame.Documents()) {
            document->PutBackPreviews();
            // The title is appended further down, so the number of titles so far is the index this
            // document gets: 2 for the third one.
            if (document == context.document)
                m_merge = {static_cast<int>(m_titles.size()), document->CurrentIndex(),
                           document->CurrentLayer().shownChannel};
            m_titles << document->Title();
            OfferedDocument& offered = m_documents.emplace_back();
            for (int i = 0; i < document->LayerCount(); ++i) {
                offered.layerNames << document->Layer(i).name;
                offered.layers.emplace_back(document->Layer(i));
            }
        }
    }

    void Rows(BoundForm& form) {
        form.Heading(u"操作"_s);
        form.Modes(u"混合"_s, m_modeRow, ModeList::Apply);
        QList<QWidget*> blended{form.Number(u"不透明度"_s, m_opacity, 0, 100, u"%"_s)};
        form.Heading(u"源设置"_s);
        blended << GroupRows(form, u"源图像"_s, m_source);
        form.Gap();
        GroupRows(form, u"合并图像"_s, m_merge);
        auto* target = new QLabel;
        target->setTextFormat(Qt::PlainText);
        target->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
        form.Add(u"目标图像"_s, target);
        // The merge rows are not among `blended` and stay enabled without a blend mode, as they
        // still decide which document and channel are the target.
        form.Follow([=, this] {
            target->setText(OperandOf(m_merge).CanBeWritten() ? m_titles[m_merge.document]
                                                              : u"这个通道不能写入，图像不会改变"_s);
            for (QWidget* row : blended) EnableIfRead(row, Mode() != Blend::None, u"混合为“无”时不起作用"_s);
        });
    }

    void Apply(QImage& picture) const {
        ApplyImage(picture, OperandOf(m_source), OperandOf(m_merge), Mode(), m_opacity);
    }

  private:
    QList<QWidget*> GroupRows(BoundForm& form, const QString& label, Choice& choice) {
        QList<QWidget*> rows;
        // Another document sends both lower lists back to their first row, since its layers have
        // nothing to do with the former ones.
        rows << AddList(
            form, label, choice.document, [this] { return m_titles; },
            [&choice] { choice.layer = choice.channel = 0; });
        rows << AddList(
            form, u"图层"_s, choice.layer,
            [this, &choice] { return m_documents[choice.document].layerNames; },
            [this, &choice] {
                // The channel row is kept where the new layer has it too. With four names the rows
                // are 0 to 3, so row 4 goes back to 0.
                if (choice.channel >= LayerOf(choice).channelNames.size()) choice.channel = 0;
            });
        rows << AddList(
            form, u"通道"_s, choice.channel, [this, &choice] { return LayerOf(choice).channelNames; }, [] {});
        return rows << form.Check(u"反相"_s, choice.invert);
    }

    Blend Mode() const { return ModeAt(ModeList::Apply, m_modeRow); }
    const OfferedLayer& LayerOf(const Choice& choice) const {
        return m_documents[choice.document].layers[choice.layer];
    }
    ApplyOperand OperandOf(const Choice& choice) const {
        const OfferedLayer& layer = LayerOf(choice);
        ApplyOperand operand = layer.whole;
        operand.channel = choice.channel;
        operand.invert = choice.invert;
        // Rows past the names of the mode are extra channels. If the mode has three names, row 4
        // gives 4 - 3 = 1, the second extra channel, and its picture replaces that of the layer;
        // row 2 gives -1 and keeps the layer's.
        const qsizetype added = choice.channel - ChannelNames(operand.mode).size();
        if (added >= 0) operand.picture = layer.added[added].picture;
        return operand;
    }

    // Runs parallel to m_documents: Choice::document is an index into both.
    QStringList m_titles;
    std::vector<OfferedDocument> m_documents;
    Choice m_source, m_merge;
    int m_modeRow = 0;
    int m_opacity = 100;
};

}  // namespace

CommandHandler OpensApplyImage() {
    return OpensDialog<CImageApplyDlg>({.title = u"应用图像"_s, .step = u"计算与应用图像"_s});
}
