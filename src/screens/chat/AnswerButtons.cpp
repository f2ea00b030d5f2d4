/*
 * Shows the band of buttons to the owner of a question and carries out their taps. update()
 * decides from the current chat what is shown, then asks the host to lay out; place() fits the
 * buttons to the width and gives the height taken, 0 when there is nothing to show. The buttons
 * are made once, at the first update() that finds an own question, so the pointers are null until
 * then. m_isAsking hides them while a tap on the first button awaits its answer.
 */
#include "screens/chat/AnswerButtons.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/GiftData.h"
#include "gui/chat/BubbleButton.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Picture.h"
#include "screens/chat/ChatBackground.h"
#include "screens/chat/IChatHost.h"
#include "sys/Gifts.h"
#include "sys/assets/makeIcon.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/questionsManager/OpenAnswers.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/questionsManager/complainAbout.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/UsersManager.h"
#include "type/ChatRoomType.h"
#include "type/GiftType.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/ChatScreenData.h"

namespace {
constexpr Rgb outline = 0x0051CA; // of the bubbles beside the basket
constexpr double pressedScale = 0.9;
constexpr double widest = 0.4; // of the screen

// Null in the chats of others' questions.
std::shared_ptr<QuestionVO> ownQuestion(const ChatVO& chat)
{
    const auto question = chat.type() == ChatRoomType::QUESTION ? chat.getQuestion() : nullptr;
    return question && question->isMine() ? question : nullptr;
}

// "+2 answers"; empty when there is no other one.
QString otherAnswers(const ChatVO& chat, const QuestionVO& question)
{
    // The open chat is not one of the others: 3 answers with this one counted give 2.
    const int count = question.answersCount() - (OpenAnswers::counts(chat) ? 1 : 0);
    return count > 0 ? LangManager::moreAnswers(count) : QString();
}

std::shared_ptr<ImageBitmapData> basketFace(double height)
{
    const int width = Config::FINGER_SIZE();
    const auto face = make<Sprite>();
    face->graphics().lineStyle(1, outline);
    face->graphics().beginFill(AppTheme::WHITE);
    // Set in by 1 on each side, so that the outline isn't cut off at the edge of the snapshot.
    face->graphics().drawRoundRect(1, 1, width - 2, height - 2, Config::FINGER_SIZE_DOT_25());
    face->graphics().endFill();
    const int side = Config::FINGER_SIZE_DOT_5();
    const auto icon = make<Picture>(makeIcon(IconId::TrashIcon, side, side, outline));
    icon->setPosition(int((width - icon->width()) / 2), int((height - icon->height()) / 2));
    face->addChild(icon);
    return UI::getSnapshot(face, "basket_button");
}
}

void AnswerButtons::update()
{
    const auto chat = ChatManager::getCurrentChat();
    const auto question = chat ? ownQuestion(*chat) : nullptr;
    if (!question)
        return;
    // Whether there is a basket is settled here once; a later change of the complaint status
    // doesn't add or remove it.
    if (!m_satisfied)
        create(chat->complainStatus().isEmpty());
    const bool isAccepting = m_isAsking || QuestionsManager::isAccepting(question->uid());
    show(m_satisfied, !isAccepting && OpenAnswers::mayAccept(*chat));
    // The basket follows the first button, and show() passes over a basket that was not made.
    show(m_basket, m_satisfied->getIsShown());
    // Once the question is resolved and nothing is being accepted, the button for the other
    // answers stays as it was.
    if (isAccepting || question->status() != "resolved")
        updateOtherAnswers(isAccepting ? QString() : otherAnswers(*chat, *question));
    // The band may have gained or lost its height.
    m_host.layOut();
}

void AnswerButtons::updateOtherAnswers(const QString& text)
{
    // The exchange stores the new text and gives the old one, so an unchanged text isn't set
    // again. An empty text stops before it, and m_answersText keeps the last one for fitTo().
    if (!text.isEmpty() && text != std::exchange(m_answersText, text))
        m_otherAnswers->setLine(text, otherAnswersWidth());
    show(m_otherAnswers, !text.isEmpty());
}

void AnswerButtons::create(bool hasBasket)
{
    m_satisfied = make<BubbleButton>();
    m_satisfied->setDownScale(pressedScale);
    m_satisfied->setText(Lang::questionSatisfied, satisfiedWidth());
    m_satisfied->tapCallback = bind<&AnswerButtons::onSatisfied>(this);
    if (hasBasket) {
        m_basket = make<BitmapButton>();
        m_basket->setDownScale(pressedScale);
        // As high as the first button, which therefore needs its text before this.
        m_basket->setBitmapData(basketFace(m_satisfied->height()), true);
        m_basket->tapCallback = bind<&AnswerButtons::onBasket>(this);
    }
    m_otherAnswers = make<BubbleButton>();
    m_otherAnswers->setDownScale(pressedScale);
    m_otherAnswers->setParams({.textColor = AppTheme::WHITE,
        .bgColor = AppTheme::RED_MEDIUM,
        .borderColor = AppTheme::RED_MEDIUM,
        .textAlign = Align::Center});
    m_otherAnswers->tapCallback = bind<&AnswerButtons::onOtherAnswers>(this);
    for (const auto& button : buttons()) {
        button->hide();
        addChild(button);
    }
}

std::vector<std::shared_ptr<BitmapButton>> AnswerButtons::buttons() const
{
    // Those not made are left out, so callers needn't check for null.
    std::vector<std::shared_ptr<BitmapButton>> all {m_satisfied, m_basket, m_otherAnswers};
    std::erase(all, nullptr);
    return all;
}

