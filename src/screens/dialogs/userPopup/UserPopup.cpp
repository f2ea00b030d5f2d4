/*
 * Builds a popup about one member with two answer buttons, and hands the answer to the callback in
 * its UserPopupData. preinitialize() sets captions and colours, createView() makes the controls,
 * and initScreen() then fills the avatar, so it needs createView() to have run. layOut() stacks
 * member, question, custom content and buttons by advancing `position`. An answer takes
 * m_popupData away, which makes it a one-time event. The popup may lie in the dialog layer or in
 * the service layer, and is closed through the matching manager.
 */
#include "screens/dialogs/userPopup/UserPopup.h"

#include "Config.h"
#include "data/UserPopupData.h"
#include "gui/button/IconButton.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/CircleAvatar.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/applicationError/ApplicationError.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"

namespace {
constexpr Rgb headerIconColour = 0x8B1718;
constexpr Rgb rejectFace = AppTheme::GREY_MEDIUM;
constexpr Rgb rejectShadow = 0x6B7F8E;

double textSize(double fingers) { return fingers * Config::FINGER_SIZE(); }
}

// --- Building ---

void UserPopup::createView()
{
    // Comes first because the captions, colours and icon are read further down in this method.
    preinitialize();
    RedBandPopup::createView();
    headerHeight = Config::fingers(1.5);
    avatarSize = Config::fingers(0.85);
    m_icon = make<Picture>(iconClass == IconId::None
            ? nullptr
            : makeIcon(iconClass, 2 * headerHeight, int(0.9 * headerHeight), headerIconColour));
    m_avatar = make<CircleAvatar>(true);
    // The icon is added before the avatar, which covers the part where the two overlap.
    container->addChild(m_icon);
    container->addChild(m_avatar);
    m_reject = makeButton(buttonRejectText, rejectFace, rejectShadow);
    m_reject->tapCallback = bind<&UserPopup::reject>(this);
    m_accept = makeButton(buttonAcceptText, acceptButtonColor, acceptButtonColor2);
    m_accept->tapCallback = bind<&UserPopup::accept>(this);
}

std::shared_ptr<RoundedButton> UserPopup::makeButton(const QString& caption, Rgb face, Rgb shadow)
{
    const auto button = make<RoundedButton>(RoundedLook {
        .label = caption,
        .topColor = face,
        .bottomColor = shadow,
        .cornerRounding = Config::fingers(0.2),
        .shadowHeight = Config::fingers(0.06),
        .boxHeight = Config::FINGER_SIZE(),
    });
    button->setStandartButtonParams();
    button->setDownScale(1);
    button->cancelOnVerticalMovement = true;
    container->addChild(button);
    return button;
}

void UserPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    RedBandPopup::initScreen(data);
    m_popupData = dataAs<UserPopupData>();
    // The callback and the layer come with this data, so the popup does not go on without it. A
    // missing member in it is allowed: layOut() then skips that block.
    if (!m_popupData)
        throw ApplicationError(ApplicationError::USER_POPUP_WRONG_DATA);
    additionalData = m_popupData->additionalData;
    if (m_popupData->data)
        m_avatar->setData(
            m_popupData->data, avatarSize, {.secret = m_popupData->isSecret, .showJail = false, .isLarge = true});
}

void UserPopup::layOut()
{
    if (m_popupData && m_popupData->data)
        placeMember(*m_popupData);
    if (!messageText.isNull()) {
        addText(messageText, textSize(0.4), AppTheme::GREY_DARK);
        position += Config::DOUBLE_MARGIN();
    }
    layOutCustomContent();
    // The sizes must be settled before the buttons are placed, as placing reads their width,
    // height and the chosen layout. Asking for no layout tries side by side again for the new
    // width.
    resizeButtons(BUTTONS_NO_LAYOUT);
    repositionButtons();
    // The accept button is the lower one, or level with the other, so its end gives the popup's
    // height.
    position = int(m_accept->y()) + m_accept->getHeight() + padding;
    m_icon->setPosition(int(_width / 2 - m_icon->width() - avatarSize / 2), int(headerHeight - m_icon->height()));
}

// --- The member ---

