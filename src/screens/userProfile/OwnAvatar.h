#pragma once

#include "platform/Sprite.h"
#include "sys/auth/OwnProfile.h"
#include "sys/imageManager/ImageUse.h"

class ImagePreviewCrop;
class Picture;
class Preloader;

// The signed-in user's avatar with his marks. A tap replaces it by a picture of the gallery or the camera, of which he
// cuts out a square.
class OwnAvatar : public Sprite {
public:
    explicit OwnAvatar(int side)
        : m_side(side)
    {
    }

    // While he picks and cuts, the screen around takes no input.
    Callback<bool> onLock {};

    void update(); // after news of the profile
    void drawMarks(); // after they have changed
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void load();
    void onLoaded(const QString& url, ImageUse& image, bool success);
    void show(const std::shared_ptr<ImageBitmapData>& picture); // null: an empty face

    void onTap();
    void onSource(int index);
    void onPicked(
        bool success, const std::shared_ptr<ImageBitmapData>& picture, const QString& message, const QString& chatUID);
    void onCut(const std::shared_ptr<ImageBitmapData>& square);
    void cut(const std::shared_ptr<ImageBitmapData>& picture);
    void goOnCutting(); // after a call
    void onCutCancelled();
    void onChanged(const OwnProfile::ProfileChange& change);
    void setIsBusy(bool busy);

    int m_side;
    std::shared_ptr<Picture> m_face {};
    std::shared_ptr<Sprite> m_marks {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<ImagePreviewCrop> m_crop {};
    QString m_url {};
    bool m_isLoaded = false;
    bool m_isBusy = false; // from the choice of a source until the server has answered
    bool m_isDisposed = false;
    QString m_requestId {};
};
