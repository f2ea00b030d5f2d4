#pragma once

#include "platform/Sprite.h"
#include "sys/imageManager/ImageUse.h"

class BitmapButton;
class ChatVO;
class Preloader;
class SelectImageAction;

// A group's picture at the top of its settings. A tap lets any member change it.
class GroupAvatar : public Sprite {
public:
    // `onResized`: the picture has come, and has another height.
    GroupAvatar(const std::shared_ptr<ChatVO>& chat, const Callback<>& onResized)
        : m_chat(chat)
        , m_onResized(onResized)
    {
    }

    void layOut(QSize page);
    double height() const override;
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void update();
    void showSpinner();
    void hideSpinner();
    void draw();
    void onLoaded(const QString& url, ImageUse& picture, bool success);
    void onTap();
    void onPicked(const std::shared_ptr<Object>& picture);
    void onNotPicked(const std::shared_ptr<Object>& reason);
    void onChanged(bool success, const QString& chatUID);

    std::shared_ptr<ChatVO> m_chat;
    Callback<> m_onResized;
    std::shared_ptr<BitmapButton> m_button {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<SelectImageAction> m_choice {};
    QSize m_page {};
    QString m_wanted {}; // address
    QString m_shown {}; // null until a picture has come
    ImageUse m_picture {};
    bool m_isUploading = false;
    bool m_isLoading = false; // until the first answer
};
