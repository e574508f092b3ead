#pragma once

#include <QByteArray>
#include <QMap>
#include <QString>

#include "core/file/raw_file.h"

// Small files by their names, each of which crashes the image library or keeps it busy for long.
inline QMap<QString, QByteArray> DamagedFiles() {
    return {
        // Forty bits a pixel.
        {QStringLiteral("deep.ico"),
         QByteArray::fromHex(
             "000001000100 2822000001002000 78160000 16000000 28000000 28000000 44010000 0100 2800") +
             QByteArray(24, 0) + QByteArray(21, 'x')},
        // Another format by its content, of a height below zero.
        {QStringLiteral("sun.png"),
         QByteArray::fromHex("59a66a95 000000ff ffffff22 00000008 00000550 00000001 00000001 00000012") +
             QByteArray(44, 4)},
        // The same, of sixty million pixels that are not there.
        {QStringLiteral("empty.jp2"),
         QByteArray::fromHex("00000a 0000000000 00000000 000c 6a50 2020") + QByteArray(139, 1)},
        // Its last line never ends.
        {QStringLiteral("endless.cut"), QByteArray::fromHex("0800 0400 0000 0300 88")},
        // Two hundred and fifty million pixels in a few bytes.
        {QStringLiteral("huge.webp"), "RIFF" + QByteArray::fromHex("1a000000") + "WEBPVP8L" +
                                          QByteArray::fromHex("0d000000 2ffebfff0f 071011118888fe07 00")}};
}
