/*
 * Shows a user from a chat and offers what can be done about him, each button reporting its own
 * number to the dialog's callback. initScreen() takes the user, adds the buttons and draws an
 * avatar without a picture; picture and statistics arrive later and redraw the avatar or the whole
 * view. A secret user gets a neutral name and icon, and neither statistics, picture, private chat
 * nor a tap on the avatar. If the data holds no user, m_user stays empty and the later steps have
 * to check for that.
 */
#include "screens/dialogs/questions/ScreenQuestionInfoPopup.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/LinkButton.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/PersonAvatar.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UI.h"
#include "gui/tabs/MainColors.h"
#include "langs/Lang.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/isSecretHere.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/questionsManager/QuestionsStatisticsManager.h"
#include "sys/theme/AppTheme.h"
#include "type/QuestionChatActionType.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/DateUtils.h"
#include "utils/TextUtils.h"
#include "vo/QuestionsStatVO.h"
#include "vo/screen/UserStatScreenData.h"

#include <cmath>

namespace {
using Choice = QuestionChatActionType;

constexpr Rgb greyShadow = MainColors::BLUE_MEDIUM;
constexpr Rgb blue = 0x4A90D9;
constexpr Rgb blueShadow = 0x356CA6;
constexpr double showTime = 0.3;
constexpr double firstDelay = 0.15;
constexpr double delayStep = 0.05;
constexpr double smallestScale = 0.9;

int radius() { return Config::fingers(0.5); }
int gap() { return Config::MARGIN(); }
// The texts start to the right of the avatar: its diameter plus a double margin.
int textX() { return 2 * radius() + Config::DOUBLE_MARGIN(); }

std::shared_ptr<ImageBitmapData> drawLine(const QString& text, double size, Rgb colour, int width)
{
    return TextUtils::createTextFieldData({.text = text,
        .width = double(width),
        .align = Align::Left,
        .fontSize = size,
        .wordWrap = true,
        .textColor = colour,
        .isTransparent = true});
}
}

void ScreenQuestionInfoPopup::createView()
{
    DialogBaseScreen::createView();
    m_avatar = make<Sprite>();
    // The tap is bound to m_avatar itself, so the parts drawn inside it must not take the pointer.
    m_avatar->setChildrenTakePointer(false);
    m_name = make<Picture>();
    m_since = make<Picture>();
    for (const auto& part : Nodes {m_avatar, m_name, m_since})
        scrollPanel->addObject(part);
}

void ScreenQuestionInfoPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    DialogBaseScreen::initScreen(data);
    const auto record = dataAs<RecordDialogData>();
    // A record that is not a user counts like a missing one. The user is held until dispose()
    // releases him.
    m_user = UserUse(record ? std::dynamic_pointer_cast<UserVO>(record->record) : nullptr);
    if (!m_user)
        return;
    // Settled before buttons and avatar are made, since both depend on it.
    m_isSecret = isSecretHere(*m_user.get());
    addButtons();
    // Drawn without a picture, so that the place is filled until one has loaded, or if none ever
    // does.
    drawAvatar(nullptr);
    if (m_isSecret)
        return;
    m_statistics = make<LinkButton>(gap());
    m_statistics->usePreventOnDown = false;
    m_statistics->tapCallback = bind<&ScreenQuestionInfoPopup::showStatistics>(this);
    scrollPanel->addObject(std::shared_ptr<Node>(m_statistics));
    m_url = m_user->getAvatarURL();
    if (!m_url.isEmpty())
        ImageManager::loadImage(m_url, bind<&ScreenQuestionInfoPopup::onPicture>(this));
    // Listens before it asks, so that a quick answer is not missed.
    hear<QuestionsStatisticsManager::S_USER_STAT>(bind<&ScreenQuestionInfoPopup::drawView>(this));
    QuestionsStatisticsManager::getUserStat(m_user->uid());
}

// --- The person ---

void ScreenQuestionInfoPopup::drawAvatar(const std::shared_ptr<ImageBitmapData>& picture)
{
    // Each call adds a complete avatar, so the previous one has to go first.
    m_avatar->removeChildren();
    m_avatar->addChild(PersonAvatar::draw({
        .radius = double(radius()),
        .picture = picture,
        .name = m_user->getDisplayName(),
        .icon = m_isSecret ? IconId::IncognitoAvatar : IconId::None,
        .letterSize = 0.5 * Config::FINGER_SIZE(),
    }));
}

void ScreenQuestionInfoPopup::onPicture(const QString& url, ImageUse& image, bool success)
{
    // Late answers, those for another address and failed ones leave the present avatar as it is.
    if (_isDisposed || url != m_url || !success)
        return;
    // Takes the image over, so that its bitmap stays held for as long as the avatar shows it.
    m_picture = std::move(image);
    drawAvatar(m_picture.bitmap());
}

