#pragma once

#include "gui/components/SettingsRow.h"
#include "sys/imageManager/ImageUse.h"
#include "vo/users/UserUse.h"

class SettingsColumn;
class OnlineStatus;

// Somebody's row among the settings of a chat: his picture, whether he is online, and the way to his profile.
class MemberRow : public Object {
public:
    struct Person {
        std::shared_ptr<UserVO> user {};
        bool isSecret = false; // shows neither name nor profile
        bool isOwner = false; // of the chat
    };
    // Adds itself to the column, which also places and disposes the row.
    MemberRow(const Person& person, const std::shared_ptr<SettingsColumn>& column)
        : m_user(person.user)
        , m_isSecret(person.isSecret)
        , m_isOwner(person.isOwner)
        , m_column(column)
    {
    }
    void dispose();

protected:
    void construct() override;

private:
    SettingsRow::Content content();
    bool isMe() const;
    void onPicture(const QString& url, ImageUse& picture, bool success);
    void onOnlineChanged(const std::shared_ptr<OnlineStatus>& status);
    void showProfile();

    UserUse m_user;
    bool m_isSecret;
    bool m_isOwner;
    std::shared_ptr<SettingsColumn> m_column;
    QString m_url {};
    ImageUse m_picture {};
    std::shared_ptr<SettingsRow> m_row {};
};
