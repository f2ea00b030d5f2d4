#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/assets/IconId.h"

#include <map>

class BitmapButton;
class CallVO;
class ImageBitmapData;

// What the screens of a talk share: the phone stays awake, its screen goes dark at the ear while no picture is sent,
// and the back key ends nothing.
class TalkScreenBase : public BaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override {}

protected:
    static const CallVO& call();
    static bool sendsVideo();
    static bool getsVideo();

    virtual void onCallVOChanged();
    virtual void onStreamReady() {}
    void onHangUp();

    // Hidden at first; its owner shows it. All of them take taps while the screen is active.
    std::shared_ptr<BitmapButton> addButton(const Callback<QString>& onTap);
    void addSoundButtons();

    // A white icon on a dark disc, drawn once for the screen.
    void setRoundFace(BitmapButton& button, IconId icon, double darkness = 0.35);
    // For a button that serves only at times.
    void offer(BitmapButton& button, bool offered) const;

    // While somebody is watched, the controls go when nobody touches the screen for a while.
    void followTouches(bool follow);
    virtual void showControls(bool) {}

    std::shared_ptr<BitmapButton> m_loudspeaker {};
    std::shared_ptr<BitmapButton> m_mute {};

private:
    void onLoudspeaker();
    void onMute();
    void onTouch();
    void onQuiet();

    std::vector<std::shared_ptr<BitmapButton>> m_buttons {};
    std::map<IconId, std::shared_ptr<ImageBitmapData>> m_faces {};
    bool m_followsTouches = false;
};
