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
    struct Avatar {
        std::shared_ptr<ImageBitmapData> picture {}; // else the first letter of the name
        QString name {};
        IconId icon = IconId::None; // instead of both
    };
    struct Person {
        Avatar avatar {};
        std::shared_ptr<UserVO> user {}; // whose marks and presence show; null for none
        QString title {};
        QString line {}; // empty: the title stands in the middle
        Rgb titleColour = AppTheme::GREY_DARK;
        Rgb lineColour = AppTheme::GREY_MEDIUM;
        QString searched {}; // marked in the title
        double left = Config::DOUBLE_MARGIN(); // of the avatar
        double right = Config::DOUBLE_MARGIN(); // what stays free beside the texts
    };

    void fill(const ListItem& item, int height, int width) override;
    // Null leaves the row empty.
    virtual std::optional<Person> personOf(const ListItem& item) const;
    // What stands beside the person.
    virtual void decorate(const ListItem&, int, int) { }

    void addPerson(const Person& person, int height, int width);
    void addAvatar(const Person& person, int height);
    void addSectionTitle(const QString& title, int height, int width);
    // Over the row's height. Given while the row is drawn.
    void addZone(const QString& type, double x, double width, int height);
    static double textColumn(const Person& person); // its x
    static int sectionHeight();

private:
    void addPresence(const QString& uid, QPointF centre);
    void addBadges(const UserVO& user, QPointF corner);

    std::vector<HitZoneData> m_zones {};
};
