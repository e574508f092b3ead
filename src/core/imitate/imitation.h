#pragma once

#include <QDateTime>
#include <memory>

#include "core/base/status.h"
#include "core/imitate/imitation_options.h"
#include "core/imitate/imitation_stats.h"

// The picture that is imitated. It is never laid over the other one, so the two may have any sizes.
struct ImitationReference {
    explicit ImitationReference(const QImage& picture)
        : picture(picture), stats(ImitationStats::Of(picture)) {}

    QImage picture;
    ImitationStats stats;
};

// Makes a picture take on those aspects of the reference that are switched on.
void ImitatePicture(QImage& picture, const ImitationReference& reference, const ImitationOptions& options);

// Reads references from their files, and keeps the last one for as long as its file stays the same.
class ReferenceReader {
  public:
    using Reference = std::shared_ptr<const ImitationReference>;

    Result<Reference> Read(const QString& path);

  private:
    struct FileState {
        QString path;
        qint64 size = 0;
        QDateTime changed;

        bool operator==(const FileState&) const = default;
    };

    FileState m_file;
    Reference m_reference;
};
