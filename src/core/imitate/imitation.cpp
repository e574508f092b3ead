/*
 * Applies the chosen aspects of a reference to a picture, one after the other, and reads that
 * reference from its file. ImitatePicture measures the picture once and gives each aspect this
 * measurement together with the reference's picture and statistics. ReferenceReader measures a
 * reference when it is loaded and shares the result, so that repeated calls with an unchanged file
 * neither load nor measure again.
 */
#include "core/imitate/imitation.h"

#include <QFileInfo>

#include "core/base/work.h"
#include "core/file/load_picture.h"
#include "core/filter/hidden_colors.h"
#include "core/imitate/aspects.h"

namespace {

// For the aspects that read a pixel's neighbours.
template <ImitationAspect* kImitate>
void OfWhatShows(QImage& picture, const ImitationSources& sources, const AspectOptions& options) {
    WithoutHiddenColors(picture, [&] { kImitate(picture, sources, options); });
}

}  // namespace

void ImitatePicture(QImage& picture, const ImitationReference& reference, const ImitationOptions& options) {
    // The order counts, as each aspect works on what the ones before it have left in the picture.
    const std::pair<ImitationAspect*, AspectOptions> aspects[] = {{ImitateHue, options.hue},
                                                                  {ImitateSaturation, options.saturation},
                                                                  {ImitateValue, options.value},
                                                                  {OfWhatShows<ImitateGrey>, options.grey},
                                                                  {OfWhatShows<ImitateSteps>, options.step},
                                                                  {OfWhatShows<ImitateLight>, options.light}};
    const int count =
        static_cast<int>(std::ranges::count_if(aspects, [](const auto& a) { return a.second.on; }));
    if (count == 0 || picture.isNull()) return;

    // One step for each aspect that is on, and one for measuring the picture.
    WorkPass pass(count + 1);
    // Taken before the first change: later aspects also get the statistics of the untouched
    // picture, not of its present state.
    const ImitationStats target = ImitationStats::Of(picture);
    pass.Advance();
    for (const auto& [imitate, aspect] : aspects) {
        if (!aspect.on) continue;
        imitate(picture, {reference.picture, reference.stats, target}, aspect);
        pass.Advance();
    }
}

Result<ReferenceReader::Reference> ReferenceReader::Read(const QString& path) {
    const QFileInfo info(path);
    const FileState file{path, info.size(), info.metadataChangeTime()};
    if (m_reference && file == m_file) return m_reference;

    // Dropped before loading, so a failed read leaves no reference behind and the next call tries
    // the file again, even if `m_file` still matches.
    m_reference.reset();
    const Result<LoadedPicture> loaded = LoadPicture(path);
    if (!loaded || loaded->picture.width() < 2 || loaded->picture.height() < 2)
        return Status::Failed(QStringLiteral("没有合适的被模仿图案，请点击“挑选被模仿图”按钮进行选择"));
    m_reference = std::make_shared<ImitationReference>(loaded->picture);
    m_file = file;
    return m_reference;
}
