/*
 * Builds the settings tab: the user's picture, names and phone number above a column of rows, with
 * the version at the foot. addRows chooses the rows from the present state of account, referral,
 * language and ban; when that state changes, rebuild clears the column, chooses again and lays all
 * out. Smaller news, such as a changed profile, only sets the switches and redraws. The account
 * check and the referral check run one after the other from initScreen. Taps pass only while the
 * screen is active and the avatar has not locked it, which updateActivity decides.
 */
#include "screens/SettingsScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/LinkRow.h"
#include "data/screenAction/customActions/OpenOrbifynProfileAction.h"
#include "gui/button/IconButton.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/SettingsColumn.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "gui/list/renderers/ListLinkWithIcon.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "screens/userProfile/OwnAvatar.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/errors/tellFailure.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayConfig.h"
#include "sys/pointerManager/waitForFinger.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/settings/GlobalSettings.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "utils/TextUtils.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
constexpr Rgb greyBlue = 0x6E92AF;

int avatarSide() { return 3 * Config::FINGER_SIZE(); }
int pencilHeight() { return Config::fingers(0.4); }
// Makes the touch area one finger high: with a finger of 100 and a pencil of 40, each side gets 30
// more.
int pencilMargin() { return (Config::FINGER_SIZE() - pencilHeight()) / 2; }
int languageSpinnerSide() { return Config::fingers(0.4); }
int languageSpinnerMargin() { return Config::fingers(0.2); }
double nameSize() { return Config::fingers(0.4); }
double nicknameSize() { return Config::fingers(0.3); }
double smallSize() { return Config::fingers(0.28); }

// Gives a picture of one line, cut short where the text is wider than the room.
std::shared_ptr<ImageBitmapData> drawLine(const QString& text, double size, Rgb colour, double room)
{
    return TextUtils::createTextFieldData({
        .text = text,
        .width = room,
        .multiline = false,
        .fontSize = size,
        .textColor = colour,
        .truncate = true,
    });
}

QString versionText()
{
    return Lang::textVersion + QStringLiteral(" %1;   ").arg(QLatin1String(Config::VERSION)) + Lang::morvanePayments
        + QStringLiteral(": ") + QLatin1String(PayConfig::VERSION);
}

// An account known locally counts at once; what the server says counts only after its check has
// ended.
bool hasSwissAccount()
{
    return PayAPIManager::hasSwissAccountLocal()
        || (PayAPIManager::isSwissApiChecked() && PayAPIManager::hasSwissAccount());
}

// The server tells the gender of who has proved his identity.
bool isIdentified() { return Auth::myProfile() && !Auth::myProfile()->gender().isEmpty(); }

// A proved identity is enough by itself. Otherwise all three must hold: the check has ended, the
// referral programme is available and there is an account.
bool hasProgrammes()
{
    return isIdentified()
        || (PayAPIManager::isSwissApiChecked() && ReferralProgram::isAvaliable() && PayAPIManager::hasSwissAccount());
}
}

void SettingsScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_panel->setRoomBelow(Config::MARGIN());
    m_avatar = make<OwnAvatar>(avatarSide());
    m_avatar->onLock = bind<&SettingsScreen::setLocked>(this);
    m_name = make<BitmapButton>();
    m_pencil = make<IconButton>(IconId::EditIcon, pencilHeight(), greyBlue);
    m_pencil->setOverflow(pencilMargin(), pencilMargin(), pencilMargin(), pencilMargin());
    // The name and the pencil act as one button, both leading to the form for the user's details.
    for (const auto& button : {m_name, std::shared_ptr<BitmapButton>(m_pencil)}) {
        button->scrollAlong();
        button->tapCallback = bind<&SettingsScreen::onNameTap>(this);
    }
    m_name->setStandartButtonParams();
    m_nickname = make<Picture>();
    m_phone = make<Picture>();
    m_version = make<Picture>();
    m_column = make<SettingsColumn>(m_panel);
    m_panel->addObject(m_avatar);
    for (const auto& part : Nodes {m_name, m_pencil, m_nickname, m_phone, m_version})
        m_panel->addObject(part);
    _view->addChild(m_panel->view());
}

void SettingsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = Lang::textSettings;
    // The rows come before the listeners, since onProfile and onPushStatus use m_rating and
    // m_notifications, which are set here.
    addRows();
    checkAccount();
    hear<Auth::AUTH_DATA_UPDATED>(bind<&SettingsScreen::onProfile>(this));
    hear<Auth::S_PROFILE_CHANGE>(bind<&SettingsScreen::onProfile>(this));
    hear<WSClient::S_PUSH_GLOBAL_STATUS>(bind<&SettingsScreen::onPushStatus>(this));
    hear<UsersManager::S_TOAD_UPDATED>(bind<&SettingsScreen::onMarks>(this));
    hear<PaidBan::S_USER_BAN_UPDATED>(bind<&SettingsScreen::onBan>(this));
}

// --- The column ---

void SettingsScreen::rebuild()
{
    // While a finger is down, this same method is handed over to run later and the rows stay, so
    // that none vanishes under a touch.
    if (_isDisposed || waitForFinger(bind<&SettingsScreen::rebuild>(this)))
        return;
    m_column->clear();
    addRows();
    drawView();
}

std::shared_ptr<SettingsRow> SettingsScreen::addLink(IconId icon, const QString& title, const Callback<>& onTap)
{
    return m_column->addRow({.icon = icon, .title = title, .hasArrow = true, .onTap = onTap});
}

// The order of the calls is the order on the screen. Both rebuild and initScreen come here, and
// rebuild empties the column first, or the rows would stand twice.
void SettingsScreen::addRows()
{
    using This = SettingsScreen;
    const bool hasAccount = hasSwissAccount();
    m_column->addRow({
        .icon = IconId::BankIcon,
        .title = hasAccount ? Lang::myAccount : Lang::openAccount,
        .isRed = !hasAccount,
        .onTap = bind<&This::onAccount>(this),
    });
    addSwitches();
    addLink(IconId::StatisticsIcon, Lang::sectionRavloMy, bind<&This::onStatistics>(this));
    addReferralRows();
    if (Auth::orbifynID() > 0)
        addLink(IconId::CommunityLogo, Lang::communityProfile, bind<&This::onCommunity>(this));
    // The old spinner was a child of a row that is gone. Forgetting it here keeps a rule that
    // placeLanguageSpinner relies on: where there is a spinner, there is a language row.
    m_languageSpinner = nullptr;
    m_language = LangManager::initialized()
        ? addLink(IconId::LanguagesIcon, Lang::setLanguage, bind<&This::onLanguage>(this))
        : nullptr;
    if (hasProgrammes() && PaidBan::isAvaliable())
        addBanRows();
    m_column->addRow({.icon = IconId::IconLogout, .title = Lang::logout, .onTap = bind<&This::onLogout>(this)});
}

void SettingsScreen::addSwitches()
{
    // Goes through a method of this screen, unlike the other switches, because the change needs a
    // connection and may have to be taken back.
    m_notifications = m_column->addRow({
        .icon = IconId::SWFSettingsIcon_notification,
        .title = Lang::textNotifications,
        .isOn = Auth::getPushNitificationsAllowed(),
        .onSwitch = bind<&SettingsScreen::onNotifications>(this),
    });
    m_column->addRow({
        .icon = IconId::MessageSoundIcon,
        .title = Lang::soundsOnMessages,
        .isOn = GlobalSettings::soundOnMessages(),
        .onSwitch = &GlobalSettings::setSoundOnMessages,
    });
    m_column->addRow({
        .icon = IconId::CallSoundIcon,
        .title = Lang::soundsOnCall,
        .isOn = GlobalSettings::soundOnCalls(),
        .onSwitch = &GlobalSettings::setSoundOnCalls,
    });
    m_rating = m_column->addRow({
        .icon = IconId::RatingIcon,
        .title = Lang::showRating,
        .isOn = Auth::showRating(),
        .onSwitch = &Auth::setShowRating,
    });
}

void SettingsScreen::addReferralRows()
{
    // Kept for activateScreen, which compares it with the state on return to see whether the row
    // for the code is out of date.
    m_offersCodeEntry = !hasProgrammes() && PayAPIManager::isSwissApiChecked() && ReferralProgram::canEnterCode();
    if (hasProgrammes()) {
        addLink(IconId::AddUserIcon, Lang::referralProgram, bind<&SettingsScreen::onReferralProgram>(this));
        addLink(IconId::IconLogout, Lang::oneClickPayments, bind<&SettingsScreen::onOneClick>(this));
    } else if (m_offersCodeEntry) {
        addLink(IconId::AddUserIcon, Lang::enterReferralCode, &ReferralProgram::enterCode);
    }
}

