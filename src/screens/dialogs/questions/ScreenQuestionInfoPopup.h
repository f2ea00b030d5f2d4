#pragma once

#include "screens/dialogs/newDialogs/DialogBaseScreen.h"
#include "sys/imageManager/ImageUse.h"
#include "vo/users/UserUse.h"

class LinkButton;
class Picture;
class RoundedButton;

// The other party of a question's chat, and what can be done about him. Shown with a RecordDialogData about a UserVO;
// answers with a QuestionChatActionType.
class ScreenQuestionInfoPopup : public DialogBaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    int calculateBGHeight() const override;
    int getMaxContentHeight() const override;

private:
    using Button = std::shared_ptr<RoundedButton>;

    void addButtons();
    Button addButton(const QString& label, Rgb colour, Rgb shadow, int choice);
    void drawAvatar(const std::shared_ptr<ImageBitmapData>& picture);
    void onPicture(const QString& url, ImageUse& image, bool success);
    void drawTexts(int width);
    void drawButtons(int y);
    int fitButtons();
    void report(int choice);
    void onAvatarTap();
    void showStatistics();

    UserUse m_user {};
    bool m_isSecret = false;
    QString m_url {}; // of the picture that is awaited
    ImageUse m_picture {};
    std::shared_ptr<Sprite> m_avatar {};
    std::shared_ptr<Picture> m_name {};
    std::shared_ptr<Picture> m_since {};
    std::shared_ptr<LinkButton> m_statistics {}; // null for who is in secret
    std::vector<Button> m_buttons {}; // one below the other
    Button m_rules {}; // these two side by side
    Button m_tips {};
};