void ScreenQuestionInfoPopup::drawTexts(int width)
{
    const QString name = m_isSecret ? QString(Lang::textIncognito) : m_user->getDisplayName().toUpper();
    UI::replaceBitmap(*m_name, drawLine(name, 0.28 * Config::FINGER_SIZE(), AppTheme::GREY_DARK, width));
    // Emptied first, so that the early return below leaves no old date behind.
    UI::replaceBitmap(*m_since, nullptr);
    const auto statistics = QuestionsStatisticsManager::getUserStat(m_user->uid(), true);
    if (m_isSecret || statistics->hash().isNull())
        return;
    QString since = Lang::textSince.text().toUpper() + ": ";
    // `since` counts in seconds. If it is not a finite number, the label stands without a date
    // instead of being converted.
    if (std::isfinite(statistics->since()))
        since += DateUtils::getComfortDateRepresentation(
            QDateTime::fromSecsSinceEpoch(Convert::toInt64(statistics->since())));
    UI::replaceBitmap(*m_since, drawLine(since, 0.26 * Config::FINGER_SIZE(), AppTheme::GREY_MEDIUM, width));
}

// --- Buttons ---

ScreenQuestionInfoPopup::Button ScreenQuestionInfoPopup::addButton(
    const QString& label, Rgb colour, Rgb shadow, int choice)
{
    const auto button = make<RoundedButton>(RoundedLook {.label = label, .topColor = colour, .bottomColor = shadow});
    button->setStandartButtonParams(BitmapButton::Press::Darkens);
    button->scrollAlong();
    button->tapCallback = bound(this, [this, choice](const QString&) { report(choice); });
    // Stays hidden until activateScreen() lets the buttons appear one after another.
    button->hide();
    scrollPanel->addObject(std::shared_ptr<Node>(button));
    return button;
}

void ScreenQuestionInfoPopup::addButtons()
{
    const auto grey = [this](const QString& label, int choice) {
        m_buttons.push_back(addButton(label, AppTheme::GREY_MEDIUM, greyShadow, choice));
    };
    // Only the one of the two that changes the present state is offered.
    if (Auth::blocked().contains(m_user->uid()))
        grey(Lang::unblockButtontext, Choice::UNBLOCK);
    else
        grey(Lang::blockUser, Choice::BLOCK);
    grey(Lang::complainAbuse, Choice::ABUSE);
    grey(Lang::spamButtontext, Choice::SPAM);
    grey(Lang::stopChat, Choice::STOP);
    if (!m_isSecret)
        m_buttons.push_back(addButton(Lang::startPrivateChat, blue, blueShadow, Choice::START_CHAT));
    // These two share the last row, so they are kept out of m_buttons and handled separately
    // wherever the others are looped over.
    m_rules = addButton(Lang::textRules, AppTheme::GREEN_MEDIUM, AppTheme::GREEN_DARK, Choice::MORE_INFO);
    m_tips = addButton(Lang::textTips, AppTheme::GREEN_MEDIUM, AppTheme::GREEN_DARK, Choice::TIPS);
}

// As wide as the widest text needs. Gives the width.
int ScreenQuestionInfoPopup::fitButtons()
{
    const auto naturalWidth = [this](const Button& button) {
        // Opens the limits again before measuring; otherwise the fixed width from the last layout
        // would be measured instead of what the text needs.
        button->setSizeLimits(0, componentsWidth());
        return button->getWidth();
    };
    // Twice the wider of the two, so that both fit into equal halves. With rules 90, tips 120 and
    // a gap of 10 that makes 250; if no other button is wider, each half gets (250 - 10) / 2 =
    // 120.
    int width = 2 * std::max(naturalWidth(m_rules), naturalWidth(m_tips)) + gap();
    for (const Button& button : m_buttons)
        width = std::max(width, naturalWidth(button));
    width = std::min(width, componentsWidth());
    const auto draw = [](const Button& button, int buttonWidth) {
        // Equal lower and upper limits force exactly this width.
        button->setSizeLimits(buttonWidth, buttonWidth);
        button->draw();
    };
    for (const Button& button : m_buttons)
        draw(button, width);
    for (const Button& button : {m_rules, m_tips})
        draw(button, (width - gap()) / 2);
    return width;
}

void ScreenQuestionInfoPopup::drawButtons(int y)
{
    const int width = fitButtons();
    const int x = (componentsWidth() - width) / 2;
    for (const Button& button : m_buttons) {
        button->setPosition(x, y);
        y += button->getHeight() + gap();
    }
    m_rules->setPosition(x, y);
    // Set from the right edge, so a rounding remainder lands between the two: a width of 251 gives
    // halves of 120 and 11 between them.
    m_tips->setPosition(x + width - m_tips->getWidth(), y);
}

