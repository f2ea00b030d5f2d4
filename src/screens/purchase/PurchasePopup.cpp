/*
 * Leads a purchase from the choice of a wallet to the band and footer that close it. start() ties
 * the popup to a person and to the invoice signals and needs the views that createView() has made.
 * A wallet, picked by the user or found by onAccountReady(), sets off the question for the
 * commission, whose text comes back and has everything laid out anew. showPage() and finish()
 * change the page, with m_isChanging set until the new one is ready. drawView() repeats the whole
 * layout for the present page, and updateInput() works out from page and flags what can be tapped.
 */
#include "screens/purchase/PurchasePopup.h"

#include "Config.h"
#include "gui/button/DDAccountButton.h"
#include "gui/components/CircleAvatar.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/tabs/MainColors.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Tween.h"
#include "screens/payments/PayPicker.h"
#include "screens/purchase/PurchaseBand.h"
#include "screens/purchase/PurchaseFooter.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayAuthManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/signals/follow.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "utils/Amounts.h"
#include "utils/TextFieldSettings.h"
#include "utils/TextUtils.h"
#include "utils/fitInto.h"

namespace {
constexpr double fadeTime = 0.3;
constexpr double growTime = 0.8;
constexpr double whiteWhileBusy = 0.7;
constexpr double pale = 0.5;

constexpr Rgb nameColour = MainColors::DARK_BLUE;
constexpr Rgb loginColour = 0xDA2627;
constexpr Rgb accountColour = 0xABB8C1;
constexpr Rgb nextColour = 0x78C043;

int finger() { return Config::FINGER_SIZE(); }
int fieldHeight() { return Config::fingers(0.8); }
int leastPageHeight() { return Config::fingers(1.3); } // above a keyboard: what is typed into stays in sight

void centreIn(TextField& field, double width) { field.setX(int((width - field.width()) / 2)); }
}

int PurchasePopup::margin() { return Config::DIALOG_MARGIN(); }

int PurchasePopup::verticalMargin() { return int(1.5 * Config::MARGIN()); }

// --- Life ---

void PurchasePopup::createView()
{
    BaseScreen::createView();
    // The price goes in as a function, so it can be read when it is needed and not only as it is
    // now.
    m_commission = make<PurchaseCommission>([this] { return price(); }, bind<&PurchasePopup::setAccountText>(this));
    m_ground = make<Sprite>();
    m_band = make<Sprite>();
    m_avatar = make<CircleAvatar>(true);
    m_name = UIFactory::createParagraph(0.4, nameColour);
    m_secondLine = UIFactory::createParagraph(0.3, loginColour);
    m_firstPage = make<ScrollPanel>();
    m_firstPage->setBackground(false);
    m_secondPage = make<Sprite>();
    m_secondPage->setVisible(false);
    m_footer = make<PurchaseFooter>();
    m_back = make<BitmapButton>();
    m_back->tapCallback = bind<&PurchasePopup::onBack>(this);
    m_next = make<BitmapButton>();
    m_next->tapCallback = bind<&PurchasePopup::onNextTap>(this);
    m_next->setAlpha(pale);
    m_walletField = make<DDAccountButton>(
        bind<&PurchasePopup::openWallets>(this), Lang::walletToCharge.text(), DDAccountButton::STYLE_1);
    m_accountText = UIFactory::createParagraph(0.3, accountColour);
    add(m_walletField);
    addText(m_accountText);

    m_card = make<Sprite>();
    // The buttons come after the footer, so that it cannot cover Next, which serves as the closing
    // button on the last page.
    const std::shared_ptr<Node> bottomToTop[] {
        m_ground, m_band, m_avatar, m_name, m_secondLine, m_firstPage->view(), m_secondPage, m_footer, m_back, m_next};
    for (const auto& part : bottomToTop)
        m_card->addChild(part);
    _view->addChild(m_card);
}

