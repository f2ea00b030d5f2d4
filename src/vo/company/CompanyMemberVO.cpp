/*
 * Reads a company's directory from JSON: its names, its departments and its staff.
 */
#include "vo/company/CompanyMemberVO.h"

#include "sys/auth/Auth.h"
#include "utils/ArrayUtils.h"
#include "utils/Convert.h"

#include <QJsonArray>

CompanyMemberVO::CompanyMemberVO(const QJsonObject& data)
{
    const QJsonObject info = data["info"].toObject();
    uid = Convert::toText(info["uid"]);
    title = Convert::toText(info["title"]);
    shortName = Convert::toText(info["short"]);
    for (const auto& row : data["dep"].toArray())
        dep.push_back(make<DepartmentVO>(row.toObject()));

    QList<std::shared_ptr<MemberVO>> everybody;
    for (const auto& row : data["members"].toArray())
        everybody += make<MemberVO>(row.toObject());
    // Sorting comes before the split, so the members stay in order without the signed-in user.
    // When no row has that user's uid, `me` stays null.
    for (const auto& member : ArrayUtils::sortArray(everybody, &MemberVO::name)) {
        if (member->userUID == Auth::uid())
            me = member;
        else
            m_members.push_back(member);
    }
}
