/*
 * Turns typed C++ calls into named native calls on the iPhone, with the arguments as a list. The
 * helper chosen fixes the kind of answer: ask() a yes or no, number() a double, text() a string
 * that may be null, picture() shared pixels, while call() is used where nothing is returned. Users
 * and chats cross over as JSON text. The object keeps no state of its own, so any order between
 * calls, such as showing a picker before fetching its picture, is up to the callers.
 */
#pragma once

#include "bridges/IosChatModel.h"
#include "bridges/NativeExtension.h"
#include "platform/Colour.h"
#include "utils/Json.h"

// The app's own code on an iPhone: one native call for each operation. Answers that take time come as status events.
// Never log arguments, results or levels whole: some carry the session key or the payment password.
class MorvaneExtension : public NativeExtension {
public:
    // Handed to the base class, which finds the native side by it; it has to be the same there.
    static constexpr const char* EXTENSION_ID = "morvane.tandem.extension";

    MorvaneExtension()
        : NativeExtension(EXTENSION_ID)
    {
    }

    // --- Device ---
    void registerForMemoryWarning() { call("registerForMemoryWarning"); }
    void setupAVAudioSession() { call("setupAVAudioSession"); }
    void setLightStatusBarStyle() { call("setLightStatusBarStyle"); }
    void setupOrientationChangeObserver() { call("setupOrientationChangeObserver"); }
    void initReachabilityManager() { call("initReachabilityManager"); }
    // Asks for the state at this moment; a caller who needs changes has to ask again or wait for
    // an event.
    bool isReachable() { return ask("isReachable"); }
    void setKeepAwake(bool on) { call("setKeepAwake", {on}); }
    void startProximityObserving() { call("startProximityObserving"); }
    void stopProximityObserving() { call("stopProximityObserving"); }
    void openDeviceSettings() { call("openDeviceSettings"); }
    void updateLocalization(const QString& path) { call("updateLocalization", {path}); }

    // --- Keychain ---
    void updateAuthKeyInKeychain(const QString& key) { call("updateAuthKeyInKeychain", {key}); }
    // Takes no account, unlike the Touch ID items below, which are stored and removed by theirs.
    void removeAuthKeyInKeychain() { call("removeAuthKeyInKeychain"); }
    bool isTouchIDAvailable() { return ask("isTouchIDAvailable"); }
    // The account given here is the one to use for getting and removing the secret later.
    void addTouchIDItem(const QString& account, const QString& secret) { call("addTouchIDItem", {account, secret}); }
    void removeTouchIDItem(const QString& account) { call("removeTouchIDItem", {account}); }
    // Returns nothing, since the user has to answer the prompt first; the secret arrives as a
    // status event.
    void getTouchIDItem(const QString& account, const QString& prompt) { call("getTouchIDItem", {account, prompt}); }

    // --- Notifications ---
    // An array of JSON texts, one for each chat message that came as a notification; "null" = none.
    QString messagesFromNotifications() { return textOrNull("messagesFromNotifications"); }
    // Reading the messages doesn't send this call, so make it once they have been taken over, or
    // the same ones may be read again.
    void removeMessagesFromNotifications() { call("removeMessagesFromNotifications"); }

    // --- Sharing, files and video ---
    void showShareSheet(const QString& text) { call("showShareSheet", {text}); }
    // Takes a path in the file system, whereas the two video calls below take URLs.
    void removeFile(const QString& path) { call("removeFileAtPath", {path}); }
    void playVideoInFullScreen(const QString& url) { call("playVideoAtURL", {url}); }
    void addVideoToCameraRoll(const QString& url) { call("addVideoToCameraRoll", {url}); }

    // --- WebSocket ---
    void connectWebSocket(const QString& url, const QString& origin) { call("initWebSocket", {url, origin}); }
    void sendWebSocketPacket(const QString& text) { call("sendWebSocketPacket", {text}); }
    void closeWebSocket() { call("closeWebSocket"); }
    // Comes as a number like other native values; whole numbers this small are exact in a double
    // and may be compared with ==.
    double webSocketReadyState() { return number("readyState"); }

    // --- Calls ---
    void setupWebRTC() { call("setupWebRTC"); }
    void cleanupWebRTC() { call("cleanupWebRTC"); }
    // The first argument is the other side of the call, here the one being called, and the second
    // the user himself.
    void showCallerDialingView(const IosChatUser& callee, const QString& ownUid)
    {
        call("showCallerDialingView", {Json::write(callee.toJson()), ownUid});
    }
    // The mirror of the view above: the other side is now the caller. Both users being of one
    // type, the compiler wouldn't notice a mix-up.
    void showCalleeDialingView(const IosChatUser& caller, const QString& ownUid)
    {
        call("showCalleeDialingView", {Json::write(caller.toJson()), ownUid});
    }
    void showCallerCallView() { call("showCallerCallView"); }
    void showCalleeCallView() { call("showCalleeCallView"); }
    void hideCallView() { call("hideCallView"); }

