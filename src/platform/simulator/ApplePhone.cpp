/*
 * Answers what the app asks of its own code on an iPhone. construct() registers the plain handlers
 * and leaves calls, keychain, pictures, input and socket to a setup method each. Handlers return a
 * value or report an outcome under a name with a text; those that report straight from the app's
 * call use reportSoon(). The picked picture, the waiting messages and the socket's state are kept
 * in members, which the app reads with separate calls after it has heard the report.
 */
#include "platform/simulator/ApplePhone.h"

#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/KeyStore.h"
#include "platform/PictureDecoder.h"
#include "platform/Pixels.h"
#include "platform/ScreenSleep.h"
#include "platform/Stage.h"
#include "platform/WebSocketClient.h"
#include "platform/simulator/Gallery.h"
#include "platform/simulator/InputView.h"
#include "platform/simulator/PhoneCall.h"
#include "platform/simulator/PhoneMenu.h"
#include "platform/simulator/PhonePictures.h"
#include "platform/simulator/PhoneWords.h"
#include "utils/Json.h"

#include <QFile>
#include <QJsonObject>

namespace {
constexpr double accessAllowed = 3;
const char* const sessionKey = "keychain/session";

// Accounts have a prefix of their own, so that an account called "session" becomes
// "keychain/account/session" and can't overwrite the session's key.
QString itemOf(const QString& account) { return "keychain/account/" + account; }
}

void ApplePhone::construct()
{
    on("isReachable", [] { return true; });
    on("setupOrientationChangeObserver",
        [this] { Stage::current()->onOrientationChange().add(bind<&ApplePhone::onTurned>(this)); });
    // Reading leaves the messages in place; they go only when the app calls
    // removeMessagesFromNotifications. Without messages the answer is an empty value, not an empty
    // array.
    on("messagesFromNotifications",
        [this] { return m_messages.isEmpty() ? NativeValue() : NativeValue(Json::write(m_messages)); });
    on("removeMessagesFromNotifications", [this] { m_messages = {}; });
    on("contactAccessStatus", [] { return accessAllowed; });
    on("addContact", [this](const Arguments& arguments) { keepContact(arguments); });
    on("showShareSheet", [this](const Arguments& arguments) { share(arguments.text(0)); });
    on("removeFileAtPath", [](const Arguments& arguments) { QFile::remove(arguments.text(0)); });
    on("playVideoAtURL", [](const Arguments& arguments) { Application::openUrl(arguments.text(0)); });
    on("addVideoToCameraRoll", [this](const Arguments& arguments) { saveVideo(arguments.text(0)); });
    on("startPlayingRecordedVoice", [this](const Arguments& arguments) { play(arguments.text(0)); });
    on("pauseRecordedVoice", [this] { pause(); });
    on("stopRecordedVoice", [this] { stop(); });
    on("setKeepAwake", [](const Arguments& arguments) { ScreenSleep::prevent(arguments.value<bool>(0)); });
    setUpCalls();
    setUpKeychain();
    setUpPictures();
    setUpInput();
    setUpSocket();
}

void ApplePhone::setUpCalls()
{
    // Indexed by PhoneCall::Deed like the table of the Android phone: the order is fixed by the
    // enum, and only the words differ.
    static constexpr const char* levels[]
        = {"didCancelOutgoingDialing", "didCancelIncomingDialing", "didAcceptCall", "didFinishCall"};
    m_call = make<PhoneCall>();
    m_call->onDeed = bound(this, [this](PhoneCall::Deed deed) { reportSoon("call", levels[deed]); });
    // Makes the handler for either direction. The first argument is JSON of which only "name" is
    // used; without one the call rings with an empty name.
    const auto ring = [this](bool isOutgoing) {
        return [this, isOutgoing](const Arguments& arguments) {
            m_call->ring(Json::parse(arguments.text(0))["name"].toString(), isOutgoing);
        };
    };
    on("showCallerDialingView", ring(true));
    on("showCalleeDialingView", ring(false));
    // The phones find each other without the app.
    on("showCallerCallView", [this] { m_call->talk(true); });
    on("showCalleeCallView", [this] { m_call->talk(true); });
    on("hideCallView", [this] { m_call->close(); });
}

