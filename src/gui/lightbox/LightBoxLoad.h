#pragma once

#include "platform/Callback.h"
#include "sys/imageManager/ImageUse.h"

struct LightBoxItemVO;

// Brings the viewer the picture of one item. A chat's picture that fails is tried again: after 3, 10 and 20 seconds,
// and when the connection is back.
class LightBoxLoad : public Object {
public:
    Callback<ImageUse&> onPicture {}; // without one: it can't be had
    Callback<> onAnswer {}; // before that, and also when it is to be tried again
    // What the user reads meanwhile, under a spinner; a null text ends it.
    Callback<QString> onWait {};

    // May answer at once. Ends the load before.
    void start(const std::shared_ptr<LightBoxItemVO>& item);
    void cancel();
    static bool isInMemory(const QString& url);
    // A chat's picture as its members see it; nothing when the open chat's key does not fit.
    static ImageUse descrambled(ImageUse& picture);

private:
    void load();
    void onLoaded(const QString& url, ImageUse& picture);
    void onFailed();
    void onConnectionChanged();
    void onDecryptStart(const QString& url);

    void waitForSpinner();
    void showSpinner();
    void endWaiting();

    std::shared_ptr<LightBoxItemVO> m_item {};
    bool m_isLoading = false;
    bool m_hasFailed = false;
    int m_retries = 0;
    bool m_isSpinning = false;
};
