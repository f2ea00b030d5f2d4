#pragma once

#include "screens/call/TalkScreenBase.h"

class CallFace;
class OwnCameraBox;
class LiveVideo;

// A talk between two users: the other side's picture or face, the own picture in a small box, and the controls.
class TalkScreen : public TalkScreenBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void startRenderingBitmap() override;
    void stopRenderingBitmap() override;

protected:
    void createView() override;
    void drawView() override;
    void onStreamReady() override;
    void showControls(bool shown) override;

private:
    void placeButtons();
    void drawFace();
    void refreshButtons();
    void placeOwnCamera();
    void placeFarVideo();
    void watchFarVideo();
    void onSwitch();
    void onOtherCamera();
    void onSettings();

    std::shared_ptr<LiveVideo> m_farVideo {};
    std::shared_ptr<CallFace> m_farFace {};
    std::shared_ptr<OwnCameraBox> m_ownCamera {};
    std::shared_ptr<BitmapButton> m_hangUp {};
    std::shared_ptr<BitmapButton> m_switch {}; // of the own picture, on and off
    std::shared_ptr<BitmapButton> m_otherCamera {};
    std::shared_ptr<BitmapButton> m_settings {};
    std::shared_ptr<ImageBitmapData> m_ownVideoOn {};
    std::shared_ptr<ImageBitmapData> m_ownVideoOff {};
    QSize m_drawnFor {};
    QSize m_farSize {}; // as last placed
    bool m_asksForQuality = false;
};
