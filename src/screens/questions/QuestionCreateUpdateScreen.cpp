/*
 * Lets the user write a question in a chat-like view, set its type, tips and secrecy in rows above
 * the composer, and later follow its answers. The question itself lives in QuestionsManager:
 * initScreen hands it the draft or the existing question, and the screen then redraws on the
 * manager's signals instead of keeping copies. A send runs from onSend to the manager and comes
 * back as onPublished or onFailed. Dialogs and the account check answer later, so their handlers
 * ask maySet again before they change anything. Signals stay connected from initScreen to dispose,
 * even while the screen is inactive.
 */
#include "screens/questions/QuestionCreateUpdateScreen.h"

#include "Config.h"
#include "data/Value.h"
#include "gui/chat/BubbleButton.h"
#include "gui/chat/ConnectionIndicator.h"
#include "gui/components/Preloader.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListChatItem.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Nodes.h"
#include "platform/Stage.h"
#include "screens/chat/ChatBackground.h"
#include "screens/chat/MessageLinks.h"
#include "screens/questions/QuestionTaps.h"
#include "sys/auth/Auth.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/imageManager/LocalAvatars.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/signals/follow.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/HitZoneType.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/QuestionVO.h"
#include "vo/chat/QuestionRows.h"
#include "vo/screen/QuestionScreenData.h"

#include <cmath>

namespace {
using Message = std::shared_ptr<ChatMessageVO>;

constexpr const char* trashId = "refreshBtn";
constexpr double showTime = 0.3;
constexpr double answersWidth = 0.4; // of the screen
constexpr int answersOverflow = 20;

// Indices for redraw(). They have to match the order in which fill() puts the rows at the head of
// the list, or a changed setting would redraw its neighbour.
enum Row { Greeting, Type, Tips, Secret, Languages };

struct Explanation {
    const char* zone;
    LangText text;
};
// onItemTap looks through these before anything else, so an info zone explains itself even when
// the setting beside it can no longer be changed.
constexpr Explanation explanations[] = {
    {HitZoneType::TIPS_INFO, Lang::textAdditionalTipsInfo},
    {HitZoneType::LANGS_INFO, Lang::textAdditionalLanguagesInfo},
    {HitZoneType::SECRET_INFO, Lang::textAdditionalCategoiesInfo},
    {HitZoneType::TYPE_INFO, Lang::textAdditionalTypeInfo},
};

// Builds a row out of the same JSON fields a chat message has, so the chat renderer can draw it.
// `created` is in seconds, hence the division: 5000 ms become 5.
Message entry(const QString& text)
{
    return make<ChatMessageVO>(QJsonObject {{"id", 0}, {"text", text},
        {"created", double(Clock::unixMilliseconds() / 1000)}, {"user_avatar", LocalAvatars::QUESTIONS},
        {"user_name", "ravlo"}, {"usePlainText", true}, {"isEntryMessage", true}});
}

// The text of such a row is itself a system message. onItemTap reads it back with
// systemMessageVO(), and `method` then tells onSettingTap which setting was meant.
Message setting(const char* method, const QString& title)
{
    return entry(
        ChatSystemMsgVO::write({{"title", title}, {"type", ChatSystemMsgVO::TYPE_LOCAL_QUESTION}, {"method", method}}));
}

// The payments could not be asked: he may have one all the same.
bool isAccountUnknown() { return PayAPIManager::hasErrorGettingMainAPI() && !PayAPIManager::hasMainAPIAccount(); }

// Ends the way to the tips for somebody known to have no account. Nothing resumes it after the
// registration: he has to tap on the tips row again.
void offerAccount()
{
    DialogManager::alert({
        .title = Lang::information,
        .text = Lang::featureNoPaments,
        .buttons = {Lang::registrate, Lang::textCancel},
        .callback = ifAgreed([] { PayAPIManager::openSwissQEN(); }),
    });
}
}

