#include "sys/phonebookManager/Invitations.h"

#include "Config.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/php/PHP.h"
#include "sys/store/Store.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"
#include "vo/users/PhonebookUserVO.h"

#include <QJsonArray>
#include <QUrl>

namespace {
using Entry = PhonebookManager::Entry;

constexpr const char* storeKey = "invitations";
constexpr QLatin1String isUserAlready("pbk..04");

constinit OfSession<QStringList> phones;
constinit OfSession<QStringList> underWay;

void save() { Store::save(storeKey, QJsonArray::fromStringList(phones())); }

void read()
{
    Store::load(storeKey, inThisSession([](const QJsonValue& stored) {
        const QJsonArray list = stored.toArray();
        for (const QJsonValue& phone : list)
            if (!phones().contains(phone.toString()))
                phones() += phone.toString();
    }));
}

void report(const Entry& entry, bool success) { PhonebookManager::S_USER_INVITED.invoke({entry, success}); }

void onReply(const Entry& entry, const QString& phone, const PHPRespond& respond)
{
    underWay().removeOne(phone);
    if (respond.error) {
        report(entry, false);
        if (respond.errorMsg.startsWith(isUserAlready))
            return PhonebookManager::updateUserByPhone(phone);
        alertWhenFree({.title = Lang::textWarning,
            .text = respond.isUnreachable() ? Lang::alertProvideInternetConnection.text()
                                            : ErrorLocalizer::serversWords(respond.errorMsg)});
        return;
    }
    Application::openUrl(Invitations::messageTo(phone, Convert::toText(respond.data["link"])));
    if (entry) {
        entry->setInvited();
        if (!phones().contains(phone)) {
            phones() += phone;
            save();
        }
    }
    report(entry, true);
}

void send(const Entry& entry, const QString& phone)
{
    underWay() += phone;
    PHP::phonebook_invite([=](const PHPRespond& respond) { onReply(entry, phone, respond); },
        Crypter::getBaseNumber(Convert::parseNumber(phone)));
}

void onJoined(const QString& phone, const QString& name)
{
    PhonebookManager::updateUserByPhone(phone);
    if (!phones().removeOne(phone))
        return;
    save();
    const QString known = PhonebookManager::getUsernameByPhone(phone);
    showWhenFree([who = known.isEmpty() ? name : known] { DialogManager::showInvitedNotification(who); });
}
}

void Invitations::init()
{
    read();
    WSClient::S_USER_CREATED.add(&onJoined);
}

bool Invitations::wasInvited(const QString& phone) { return phones().contains(phone); }

QString Invitations::messageTo(const QString& phone, const QString& link)
{
    const QString words
        = link.isEmpty() ? Lang::invitationSmsTextq_apple.text() : Lang::invitationSmsText_appleWithLink + link;
    const QString text = QString::fromLatin1(QUrl::toPercentEncoding(words));
    return "sms:+" + phone + (Config::PLATFORM_APPLE() ? "&" : "?") + "body=" + text;
}

void PhonebookManager::invite(const Entry& entry, const QString& phone, bool ask)
{
    const QString number = entry ? entry->phone() : phone;
    if (number.isEmpty() || underWay().contains(number))
        return;
    if (!ask)
        return send(entry, number);
    DialogManager::alert({
        .title = Lang::information,
        .text = Lang::alertSendInvitationText,
        .buttons = {Lang::textOk, Lang::textCancel.text().toUpper()},
        .callback =
            [=](int button) {
                if (button == 1)
                    send(entry, number);
                else
                    report(entry, false);
            },
    });
}