void AnswerButtons::show(const std::shared_ptr<BitmapButton>& button, bool shown)
{
    // A button that keeps its state is left alone, its activity included.
    if (!button || button->getIsShown() == shown)
        return;
    if (shown)
        button->show();
    else
        button->hide();
    // A button that appears while the host is inactive stays inactive until activate().
    setActive(shown && m_host.isActive(), button);
}

// With a width of 1000 and a margin of 20 this gives 400 - 40 = 360, and otherAnswersWidth() gives
// 380.
int AnswerButtons::satisfiedWidth() const { return int(widest * m_width - 2 * Config::MARGIN()); }

int AnswerButtons::otherAnswersWidth() const { return int(widest * m_width - Config::MARGIN()); }

void AnswerButtons::fitTo(int width)
{
    // The width is stored even before there are buttons, so that create() can use it.
    if (std::exchange(m_width, width) == width || !m_satisfied)
        return;
    // The text may break differently at the new width and change the height, so the basket's face
    // is drawn anew after it.
    m_satisfied->fitTo(satisfiedWidth());
    if (m_basket)
        m_basket->setBitmapData(basketFace(m_satisfied->height()), true);
    if (!m_answersText.isEmpty())
        m_otherAnswers->fitTo(otherAnswersWidth());
}

int AnswerButtons::place(int bottom, int width)
{
    fitTo(width);
    graphics().clear();
    const int margin = Config::MARGIN();
    int height = 0;
    // The basket needs no turn here: it is shown with the first button and has its height.
    for (const auto& button : {m_satisfied, m_otherAnswers})
        if (button && button->getIsShown())
            height = std::max(height, int(button->height()) + 2 * margin);
    // The old background is cleared by now, so an empty band leaves nothing behind.
    if (height == 0)
        return 0;
    setY(bottom - height);
    graphics().fillRect(0, 0, width, height, ChatBackground::PLAIN);
    const auto middle = [height](const BitmapButton& button) { return int((height - button.height()) / 2); };
    // Hidden buttons are placed as well. Past the check above the first button and the one for
    // other answers exist, since create() makes them together.
    m_satisfied->setPosition(margin, middle(*m_satisfied));
    // With a width of 1000, a margin of 20 and a first button 360 wide, that one covers 20 to 380
    // and the basket starts at 400.
    if (m_basket)
        m_basket->setPosition(2 * margin + m_satisfied->width(), middle(*m_basket));
    m_otherAnswers->setPosition(width - margin - m_otherAnswers->width(), middle(*m_otherAnswers));
    return height;
}

// --- Taps ---

void AnswerButtons::onSatisfied()
{
    const auto chat = ChatManager::getCurrentChat();
    const auto question = chat ? ownQuestion(*chat) : nullptr;
    // The exchange comes last, so the flag is set only when the request really starts; a second
    // tap finds it set and stops.
    if (!question || question->busy || std::exchange(m_isAsking, true))
        return;
    // Hides the buttons while the request runs.
    update();
    const Callback<> onAsked = bind<&AnswerButtons::onAsked>(this);
    // The callback keeps the chat and question of the tap, as another chat may be open by the time
    // it runs. A paid question is accepted even then; a reward is started only if its chat is
    // still the current one.
    OpenAnswers::ask(chat, [=](bool mayAccept) {
        onAsked();
        if (mayAccept && question->isPaid())
            QuestionsManager::acceptQuestionAnswer(chat);
        else if (mayAccept && chat == ChatManager::getCurrentChat())
            reward(chat, *question);
    });
}

void AnswerButtons::onAsked()
{
    m_isAsking = false;
    update();
}

// Once it is paid, the answer is accepted.
void AnswerButtons::reward(const std::shared_ptr<ChatVO>& chat, const QuestionVO& question)
{
    const auto partner = UsersManager::getInterlocutor(chat);
    if (!partner)
        return ToastMessage::display(Lang::pleaseTryLater);
    const auto tips = make<GiftData>();
    tips->type = GiftType::FIXED_TIPS;
    tips->currency = question.tipsCurrency();
    tips->customValue = question.tipsAmount();
    tips->chatUID = chat->uid();
    tips->commentAvaliable = false;
    tips->user = partner->userVO();
    tips->recieverSecret = partner->secretMode();
    Gifts::startSendMoney(tips);
}

void AnswerButtons::onBasket()
{
    const auto chat = ChatManager::getCurrentChat();
    const auto question = chat ? ownQuestion(*chat) : nullptr;
    if (!question)
        return;
    if (!complainAbout(*question, *chat, "Stop", question->hasTips()))
        return;
    // Asked for only after the complaint has gone through; without another answer the screen is
    // left.
    const auto next = AnswersManager::getNextAnswer(question->uid(), chat->uid());
    if (!next) {
        m_host.leave();
        return;
    }
    const auto data = make<ChatScreenData>();
    data->chatVO = next;
    data->chatUID = next->uid();
    // The next chat takes over this one's way back, so that going back doesn't lead through the
    // chat just ended.
    if (const auto own = m_host.chatData()) {
        data->backScreen = own->backScreen;
        data->backScreenData = own->backScreenData;
    }
    MobileGui::showChatScreen(data);
}

void AnswerButtons::onOtherAnswers()
{
    if (const auto chat = ChatManager::getCurrentChat())
        AnswersManager::getAnswersByQuestionUID(chat->questionID());
}

// --- Life ---

void AnswerButtons::activate()
{
    // Hidden buttons are passed over; show() activates them when they appear.
    for (const auto& button : buttons())
        if (button->getIsShown())
            button->activate();
}

void AnswerButtons::deactivate()
{
    for (const auto& button : buttons())
        button->deactivate();
}

void AnswerButtons::dispose()
{
    for (const auto& button : buttons())
        button->dispose();
    removeFromParent();
}
