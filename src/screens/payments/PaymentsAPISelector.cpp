/*
 * Shows one half of the screen for each of two payments servers and lets the user enter one of
 * them. initScreen() puts a spinner in both halves and, after a short wait, check() listens to the
 * signals of PayAPIManager and starts the check. Each answer reaches onChecked(), which swaps the
 * spinner for a button; a tap on it repeats the check, opens an account or selects the server and
 * tells S_ON_SELECT_API. The table of servers and m_halves share their index, and a half that
 * still has a spinner counts as not answered yet.
 */
#include "screens/payments/PaymentsAPISelector.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/IconButton.h"
#include "gui/components/Preloader.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double beforeCheck = 0.5; // seconds
constexpr double showTime = 0.3;
constexpr double saveDelay = 0.4;
constexpr double paleAlpha = 0.4;
constexpr double titleSize = 0.34; // fingers
constexpr double subtitleSize = 0.22;
constexpr double smallerBy = 0.1; // a text that has no room
constexpr double smallestPart = 0.5;
// Gaps may shrink to this part of their full size before drawHalf() tries smaller letters.
constexpr double narrowestGap = 0.4; // of what it is where there is room
constexpr Rgb savedGround = AppTheme::GREY_DARK;
constexpr Rgb unsavedGround = 0xDDE4E9;
constexpr Rgb textColour = AppTheme::GREY_DARK;

int barHeight() { return Config::fingers(0.85); }
// Header and footer hold a bar plus the strip that the system keeps at that edge, so the halves
// between them stay clear of both.
int header() { return Config::APPLE_TOP_OFFSET() + barHeight(); }
int footer() { return Config::APPLE_BOTTOM_OFFSET() + barHeight(); }
int edge() { return int(1.6 * Config::DOUBLE_MARGIN()); } // of a half's content
int iconSize() { return barHeight() / 2; }
}

// What differs between the servers, as data and functions. The functions ask PayAPIManager at the
// time of the call, so a row holds no state that could grow old.
struct PaymentsAPISelector::Server {
    const char* name;
    IconId logo;
    IconId ground;
    LangText title;
    LangText subtitle;
    LangText login;
    LangText open;
    bool (*isChecked)();
    bool (*hasError)();
    bool (*hasTimestampError)();
    bool (*hasAccount)();
    void (*select)();
    void (*openAccount)();
};

// The order is fixed: onSwissChecked() and onSwissTap() use index 0, onEuropeChecked() and
// onEuropeTap() index 1. Swapped rows would tie the answers of one server to the half of the
// other.
const PaymentsAPISelector::Server PaymentsAPISelector::servers[2] = {
    {PayAPIManager::SWISS_API_NAME, IconId::SwissLogo, IconId::SWFLinesPattern, Lang::swissBankTitle,
        Lang::swissBankSubtitle, Lang::loginToSwissButton, Lang::openSwissAccountButton,
        &PayAPIManager::isSwissApiChecked, &PayAPIManager::hasErrorGettingSwissAPI,
        &PayAPIManager::hasSwissTimestampError, &PayAPIManager::hasSwissAccount, &PayAPIManager::selectSwissAPI,
        &PayAPIManager::openSwissQEN},
    {PayAPIManager::EUROPE_API_NAME, IconId::EuropeLogo, IconId::PaymentsBackground, Lang::europeBankTitle,
        Lang::europeBankSubtitle, Lang::loginToEuropeButton, Lang::openEuropeAccountButton,
        &PayAPIManager::isEuropeApiChecked, &PayAPIManager::hasErrorGettingEuropeAPI,
        &PayAPIManager::hasEuropeTimestampError, &PayAPIManager::hasEuropeAccount, &PayAPIManager::selectEuropeAPI,
        &PayAPIManager::openEuropeQEN},
};

