/*
 * Shows questions and answer chats in one list below filter tabs, with a button that narrows it to
 * questions with tips and an info strip that slides in on top. The table of filters says where
 * rows come from and how they are drawn; fill() puts the current one into the list. Signals of the
 * managers either refill the list through the updater or redraw rows in place, but only between
 * activate() and deactivate(). Filter and scroll places are kept per screen outside the board, so
 * that the next board goes on where this one stopped.
 */
#include "screens/questions/QuestionsBoard.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/InfoButtonPanel.h"
#include "gui/list/ListWait.h"
#include "gui/list/renderers/ListConversation.h"
#include "gui/list/renderers/ListQuestionRenderer.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Tween.h"
#include "screens/chat/ChatRowTaps.h"
#include "screens/questions/QuestionTaps.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/signals/follow.h"
#include "sys/store/Store.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

namespace {
constexpr const char* allQuestions = "other";
constexpr Rgb onlyTipsGround = 0xF6F7F2;
constexpr Rgb ground = AppTheme::WHITE;

constexpr double infoDelay = 1;
constexpr double fadeTime = 0.3;
constexpr double slideTime = 0.2;
constexpr double crossDelay = 0.2;

// What the next board of each screen takes up.
constinit OfSession<std::map<const ScreenClass*, QuestionsBoard::Memory>> memories;

// The managers hold records of different types; the list takes them all as one.
template <class Records> List::Rows rowsOf(const Records& records) { return {records.begin(), records.end()}; }
}

// One entry for each tab. The rows are fetched anew at each fill, and `isHeld` tells an empty list
// from one that hasn't arrived.
struct QuestionsBoard::Filter {
    const char* id;
    LangText name;
    RendererClass renderer;
    List::Rows (*rows)();
    bool (*isHeld)(); // else they are on their way
};

// The order is that of the tabs, and the first entry is also the fallback. The last one gives
// chats instead of questions, which is why the tap handlers look at the record's type.
const QuestionsBoard::Filter QuestionsBoard::filters[] = {
    {allQuestions, Lang::textAll, rendererOf<ListQuestionRenderer>,
        [] { return rowsOf(QuestionsManager::getNotResolved()); }, &QuestionsManager::isListHeld},
    {"mine", Lang::textMine, rendererOf<ListQuestionRenderer>, [] { return rowsOf(QuestionsManager::getMine()); },
        &QuestionsManager::isListHeld},
    {"resolved", Lang::questionsResolved, rendererOf<ListConversation>,
        [] { return rowsOf(AnswersManager::getAllAnswers()); }, &AnswersManager::hasList},
};

const QuestionsBoard::Filter& QuestionsBoard::current() const
{
    const auto found
        = std::ranges::find_if(filters, [&](const Filter& each) { return filter() == QLatin1String(each.id); });
    // An empty filter, as startOver leaves it, shows all questions.
    return found == std::end(filters) ? filters[0] : *found;
}

// The first access for a screen creates an empty entry. The key is the address of the screen
// class, so boards of the same screen share one.
QuestionsBoard::Memory& QuestionsBoard::memory() const { return memories()[m_frame.screen]; }

const QString& QuestionsBoard::filter() const { return memory().filter; }

void QuestionsBoard::construct()
{
    Sprite::construct();
    // Empty on the first board of a screen or after startOver. It has to be set before the tabs
    // are made, as they ask it which one is selected.
    if (filter().isEmpty())
        memory().filter = allQuestions;
    m_list = make<List>("QuestionsList");
    m_list->setBackground(true);
    m_list->setMask();
    m_updater = make<ListUpdater>(m_list, bind<&QuestionsBoard::fill>(this));
    m_tabs = make<FilterTabs>();
    for (const Filter& each : filters) {
        // The ends of the row get a shape of their own: of three tabs the first is LEFT, the last
        // RIGHT and the middle one has none.
        const bool isFirst = &each == std::begin(filters);
        const bool isLast = &each == std::end(filters) - 1;
        m_tabs->add(each.name, each.id, filter() == QLatin1String(each.id),
            isFirst      ? FilterTabs::LEFT
                : isLast ? FilterTabs::RIGHT
                         : "");
    }
    m_wait = make<ListWait>();
    // The tabs are added last and so cover the list and the wait as these slide; the tips button
    // is later put right below the tabs.
    addChild(m_list->view());
    addChild(m_wait);
    addChild(m_tabs->view());
    Store::load(m_frame.infoKey, Callback<QJsonValue, bool>(::bind<&QuestionsBoard::onInfoKnown>(this)));
}

