/*
 * Shows one person's profile and offers chat, call, money transfer or invitation, depending on
 * whether he has a uid and a phone. initScreen takes the person out of the screen data and build()
 * creates the parts once; drawView then places them from top to bottom, and can run again at any
 * size. The first activation loads the large picture and lets the buttons appear. Later signals
 * about the profile, the ban or the online state update single parts or rebuild the rows. Without
 * a person only the top bar and an empty panel exist, so the life cycle methods test for that.
 */
#include "screens/UserProfileScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/GiftData.h"
#include "data/Value.h"
#include "data/screenAction/customActions/StartChatWithUidAction.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/PaidBanSticker.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/LightBox.h"
#include "gui/tabs/MainColors.h"
#include "gui/topBar/TopBarProfile.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Tween.h"
#include "screens/userProfile/ProfileAvatar.h"
#include "screens/userProfile/ProfileRows.h"
#include "screens/userProfile/ProfileStatus.h"
#include "sys/Gifts.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/pointerManager/waitForFinger.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/ws/WS.h"
#include "type/GiftType.h"
#include "type/Screens.h"
#include "utils/TextUtils.h"
#include "vo/users/PhonebookUserVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
constexpr Rgb phoneColour = MainColors::DARK_BLUE;
constexpr double stickerFadeTime = 0.3;

constexpr double appearTime = 0.3;
constexpr double appearStep = 0.05;
constexpr int appearAfterSteps = 2;
constexpr double appearScale = 0.9;

int buttonSide() { return Config::fingers(1.3); }
int sideMargin() { return 3 * Config::MARGIN(); }
int wideGap() { return 2 * Config::DOUBLE_MARGIN(); }
// Half of what the shorter side leaves after three finger sizes: with a finger of 80, a page of
// 640 by 1000 gives (640 - 240) / 2 = 200. The lower limit of 1 keeps drawView from dividing by
// zero when it computes the avatar's scale.
int largestRadius(QSize page)
{
    return std::max(1, (std::min(page.width(), page.height()) - 3 * Config::FINGER_SIZE()) / 2);
}

// Accepts both a view, which is unwrapped, and a bare UserVO. A null record or one of another type
// gives null, which the screen treats as having no person.
std::shared_ptr<UserVO> personOf(const std::shared_ptr<Object>& record)
{
    if (const auto view = std::dynamic_pointer_cast<UserView>(record))
        return view->userVO();
    return std::dynamic_pointer_cast<UserVO>(record);
}

// The person for whoever comes back here: the list that led to him may have let go of him by then.
class KeptPerson : public UserView {
public:
    explicit KeptPerson(const std::shared_ptr<UserVO>& user)
        : UserView(user)
    {
    }
};
}

void UserProfileScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_topBar = make<TopBarProfile>();
    _view->addChild(m_panel->view());
    _view->addChild(m_topBar);
}

void UserProfileScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("User profile screen");
    m_user = UserUse(personOf(data ? data->additionalData : nullptr));
    // The data itself is changed, because onCall passes it on as backScreenData and the person
    // must still be in it on return. Someone without a uid keeps his original record, since
    // onInvite looks for the address book entry there. A non-null m_user also means that data
    // isn't null.
    if (m_user && !m_user->uid().isEmpty())
        data->additionalData = make<KeptPerson>(m_user.get());
    if (m_user)
        build();
    else
        m_topBar->setData({});
}

// Called only with a person set. The signals are connected last, so their handlers can use m_user,
// m_avatar and m_rows without testing them.
void UserProfileScreen::build()
{
    m_topBar->setStatusUserUID(m_user->uid());
    m_topBar->setData(m_user->getDisplayName());
    m_avatarRadius = largestRadius({_width, _height});
    m_avatar = make<ProfileAvatar>(m_user.get(), m_avatarRadius);
    m_panel->addObject(m_avatar);
    drawPhone();
    if (!m_user->uid().isEmpty()) {
        m_status = make<ProfileStatus>();
        m_panel->addObject(m_status);
        drawStatus();
    }
    updateSticker();
    addButtons();
    m_rows = make<ProfileRows>(m_panel, m_user.get());
    m_rows->build();

    // If the profile is already full here, onFullData has no need to rebuild the rows later.
    m_isComplete = m_user->setted();
    hear<UsersManager::S_USERS_FULL_DATA>(bind<&UserProfileScreen::onFullData>(this));
    hear<PaidBan::S_USER_BAN_UPDATED>(bind<&UserProfileScreen::onBanUpdated>(this));
    hear<LightBox::S_LIGHTBOX_OPENED>(bind<&UserProfileScreen::onViewerOpened>(this));
    hear<LightBox::S_LIGHTBOX_CLOSED>(bind<&UserProfileScreen::onViewerClosed>(this));
}