void QuestionCreateUpdateScreen::createView()
{
    BaseScreen::createView();
    m_list = make<List>("Chat");
    m_list->setBackground(true);
    m_list->setBackgroundColor(ChatBackground::PLAIN);
    m_topBar = make<TopBarScreen>();
    m_input = IChatInput::ofThisPhone(Lang::enterQuestion, IChatInput::SNAPSHOT_TYPE_RAVLO);
    m_input->blockExtraFunctions();
    // The composer's upper edge is the list's lower limit, so each change of its height needs a
    // new layout.
    m_input->S_HEIGHT_CHANGED.add(bind<&QuestionCreateUpdateScreen::layOut>(this));
    m_offline = make<ConnectionIndicator>();
    // Later children lie above earlier ones: the list is at the back and the composer in front.
    for (const auto& part : Nodes {m_list->view(), m_topBar, m_offline, m_input})
        _view->addChild(part);
}

void QuestionCreateUpdateScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    // The data may be of either kind or of neither. Without a title the default one is shown, and
    // without question data the screen starts on a new question.
    const auto titled = dataAs<TitledScreenData>();
    const auto own = dataAs<QuestionScreenData>();
    m_topBar->setData(titled ? titled->title : Lang::askQuestions.text());
    // A draft kept in the screen data goes before the question. It is written back below, so that
    // opening the screen again with the same data finds the same draft.
    if (own && own->draft)
        QuestionsManager::setDraft(own->draft);
    else
        QuestionsManager::setCurrentQuestion(own ? own->question : nullptr);
    if (own)
        own->draft = QuestionsManager::getDraft();
    // followAnswers dereferences the current question, which a new one doesn't have yet.
    if (QuestionsManager::getCurrentQuestion())
        followAnswers();
    fill();
    m_input->blockStickers(QuestionsManager::getQuestionType() == QuestionsManager::TYPE_PUBLIC);
    // This is what dispose() kept with keepTyped when the screen went away without the user
    // leaving it.
    if (const QString typed = QuestionsManager::takeTyped(); !typed.isEmpty())
        m_input->restore(typed);
    putBack();
    // A send begun earlier may still be on its way, so the wait depends on the manager and not on
    // what this screen has done.
    showWait(QuestionsManager::isSending());
    // Comes last, so that the handlers find the rows and the composer already set up.
    followQuestion(true);
}

// One list for both directions: what initScreen connects is exactly what dispose() disconnects. A
// signal added here needs no second place.
void QuestionCreateUpdateScreen::followQuestion(bool on)
{
    follow(QuestionsManager::S_CURRENT_QUESTION_UPDATED, bind<&QuestionCreateUpdateScreen::onPublished>(this), on);
    follow(QuestionsManager::S_QUESTION_CREATE_FAIL, bind<&QuestionCreateUpdateScreen::onFailed>(this), on);
    follow(QuestionsManager::S_QUESTION, bind<&QuestionCreateUpdateScreen::onChanged>(this), on);
    follow(QuestionsManager::S_TIPS, bind<&QuestionCreateUpdateScreen::onTips>(this), on);
    follow(NetworkManager::S_CONNECTION_CHANGED, bind<&QuestionCreateUpdateScreen::onConnection>(this), on);
}

// --- Layout ---

void QuestionCreateUpdateScreen::drawView()
{
    const int top = TopBarScreen::trueHeight();
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, _width, Stage::current()->height(), ChatBackground::PLAIN);
    m_topBar->drawView(_width);
    m_offline->draw(_width, Config::FINGER_SIZE_DOT_5());
    m_offline->setY(top);
    // Three finger sizes and a margin from the top: with 80 and 16 that is 256.
    m_input->setMaxTopY(3 * Config::FINGER_SIZE() + Config::MARGIN());
    m_input->setBarWidth(_width);
    // Puts the bar on the lower edge of the stage: a height of 1280 and a bar of 100 give 1180.
    // layOut reads this position, so it must be set before.
    m_input->moveTo(int(Stage::current()->height()) - m_input->barHeight());
    if (m_preloader)
        m_preloader->setPosition(_width / 2, _height / 2);
    if (m_answers)
        m_answers->fitTo(widthOfAnswers());
    // Ends in layOut, which measures what was placed above; hence the last step.
    onConnection();
}

// Leaves one margin at the right edge. With a width of 1000 and a margin of 20 it is 380; layOut
// puts the button at 600, so it ends at 980.
int QuestionCreateUpdateScreen::widthOfAnswers() const { return int(answersWidth * _width - Config::MARGIN()); }