// --- Layout ---

void QuestionsBoard::setSize(int width, int height)
{
    m_width = width;
    m_height = height;
    // A slide under way was aiming at the strip's height for the old width. It is cut short, and
    // the top is set straight to where it has to end.
    Tween::stop(this);
    m_tabs->setWidthAndHeight(width, Config::TOP_BAR_HEIGHT());
    if (m_info) {
        m_info->setViewWidth(width);
        m_top = m_info->isShown() ? int(m_info->height()) : 0;
    }
    layOut();
}

// Also runs at the end of each slide. During the slide only onSlide runs, which moves the list
// without giving it a new size at each step.
void QuestionsBoard::layOut()
{
    onSlide(m_top);
    stretchList(m_top);
    // The place can only be found among rows that have their sizes.
    if (!m_isFilled && m_width > 0)
        fill();
    placeTipsButton();
}

void QuestionsBoard::stretchList(int top)
{
    // A height of 1000, a strip of 80 and tabs of 90 leave 830. Before the first size is known the
    // result would be negative, hence the zero.
    m_list->setWidthAndHeight(m_width, std::max(0, m_height - top - m_tabs->height()));
    m_wait->fill(*m_list);
}

void QuestionsBoard::onSlide(double top)
{
    // Kept at each step, so that a new slide starts from where the old one was stopped.
    m_top = int(top);
    m_tabs->view()->setY(m_top);
    m_list->view()->setY(m_top + m_tabs->height());
    m_wait->fill(*m_list);
    placeTipsButton();
}

void QuestionsBoard::slideTo(double top, double delay)
{
    Tween::stop(this);
    Tween::number(this, m_top, top,
        {.time = slideTime, .delay = delay, .ease = Ease::QuintOut, .onEnd = bind<&QuestionsBoard::layOut>(this)},
        bind<&QuestionsBoard::onSlide>(this));
}

void QuestionsBoard::updateLabels()
{
    QStringList names;
    for (const Filter& each : filters)
        names += each.name;
    m_tabs->updateLabels(names);
    if (m_info)
        m_info->setText(Lang::emergencyMoreInfoButton);
    m_list->refresh();
}

// --- Rows ---

void QuestionsBoard::fill()
{
    const Filter& shown = current();
    // True once for each chosen filter: then the data is set from scratch and the remembered place
    // looked up. Later fills keep the first visible row where it is.
    const bool isFirst = !std::exchange(m_isFilled, true);
    if (isFirst) {
        m_list->setData(shown.rows(), shown.renderer, {"avatarURL"});
        restorePlace();
    } else {
        m_list->updateData(shown.rows(), shown.renderer, {"avatarURL"}, List::Stays::FirstRow);
    }
    m_list->setContextAvaliable(true);
    // Rows may be shown while more are awaited; the wait depends on the manager, not on their
    // number.
    shown.isHeld() ? m_wait->hide() : m_wait->show();
    m_wait->fill(*m_list);
    // After the rows, since the button's place is measured from them.
    updateTipsButton();
}

void QuestionsBoard::onFilter(const QString& id)
{
    // Before the filter changes, because the place is stored under the current one.
    savePlace();
    memory().filter = id;
    // The strip belongs to the list of all questions. Leaving that list removes it for as long as
    // this board lives.
    if (id != allQuestions)
        hideInfo();
    // Makes fill() treat the new filter as a first one and restore its own place.
    m_isFilled = false;
    fill();
}

