#pragma once

#include "platform/Object.h"

#include <QJsonValue>

// A notice of the payments server: to be read, or to be accepted before the payments go on.
class PaymentsNewsVO : public Object {
public:
    explicit PaymentsNewsVO(const QJsonValue& news);

    qint32 id() const { return m_id; }
    bool isRequiredConfirmation() const { return m_type == QLatin1String("Confirmation required"); }
    QString htmlString() const { return "<h1>" + m_header + "</h1><hr>" + m_body; }

private:
    qint32 m_id;
    QString m_header;
    QString m_body; // HTML
    QString m_type;
};
