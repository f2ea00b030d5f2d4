/*
 * Answers what the app asks of its own code on Android. construct() ties each name to a handler,
 * which returns a value at once or starts something whose outcome goes back later as a named
 * report with a text. A pick passes through access, choice and onPicked(), which keeps the item as
 * JSON until the app fetches it with a second call. Phone calls share one PhoneCall and two flags,
 * one for each side's arrival.
 */
#include "platform/simulator/AndroidPhone.h"

#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/MediaAccess.h"
#include "platform/simulator/Gallery.h"
#include "platform/simulator/PhoneCall.h"
#include "platform/simulator/PhonePictures.h"
#include "platform/simulator/SoundRecorder.h"
#include "utils/Json.h"

#include <QFileInfo>
#include <QJsonObject>

namespace {
QString itemOf(const QString& path)
{
    // A picture needs only its type and path. A video also gets a preview, its file name and the
    // present time in milliseconds as an id.
    QJsonObject item {{"type", "image"}, {"path", path}};
    if (Gallery::isVideo(path))
        item = {{"type", "video"}, {"path", path}, {"thumb", Gallery::videoPreview()},
            {"name", QFileInfo(path).fileName()}, {"id", QString::number(Clock::unixMilliseconds())}};
    return Json::write(item);
}

// Tells the app "nothing" with an empty value instead of an empty text.
NativeValue textOrNone(const QString& text) { return text.isEmpty() ? NativeValue() : NativeValue(text); }
}

void AndroidPhone::construct()
{
    on("getSoundPerm", [this] {
        // Every state but Refused is reported as "true", also one in which nobody has been asked
        // yet.
        const bool isRefused = MediaAccess::state(MediaAccess::Microphone) == MediaAccess::Refused;
        reportSoon("soundPermissionResult", isRefused ? "saveError" : "true");
    });
    on("addContact", [this](const Arguments& arguments) { keepContact(arguments); });
    on("shareText", [this](const Arguments& arguments) { share(arguments.text(0)); });
    on("showVideo", [](const Arguments& arguments) { Application::openUrl(arguments.text(0)); });
    on("saveVideo", [this](const Arguments& arguments) { saveVideo(arguments.text(0), arguments.text(1)); });

    on("showCamera",
        [this](const Arguments& arguments) { pick("imagePicker", PicturePicker::Camera, arguments.value<bool>(0)); });
    on("pickMedia", [this] { pick("mediaPicker", PicturePicker::Gallery, true); });
    // Both names read the same item, and reading does not clear it, so it can be fetched again
    // until the next pick.
    on("getPickImage", [this] { return textOrNone(m_picked); });
    on("getPickMedia", [this] { return textOrNone(m_picked); });

    on("playSound", [this](const Arguments& arguments) { play(arguments.text(0)); });
    on("pauseSound", [this] { pause(); });
    on("stopSound", [this] { stop(); });
    on("startSoundRecord",
        [this](const Arguments& arguments) { m_recorder = make<SoundRecorder>(arguments.text(0) + "/recorded.mp4"); });
    on("stopSoundRecord", [this] { m_recorder.reset(); });
    setUpCalls();
}

void AndroidPhone::setUpCalls()
{
    // Indexed by PhoneCall::Deed, so the order here has to follow that enum.
    static constexpr const char* levels[] = {"cancelCall", "rejectCall", "acceptCall", "callEnded"};
    m_call = make<PhoneCall>();
    m_call->onDeed = bound(this, [this](PhoneCall::Deed deed) { reportSoon("Call.call", levels[deed]); });
    on("startCall", [this](const Arguments& arguments) {
        // Each new call forgets the other phone's greeting from the last one, or talk() would be
        // told at once that somebody is there.
        m_isTalking = m_hearsOther = false;
        m_call->ring(arguments.text(1), arguments.value<bool>(0));
    });
    // The two phones find each other by messages that the app carries.
    on("enterCall", [this] {
        m_isTalking = true;
        m_call->talk(m_hearsOther);
        reportSoon("Call.sendMessage", Json::write(QJsonObject {{"type", "hello"}}));
    });
    on("onCallMessage", [this] {
        m_hearsOther = true;
        // The greeting may come before the user enters the call. Then only the flag is set, and
        // enterCall passes it on to talk(). If it comes afterwards, talk(true) is called from
        // here.
        if (m_isTalking)
            m_call->talk(true);
    });
    on("closeCall", [this] {
        m_isTalking = false;
        m_call->close();
    });
}

bool AndroidPhone::receiveSms(const QString& text)
{
    report("sms_recieved", text);
    return true;
}

void AndroidPhone::pick(const QString& code, PicturePicker::Source source, bool includeVideo)
{
    // The lambdas hold the phone by a shared pointer, since the user may answer long after this
    // method has returned.
    PhonePictures::ask(source, [self = shared(this), code, source, includeVideo](PhonePictures::Access access) {
        if (access == PhonePictures::Allowed)
            PhonePictures::choose(
                source, includeVideo, [self, code](const QString& path) { self->onPicked(code, path); });
        else
            self->reportSoon(code, "permissionMissed");
    });
}

void AndroidPhone::onPicked(const QString& code, const QString& path)
{
    // Stored before the report, because "didPick" makes the app ask for it. A cancelled pick has
    // an empty path and clears the earlier item.
    m_picked = path.isEmpty() ? QString() : itemOf(path);
    reportSoon(code, path.isEmpty() ? "didCancel" : "didPick");
    // The picker of all media only says that there is something; the item goes the way of the camera's.
    if (code == QLatin1String("mediaPicker") && !path.isEmpty())
        reportSoon("imagePicker", "didPick");
}

void AndroidPhone::saveVideo(const QString& url, const QString& name)
{
    download(url, name.isEmpty() ? "video.mp4" : name,
        [self = shared(this)](bool kept) { self->report("video", kept ? "saveSuccess" : "saveError"); });
}