bool PurchasePopup::start(const Person& person)
{
    if (!person.user) {
        ServiceScreenManager::closeView();
        ApplicationErrors::add("empty userModel");
        return false;
    }
    // drawView() does nothing until there is a user here.
    m_person = person;
    InvoiceManager::setProcessingInvoice(true);
    PayAuthManager::activate(m_screen.name());
    m_avatar->setData(person.user, finger(), {.secret = person.isSecret, .showJail = person.showJail});
    m_accountText->setText(Lang::chooseAccount);
    // With true the callback is added, with false it is taken away; dispose() undoes all three.
    // Both an error and a stop only end the waiting, the popup stays open.
    follow(InvoiceManager::S_ACCOUNT_READY, bind<&PurchasePopup::onAccountReady>(this), true);
    follow(InvoiceManager::S_ERROR_PROCESS_INVOICE, bind<&PurchasePopup::release>(this), true);
    follow(InvoiceManager::S_STOP_PROCESS_INVOICE, bind<&PurchasePopup::release>(this), true);
    return true;
}

QString PurchasePopup::personName() const
{
    return m_person.isSecret ? Lang::textIncognito.text() : m_person.user->getDisplayName();
}

void PurchasePopup::activateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    updateInput();
}

void PurchasePopup::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    updateInput();
}

// Goes one step back: from the second page to the first, from the others out of the popup. During
// a change of pages it does nothing, so a fade or the opening of the band runs to its end.
void PurchasePopup::onBack()
{
    if (m_isChanging)
        return;
    if (m_page == Page::Second)
        showPage(Page::First);
    else
        close();
}

void PurchasePopup::close()
{
    InvoiceManager::stopProcessInvoice();
    ServiceScreenManager::closeView();
}

void PurchasePopup::clearView()
{
    // For the ways out that do not lead through close(), which has stopped the invoice already.
    if (InvoiceManager::isProcessingInvoice())
        InvoiceManager::stopProcessInvoice();
    BaseScreen::clearView();
}

void PurchasePopup::dispose()
{
    if (_isDisposing)
        return;
    follow(InvoiceManager::S_ACCOUNT_READY, bind<&PurchasePopup::onAccountReady>(this), false);
    follow(InvoiceManager::S_ERROR_PROCESS_INVOICE, bind<&PurchasePopup::release>(this), false);
    follow(InvoiceManager::S_STOP_PROCESS_INVOICE, bind<&PurchasePopup::release>(this), false);
    follow(PayManager::S_ACCOUNT, bind<&PurchasePopup::onAccount>(this), false);
    BaseScreen::dispose();
    PayAuthManager::deactivate(m_screen.name());
    // The delayed call and the fades of both pages are ended here, as they would otherwise go on
    // with a popup that is being taken apart.
    Delayed::cancel(bind<&PurchasePopup::onPageShown>(this));
    m_commission->dispose();
    for (const std::shared_ptr<Node>& part : {nodeOf(Page::First), nodeOf(Page::Second)})
        Tween::stop(part.get());
    for (const Control& control : m_controls)
        control.dispose();
    if (m_spinner)
        m_spinner->dispose();
    m_back->dispose();
    m_next->dispose();
    m_avatar->dispose();
    m_firstPage->dispose();
}

// --- Layout ---

int PurchasePopup::placeWallet(int y)
{
    // The text gets its width before it is centred and measured, as its height depends on how it
    // wraps. The lower edge that comes back is what a subclass returns as the height of its page,
    // so a longer commission text makes the card taller.
    const int width = _width - 2 * margin();
    m_walletField->setPosition(margin(), y);
    m_walletField->setSize(width, fieldHeight());
    m_accountText->setPosition(margin(), y + fieldHeight() + verticalMargin());
    m_accountText->setWidth(width);
    centreIn(*m_accountText, _width);
    return int(m_accountText->y() + m_accountText->height());
}

void PurchasePopup::placeNames(double top)
{
    const int gap = verticalMargin();
    m_name->setPosition(margin(), top + gap + 2 * m_radius);
    m_secondLine->setPosition(margin(), m_name->y() + m_name->height() + gap / 2);
}

