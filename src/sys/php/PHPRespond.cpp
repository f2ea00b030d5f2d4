/*
 * Tells a failed connection from a server's error, and gets the request back out of the caller's
 * data.
 */
#include "sys/php/PHPRespond.h"

#include "sys/php/PHP.h"

bool PHPRespond::isUnreachable() const { return error && errorMsg == PHP::NETWORK_ERROR; }

// The cast yields null for missing data and for data of another type, and both give the shared
// empty request. A reference to a real one lives no longer than additionalData, so dispose() may
// end it.
const PHPRequest& PHPRespond::request() const
{
    static const auto* nothing = new PHPRequest;
    const auto* known = dynamic_cast<const PHPRequest*>(additionalData.get());
    return known ? *known : *nothing;
}
