#pragma once

#include "screens/call/TalkScreenBase.h"

class LiveVideo;
class ProgressNavigator;
class VideoRecognitionCodePopup;

// The bank's staff look at the user and lead him through the steps: he sees himself, what to hold up, and how far he
// is. All lies on its side, for a phone held sideways.
class VideoRecognitionScreen : public TalkScreenBase {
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
    void onCallVOChanged() override;
    void showControls(bool shown) override;

private:
    std::shared_ptr<BitmapButton> addTurnedButton(const Callback<QString>& onTap);
    int longEnd() const;
    double buttonsTop() const;
    void layOut();
    void showCamera();
    void drawButtons();
    void placeButtons();
    void placeBar();
    void placePopup();

    void showState();
    bool drawHelp();
    void showHelp();
    void onHelpShown();
    void hideHelp();
    void onHelp();

    void slideIn();
    void slideOut();
    void slide(bool in);
    void enableHangUp();
    void onOtherCamera();

    void onCode(const QString& code);
    void closeCodePopup();

    std::shared_ptr<Sprite> m_turned {}; // in it the long side is the width
    std::shared_ptr<LiveVideo> m_camera {};
    std::shared_ptr<Sprite> m_help {};
    std::shared_ptr<Sprite> m_bar {};
    std::shared_ptr<ProgressNavigator> m_progress {};
    std::shared_ptr<BitmapButton> m_helpButton {};
    std::shared_ptr<BitmapButton> m_hangUp {};
    std::shared_ptr<BitmapButton> m_otherCamera {};
    std::shared_ptr<VideoRecognitionCodePopup> m_popup {};
    QSize m_drawnFor {};
    int m_shownState = -1;
    QString m_shownDocument {};
};
