#pragma once

#include "sys/signals/Signal.h"

#include <QString>

class VideoMessageVO;

// The phone's own code: connects it at start, hears what concerns no single feature, and does what several share.
// On a desktop every operation does nothing.
class NativeExtensionController {
public:
    static void init();

    // The session's key for the native views of an iPhone; "" takes it away.
    static void setAuthKey(const QString& key);
    // The native views of an iPhone take the current wording.
    static void updateLanguageData();

    static void showVideo(const std::shared_ptr<VideoMessageVO>& video, const QString& title = {});
    static void saveVideo(const std::shared_ptr<VideoMessageVO>& video);
    static void shareText(const QString& text);
    static void removeFile(const QString& path);
    // Android answers by S_PERMISSION.
    static void requestSoundPermission();

    // Texts of a native screen, as JSON; null for any other key.
    static QString getStrings(const QString& key);
    static constexpr const char* PICK_MEDIA = "pickMedia";
    static constexpr const char* VIDEO_PLAYER = "videoPlayer";

    // An iPhone was turned; see MobileGui::currentOrientation.
    static inline constinit Signal<> S_ORIENTATION_CHANGE {"NativeExtensionController.S_ORIENTATION_CHANGE"};
    static inline constinit Signal<QString, bool> S_PERMISSION {
        "NativeExtensionController.S_PERMISSION"}; // name, granted
    static constexpr const char* RECORD_SOUND_PERMISSIONS = "recordSoundPermissions";
    static inline constinit Signal<QString> S_NATIVE_ERROR {"NativeExtensionController.S_NATIVE_ERROR"};
    static constexpr const char* NATIVE_ERROR_NEED_CONTACTS_PERMISSION = "needContactsPermissions";
};
