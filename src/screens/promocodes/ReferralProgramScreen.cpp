/*
 * Shows the user's referral code, earnings, statistics and latest invites, once the terms are out
 * of the way. initScreen() leads to checkTerms(), which opens either the terms or the programme;
 * showProgram() builds the content, draws it and asks for fresh data if what is known is old. The
 * figures live in ReferralProgram::myPromoData(), and drawContent() reads them anew when it runs.
 * A request locks the screen through setLocked() until onUpdated() redraws and unlocks it. A
 * change of lock, stage or activation ends in updateActivity().
 */
#include "screens/promocodes/ReferralProgramScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/IconButton.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "screens/promocodes/InvitesStrip.h"
#include "screens/promocodes/ReferralTerms.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/store/Store.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/Screens.h"
#include "utils/BaseGraphicsUtils.h"
#include "utils/DashedLine.h"
#include "utils/TextUtils.h"

#include <cmath>

namespace {
constexpr Rgb green = 0x77BF43;
constexpr Rgb paleGreen = 0xE4F2D9;
constexpr Rgb grey = 0x96A4B0;
constexpr Rgb linkColour = 0x9BA8B3;
constexpr Rgb linkFrame = 0xBDC0CD;
constexpr Rgb lineColour = 0xEEF1F4;
// In milliseconds: data loaded four minutes ago (240000) is kept, data six minutes old (360000) is
// asked for again.
constexpr qint64 freshFor = 5 * 60 * 1000;
const QString refreshButton = QStringLiteral("refreshBtn");

int margin() { return 2 * Config::MARGIN(); }
int gap() { return 3 * Config::MARGIN(); }
int lineThickness() { return std::max(1, Config::fingers(0.02)); }
double headingSize() { return Config::fingers(0.35); }
double largeSize() { return Config::fingers(0.5); }
double centsSize() { return Config::fingers(0.4); }
double smallSize() { return Config::fingers(0.26); }
int shareSide() { return Config::fingers(0.4); }

std::shared_ptr<ImageBitmapData> drawWords(
    const QString& text, double width, double size, Rgb colour, Align align = Align::Center)
{
    return TextUtils::createTextFieldData({
        .text = text,
        .width = width,
        .align = align,
        .fontSize = size,
        .wordWrap = true,
        .textColor = colour,
    });
}

// The text is escaped because it is set into markup. The three values are filled in by one call,
// so a percent sign with a digit in the text is not taken for a place to fill.
QString part(const QString& text, const char* colour, double size)
{
    return QStringLiteral("<font color='%1' size='%2'>%3</font>")
        .arg(QLatin1String(colour), QString::number(int(size)), text.toHtmlEscaped());
}

// "Total earnings: 15.05 €"
QString earningsText(double money)
{
    // Rounded to whole cents, as 0.29 * 100 falls just short of 29 and a cast would make it 28.
    // 15.05 becomes 1505, which is split into "15." and "05 €"; the padding to two digits keeps
    // that zero.
    const qint64 cents = std::llround(money * 100);
    return part(Lang::totalEarnings + ": ", "#9ba8b3", smallSize())
        + part(QString::number(cents / 100) + '.', "#000000", largeSize())
        + part(QStringLiteral("%1 €").arg(cents % 100, 2, 10, QLatin1Char('0')), "#96a4b0", centsSize());
}
}

void ReferralProgramScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_panel->setRoomBelow(Config::DOUBLE_MARGIN());
    m_topBar = make<TopBarScreen>();
    m_spinner = make<Preloader>();
    _view->addChild(m_panel->view());
    _view->addChild(m_topBar);
    _view->addChild(m_spinner);
}

void ReferralProgramScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("Referral program screen");
    m_topBar->setData(Lang::referralProgram);
    checkTerms();
}

// --- The terms ---

void ReferralProgramScreen::checkTerms()
{
    if (ReferralProgram::agreementAccepted) {
        showProgram();
        return;
    }
    Store::load(
        Store::REFERRAL_PROGRAM_AGREEMENT_ACCEPTED, [self = shared(this)](const QJsonValue& accepted, bool error) {
            // The captured pointer keeps the object alive till the answer comes, but the screen
            // may have been closed by then.
            if (self->_isDisposed)
                return;
            const bool isAccepted = !error && accepted == true;
            if (isAccepted)
                ReferralProgram::agreementAccepted = true;
            // Without a text there is nothing to accept, so the programme opens, but
            // agreementAccepted is not set by that. A failed load counts as not accepted and
            // brings up the terms, if there are some.
            if (isAccepted || Lang::referralProgramAgreement.text().isEmpty())
                self->showProgram();
            else
                self->showTerms();
        });
}