void PaymentsAPISelector::construct()
{
    Sprite::construct();
    m_back = make<IconButton>(IconId::ICON_LEFT, Config::fingers(0.4), AppTheme::WHITE);
    const int around = Config::fingers(0.3);
    m_back->setOverflow(around, around, around, around);
    m_back->tapCallback = &PaymentsAPISelector::onBack;
    m_ribbon = make<Picture>();
    addChild(m_back);
    addChild(m_ribbon);

    // In the order of the halves, as the loop below takes them by index.
    const std::array taps {
        Callback<QString>(bind<&PaymentsAPISelector::onSwissTap>(this)),
        Callback<QString>(bind<&PaymentsAPISelector::onEuropeTap>(this)),
    };
    for (std::size_t i = 0; i < m_halves.size(); ++i) {
        Half& half = m_halves[i];
        half.logo = make<Picture>();
        half.text = make<Picture>();
        half.button = make<BitmapButton>();
        half.button->setStandartButtonParams();
        half.button->cancelOnVerticalMovement = true;
        half.button->tapCallback = taps[i];
        // Stays hidden until onChecked() has drawn a face for it.
        half.button->hide();
        addChild(half.logo);
        addChild(half.text);
        addChild(half.button);
    }
    m_save = make<BitmapButton>();
    m_save->setStandartButtonParams();
    m_save->setDownScale(1);
    m_save->tapCallback = bind<&PaymentsAPISelector::onSaveSelectionTap>(this);
    m_save->hide();
    addChild(m_save);
}

// --- The check ---

void PaymentsAPISelector::initScreen(int width, int height)
{
    m_width = width;
    m_height = height;
    // Puts both halves back to waiting. A spinner may be left from an earlier call whose answer
    // has not come, so it is disposed before a new one takes its place.
    for (Half& half : m_halves) {
        half.button->hide();
        if (half.spinner)
            half.spinner->dispose();
        half.spinner = make<Preloader>(Config::fingers(0.4));
        addChild(half.spinner);
        half.spinner->show();
    }
    // Comes after the spinners are made: drawHalf() then places them and draws no face from the
    // state of an earlier check.
    drawView();
    // A second call within the wait starts the wait anew, so that one check runs and not two.
    Delayed::cancel(bind<&PaymentsAPISelector::check>(this));
    Delayed::seconds(beforeCheck, bind<&PaymentsAPISelector::check>(this));
}

void PaymentsAPISelector::check()
{
    // Listening starts before the check, or an answer given within checkAPIS() itself would be
    // missed.
    PayAPIManager::S_SWISS_API_CHECKED.add(bind<&PaymentsAPISelector::onSwissChecked>(this));
    PayAPIManager::S_EUROPE_API_CHECKED.add(bind<&PaymentsAPISelector::onEuropeChecked>(this));
    PayAPIManager::checkAPIS();
}

void PaymentsAPISelector::onChecked(std::size_t index)
{
    const Server& server = servers[index];
    Half& half = m_halves[index];
    // The face is drawn before the button appears, as it depends on what the check found.
    drawFace(index);
    half.button->show(showTime, 0, false);
    // The member is emptied first: from here on drawHalf() takes the half as answered and redraws
    // its button, while the local pointer lets the spinner finish hiding.
    if (const auto spinner = std::exchange(half.spinner, nullptr))
        spinner->hide(true);
    if (server.hasError() && server.hasTimestampError())
        DialogManager::alert(
            {.title = Lang::wrongPaymentsTimestampDialogTitle, .text = Lang::wrongPaymentsTimestampDialogBody});
    // The answers may come in either order; the one that completes the pair brings the save
    // button.
    if (servers[0].isChecked() && servers[1].isChecked())
        m_save->show(showTime, saveDelay, false);
    updateSaveButtonActivity();
}

