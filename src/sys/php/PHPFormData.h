#pragma once

#include "platform/Callback.h"
#include "sys/php/PHPRespond.h"

// The body of one upload: text fields, then a file.
class PHPFormData {
public:
    // One for the whole run.
    static QByteArray getBoundary();

    void addParam(const QByteArray& name, const QString& value);
    void addFile(const QByteArray& name, const QString& fileName, const QByteArray& bytes);

    // The body ends with it.
    void send(const QString& endpoint, const Answer<PHPRespond>& callBack);

private:
    QByteArray m_body {};
};
