#include "screens/payments/settings/PaymentsSettingsScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/groupList/GroupListComponent.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "screens/payments/settings/PaymentsSettingsWebViewScreen.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/echo/echo.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayPassPrompt.h"
#include "sys/payments/PayReadiness.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/touchID/TouchIDManager.h"

namespace {
constexpr const char* touchRow = "signWithTouchID";
constexpr double betweenDialogs = 0.3; // seconds
constexpr double logoutShowTime = 0.4;
constexpr double logoutShowDelay = 0.3;

struct SettingsPage {
    const char* id;
    const ScreenClass* screen;
};
constexpr SettingsPage settingsPages[] = {
    {"personalDetails", &Screens::PaymentsSettingsPersonalDetailsScreen},
    {"verificationLimits", &Screens::PaymentsSettingsVerificationLimitsScreen},
    {"changePassword", &Screens::PaymentsSettingsChangePassScreen},
    {"oneClickPayments", &Screens::PaymentsSettingsOneClickScreen},
    {"notifications", &Screens::PaymentsBaseScreenTemplete},
    {"faq", &Screens::PaymentsSettingsWebViewScreen},
    {"termsAndConditions", &Screens::PaymentsSettingsWebViewScreen},
};

std::shared_ptr<TouchIDManager> touchManager()
{
    const auto& manager = MobileGui::touchIDManager;
    return manager && manager->isTouchIDAvailable() ? manager : nullptr;
}
}

void PaymentsSettingsScreen::createView()
{
    PaymentsBaseScreen::createView();
    m_pattern = make<Sprite>();
    _view->addChildAt(m_pattern, 0);

    const auto row
        = [this](IconId icon, const QString& label, const char* id, const char* type = ItemGroupList::TYPE_ARRAW) {
              return make<ItemGroupList>(ItemGroupList::Content {
                  .icon = icon,
                  .label = label,
                  .id = QString::fromLatin1(id),
                  .callback = bind<&PaymentsSettingsScreen::onRow>(this),
                  .type = QString::fromLatin1(type),
              });
          };
    for (auto& group : m_groups) {
        group = make<GroupListComponent>();
        m_panel->addObject(group);
    }
    m_groups[0]->add(Lang::myAccount,
        {
            row(IconId::IconPerson, Lang::personalDetails, "personalDetails"),
            row(IconId::IconLim, Lang::verificationLimits, "verificationLimits"),
        });
    GroupListComponent::Rows security {row(IconId::IconChangePass, Lang::changePassword, "changePassword")};
    if (touchManager())
        security.push_back(row(IconId::IconSign, Lang::signWithTouchID, touchRow, ItemGroupList::TYPE_SWITCH));
    security.push_back(row(IconId::IconLogout, Lang::oneClickPayments, "oneClickPayments"));
    m_groups[1]->add(Lang::security, security);
    m_groups[2]->add(Lang::aboutUs,
        {
            row(IconId::IconFaq, Lang::textFaq, "faq"),
            row(IconId::IconTerms, Lang::termsAndConditions, "termsAndConditions"),
        });

    m_logout = make<BitmapButton>();
    m_logout->setStandartButtonParams(BitmapButton::Press::Grows);
    m_logout->scrollAlong();
    m_logout->tapCallback = bind<&PaymentsSettingsScreen::onLogoutTap>(this);
    m_panel->addObject(m_logout);
    m_panel->setRoomBelow(Config::DOUBLE_MARGIN());
}

QString PaymentsSettingsScreen::title() const { return Lang::settings; }

void PaymentsSettingsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsBaseScreen::initScreen(data);
    drawLogout();
    m_logout->hide();
    m_logout->show(logoutShowTime, logoutShowDelay);
    showUnlock();
}

// --- Rows ---

void PaymentsSettingsScreen::onRow(const VOItemGL& row)
{
    // Also for who has no account yet.
    const bool isForAll = row.id == "faq" || row.id == "termsAndConditions";
    if (!isForAll && (!PayManager::accountInfo() || !PayReadiness::checkOptions()))
        return;
    if (row.id == QLatin1String(touchRow))
        setUnlock(row.switchSelected);
    else
        openPage(row.id);
}

void PaymentsSettingsScreen::openPage(const QString& id) const
{
    const auto data = make<WebPageData>();
    data->backScreen = &Screens::PaymentsSettingsScreen;
    if (id == "faq") {
        data->url = PayConfig::FAQ_URL();
        data->title = Lang::textFaq;
    } else if (id == "termsAndConditions") {
        data->url = PayConfig::TERMS_URL();
        data->title = Lang::termsAndConditions;
    }
    for (const SettingsPage& page : settingsPages)
        if (id == QLatin1String(page.id))
            MobileGui::changeMainScreen(*page.screen, data);
}

// --- Unlocking by fingerprint ---

