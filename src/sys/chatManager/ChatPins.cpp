/*
 * Sets and removes the PINs of chats, and keeps them encrypted in Store under a key made from the
 * chat's uid. A null PIN means that nobody has looked yet, while NO_PIN means that the chat is
 * known to have none; load turns the first into one or the other.
 */
#include "sys/chatManager/ChatPins.h"

#include "Config.h"
#include "langs/Lang.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/store/Store.h"
#include "vo/ChatVO.h"

namespace {
// Stored PINs are found by this prefix alone, so changing it would lose them.
QString keyOf(const QString& chatUID) { return QStringLiteral("paranoic_") + chatUID; }

void announce(const ChatManager::Chat& chat, bool set)
{
    ChatManager::S_PIN.invoke(set);
    ChatManager::S_CHAT_UPDATED.invoke(chat);
}
}

void ChatPins::load(const std::shared_ptr<ChatVO>& chat, Answer<> done)
{
    if (isLoaded(*chat))
        return done();
    Store::load(keyOf(chat->uid()), [=](const QJsonValue& stored, bool error) {
        // The PIN is checked again because one may have been set while the store was loading; that
        // one wins.
        if (!error && stored.isString() && chat->pin().isNull()) {
            const QString pin = Crypter::decrypt(stored.toString(), Config::RELAY_KEY());
            if (pin.isEmpty())
                ApplicationErrors::add("kept PIN can't be read");
            else
                chat->setPin(pin);
        }
        // Also reached after an error or an unreadable PIN, so the next load answers at once.
        if (!isLoaded(*chat))
            chat->setPin(ChatVO::NO_PIN);
        done();
    });
}

bool ChatPins::isLoaded(const ChatVO& chat) { return !chat.pin().isNull(); }

void ChatPins::move(const QString& oldUID, const QString& newUID)
{
    Store::load(keyOf(oldUID), [=](const QJsonValue& stored, bool error) {
        if (error || !stored.isString())
            return;
        // The text moves as it is, still encrypted.
        Store::save(keyOf(newUID), stored);
        Store::remove(keyOf(oldUID));
    });
}

void ChatManager::addPin(const QString& pin, Chat chat)
{
    chat = chat ? chat : getCurrentChat();
    if (!chat)
        return;
    // The PIN holds at once, whatever the user answers; his consent only decides whether it is
    // stored.
    chat->setPin(pin);
    announce(chat, true);
    DialogManager::alert({
        .title = Lang::textAlert,
        .text = Lang::alertConfirmSetPIN,
        .buttons = {Lang::textYes, Lang::textNo},
        // The server may have made the chat meanwhile, and named it.
        .callback
        = ifAgreed([pin, chat] { Store::save(keyOf(chat->uid()), Crypter::crypt(pin, Config::RELAY_KEY())); }),
    });
}

void ChatManager::removePin(Chat chat)
{
    chat = chat ? chat : getCurrentChat();
    if (!chat)
        return;
    chat->setPin(ChatVO::NO_PIN);
    Store::remove(keyOf(chat->uid()));
    announce(chat, false);
}