void UserProfileScreen::drawPhone()
{
    if (m_user->phone().isEmpty())
        return;
    m_phone = make<BitmapButton>();
    m_phone->setStandartButtonParams();
    m_phone->scrollAlong();
    m_phone->tapCallback = bind<&UserProfileScreen::onPhone>(this);
    // The plus sign is added here and again in the link of onPhone, so phone() is expected to come
    // without it.
    m_phone->setBitmapData(TextUtils::createTextFieldData({
                               .text = '+' + m_user->phone(),
                               .width = double(_width - 2 * sideMargin()),
                               .multiline = false,
                               .fontSize = double(Config::FINGER_SIZE_DOT_5()),
                               .textColor = phoneColour,
                               .truncate = true,
                           }),
        true);
    m_panel->addObject(m_phone);
}

void UserProfileScreen::drawStatus()
{
    m_status->draw(*m_user.get(), UsersManager::isOnline(m_user->uid()), Config::isAdmin(Auth::uid()));
    m_status->setX(int((_width - m_status->width()) / 2));
}

// Makes the sticker match the person's ban: created when there is one, removed when there is none,
// otherwise left as it is. Its content and place come from drawView, so a layout has to follow.
void UserProfileScreen::updateSticker()
{
    const auto ban = m_user->banRavloVO();
    if (!ban) {
        if (m_sticker) {
            m_panel->removeObject(m_sticker);
            // The field is emptied before the sticker is disposed, so nothing can reach a disposed
            // sticker through it.
            std::exchange(m_sticker, nullptr)->dispose();
        }
        return;
    }
    if (!ban->fullData)
        PaidBan::getBanFullData(ban->id);
    if (!m_sticker) {
        m_sticker = make<PaidBanSticker>();
        m_panel->addObject(m_sticker);
        // The fade is for a ban that arrives while the screen is active. Before that, the sticker
        // is simply there from the start.
        if (_isActivated) {
            m_sticker->setAlpha(0);
            Tween::to(m_sticker, {.time = stickerFadeTime, .alpha = 1});
        }
    }
}

// --- What can be done with him ---

void UserProfileScreen::addButton(IconId icon, const Callback<>& onTap)
{
    const auto button = make<BitmapButton>();
    button->setStandartButtonParams();
    button->scrollAlong();
    // The bitmap came from makeIcon, so the button is told not to dispose of it when it goes.
    button->disposeBitmapOnDestroy = false;
    button->setBitmapData(makeIcon(icon, buttonSide(), buttonSide()));
    button->tapCallback = bound(button.get(), [onTap] { onTap(); });
    // Stays hidden until appear() shows it on the first activation.
    button->hide();
    m_panel->addObject(button);
    m_buttons.push_back(button);
}

// Runs once, from build(), so the choice rests on the uid and phone known then. Someone with a uid
// but no phone gets chat, call and a grey money button, which still leads to onMoney. Someone with
// a phone but no uid gets invite and money.
void UserProfileScreen::addButtons()
{
    using This = UserProfileScreen;
    const bool hasPhone = !m_user->phone().isEmpty();
    if (m_user->uid().isEmpty()) {
        addButton(IconId::InviteButtonRound, bind<&This::onInvite>(this));
        if (hasPhone)
            addButton(IconId::MoneyButtonRound, bind<&This::onMoney>(this));
        return;
    }
    addButton(IconId::ChatButtonRound, bind<&This::onChat>(this));
    addButton(IconId::CallButtonRound, bind<&This::onCall>(this));
    addButton(hasPhone ? IconId::MoneyButtonRound : IconId::MoneyButtonRoundGrey, bind<&This::onMoney>(this));
}

