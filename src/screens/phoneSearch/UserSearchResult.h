#pragma once

#include "platform/Sprite.h"
#include "sys/imageManager/ImageUse.h"

class ContactVO;
class IconButton;
class Picture;

// The card of somebody found by his phone number. Who has no name can be given one, for this card and for what the
// user saves of it.
class UserSearchResult : public Sprite {
public:
    void draw(const std::shared_ptr<ContactVO>& contact, int width, int height);
    const std::shared_ptr<ContactVO>& getData() const { return m_contact; }
    // As the card shows it; "" for nobody's.
    QString shownName() const;
    void giveName(const QString& uid, const QString& name);
    void clean();

    // A press on it is enough.
    Callback<> tap {};
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void redraw();
    void drawAvatar();
    void drawTexts();
    void onAvatar(const QString& url, ImageUse& image, bool success);
    void onPress() { tap(); }
    void editName();
    void onNamed(const QString& uid, int button, const QString& name);

    std::shared_ptr<ContactVO> m_contact {};
    QString m_givenName {}; // by the user
    QString m_namedUid {}; // to whom
    int m_width = 0;
    int m_height = 0;
    std::shared_ptr<Sprite> m_person {}; // what can be pressed
    std::shared_ptr<Sprite> m_avatar {};
    std::shared_ptr<Picture> m_title {};
    std::shared_ptr<Picture> m_subtitle {};
    std::shared_ptr<Picture> m_mark {};
    std::shared_ptr<IconButton> m_pencil {};
    QString m_url {};
    ImageUse m_image {};
};