// The next board starts with all questions but still finds the places. With the filter empty, the
// savePlace in dispose() does nothing.
void QuestionsBoard::startOver()
{
    savePlace();
    memory().filter.clear();
}

void QuestionsBoard::savePlace()
{
    if (filter().isEmpty())
        return;
    const auto row = m_list->getFirstVisibleItem();
    const double boxY = m_list->getBoxY();
    // At the top, or without rows, there is nothing to remember; an older place is erased, or it
    // would come back.
    if (boxY >= 0 || !row)
        memory().places.erase(filter());
    else
        memory().places[filter()] = {row->data(), int(row->y() + boxY), boxY};
}

void QuestionsBoard::restorePlace()
{
    const auto place = memory().places.find(filter());
    if (place == memory().places.end())
        return;
    const auto record = place->second.record.lock();
    // The record may be gone or no longer in this list; then the bare scroll position has to do.
    if (!record || !m_list->scrollToItem(record, place->second.offset))
        m_list->setBoxY(place->second.boxY);
}

void QuestionsBoard::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    const QString zone = m_list->tappedZone(index);
    if (const auto chat = std::dynamic_pointer_cast<ChatVO>(record))
        QuestionTaps::onChat(chat, zone, *m_frame.screen);
    else if (const auto question = std::dynamic_pointer_cast<QuestionVO>(record))
        QuestionTaps::onQuestion(question, zone);
}

void QuestionsBoard::onItemHold(const std::shared_ptr<Object>& record)
{
    if (const auto chat = std::dynamic_pointer_cast<ChatVO>(record))
        ChatRowTaps::showMenu(chat);
}

// --- What the managers tell ---

void QuestionsBoard::follow(bool on)
{
    const Callback<> refill = ::bind<&ListUpdater::refill>(m_updater.get());
    const Callback<> redraw = ::bind<&QuestionsBoard::refresh>(this);
    const Callback<std::shared_ptr<QuestionVO>> onChange = ::bind<&QuestionsBoard::onQuestion>(this);
    for (auto* signal :
        {&QuestionsManager::S_QUESTIONS, &QuestionsManager::S_QUESTIONS_FILTERED, &QuestionsManager::S_FILTER_CLEARED})
        ::follow(*signal, refill, on);
    ::follow(QuestionsManager::S_QUESTION, onChange, on);
    ::follow(AnswersManager::S_QUESTION_ANSWERS, onChange, on);
    ::follow(AnswersManager::S_ANSWERS, ::bind<&QuestionsBoard::onAnswers>(this), on);
    for (auto* signal : {&UsersManager::S_OFFLINE_ALL, &UsersManager::S_ONLINE_STATUS_LIST,
             &UsersManager::S_TOAD_UPDATED, &UsersManager::S_USERS_FULL_DATA})
        ::follow(*signal, redraw, on);
    // Disconnects without asking, since availability may have changed after the connection was
    // made.
    if (PaidBan::isAvaliable() || !on)
        ::follow(PaidBan::S_USER_BAN_UPDATED, ::bind<&QuestionsBoard::refresh>(this), on);
}

void QuestionsBoard::onQuestion(const std::shared_ptr<QuestionVO>& question)
{
    if (question)
        m_list->updateItem(question);
}

void QuestionsBoard::onAnswers()
{
    // The other filters show questions, whose rows onQuestion updates one by one.
    if (filter() == "resolved")
        m_updater->refill();
}

void QuestionsBoard::refresh() { m_list->refresh(); }

// --- Only questions with tips ---

// Rows 1 and 2, behind the one that asks.
std::shared_ptr<ListItem> QuestionsBoard::lastPromoted() const
{
    const auto first = m_list->getItemByNum(1);
    const auto question = first ? first->dataAs<QuestionVO>() : nullptr;
    // If row 1 is no question or is the last one with tips, the promoted rows end there; otherwise
    // they end at row 2, if it exists. A list with nothing behind its first row gives null.
    if (!question || question->uid() == QuestionsManager::getLastTipsQUID())
        return first;
    const auto second = m_list->getItemByNum(2);
    return second ? second : first;
}

