#pragma once

#include "sys/signals/Signal.h"
#include "type/ScreenClass.h"
#include "vo/screen/ChatScreenData.h"

#include <QString>

class MorvaneExtension;
class MorvaneExtensionAndroid;
class ScreenManager;
class Sprite;
class Stage;
class TouchIDManager;

// The shell's static face: screens never make each other, they ask here.
class MobileGui {
public:
    // Starts the app: managers first, layers some frames later.
    static void create(const std::shared_ptr<Sprite>& container, Stage* stage);

    // Direction 0 comes from the right (forward), 1 from the left (back).
    static void changeMainScreen(
        const ScreenClass& screen, const std::shared_ptr<ScreenData>& data = nullptr, int direction = 0);
    static void showChatScreen(const std::shared_ptr<ChatScreenData>& data, int direction = 0);
    // Closes what lies above it, for who leads the user elsewhere unasked.
    static void uncoverMainScreen();
    // Nothing on top took the back key; screens' own back buttons raise it too.
    static Signal<> S_BACK_PRESSED;

    static Stage* stage;
    static std::shared_ptr<ScreenManager> centerScreen; // the main layer; null until the layers stand
    static std::shared_ptr<ScreenManager> serviceScreen;
    static const ScreenClass* mainScreenClass(); // null until one is shown
    static void setBackToMainScreen(ScreenData& data); // as it is now
    static void whenMainScreenStands(const Answer<>& goOn); // at once if none is on its way
    static bool dialogShowed;
    // A dialog, a service screen or the image viewer lies above: a main screen waits with its input.
    static bool isMainLayerCovered();
    static bool isActive; // false in the background

    // The phone's own far side; null on the other platforms.
    static std::shared_ptr<MorvaneExtension> mte;
    static std::shared_ptr<MorvaneExtensionAndroid> androidExtension;
    static std::shared_ptr<TouchIDManager> touchIDManager; // on an iPhone only

    // The upper edge of what is typed into at the bottom of the screen: toasts stay above it.
    static double softKeyboardYPosition;
    static void setSoftKeyboardY(double y);
    static QString currentOrientation;
    static void setCurrentOrientation(const QString& name);

    static void askToQuit();
    // 1, the first button, leaves the app.
    static void onQuitDialogCallback(int button);
};
