#include "Config.h"
#include "data/LocalSoundFileData.h"
#include "data/RemoteSoundFileData.h"
#include "data/screenAction/customActions/SendVoiceToChatAction.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/network/DocumentUploader.h"
#include "sys/toastMessage/ToastMessage.h"
#include "utils/Urls.h"
#include "vo/ChatVO.h"

namespace {
constexpr int framesUntilNextTry = 60;

// A recording until it is in its chat or given up. The phone puts the next one into the same file, so it has a copy.
class VoiceNote : public Object {
public:
    VoiceNote(ChatManager::Chat chat, int duration)
        : m_chat(std::move(chat))
        , m_duration(duration)
        , m_path(QStringLiteral("%1/voice%2.mp4").arg(Device::cacheFolder()).arg(Clock::unixMilliseconds()))
    {
    }
    ~VoiceNote() override { Files::remove(m_path); }

    bool keep(const QString& recording) const
    {
        const auto sound = Files::read(DocumentUploader::localPath(recording));
        return sound && Files::write(m_path, *sound);
    }
    void send();
    void askToSendAgain();

private:
    ChatManager::Chat m_chat; // one begun offline gets another uid
    int m_duration;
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

void VoiceNote::send()
{
    const auto whenStored = make<SendVoiceToChatAction>();
    whenStored->setAdditionalData(make<TextValue>(m_chat->uid()));
    const auto uploader = make<DocumentUploader>(
        make<RemoteSoundFileData>(m_duration), whenStored, make<VoiceNotSentAction>(shared(this)));
    uploader->start(m_path,
        Urls::build(Config::URL_PHP_CORE_SERVER(),
            {{"chatUID", m_chat->uid()}, {"method", "files.addDoc"}, {"key", Auth::key()}}));
}

void VoiceNote::askToSendAgain()
{
    // An alert would be refused.
    if (DialogManager::hasOpenedDialog)
        return Delayed::answer(framesUntilNextTry, inThisSession([self = shared(this)] { self->askToSendAgain(); }));
    DialogManager::alert({
        .title = Lang::voiceMessage,
        .text = Lang::sendMessageFail,
        .buttons = {Lang::sendAgain, Lang::textCancel},
        .callback = [self = shared(this)](int button) {
            if (button == 1)
                self->send();
        },
    });
}
}

void ChatManager::sendVoice(const std::shared_ptr<LocalSoundFileData>& file, const Chat& chat)
{
    const Chat receiver = chat ? chat : getCurrentChat();
    if (!receiver || !file)
        return;
    const auto note = make<VoiceNote>(receiver, file->duration);
    if (note->keep(file->path))
        note->send();
    else
        ToastMessage::display(Lang::sendMessageFail);
}
