#pragma once

#include "gui/topBar/TopBarWithUserStatus.h"

// The bar above somebody's profile.
class TopBarProfile : public TopBarWithUserStatus {
public:
    // Before drawView().
    void setStatusUserUID(const QString& uid) { statusUserUID = uid; }
};