void QuestionsBoard::updateTipsButton()
{
    const bool tipsOnly = QuestionsManager::getShowTipsOnly();
    // Where nothing with tips is left, the button still leads back.
    const bool isWanted = filter() == allQuestions && (tipsOnly || !QuestionsManager::getLastTipsQUID().isEmpty());
    if (!isWanted) {
        m_list->setBackgroundColor(ground);
        // Only taken off the stage: it is used again when the filter returns.
        if (m_tipsButton)
            m_tipsButton->removeFromParent();
        return;
    }
    const bool isNew = !m_tipsButton;
    if (isNew) {
        const int overflow = Config::FINGER_SIZE_DOT_25();
        m_tipsButton = make<BitmapButton>();
        m_tipsButton->setDownScale(1.3);
        m_tipsButton->setOverflow(overflow, overflow, overflow, overflow);
        m_tipsButton->scrollAlong();
        m_tipsButton->tapCallback = bind<&QuestionsBoard::onTipsButton>(this);
        if (m_isActive)
            m_tipsButton->activate();
    }
    // The icon is made and faded in only when the button is new or its direction turns, not at
    // each fill.
    if (isNew || tipsOnly != m_isTipsFace) {
        const int side = Config::FINGER_SIZE_DOT_5();
        m_tipsButton->setBitmapData(makeIcon(tipsOnly ? IconId::DoubleArrowsUp : IconId::DoubleArrowsDown, side, side));
        m_tipsButton->show(fadeTime);
        m_isTipsFace = tipsOnly;
    }
    // Right below the tabs, so that it passes behind them. This also puts back a button that was
    // taken off.
    if (!m_tipsButton->parent())
        addChildAt(m_tipsButton, indexOf(m_tabs->view().get()));
    placeTipsButton();
}

// Runs at each move of the list and each step of a slide, so that the button travels with its row.
void QuestionsBoard::placeTipsButton()
{
    if (!m_tipsButton || !m_tipsButton->parent())
        return;
    const bool tipsOnly = QuestionsManager::getShowTipsOnly();
    const double boxY = m_list->getBoxY();
    // Pulled down beyond its top, the list shows the ordinary ground, even with tips only.
    m_list->setBackgroundColor(tipsOnly && boxY <= 0 ? onlyTipsGround : ground);
    const int side = Config::FINGER_SIZE_DOT_5();
    double y = m_height - Config::DOUBLE_MARGIN() - side;
    // Centres the button on the row's lower edge. A list at 90, a row at 200 with a height of 100,
    // a box at -50 and a side of 60 give 310; its middle, 340, is that edge. With tips only, or
    // without such a row, it stays near the bottom.
    if (const auto row = tipsOnly ? nullptr : lastPromoted())
        y = int(m_list->view()->y() + row->y() + row->height() + boxY - side / 2.0);
    m_tipsButton->setPosition((m_width - side) / 2, y);
    // Beyond the list it would take the taps of what lies there, or lie below it.
    const double middle = y + side / 2;
    m_tipsButton->setVisible(middle >= m_list->view()->y() && middle <= m_height);
}

void QuestionsBoard::onTipsButton()
{
    QuestionsManager::setShowTipsOnly(!QuestionsManager::getShowTipsOnly());
    fill();
    if (!m_frame.tipsButtonScrollsToTop)
        return;
    m_list->setBoxY(0);
    // The list has just been moved, so the button has to follow.
    placeTipsButton();
}

// --- The strip ---

