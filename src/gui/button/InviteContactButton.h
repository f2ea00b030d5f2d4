#pragma once

#include "gui/button/DrawnButton.h"

// A green pill that invites somebody from the phone book. Nothing is drawn before draw().
class InviteContactButton : public DrawnButton {
public:
    // An empty text is "Invite!".
    explicit InviteContactButton(const Callback<QString>& callback, const QString& text = {});

    void draw();
    void setValue(const QString& text = {}); // and draws; null = "Invite"
    int getWidth() const { return int(width()); }
    int getHeight() const;

private:
    QString m_text;
};