void PaymentsAPISelector::drawFace(std::size_t index)
{
    const Server& server = servers[index];
    LangText text = server.open;
    // An error outranks the account, since after a failed check it is not known whether there is
    // one. Without an error the label offers the login to who has an account, and the opening of
    // one to who has none.
    if (server.hasError())
        text = server.hasTimestampError() ? Lang::wrongPaymentsTimestampButton : Lang::errorDuringLogin;
    else if (server.hasAccount())
        text = server.login;
    // Only the offer to open an account goes without an icon.
    const bool hasIcon = server.hasError() || server.hasAccount();
    const int side = iconSize();
    m_halves[index].button->setBitmapData(
        UI::renderButtonWithIcon({
            .text = text,
            .width = double(std::max(1, m_halves[index].box.width() - 2 * Config::DOUBLE_MARGIN())),
            .height = double(Config::FINGER_SIZE()),
            .textColor = AppTheme::WHITE,
            .fillColor = AppTheme::GREEN_MEDIUM,
            .sideColor = AppTheme::GREEN_DARK,
            .borderRadius = double(AppTheme::BUTTON_CORNER_RADIUS()),
            .fontSize = 0.28 * Config::FINGER_SIZE(),
            .icon = hasIcon ? make<Picture>(makeIcon(IconId::IconLogout, side, side, AppTheme::WHITE)) : nullptr,
        }),
        true);
}

// --- The choice ---

void PaymentsAPISelector::onTap(std::size_t index)
{
    // Follows the same order as drawFace(), so that a tap does what the label says. Both read the
    // server's state anew.
    const Server& server = servers[index];
    if (server.hasError()) {
        PayAPIManager::checkAPIS(true);
        return;
    }
    if (!server.hasAccount()) {
        server.openAccount();
        return;
    }
    // A session that is running is told to log out before the other server is selected.
    if (PayManager::isInitialized())
        PayManager::S_LOGOUT_CALL.invoke();
    server.select();
    // All of PayAPIManager's fields are set before the signal, because its listeners read the
    // choice from there.
    PayAPIManager::selectedAPI = QString::fromLatin1(server.name);
    PayAPIManager::needSelectAPI = false;
    // Without the wish to save, an earlier kept choice is left as it is.
    if (m_savesSelection)
        PayAPIManager::keptAPI = PayAPIManager::selectedAPI;
    // Stands last: a listener may dispose the panel, so nothing of it should be touched
    // afterwards.
    S_ON_SELECT_API.invoke();
}

void PaymentsAPISelector::onSaveSelectionTap()
{
    // Only the wish is noted and shown; onTap() writes it down together with the server chosen.
    m_savesSelection = !m_savesSelection;
    drawSaveButton();
}

// Who has an account on one server alone has nothing to remember.
void PaymentsAPISelector::updateSaveButtonActivity()
{
    const bool hasChoice = std::ranges::all_of(
        servers, [](const Server& server) { return server.isChecked() && !server.hasError() && server.hasAccount(); });
    // Without a choice the button stays in view but pale.
    m_save->setAlpha(hasChoice ? 1 : paleAlpha);
    // m_isActive counts too, or an answer that comes while the screen is inactive would make the
    // button react to taps.
    setActive(hasChoice && m_isActive, m_save);
}

void PaymentsAPISelector::onBack() { MobileGui::S_BACK_PRESSED.invoke(); }

// --- Looks ---

void PaymentsAPISelector::setSize(int width, int height)
{
    // An unchanged size is not worth a redraw, which renders texts, icons and grounds again.
    if (width == m_width && height == m_height)
        return;
    m_width = width;
    m_height = height;
    drawView();
}

void PaymentsAPISelector::drawView()
{
    graphics().clear();
    // The area between header and footer; both halves start as the whole of it and are then cut.
    QRect first(0, header(), m_width, m_height - header() - footer());
    QRect second = first;
    // A phone that lies has no room for one above the other.
    if (m_width > m_height) {
        first.setWidth(m_width / 2);
        second.setLeft(first.x() + first.width());
    } else {
        first.setHeight(int(std::round(first.height() / 2.0)));
        // setTop() moves the upper edge and keeps the lower one, so the second half takes exactly
        // what the first leaves. Of 801 pixels the first gets 401 and the second 400; setLeft()
        // does the same for the width.
        second.setTop(first.y() + first.height());
    }
    m_halves[0].box = first;
    m_halves[1].box = second;
    drawHalves();
    graphics().fillRect(0, 0, m_width, header(), AppTheme::RED_MEDIUM);
    // Centred in the bar alone, without the strip above it. With a strip of 40, a bar of 85 and a
    // button of 45 the top is 125 - 85 + 20 = 60.
    m_back->setPosition(Config::DOUBLE_MARGIN(), int(header() - barHeight() + (barHeight() - m_back->height()) / 2));

    m_ribbon->setBitmap(makeIcon(IconId::ServerRibbon, first.width() / 4, Config::FINGER_SIZE()));
    // Ends at the right edge of the first half, which is the middle of the screen when the phone
    // lies.
    m_ribbon->setPosition(first.width() - m_ribbon->width(), header() + Config::DOUBLE_MARGIN());
    drawSaveButton();
}

