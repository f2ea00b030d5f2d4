/*
 * Translates between the current call and the packets that its two sides, and the user's own
 * devices, send each other. Outgoing words pass through say, which leaves them with CallWords
 * until they get through, or through sayNow and turnAway, which send once. Incoming ones reach
 * onBlackHole: offers, the user's own devices, busy answers and late accepts are sorted out first,
 * and the rest is looked up in a table and must match the current call's id and user. The handlers
 * write to the CallVO and let CallControl change the state of the call. Each packet carries id,
 * clientID and senderUID, on which this sorting rests.
 */
#include "sys/callManager/CallRelay.h"

#include "langs/Lang.h"
#include "platform/Camera.h"
#include "platform/Clock.h"
#include "platform/Settings.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallControl.h"
#include "sys/callManager/CallManager.h"
#include "sys/callManager/CallMedia.h"
#include "sys/callManager/CallWords.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/Urls.h"
#include "utils/isolated.h"
#include "vo/CallVO.h"
#include "vo/ChatVO.h"

#include <QHash>
#include <QRandomGenerator>
#include <algorithm>

namespace {
constexpr const char* bankName = "Morvane";
constexpr const char* unknownName = "Abonent";
constexpr int largestPicture = 4096;
constexpr const char* hasMissed = "missed"; // of a ping: its sender had no connection

// Tells this device from the user's others.
QString clientID()
{
    // Made at the first use and kept until the process ends, so after a restart onOwnDevice takes
    // this device's earlier packets for those of another one.
    static const QString id = Digest::md5(
        QString::number(Clock::unixMilliseconds()) + QString::number(QRandomGenerator::global()->bounded(10000)));
    return id;
}

bool isVideo(const QString& mode) { return mode == QLatin1String(CallManager::MODE_VIDEO); }

bool has(const QJsonObject& data, const char* name) { return Convert::isPresent(data[QLatin1String(name)]); }

// In all three overloads an absent value leaves the field as it was, so a packet may carry just
// what has changed.
void take(const QJsonObject& data, const char* name, QString& field)
{
    if (has(data, name))
        field = Convert::toText(data[QLatin1String(name)]);
}

void take(const QJsonObject& data, const char* name, int& field)
{
    if (has(data, name))
        field = Convert::toInt32(data[QLatin1String(name)]);
}

void take(const QJsonObject& data, const char* name, bool& field)
{
    if (has(data, name))
        field = Convert::truthy(data[QLatin1String(name)]);
}

// --- Sending ---

enum class To { Other, BothSides }; // the user's own other devices hear the second

// The three keys are written last and replace entries of the same name in data.
QJsonObject ofCall(const QString& id, QJsonObject data)
{
    data["id"] = id;
    data["clientID"] = clientID();
    data["senderUID"] = Auth::uid();
    return data;
}

void say(const char* method, const QJsonObject& data = {}, To to = To::Other)
{
    const CallVO* const call = CallControl::current();
    if (!call)
        return;
    QStringList users {call->uid};
    if (to == To::BothSides)
        users += Auth::uid();
    // The word takes its own copy of the id and the users, so it can still go out after the call
    // has ended. A call must exist at this moment, though, so whoever ends one has to speak first.
    CallWords::say({.call = call->id, .users = users, .method = QLatin1String(method), .data = ofCall(call->id, data)});
}

// Later it would say nothing any more.
void sayNow(const char* method, const QJsonObject& data = {})
{
    if (const CallVO* const call = CallControl::current())
        WSClient::call_blackHole({call->uid}, QLatin1String(method), ofCall(call->id, data));
}

// To somebody with whom there is no call.
void turnAway(const char* method, const QString& user, const QString& id)
{
    // The uid repeats the addressee, because onReject on his side acts only when it is his own.
    // The id is passed in, since a busy answer names another call than the one offered.
    WSClient::call_blackHole({user}, QLatin1String(method),
        {{"id", id}, {"clientID", clientID()}, {"senderUID", Auth::uid()}, {"uid", user}});
}

// --- An offer ---

enum class Trust { Yes, No, NotKnownYet };

bool hasAskedAt(int entryPoint)
{
    const auto isThere = [entryPoint](const ChatManager::Chat& chat) {
        return chat && chat->type() == ChatRoomType::COMPANY && chat->pid() == entryPoint;
    };
    // An entry point of 0, which is also what a missing one gives, matches no chat.
    return entryPoint > 0
        && (isThere(ChatManager::getCurrentChat()) || std::ranges::any_of(ChatManager::allChats(), isThere));
}

// Whoever identifies the user sees his passport: the user has asked the bank for it, in its chat.
Trust trustInStaff(const QJsonObject& offer)
{
    const QStringList staff = Settings::text("IDENTIFICATION_UIDS").split(QLatin1Char(','), Qt::SkipEmptyParts);
    // With no list in the settings this check is skipped, and the chat alone decides.
    if (!staff.isEmpty() && !staff.contains(offer["uid"].toString()))
        return Trust::No;
    if (hasAskedAt(Convert::toInt32(offer["entryPointID"])))
        return Trust::Yes;
    // No chat was found. That is final once the chats have been loaded; before that the matching
    // one may still be to come.
    return ChatManager::latestsResponded() ? Trust::No : Trust::NotKnownYet;
}

// The caller's words about himself count only while nothing better is known.
void nameCaller(CallVO& call, const QJsonObject& offer)
{
    call.name = offer["name"].toString().trimmed();
    call.avatar = offer["avatar"].toString();
    if (!Urls::isWeb(call.avatar))
        call.avatar.clear();
    // In an identification the name from the offer is replaced and the lookups below are skipped,
    // while the picture from the offer stays if it has a web address.
    if (call.videoRecognition) {
        call.name = bankName;
        return;
    }
    const auto known = UsersManager::getFullUserData(call.uid);
    // The order is the user's profile, then the phonebook, then the offer. A known profile
    // replaces the picture as well, even by an empty one, and outside an entry point its name
    // passes through the phonebook, which may know the number.
    if (known && !known->getDisplayName().isEmpty()) {
        call.name = known->getDisplayName();
        call.avatar = known->getAvatarURL();
        if (call.entryPointID == 0)
            call.name = PhonebookManager::nameInsteadOfPhone(call.name);
    } else if (const QString entry = PhonebookManager::getUsernameByUserUID(call.uid); !entry.isEmpty()) {
        call.name = entry; // and never by a number that he says is his
    }
}

void fill(CallVO& call, const QJsonObject& offer, const QString& ip)
{
    take(offer, "videoRecognition", call.videoRecognition);
    take(offer, "callCount", call.callCount);
    take(offer, "farVer", call.farVer);
    take(offer, "documentType", call.documentType);
    take(offer, "farEncMic", call.farEncMic);
    take(offer, "entryPointID", call.entryPointID);
    take(offer, "recognitionState", call.recognitionState);
    take(offer, "farID", call.farStreamID);
    take(offer, "mode", call.mode);
    call.loudspeaker = true;
    call.phase = -1;
    call.remoteIP = ip;
    // This needs videoRecognition and callCount from above: an identification with count 7 gets a
    // name ending in "_07". A repeated offer makes a new name, which does no harm because the
    // caller learns it only from sendAccept.
    call.nearStreamID
        = call.videoRecognition ? CallMedia::generateStreamID(call.callCount) : CallMedia::generateStreamID();
    // This comes last because it reads videoRecognition and entryPointID.
    nameCaller(call, offer);
}

// Whether an offer that nobody is busy with may ring.
Trust trustIn(const QJsonObject& offer)
{
    // A blocked user is refused before anything else, for an identification too.
    if (Auth::blocked().contains(offer["uid"].toString()))
        return Trust::No;
    return Convert::truthy(offer["videoRecognition"]) ? trustInStaff(offer) : Trust::Yes;
}

// He has ended that call, but without a connection: nothing else says so.
bool replacesRinging(const QString& caller)
{
    return CallControl::isRinging(CallManager::TYPE_INCOMING) && CallControl::current()->uid == caller;
}

void onPlaced(const QJsonObject& offer, const QString& ip)
{
    const QString id = offer["id"].toString();
    const QString uid = offer["uid"].toString();
    // The offer names its caller twice, as uid and senderUID, and both must agree. The user's own
    // offers come back to his other devices and are dropped here.
    if (id.isEmpty() || uid.isEmpty() || uid != offer["senderUID"].toString() || uid == Auth::uid())
        return;
    // It was still on its way when the user refused, or answered on another device.
    if (CallControl::hasJustEnded(id))
        return;
    // If call A from this user still rings when his offer B arrives, A is ended as cancelled and B
    // goes on below as a new call. An offer with A's own id is a repetition and leaves A alone.
    if (CallControl::current() && CallControl::current()->id != id && replacesRinging(uid)
        && CallControl::announce(CallManager::STATUS_CANCELED))
        CallControl::end();
    // Read again, because the call may have been ended just above.
    CallVO* call = CallControl::current();
    // The answer carries the id of the call that keeps this side busy, not that of the offer;
    // onBusy compares it with its own call.
    if (call && call->id != id)
        return turnAway(WSMethodType::CALL_BUSY, uid, call->id);
    // A repetition is taken in only while the call still rings. One that arrives after the user
    // has answered is dropped, or it would make the phone ring in the middle of the talk.
    const bool isSameAgain = call && call->uid == uid && CallControl::isRinging(CallManager::TYPE_INCOMING)
        && call->videoRecognition == Convert::truthy(offer["videoRecognition"]);
    if (call && !isSameAgain)
        return;
    const Trust trust = trustIn(offer);
    if (trust == Trust::No)
        return turnAway(WSMethodType::CALL_REJECT, uid, id);
    // CALL_RECEIVED is not sent here, since it would stop the caller's repeating, and his next
    // offer is what gets judged once the chats are there.
    if (trust == Trust::NotKnownYet)
        return ChatManager::getChats(); // the offer comes again
    if (!call)
        call = &CallControl::begin(id, uid, CallManager::TYPE_INCOMING);
    // The fields are filled before ring and announce, so that those already find the name and the
    // mode.
    fill(*call, offer, ip);
    CallControl::ring();
    sayNow(WSMethodType::CALL_RECEIVED);
    CallControl::announce(CallManager::STATUS_PLACED);
}

// --- Packets of the current call ---

void onReceived(CallVO&, const QJsonObject&) { CallControl::stopRepeating(); }

void onAccept(CallVO& call, const QJsonObject& data)
{
    // This drops a second accept, as from another device of the same user, once the first has
    // started the talk.
    if (!CallControl::isRinging(CallManager::TYPE_OUTGOING))
        return;
    call.isAnswered = true;
    // The stream's name must be there before talk, because the media side plays farStreamID as
    // soon as it is connected.
    take(data, "farID", call.farStreamID);
    take(data, "farEncMic", call.farEncMic);
    take(data, "farVer", call.farVer);
    if (CallControl::announce(CallManager::STATUS_ACCEPTED))
        CallControl::talk();
}

void onReject(CallVO&, const QJsonObject& data)
{
    if (data["uid"].toString() == Auth::uid() && CallControl::announce(CallManager::STATUS_REJECTED))
        CallManager::cancel(false);
}

void onCancel(CallVO&, const QJsonObject&)
{
    if (CallControl::announce(CallManager::STATUS_CANCELED))
        CallControl::end();
}

void onPing(CallVO&, const QJsonObject&) { CallControl::onPing(); }

void onCheck(CallVO&, const QJsonObject&)
{
    // Only a call that still rings is offered again; for any other the question stays without an
    // answer.
    if (CallControl::isRinging(CallManager::TYPE_OUTGOING))
        CallRelay::sendPlaceCall();
}

void onChangeMode(CallVO& call, const QJsonObject& data)
{
    // While it rings, the call takes over the caller's mode. After the answer call.mode is this
    // side's own choice, and what the other side sends arrives in broadcastMode.
    if (!CallControl::isRinging(CallManager::TYPE_INCOMING) || !has(data, "mode"))
        return;
    call.mode = call.broadcastMode = data["mode"].toString();
    call.loudspeaker = isVideo(call.mode);
    CallControl::ring();
}

void onBroadcastMode(CallVO& call, const QJsonObject& data)
{
    take(data, "mode", call.broadcastMode);
    take(data, "camW", call.broadcasterCameraW);
    take(data, "camH", call.broadcasterCameraH);
    take(data, "camR", call.broadcasterCameraR);
    // The sizes come from the other device, so they are held between 0 and 4096: 5000 becomes 4096
    // and -1 becomes 0.
    for (int* side : {&call.broadcasterCameraW, &call.broadcasterCameraH})
        *side = std::clamp(*side, 0, largestPicture);
    CallManager::S_CALLVO_CHANGED.invoke();
}

void onChangeQuality(CallVO&, const QJsonObject& data)
{
    if (has(data, "quality"))
        CallManager::changeQuality(data["quality"].toString());
}

void onRecognitionState(CallVO& call, const QJsonObject& data)
{
    if (!has(data, "rstate"))
        return;
    take(data, "rstate", call.recognitionState);
    CallManager::S_CALLVO_CHANGED.invoke();
}

void onDocumentType(CallVO& call, const QJsonObject& data)
{
    take(data, "documentType", call.documentType);
    CallManager::S_CALLVO_CHANGED.invoke();
}

void onSwipeCams(CallVO&, const QJsonObject&) { CallManager::changeCamera(); }

void onSecurityCode(CallVO&, const QJsonObject& data)
{
    if (has(data, "secCode"))
        CallManager::S_SECURITY_CODE.invoke(Convert::toText(data["secCode"]));
}

// The default, with a null act, is what the lookup returns for an unknown method, and onBlackHole
// drops it. isForIdentification limits a packet to calls with videoRecognition.
struct Packet {
    void (*act)(CallVO& call, const QJsonObject& data) = nullptr;
    bool isForIdentification = false;
};

// CALL_PLACED and CALL_BUSY are not in the table: the one needs no current call, and the other
// carries a foreign id, so the check of the id would drop both.
const QHash<QString, Packet>& packets()
{
    static const auto* table = new QHash<QString, Packet> {
        {WSMethodType::CALL_RECEIVED, {&onReceived}},
        {WSMethodType::CALL_ACCEPT, {&onAccept}},
        {WSMethodType::CALL_REJECT, {&onReject}},
        {WSMethodType::CALL_CANCEL, {&onCancel}},
        {WSMethodType::CALL_PING, {&onPing}},
        {"call_check", {&onCheck}},
        {WSMethodType::CALL_CHANGE_MODE, {&onChangeMode}},
        {WSMethodType::CALL_CHANGE_QUALITY, {&onChangeQuality}},
        {WSMethodType::CALL_BROADCAST_MODE, {&onBroadcastMode}},
        {WSMethodType::CALL_RECOGNITION_STATE, {&onRecognitionState, true}},
        {"call_documentType", {&onDocumentType, true}},
        {"call_swipeCams", {&onSwipeCams, true}},
        {"call_secCode", {&onSecurityCode, true}},
    };
    return *table;
}

// It names the call that keeps its sender busy: when that is this one, the user has called him from another device.
void onBusy(const QString& sender, const QString& id)
{
    const CallVO* const call = CallControl::current();
    if (!call || call->uid != sender || call->id == id)
        return;
    // Name and view are read now because the call and its screen may be gone after end.
    const QString name = call->name.isEmpty() ? unknownName : call->name;
    const bool isInPhoneViews = CallManager::isInPhoneViews();
    if (CallControl::announce(CallManager::STATUS_BUSY)) {
        // This has to come before end, since say does nothing without a current call.
        CallRelay::sendCancel(); // his other devices ring
        CallControl::end();
    }
    if (!isInPhoneViews)
        CallControl::tell(isolated(name) + Lang::isInAnotherCall);
}

// The user has answered or refused on one of his devices. Of two that answer at once the caller talks to the first, and
// all hear both answers in one order: who hears the other's before his own is the second. Who had no connection then
// has heard nothing, and is told by the first.
void onOwnDevice(const QString& method, const QJsonObject& data)
{
    CallVO* const call = CallControl::current();
    const bool isAnswer = method == WSMethodType::CALL_ACCEPT;
    if (!call || call->type != QLatin1String(CallManager::TYPE_INCOMING) || data["id"].toString() != call->id
        || !(isAnswer || method == WSMethodType::CALL_REJECT))
        return;
    const bool isFromHere = data["clientID"].toString() == clientID();
    // Say A and B both answer, and A's accept is relayed first. A hears its own and sets
    // isAnsweredHereFirst; B, already answered, sets isAnsweredElsewhere. Then B's accept arrives:
    // B reaches the last branch and ends, while A sends a reject to the user's devices. That ends
    // the call on a device that missed A's accept, and A's own copy of it changes nothing. A
    // device that has not answered ends at the first accept or reject from another.
    if (isFromHere && !call->isAnsweredElsewhere)
        call->isAnsweredHereFirst |= isAnswer;
    else if (!isFromHere && isAnswer && call->isAnsweredHereFirst)
        WSClient::call_blackHole(
            {Auth::uid()}, QLatin1String(WSMethodType::CALL_REJECT), ofCall(call->id, {{"uid", call->uid}}));
    else if (!isFromHere && isAnswer && call->isAnswered)
        call->isAnsweredElsewhere = true;
    else
        CallControl::end();
}

void onBlackHole(const QJsonObject& packet)
{
    const QString method = packet["data"]["method"].toString();
    const QJsonObject data = packet["data"]["data"].toObject();
    const QString sender = data["senderUID"].toString();
    if (!method.startsWith("call_") || data.isEmpty())
        return;
    if (method == WSMethodType::CALL_PLACED)
        return onPlaced(data, packet["ip"].toString());
    // This must come before the lookup, which demands that the sender be the other side of the
    // call.
    if (sender == Auth::uid())
        return onOwnDevice(method, data);
    if (method == WSMethodType::CALL_BUSY)
        return onBusy(sender, data["id"].toString());
    // The caller's call has just ended here, but the other side answered before it knew. The
    // cancel frees him from a talk with nobody.
    if (method == WSMethodType::CALL_ACCEPT && CallControl::hasJustEnded(data["id"].toString()))
        return turnAway(WSMethodType::CALL_CANCEL, sender, data["id"].toString());
    // This works without a current call, because the missed word may be the very one that ended
    // it. The packet then goes on as an ordinary ping.
    if (method == WSMethodType::CALL_PING && data[QLatin1String(hasMissed)].toBool())
        CallWords::repeat(data["id"].toString(), sender);
    CallVO* const call = CallControl::current();
    const Packet known = packets().value(method);
    if (!known.act || !call || call->id != data["id"].toString() || call->uid != sender
        || (known.isForIdentification && !call->videoRecognition))
        return;
    // The address comes from the packet around the data, not from the sender's words, and is set
    // before onAccept announces the answer.
    if (method == WSMethodType::CALL_ACCEPT)
        call->remoteIP = packet["ip"].toString();
    known.act(*call, data);
}
}

