#pragma once

#include <QByteArray>
#include <vector>

#include "core/file/tiff_tree.h"

// Puts together a directory that will lie at `offset` in a TIFF file whose low bytes come first.
class TiffDirectoryWriter {
  public:
    using Tag = TiffTree::Tag;

    explicit TiffDirectoryWriter(quint32 offset) : m_offset(offset) {}

    void Shorts(Tag tag, const std::vector<quint32>& values) { Add(tag, 3, 2, values); }
    void Longs(Tag tag, const std::vector<quint32>& values) { Add(tag, 4, 4, values); }
    void Ratio(Tag tag, quint32 above, quint32 below) { Add(tag, 5, 4, {above, below}); }

    // The directory with the values that don't fit into it behind; tags must have come in rising order.
    QByteArray Bytes() const {
        const quint32 length = 2 + 12 * quint32(m_fields.size()) + 4;
        QByteArray bytes;
        QByteArray behind;
        Append(bytes, m_fields.size(), 2);
        for (const Field& field : m_fields) {
            Append(bytes, field.tag, 2);
            Append(bytes, field.type, 2);
            Append(bytes, field.count, 4);
            if (field.values.size() <= 4) {
                bytes += field.values.leftJustified(4, '\0');
            } else {
                Append(bytes, m_offset + length + behind.size(), 4);
                behind += field.values;
            }
        }
        Append(bytes, 0, 4);
        return bytes + behind;
    }

    static void Append(QByteArray& bytes, quint32 value, int size) {
        for (int i = 0; i < size; ++i) bytes.append(char(value >> (8 * i)));
    }

  private:
    struct Field {
        Tag tag;
        int type;
        quint32 count;
        QByteArray values;
    };

    void Add(Tag tag, int type, int size, const std::vector<quint32>& values) {
        Field field{tag, type, quint32(type == 5 ? 1 : values.size()), {}};
        for (const quint32 value : values) Append(field.values, value, size);
        m_fields.push_back(field);
    }

    quint32 m_offset;
    std::vector<Field> m_fields;
};