// The grounds take longest; they are drawn beside while the rest is made.
void PaymentsAPISelector::drawHalves()
{
    const auto beginGround
        = [this](std::size_t index) { return beginIcon(servers[index].ground, m_halves[index].box.size(), true); };
    // Both are begun before any half is drawn; the calls of grounds[i]() further down fetch the
    // results. The boxes must be set by now, as they give the sizes.
    const std::array grounds {beginGround(0), beginGround(1)};
    for (std::size_t i = 0; i < m_halves.size(); ++i)
        drawHalf(i);
    for (std::size_t i = 0; i < m_halves.size(); ++i) {
        const QRect& box = m_halves[i].box;
        graphics().fillRect(box.x(), box.y(), box.width(), box.height(), AppTheme::WHITE);
        // The shift lays the corner of the picture on the corner of the box; without it the
        // pattern would be counted from the corner of the panel.
        graphics().beginBitmapFill(grounds[i](), Matrix::translation(box.x(), box.y()));
        graphics().drawRect(box.x(), box.y(), box.width(), box.height());
        graphics().endFill();
    }
}

std::shared_ptr<ImageBitmapData> PaymentsAPISelector::renderText(const Server& server, int width, double part)
{
    // Each line carries its own size in the markup, and `part` scales both, so title and subtitle
    // keep their proportion. With a finger of 100 and a part of 0.9 they are about 31 and 20 high.
    const auto line = [part](LangText text, double size) {
        return "<font size=\"" + QString::number(Config::fingers(part * size)) + "\">" + text.text() + "</font>";
    };
    return UI::renderText({
        .text = line(server.title, titleSize) + "<br>" + line(server.subtitle, subtitleSize),
        .width = double(std::max(1, width)),
        .align = Align::Left,
        .fontSize = part * titleSize * Config::FINGER_SIZE(),
        .wordWrap = true,
        .textColor = textColour,
        .isTransparent = true,
        .isHtml = true,
    });
}

void PaymentsAPISelector::drawHalf(std::size_t index)
{
    const Server& server = servers[index];
    Half& half = m_halves[index];
    const QRect& box = half.box;
    // The logo is fitted into these bounds and may turn out lower than a finger, so its real
    // height is used from here on.
    half.logo->setBitmap(makeIcon(server.logo, int(0.6 * box.width()), Config::FINGER_SIZE()));
    const int left = box.x() + Config::DOUBLE_MARGIN();
    // Makes up for a low logo: with full gaps the text starts a finger and a margin below the
    // logo's top, whatever the logo's height, and so at the same level in halves that lie side by
    // side.
    const double belowLogo = Config::FINGER_SIZE() + Config::MARGIN() - half.logo->height();
    // The text must not run under the button: the gaps give way first, then the letters.
    double gapPart = 1;
    double textPart = 1;
    // `room` is what logo, text, button and the margin above the button leave for the gaps. Say
    // finger 100, margin 10, edge 32 and a logo of 80: the full gaps are 64 + 30 = 94. In a box of
    // 350 a text of 150 leaves 10, a part of 0.11, so the text is rendered again at 0.9. If it is
    // then 120 high, 40 are left, a part of 0.43, and the loop ends. The letters shrink to about
    // half at most.
    do {
        UI::replaceBitmap(*half.text, renderText(server, box.width() - 2 * Config::DOUBLE_MARGIN(), textPart));
        const double room
            = box.height() - half.logo->height() - half.text->height() - Config::MARGIN() - Config::FINGER_SIZE();
        gapPart = std::min(1.0, room / (2 * edge() + belowLogo));
        textPart -= smallerBy;
    } while (gapPart < narrowestGap && textPart >= smallestPart);

    // The same distance above the logo and below the button.
    const int margin = int(gapPart * edge());
    half.logo->setPosition(left, box.y() + margin);
    half.text->setPosition(left, int(half.logo->y() + half.logo->height() + gapPart * belowLogo));
    const int buttonTop = box.y() + box.height() - margin - Config::FINGER_SIZE();
    half.button->setPosition(left, buttonTop);
    // The spinner marks the middle of the place where the button will be. An answered half gets a
    // new face instead, as the width of its box may have changed.
    if (half.spinner)
        half.spinner->setPosition(box.x() + box.width() / 2, buttonTop + Config::FINGER_SIZE() / 2);
    else
        drawFace(index);
}