void CallRelay::init()
{
    // Without this, words that wait would not go out on a new connection, and none would count as
    // arrived.
    CallWords::init();
    WSClient::S_BLACK_HOLE.add(&onBlackHole);
}

void CallRelay::sendPlaceCall(bool push)
{
    const CallVO* const call = CallControl::current();
    if (!call)
        return;
    const auto& profile = Auth::myProfile();
    const QJsonObject offer {
        {"videoRecognition", call->supporter},
        {"recognitionState", int(call->supporter)},
        {"id", call->id},
        {"clientID", clientID()},
        {"senderUID", Auth::uid()},
        {"uid", Auth::uid()},
        {"name", profile ? profile->getDisplayName() : Auth::username()},
        {"avatar", Auth::profileAvatar()},
        {"mode", call->mode},
        {"farID", call->nearStreamID},
        {"farEncMic", call->nearEncMic},
        {"farVer", call->ver},
    };
    const QString callee = call->uid;
    // The offer doesn't pass through CallWords, because it is repeated as a whole. The push goes
    // out only when the sending has succeeded and the caller of this method wants it.
    if (WSClient::call_blackHole({callee}, WSMethodType::CALL_PLACED, WSClient::enciphered(offer)) && push)
        WSClient::call_pushToUser({callee});
}

