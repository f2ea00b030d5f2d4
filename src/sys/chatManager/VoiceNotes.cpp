/*
 * Sends voice recordings and carries them over to the next run if they don't get through.
 * keepVoice() stores a record first, and the answer it returns moves the recording to a file named
 * by its mid and uploads it. On failure the user chooses between another try and forgetting. In a
 * later run takeRecordings() must come before resumeVoices(), which discards a record whose own
 * file is missing.
 */
#include "Config.h"
#include "data/LocalSoundFileData.h"
#include "data/RemoteSoundFileData.h"
#include "data/screenAction/customActions/SendVoiceToChatAction.h"
#include "langs/Lang.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/Attachments.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/UnsentRecords.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/network/DocumentUploader.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WSClient.h"
#include "utils/Urls.h"
#include "vo/ChatVO.h"

#include <QFile>

namespace {
// By the `mid` of their message, until the server has that: {chatUID, duration, recording}
UnsentRecords& unsentVoices()
{
    static auto* records = new UnsentRecords("unsentVoices");
    return *records;
}

// The mid is the record's name, too: 17 gives voice17.mp4 in the cache folder, so a later run
// finds the file by the name alone.
QString pathOf(const QString& name) { return QStringLiteral("%1/voice%2.mp4").arg(Device::cacheFolder(), name); }

// A recording on its way into its chat. The phone puts the next one into the same file, so it gets one of its own.
class VoiceNote : public Object {
public:
    VoiceNote(ChatManager::Chat chat, int duration, qint64 mid)
        : m_chat(std::move(chat))
        , m_duration(duration)
        , m_mid(mid)
        , m_path(pathOf(QString::number(mid)))
    {
    }

    void keep(const QString& recording) const
    {
        // The path of the recording is kept for takeRecordings(), in case the run ends before
        // take() has moved the file.
        unsentVoices().set(name(), {{"chatUID", m_chat->uid()}, {"duration", m_duration}, {"recording", recording}});
    }
    void take(const QString& recording);
    void send();
    void forget() const { Attachments::forgetVoice(m_mid); }
    void askToSendAgain();

private:
    QString name() const { return QString::number(m_mid); }

    ChatManager::Chat m_chat; // one begun offline gets another uid
    int m_duration;
    qint64 m_mid;
    QString m_path;
};

class VoiceNotSentAction : public BaseAction {
public:
    explicit VoiceNotSentAction(std::shared_ptr<VoiceNote> note)
        : m_note(std::move(note))
    {
    }
    void execute() override { m_note->askToSendAgain(); }

private:
    std::shared_ptr<VoiceNote> m_note;
};

void VoiceNote::take(const QString& recording)
{
    if (QFile::rename(recording, m_path))
        return send();
    // Without a file of its own the recording can't be sent later, so the record goes as well.
    forget();
    ToastMessage::display(Lang::sendMessageFail);
}

void VoiceNote::send()
{
    const auto whenStored = make<SendVoiceToChatAction>();
    whenStored->mid = m_mid;
    whenStored->setAdditionalData(make<TextValue>(m_chat->uid()));
    // The failure action holds this note, which keeps it alive for another try.
    const auto uploader = make<DocumentUploader>(
        make<RemoteSoundFileData>(m_duration), whenStored, make<VoiceNotSentAction>(shared(this)));
    uploader->start(m_path,
        Urls::build(Config::URL_PHP_CORE_SERVER(),
            {{"chatUID", m_chat->uid()}, {"method", "files.addDoc"}, {"key", Auth::key()}}));
}

void VoiceNote::askToSendAgain()
{
    alertWhenFree({
        .title = Lang::voiceMessage,
        .text = Lang::sendMessageFail,
        .buttons = {Lang::sendAgain, Lang::textCancel},
        .callback =
            [self = shared(this)](int button) {
                // Buttons count from 1, so this is sendAgain; any other result deletes the record
                // and the file.
                if (button == 1)
                    self->send();
                else
                    self->forget();
            },
    });
}
}

void Attachments::takeRecordings()
{
    unsentVoices().forEachLeft([](const QString& name) {
        // A file already there was moved by take(); just those caught between keep() and take()
        // are moved now.
        if (!QFile::exists(pathOf(name)))
            QFile::rename(unsentVoices().value(name)["recording"].toString(), pathOf(name));
    });
}

void Attachments::resumeVoices()
{
    const auto goOn = [](const QString& name, const ChatManager::Chat& chat) {
        // The old mid is used again, so record, file and message stay matched.
        if (QFile::exists(pathOf(name)))
            make<VoiceNote>(chat, unsentVoices().value(name)["duration"].toInt(), name.toLongLong())->send();
        else
            unsentVoices().remove(name);
    };
    unsentVoices().resume(goOn, [](const QString& name) { forgetVoice(name.toLongLong()); });
}

void Attachments::forgetVoice(qint64 mid)
{
    const QString name = QString::number(mid);
    // A second call for the same mid ends here, and no file is removed without its record.
    if (!unsentVoices().contains(name))
        return;
    unsentVoices().remove(name);
    Files::remove(pathOf(name));
}

Answer<> Attachments::keepVoice(const QString& file, int seconds, const std::shared_ptr<ChatVO>& chat)
{
    const auto note = make<VoiceNote>(chat, seconds, WSClient::newMid());
    const QString recording = DocumentUploader::localPath(file);
    note->keep(recording);
    return inThisSession([=] { note->take(recording); });
}

void ChatManager::sendVoice(const std::shared_ptr<LocalSoundFileData>& file, const Chat& chat)
{
    const Chat receiver = chat ? chat : getCurrentChat();
    // The trailing call runs the returned answer at once, right after the record is set.
    if (receiver && file)
        Attachments::keepVoice(file->path, file->duration, receiver)();
}
