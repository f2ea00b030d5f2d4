#pragma once

#include "screens/base/BaseScreen.h"

class BitmapButton;
class CallFace;
class ImageBitmapData;
class Picture;

// A call that rings: who it is, and the ways to answer, change or end it. Only the call's end or answer leaves it.
class CallScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override {}

protected:
    void createView() override;
    void drawView() override;

private:
    struct Faces {
        std::shared_ptr<ImageBitmapData> active {}; // of the mode that is offered
        std::shared_ptr<ImageBitmapData> other {};
    };
    std::shared_ptr<BitmapButton> addButton();
    void drawFaces();
    void placeButtons();
    void placeTexts(double bottom);
    void choose(const char* mode, BitmapButton& button);
    void onAudio();
    void onVideo();
    void onCancel();

    std::shared_ptr<CallFace> m_avatar {};
    std::shared_ptr<Picture> m_name {};
    std::shared_ptr<Picture> m_kind {};
    std::shared_ptr<BitmapButton> m_audio {};
    std::shared_ptr<BitmapButton> m_video {};
    std::shared_ptr<BitmapButton> m_cancel {};
    Faces m_audioFaces {};
    Faces m_videoFaces {};
    QSize m_drawnFor {};
    bool m_isIncoming = false;
    bool m_isIdentification = false;
};