void QuestionCreateUpdateScreen::layOut()
{
    // The parts measured below may already be disposed by then.
    if (_isDisposing)
        return;
    const int top = TopBarScreen::trueHeight() + (m_offline->visible() ? Config::FINGER_SIZE_DOT_5() : 0);
    int bottom = int(m_input->y());
    if (m_answers && m_answers->getIsShown()) {
        // Room for the button with a margin above and below it. A composer at 1100, a button of 60
        // and a margin of 20 give a bottom of 1000; the button stands at 1020 and ends at 1080.
        bottom -= int(m_answers->height()) + 2 * Config::MARGIN();
        m_answers->setPosition(int(0.6 * _width), bottom + Config::MARGIN());
    }
    // Has to be read before the size changes. The box goes negative as the list scrolls: rows of
    // 2000 in a height of 600 are at the bottom at -1400 (600 <= 600), but not at -1000. Rows that
    // fit without scrolling count as at the bottom too.
    const bool wasAtBottom = m_list->innerHeight() + m_list->getBoxY() <= m_list->height();
    m_list->view()->setY(top);
    // With a tall composer the bottom can come above the top; the height then stays at zero
    // instead of going negative.
    m_list->setWidthAndHeight(_width, std::max(0, bottom - top), !wasAtBottom);
    if (wasAtBottom)
        m_list->scrollBottom();
}

void QuestionCreateUpdateScreen::onConnection()
{
    // layOut asks whether the strip is visible, so this has to be settled first.
    m_offline->setVisible(!NetworkManager::isConnected());
    layOut();
}

// --- Rows ---

void QuestionCreateUpdateScreen::fill()
{
    // The order is that of the Row enum. The list is built anew each time, so an update of a
    // published question doesn't double its texts.
    std::vector<Message> rows {
        entry(Lang::askAnyQuestions),
        setting(ChatSystemMsgVO::METHOD_LOCAL_TYPE, Lang::questionType),
        setting(ChatSystemMsgVO::METHOD_LOCAL_EXTRA_TIPS, Lang::extraTipsTitle),
        setting(ChatSystemMsgVO::METHOD_LOCAL_SECRET, Lang::categoriesTitle),
    };
    if (const auto question = QuestionsManager::getCurrentQuestion()) {
        const auto texts = QuestionRows(*question, Auth::avatar()).all;
        rows.insert(rows.end(), texts.begin(), texts.end());
    }
    m_list->setData(rows, rendererOf<ListChatItem>, {"avatarForChat", "imageThumbURLWithKey"});
    m_list->scrollBottom();
}

// The setting rows hold a title and a method but no value, so a changed value needs no new data,
// just a redraw.
void QuestionCreateUpdateScreen::redraw(int row) { m_list->updateItemByIndex(row); }

void QuestionCreateUpdateScreen::onTips() { redraw(Tips); }

void QuestionCreateUpdateScreen::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    const auto message = std::dynamic_pointer_cast<ChatMessageVO>(record);
    const QString zone = m_list->tappedZone(index);
    for (const Explanation& each : explanations)
        if (zone == QLatin1String(each.zone))
            return DialogManager::alert({.title = Lang::information, .text = each.text});
    if (!message || zone != QLatin1String(HitZoneType::BALLOON))
        return;
    // A message without a system payload is ordinary text, whose links can be opened at any time.
    // The others are settings and depend on maySet().
    const auto payload = message->systemMessageVO();
    if (!payload)
        MessageLinks::open(message->linksArray());
    else if (maySet())
        onSettingTap(payload->method());
}

// The tips and the type don't come back through here: the amount is reported by S_TIPS, the type
// by onType. A method not listed is ignored.
void QuestionCreateUpdateScreen::onSettingTap(const QString& method)
{
    if (method == QLatin1String(ChatSystemMsgVO::METHOD_LOCAL_EXTRA_TIPS))
        askForTips();
    else if (method == QLatin1String(ChatSystemMsgVO::METHOD_LOCAL_SECRET))
        DialogManager::showSecretPopup(Callback<bool>(bind<&QuestionCreateUpdateScreen::onSecretMode>(this)));
    else if (method == QLatin1String(ChatSystemMsgVO::METHOD_LOCAL_LANGUAGES))
        DialogManager::showLangPopup();
    else if (method == QLatin1String(ChatSystemMsgVO::METHOD_LOCAL_TYPE))
        chooseType();
}

