#pragma once

#include "data/HitZoneData.h"
#include "gui/list/renderers/TextRow.h"
#include "vo/users/UserVO.h"

class ImageBitmapData;

// A person: the avatar with what marks him and whether he is online, his name, and a line below it. Rows of chats,
// members and calls fill the same parts.
class UserListRenderer : public TextRow {
public:
    int getHeight(ListItem& item, int width) override;
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight = false) override;

protected:
    struct Person {
        std::shared_ptr<ImageBitmapData> picture {}; // else the first letter of the name
        IconId icon = IconId::None; // instead of both
        std::shared_ptr<UserVO> user {}; // whose marks and presence show; null for none
        QString name {};
        QString line {}; // empty: the name stands in the middle
        Rgb nameColour = AppTheme::GREY_DARK;
        Rgb lineColour = AppTheme::GREY_MEDIUM;
        QString searched {}; // marked in the name
        double left = Config::DOUBLE_MARGIN(); // of the avatar
        double right = Config::DOUBLE_MARGIN(); // what stays free beside the texts
    };
    // The user as everybody sees him.
    static Person personOf(const std::shared_ptr<UserVO>& user);

    void fill(const ListItem& item, int height, int width) override;
    void addPerson(const Person& person, int height, int width);
    void addAvatar(const Person& person, int height);
    std::shared_ptr<TextField> addName(const Person& person, int height, int width);
    static void stack(Node& upper, Node& lower, int height);
    static double textColumn(const Person& person); // its x

    void addSectionTitle(const QString& title, int height, int width);
    static int sectionHeight();
    // At the right end. Gives its width.
    double addPill(const QString& text, Rgb colour, Rgb textColour, int height, int width);
    // Over the row's height.
    void addZone(const QString& type, double x, double width, int height);

private:
    void addMarks(const UserVO& user, QPointF corner);
    void addPresence(const QString& uid, QPointF centre);

    std::vector<HitZoneData> m_zones {};
};