// --- Layout ---

void ScreenQuestionInfoPopup::drawView()
{
    // Without a user there are no buttons to lay out.
    if (_isDisposed || !m_user)
        return;
    const int width = componentsWidth() - textX();
    drawTexts(width);
    m_name->setPosition(textX(), 0);
    int y = int(m_name->height()) + gap() / 2;
    m_since->setPosition(textX(), y);
    y += int(m_since->height()) + gap();
    if (m_statistics) {
        m_statistics->draw(Lang::textShowStatistic, width);
        m_statistics->setPosition(textX(), y);
        y += int(m_statistics->height());
    }
    // The buttons start below whichever reaches lower, the texts or the avatar: with texts down to
    // 70 and a radius of 50 that is 100 plus the margin.
    drawButtons(std::max(y, 2 * radius()) + Config::DOUBLE_MARGIN());
    scrollPanel->updateObjects();
    DialogBaseScreen::drawView();
    scrollPanel->update();
}

// The extra gap in the background is taken off the greatest content height below, so the two
// together ask for no more room than before.
int ScreenQuestionInfoPopup::calculateBGHeight() const { return DialogBaseScreen::calculateBGHeight() + gap(); }

int ScreenQuestionInfoPopup::getMaxContentHeight() const { return DialogBaseScreen::getMaxContentHeight() - gap(); }

// --- Answers ---

void ScreenQuestionInfoPopup::report(int choice)
{
    reportAndClose(*this, [this, choice] {
        // Takes the callback out of the data before calling it, so that it cannot be called from
        // there a second time.
        if (const auto data = dataAs<DialogData>())
            std::exchange(data->callback, {})(choice, {}, {});
    });
}

void ScreenQuestionInfoPopup::onAvatarTap() { report(Choice::SHOW_USER_INFO); }

void ScreenQuestionInfoPopup::showStatistics()
{
    reportAndClose(*this, [this] {
        const auto screen = make<UserStatScreenData>();
        screen->userUID = m_user->uid();
        // The way back goes into the data before the change of screen, because the data is handed
        // over with it.
        MobileGui::setBackToMainScreen(*screen);
        MobileGui::changeMainScreen(Screens::UserQuestionsStatScreen, screen);
    });
}

// --- Life ---

void ScreenQuestionInfoPopup::activateScreen()
{
    DialogBaseScreen::activateScreen();
    if (_isDisposed || !m_user)
        return;
    double delay = firstDelay;
    std::vector<Button> all = m_buttons;
    // This is also the order in which they appear: first the column, then rules and tips.
    all.insert(all.end(), {m_rules, m_tips});
    for (const Button& button : all) {
        // A button already on show is not animated again when the screen is reactivated. The
        // delays run 0.15, 0.2, 0.25 and so on; with all seven buttons the last one starts after
        // 0.45 seconds.
        if (!button->getIsShown())
            button->show(showTime, delay, true, smallestScale, 0);
        delay += delayStep;
        button->activate();
    }
    // For a secret user m_statistics was never made, and his avatar does not react to taps.
    if (m_isSecret)
        return;
    m_statistics->activate();
    PointerManager::addTap(m_avatar.get(), bind<&ScreenQuestionInfoPopup::onAvatarTap>(this));
}

void ScreenQuestionInfoPopup::deactivateScreen()
{
    DialogBaseScreen::deactivateScreen();
    if (_isDisposed || !m_user)
        return;
    for (const Button& button : m_buttons)
        button->deactivate();
    m_rules->deactivate();
    m_tips->deactivate();
    // Null for a secret user.
    if (m_statistics)
        m_statistics->deactivate();
    PointerManager::removeTap(m_avatar.get(), bind<&ScreenQuestionInfoPopup::onAvatarTap>(this));
}

void ScreenQuestionInfoPopup::dispose()
{
    if (_isDisposed)
        return;
    // The same address and callback as in loadImage() name the load to cancel. This comes before
    // the rest is taken down, as onPicture() draws into the avatar.
    ImageManager::cancelLoad(m_url, bind<&ScreenQuestionInfoPopup::onPicture>(this));
    PointerManager::removeTap(m_avatar.get(), bind<&ScreenQuestionInfoPopup::onAvatarTap>(this));
    DialogBaseScreen::dispose();
    for (const Button& button : m_buttons)
        button->dispose();
    // Both are null if there was no user. They are made together, so one check serves for both.
    if (m_rules) {
        m_rules->dispose();
        m_tips->dispose();
    }
    if (m_statistics)
        m_statistics->dispose();
    UI::destroy(m_name);
    UI::destroy(m_since);
    // Picture and user are released last, once the nodes that showed them are disposed.
    m_picture.release();
    m_user.release();
}
