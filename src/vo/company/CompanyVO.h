#pragma once

#include "vo/company/DepartmentVO.h"
#include "vo/company/EntryPointVO.h"
#include "vo/company/MemberVO.h"

// The company that the signed-in user works for.
class CompanyVO : public Object {
public:
    explicit CompanyVO(const QJsonObject& data);

    QString uid;
    QString role; // of the signed-in user
    QString title;
    QString shortName;
    QString securityKey; // its first 32 characters decipher the company's notices
    std::vector<std::shared_ptr<MemberVO>> members {}; // without the signed-in user
    std::shared_ptr<MemberVO> me {};
    std::vector<std::shared_ptr<DepartmentVO>> departments {};
    std::vector<std::shared_ptr<EntryPointVO>> entryPoints {};

    // The visible ones, behind an empty first choice.
    std::vector<std::shared_ptr<EntryPointVO>> getEntryPoints() const;
    std::shared_ptr<DepartmentVO> getDepByID(qint32 id) const { return DepartmentVO::byId(departments, id); }
};