// What is published, or on its way, stays as it is.
bool QuestionCreateUpdateScreen::maySet() const
{
    // The first condition is for dialogs that answer after the screen has gone.
    return !_isDisposed && !QuestionsManager::getCurrentQuestion() && !QuestionsManager::isSending();
}

void QuestionCreateUpdateScreen::onSecretMode(bool secret)
{
    // The question may have been sent while the popup was open.
    if (!maySet())
        return;
    QuestionsManager::saveSecretMode(secret);
    redraw(Secret);
}

void QuestionCreateUpdateScreen::chooseType()
{
    std::vector<std::shared_ptr<TextValue>> rows;
    // The position of a label is passed on as the type itself, so the labels must stay in the
    // order of the manager's type values.
    const QStringList labels = QuestionsManager::questionTypeLabels();
    for (const QString& label : labels)
        rows.push_back(make<TextValue>(label));
    DialogManager::showSelectItemDialog(pickerData<TextValue>({
        .title = Lang::textSelectType,
        .rows = rows,
        .renderer = rendererOf<ListPayCurrency>,
        .onIndex = Callback<int>(bind<&QuestionCreateUpdateScreen::onType>(this)),
    }));
}

void QuestionCreateUpdateScreen::onType(int index)
{
    // A negative index means that no row was chosen.
    if (index < 0 || !maySet())
        return;
    QuestionsManager::setQuestionType(index);
    // Each kind has limits of its own.
    QuestionsManager::resetTips();
    // Both rows have changed, since the reset above touches the tips as well.
    redraw(Type);
    redraw(Tips);
    // Only a public question blocks stickers, so this is set again with each change of type, as in
    // initScreen.
    m_input->blockStickers(QuestionsManager::getQuestionType() == QuestionsManager::TYPE_PUBLIC);
}

// The pointer is the state: a preloader exists exactly while the wait is on. Repeated calls with
// the same value do nothing, so callers needn't know what was shown before.
void QuestionCreateUpdateScreen::showWait(bool on)
{
    if (on == bool(m_preloader))
        return;
    // The member is emptied before the old one fades, so a new wait can begin at once with a
    // preloader of its own.
    if (!on)
        return std::exchange(m_preloader, nullptr)->hide(true);
    m_preloader = make<Preloader>();
    m_preloader->setPosition(_width / 2, _height / 2);
    _view->addChild(m_preloader);
    m_preloader->show();
}

// --- Tips ---

void QuestionCreateUpdateScreen::askForTips()
{
    // A send or an account check is running; a second tap would start a second check.
    if (m_preloader)
        return;
    // Not knowing is kept apart from no: he is asked to try later, rather than let promise new
    // tips while earlier ones may be unpaid.
    switch (QuestionsManager::checkForUnsatisfiedQuestionWithTipsExists()) {
    case QuestionsManager::Unpaid::Unknown:
        return ToastMessage::display(Lang::pleaseTryLater);
    case QuestionsManager::Unpaid::Yes:
        return DialogManager::alert({.title = Lang::information, .text = Lang::alreadyHaveUnpaid});
    case QuestionsManager::Unpaid::No:
        break;
    }
    showWait(true);
    PayAPIManager::selectMainAPI();
    // An account that is already known needs no request. A check that failed doesn't count as
    // known and is made again.
    if (PayAPIManager::mainAPIAccountExistanceChecked() && !isAccountUnknown())
        return onAccountChecked();
    // Connected before the request, so that an answer given within the call isn't missed.
    PayAPIManager::S_MAIN_API_CHECKED.add(bind<&QuestionCreateUpdateScreen::onAccountChecked>(this));
    PayAPIManager::checkAPIS(isAccountUnknown());
}