void PaymentsAPISelector::drawSaveButton()
{
    const Rgb colour = m_savesSelection ? AppTheme::WHITE : AppTheme::GREY_MEDIUM;
    const Rgb ground = m_savesSelection ? savedGround : unsavedGround;
    const IconId icon = m_savesSelection ? IconId::CheckOnIcon : IconId::doneRoundIcon3;
    m_save->setBitmapData(UI::renderButtonWithIcon({
                              .text = Lang::rememberMyChoice,
                              .width = double(m_width),
                              .height = double(barHeight()),
                              .textColor = colour,
                              .fillColor = ground,
                              .sideColor = ground,
                              .sideHeight = 0,
                              .fontSize = 0.28 * Config::FINGER_SIZE(),
                              .icon = make<Picture>(makeIcon(icon, iconSize(), iconSize(), colour)),
                              .bottomOffset = double(Config::APPLE_BOTTOM_OFFSET()),
                          }),
        true);
    // The bar and the bottom offset together are as high as footer(), the strip that the halves
    // leave free.
    m_save->setPosition(0, m_height - footer());
}

void PaymentsAPISelector::drawViewLang()
{
    if (m_isDisposed)
        return;
    drawView();
    // A half that still waits is passed over; its own signal will call onChecked().
    for (std::size_t i = 0; i < m_halves.size(); ++i)
        if (servers[i].isChecked() && !m_halves[i].spinner)
            onChecked(i);
}

// --- Life ---

void PaymentsAPISelector::activateScreen()
{
    if (m_isDisposed)
        return;
    // Set before updateSaveButtonActivity(), which reads it.
    m_isActive = true;
    m_back->activate();
    for (const Half& half : m_halves)
        half.button->activate();
    // The save button is not simply activated with the others, because it also depends on what
    // both servers answered.
    updateSaveButtonActivity();
}

void PaymentsAPISelector::deactivateScreen()
{
    if (m_isDisposed)
        return;
    m_isActive = false;
    m_back->deactivate();
    for (const Half& half : m_halves)
        half.button->deactivate();
    m_save->deactivate();
}

void PaymentsAPISelector::dispose()
{
    // Marks the panel before anything is taken apart, so a second call finds nothing to do.
    if (std::exchange(m_isDisposed, true))
        return;
    // The panel may go within the wait; the check would then still run and add listeners to a
    // panel that is gone.
    Delayed::cancel(bind<&PaymentsAPISelector::check>(this));
    PayAPIManager::S_SWISS_API_CHECKED.remove(bind<&PaymentsAPISelector::onSwissChecked>(this));
    PayAPIManager::S_EUROPE_API_CHECKED.remove(bind<&PaymentsAPISelector::onEuropeChecked>(this));
    for (const Half& half : m_halves) {
        if (half.spinner)
            half.spinner->dispose();
        half.button->dispose();
        UI::destroy(half.text);
    }
    m_back->dispose();
    m_save->dispose();
    removeFromParent();
}
