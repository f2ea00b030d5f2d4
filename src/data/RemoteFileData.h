#pragma once

#include "platform/Object.h"

#include <QString>

// A file that lies on the server.
class RemoteFileData : public Object {
public:
    QString id {}; // empty until it is uploaded
};