void ApplePhone::setUpKeychain()
{
    on("updateAuthKeyInKeychain",
        [](const Arguments& arguments) { KeyStore::set(sessionKey, arguments.text(0).toUtf8()); });
    on("removeAuthKeyInKeychain", [] { KeyStore::remove(sessionKey); });

    on("isTouchIDAvailable", [] { return hasFingerprintReader; });
    on("addTouchIDItem", [this](const Arguments& arguments) {
        // Both outcomes are reported with an empty JSON object; only the name of the report tells
        // them apart.
        const bool kept = KeyStore::set(itemOf(arguments.text(0)), arguments.text(1).toUtf8());
        reportSoon(kept ? "didAddTouchIDItem" : "didFailAddTouchIDItem", "{}");
    });
    on("removeTouchIDItem", [this](const Arguments& arguments) {
        const bool gone = KeyStore::remove(itemOf(arguments.text(0)));
        reportSoon(gone ? "didRemoveTouchIDItem" : "didFailToRemoveTouchIDItem", "{}");
    });
    on("getTouchIDItem", [this](const Arguments& arguments) { unlock(arguments.text(0), arguments.text(1)); });
}

void ApplePhone::unlock(const QString& account, const QString& prompt)
{
    // Read before the question is shown, and the answer keeps its own copy. What happens to the
    // key store while the menu is open does not change the result.
    const QByteArray item = KeyStore::get(itemOf(account));
    // Any chosen row counts as the finger on the reader. Closing the menu and having no item both
    // end in the same failure, so the app can't tell one from the other.
    const auto answer = [self = shared(this), item](int row) {
        if (row == PhoneMenu::none)
            self->reportSoon("didFailFetchTouchID", "{}");
        else
            self->reportSoon("didFetchTouchIDItem", Json::write(QJsonObject {{"item", QString::fromUtf8(item)}}));
    };
    // Without an item there is nothing to unlock, so the user is not asked. The answer then runs
    // inside the app's own call.
    if (item.isEmpty())
        answer(PhoneMenu::none);
    else
        PhoneMenu::open({.title = prompt, .rows = {{"Touch the reader"}}, .answer = answer});
}

void ApplePhone::setUpPictures()
{
    on("showImagePickerController", [this] { pick("imagePicker"); });
    on("showPuzzleImagePickerController", [this] { pick("puzzlePicker"); });
    // Two listeners may ask after one pick, and only one of them is to send it.
    on("pickedImage", [this] { return std::exchange(m_picked, nullptr); });

    on("authorizationStatusForPhotos", [] { return double(PhonePictures::access(PicturePicker::Gallery)); });
    on("requestAuthorizationForPhotos", [this] {
        // The report says only that the question is over. What the user has decided the app learns
        // from authorizationStatusForPhotos.
        PhonePictures::ask(
            PicturePicker::Gallery, [self = shared(this)] { self->reportSoon("didRequestAuthorization", {}); });
    });
    on("showTandemAlbumFolderInPhotos", &PhonePictures::browse);
    on("isImageAvailableInTandemFolder",
        [](const Arguments& arguments) { return QFile::exists(Gallery::pathOf(arguments.text(0))); });
    on("saveImageToTandemFolderInPhotos", [this](const Arguments& arguments) {
        // The first argument is the picture's name, the second its bytes. The name goes back with
        // either report, so that the app knows which of several pictures is meant.
        const bool kept = Files::write(Gallery::pathOf(arguments.text(0)), arguments.value<QByteArray>(1));
        reportSoon(kept ? "didSaveImageToGallery" : "didFailToSaveImageToGallery", arguments.text(0));
    });
}

void ApplePhone::setUpSocket()
{
    on("initWebSocket", [this](const Arguments& arguments) { openSocket(arguments.text(0), arguments.text(1)); });
    on("readyState", [this] { return double(m_socketState); });
    on("sendWebSocketPacket", [this](const Arguments& arguments) {
        // Before the first initWebSocket there is no socket, and the packet is dropped without a
        // report.
        if (m_socket)
            m_socket->sendUTF(arguments.text(0));
    });
    on("closeWebSocket", [this] {
        // Without a socket there is nothing to close, and no "didClose" is reported.
        if (!m_socket)
            return;
        m_socket->close();
        // Set here without waiting for onClosed, so that readyState already says Closed when the
        // app asks right after closing.
        m_socketState = SocketState::Closed;
        reportSoon("webSocket", "didClose");
    });
}

