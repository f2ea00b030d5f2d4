/*
 * Holds a company's departments and staff as shared objects, with the signed-in user kept apart
 * from the others.
 */
#pragma once

#include "vo/company/DepartmentVO.h"
#include "vo/company/MemberVO.h"

// The directory of a company's staff.
class CompanyMemberVO : public Object {
public:
    // An empty directory: no departments, no members and a null `me`.
    CompanyMemberVO() = default;
    explicit CompanyMemberVO(const QJsonObject& data);

    QString uid {};
    QString title {};
    QString shortName {};
    std::vector<std::shared_ptr<DepartmentVO>> dep {};
    std::shared_ptr<MemberVO> me {};

    // By name, without the signed-in user.
    const std::vector<std::shared_ptr<MemberVO>>& members() const { return m_members; }
    // Null when the directory has no such department.
    std::shared_ptr<DepartmentVO> getDepByID(qint32 id) const { return DepartmentVO::byId(dep, id); }

private:
    std::vector<std::shared_ptr<MemberVO>> m_members {};
};
