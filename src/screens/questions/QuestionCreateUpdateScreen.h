#pragma once

#include "screens/base/BaseScreen.h"
#include "screens/chatInput/IChatInput.h"

class BubbleButton;
class ChatMessageVO;
class ConnectionIndicator;
class List;
class Preloader;
class QuestionVO;
class TopBarScreen;

// Where the user writes a question, as if in a chat: what belongs to it stands above in rows to tap on. Once it is
// published it can be changed until somebody answers.
class QuestionCreateUpdateScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void startRenderingBitmap() override;
    void onBack() override;
    void clearView() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    void followQuestion(bool on);
    void layOut();
    void fill();
    void redraw(int row);

    // Publishing
    bool onSend(const IChatInput::Message& message);
    void onPublished();
    void onFailed();
    void putBack();
    int widthOfAnswers() const;
    void onChanged(const std::shared_ptr<QuestionVO>& question);
    void showAnswers();
    void followAnswers();
    void updateTrash(const QuestionVO& question);
    void onTrash();

    // Rows
    void onItemTap(const std::shared_ptr<Object>& record, int index);
    void onSettingTap(const QString& method);
    bool maySet() const;
    void chooseType();
    void onType(int index);
    void onSecretMode(bool secret);
    void onTips();

    // Tips are for those who can pay them
    void showWait(bool on);
    void askForTips();
    void onAccountChecked();
    void onConnection();

    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<List> m_list {};
    std::shared_ptr<IChatInput> m_input {};
    std::shared_ptr<BubbleButton> m_answers {}; // from the first answer on
    std::shared_ptr<ConnectionIndicator> m_offline {};
    std::shared_ptr<Preloader> m_preloader {}; // while a question is sent, or the payments are asked for his account
    bool m_hasTrash = false;
    bool m_isGivenUp = false; // the user leaves it himself
};
