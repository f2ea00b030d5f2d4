#pragma once

#include <QJsonObject>
#include <QString>

// A video on its way into a chat, as its sender and its message know it.
struct SentVideo {
    QString thumbUID {}; // the small picture on the server, which also names the video itself
    QString localResource {}; // the file on this device, to play or to send once more
    quint32 size = 0; // bytes
    double duration = 0; // milliseconds
    qint32 thumbWidth = 0;
    qint32 thumbHeight = 0;

    bool loaded = false; // all of it is on the server
    double percent = 0; // of the way to the server, as an angle up to 360
    quint32 encodeProgress = 0; // counts up while the video is made ready
    bool rejected = false; // the way to the server was given up
    bool error = false;

    SentVideo unsent() const; // the same before the first piece went

    // All but thumbUID, which messages carry elsewhere.
    QJsonObject toJson() const;
    static SentVideo fromJson(const QJsonObject& data);
};
