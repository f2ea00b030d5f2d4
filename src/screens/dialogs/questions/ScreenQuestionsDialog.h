#pragma once

#include "screens/dialogs/questions/LoadingListDialog.h"

class ChatVO;
class Picture;
class QuestionVO;
struct PHPRespond;

// The answers to the user's own question, each of them a chat that he opens or stops. Shown with a QuestionAnswersData.
class ScreenQuestionsDialog : public LoadingListDialog {
public:
    ScreenQuestionsDialog();
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void dispose() override;

protected:
    void createView() override;
    int drawHead(int y) override;
    void onItemTap(const std::shared_ptr<Object>& row) override;

private:
    void show(const QJsonArray& chats);
    void setMessage(const QString& text);
    void onAnswers(const PHPRespond& respond);
    void onQuestion(const std::shared_ptr<QuestionVO>& question);
    void load();
    void onChat(const std::shared_ptr<ChatVO>& chat);

    QString m_questionUID {};
    QString m_message {}; // why there are no rows, or old ones
    std::shared_ptr<Picture> m_messagePicture {};
};