void PurchasePopup::drawButton(BitmapButton& button, const QString& text, bool isMain, double width)
{
    button.setStandartButtonParams();
    button.setBitmapData(
        TextUtils::createbutton(
            {.text = text, .color = isMain ? AppTheme::WHITE : AppTheme::BLACK, .size = 0.3 * finger()},
            {.backgroundColor = nextColour, .backgroundAlpha = isMain ? 1.0 : 0.0, .overridedWidth = width}),
        true);
}

// On the last page layOut() still runs first: layOutEnd() starts from the card height, the radius
// and the text widths that it leaves behind.
void PurchasePopup::drawView()
{
    if (_isDisposing || !m_person.user)
        return;
    layOut();
    if (m_page == Page::Done)
        layOutEnd();
    placeSpinner();
}

void PurchasePopup::layOut()
{
    const int gap = verticalMargin();
    const int columnWidth = _width - 2 * margin();
    // Where the phone lies, or above a keyboard, the page needs the room.
    setRadius(_height < 7 * finger() ? finger() / 2 : finger());
    setLine(*m_name, personName(), columnWidth);
    setLine(*m_secondLine, m_person.isSecret ? QString() : m_person.user->contact(), columnWidth);
    placeNames(0);

    // Two buttons share the column with one margin between them. In a width of 400 with margins of
    // 20 the column has 360 and each button 170: Back lies from 20 to 190, Next from 210 to 380.
    const int buttonWidth = (columnWidth - margin()) / 2;
    drawButton(*m_back, Lang::textBack, false, buttonWidth);
    drawButton(*m_next, Lang::textNext, true, buttonWidth);
    const int buttonHeight = int(m_next->height());

    const int top = int(m_secondLine->y() + m_secondLine->height()) + gap;
    // Of the 3.6 gaps one lies between page and buttons and 1.8 below the buttons; the other 0.8
    // stay free above the card when the page fills its room. It is set before layOutPage(), so
    // that a subclass can read pageRoom() there.
    m_pageRoom = int(_height - top - buttonHeight - 3.6 * gap);
    const int content = layOutPage(_width);
    // As in an alert: where there is room for little, the field that is typed into has it.
    const bool hasFrame = m_pageRoom >= m_firstPage->heightInFocus();
    showFrame(hasFrame);
    // Has to follow showFrame(), which sets the radius to 0 when the frame goes; the page then
    // starts just one gap below the card's top.
    const int y = hasFrame ? top : m_radius + gap;
    // The page is as high as its content, up to the room there is. With a frame, a room of 300 and
    // a least height of 130, content of 200 keeps its 200, while content of 500 gets 300 and is
    // scrolled.
    const int pageHeight = std::min(content, hasFrame ? std::max(leastPageHeight(), m_pageRoom) : _height - y - gap);
    m_firstPage->view()->setY(y);
    m_firstPage->setWidthAndHeight(_width, pageHeight, false);
    m_firstPage->update();
    // Who has chosen what he pays with is to see the fee, too.
    if (wallet() && !Keyboard::isOpen())
        m_firstPage->scrollToBottom();
    m_secondPage->setY(y);
    // The second page gets the height of the first, so the card does not jump when they change.
    layOutSecondPage({_width, pageHeight});
    const int bottom = y + pageHeight + gap;
    m_back->setPosition(margin(), bottom);
    m_next->setPosition(2 * margin() + buttonWidth, bottom);
    setCardHeight(hasFrame ? int(bottom + buttonHeight + 1.8 * gap) : bottom);
}

// The avatar is made with a radius of one finger, so half a finger gives a scale of 0.5. It also
// goes back to the card's top, from where onBandGrows() moves it.
void PurchasePopup::setRadius(int radius)
{
    m_radius = radius;
    m_avatar->setScale(double(radius) / finger());
    m_avatar->setPosition(_width / 2 - radius, 0);
}

void PurchasePopup::showFrame(bool shown)
{
    // No picture stands out above the card now, so the white has to start at its very top. The
    // next layOut() sets the radius again.
    if (!shown)
        m_radius = 0;
    showPerson(shown);
    m_back->setVisible(shown);
    m_next->setVisible(shown);
}