void ApplePhone::openSocket(const QString& address, const QString& origin)
{
    // A new socket takes the place of the former one. The handlers and the state are set before
    // connect(), or an early event could find nobody listening or have its state overwritten by
    // Opening.
    m_socket = make<WebSocketClient>(address, origin);
    m_socketState = SocketState::Opening;
    m_socket->onOpen = bound(this, [this] {
        m_socketState = SocketState::Open;
        report("webSocket", "didOpen");
    });
    m_socket->onMessage = bound(this, [this](const QString& text) { report("webSocketMessage", text); });
    m_socket->onClosed = bound(this, [this] {
        m_socketState = SocketState::Closed;
        report("webSocket", "didClose");
    });
    m_socket->connect();
}

void ApplePhone::setUpInput()
{
    m_input = make<InputView>();
    // The view's events go to the app as they are: the name and the text of an event become those
    // of the report.
    m_input->onEvent = bind<&ApplePhone::reportSoon>(this);
    on("updateLocalization", [](const Arguments& arguments) { PhoneWords::read(arguments.text(0)); });
    on("showMediaKeyboardView", [this](const Arguments& arguments) { m_input->show(arguments.text(1)); });
    on("hideMediaKeyboardView", [this] { m_input->hide(); });
    // Each composer takes away what its chat does not offer.
    on("setupMediaKeyboardView", [this] { m_input->setPayable(true); });
    on("enablePayButtonInInputView", [this] { m_input->setPayable(true); });
    on("disablePayButtonInInputView", [this] { m_input->setPayable(false); });
    on("setInputViewAnchorY", [this](const Arguments& arguments) { m_input->setHighestY(arguments.value<double>(0)); });
    on("enableAttachButtonInInputView", [this] { m_input->setAttachable(true); });
    on("disableAttachButtonInInputView", [this] { m_input->setAttachable(false); });
    on("setTextToMediaKeyboardView", [this](const Arguments& arguments) { m_input->setText(arguments.text(0)); });
    on("editMessageInInputView", [this](const Arguments& arguments) { m_input->edit(arguments.text(0)); });
    on("typedText", [this] { return m_input->text(); });
    // The arguments are the colour as one number and its opacity. hideOverlayViewOnInputView takes
    // the veil away with an opacity of 0.
    on("showOverlayViewOnInputView", [this](const Arguments& arguments) {
        m_input->setVeil(Rgb(arguments.value<double>(0)), arguments.value<double>(1));
    });
    on("hideOverlayViewOnInputView", [this] { m_input->setVeil(0, 0); });
    on("initialInputViewHeightInPixels", [] { return double(InputView::usualHeight()); });
    on("snapshotOfInputView", [this](const Arguments& arguments) { return m_input->pictureWith(arguments.text(0)); });
    // A hidden view yields an empty value in place of a picture. snapshotOfInputView makes no such
    // distinction and draws the view with the text it is given.
    on("snapshotOfCurrentInputView",
        [this] { return m_input->isShown() ? NativeValue(m_input->picture()) : NativeValue(); });
}

void ApplePhone::onTurned()
{
    // The app gets the orientation as a digit in a text: "rotatedLeft" becomes "3", and every name
    // that is not in the table, upright included, becomes "1".
    static const QHash<QString, QString> numbers {{"upsideDown", "2"}, {"rotatedLeft", "3"}, {"rotatedRight", "4"}};
    report("orientationChaged", numbers.value(Stage::current()->orientation(), "1"));
}

void ApplePhone::pick(const char* code)
{
    // The code is captured as a bare pointer and used after this method has returned, so callers
    // have to pass a string literal or something that lives as long.
    PhonePictures::choose(PicturePicker::Gallery, false, [self = shared(this), code](const QString& path) {
        if (path.isEmpty())
            return self->reportSoon(code, "didCancel");
        PictureDecoder::decodePhoto(path, [self, code](const std::shared_ptr<Pixels>& picture) {
            // Stored before the report, since the app reacts to "didPick" by fetching the picture
            // with pickedImage.
            self->m_picked = picture;
            self->report(code, "didPick");
        });
    });
}

void ApplePhone::saveVideo(const QString& url)
{
    // There is no report of a failure.
    download(url, "video.mp4", [self = shared(this)](bool kept) {
        // The path is built from the same fixed name that the download was given, so the two have
        // to change together.
        if (kept)
            self->report("didAddVideoToCameraRoll", Gallery::pathOf("video.mp4"));
    });
}