void PaymentsSettingsScreen::showUnlock()
{
    if (const auto manager = touchManager())
        m_groups[1]->changeState(ItemGroupList::TYPE_SWITCH, touchRow, manager->useTouchID());
}

void PaymentsSettingsScreen::setUnlock(bool on)
{
    const auto manager = touchManager();
    if (!manager)
        return;
    if (!on) {
        manager->waite_on_switcher = false;
        manager->switchOnOff(false);
        return;
    }
    // It shows on only once the unlock really is.
    m_groups[1]->changeState(ItemGroupList::TYPE_SWITCH, touchRow, false);
    Delayed::seconds(betweenDialogs, bind<&PaymentsSettingsScreen::askForPassword>(this));
}

void PaymentsSettingsScreen::askForPassword()
{
    const auto manager = touchManager();
    if (_isDisposed || !manager)
        return;
    if (manager->secret().isEmpty())
        manager->waite_on_switcher = PayPassPrompt::open();
    else
        DialogManager::showPayPassTouchID(answerTo<&PaymentsSettingsScreen::onTouchPassword>(this));
}

void PaymentsSettingsScreen::onTouchPassword(int button, const QString& password)
{
    const auto manager = touchManager();
    if (button != 1 || _isDisposed || !manager)
        return;
    if (manager->secret() != password) {
        manager->waite_on_switcher = true;
        PayPassPrompt::check(password);
        return;
    }
    manager->saveTouchID(password, false);
    Delayed::seconds(betweenDialogs, bind<&PaymentsSettingsScreen::showUnlock>(this));
    ToastMessage::display(Lang::textSuccess);
}

// --- The way out ---

void PaymentsSettingsScreen::onLogoutTap()
{
    echo("PaymentsSettingsScreen", "onLogoutTap");
    DialogManager::alert({
        .title = Lang::textWarning,
        .text = Lang::areYouSureLogout,
        .buttons = {Lang::logout, Lang::textCancel},
        .callback = ifAgreed([] {
            PayManager::callLogout();
            PayManager::reset();
            MobileGui::changeMainScreen(Screens::PaymentsScreen, nullptr, 1);
        }),
    });
}

void PaymentsSettingsScreen::drawLogout()
{
    const int height = Config::FINGER_SIZE();
    const int iconSide = Config::fingers(0.4);
    const auto caption = make<Picture>(UI::renderText({
        .text = Lang::logout,
        .width = double(_width),
        .multiline = false,
        .fontSize = 0.4 * Config::FINGER_SIZE(),
        .textColor = AppTheme::WHITE,
        .isTransparent = true,
    }));
    const auto icon = make<Picture>(makeIcon(IconId::IconLogout, iconSide, iconSide, AppTheme::WHITE));
    icon->setPosition(height, (height - iconSide) / 2);
    caption->setPosition(icon->x() + icon->width() + Config::DOUBLE_MARGIN(), int((height - caption->height()) / 2));
    const auto pill = make<Sprite>();
    const double width = caption->x() + caption->width() + height;
    pill->graphics().beginFill(AppTheme::GREY_MEDIUM);
    pill->graphics().drawRoundRect(0, 0, width, height, height);
    pill->graphics().endFill();
    pill->addChild(icon);
    pill->addChild(caption);
    m_logout->setBitmapData(UI::getSnapshot(pill, QStringLiteral("PaymentsSettingsScreen.logout")), true);
    UI::destroy(caption);
}

// --- Looks ---

void PaymentsSettingsScreen::drawView()
{
    if (_isDisposing)
        return;
    double y = 0;
    for (const auto& group : m_groups) {
        group->setWidthAndHeight(_width);
        group->setY(y);
        y += group->height();
    }
    m_logout->setPosition(int((_width - m_logout->width()) / 2), y + Config::DOUBLE_MARGIN());
    PaymentsBaseScreen::drawView();
    if (m_patternSize == QSize(_width, _height))
        return;
    m_patternSize = {_width, _height};
    m_pattern->graphics().clear();
    m_pattern->graphics().beginBitmapFill(drawIcon(IconId::SWFLinesPattern, 4 * _height, _height));
    m_pattern->graphics().drawRect(0, 0, _width, _height);
    m_pattern->graphics().endFill();
}

// --- Life ---

void PaymentsSettingsScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsBaseScreen::activateScreen();
    m_logout->activate();
    TouchIDManager::S_NO_ASK_TOUCH_ID.add(bind<&PaymentsSettingsScreen::showUnlock>(this));
}

void PaymentsSettingsScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    PaymentsBaseScreen::deactivateScreen();
    m_logout->deactivate();
    TouchIDManager::S_NO_ASK_TOUCH_ID.remove(bind<&PaymentsSettingsScreen::showUnlock>(this));
}

void PaymentsSettingsScreen::dispose()
{
    if (_isDisposing)
        return;
    PaymentsBaseScreen::dispose();
    for (const auto& group : m_groups)
        group->dispose();
    m_logout->dispose();
}
