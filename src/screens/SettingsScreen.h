/*
 * Declares the account tab as one BaseScreen whose contents are rows in a scrolling column, with
 * the avatar and the names held as separate parts. Taps and news from elsewhere each have their
 * own private handler, so the public side is only the screen's life cycle and the reaction to a
 * new language. The fields keep the parts that have to be reached again after they were built.
 */
#pragma once

#include "screens/base/BaseScreen.h"

class BitmapButton;
class IconButton;
class OwnAvatar;
class Picture;
class Preloader;
class ScrollPanel;
class SettingsColumn;
class SettingsRow;
// An enum class declared this way has int beneath it, so addLink can take an IconId by value
// without the list of icons.
enum class IconId;

// The tab of the user's own account: avatar, names, switches, and the ways to what belongs to him.
class SettingsScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    // A new language goes through the whole rebuild, not just a change of words, because the
    // language also decides what the column contains.
    void drawViewLang() override { rebuild(); }
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    // --- The column: what is in it depends on the account, the referral programme, bans and the language ---
    void rebuild();
    void addRows();
    void addSwitches();
    void addReferralRows();
    void addBanRows();
    std::shared_ptr<SettingsRow> addLink(IconId icon, const QString& title, const Callback<>& onTap);

    int drawNames(int y);
    void setLocked(bool locked);
    void updateActivity();

    // --- What others tell ---
    void checkAccount();
    void onAccountChecked();
    void checkReferral();
    void onReferral(bool success);
    void onProfile();
    void onPushStatus(bool allowed);
    void onMarks();
    void onBan(const QString& uid);

    // --- Taps ---
    void onNotifications(bool on);
    void onAccount();
    void onStatistics();
    void onReferralProgram();
    void onOneClick();
    void onCommunity();
    void onLanguage();
    void onLanguageChosen(int index);
    void placeLanguageSpinner();
    void onLanguageSwitched();
    void onUnban();
    void onProtection();
    void onLogout();
    void onNameTap();

    // These pointers start out null, so code that can run before the parts are made has to test
    // them.
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<SettingsColumn> m_column {};
    std::shared_ptr<OwnAvatar> m_avatar {};
    std::shared_ptr<BitmapButton> m_name {};
    std::shared_ptr<IconButton> m_pencil {};
    std::shared_ptr<Picture> m_nickname {};
    std::shared_ptr<Picture> m_phone {};
    std::shared_ptr<Picture> m_version {};

    std::shared_ptr<SettingsRow> m_notifications {};
    std::shared_ptr<SettingsRow> m_rating {};
    std::shared_ptr<SettingsRow> m_language {};
    std::shared_ptr<Preloader> m_languageSpinner {};
    // Kept as text, while onLanguageChosen receives a position in a list, so the two can't be
    // compared directly.
    QString m_wantedLanguage {}; // its id
    bool m_offersCodeEntry = false;
    bool m_isLocked = false;
};