void CallRelay::sendAccept(const QString& mode)
{
    // The keys are named from the receiver's side: this side's near stream and flag are his far
    // ones.
    if (const CallVO* const call = CallControl::current())
        say(WSMethodType::CALL_ACCEPT,
            {{"mode", mode}, {"farID", call->nearStreamID}, {"farEncMic", call->nearEncMic}, {"farVer", call->ver}},
            To::BothSides);
}

void CallRelay::sendReject()
{
    if (const CallVO* const call = CallControl::current())
        say(WSMethodType::CALL_REJECT, {{"uid", call->uid}}, To::BothSides);
}

void CallRelay::sendCancel() { say(WSMethodType::CALL_CANCEL); }

void CallRelay::sendEnd(const QString& call, const QString& user)
{
    // say would need a current call, so the word is built here from the given id and user.
    CallWords::say({.call = call, .users = {user}, .method = WSMethodType::CALL_CANCEL, .data = ofCall(call, {})});
}

void CallRelay::sendPing() { sayNow(WSMethodType::CALL_PING); }

// The flag makes the other side mark its words for this call and user as waiting and send them
// again.
void CallRelay::askForMissed() { sayNow(WSMethodType::CALL_PING, {{hasMissed, true}}); }

void CallRelay::sendChangeMode(const QString& mode)
{
    if (const CallVO* const call = CallControl::current())
        say(WSMethodType::CALL_CHANGE_MODE, {{"uid", call->uid}, {"mode", mode}});
}

void CallRelay::sendBroadcastMode()
{
    const CallVO* const call = CallControl::current();
    if (!call)
        return;
    const auto& camera = CallManager::camera();
    // Without a camera the size is sent as 0 by 0, and the turn is worked out from the chosen
    // camera index.
    const QSize size = camera ? camera->size() : QSize(0, 0);
    say(WSMethodType::CALL_BROADCAST_MODE,
        {{"remoteQuality", CallManager::currentCameraQuality()}, {"camW", size.width()}, {"camH", size.height()},
            {"camR", camera ? camera->turn() : Camera::turnOf(call->cameraIndex)}, {"mode", call->mode}});
}

void CallRelay::sendChangeQuality(const QString& quality)
{
    say(WSMethodType::CALL_CHANGE_QUALITY, {{"quality", quality}});
}

void CallRelay::sendRecognitionState(int state) { say(WSMethodType::CALL_RECOGNITION_STATE, {{"rstate", state}}); }
