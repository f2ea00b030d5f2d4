/*
 * Reads a company from JSON and offers its entry points as choices for a picker.
 */
#include "vo/company/CompanyVO.h"

#include "sys/auth/Auth.h"
#include "utils/Convert.h"

#include <QJsonArray>

CompanyVO::CompanyVO(const QJsonObject& data)
    : uid(Convert::toText(data["uid"]))
    , role(Convert::toText(data["role"]))
    , title(Convert::toText(data["title"]))
    , shortName(Convert::toText(data["short"]))
    , securityKey(Convert::toText(data["securityKey"]))
{
    // The others keep the order of the JSON; `me` stays null when the signed-in user is not among
    // them.
    for (const auto& row : data["m"].toArray()) {
        const auto member = make<MemberVO>(row.toObject());
        if (member->userUID == Auth::uid())
            me = member;
        else
            members.push_back(member);
    }
    for (const auto& row : data["dep"].toArray())
        departments.push_back(make<DepartmentVO>(row.toObject()));
    for (const auto& row : data["ep"].toArray())
        entryPoints.push_back(make<EntryPointVO>(row.toObject()));
}

std::vector<std::shared_ptr<EntryPointVO>> CompanyVO::getEntryPoints() const
{
    // The list is never empty: the first choice is a fresh entry with the id -1. Of three entry
    // points with one hidden, three choices come back.
    std::vector choices {make<EntryPointVO>()};
    for (const auto& entryPoint : entryPoints)
        if (entryPoint->visibility)
            choices.push_back(entryPoint);
    return choices;
}