void UserProfileScreen::rebuildRows()
{
    // The method hands itself to waitForFinger and stops when that returns true. As such a call
    // can come after the screen is gone, _isDisposed is tested first.
    if (_isDisposed || waitForFinger(bind<&UserProfileScreen::rebuildRows>(this)))
        return;
    m_rows->build();
    drawView();
}

// --- Layout ---

void UserProfileScreen::drawView()
{
    m_topBar->drawView(_width);
    const int top = TopBarScreen::trueHeight();
    m_panel->view()->setY(top);
    m_panel->setWidthAndHeight(_width, _height - top, false);
    if (!m_user)
        return;
    const auto centre = [this](Node& part, int y) {
        part.setPosition(int((_width - part.width()) / 2), y);
        return int(y + part.height());
    };
    const int side = 2 * largestRadius({_width, _height});
    // The avatar keeps the radius it was built with and is only scaled. Built at 200 and shown on
    // a page that now allows 30, it gets 60 / 400 = 0.15.
    m_avatar->setScale(side / (2.0 * m_avatarRadius));
    m_avatar->setPosition((_width - side) / 2, Config::FINGER_SIZE());
    int y = Config::FINGER_SIZE() + side + wideGap();
    if (m_phone)
        y = centre(*m_phone, y) + Config::MARGIN();
    if (m_status)
        y = centre(*m_status, y) + wideGap();
    if (const auto ban = m_user->banRavloVO(); ban && m_sticker) {
        m_sticker->draw(*ban, _width - 4 * Config::DOUBLE_MARGIN());
        // The gap above is cut from two double margins to one. With a double margin of 20 and a
        // status ending at 500, y is 540 and the sticker starts at 520; at a height of 60 the next
        // part begins at 600.
        m_sticker->setPosition(wideGap(), y - Config::DOUBLE_MARGIN());
        y = int(m_sticker->y() + m_sticker->height()) + Config::DOUBLE_MARGIN();
    }
    y = placeButtons(y) + wideGap();
    m_rows->layOut({sideMargin(), y}, _width - 2 * sideMargin());
    // The rows may be rebuilt before the first activation, and their new buttons have to be hidden
    // again so that appear() can bring them in.
    if (m_isFirstTime)
        for (const auto& button : m_rows->buttons())
            button->hide();
    m_panel->update();
}

// Gives the y below them.
int UserProfileScreen::placeButtons(int y)
{
    const int step = buttonSide() + Config::DOUBLE_MARGIN();
    // The last button needs no gap after it, so one double margin is given back. With a width of
    // 640, sides of 100 and gaps of 20, three buttons start at (640 - 360 + 20) / 2 = 150 and end
    // at 490, leaving 150 on both sides.
    double x = (_width - int(m_buttons.size()) * step + Config::DOUBLE_MARGIN()) / 2.0;
    for (const auto& button : m_buttons) {
        button->setPosition(int(x), y);
        x += step;
    }
    return y + buttonSide();
}

void UserProfileScreen::appear()
{
    std::vector<std::shared_ptr<BitmapButton>> all = m_buttons;
    for (const auto& button : m_rows->buttons())
        all.push_back(button);
    // The count runs on from the round buttons into those of the rows, so they form one sequence:
    // 0.10 for the first, 0.15 for the second, and with three round buttons 0.25 for the first in
    // the rows.
    int place = appearAfterSteps;
    for (const auto& button : all)
        button->show(appearTime, appearStep * place++, true, appearScale, 0);
}

void UserProfileScreen::drawViewLang()
{
    if (m_user)
        rebuildRows();
}

// --- What others tell ---

void UserProfileScreen::onFullData()
{
    // The signal names no user, so the person's own state decides whether it matters here.
    if (!m_user->setted())
        return;
    // He may also have a new name or picture.
    m_topBar->updateTitle(m_user->getDisplayName());
    m_avatar->update();
    // Only the first full profile takes this path to the sticker and the rows. Later signals
    // refresh just the title and the avatar.
    if (!std::exchange(m_isComplete, true))
        onBanUpdated(m_user->uid());
}

void UserProfileScreen::onOnlineChanged(const std::shared_ptr<OnlineStatus>& status)
{
    if (m_status && status && status->uid == m_user->uid())
        drawStatus();
}

