/*
 * Leads the user from the terms to the programme and draws either stage through the same
 * drawView(). m_terms and m_isProgramShown tell which stage it is, and the content objects stay
 * null until showProgram() has had them made.
 */
#pragma once

#include "screens/base/BaseScreen.h"

class BitmapButton;
class IconButton;
class InvitesStrip;
class Picture;
class Preloader;
class ReferralTerms;
class ScrollPanel;
class TopBarScreen;

// The user's own code to pass on, and what it has brought him. He accepts the terms first.
class ReferralProgramScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    void checkTerms();
    void showTerms();
    void onAccepted();
    void showProgram();

    void createContent();
    void drawContent();
    // This one and the next two give the lower edge of what they have drawn, from which the next
    // part follows.
    double drawCode(double y);
    double drawEarnings(double y);
    double drawStatistics(double y);
    double drawInvites(double y);
    void drawLine(double y);
    void drawText(Picture& picture, const QString& text, double size, Rgb colour, double y);

    void refresh();
    void update();
    void onUpdated(bool success, const QString& error);
    void onCodeTap();
    void onShare();
    void onAllFriends();
    void setLocked(bool locked);
    void updateActivity();

    // True while a request is under way; updateActivity() then keeps the controls off.
    bool m_isLocked = false;
    bool m_isProgramShown = false;
    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<ReferralTerms> m_terms {}; // until they are accepted
    std::shared_ptr<Picture> m_heading {};
    std::shared_ptr<Sprite> m_codeBox {};
    std::shared_ptr<Picture> m_code {};
    std::shared_ptr<IconButton> m_share {};
    std::shared_ptr<Picture> m_hint {};
    std::shared_ptr<Picture> m_earnings {};
    std::shared_ptr<Sprite> m_statistics {};
    // Holds the separators of the content together, so that one clear() removes them before a
    // redraw.
    std::shared_ptr<Sprite> m_lines {};
    std::shared_ptr<InvitesStrip> m_invites {};
    // Null until there are invites to list.
    std::shared_ptr<BitmapButton> m_allFriends {};
    std::shared_ptr<Preloader> m_spinner {};
};
