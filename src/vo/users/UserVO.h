#pragma once

#include "type/UserType.h"
#include "vo/users/StandartVO.h"

class ChatMessageVO;
class PaidBanProtectionData;
class PhonebookUserVO;
class UserBanRavloVO;
class UserCompanyVO;
class UserMediaVO;
class UserOrbifynVO;

// The one record of a user that the whole app shares. UsersManager finds and makes it; whoever keeps it holds
// a UserUse. After the last use, and at the end of the session, it is cleared: `disposed`, and everything
// unset.
//
// A full profile overwrites; other sources only fill what is unset, each kind of them once, so that a poor
// source never replaces a rich one. What is unset reads as "" or 0.
class UserVO : public StandartVO {
public:
    static constexpr const char* TYPE_USER = UserType::USER;
    static constexpr const char* TYPE_SHADOW = UserType::SHADOW; // has no community id
    static constexpr const char* TYPE_TRADER = "trader";
    static constexpr const char* TYPE_LDAP = "ldap";
    static constexpr const char* TYPE_PAYER = "payer";
    static constexpr const char* TYPE_BOT = UserType::BOT;
    static constexpr const char* GENDER_MALE = "male";
    static constexpr const char* GENDER_FEMALE = "female";
    static constexpr const char* LABELS_TYPE_TOAD = "toad";

    const QString& uid() const { return m_uid; }
    const QString& login() const { return m_login; }
    const QString& name() const { return m_name; } // as he gave it: show getDisplayName()
    const QString& type() const { return m_type; }
    double created() const; // Unix seconds
    const QString& gender() const { return m_gender; }
    int age() const;
    const QString& country() const { return m_country; }
    bool newbie() const { return m_newbie.value; }
    int payRating() const; // 0 also for who hides it
    bool missMV() const { return m_missMV.value; } // rows show a crown
    const QString& phone() const { return m_phone; } // of the phone book: digits with the calling code
    const QString& phoneName() const { return m_phoneName; }
    QString contact() const; // the number with a plus, else the login
    bool isNotebook() const; // the user's own notes
    quint32 orbifynID() const;
    QString orbifynFN() const;
    QString orbifynLN() const;

    // The name to show: of the phone book, the company, the community, his own, or the login; null without
    // any.
    const QString& getDisplayName() const;
    const std::shared_ptr<UserCompanyVO>& company() const { return m_company; } // of staff only
    // Null without a picture.
    QString getAvatarURL() const;
    // Keeps the address of the size asked for first.
    QString getAvatarURLProfile(int size) const;

    // Full profile
    void setData(const QJsonObject& profile);
    const QString& hash() const { return m_hash; } // null until a full profile came
    bool setted() const { return m_setted; }

    // Other sources; true when something changed.
    bool setDataFromContactObject(const QJsonObject& contact);
    bool setDataFromQuestionUserObject(const QJsonObject& user);
    bool setDataFromChatUserObject(const QJsonObject& member);
    bool setDataFromCallUserObject(const QJsonObject& user) { return setDataFromChatUserObject(user); }
    bool setDataFromPhonebookObject(const QJsonObject& entry); // {name, phone}
    void setDataFromPhonebookVO(const PhonebookUserVO& entry); // replaces
    void setDataFromMessageObject(const ChatMessageVO& message);
    void setDataFromBanObject(const UserBanRavloVO& ban);
    void updateRating(int rating) { m_payRating = rating; }

    // Paid bans of the question service, and the protection against them; null once they are over
    const std::shared_ptr<UserBanRavloVO>& banRavloVO() const;
    void setBanRavloVO(const std::shared_ptr<UserBanRavloVO>& ban) { m_banRavloVO = ban; }
    // A newer one takes the place of what is known of the last.
    void takeBan(const std::shared_ptr<UserBanRavloVO>& ban);
    const std::shared_ptr<PaidBanProtectionData>& paidPanProtection() const;
    void setPaidPanProtection(const std::shared_ptr<PaidBanProtectionData>& data) { m_paidPanProtection = data; }
    void fillPaidBanData(const QJsonObject& user);
    void fillPaidBanProtection(const QJsonObject& user);

    const std::shared_ptr<UserMediaVO>& media() const { return m_media; }
    void setMedia(const std::shared_ptr<UserMediaVO>& media) { m_media = media; }

    // Forgets the name and the addresses worked out so far.
    void clearGeneratedData();

    // Only UserUse, UsersManager and the session count.
    void incUseCounter() { ++m_uses; }
    // Gives one use back, or clears the record at once; true when it was cleared.
    bool dispose(bool immediately = false);
    bool disposed = false;

private:
    enum class Source { Contact, Question, ChatMember };
    bool fillFrom(Source source, const QJsonObject& data);
    bool wasFilledFrom(Source source) const;
    bool fillName(const QJsonValue& value);
    void fillNames(const QJsonObject& data);
    void setSender(const QString& uid);
    void clear();

    QString m_hash {};
    QString m_uid {};
    QString m_login {};
    QString m_name {};
    QString m_type {};
    QString m_avatar {};
    QString m_gender {};
    QString m_country {};
    QString m_phone {};
    QString m_phoneName {};
    double m_created = unsetNumber;
    qint32 m_payRating = unsetInteger;
    qint32 m_age = unsetInteger;
    Flag m_newbie {};
    Flag m_missMV {};
    std::shared_ptr<UserOrbifynVO> m_orbifyn {};
    std::shared_ptr<UserCompanyVO> m_company {};
    std::shared_ptr<UserMediaVO> m_media {};
    std::shared_ptr<UserBanRavloVO> m_banRavloVO {};
    std::shared_ptr<PaidBanProtectionData> m_paidPanProtection {};

    mutable QString m_displayName {};
    mutable std::optional<QString> m_avatarURL {};
    mutable std::optional<QString> m_avatarURLProfile {};

    int m_filledFrom = 0; // a bit for each source
    bool m_setted = false;
    qint32 m_uses = 0;
};
