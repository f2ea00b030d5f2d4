#pragma once

#include "platform/Sprite.h"
#include "sys/imageManager/ImageUse.h"
#include "vo/users/UserUse.h"

class OrbifynImagesListContentProvider;
class Picture;
class Preloader;

// The large avatar of somebody else's profile, with his marks and the number of his community photos. A tap shows his
// pictures in the viewer.
class ProfileAvatar : public Sprite {
public:
    ProfileAvatar(const std::shared_ptr<UserVO>& user, int radius);

    void loadLarge();
    void update(); // after news of the profile
    QString largeUrl() const;
    void drawMarks(); // after they have changed
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void draw(const std::shared_ptr<ImageBitmapData>& picture);
    void onLoaded(const QString& url, ImageUse& image, bool success);
    void showPreloader();
    void hidePreloader();
    void askForPhotos();
    void onPhotos();
    void forgetPhotos();
    void onTap();

    UserUse m_user;
    int m_radius;
    QString m_url {}; // of what is drawn, or being loaded
    bool m_hasPicture = false;
    std::shared_ptr<Picture> m_face {};
    std::shared_ptr<Sprite> m_marks {};
    std::shared_ptr<Preloader> m_preloader {};
    std::shared_ptr<OrbifynImagesListContentProvider> m_photos {}; // until it has answered
    bool m_isDisposed = false;
};
