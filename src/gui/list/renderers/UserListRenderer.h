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
        IconId icon = IconId::None; // instead of his picture, or the first letter of his name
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

    void fill(const ListItem& item) override;
    void addPerson(const Person& person);
    void addAvatar(const Person& person);
    std::shared_ptr<TextField> addName(const Person& person);
    static double textColumn(const Person& person); // its x

    void addSectionTitle(const QString& title);
    static int sectionHeight();
    // Over the row's height.
    void addZone(const QString& type, double x, double width);

private:
    std::shared_ptr<ImageBitmapData> m_picture {}; // of the row that is being drawn
    std::vector<HitZoneData> m_zones {};
};