// Both ways lead here, the known account directly and the other by the signal.
void QuestionCreateUpdateScreen::onAccountChecked()
{
    // One request is to open one popup; left connected, a later check from elsewhere would open it
    // unasked.
    PayAPIManager::S_MAIN_API_CHECKED.remove(bind<&QuestionCreateUpdateScreen::onAccountChecked>(this));
    // Not simply off: a send may have begun while the payments were asked.
    showWait(QuestionsManager::isSending());
    if (!maySet())
        return;
    // Goes before the next check, because hasMainAPIAccount() is false here too. The other way
    // round, somebody whose account could not be looked up would be told to register.
    if (isAccountUnknown())
        return ToastMessage::display(Lang::pleaseTryLater);
    if (!PayAPIManager::hasMainAPIAccount())
        return offerAccount();
    const double amount = QuestionsManager::getTipsAmount();
    // NaN stands for no amount yet, and the popup then opens with an empty field.
    DialogManager::showExtraTipsPopup({
        .amount = std::isnan(amount) ? QString() : Convert::numberText(amount),
        .currency = QuestionsManager::getTipsCurrency(),
        .type = QuestionsManager::getQuestionType(),
    });
}

// --- Publishing ---

bool QuestionCreateUpdateScreen::onSend(const IChatInput::Message& message)
{
    // A voice has no place in a question, but the iPhone's view offers it.
    if (message.voice)
        ToastMessage::display(Lang::sendMessageFail);
    // The result goes back to the composer by the callback set in activateScreen. True means that
    // the manager has taken the text, not that it is published.
    if (QuestionsManager::isSending() || message.voice)
        return false;
    QuestionsManager::createUpdateQuestion(message.text);
    // Asked after the call, so that a send which is already over, or never began, shows no wait.
    showWait(QuestionsManager::isSending());
    return true;
}

// Serves a first publication and a later change alike. The manager must have its current question
// by now, since followAnswers dereferences it.
void QuestionCreateUpdateScreen::onPublished()
{
    showWait(QuestionsManager::isSending());
    fill();
    followAnswers();
    onChanged(QuestionsManager::getCurrentQuestion());
}

// Within the send the composer is still to clear itself.
void QuestionCreateUpdateScreen::onFailed()
{
    showWait(false);
    ToastMessage::display(Lang::sendMessageFail);
    Delayed::frames(1, bind<&QuestionCreateUpdateScreen::putBack>(this));
}

// Called on opening and one frame after a failure; in that frame the screen may have been
// disposed. Text that is a system message is left out, as he didn't type it.
void QuestionCreateUpdateScreen::putBack()
{
    const QString text = QuestionsManager::getUnsentText();
    if (!_isDisposed && !text.isEmpty() && !ChatSystemMsgVO::isIn(text))
        m_input->putBack(text);
}

void QuestionCreateUpdateScreen::followAnswers()
{
    QuestionsManager::setInOut(true);
    updateTrash(*QuestionsManager::getCurrentQuestion());
}

// Who has promised tips can't take the question back from those who answer it.
void QuestionCreateUpdateScreen::updateTrash(const QuestionVO& question)
{
    // Unanswered with tips: trash. Answered without tips: trash. Answered with tips: none.
    const bool isWanted = question.isUnanswered() || !question.hasTips();
    // Stores the new state and compares the old one in one step. It starts as false, like a bar
    // without actions, so the bar is touched only on a change; an empty list then removes the
    // button.
    if (std::exchange(m_hasTrash, isWanted) == isWanted)
        return;
    std::vector<TopBarAction> actions;
    if (isWanted)
        actions.push_back({.id = trashId,
            .img = IconId::TrashIcon,
            .imgColor = AppTheme::WHITE,
            .callback = bind<&QuestionCreateUpdateScreen::onTrash>(this)});
    m_topBar->setActions(actions);
}

// Leaves by onBack, so text still in the composer counts as given up and isn't kept.
void QuestionCreateUpdateScreen::onTrash()
{
    if (const auto question = QuestionsManager::getCurrentQuestion())
        QuestionsManager::close(question->uid());
    onBack();
}

// --- Answers ---

