#pragma once

#include "platform/Callback.h"

#include <QJsonObject>
#include <QStringList>

// Fetches the texts of one language: one file after the other. One of the two answers comes, once.
class SimpleDataLoader : public Object {
public:
    SimpleDataLoader(const QString& language, Answer<QJsonObject> onLoaded, Answer<> onError);
    // Neither will come.
    void disable();

protected:
    void construct() override { loadNext(); }

private:
    void loadNext();
    void onPart(const QString& part, const QJsonValue& texts);

    QString m_language;
    Answer<QJsonObject> m_onLoaded;
    Answer<> m_onError;
    QStringList m_parts {"mobile", "common", "payments", "refCodes"};
    QJsonObject m_pack {};
    quint64 m_request = 0;
};
