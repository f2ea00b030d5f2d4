/*
 * Merges what profiles, contacts, questions, chat members, messages, bans and the phone book tell
 * of one user. A profile overwrites; contacts, questions and chat members pass through fillFrom(),
 * which mostly fills gaps and shuts once a profile has given a hash. Display name and picture
 * addresses are worked out on demand and cached, so code that changes a name or the picture must
 * drop them. Holders share the record by a use count, and the last dispose() clears it.
 */
#include "vo/users/UserVO.h"

#include "Config.h"
#include "data/paidBan/PaidBanProtectionData.h"
#include "data/paidBan/dataParser/PaidBanParser.h"
#include "data/paidBan/dataParser/PaidBanProtectionDataParser.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Base64Modified.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "utils/inOneLine.h"
#include "vo/ChatMessageVO.h"
#include "vo/users/AvatarUrls.h"
#include "vo/users/PhonebookUserVO.h"
#include "vo/users/UserCompanyVO.h"
#include "vo/users/UserMediaVO.h"
#include "vo/users/UserOrbifynVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <cmath>

namespace {
constexpr QLatin1String EMPTY_NAME("fiF+"); // TextUtils::NO_NAME in Base64

// The mark of a missing name is compared while still encoded, and gives null instead of being
// decoded.
QString decodedName(const QJsonValue& value)
{
    const QString name = Convert::asText(value);
    return name == EMPTY_NAME ? QString() : QString::fromUtf8(Base64Modified::decode(name));
}

// The own notes show the own picture. Null for everybody else's record.
std::shared_ptr<UserVO> ownerOfNotes(const UserVO& user) { return user.isNotebook() ? Auth::myProfile() : nullptr; }
}

double UserVO::created() const { return std::isnan(m_created) ? 0 : m_created; }

int UserVO::age() const { return m_age == unsetInteger ? 0 : m_age; }

// Unset and -1 both read as 0.
int UserVO::payRating() const { return m_payRating == unsetInteger || m_payRating == -1 ? 0 : m_payRating; }

// The id is held signed; the cast turns a negative one into its large unsigned form, as
// -1294967296 into 3000000000.
quint32 UserVO::orbifynID() const { return m_orbifyn ? quint32(m_orbifyn->id()) : 0; }

QString UserVO::contact() const { return m_phone.isEmpty() ? m_login : '+' + m_phone; }

bool UserVO::isNotebook() const { return m_uid == Config::NOTEBOOK_USER_UID(); }

QString UserVO::orbifynFN() const { return m_orbifyn ? m_orbifyn->firstname() : QString(); }

QString UserVO::orbifynLN() const { return m_orbifyn ? m_orbifyn->lastname() : QString(); }

// The reference leads to the cache itself, so its text changes when the record is filled again. An
// empty result is not remembered: the next call searches anew.
const QString& UserVO::getDisplayName() const
{
    if (m_displayName.isEmpty()) {
        // In order of preference: the user's own phone book wins over the company, the community,
        // the user's own name and at last the login.
        const QString names[] {m_phoneName, m_company ? m_company->name() : QString(),
            m_orbifyn ? m_orbifyn->name() : QString(), m_name, m_login};
        const auto* name
            = std::find_if(std::begin(names), std::end(names), [](const QString& name) { return !name.isEmpty(); });
        m_displayName = name == std::end(names) ? QString() : inOneLine(*name).trimmed(); // half a name ends with a blank
    }
    return m_displayName;
}

QString UserVO::getAvatarURL() const
{
    if (const auto me = ownerOfNotes(*this))
        return me->getAvatarURL();
    // An empty optional means not worked out yet, a null text inside it means no picture; so a
    // user without one is not worked out again on every call.
    if (!m_avatarURL)
        m_avatarURL = AvatarUrls::isNone(m_avatar) ? QString() : UsersManager::getSmallUserAvatarURL(m_avatar);
    return *m_avatarURL;
}

QString UserVO::getAvatarURLProfile(int size) const
{
    if (const auto me = ownerOfNotes(*this))
        return me->getAvatarURLProfile(size);
    if (!m_avatarURLProfile)
        m_avatarURLProfile = UsersManager::getAvatarImage(*this, m_avatar, size, 3, false);
    return *m_avatarURLProfile;
}

void UserVO::clearGeneratedData()
{
    m_displayName = QString();
    m_avatarURL.reset();
    m_avatarURLProfile.reset();
}

