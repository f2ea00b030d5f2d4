#pragma once

#include "screens/call/TalkScreenBase.h"

class AgreementBox;

// The user talks with the bank's staff already; here he lets them identify him, or ends the call.
class TalkScreenRecognition : public TalkScreenBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    QRectF place(int top, int room);
    QRectF placeInLowWindow(int top);
    void drawButtons(int startSide);
    void onStart();

    std::shared_ptr<AgreementBox> m_agreement {};
    std::shared_ptr<BitmapButton> m_start {};
    std::shared_ptr<BitmapButton> m_cancel {};
    QSize m_drawnFor {};
};
