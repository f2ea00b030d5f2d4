#pragma once

#include "HttpRequest.h"

// The signature that every payments request carries.
class Signature {
public:
    static QString of(const HttpRequest& request, const QString& address, const HttpRequest::Fields& fields,
        const QString& clientSecret);
};
