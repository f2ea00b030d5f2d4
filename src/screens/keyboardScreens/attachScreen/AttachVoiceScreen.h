#pragma once

#include "platform/PointerEvent.h"
#include "platform/ScreenTurn.h"
#include "platform/Timer.h"
#include "screens/base/BaseScreen.h"

#include <optional>

class ChatVO;
class Picture;

// Records a voice message for as long as the button is held. Whoever slides off the button before he lets go throws it
// away.
class AttachVoiceScreen : public BaseScreen {
public:
    AttachVoiceScreen();

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    enum class State { Idle, Record, RecordDiscard };

    void askPermission();
    void onPermission(const QString& name, bool granted);
    void onAppLeft();
    void onAppBack();
    void listenToPresses();
    void followFinger(bool on);
    void onPress();
    void onMove(PointerEvent& event);
    void onRelease(PointerEvent& event);
    void onSecond();
    Answer<> keepRecord() const; // sends it

    void startRecorder();
    void endRecording();
    void stopRecorder();

    void drawDiscs();
    void drawIcons();
    void drawTexts();
    void showState(State state);
    void pulse();
    void spread(bool wide);
    void updateTime();
    QString timeText() const;
    void placeButton();
    void placeText(Picture& text, double middle) const;

    State m_state = State::Idle;
    bool m_isAllowed = false;
    bool m_isRefused = false; // as the phone has answered last
    bool m_isAsking = false;
    bool m_mayHaveChanged = false; // the user was elsewhere, maybe in the phone's settings
    bool m_isRecording = false; // until the limit, or the release
    std::optional<ScreenTurn::Upright> m_upright {}; // until the release
    int m_seconds = 0;
    qint64 m_startTime = 0;
    std::shared_ptr<ChatVO> m_chat {}; // in which the finger went down
    Timer m_timer;
    int m_radius = 0;

    std::shared_ptr<Sprite> m_button {};
    std::shared_ptr<Sprite> m_redDisc {};
    std::shared_ptr<Sprite> m_whiteDisc {};
    std::shared_ptr<Picture> m_micUp {};
    std::shared_ptr<Picture> m_micDown {};
    std::shared_ptr<Picture> m_hint {};
    std::shared_ptr<Picture> m_discardPrompt {};
    std::shared_ptr<Picture> m_time {};
};
