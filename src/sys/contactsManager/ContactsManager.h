#pragma once

#include "vo/company/CompanyMemberVO.h"

class ContactsManager {
public:
    static std::shared_ptr<CompanyMemberVO> companyMembers(); // null = no directory
};
