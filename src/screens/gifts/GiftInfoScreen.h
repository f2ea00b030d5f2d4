/*
 * Declares the card and the nodes it is built from. createView() has to make the nodes before
 * initScreen() fills them from the gift, and drawView() only arranges what is there.
 */
#pragma once

#include "platform/TextField.h"
#include "screens/base/BaseScreen.h"

class BitmapButton;
class CircleAvatar;
class GiftData;
class Picture;

// One gift of a chat as a full-screen card: how much, to whom, and the words that came with it.
class GiftInfoScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override { close(); }

protected:
    void createView() override;
    void drawView() override;

private:
    void fill();
    void drawBackground();
    // 1 keeps the gaps in full, 0 drops them; the result is the title's y.
    double stack(double partOfGaps);
    void placeGift();
    QString title() const;
    // Needs m_gift->user; empty for a secret receiver.
    QString contact() const;
    static void close();

    // Null when the screen was opened without a gift.
    std::shared_ptr<GiftData> m_gift {};
    std::shared_ptr<Picture> m_confetti {};
    std::shared_ptr<Picture> m_picture {};
    std::shared_ptr<CircleAvatar> m_avatar {};
    std::shared_ptr<TextField> m_title {};
    std::shared_ptr<TextField> m_name {};
    std::shared_ptr<TextField> m_comment {};
    std::shared_ptr<Picture> m_contact {};
    std::shared_ptr<BitmapButton> m_done {};
};
