/*
 * Lists the answers to one question as chats, with a strip above them for a message when loading
 * fails or nothing has come. initScreen() shows the chats it was handed and subscribes to news;
 * load() asks AnswersManager again when the question changes or the connection is back, and
 * onAnswers() puts the result into the rows and the message. A tap on a row either starts a
 * complaint or leaves the dialog for the chat.
 */
#include "screens/dialogs/questions/ScreenQuestionsDialog.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/lightbox/UI.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListConversation.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "screens/dialogs/reportAndClose.h"
#include "screens/questions/QuestionTaps.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/php/PHPRespond.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/questionsManager/complainAbout.h"
#include "sys/theme/AppTheme.h"
#include "sys/ws/WS.h"
#include "type/HitZoneType.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <algorithm>

namespace {
bool isOnShow(const ChatVO& chat)
{
    // Being the current chat is not enough: the chat screen must also be the main screen.
    const auto current = ChatManager::getCurrentChat();
    return current && current->uid() == chat.uid() && MobileGui::mainScreenClass() == &Screens::ChatScreen;
}
}

ScreenQuestionsDialog::ScreenQuestionsDialog()
    : LoadingListDialog("ScreenQuestionsDialog")
{
}

void ScreenQuestionsDialog::createView()
{
    LoadingListDialog::createView();
    m_messagePicture = make<Picture>();
    topBox->addChild(m_messagePicture);
}

void ScreenQuestionsDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    LoadingListDialog::initScreen(data);
    // Shared state that stays true for as long as the dialog lives; dispose() has to clear it.
    QuestionsManager::answersDialogOpened = true;
    // Without this data m_questionUID stays empty, and onAnswers() then drops whatever arrives.
    if (const auto answers = dataAs<QuestionAnswersData>()) {
        m_questionUID = answers->questionUID;
        show(answers->chats);
    }
    hear<AnswersManager::S_ANSWERS_LOADED_FROM_PHP>(bind<&ScreenQuestionsDialog::onAnswers>(this));
    hear<QuestionsManager::S_QUESTION>(bind<&ScreenQuestionsDialog::onQuestion>(this));
    hear<ChatManager::S_CHAT_UPDATED>(bind<&ScreenQuestionsDialog::onChat>(this));
    // Answers may have come in while the connection was down, so they are asked for again.
    hear<WS::S_CONNECTED>(bind<&ScreenQuestionsDialog::load>(this));
}

void ScreenQuestionsDialog::show(const QJsonArray& chats)
{
    list->updateData(AnswersManager::chatsOf(chats), rendererOf<ListConversation>, {"avatarURL"});
}

void ScreenQuestionsDialog::setMessage(const QString& text)
{
    m_message = text;
    drawView();
}

int ScreenQuestionsDialog::drawHead(int y)
{
    // The picture is emptied first, so that a cleared message leaves nothing of the old one behind
    // and takes no height.
    UI::replaceBitmap(*m_messagePicture, nullptr);
    if (m_message.isEmpty())
        return 0;
    m_messagePicture->setBitmap(TextUtils::createTextFieldData({
        .text = m_message,
        .width = double(_width - 2 * Config::DOUBLE_MARGIN()),
        .fontSize = 0.26 * Config::FINGER_SIZE(),
        .wordWrap = true,
        .textColor = AppTheme::RED_MEDIUM,
        .isTransparent = true,
    }));
    // The height is known once the wrapped text has been rendered. A picture 50 high with a margin
    // of 10 makes a strip of 70, with the text 10 below its top.
    const int height = int(m_messagePicture->height()) + 2 * Config::MARGIN();
    topBox->graphics().fillRect(0, y, _width, height, AppTheme::GREY_LIGHT);
    m_messagePicture->setPosition(int((_width - m_messagePicture->width()) / 2), y + Config::MARGIN());
    return height;
}

// --- News ---

void ScreenQuestionsDialog::onAnswers(const PHPRespond& respond)
{
    // The signal is not bound to one question; the quid of the request tells whose answers these
    // are.
    if (_isDisposed || m_questionUID.isEmpty() || respond.request().quid != m_questionUID)
        return;
    endLoading();
    // After an error the old rows stay, with the message above them.
    if (respond.error)
        return setMessage(Lang::errorAnswersLoading);
    // A reply without a data object also keeps the rows, but clears the message. An object with an
    // empty list empties the rows and says so.
    if (!respond.data.isObject()) // as known
        return setMessage({});
    const QJsonArray answers = Convert::toList(respond.data["answers"]);
    show(answers);
    setMessage(answers.isEmpty() ? QString(Lang::answerAreEmpty) : QString());
}

void ScreenQuestionsDialog::onQuestion(const std::shared_ptr<QuestionVO>& question)
{
    if (question && question->uid() == m_questionUID)
        load();
}

void ScreenQuestionsDialog::load()
{
    // Started before the request, so that an answer within the call finds a loading state to end.
    startLoading();
    AnswersManager::loadAnswersFromPHP(m_questionUID);
}

void ScreenQuestionsDialog::onChat(const std::shared_ptr<ChatVO>& chat)
{
    // The comparison is by pointer: a row is refreshed when it holds this very ChatVO, not another
    // one with the same uid.
    if (std::ranges::count(list->data(), std::shared_ptr<Object>(chat)) > 0)
        list->updateItem(chat);
}

// --- Taps ---

void ScreenQuestionsDialog::onItemTap(const std::shared_ptr<Object>& row)
{
    const auto chat = std::dynamic_pointer_cast<ChatVO>(row);
    // The position is needed as an index for tappedZone(), so the third row gives 2. A row that
    // has left the list meanwhile is ignored.
    const auto place = std::ranges::find(list->data(), row);
    if (_isDisposed || !chat || place == list->data().end())
        return;
    // This zone of the row complains about the answer and leaves the dialog open; the rest of the
    // row opens the chat.
    if (list->tappedZone(int(place - list->data().begin())) == HitZoneType::DELETE) {
        if (const auto question = QuestionsManager::getQuestionByUID(chat->questionID()))
            complainAbout(*question, *chat, "Stop");
    } else if (!isOnShow(*chat)) {
        // Not reached for the chat already on screen, where a tap leaves the dialog as it is.
        reportAndClose(*this, [&chat] { QuestionTaps::onChat(chat, {}, Screens::RootScreen); });
    }
}

void ScreenQuestionsDialog::dispose()
{
    if (_isDisposed)
        return;
    // Cleared after the check above, so that a repeated dispose() cannot reset the flag under a
    // newer dialog.
    QuestionsManager::answersDialogOpened = false;
    LoadingListDialog::dispose();
    UI::destroy(m_messagePicture);
}
