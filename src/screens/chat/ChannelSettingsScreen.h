/*
 * Declares a form for changing an existing channel, built by overriding the hooks of
 * ChannelFormScreen. Avatar and background share one upload sequence, whose outcome is taken as a
 * file UID or as a reason for having none. Events about settings and roles carry a channel UID, by
 * which they can be matched to the channel shown.
 */
#pragma once

#include "screens/chat/ChannelFormScreen.h"
#include "sys/imageManager/ImageUse.h"

class ActionsSequence;
class ChatEndWatch;
class ChatSettingsData;
class ChatVO;
class Preloader;
class PushSwitch;

// Where those who run a channel change it: each change is sent at once. Shown with a ChatSettingsData.
class ChannelSettingsScreen : public ChannelFormScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void onHide() override;
    void clearView() override;
    void onShowComplete() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    QString description() const override;
    void onDescription(const QString& text) override;
    QString mode() const override;
    void onMode(const QString& mode) override;

private:
    // onPicture() is handed an address but no row, so the address kept here ties a picture to its
    // row.
    struct PictureRow {
        QString url {};
        ImageUse picture {};
        std::shared_ptr<SettingsRow> row {};
    };
    bool isQuestion() const;
    void addRows();
    void onTitleEdited();
    void addBot();

    void showPicture(PictureRow& row, const QString& url);
    void drawPicture(PictureRow& row);
    void onPicture(const QString& url, ImageUse& picture, bool success);
    void changeAvatar();
    void changeBackground();
    QString purposeOf(const PictureRow& row) const;
    void upload(const std::shared_ptr<ActionsSequence>& steps);
    void onAvatar(const std::shared_ptr<Object>& fileUID);
    void onBackground(const std::shared_ptr<Object>& fileUID);
    void onNoPicture(const std::shared_ptr<Object>& reason);
    void endUpload();
    void startWaiting();
    void endWaiting();

    void askToClose();
    void close();
    void onClosed(bool success, const QString& words);

    void updateMode();
    void onSettingsChanged(const QString& event, const QString& channelUID);
    void onRolesChanged(const QString& event, const QString& channelUID);

    std::shared_ptr<ChatVO> m_channel {};
    // Compares chats by pointer, so it has to be made with the very ChatVO that the screen shows.
    std::shared_ptr<ChatEndWatch> m_endWatch {};
    // What the server has, while a change is on its way
    std::optional<QString> m_keptTitle {};
    // Optional, because an empty description is a value of its own and differs from having kept
    // nothing.
    std::optional<QString> m_keptDescription {};
    std::shared_ptr<PushSwitch> m_notifications {};
    PictureRow m_avatar {};
    PictureRow m_background {};
    std::shared_ptr<ActionsSequence> m_upload {};
    std::shared_ptr<Preloader> m_spinner {};
};
