#pragma once

#include <QString>
#include <vector>

struct ApplicationErrorData {
    QString details {};
    QString stack {};
};

// Collects what should not occur but lets the code carry on. A debugging build stops there instead.
class ApplicationErrors {
public:
    static void add(const QString& details = {});
    static const std::vector<ApplicationErrorData>& collected();
};
