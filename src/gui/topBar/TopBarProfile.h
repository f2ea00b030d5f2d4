#pragma once

#include "gui/topBar/TopBarWithUserStatus.h"

class TopBarProfile : public TopBarWithUserStatus {
public:
    // Before drawView().
    void setStatusUserUID(const QString& uid) { statusUserUID = uid; }
};
