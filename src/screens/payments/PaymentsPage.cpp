/*
 * Lays a web page over its area, with a row of buttons below, and watches the address of the page.
 * open() builds page and buttons; address changes and loads go to onAddress(), which ends the page
 * once the address has the done mark. That way and the close button meet in end(), which closes
 * first and then hands the address to the owner's callback, while close() alone leaves that
 * callback out. If the content has an operation, close() also asks for its status and passes it
 * on.
 */
#include "screens/payments/PaymentsPage.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/renderMainButton.h"
#include "gui/components/WebPage.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr const char* doneMark = "&close-webview=1";
constexpr double showTime = 0.3;

QString outcomeOf(const QString& status)
{
    // Any status but these two reads as cancelled, so the caller has to keep an empty one away, as
    // close() does.
    return status == "COMPLETED" ? Lang::TEXT_TRANSACTION_SUCCESSFULLY_COMPLETED
        : status == "PENDING"    ? Lang::pendingPayment
                                 : Lang::TEXT_CANCELLED;
}

int rowHeight() { return Config::FINGER_SIZE() + Config::DOUBLE_MARGIN(); }

std::shared_ptr<ImageBitmapData> renderIconFace(IconId icon)
{
    const int side = Config::FINGER_SIZE() / 2;
    return UI::renderIconButton({
        .icon = make<Picture>(makeIcon(icon, side, side, AppTheme::WHITE)),
        .width = double(Config::FINGER_SIZE()),
        .height = double(Config::FINGER_SIZE()),
        .fillColor = AppTheme::RED_MEDIUM,
        .borderColor = AppTheme::RED_DARK,
        .borderRadius = double(AppTheme::BUTTON_CORNER_RADIUS()),
    });
}
}

bool PaymentsPage::isDone(const QString& address) { return address.contains(QLatin1String(doneMark)); }

void PaymentsPage::open(const Content& content)
{
    if (isOpen())
        return;
    m_content = content;
    m_page = make<WebPage>();
    m_page->onChanged().add(bind<&PaymentsPage::onAddress>(this));
    m_page->onLoaded().add(bind<&PaymentsPage::onAddress>(this));
    addChild(m_page);
    m_button = addButton(bind<&PaymentsPage::onCloseTap>(this));
    for (const IconAction& action : content.actions) {
        m_actions.push_back(addButton(action.onTap));
        m_actions.back()->setBitmapData(renderIconFace(action.icon), true);
    }
    layOut();
    m_button->show(showTime);

    // A null text means that the url is loaded. The text is escaped, so that a "<" in it shows as
    // a sign and does not begin a tag.
    if (!content.text.isNull())
        m_page->loadText(TextUtils::getHTMLTemplate(content.text.toHtmlEscaped()));
    else
        m_page->load(content.withSession ? content.url + "&sid=" + PayConfig::PAY_SESSION_ID() : content.url);
}

void PaymentsPage::openAddCard()
{
    if (const QString& address = PayManager::path_add_new_card(); !address.isEmpty()) {
        open({.url = address, .withSession = true});
        return;
    }
    PayManager::S_MONEY_CARDS_URL.add(bind<&PaymentsPage::onAddCardAddress>(this));
    PayManager::callPutMoneyCards();
}

void PaymentsPage::onAddCardAddress()
{
    // The listener goes first, so that one answer opens one page at most. If the address is still
    // empty, nothing is asked again, which keeps this and openAddCard() from calling each other in
    // a circle.
    PayManager::S_MONEY_CARDS_URL.remove(bind<&PaymentsPage::onAddCardAddress>(this));
    if (!PayManager::path_add_new_card().isEmpty() && stage())
        openAddCard();
}

void PaymentsPage::showCardOutcome(const QString& address, const Answer<>& onCardAdded)
{
    if (!address.contains("add_card"))
        return;
    const bool isAdded = address.contains("&success=true");
    alertWhenFree({
        .title = isAdded ? Lang::textSuccess : Lang::textError,
        .text = isAdded ? Lang::TEXT_CARD_HAS_BEEN_ADDED : Lang::TEXT_PROBLEM_PROCESSING_YOUR_CARD,
        .buttons = {Lang::textClose},
        .callback =
            [isAdded, onCardAdded] {
                if (isAdded)
                    onCardAdded();
            },
    });
}

void PaymentsPage::dispose()
{
    PayManager::S_MONEY_CARDS_URL.remove(bind<&PaymentsPage::onAddCardAddress>(this));
    close();
}

std::shared_ptr<BitmapButton> PaymentsPage::addButton(const Callback<QString>& onTap)
{
    const auto button = make<BitmapButton>();
    button->setStandartButtonParams();
    button->tapCallback = onTap;
    button->activate();
    addChild(button);
    return button;
}

void PaymentsPage::setSize(int width, int height)
{
    m_width = width;
    m_height = height;
    layOut();
}

void PaymentsPage::layOut()
{
    if (!isOpen())
        return;
    graphics().clear();
    graphics().fillRect(0, 0, m_width, m_height, AppTheme::WHITE);
    const int pageHeight = m_height - rowHeight() - Config::APPLE_BOTTOM_OFFSET();
    m_page->setBox({toStage({0, 0}), QSizeF(m_width, pageHeight)});

    const int y = pageHeight + Config::MARGIN();
    int right = m_width - Config::DOUBLE_MARGIN();
    // Placed from the right edge leftwards, last action first, so that they read in their given
    // order. With a width of 400, fingers of 50 and margins of 10 and 20, two actions land at 330
    // and 270, and the main button gets 240, from 20 to 260.
    for (auto action = m_actions.rbegin(); action != m_actions.rend(); ++action) {
        right -= Config::FINGER_SIZE();
        (*action)->setPosition(right, y);
        right -= Config::MARGIN();
    }
    drawButton(right - Config::DOUBLE_MARGIN());
    m_button->setPosition(Config::DOUBLE_MARGIN(), y);
}

void PaymentsPage::drawButton(int width)
{
    const QString text = m_content.button.isEmpty() ? QString(Lang::textClose) : m_content.button;
    m_button->setBitmapData(renderMainButton(text.toUpper(), width), true);
}

// The request of that address does what the user agreed to, so it is only looked at once the server has had it.
void PaymentsPage::onAddress()
{
    // Without a page the address is empty, which never counts as done.
    const QString address = m_page ? m_page->location() : QString();
    if (isDone(address))
        end(address);
}

void PaymentsPage::onCloseTap() { end({}); }

void PaymentsPage::end(const QString& address)
{
    // Closed before the callback, so that the owner can open another page from there: open() does
    // nothing while one is open.
    close();
    m_onClosed(address);
}

bool PaymentsPage::close()
{
    if (!isOpen())
        return false;
    // Read while the page is still there, as the next line gives it up.
    const bool isAtEnd = isDone(m_page->location());
    // The member is null before the page closes, so whatever the page signals meanwhile finds
    // isOpen() false.
    std::exchange(m_page, nullptr)->close();
    std::exchange(m_button, nullptr)->dispose();
    for (const auto& action : m_actions)
        action->dispose();
    m_actions.clear();
    removeChildren();
    graphics().clear();
    if (!m_content.operation)
        return true;
    // Holds copies and not this object, as the status may come when the page's owner is long gone.
    const auto tell = [onOperation = m_content.onOperation, isAtEnd](const QString& status) {
        if (!status.isEmpty())
            alertWhenFree({.title = Lang::information, .text = outcomeOf(status)});
        if (isAtEnd || !status.isEmpty())
            onOperation(status);
    };
    isAtEnd ? m_content.operation->find(tell) : m_content.operation->await(tell);
    return true;
}