void PurchasePopup::showPerson(bool shown)
{
    m_avatar->setVisible(shown);
    m_name->setVisible(shown);
    m_secondLine->setVisible(shown);
}

// The height counts from the top of the picture, and the white starts one radius lower, so the
// picture's upper half stands out. The card rests on the lower edge of the screen: with a height
// of 500, a radius of 50 and a screen of 800 it lies at 300, and its white from 350 to 800.
void PurchasePopup::setCardHeight(int height)
{
    m_cardHeight = height;
    m_ground->graphics().clear();
    m_ground->graphics().fillRect(0, m_radius, _width, height - m_radius, AppTheme::WHITE);
    m_card->setY(_height - height);
}

// --- Pages ---

std::shared_ptr<Node> PurchasePopup::nodeOf(Page page) const
{
    // The last page has no node of its own, as band and footer take its place; showPage()
    // therefore has to reckon with null.
    if (page == Page::First)
        return m_firstPage->view();
    return page == Page::Second ? m_secondPage : nullptr;
}

void PurchasePopup::showPage(Page page)
{
    Keyboard::close();
    m_commission->askIfDue(); // the end shows it
    // The new page is set before updateInput() and drawView() ask for it; the old one is kept just
    // to fade it out.
    const auto from = nodeOf(std::exchange(m_page, page));
    const auto to = nodeOf(page);
    m_isChanging = true;
    updateInput();
    // Going back and forth quickly could leave two fades at work on the same alpha.
    for (const auto& node : {from, to})
        if (node)
            Tween::stop(node.get());
    if (from)
        Tween::to(from, {.time = fadeTime, .alpha = 0});
    if (to) {
        to->setAlpha(0);
        Tween::to(to, {.time = fadeTime, .delay = fadeTime, .alpha = 1});
    }
    // The old page is gone after 0.3 s. Then the layout is done for the new one, which fades in
    // until 0.6 s and takes input from the start of that.
    Delayed::seconds(fadeTime, bind<&PurchasePopup::onPageShown>(this));
}

void PurchasePopup::onPageShown()
{
    // The last page ends its change when its band is open.
    if (m_page == Page::Done)
        return;
    m_isChanging = false;
    drawView();
    updateInput();
}

void PurchasePopup::onNextTap()
{
    Keyboard::close();
    if (m_page == Page::Done)
        close();
    else if (canProceed())
        onNext();
}

// The one place that decides what can be tapped; it has to be called after each change to the
// page, the flags or what canProceed() looks at. Controls of the page that is not on show are
// switched off here, too.
void PurchasePopup::updateInput()
{
    const bool takesInput = _isActivated && !isBusy() && !m_isChanging && !_isDisposing;
    for (const Control& control : m_controls)
        control.setActive(takesInput && control.page == m_page);
    const bool isOnFirst = takesInput && m_page == Page::First;
    isOnFirst ? m_firstPage->enable() : m_firstPage->disable();
    const bool hasNext = m_page == Page::Done || canProceed();
    setActive(takesInput && hasNext, m_next);
    setActive(takesInput && m_page != Page::Done, m_back);
    // On the last page the alpha belongs to the fades of finish() and onBandOpen().
    if (m_page != Page::Done)
        m_next->setAlpha(hasNext ? 1 : pale);
}

void PurchasePopup::setBusy(bool busy)
{
    m_isBusy = busy;
    updateSpinner();
}

// Ends only the waiting for wallets. If a subclass has called setBusy(true), the popup stays busy
// and keeps its spinner.
void PurchasePopup::release()
{
    m_awaitsWallets = false;
    updateSpinner();
}