// Fields assigned directly are overwritten even when the profile lacks their key, while those
// filled with replace keep their value then. Once the hash is set, fillFrom() takes nothing more.
void UserVO::setData(const QJsonObject& profile)
{
    m_setted = true;
    m_hash = Convert::asText(profile["hash"]);
    m_uid = Convert::asText(profile["uid"]);
    m_login = Convert::asText(profile["username"]);
    m_created = Convert::toNumber(profile["created"]);
    m_type = Convert::asText(profile["type"]);
    m_newbie.value = Convert::truthy(profile["newbie"]);
    m_avatar = Convert::asText(profile["avatar"]);

    fillFieldINT(m_payRating, profile, "payRating", true);
    fillFieldObject(m_gender, profile, "gender", true);
    fillFieldINT(m_age, profile, "age", true);
    if (const QJsonValue missMV = profile["missMV"]; !missMV.isUndefined())
        m_missMV.value = Convert::truthy(missMV);

    // The plain name goes first, because fillNames() may put the decoded one over it.
    fillName(profile["name"]);
    fillNames(profile);
    // He may have changed them.
    if (m_orbifyn)
        m_orbifyn->setData(profile["orbifyn"].toObject(), true);
    fillPaidBanData(profile);
    fillPaidBanProtection(profile);
    // Comes last, since the fields behind the cached name and addresses have changed above.
    clearGeneratedData();
}

// True when there was one, without the marks of a first or last name that the user left out.
bool UserVO::fillName(const QJsonValue& value)
{
    const QString mark = TextUtils::NO_NAME.toString();
    QString name = Convert::asText(value);
    if (value.isUndefined() || name == mark + ' ' + mark)
        return false;
    // A name followed by the mark keeps its blank, as in "Anna "; getDisplayName() trims it.
    if (const auto start = name.indexOf(mark); start >= 0)
        name.remove(start, mark.size());
    m_name = name;
    return true;
}

// Users without a community id carry their names in Base64.
void UserVO::fillNames(const QJsonObject& data)
{
    const QJsonValue orbifyn = data["orbifyn"];
    // A community id decides the form: names then go to the community record and nothing is
    // decoded, even if no names came along. The id of an existing community record stays as it
    // was.
    if (const QJsonValue id = data["orbifynid"]; !id.isUndefined()) {
        if (!m_orbifyn)
            m_orbifyn = make<UserOrbifynVO>(Convert::toInt32(id));
        if (Convert::isPresent(orbifyn))
            changed |= m_orbifyn->setData(orbifyn.toObject());
        return;
    }
    const QString firstName = decodedName(orbifyn["name"]);
    const QString lastName = decodedName(orbifyn["surname"]);
    if (firstName.isEmpty() && lastName.isEmpty())
        return;
    // The blank is put in only between two names, so "Anna" alone stays "Anna". This replaces a
    // name that is already set.
    m_name = firstName + (firstName.isEmpty() || lastName.isEmpty() ? "" : " ") + lastName;
    changed = true;
}

// Hides a ban that has run out, though the record still holds it. The static null is there because
// a reference is returned and needs something lasting to refer to.
const std::shared_ptr<UserBanRavloVO>& UserVO::banRavloVO() const
{
    static const std::shared_ptr<UserBanRavloVO> none;
    return m_banRavloVO && m_banRavloVO->isExpired() ? none : m_banRavloVO;
}

const std::shared_ptr<PaidBanProtectionData>& UserVO::paidPanProtection() const
{
    static const std::shared_ptr<PaidBanProtectionData> none;
    // The end is counted in seconds and the clock in milliseconds: an end of 1700000000 still
    // holds at 1700000000000 and is over one millisecond later.
    const bool isOver = m_paidPanProtection && m_paidPanProtection->canceled * 1000 < double(Clock::unixMilliseconds());
    return isOver ? none : m_paidPanProtection;
}

void UserVO::fillPaidBanData(const QJsonObject& user)
{
    const QJsonValue data = user["paidBan"];
    // Data without a ban does not lift the one that is held.
    if (!Convert::isPresent(data))
        return;
    if (const auto ban = PaidBanParser::parse(data))
        takeBan(ban);
}

// A ban with the id of the current one updates that object in place, so others who hold it see the
// change. An expired ban is not seen as current here, so a valid one with the same id replaces it.
// A new ban that has already run out is dropped.
void UserVO::takeBan(const std::shared_ptr<UserBanRavloVO>& ban)
{
    const auto& held = banRavloVO();
    if (held && held->id == ban->id)
        held->update(ban);
    else if (!ban->isExpired())
        m_banRavloVO = ban;
}

// Present data replaces the old protection outright, with no comparison of ids as for bans.
void UserVO::fillPaidBanProtection(const QJsonObject& user)
{
    if (const QJsonValue data = user["paidProtection"]; Convert::isPresent(data))
        m_paidPanProtection = PaidBanProtectionDataParser::parse(data);
}

bool UserVO::setDataFromContactObject(const QJsonObject& contact) { return fillFrom(Source::Contact, contact); }

bool UserVO::setDataFromQuestionUserObject(const QJsonObject& user) { return fillFrom(Source::Question, user); }

bool UserVO::setDataFromChatUserObject(const QJsonObject& member) { return fillFrom(Source::ChatMember, member); }

// Each source has its own bit: a source with the value 2 uses 1 << 2, which is 4.
bool UserVO::wasFilledFrom(Source source) const { return m_filledFrom & 1 << int(source); }

