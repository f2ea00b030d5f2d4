#pragma once

#include "gui/list/renderers/UserListRenderer.h"

class UserBanRavloVO;

// A UserBanRavloVO: who is in jail, why, until when, and what it has cost; or a SectionTitle.
class ListBanUserRenderer : public UserListRenderer {
public:
    int getHeight(ListItem& item, int width) override;

protected:
    void fill(const ListItem& item) override;

private:
    void addSection(const QString& title);
    void addBan(const UserBanRavloVO& ban);
    // Gives the room that it takes.
    double addAtRight(const QString& text, double size, Rgb colour, double y);
};