void QuestionsBoard::onInfoKnown(const QJsonValue& value, bool error)
{
    // Two conventions for the stored key. In one its presence makes the strip due, and an error
    // means that there is none; in the other the strip is due until "1" is stored. onInfoTap
    // writes to match.
    const bool isDue = m_frame.isInfoDueWhenStored ? !error : error || value.toString() != "1";
    // The user may have changed the filter before the store answered.
    if (isDue && !m_isInfoUnwanted)
        Delayed::seconds(infoDelay, bind<&QuestionsBoard::showInfo>(this));
}

void QuestionsBoard::showInfo()
{
    m_info = make<InfoButtonPanel>();
    m_info->setText(Lang::emergencyMoreInfoButton);
    m_info->setViewWidth(m_width);
    m_info->tapCallback = bind<&QuestionsBoard::onInfoTap>(this);
    addChildAt(m_info, 0); // the filters slide over it
    m_info->show(fadeTime, crossDelay);
    // The board may have been activated during the delay, before there was a strip to activate.
    if (m_isActive)
        m_info->activate();
    slideTo(m_info->height());
}

void QuestionsBoard::hideInfo()
{
    // Set first, as the strip may be at any stage: the store not yet answered, the delay running,
    // or already shown.
    m_isInfoUnwanted = true;
    Delayed::cancel(bind<&QuestionsBoard::showInfo>(this));
    if (!m_info || !m_info->isShown())
        return;
    m_info->deactivate();
    m_info->hide(fadeTime);
    stretchList(0); // or there would be a gap below it on its way
    slideTo(0, fadeTime);
}

void QuestionsBoard::onInfoTap(bool isCross)
{
    if (!isCross)
        return QuestionsManager::showRules();
    // Only the cross is remembered in the store. A strip hidden by a change of filter comes back
    // on a later board.
    hideInfo();
    if (m_frame.isInfoDueWhenStored)
        Store::remove(m_frame.infoKey);
    else
        Store::save(m_frame.infoKey, "1");
}

// --- Life ---

void QuestionsBoard::activate()
{
    m_isActive = true;
    m_list->S_ITEM_TAP.add(bind<&QuestionsBoard::onItemTap>(this));
    m_list->S_ITEM_HOLD.add(bind<&QuestionsBoard::onItemHold>(this));
    m_list->S_MOVING.add(bind<&QuestionsBoard::placeTipsButton>(this));
    m_list->activate();
    m_tabs->S_ITEM_SELECTED.add(bind<&QuestionsBoard::onFilter>(this));
    m_tabs->activate();
    if (m_info && m_info->isShown())
        m_info->activate();
    if (m_tipsButton)
        m_tipsButton->activate();
    follow(true);
    // Changes made while the board was inactive were not heard, so the rows are fetched again.
    m_updater->refill();
    m_updater->activate();
}

void QuestionsBoard::deactivate()
{
    m_isActive = false;
    // Disconnected before the parts are deactivated, so that no signal reaches them halfway.
    follow(false);
    m_updater->deactivate();
    m_list->deactivate();
    m_list->S_ITEM_TAP.remove(bind<&QuestionsBoard::onItemTap>(this));
    m_list->S_ITEM_HOLD.remove(bind<&QuestionsBoard::onItemHold>(this));
    m_list->S_MOVING.remove(bind<&QuestionsBoard::placeTipsButton>(this));
    m_tabs->deactivate();
    m_tabs->S_ITEM_SELECTED.remove(bind<&QuestionsBoard::onFilter>(this));
    if (m_info)
        m_info->deactivate();
    if (m_tipsButton)
        m_tipsButton->deactivate();
}

void QuestionsBoard::dispose()
{
    // While the list still has its rows. The signals are disconnected by deactivate() and not
    // here, so an active board has to be deactivated first.
    savePlace();
    // A slide or a delayed strip would otherwise go on to use the disposed parts.
    Tween::stop(this);
    Delayed::cancel(bind<&QuestionsBoard::showInfo>(this));
    m_tabs->dispose();
    m_list->dispose();
    if (m_info)
        m_info->dispose();
    if (m_tipsButton)
        m_tipsButton->dispose();
    removeFromParent();
}