void ReferralProgramScreen::showTerms()
{
    m_terms = make<ReferralTerms>();
    m_terms->onAccept = bind<&ReferralProgramScreen::onAccepted>(this);
    m_terms->onBack = bind<&ReferralProgramScreen::onBack>(this);
    // The top bar and the spinner were added after the panel, so index 1 puts the terms beneath
    // both.
    _view->addChildAt(m_terms, 1);
    drawView();
    updateActivity();
}

void ReferralProgramScreen::onAccepted()
{
    ReferralProgram::acceptAgreement();
    // Emptied before the disposal, so that drawView() and updateActivity(), both called from
    // showProgram(), no longer meet the terms.
    std::exchange(m_terms, nullptr)->dispose();
    showProgram();
}

// --- The programme ---

void ReferralProgramScreen::showProgram()
{
    // Set before drawView(), which draws the content only with this flag. createContent() has to
    // come between, as drawContent() uses the objects without checking them.
    m_isProgramShown = true;
    m_topBar->setActions({{
        .id = refreshButton,
        .img = IconId::PaymentsRefreshIcon,
        .callback = bind<&ReferralProgramScreen::refresh>(this),
    }});
    createContent();
    drawView();
    // Listens before asking, so that the answer to the update() below is not missed.
    hear<ReferralProgram::S_UPDATED>(bind<&ReferralProgramScreen::onUpdated>(this));
    if (Clock::unixMilliseconds() - ReferralProgram::myPromoData().lastLoadTime > freshFor)
        update();
    // The code box, the share button and perhaps the friends button are new, and an activation
    // that came earlier has passed them by.
    updateActivity();
}

void ReferralProgramScreen::createContent()
{
    m_heading = make<Picture>();
    m_codeBox = make<Sprite>();
    m_code = make<Picture>();
    m_share = make<IconButton>(IconId::ShareIcon, shareSide(), green);
    m_share->setOverflow(Config::MARGIN() / 2, Config::MARGIN(), Config::MARGIN(), Config::MARGIN() / 2);
    m_share->usePreventOnDown = false; // lies on the box, which takes the tap, too
    m_share->tapCallback = bind<&ReferralProgramScreen::onShare>(this);
    m_codeBox->addChild(m_code);
    m_codeBox->addChild(m_share);
    m_hint = make<Picture>();
    m_earnings = make<Picture>();
    m_statistics = make<Sprite>();
    m_lines = make<Sprite>();
    m_invites = make<InvitesStrip>();
    for (const auto& object : Nodes {m_heading, m_codeBox, m_hint, m_earnings, m_statistics, m_lines, m_invites})
        m_panel->addObject(object);
}

void ReferralProgramScreen::drawView()
{
    m_topBar->drawView(_width);
    m_spinner->setPosition(_width / 2, _height / 2);
    const int top = TopBarScreen::trueHeight();
    m_panel->view()->setY(top);
    m_panel->setWidthAndHeight(_width, _height - top, false);
    if (m_terms)
        m_terms->draw(_width, top, _height);
    if (m_isProgramShown)
        drawContent();
}

// Lays the parts out from top to bottom. Each is placed at a y that follows from the one above,
// whose height is known once its picture has been drawn, so the order of the calls matters. It
// runs again after a successful update and reuses the objects.
void ReferralProgramScreen::drawContent()
{
    // drawLine() and drawStatistics() add to this one sprite, so the old lines go first.
    m_lines->graphics().clear();
    drawText(*m_heading, Lang::sendYourReferralCode, headingSize(), AppTheme::BLACK, gap());
    double y = drawCode(m_heading->y() + m_heading->height() + gap());
    drawText(*m_hint, Lang::tapToCopy, smallSize(), grey, y + gap());
    y = m_hint->y() + m_hint->height() + gap();
    drawLine(y);
    y = drawEarnings(y + gap()) + gap();
    drawLine(y);
    // Starts right at the line, without a gap, so that the divider between the columns touches it.
    y = drawStatistics(y);
    drawLine(y);
    drawInvites(y + 4 * Config::MARGIN());
    m_panel->updateObjects();
    m_panel->update();
}

