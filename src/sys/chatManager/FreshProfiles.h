#pragma once

// People whom the user sees in his lists may have taken a new name or picture while the app was away: it asks again.
class FreshProfiles {
public:
    static void init();
};
