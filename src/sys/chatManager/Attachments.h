#pragma once

#include "platform/Callback.h"

#include <QJsonObject>
#include <QString>

class ChatVO;

// Pictures and videos that the user picked for a chat, and the messages that follow an upload.
class Attachments {
public:
    static void init();
    // What the last run could not send goes out: see VoiceNotes.cpp. Before that, new recordings must not overwrite it.
    static void takeRecordings();
    static void resumeVoices();
    // For a recorder that still finishes its file: the answer sends it. If the app ends before, the next run does.
    static Answer<> keepVoice(const QString& file, int seconds, const std::shared_ptr<ChatVO>& chat);
    static void forgetVoice(qint64 mid); // nothing is left to do for this message
    // The payload of a message with the picture that the server has stored.
    static QJsonObject describePicture(const QJsonObject& file);
    // `file`: {uid, name, width, height}. `more` follows in the description of the picture.
    static void sendPicture(
        const QString& chatUID, const QJsonObject& file, const QStringList& more = {}, qint64 mid = 0);
};