void ReferralProgramScreen::drawText(Picture& picture, const QString& text, double size, Rgb colour, double y)
{
    UI::replaceBitmap(picture, drawWords(text, _width - 2 * margin(), size, colour));
    picture.setPosition(int((_width - picture.width()) / 2), int(y));
}

void ReferralProgramScreen::drawLine(double y)
{
    m_lines->graphics().fillRect(0, int(y), _width, lineThickness(), lineColour);
}

// Gives the lower edge of the box, from which the caller goes on. The fill comes first and the
// dashed frame after it; the code and the share button are placed relative to the box, being its
// children.
double ReferralProgramScreen::drawCode(double y)
{
    const int width = _width - 2 * margin();
    const int height = Config::FINGER_SIZE();
    const double corner = 2 * Config::fingers(0.1);
    Graphics& graphics = m_codeBox->graphics();
    graphics.clear();
    graphics.beginFill(paleGreen);
    graphics.drawRoundRect(0, 0, width, height, corner);
    graphics.endFill();
    DashedLine frame(m_codeBox, Config::fingers(0.12), Config::fingers(0.08));
    frame.lineStyle(std::max(2, Config::fingers(0.03)), green);
    BaseGraphicsUtils::curvedBox(frame, 0, 0, width, height, corner / 2);
    m_codeBox->setPosition(margin(), int(y));

    UI::replaceBitmap(*m_code,
        TextUtils::createTextFieldData({
            .text = ReferralProgram::myPromoData().code,
            .width = double(width),
            .multiline = false,
            .fontSize = largeSize(),
            .textColor = green,
            .backgroundColor = paleGreen,
        }));
    m_code->setPosition(int((width - m_code->width()) / 2), int((height - m_code->height()) / 2));
    m_share->setPosition(width - Config::DOUBLE_MARGIN() - m_share->width(), int((height - m_share->height()) / 2));
    return m_codeBox->y() + height;
}

double ReferralProgramScreen::drawEarnings(double y)
{
    UI::replaceBitmap(*m_earnings,
        TextUtils::createTextFieldData({
            .text = earningsText(ReferralProgram::myPromoData().money),
            .width = double(_width - 2 * margin()),
            .multiline = false,
            .fontSize = largeSize(),
            .isHtml = true,
        }));
    m_earnings->setPosition(int((_width - m_earnings->width()) / 2), int(y));
    return m_earnings->y() + m_earnings->height();
}

double ReferralProgramScreen::drawStatistics(double y)
{
    m_statistics->removeChildren();
    const double half = _width / 2.0;
    std::vector<std::shared_ptr<Picture>> texts;
    // The number is made first, since the label wraps in what it leaves. With a margin unit of 10,
    // a column of 300 and a number 50 wide, the label gets 300 - 50 - 40 - 10 = 200 and runs from
    // 20 to 220, and the number stands from 230 to 280.
    const auto add = [&](const QString& label, int number, double left) {
        const auto figure = make<Picture>(TextUtils::createTextFieldData({
            .text = QString::number(number),
            .width = half,
            .multiline = false,
            .fontSize = largeSize(),
            .textColor = AppTheme::BLACK,
        }));
        const auto words = make<Picture>(drawWords(
            label + ':', half - figure->width() - 2 * margin() - Config::MARGIN(), smallSize(), grey, Align::Left));
        figure->setX(int(left + half - margin() - figure->width()));
        words->setX(int(left + margin()));
        texts.push_back(figure);
        texts.push_back(words);
    };
    const ReferralProgramData& data = ReferralProgram::myPromoData();
    add(Lang::totalSentInvites, data.totalInvites, 0);
    add(Lang::totalAttractedFriends, data.totalCompleted, half);

    // The tallest of the four texts sets the height of the row, which is why y is set in a second
    // pass. In a row of 60 a text of 40 stands 10 lower.
    double height = 0;
    for (const auto& text : texts)
        height = std::max(height, text->height());
    for (const auto& text : texts) {
        text->setY(int(y + margin() + (height - text->height()) / 2));
        m_statistics->addChild(text);
    }
    const double below = int(y + height + 2 * margin());
    // Upright, between the columns, from the line above to the one that drawContent() draws at the
    // returned y.
    m_lines->graphics().fillRect(int(half), int(y), lineThickness(), below - int(y), lineColour);
    return below;
}

