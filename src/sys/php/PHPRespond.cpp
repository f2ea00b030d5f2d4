#include "sys/php/PHPRespond.h"

const PHPRequest& PHPRespond::request() const
{
    static const auto* nothing = new PHPRequest;
    const auto* known = dynamic_cast<const PHPRequest*>(additionalData.get());
    return known ? *known : *nothing;
}