// Takes a full record once from each source. A contact of just {"uid": "7"} sets the uid without
// using up the source; the full contact after it fills the rest, and a third one is turned away.
bool UserVO::fillFrom(Source source, const QJsonObject& data)
{
    if (!m_hash.isNull())
        return false;
    // Whom a record only names, the next one still tells all about.
    const bool isOnlyNamed = data.size() == 1 && data.contains("uid");
    // A bare uid tells nothing new to a record that has one.
    if (isOnlyNamed && !m_uid.isNull())
        return false;
    const bool again = !isOnlyNamed && wasFilledFrom(source);
    if (!isOnlyNamed)
        m_filledFrom |= 1 << int(source);
    // A repeated question record goes on, but just as far as the country, which an earlier source
    // may have left out.
    if (again && source != Source::Question)
        return false;
    changed = false;
    if (source != Source::ChatMember)
        fillFieldObject(m_country, data, "country");
    if (again)
        return false;

    fillFieldObject(m_uid, data, "uid");
    fillFieldObject(m_login, data, "username");
    fillFieldNumber(m_created, data, "created");
    fillFieldObject(m_type, data, "type");
    fillFieldINT(m_age, data, "age");
    // The rating in a question record is preferred to one from elsewhere, hence the replace.
    fillFieldINT(m_payRating, data, "payRating", source == Source::Question);
    // fillName() overwrites without asking, so the check for an unset name is made here.
    if (m_name.isNull())
        changed |= fillName(data["name"]);
    fillFieldObject(m_gender, data, "gender");
    fillFieldBoolean(m_newbie, data, "newbie");
    fillFieldBoolean(m_missMV, data, "missMV");
    // The cached addresses were made from the missing picture and would go on hiding a new one.
    if (m_avatar.isNull()) {
        fillFieldObject(m_avatar, data, "avatar");
        m_avatarURL.reset();
        m_avatarURLProfile.reset();
    }
    fillNames(data);
    if (const QJsonValue company = data["cm"]; source == Source::ChatMember && company.isObject()) {
        if (!m_company)
            m_company = make<UserCompanyVO>();
        changed |= m_company->setDataFromChatUser(company.toObject());
    }
    if (source != Source::Contact)
        fillPaidBanData(data);
    if (source == Source::Question)
        fillPaidBanProtection(data);
    // Any of the names filled above may outrank the one shown so far.
    m_displayName = QString();
    return changed;
}

// Does not ask for the hash, so a record filled from a profile can still get its phone-book name
// and number.
bool UserVO::setDataFromPhonebookObject(const QJsonObject& entry)
{
    changed = false;
    fillFieldObject(m_phoneName, entry, "name");
    fillFieldObject(m_phone, entry, "phone");
    m_displayName = QString();
    return changed;
}

// Overwrites, unlike the fill from an object. Empty texts become null, because the fill methods
// take only null as unset.
void UserVO::setDataFromPhonebookVO(const PhonebookUserVO& entry)
{
    m_phone = entry.phone().isEmpty() ? QString() : entry.phone();
    m_phoneName = entry.name().isEmpty() ? QString() : entry.name();
    m_displayName = QString();
}

// Serves records that have no uid yet. A forwarded message gives the uid alone; from others, login
// and picture are taken where they are missing.
void UserVO::setDataFromMessageObject(const ChatMessageVO& message)
{
    if (!m_uid.isNull())
        return;
    setSender(message.userUID());
    if (message.isForwarded())
        return;
    if (m_login.isNull())
        m_login = message.name();
    if (m_avatar.isNull())
        m_avatar = message.avatar();
    clearGeneratedData();
}

void UserVO::setDataFromBanObject(const UserBanRavloVO& ban)
{
    if (m_uid.isNull())
        setSender(ban.user_uid);
}

// A uid such as "!7" makes the user a bot, as does the configured bot's; for others the type stays
// as it was. The check for an empty uid keeps a nameless sender from equalling a bot id that is
// not configured.
void UserVO::setSender(const QString& uid)
{
    m_uid = uid;
    if (uid.startsWith('!') || (!uid.isEmpty() && uid == Config::BOT_USER_UID()))
        m_type = TYPE_BOT;
}

// Gives back one use and returns true if the record was cleared. With two uses the first call
// returns false and the second clears. With immediately set, the count is neither asked nor
// lowered.
bool UserVO::dispose(bool immediately)
{
    if (!immediately && --m_uses != 0)
        return false;
    clear();
    return true;
}

// Empties the record in place, so whoever still holds a pointer finds it marked as disposed and
// without texts.
void UserVO::clear()
{
    disposed = true;
    for (QString* text :
        {&m_hash, &m_uid, &m_login, &m_name, &m_type, &m_avatar, &m_gender, &m_country, &m_phone, &m_phoneName})
        *text = QString();
    m_created = unsetNumber;
    m_payRating = m_age = 0;
    m_newbie = m_missMV = {};
    clearGeneratedData();
    m_orbifyn = nullptr;
    m_company = nullptr;
    m_media = nullptr;
    m_paidPanProtection = nullptr;
    // The ban may hold this very record.
    if (const auto ban = std::exchange(m_banRavloVO, nullptr))
        ban->dispose();
}
