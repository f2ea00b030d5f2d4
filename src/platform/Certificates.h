#pragma once

#include <QSslConfiguration>

// Whom secure connections trust: the system's authorities and those in the file of the setting CA_FILE.
class Certificates {
public:
    static QSslConfiguration trusted();
};