    // --- Voice messages ---
    void startPlayingRecordedVoice(const QString& url) { call("startPlayingRecordedVoice", {url}); }
    void pauseRecordedVoice() { call("pauseRecordedVoice"); }
    void stopRecordedVoice() { call("stopRecordedVoice"); }

    // --- The view in which chat messages are written ---
    void inputViewSetup() { call("setupMediaKeyboardView"); }
    // The chat goes as an IosChatUser, so id, avatar and name are what the view gets, without
    // members or authKey. A placeholder left out is sent as no value, not as an empty text.
    void inputViewShow(const IosChatUser& chat, const QString& placeholder = {})
    {
        call("showMediaKeyboardView", {Json::write(chat.toJson()), textOrNone(placeholder)});
    }
    void inputViewHide() { call("hideMediaKeyboardView"); }
    void inputViewEnableAttachButton() { call("enableAttachButtonInInputView"); }
    void inputViewDisableAttachButton() { call("disableAttachButtonInInputView"); }
    void inputViewEnablePayButton() { call("enablePayButtonInInputView"); }
    void inputViewDisablePayButton() { call("disablePayButtonInInputView"); }
    void inputViewSetText(const QString& text) { call("setTextToMediaKeyboardView", {text}); }
    void inputViewEditMessage(const QString& text) { call("editMessageInInputView", {text}); }
    // Doesn't go through textOrNull(), so a user who has typed the word null can be told from one
    // who has typed nothing.
    QString typedText() { return text("typedText"); } // null = none
    void inputViewSetMaxTopY(double y) { call("setInputViewAnchorY", {y}); }
    // The colour travels as a double, which holds whole numbers of this size exactly: 0xFF8000
    // goes over as 16744448. Its transparency goes separately in alpha.
    void inputViewShowOverlayView(Rgb colour, double alpha)
    {
        call("showOverlayViewOnInputView", {double(colour), alpha});
    }
    void inputViewHideOverlayView() { call("hideOverlayViewOnInputView"); }
    double inputViewInitialHeightInPixels() { return number("initialInputViewHeightInPixels"); }
    // As it will look; the type "ravlo" is that of the question service.
    std::shared_ptr<Pixels> inputViewSnapshot(const QString& placeholder = {}, const QString& type = {})
    {
        // Both arguments keep their places even when left out: a null one becomes an empty value,
        // so a type given without a placeholder still comes second.
        return picture("snapshotOfInputView", {textOrNone(placeholder), textOrNone(type)});
    }
    // Takes no placeholder or type, as it shows the view as it stands now and not as it is going
    // to look.
    std::shared_ptr<Pixels> snapshotOfCurrentInputView() { return picture("snapshotOfCurrentInputView"); }
    void resetInputViewSnapshot() { call("resetSnapshotOfInputViewCache"); }

    // --- Pictures ---
    void showImagePicker() { call("showImagePickerController"); }
    void showPuzzleImagePicker() { call("showPuzzleImagePickerController"); }
    // Upright and readable, whatever the camera has saved: the phone turns its own formats into JPEGs.
    std::shared_ptr<Pixels> pickedImage() { return picture("pickedImage"); }
    // Keep the identifier: isImageAvailableInTandemFolder() asks for the picture by it.
    void saveImageToTandemFolderInPhotos(const QString& identifier, const QByteArray& png)
    {
        call("saveImageToTandemFolderInPhotos", {identifier, png});
    }
    bool isImageAvailableInTandemFolder(const QString& identifier)
    {
        return ask("isImageAvailableInTandemFolder", {identifier});
    }
    void showTandemAlbumFolderInPhotos() { call("showTandemAlbumFolderInPhotos"); }
    // 0 not asked yet, 1 restricted, 2 denied, 3 allowed; the same for the contacts.
    double authorizationStatusForPhotos() { return number("authorizationStatusForPhotos"); }
    // Gives no result of its own; the outcome is to be read with authorizationStatusForPhotos().
    void requestAuthorizationForPhotos() { call("requestAuthorizationForPhotos"); }

    // --- Contacts and other apps ---
    double contactAccessStatus() { return number("contactAccessStatus"); }
    // The parameters come in another order than the native arguments: phone is second here, but
    // goes third, after the family name. All four are strings, so a swap would compile and fill
    // the wrong fields.
    void addContact(const QString& givenName, const QString& phone, const QString& familyName, const QString& imageUrl)
    {
        call("addContact", {givenName, familyName, phone, imageUrl});
    }
    // Returns without an answer, so which button was pressed can't be read from this call.
    void showAlert(
        const QString& title, const QString& message, const QString& cancelButton, const QString& actionButton)
    {
        call("showAlert", {title, message, cancelButton, actionButton});
    }
    // "profile" with a login, or "url" with the path of a link. False = the app is not there: open the web page.
    bool launchOrbifyn(const QString& kind, const QString& value) { return ask("launchOrbifyn", {kind, value}); }