void PurchasePopup::updateSpinner()
{
    if (_isDisposing)
        return;
    updateInput();
    m_card->setColour(isBusy() ? ColourTransform::tint(AppTheme::WHITE, whiteWhileBusy) : ColourTransform());
    // Whether a spinner exists is compared with whether one is needed, so repeated calls neither
    // add a second one nor hide one twice. It hangs on the view and not on the card, whose white
    // tint would cover it.
    if (isBusy() && !m_spinner) {
        m_spinner = make<Preloader>();
        _view->addChild(m_spinner);
        placeSpinner();
        m_spinner->show();
    } else if (!isBusy() && m_spinner) {
        std::exchange(m_spinner, nullptr)->hide(true);
    }
}

void PurchasePopup::placeSpinner()
{
    if (m_spinner)
        m_spinner->setPosition(_width / 2, _height / 2);
}

// --- The wallet ---

void PurchasePopup::openWallets()
{
    Keyboard::close();
    PayAPIManager::selectMainAPI();
    if (PayManager::accountInfo()) {
        pickWallet();
        return;
    }
    // Set before the request: if the answer came within the call, a flag set afterwards would
    // never be released.
    m_awaitsWallets = true;
    updateSpinner();
    InvoiceManager::preProcessInvoce(accountTask());
}

void PurchasePopup::pickWallet() { PayPicker::wallet(answerTo<&PurchasePopup::chooseWallet>(this)); }

void PurchasePopup::onWalletsReady()
{
    const auto& options = PayManager::systemOptions();
    if (!options || options->currencyList.isEmpty())
        ToastMessage::display(Lang::wrongTimeOnDevice);
}

void PurchasePopup::onAccountReady()
{
    // Only the first answer counts; later news of the account must not choose a wallet again.
    follow(InvoiceManager::S_ACCOUNT_READY, bind<&PurchasePopup::onAccountReady>(this), false);
    onWalletsReady();
    release();
    const auto& account = PayManager::accountInfo();
    if (!account || m_wallet || m_page == Page::Done)
        return;
    // Takes the first wallet in euros: of USD, EUR, EUR it is the second. Without one the user is
    // asked, but only on the first page, where the wallet field is.
    const auto euros = std::ranges::find_if(account->accounts,
        [](const std::shared_ptr<PayRecord>& wallet) { return wallet->text("CURRENCY") == QLatin1String("EUR"); });
    if (euros != account->accounts.end())
        chooseWallet(*euros);
    else if (m_page == Page::First)
        pickWallet();
}

// The picker can answer late, when the popup is closing or the purchase is done; the wallet that
// was charged must then stay as it is. The wallet must not be null.
void PurchasePopup::chooseWallet(const std::shared_ptr<PayRecord>& wallet)
{
    if (_isDisposing || m_page == Page::Done)
        return;
    m_wallet = wallet;
    m_walletField->setValue(wallet->fields);
    updateInput();
    askCommission();
}

void PurchasePopup::askCommission() { m_commission->ask(); }

void PurchasePopup::askCommissionSoon()
{
    if (m_wallet)
        m_commission->askSoon();
    else
        m_commission->forget();
}

double PurchasePopup::commission() const { return m_commission->amount(); }

// The whole view is drawn, since the height of the text moves the end of the page and so the card.
// On the last page this also brings a late commission into the footer's total.
void PurchasePopup::setAccountText(const QString& text)
{
    m_accountText->setText(text);
    drawView();
}

// --- It is done ---

void PurchasePopup::finish()
{
    // A second call would start the opening over again.
    if (m_page == Page::Done || _isDisposing)
        return;
    // While one of these flags is set, updateInput() would keep the closing button dead.
    m_isBusy = m_awaitsWallets = false;
    updateSpinner();
    showPage(Page::Done);
    for (const std::shared_ptr<Node>& button : {std::shared_ptr<Node>(m_back), std::shared_ptr<Node>(m_next)})
        Tween::to(button, {.time = fadeTime, .alpha = 0});

    // Builds band and footer while m_bandInSight is still 0, so that the tween has a band height
    // to work with and nothing flashes up before it.
    drawView();
    const Motion opening {.time = growTime, .delay = fadeTime, .ease = Ease::QuartInOut};
    Motion last = opening;
    // Only the band reports its end. After 0.3 s of delay and 0.8 s of growing, onBandOpen()
    // brings the button and ends the change.
    last.onEnd = bind<&PurchasePopup::onBandOpen>(this);
    Tween::number(this, 0, 1, last, bind<&PurchasePopup::onBandGrows>(this));
    m_footer->open(opening);
    // Followed only from here on, so the balance is shown when news of the account has come after
    // the purchase.
    PayManager::S_ACCOUNT.add(bind<&PurchasePopup::onAccount>(this));
}

