/*
 * Applies changes of a chat's title, picture and push permission, and keeps its background on this
 * device. What others change arrives through WSClient signals, while the user's own title or
 * picture goes to PHP first and is then passed to the members over WSClient. Both ways end in the
 * ChatVO, LatestChats::onChanged and the ChatManager signals. Backgrounds go another way: `models`
 * stands in front of Store and is filled when a chat is first asked for. Until init() has run,
 * nothing from others is heard.
 */
#include "sys/chatManager/ChatSettings.h"

#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/php/PHP.h"
#include "sys/store/Store.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "vo/ChatVO.h"

#include <QHash>

namespace {
using Chat = ChatManager::Chat;
using Model = std::shared_ptr<ChatSettingsModel>;

// By chat uid. Whoever asks for a chat gets the same model, so a change through one pointer shows
// for all holders.
constinit OfSession<QHash<QString, Model>> models;

QString keyOf(const QString& chatUID) { return QLatin1String(Store::CHAT_SETTINGS) + chatUID; }

QString written(const ChatSettingsModel& model)
{
    return Json::write(QJsonObject {
        {ChatSettingsModel::CHAT_ID_FIELD, model.chatId}, {ChatSettingsModel::BACKGROUND_ID_FIELD, model.chatBackId}});
}

// The chat id comes from the caller and not from the stored record, so a record can't claim to
// belong to another chat.
Model makeModel(const QString& chatUID, const QJsonValue& stored)
{
    const QJsonValue fields = Json::parse(stored.toString());
    return std::make_shared<ChatSettingsModel>(ChatSettingsModel {.chatId = chatUID,
        .chatBackId = Convert::toText(fields[QLatin1String(ChatSettingsModel::BACKGROUND_ID_FIELD)])});
}

// The user among them: his other devices show the chat, too.
QStringList membersOf(const ChatVO& chat)
{
    // He goes in first and the loop skips uids that are there already: with own uid A and users A
    // and B the result is A, B.
    QStringList uids {Auth::uid()};
    for (const auto& user : chat.users())
        if (!uids.contains(user->uid()))
            uids.append(user->uid());
    return uids;
}

void alert(const QString& words, const QString& error)
{
    alertWhenFree({.title = Lang::textWarning, .text = words + '\n' + ErrorLocalizer::getText(error)});
}

void onTitle(const WSClient::ChatChange& change)
{
    const Chat chat = ChatManager::getChatByUID(change.chatUID);
    if (!chat)
        return;
    // The value is the bare cipher, as changeChatTitle sends it to the members; the '!' before it
    // is only for PHP.
    chat->setTitle(Crypter::decrypt(change.value, chat->chatSecurityKey()));
    LatestChats::onChanged(*chat);
    ChatManager::S_LATEST.invoke();
    ChatManager::S_CHAT_UPDATED.invoke(chat);
    ChatManager::S_TITLE_CHANGE.invoke(true, chat->uid());
}

void onAvatar(const WSClient::ChatChange& change)
{
    const Chat chat = ChatManager::getChatByUID(change.chatUID);
    if (!chat)
        return;
    chat->setAvatar(change.value);
    LatestChats::onChanged(*chat);
    ChatManager::S_CHAT_UPDATED.invoke(chat);
    ChatManager::S_AVATAR_CHANGE.invoke(true, chat->uid());
}

// Here the flag of the chat changes, not in changeChatPushNotificationsStatus, which merely sends
// the wish.
void onPushStatus(bool allowed, const QString& chatUID)
{
    const Chat chat = ChatManager::getChatByUID(chatUID);
    if (!chat)
        return;
    chat->setPushAllowed(allowed);
    LatestChats::onChanged(*chat);
    ChatManager::S_CHAT_UPDATED.invoke(chat);
}
}

void ChatSettings::init()
{
    WSClient::S_CHAT_TITLE_CHANGE.add(&onTitle);
    WSClient::S_CHAT_AVATAR_CHANGE.add(&onAvatar);
    WSClient::S_PUSH_CHAT_STATUS.add(&onPushStatus);
}

