/*
 * Reads and writes RIFF wave files with plain 16 bit samples. read() walks the chunks until "data"
 * and gives empty samples for whatever it does not accept, which sends SoundFeed to the decoder.
 * toFile() puts a head of 44 bytes before the samples.
 */
#include "platform/media/WaveFile.h"

#include <QDataStream>
#include <QIODevice>
#include <QtEndian>

#include <algorithm>

namespace {
constexpr qint64 headSize = 12;
constexpr qint64 chunkHeadSize = 8;
constexpr qint64 formatSize = 16;
constexpr quint16 plainSamples = 1;

template <class Number> Number number(const QByteArray& bytes, qint64 at)
{
    return qFromLittleEndian<Number>(bytes.constData() + at);
}
}

WaveFile WaveFile::read(const QByteArray& file)
{
    WaveFile wave;
    if (!file.startsWith("RIFF") || file.mid(8, 4) != "WAVE")
        return {};
    bool known = false;
    for (qint64 at = headSize; at + chunkHeadSize <= file.size();) {
        const QByteArray name = file.mid(at, 4);
        const qint64 size = number<quint32>(file, at + 4);
        at += chunkHeadSize;
        if (name == "fmt " && size >= formatSize && at + formatSize <= file.size()) {
            wave.format = {.rate = number<qint32>(file, at + 4), .channels = number<quint16>(file, at + 2)};
            known = number<quint16>(file, at) == plainSamples && number<quint16>(file, at + 14) == 16
                && wave.format.rate >= 4000 && wave.format.rate <= 192'000 && wave.format.channels >= 1
                && wave.format.channels <= 2;
        } else if (name == "data") {
            // A "data" chunk counts only after an accepted "fmt ". mid() stops at the end of the
            // file, so a size that claims more yields what is there.
            wave.samples = known ? file.mid(at, size) : QByteArray();
            return wave;
        }
        // Chunks are padded to an even length: a size of 5 moves on by 6. The sum is 64 bits wide,
        // so a huge size just ends the loop.
        at += size + size % 2;
    }
    return {};
}

QByteArray WaveFile::toFile() const
{
    QByteArray file;
    QDataStream stream(&file, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    const auto tag = [&stream](const char* name) { stream.writeRawData(name, 4); };
    tag("RIFF");
    // Counts all after this field: 4 for "WAVE", 24 for the format chunk, 8 for the data head. 100
    // bytes of samples give 136.
    stream << quint32(36 + samples.size());
    tag("WAVE");
    tag("fmt ");
    stream << quint32(formatSize) << plainSamples << quint16(format.channels) << quint32(format.rate)
           << quint32(format.bytesPerSecond()) << quint16(format.channels * 2) << quint16(16);
    tag("data");
    stream << quint32(samples.size());
    return file + samples;
}
