#pragma once

#include <QString>

// As this app knows him; `otherwise` for who is not known or bears no name.
QString nameOfUser(const QString& uid, const QString& otherwise);
