#pragma once

#include "vo/company/CompanyVO.h"

// The company of a user who is one of its staff.
class BusinessListManager {
public:
    static void init();
    static std::shared_ptr<CompanyVO> company(); // null for everybody else
    // "MAIN, PAYMENTS"; null without a company.
    static QString getNamesOfEntryPointsAsString(const std::vector<int>& ids);
};