void PurchasePopup::layOutEnd()
{
    const auto band = makeBand(_width);
    m_band->removeChildren();
    m_band->addChild(band);
    m_bandHeight = band->graphics().bounds().height();
    const int others = int(m_bandHeight) + PurchaseFooter::fullHeight();
    // Places the names and measures in one go, and is called again after the radius has changed.
    // With a finger of 100 and a screen of 720, a sum of 760 is too high; half the radius takes
    // 100 off, and 660 fits.
    const auto withPerson = [this, others] {
        placeNames(0);
        return others + int(m_secondLine->y() + m_secondLine->height()) + verticalMargin();
    };
    if (withPerson() > _height)
        setRadius(finger() / 2);
    // On a phone that lies on its side there is no room for the person, too.
    const bool hasPerson = withPerson() <= _height;
    showPerson(hasPerson);
    // With the person the card can grow but not shrink against the page before.
    setCardHeight(hasPerson ? std::max(m_cardHeight, withPerson()) : others + m_radius);
    m_band->setY(m_radius);
    // A layout in the middle of the opening takes up the part reached so far, with the new band
    // height.
    onBandGrows(m_bandInSight);
    drawFooter();
    m_footer->setY(m_cardHeight - PurchaseFooter::fullHeight());
    // During the opening the button is still fading out as Next and must not change its text yet.
    if (!m_isChanging)
        drawEndButton();
}

void PurchasePopup::drawEndButton()
{
    drawButton(*m_next, Lang::done, true);
    m_next->setPosition(
        int((_width - m_next->width()) / 2), int(m_cardHeight - 2.7 * Config::MARGIN() - m_next->height()));
}

// His picture slides down with the edge of the band.
void PurchasePopup::onBandGrows(double part)
{
    // For a band of 300 and a part of 0.5 the upper 150 are in sight, and picture and names stand
    // 150 lower. As the band starts one radius below the card's top, its edge runs through the
    // middle of the picture.
    m_bandInSight = part;
    const double height = part * m_bandHeight;
    m_band->setClip(QRectF(0, 0, _width, height));
    m_avatar->setY(height);
    placeNames(height);
}

void PurchasePopup::onBandOpen()
{
    // Drawn while finish() has it faded out, so the change from Next to the closing button is not
    // seen.
    drawEndButton();
    Tween::to(m_next, {.time = fadeTime, .alpha = 1});
    m_isChanging = false;
    updateInput();
}

QString PurchasePopup::totalText() const
{
    // The two can be added because the commission is in the currency of the price.
    return QStringLiteral("-€") + Amounts::cutToCents(Amounts::plus(price().amount, commission()));
}

// An IBAN that ends in 1234 gives "** 1234". Without one the text is null, and the footer leaves
// the line out.
QString PurchasePopup::walletText(const PayRecord& wallet) const
{
    return wallet.has("IBAN") ? QStringLiteral("** ") + wallet.text("IBAN").right(4) : QString();
}

void PurchasePopup::drawFooter()
{
    PurchaseFooter::Content content {.total = totalText()};
    if (m_wallet)
        content.wallet = walletText(*m_wallet);
    // Until onAccount() has been called the balance stays null and is not shown, as it may be the
    // one from before the purchase.
    if (m_wallet && m_isBalanceNew)
        content.balance = m_wallet->text("CURRENCY") + ' ' + Amounts::cutToCents(m_wallet->number("BALANCE"));
    m_footer->show(content, _width);
}

void PurchasePopup::onAccount()
{
    m_isBalanceNew = true;
    drawFooter();
}