void ChatSettings::move(const QString& oldUID, const QString& newUID)
{
    // Asking through the loader also finds settings that are stored but were not used yet in this
    // session.
    ChatManager::getChatSettingsModel(oldUID, [=](const Model& model) {
        // Comes before the check, since loading has put a model under the old uid even if no
        // background was ever set.
        models().remove(oldUID);
        if (model->chatBackId.isEmpty())
            return;
        model->chatId = newUID;
        // Takes the place of a model that the new uid may already have.
        models().insert(newUID, model);
        // The new record is asked for before the old one is removed, so that a stop in between
        // leaves the setting twice rather than nowhere.
        Store::save(keyOf(newUID), written(*model));
        Store::remove(keyOf(oldUID));
    });
}

void ChatManager::getChatSettingsModel(const QString& chatUID, const SettingsReply& reply)
{
    // A known model is given before this method returns, one from Store only later: callers must
    // not count on either order.
    if (const Model known = models().value(chatUID))
        return reply(known);
    Store::load(keyOf(chatUID), inThisSession([=](const QJsonValue& stored) {
        Model& model = models()[chatUID];
        // Two requests for one chat may be on their way together. The first answer makes the model
        // and the second finds it, or else it would undo a background set in between.
        if (!model)
            model = makeModel(chatUID, stored);
        // `model` refers to a slot of the hash, and a reply may remove that slot, as the one in
        // move() does. The copy keeps the pointer valid while the reply runs.
        reply(Model(model));
    }));
}

void ChatManager::setBackgroundImage(const QString& chatUID, const QString& backgroundId)
{
    getChatSettingsModel(chatUID, [=](const Model& model) {
        // The shared model changes at once, but the signal waits until Store has taken the record.
        model->chatBackId = backgroundId;
        Store::save(keyOf(chatUID), written(*model), [=](const QJsonValue&, bool error) {
            if (!error)
                UPDATE_CHAT_BACKGROUND.invoke({chatUID, backgroundId});
        });
    });
}

void ChatManager::changeChatTitle(const QString& chatUID, const QString& title, const QString& key)
{
    // Without a key the title can't be encrypted, so the change is refused before anything is
    // sent.
    if (key.isEmpty()) {
        S_TITLE_CHANGE.invoke(false, chatUID);
        return;
    }
    const QString cipher = Crypter::crypt(title, key.left(ChatVO::TEXT_KEY_LENGTH));
    PHP::changeChatTitle(chatUID, '!' + cipher, [=](const PHPRespond& respond) {
        if (respond.error) {
            S_TITLE_CHANGE.invoke(false, chatUID);
            alert(Lang::alertChangeChatTitle, respond.errorMsg);
            return;
        }
        // Looked up only now, since the chat may have gone while the server was answering. Success
        // is reported even then: the server has the title.
        if (const Chat chat = getChatByUID(chatUID)) {
            chat->setTitle(title);
            LatestChats::onChanged(*chat);
            S_LATEST.invoke();
            WSClient::call_chatTitleChanged(membersOf(*chat), chatUID, cipher);
        }
        S_TITLE_CHANGE.invoke(true, chatUID);
    });
}

void ChatManager::changeChatAvatar(const QString& chatUID, const QString& image)
{
    PHP::changeChatAvatar(chatUID, image, [=](const PHPRespond& respond) {
        if (respond.error) {
            S_AVATAR_CHANGE.invoke(false, chatUID);
            alert(Lang::alertChangeChatAvatar, respond.errorMsg);
            return;
        }
        if (const Chat chat = getChatByUID(chatUID)) {
            // The members and this device take what the server answered and not `image`, which is
            // only what was sent to it.
            const QString avatar = Convert::asText(respond.data);
            chat->setAvatar(avatar);
            LatestChats::onChanged(*chat);
            WSClient::call_chatAvatarChanged(membersOf(*chat), chatUID, avatar);
            S_CHAT_UPDATED.invoke(chat);
        }
        S_AVATAR_CHANGE.invoke(true, chatUID);
    });
}

bool ChatManager::changeChatPushNotificationsStatus(const QString& chatUID, bool on)
{
    return WSClient::call_changeNotoficationsMode(on, chatUID);
}