    // --- Offered by the phone's side; the app does without them so far ---
    void setDarkStatusBarType() { call("setDarkStatusBarType"); }
    bool isReachableViaWWAN() { return ask("isReachableViaWWAN"); }
    bool isReachableViaWiFi() { return ask("isReachableViaWiFi"); }
    bool isProximityAvailable() { return ask("isProximityAvailable"); }
    // Takes the same pair as addTouchIDItem(), but goes to a native call of its own for an account
    // that is already stored.
    void updateTouchIDItem(const QString& account, const QString& secret)
    {
        call("updateTouchIDItem", {account, secret});
    }
    void requestPushNotificationAuthorization() { call("requestPushNotificationAuthorization"); }
    double pushNotificationAuthorizationStatus() { return number("pushNotificationAuthorizationStatus"); }
    void swizzleDidReceiveRemoteNotification() { call("swizzleDidReceiveRemoteNotification"); }
    void switchToBuiltInSpeaker() { call("switchToBuiltInSpeaker"); }
    void switchToBuiltInReceiver() { call("switchToBuiltInReceiver"); }
    void inputViewActivate() { call("activateInputView"); }
    void inputViewDeactivate() { call("deactivateInputView"); }
    // Gives the text "null" when there is none, unlike typedText(), which gives a null string.
    QString inputViewText() { return textOrNull("textFromInputView"); }
    void requestAccessToContacts() { call("requestAccessToContacts"); }
    void crash() { call("crash"); }
    void initCrashlytics() { call("initCrashlytics"); }
    void swapViewController() { call("swapViewController"); }
    // Has no switch, so it can't turn the effect off; setKeepAwake() takes one.
    void keepAwake() { call("keepAwake"); }
    void setServerURL(const QString& url) { call("setServerURL", {url}); }
    void invalidateSession() { call("invalidateSession"); }
    void cancelRequest() { call("cancelRequest"); }
    // Sends the whole chat, authKey included, and so differs from inputViewShow(), which sends
    // three fields of it.
    void showChat(const IosChatModel& chat) { call("showChat", {Json::write(chat.toJson())}); }
    void loadURL(const QString& url) { call("loadURL", {url}); }
    void loadImage(const QString& url) { call("loadImage", {url}); }
    void unloadImage(const QString& url) { call("unloadImage", {url}); }
    // Returns the pixels for an address, while loadImage() returns nothing; use the same address
    // in both.
    std::shared_ptr<Pixels> image(const QString& url) { return picture("image", {url}); }
    void clearAllImages() { call("clearAllImages"); }
    void uploadImage(const QByteArray& png) { call("uploadImage", {png}); }
    // The text "null" stands for no states, so a JSON reader gets a valid null and not an empty
    // input.
    QString imageUploadingStates() { return textOrNull("imageUploadingStates"); }
    void invalidateImageUploadingStates() { call("invalidateImageUploadingStates"); }
    void fetchContacts() { call("fetchContacts"); }
    std::shared_ptr<Pixels> contactImage(const QString& id) { return picture("contactImage", {id}); }
    void showAlertWithSecureInput(const QString& title, const QString& message)
    {
        call("showAlertWithSecureInput", {title, message});
    }
    // A different native call from startPlayingRecordedVoice(), although both take an address.
    void playRecordedVoice(const QString& url) { call("playRecordedVoice", {url}); }
    void startVolumeObserving() { call("startAudioVolumeObserving"); }
    void stopVolumeObserving() { call("stopAudioVolumeObserving"); }
    void startInputPeakObserver() { call("startInputPeakObserver"); }
    void stopInputPeakObserver() { call("stopInputPeakObserver"); }
    double currentInputPeak() { return number("currentInputPeak"); }
    void inputViewSetHeightChangeDuration(double seconds)
    {
        call("setInputViewChangeHeightAnimationDuration", {seconds});
    }

private:
    // Replaces a null string alone: an empty but existing text comes back empty. For answers that
    // are read as JSON, where "null" is valid and nothing at all isn't.
    QString textOrNull(const char* name) const
    {
        const QString result = text(name);
        return result.isNull() ? QStringLiteral("null") : result;
    }
    // The opposite direction: a null string, as the {} defaults above give, becomes an empty
    // NativeValue, while an empty text is still sent as text. The native side can thus tell "not
    // given" from "given as empty".
    static NativeValue textOrNone(const QString& text) { return text.isNull() ? NativeValue() : NativeValue(text); }
};
