#pragma once

#include <QSslConfiguration>
#include <QString>

// The certificate of localhost, signed by an authority that is made for it and then thrown away.
class Certificate {
public:
    // Makes ca.pem, server.pem and server.key where they are missing or too old.
    static QSslConfiguration in(const QString& folder, const QString& purpose);
};
