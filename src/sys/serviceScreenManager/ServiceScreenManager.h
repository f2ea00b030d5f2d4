#pragma once

#include "sys/signals/Signal.h"
#include "type/ScreenClass.h"
#include "vo/screen/ScreenData.h"

class GiftData;
class UserVO;

// Opens modal screens between the main screen and the dialogs, for anybody.
class ServiceScreenManager {
public:
    enum Type {
        TYPE_SCREEN, // full size
        TYPE_DIALOG, // inset by a margin
    };

    static void showScreen(Type type, const ScreenClass& screen, const std::shared_ptr<ScreenData>& data = nullptr,
        double seconds = 0.5, double opacity = 0.5);
    static void showNewGiftDialog(const std::shared_ptr<UserVO>& user, int giftType,
        const std::shared_ptr<GiftData>& predefinedGiftData = nullptr, bool receiverSecret = false);
    static void showGiftInfoScreen(const std::shared_ptr<GiftData>& gift);
    static void showGiftsTutorialScreen();
    static void closeView();
    // Opens the gift that is being made again, as it is now; null while there is none.
    static Answer<> openComposition();
    static void onBack(); // the back key, for the screen on show

    static bool hasOpenedDialog;
    static Type currentScreenType;

    // Class, data, seconds of the slide, opacity of the dark ground
    static Signal<const ScreenClass*, std::shared_ptr<ScreenData>, double, double> S_SHOW;
    static Signal<> S_CLOSE_DIALOG;
    static Signal<> S_BACK;
};