void QuestionCreateUpdateScreen::onChanged(const std::shared_ptr<QuestionVO>& question)
{
    // The signal tells of other questions too. The objects are compared, not their uids, so
    // another object for the same question is ignored as well.
    if (!question || question != QuestionsManager::getCurrentQuestion())
        return;
    const int count = question->answersCount();
    if (count > 0 && !m_answers) {
        m_answers = make<BubbleButton>();
        m_answers->setParams({.textColor = AppTheme::WHITE,
            .bgColor = AppTheme::RED_MEDIUM,
            .borderColor = AppTheme::RED_MEDIUM,
            .textAlign = Align::Center});
        m_answers->setDownScale(0.9);
        m_answers->setOverflow(answersOverflow, answersOverflow, answersOverflow, answersOverflow);
        m_answers->tapCallback = bind<&QuestionCreateUpdateScreen::showAnswers>(this);
        // Hidden at first, so that the check below finds it not shown and fades it in.
        m_answers->hide();
        _view->addChild(m_answers);
    }
    if (count > 0) {
        m_answers->setLine(LangManager::moreAnswers(count), widthOfAnswers());
        if (!m_answers->getIsShown())
            m_answers->show(showTime);
        // The screen hears signals while inactive, and then the button must not take taps yet.
        // activateScreen calls this method again to make up for it.
        if (_isActivated)
            m_answers->activate();
    } else if (m_answers && m_answers->getIsShown()) {
        // The count can fall back to zero. The button is kept for the next answer.
        m_answers->deactivate();
        m_answers->hide();
    }
    updateTrash(*question);
    // A button that came or went changes the room left for the list.
    layOut();
}

void QuestionCreateUpdateScreen::showAnswers() { QuestionTaps::showAnswers(QuestionsManager::getCurrentQuestion()); }

// --- Life ---

void QuestionCreateUpdateScreen::onBack()
{
    // Set before the base class acts, because dispose() reads it to decide whether the typed text
    // is kept.
    m_isGivenUp = true;
    BaseScreen::onBack();
}

void QuestionCreateUpdateScreen::activateScreen()
{
    // A second call would connect the tap handler again.
    if (_isDisposed || _isActivated)
        return;
    BaseScreen::activateScreen();
    m_topBar->activate();
    m_list->S_ITEM_TAP.add(bind<&QuestionCreateUpdateScreen::onItemTap>(this));
    m_list->activate();
    // The composer holds this callback and the screen holds the composer; a strong pointer would
    // keep both alive for good. Once the screen is gone, the message is refused.
    m_input->setCallBack([self = weak_from_this()](const IChatInput::Message& message) {
        const auto screen = std::static_pointer_cast<QuestionCreateUpdateScreen>(self.lock());
        return screen && screen->onSend(message);
    });
    m_input->show(Lang::enterQuestion);
    m_input->blockExtraFunctions();
    m_input->activate();
    onChanged(QuestionsManager::getCurrentQuestion());
    layOut();
}

void QuestionCreateUpdateScreen::deactivateScreen()
{
    if (_isDisposed || !_isActivated)
        return;
    BaseScreen::deactivateScreen();
    m_topBar->deactivate();
    m_list->deactivate();
    m_list->S_ITEM_TAP.remove(bind<&QuestionCreateUpdateScreen::onItemTap>(this));
    // On Apple's platform the composer is hidden and keeps its callback. Elsewhere it loses it,
    // and activateScreen sets it again.
    if (Config::PLATFORM_APPLE()) {
        m_input->hide();
    } else {
        m_input->setCallBack(nullptr);
        m_input->deactivate();
    }
    if (m_answers)
        m_answers->deactivate();
}

void QuestionCreateUpdateScreen::startRenderingBitmap() { m_input->showBG(); }

void QuestionCreateUpdateScreen::clearView()
{
    m_topBar->dispose();
    m_list->dispose();
    // Disconnected first, so that a height changed by the disposal doesn't start a layout.
    m_input->S_HEIGHT_CHANGED.remove(bind<&QuestionCreateUpdateScreen::layOut>(this));
    m_input->dispose();
    m_offline->dispose();
    if (m_answers)
        m_answers->dispose();
    if (m_preloader)
        m_preloader->dispose();
    BaseScreen::clearView();
}

void QuestionCreateUpdateScreen::dispose()
{
    if (_isDisposed)
        return;
    // Before the resets below, so that their signals don't come back to a screen that is going
    // away.
    followQuestion(false);
    // An account check may still be under way.
    PayAPIManager::S_MAIN_API_CHECKED.remove(bind<&QuestionCreateUpdateScreen::onAccountChecked>(this));
    // The text is read here because the composer is disposed along with the view. If the user left
    // by himself, it isn't kept for the next opening.
    if (!m_isGivenUp)
        QuestionsManager::keepTyped(m_input->value());
    QuestionsManager::resetCurrentProperties(m_input->value());
    BaseScreen::dispose();
}
