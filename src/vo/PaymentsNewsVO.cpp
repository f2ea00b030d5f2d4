#include "vo/PaymentsNewsVO.h"

#include "utils/Convert.h"

PaymentsNewsVO::PaymentsNewsVO(const QJsonValue& news)
    : m_id(Convert::toInt32(news["id"]))
    , m_header(Convert::toText(news["header"]))
    , m_body(Convert::toText(news["body"]))
    , m_type(Convert::toText(news["type"]))
{
}
