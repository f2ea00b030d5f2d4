#pragma once

#include <QByteArray>
#include <QList>

// The marks of enciphered pictures, and the ciphers that older pictures have. Keys are lists of bytes.
class ImageCrypterOld {
public:
    // Between the address of a picture and its key.
    static constexpr const char* imageKeyFlag = "[~~!!!~~]";
    // The end of every enciphered picture file.
    static QByteArray getJpegXORFlag();

    // Enciphers the picture between its JPEG markers and lists these behind it, or undoes both when the list
    // is there. A damaged list leaves the data alone.
    static QByteArray& cryptJPEG(QByteArray& data, const QList<int>& key);
    // Only undoes; false when there is nothing to undo.
    static bool decryptJPEG(QByteArray& data, const QList<int>& key);
    static void encode(QByteArray& data, const QList<int>& key);

    static void encodeXOR(QByteArray& data, const QList<int>& key);
    static QByteArray& cryptJpegXOR(QByteArray& data, const QList<int>& key);
    static void decryptJpegXOR(QByteArray& data, const QList<int>& key);

    // 4294967295 when the needle is not there.
    static quint32 searchBytes(const QByteArray& needle, const QByteArray& haystack, quint32 start = 0);
};
