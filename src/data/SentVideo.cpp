/*
 * Copies a video's sending state for a new attempt and carries it to and from JSON. What toJson()
 * writes fromJson() reads under the same keys, so a key must change in both.
 */
#include "data/SentVideo.h"

#include "utils/Convert.h"

SentVideo SentVideo::unsent() const
{
    // The fields left out fall back to their defaults, which clears progress and failure.
    return {.thumbUID = thumbUID,
        .localResource = localResource,
        .size = size,
        .duration = duration,
        .thumbWidth = thumbWidth,
        .thumbHeight = thumbHeight};
}

QJsonObject SentVideo::toJson() const
{
    // The cast is needed because QJsonValue has no constructor for quint32.
    return {{"localResource", localResource}, {"size", qint64(size)}, {"duration", duration},
        {"thumbWidth", thumbWidth}, {"thumbHeight", thumbHeight}, {"loaded", loaded}, {"percent", percent},
        {"encodeProgress", qint64(encodeProgress)}, {"rejected", rejected}, {"error", error}};
}

SentVideo SentVideo::fromJson(const QJsonObject& data)
{
    // percent comes back whole, without its fraction, and thumbUID empty, for the caller to fill.
    return {.localResource = Convert::asText(data["localResource"]),
        .size = Convert::toUint32(data["size"]),
        .duration = data.contains("duration") ? Convert::toNumber(data["duration"]) : 0,
        .thumbWidth = Convert::toInt32(data["thumbWidth"]),
        .thumbHeight = Convert::toInt32(data["thumbHeight"]),
        .loaded = Convert::textIsTrue(data["loaded"]),
        .percent = double(Convert::toInt32(data["percent"])),
        .encodeProgress = Convert::toUint32(data["encodeProgress"]),
        .rejected = Convert::textIsTrue(data["rejected"]),
        .error = Convert::textIsTrue(data["error"])};
}
