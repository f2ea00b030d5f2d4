#pragma once

#include "platform/Callback.h"
#include "sys/imageManager/ImageUse.h"

struct LightBoxItemVO;

// Brings the viewer the picture of one item, as soon as it can be had.
class LightBoxLoad : public Object {
public:
    Callback<ImageUse&> onPicture {}; // without one: it can't be had now
    Callback<ImageUse&> onPreview {}; // it is still on its way to the server
    Callback<> onAnswer {}; // before these, and also when it is late
    // What the user reads meanwhile, under a spinner; a null text ends it.
    Callback<QString> onWait {};

    // May answer at once. Ends the load before.
    void start(const std::shared_ptr<LightBoxItemVO>& item);
    void cancel();
    static bool isInMemory(const QString& url);
    // A chat's picture as its members see it; nothing when the open chat's key does not fit.
    static ImageUse descrambled(ImageUse& picture);

private:
    void onLoaded(const QString& url, ImageUse& picture, bool success);
    void onDecryptStart(const QString& url);

    void waitForSpinner();
    void showSpinner();
    void endWaiting();

    std::shared_ptr<LightBoxItemVO> m_item {};
    bool m_isSpinning = false;
};
