/*
 * Reads a department from JSON and finds one by its id in a list.
 */
#include "vo/company/DepartmentVO.h"

#include "utils/Convert.h"

DepartmentVO::DepartmentVO(const QJsonObject& data)
    : title(Convert::toText(data["title"]))
    , shortName(Convert::toText(data["short"]))
    , id(Convert::toInt32(data["id"]))
    , me(Convert::truthy(data["me"]))
{
}

std::shared_ptr<DepartmentVO> DepartmentVO::byId(
    const std::vector<std::shared_ptr<DepartmentVO>>& departments, qint32 id)
{
    // The list is searched from the front, so of several with the same id the first wins.
    for (const auto& department : departments)
        if (department->id == id)
            return department;
    return nullptr;
}
