#pragma once

#include "bridges/NativeExtension.h"

// The app's own code on an Android phone: one native call for each operation. Answers that take time come as status
// events. Never log arguments, results or levels whole: addresses of voice messages carry the session key.
class MorvaneExtensionAndroid : public NativeExtension {
public:
    static constexpr const char* EXTENSION_ID = "com.morvane.morvaneextension.Extension";

    MorvaneExtensionAndroid()
        : NativeExtension(EXTENSION_ID)
    {
    }

    // --- Notifications, permissions, other apps ---
    void clearNotifications() { call("clearNotifications"); }
    void showIconBadge(int number) { call("showIconBadge", {double(number)}); }
    void requestSoundPermission() { call("getSoundPerm"); }
    void showAppSettings() { call("showSettings"); }
    void openInput() { call("showInput"); }
    void shareText(const QString& text) { call("shareText", {text}); }
    void addContact(const QString& firstName, const QString& secondName, const QString& phone, const QString& imagePath)
    {
        call("addContact", {firstName, secondName, phone, imagePath});
    }
    // "profile" with a login, or "url" with the path of a link. False = the app is not there: open the web page.
    bool launchOrbifyn(const QString& kind, const QString& value) { return ask("launchOrbifyn", {value, kind}); }

    // --- Pictures and videos; the texts are JSON ---
    void showVideo(const QString& source, const QString& title, const QString& fileName, const QString& texts)
    {
        call("showVideo", {source, title, fileName, texts});
    }
    void saveVideo(const QString& url, const QString& fileName) { call("saveVideo", {url, fileName}); }
    void showCamera(bool includeVideo, const QString& storageUrl) { call("showCamera", {includeVideo, storageUrl}); }
    void pickImage(bool includeVideo) { call("pickImage", {includeVideo}); }
    void pickMedia(const QString& texts) { call("pickMedia", {texts}); }
    // JSON of what was photographed or picked last; null = nothing. A photo is a JPEG, whatever the
    // camera has saved.
    QString getPickImage() { return text("getPickImage"); }
    void clearPickImage() { call("clearPickImage"); }
    QString getPickMedia() { return text("getPickMedia"); }

    // --- Voice messages. The cache folder is its URL without "file:/". ---
    void play(const QString& url, const QString& fileId, const QString& cacheFolder, bool loud)
    {
        call("playSound", {url, fileId, cacheFolder, loud});
    }
    void pause(const QString& url, const QString& fileId) { call("pauseSound", {url, fileId}); }
    void stop(const QString& url, const QString& fileId) { call("stopSound", {url, fileId}); }
    void switchSound(const QString& url, bool loud) { call("switchSound", {url, loud}); }
    // Leaves "recorded.mp4" in the folder.
    void startRecord(const QString& cacheFolder) { call("startSoundRecord", {cacheFolder}); }
    void stopRecord() { call("stopSoundRecord"); }

    // --- Calls ---
    void startCall(bool initiator, const QString& name, const QString& avatarUrl, const QString& ownUid)
    {
        call("startCall", {initiator, name, avatarUrl, ownUid});
    }
    void onCallStarted(bool initiator) { call("enterCall", {initiator}); }
    void onCallMessage(const QString& message) { call("onCallMessage", {message}); }
    void closeCall() { call("closeCall"); }
};
