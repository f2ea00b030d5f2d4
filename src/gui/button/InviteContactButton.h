#pragma once

#include "gui/button/DrawnButton.h"

// A green pill that invites somebody from the phone book. Nothing is drawn before draw().
class InviteContactButton : public DrawnButton {
public:
    // An empty text is "Invite!".
    explicit InviteContactButton(const Callback<QString>& callback, const QString& text = {});

    // What it shows, also for rows, which have no buttons; grey, without the icon, once the invitation has gone.
    static std::shared_ptr<Sprite> drawPill(const QString& text, bool isInvited = false);

    void draw();
    void setValue(const QString& text = {}); // and draws; null = "Invite"
    int getWidth() const { return int(width()); }
    static int getHeight();

private:
    QString m_text;
};