void UserPopup::placeMember(const UserPopupData& data)
{
    const UserVO& member = *data.data;
    m_avatar->setPosition(_width / 2 - avatarSize, headerHeight - avatarSize);
    // The avatar's centre is on the band's edge, so its lower half takes one radius of the white
    // part.
    position += avatarSize;
    addText(
        data.isSecret ? QString(Lang::textIncognito) : member.getDisplayName(), textSize(0.35), AppTheme::GREY_DARK);
    position += Config::MARGIN();
    // The login is shown for an open identity alone, since it would give a secret member away.
    if (!data.isSecret && member.orbifynID() != 0)
        addText(member.login(), textSize(0.25), AppTheme::RED_MEDIUM);
    position += Config::DOUBLE_MARGIN();
}

// --- Buttons ---

void UserPopup::resizeButtons(ButtonsLayout layout)
{
    currentLayout = layout == BUTTONS_VERTICAL ? BUTTONS_VERTICAL : BUTTONS_HORIZONTAL;
    const int room = _width - 3 * padding;
    // With a width of 400 and a padding of 20 the room is 340, so two buttons side by side get at
    // most 170 each, and one above the other up to 340.
    const int most = currentLayout == BUTTONS_HORIZONTAL ? room / 2 : room;
    for (const auto& button : {m_accept, m_reject})
        button->setSizeLimits(Config::fingers(3.5), most);
    // If a caption is cropped side by side, the buttons go one above the other. The vertical pass
    // does not test this again, so the recursion ends after one step.
    if (currentLayout == BUTTONS_HORIZONTAL && (m_accept->isTextCropped() || m_reject->isTextCropped()))
        return resizeButtons(BUTTONS_VERTICAL);
    const int width = std::max(m_accept->getWidth(), m_reject->getWidth());
    for (const auto& button : {m_accept, m_reject}) {
        // Both buttons get the width of the wider one, which repositionButtons() counts on when it
        // measures just the accept button.
        button->setSizeLimits(width, width);
        button->draw();
    }
}

void UserPopup::repositionButtons()
{
    const int top = position + Config::DOUBLE_MARGIN();
    const int width = m_accept->getWidth();
    if (currentLayout == BUTTONS_VERTICAL) {
        m_reject->setPosition((_width - width) / 2, top);
        m_accept->setPosition((_width - width) / 2, top + m_reject->getHeight() + padding);
        return;
    }
    // Buttons 170 wide on a width of 400 with a padding of 20 stand at 20 and 210, leaving 20 at
    // both edges and between them.
    m_reject->setPosition(_width / 2 - padding / 2 - width, top);
    m_accept->setPosition(m_reject->x() + width + padding, top);
}

// --- Answers ---

void UserPopup::accept()
{
    // The entered values have to be in the data before the callback sees it. After an answer there
    // is no data left, and nothing is updated.
    if (m_popupData)
        updateResultData(*m_popupData);
    respond(RESPONSE_ACCEPT);
}

void UserPopup::reject() { respond(RESPONSE_REJECT); }

void UserPopup::respond(const char* response)
{
    // Taking the data out first makes a second tap do nothing. It also keeps the data alive here,
    // and out of reach of dispose(), if the callback closes the popup.
    const auto data = std::exchange(m_popupData, nullptr);
    if (!data)
        return;
    std::exchange(data->callback, {})(response, data);
    // The layer is read before the data is disposed.
    const bool inServiceLayer = data->screenLayer == UserPopupData::SERVICE_LAYER;
    data->dispose();
    // The callback may have closed this popup already, and closing again could hit the dialog that
    // followed it.
    if (!_isDisposed)
        inServiceLayer ? ServiceScreenManager::closeView() : DialogManager::closeDialog();
}

// Closing by the corner button or by going back calls no callback here. The data is left in place
// and is disposed with the popup.
void UserPopup::close()
{
    if (m_popupData && m_popupData->screenLayer == UserPopupData::SERVICE_LAYER)
        ServiceScreenManager::closeView();
    else
        RedBandPopup::close();
}

// --- Life ---

void UserPopup::activateScreen()
{
    RedBandPopup::activateScreen();
    if (!_isActivated)
        return;
    m_accept->activate();
    m_reject->activate();
}

void UserPopup::deactivateScreen()
{
    if (_isDisposed)
        return;
    RedBandPopup::deactivateScreen();
    m_accept->deactivate();
    m_reject->deactivate();
}

void UserPopup::dispose()
{
    if (_isDisposing)
        return;
    RedBandPopup::dispose();
    m_avatar->dispose();
    m_accept->dispose();
    m_reject->dispose();
    additionalData = nullptr;
    // Data is still here when the popup goes without an answer; otherwise respond() has taken it
    // and disposes it.
    if (const auto data = std::exchange(m_popupData, nullptr))
        data->dispose();
}
