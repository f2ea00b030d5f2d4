#pragma once

#include <QString>

// The trading community's own app, beside this one on the phone.
class CommunityApp {
public:
    // False when it is missing: then its pages open in the browser.
    static bool openProfile(const QString& nickname);
    // Also false for links that lead elsewhere.
    static bool openPage(const QString& url);
};