void SettingsScreen::addBanRows()
{
    using This = SettingsScreen;
    const auto& user = Auth::myProfile();
    SettingsRow::Content row {
        .icon = IconId::ProtectionIcon, .title = Lang::buyBanProtection, .onTap = &PaidBan::buyProtection};
    // A ban goes before protection: who is banned sees the red way out, who is protected sees his
    // protection, and anybody else is offered to buy it.
    if (user->banRavloVO())
        row = {
            .icon = IconId::KickIcon, .title = Lang::getOutOfJail, .isRed = true, .onTap = bind<&This::onUnban>(this)};
    else if (user->paidPanProtection())
        row = {.icon = IconId::ProtectionIcon, .title = Lang::banProtection, .onTap = bind<&This::onProtection>(this)};
    m_column->addRow(row);
    m_column->addRow({.icon = IconId::KickIcon, .title = Lang::myBans, .onTap = &PaidBan::showMyBans});
}

// --- Layout ---

void SettingsScreen::drawView()
{
    const int margin = Config::MARGIN();
    const int beside = Config::DOUBLE_MARGIN();
    // Rounds to whole pixels: a part 101 wide on a screen of 400 starts at 149.
    const auto centre = [this](Node& part, int y) { part.setPosition(int((_width - part.width()) / 2), y); };

    m_panel->setWidthAndHeight(_width, _height, false);
    centre(*m_avatar, Config::FINGER_SIZE());
    // From here each part starts where the one above ended: names, phone, column, version. A new
    // part has to pass its lower edge on in the same way.
    int y = drawNames(Config::FINGER_SIZE() + avatarSide() + 2 * margin);

    UI::replaceBitmap(*m_phone,
        drawLine('+' + QString::number(Auth::phone()), smallSize(), AppTheme::GREY_MEDIUM, _width - 2 * beside));
    centre(*m_phone, y + margin);
    y = m_column->layOut({beside, int(m_phone->y() + m_phone->height()) + margin}, _width - 2 * beside);
    UI::replaceBitmap(*m_version, drawLine(versionText(), smallSize(), AppTheme::GREY_MEDIUM, _width - 2 * beside));
    centre(*m_version, y + margin);
    // Waits for the column's layout, as it needs the height of the language row.
    placeLanguageSpinner();
    // Last, so that the panel measures its parts at their final places and sizes.
    m_panel->updateObjects();
    m_panel->update();
}

// Gives the y below.
int SettingsScreen::drawNames(int y)
{
    const int margin = Config::MARGIN();
    const double pencil = m_pencil->width();
    // The pencil's room is taken off on both sides, which keeps the name in the middle of the
    // screen. On 1000 with side margins of 40, a pencil of 40 and a margin of 20, 800 are left; a
    // name that fills them runs from 100 to 900 and the pencil starts at 940.
    const double room = _width - 2 * Config::DOUBLE_MARGIN() - 2 * pencil - 2 * margin;
    const QString name = Auth::hasOrbifynName() ? Auth::getOrbifynName() : Auth::username();
    m_name->setBitmapData(drawLine(name.isNull() ? "" : name, nameSize(), AppTheme::GREY_DARK, room), true);
    m_name->setPosition(int((_width - m_name->width()) / 2), y);
    m_pencil->setPosition(
        m_name->x() + m_name->width() + 2 * margin, int(y + (m_name->height() - m_pencil->height()) / 2));
    const int below = int(m_pencil->y() + m_pencil->height());

    const bool hasNickname = Auth::hasOrbifynName() && Auth::orbifynID() != 0;
    // Without a nickname the picture is emptied, so that one drawn earlier does not stay, and the
    // pencil's lower edge is returned instead.
    UI::replaceBitmap(*m_nickname,
        hasNickname
            ? drawLine(Auth::login(), nicknameSize(), AppTheme::RED_MEDIUM, _width - 2 * Config::DOUBLE_MARGIN())
            : nullptr);
    m_nickname->setPosition(int((_width - m_nickname->width()) / 2), below + margin);
    return hasNickname ? int(m_nickname->y() + m_nickname->height()) : below;
}

// --- What others tell ---

