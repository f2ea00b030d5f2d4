/*
 * Builds the TLS configuration from the system's default and an extra file, and keeps it until the
 * setting names another file.
 */
#include "platform/Certificates.h"

#include "platform/Settings.h"

#include <QSslCertificate>

QSslConfiguration Certificates::trusted()
{
    struct Trust {
        QString file {};
        QSslConfiguration configuration = QSslConfiguration::defaultConfiguration();
    };
    static auto* trust = new Trust;

    const QString file = Settings::text("CA_FILE");
    if (file != trust->file) {
        trust->file = file;
        // Starts from the default again, so that authorities of the former file don't stay.
        trust->configuration = QSslConfiguration::defaultConfiguration();
        trust->configuration.addCaCertificates(QSslCertificate::fromPath(file));
    }
    return trust->configuration;
}