double ReferralProgramScreen::drawInvites(double y)
{
    const auto& invites = ReferralProgram::myPromoData().invites;
    m_invites->draw(invites, _width - 2 * margin());
    m_invites->setPosition(margin(), int(y));
    y = m_invites->y() + m_invites->height() + gap();
    // Made at the first call that finds invites and kept from then on; later calls only move it.
    // showProgram() and onUpdated() call updateActivity() after drawing, which brings a new button
    // into the state of the rest.
    if (!m_allFriends && !invites.empty()) {
        m_allFriends = make<BitmapButton>();
        m_allFriends->setStandartButtonParams();
        m_allFriends->scrollAlong();
        m_allFriends->tapCallback = bind<&ReferralProgramScreen::onAllFriends>(this);
        ButtonImage look {.backgroundColor = AppTheme::WHITE, .backgroundAlpha = 0};
        look.outlineColor = linkFrame;
        m_allFriends->setBitmapData(
            TextUtils::createbutton({.text = Lang::seeAllFriends, .color = linkColour, .size = smallSize()}, look));
        m_panel->addObject(m_allFriends);
    }
    if (m_allFriends)
        m_allFriends->setPosition(int((_width - m_allFriends->width()) / 2), int(y));
    return y;
}

// --- News ---

void ReferralProgramScreen::refresh()
{
    if (m_isLocked)
        return;
    m_topBar->showAnimationOverButton(refreshButton);
    update();
}

void ReferralProgramScreen::update()
{
    // Nobody answers while the programme is switched off: what is known stays in use.
    if (!ReferralProgram::isAvaliable())
        return;
    // Locked first, so that onUpdated() finds the lock to lift even if the answer comes at once.
    setLocked(true);
    ReferralProgram::update();
}

void ReferralProgramScreen::onUpdated(bool success, const QString& error)
{
    // Drawn before the unlocking, so that a friends button made just now is there when
    // updateActivity() runs. After a failure the old content stays.
    if (success)
        drawContent();
    else if (!error.isEmpty())
        ToastMessage::display(error);
    setLocked(false);
}

// --- Taps ---

void ReferralProgramScreen::onCodeTap()
{
    if (!ReferralProgram::myPromoData().loaded)
        return;
    Application::copyToClipboard(ReferralProgram::myPromoData().code);
    ToastMessage::display(Lang::copied);
}

void ReferralProgramScreen::onShare()
{
    if (ReferralProgram::myPromoData().loaded)
        NativeExtensionController::shareText(
            LangManager::replace(u"%@", Lang::invitePromocodeMessage, {ReferralProgram::myPromoData().code}));
}

void ReferralProgramScreen::onAllFriends()
{
    const auto data = make<ScreenData>();
    MobileGui::setBackToMainScreen(*data);
    MobileGui::changeMainScreen(Screens::ReferralInvitesListScreen, data);
}

// --- Life ---

void ReferralProgramScreen::setLocked(bool locked)
{
    m_isLocked = locked;
    m_spinner->setShown(locked);
    updateActivity();
}

void ReferralProgramScreen::updateActivity()
{
    const bool isOn = _isActivated && !m_isLocked;
    // At some stages the terms, the friends button and the share button are null pointers, and
    // they are passed on as such.
    setActive(isOn, m_topBar, m_terms, m_allFriends, m_share);
    isOn ? m_panel->enable() : m_panel->disable();
    // Null until createContent() has run, that is, while the stored answer is awaited or the user
    // is still at the terms.
    if (!m_codeBox)
        return;
    if (isOn)
        PointerManager::addTap(m_codeBox.get(), bind<&ReferralProgramScreen::onCodeTap>(this));
    else
        PointerManager::removeTap(m_codeBox.get(), bind<&ReferralProgramScreen::onCodeTap>(this));
}

void ReferralProgramScreen::activateScreen()
{
    BaseScreen::activateScreen();
    updateActivity();
}

void ReferralProgramScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    updateActivity();
}

void ReferralProgramScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    // The screen may be closed before the content was made, or without invites, so these four can
    // be null. The three disposed of last come from createView().
    if (m_terms)
        m_terms->dispose();
    if (m_invites)
        m_invites->dispose();
    if (m_share)
        m_share->dispose();
    if (m_allFriends)
        m_allFriends->dispose();
    m_spinner->dispose();
    m_topBar->dispose();
    m_panel->dispose();
}