void SettingsScreen::checkAccount()
{
    // Three cases: the check still runs and is waited for; it has ended without an account, so a
    // referral is looked into; or there is an account and the rows are already right.
    if (!PayAPIManager::isSwissApiChecked())
        PayAPIManager::S_SWISS_API_CHECKED.add(bind<&SettingsScreen::onAccountChecked>(this));
    else if (!hasSwissAccount())
        checkReferral();
}

void SettingsScreen::onAccountChecked()
{
    // One answer is enough. The listener was added by hand and not through hear, so it is also
    // taken off by hand, here or in dispose.
    PayAPIManager::S_SWISS_API_CHECKED.remove(bind<&SettingsScreen::onAccountChecked>(this));
    if (hasSwissAccount())
        rebuild();
    else
        checkReferral();
}

// Whoever has no account yet may be somebody whom a friend has brought.
void SettingsScreen::checkReferral()
{
    // Heard first, in case the check answers at once.
    hear<ReferralProgram::S_UPDATED>(bind<&SettingsScreen::onReferral>(this));
    ReferralProgram::checkEnterCodeAvaliability();
}

void SettingsScreen::onReferral(bool success)
{
    if (success)
        rebuild();
}

// His names and his picture may have changed, too, or a change that he did not wait for was refused.
void SettingsScreen::onProfile()
{
    // The switches are set to what holds now, which also turns back one whose change was refused.
    // The rows stay, so no rebuild is needed.
    m_rating->setIsOn(Auth::showRating());
    m_notifications->setIsOn(Auth::getPushNitificationsAllowed());
    m_avatar->update();
    drawView();
}

void SettingsScreen::onPushStatus(bool allowed) { m_notifications->setIsOn(allowed); }

void SettingsScreen::onMarks() { m_avatar->drawMarks(); }

void SettingsScreen::onBan(const QString& uid)
{
    // The signal tells of bans of other users, too, which change nothing here.
    if (uid != Auth::uid())
        return;
    rebuild();
    m_avatar->drawMarks();
}

// --- Taps ---

void SettingsScreen::onNotifications(bool on)
{
    // Without a connection the wish would be lost.
    if (tellUnlessSent(WS::connected()))
        Auth::changeNotifications(on);
    else
        m_notifications->setIsOn(!on);
}

void SettingsScreen::onAccount()
{
    // Until the check has ended it is not known whether to open the account or the form for a new
    // one, so the tap does nothing.
    if (!PayAPIManager::isSwissApiChecked())
        return;
    // A check that has failed says nothing against an account known from before.
    const bool isKnown = PayAPIManager::hasSwissAccountLocal() && PayAPIManager::hasErrorGettingSwissAPI();
    if (!PayAPIManager::hasSwissAccount() && !isKnown) {
        PayAPIManager::openSwissQEN();
        return;
    }
    const auto data = make<PaymentsScreenData>();
    data->destinationAPI = PayAPIManager::SWISS_API_NAME;
    MobileGui::changeMainScreen(Screens::PaymentsScreen, data);
}

void SettingsScreen::onStatistics() { MobileGui::changeMainScreen(Screens::UserQuestionsStatScreen); }

void SettingsScreen::onReferralProgram() { MobileGui::changeMainScreen(Screens::ReferralProgramScreen); }

void SettingsScreen::onOneClick()
{
    // Set before the screen is opened, so that it finds the main account's API chosen.
    PayAPIManager::accountAPI = PayAPIManager::getMainAPI();
    const auto data = make<PaymentsScreenData>();
    data->backScreen = &Screens::RootScreen;
    MobileGui::changeMainScreen(Screens::PaymentsSettingsOneClickScreen, data);
}

void SettingsScreen::onCommunity() { make<OpenOrbifynProfileAction>(Auth::login())->execute(); }

void SettingsScreen::onLanguage()
{
    const auto languages = LangManager::getAvailableLanguages();
    if (languages.empty()) {
        DialogManager::alert({.title = Lang::textAlert, .text = Lang::pleaseTryLater});
        return;
    }
    std::vector<std::shared_ptr<LinkRow>> rows;
    // Each row gets the number of rows before it: 0, 1, 2. The same number comes back as the index
    // of the choice and must point to the same language in getAvailableLanguages().
    for (const auto& language : languages)
        rows.push_back(make<LinkRow>(language->fullLink, int(rows.size()), language->icon));
    DialogManager::showSelectItemDialog(pickerData<LinkRow>({
        .title = Lang::setLanguage,
        .rows = rows,
        .renderer = rendererOf<ListLinkWithIcon>,
        .onIndex = answerTo<&SettingsScreen::onLanguageChosen>(this),
    }));
}

