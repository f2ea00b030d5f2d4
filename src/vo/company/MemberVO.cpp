/*
 * Fills a staff member from JSON and looks up the department and entry points only when somebody
 * asks. Both answers are then kept in the member, which saves searching the directory again for
 * each row that is drawn.
 */
#include "vo/company/MemberVO.h"

#include "sys/businessListManager/BusinessListManager.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/crypter/Crypter.h"
#include "utils/Convert.h"
#include "vo/users/AvatarUrls.h"

#include <QJsonArray>

#include <cmath>

namespace {
// Phones travel in base 62.
QString phoneOf(const QJsonValue& value)
{
    const QString numeral = Convert::toText(value);
    // An empty numeral counts as 0 and so ends as a null phone. NaN fails the comparison with 0,
    // and infinity is stopped by isfinite(), so only a finite positive number becomes text.
    const double number = numeral.isEmpty() ? 0 : Crypter::getNumberByBase(numeral);
    return number > 0 && std::isfinite(number) ? Convert::numberText(number) : QString();
}
}

void MemberVO::setData(const QJsonObject& data)
{
    memberID = Convert::toInt32(data["id"]);
    userUID = Convert::toText(data["uid"]);
    orbifynID = Convert::toUint32(data["orbifynid"]);
    phone = phoneOf(data["phone"]);
    companyPhone = Convert::toText(data["companyPhone"]);
    depID = Convert::toInt32(data["department_id"]);
    name = Convert::toText(data["name"]);
    orbifynName = Convert::toText(data["username"]);
    const QString address = Convert::toText(data["avatar"]);
    avatar = AvatarUrls::isNone(address) ? QString() : AvatarUrls::secured(address);
    // The points are appended below, so a second call would otherwise add to the old ones.
    points.clear();
    for (const auto& point : data["points"].toArray())
        points.push_back(Convert::toInt32(point));
    city = Convert::toText(data["city"]);
}

QString MemberVO::avatarURL() const
{
    // A null answer means that the stored address is used as it is.
    const QString ofNetwork = AvatarUrls::ofNetwork(avatar);
    return ofNetwork.isNull() ? avatar : ofNetwork;
}

std::shared_ptr<DepartmentVO> MemberVO::getDepartment()
{
    // A failed search is not remembered: while the directory is missing or lacks the department,
    // the result is null and the next call tries again.
    if (const auto directory = ContactsManager::companyMembers(); directory && !m_department)
        m_department = directory->getDepByID(depID);
    return m_department;
}

QString MemberVO::getEntryPointsShorts()
{
    // Null stands for "not asked yet"; an empty but non-null text is kept like any other answer.
    if (m_entryPointsShorts.isNull())
        m_entryPointsShorts = BusinessListManager::getNamesOfEntryPointsAsString(points);
    return m_entryPointsShorts;
}