void UserProfileScreen::onBanUpdated(const QString& uid)
{
    // The marks are redrawn whichever user the signal is about; the sticker and the rows only for
    // this one. The test for an empty uid matters because a person without one would otherwise
    // match an empty signal.
    m_avatar->drawMarks();
    if (uid.isEmpty() || uid != m_user->uid())
        return;
    updateSticker();
    rebuildRows();
}

void UserProfileScreen::onViewerOpened() { deactivateScreen(); }

void UserProfileScreen::onViewerClosed()
{
    // The viewer may close while something else still covers the main layer, and then the screen
    // has to stay inactive.
    if (!MobileGui::isMainLayerCovered())
        activateScreen();
}

// --- Taps ---

void UserProfileScreen::onPhone() { Application::openLink("tel:+" + m_user->phone()); }

void UserProfileScreen::onChat()
{
    const auto action = make<StartChatWithUidAction>();
    action->setAdditionalData(make<TextValue>(m_user->uid()));
    action->execute();
}

void UserProfileScreen::onCall()
{
    // The connection is tested before the socket, so a device that is offline gets the message
    // about the internet and not the one about the network status.
    if (!NetworkManager::isConnected()) {
        DialogManager::alert({.title = Lang::textAlert, .text = Lang::alertProvideInternetConnection});
        return;
    }
    if (!WS::connected()) {
        DialogManager::alert({.title = Lang::textAttention, .text = Lang::checkNetworkStatus});
        return;
    }
    CallManager::place({
        .userUID = m_user->uid(),
        .backScreen = &Screens::UserProfileScreen,
        .backScreenData = _data,
        .userName = m_user->getDisplayName(),
        .userAvatar = m_avatar->largeUrl(),
    });
}

void UserProfileScreen::onMoney()
{
    const auto gift = make<GiftData>();
    gift->user = m_user.get();
    gift->type = GiftType::MONEY_TRANSFER;
    Gifts::startSendMoney(gift);
}

void UserProfileScreen::onInvite()
{
    // Read from the data and not from m_user, because personOf may have unwrapped the entry. It is
    // still there, as only people with a uid have their record replaced in initScreen.
    const auto entry = std::dynamic_pointer_cast<PhonebookUserVO>(_data->additionalData);
    if (entry && !entry->phone().isEmpty())
        PhonebookManager::invite(entry);
}

// --- Life ---

void UserProfileScreen::activateScreen()
{
    if (_isDisposed || LightBox::isShowing())
        return;
    BaseScreen::activateScreen();
    m_topBar->activate();
    m_panel->enable();
    if (!m_user)
        return;
    m_avatar->activate();
    if (m_phone)
        m_phone->activate();
    for (const auto& button : m_buttons)
        button->activate();
    m_rows->activate();
    UsersManager::S_ONLINE_CHANGED.add(bind<&UserProfileScreen::onOnlineChanged>(this));
    // Online changes are heard only while the screen is active, so the status is redrawn to catch
    // up with what was missed.
    if (m_status)
        drawStatus();
    // What follows happens once in the screen's life. Coming back from the viewer or another
    // screen neither loads the large picture again nor replays the buttons.
    if (!std::exchange(m_isFirstTime, false))
        return;
    UsersManager::registrateUserUID(m_user->uid());
    m_avatar->loadLarge();
    appear();
}

void UserProfileScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    m_topBar->deactivate();
    m_panel->disable();
    if (m_rows)
        m_rows->deactivate();
    // Matches the add in activateScreen, so an inactive screen does not redraw its status.
    UsersManager::S_ONLINE_CHANGED.remove(bind<&UserProfileScreen::onOnlineChanged>(this));
    for (const auto& button : m_buttons)
        button->deactivate();
    if (m_phone)
        m_phone->deactivate();
    if (m_avatar)
        m_avatar->deactivate();
}

void UserProfileScreen::dispose()
{
    // Guards against a second call while disposal is still under way.
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    if (m_rows)
        m_rows->dispose();
    for (const auto& button : m_buttons)
        button->dispose();
    if (m_phone)
        m_phone->dispose();
    if (m_sticker)
        m_sticker->dispose();
    if (m_avatar)
        m_avatar->dispose();
    m_topBar->dispose();
    m_panel->dispose();
    // Released last, since the avatar and the rows were made with this same user and are disposed
    // above.
    m_user.release();
}