void SettingsScreen::onLanguageChosen(int index)
{
    // A negative index means that nothing was chosen.
    if (_isDisposed || index < 0)
        return;
    // The row may be missing if the languages were not ready when the column was built. Otherwise
    // it turns into a sign of waiting: no arrow, no taps, a spinner in the arrow's place.
    if (m_language) {
        SettingsRow::Content content = m_language->content();
        content.hasArrow = false;
        m_language->setContent(content);
        m_language->setIsEnabled(false);
        m_languageSpinner = make<Preloader>(languageSpinnerSide());
        m_language->addChild(m_languageSpinner);
        placeLanguageSpinner();
        m_languageSpinner->show();
    }
    // Kept before the switch starts, as onLanguageSwitched compares it with the language then in
    // force, and the answer may come at once.
    m_wantedLanguage = LangManager::getAvailableLanguages()[size_t(index)]->id;
    LangManager::selectLangByIndex(index, answerTo<&SettingsScreen::onLanguageSwitched>(this));
}

void SettingsScreen::placeLanguageSpinner()
{
    // Counted within the row, which is narrower than the screen by a double margin on each side.
    // On 1000 with a double margin of 40 and a spinner margin of 20 the right edge is 900; a
    // spinner of 40 has its centre at 880.
    const double right = _width - 2 * Config::DOUBLE_MARGIN() - languageSpinnerMargin();
    if (m_languageSpinner)
        m_languageSpinner->setPosition(right - languageSpinnerSide() / 2.0, m_language->height() / 2);
}

// Or not: then the row gets its arrow back, too.
void SettingsScreen::onLanguageSwitched()
{
    // The answer does not say whether the switch worked, so the languages are compared. In both
    // cases the rebuild brings a fresh row, without spinner and in the language now in force.
    if (!_isDisposed && LangManager::model()->getCurrentLanguageID() != m_wantedLanguage)
        alertWhenFree({.title = Lang::textAlert, .text = Lang::pleaseTryLater});
    rebuild();
}

void SettingsScreen::onUnban() { PaidBan::paidUnbanUser(Auth::myProfile()); }

void SettingsScreen::onProtection() { PaidBan::showProtection(Auth::myProfile()); }

void SettingsScreen::onLogout()
{
    DialogManager::alert({
        .title = Lang::textWarning,
        .text = Lang::areYouSureLogout,
        .buttons = {Lang::logout, Lang::textCancel},
        .callback = ifAgreed([] { InvoiceManager::whenSettled([] { Auth::clearAuthorization(); }); }),
    });
}

void SettingsScreen::onNameTap() { MobileGui::changeMainScreen(Screens::EditUserInfoScreen); }

// --- Life ---

void SettingsScreen::setLocked(bool locked)
{
    m_isLocked = locked;
    updateActivity();
}

void SettingsScreen::updateActivity()
{
    // Two conditions from different sides, the screen's life and the avatar's lock. Since both
    // come together here, ending a lock on an inactive screen does not wake its buttons.
    const bool isOn = _isActivated && !m_isLocked;
    setActive(isOn, m_column, m_name, m_pencil, m_avatar);
    isOn ? m_panel->enable() : m_panel->disable();
}

void SettingsScreen::activateScreen()
{
    // The base goes first because updateActivity reads _isActivated, in deactivateScreen as well.
    BaseScreen::activateScreen();
    if (_isDisposed)
        return;
    // A code has been entered meanwhile, or it is too late for one.
    if (m_offersCodeEntry && !ReferralProgram::canEnterCode())
        rebuild();
    updateActivity();
}

void SettingsScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    updateActivity();
}

void SettingsScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    // The screen may go before the check has ended; without this the signal would still hold its
    // binding.
    PayAPIManager::S_SWISS_API_CHECKED.remove(bind<&SettingsScreen::onAccountChecked>(this));
    m_avatar->dispose();
    m_column->dispose();
    m_name->dispose();
    m_pencil->dispose();
    // The three pictures are emptied of the bitmaps that drawView and drawNames gave them.
    for (const auto& text : {m_nickname, m_phone, m_version})
        UI::replaceBitmap(*text, nullptr);
    m_panel->dispose();
}
