/*
 * Asks how an account will be used, with three boxes of the same two questions, and sends the
 * answers to the bank. A submit first checks the boxes, then sends the single values together with
 * an HTML summary, and a spinner stands for the request until the answer comes. Success and errors
 * from the server lead out through onBack, while no respond at all leaves the form open for
 * another try. m_isSucceeded tells onBack and dispose whether the form was completed or given up.
 */
#include "screens/payments/questionnaire/PaymentsQENLimitsScreen.h"

#include "Config.h"
#include "gui/button/RectangleButton.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "platform/TextField.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/questionnaire/QBox.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/payments/PayAuthManager.h"
#include "sys/payments/PayManager.h"
#include "vo/screen/ChatScreenData.h"
#include "vo/screen/QENLimitsScreenData.h"

namespace {
constexpr const char* authName = "PaymentsQENLimitsScreen";
constexpr int noAnswerGood = 4401;
constexpr int alreadyAnswered = 4402;
constexpr double introSize = 0.3;
constexpr double introAlpha = 0.4;
constexpr int besideSpinner = 10;

using Ranges = std::vector<std::shared_ptr<SelectorItemData>>;

// The bank's ranges, as it reads them.
Ranges numberRanges()
{
    return {
        make<SelectorItemData>("0-20", "0-20"),
        make<SelectorItemData>("0-60", "0-60"),
        make<SelectorItemData>(">60", ">60"),
    };
}

Ranges amountRanges()
{
    // The two strings of a range differ in their spaces: one is the label printed in the summary,
    // the other the data that answerOf() sends. A change has to keep both in step.
    return {
        make<SelectorItemData>("€0 - 300", "€0-300"),
        make<SelectorItemData>("€0 - 1000", "€0-1000"),
        make<SelectorItemData>(">€2000", ">€2000"),
    };
}

// The style is put in directly behind an attribute, so it must begin with a space.
QString checkBox(bool checked, const char* style = "")
{
    return QStringLiteral("<input type=\"checkbox\" disabled=\"disabled\"") + QLatin1String(style)
        + (checked ? QStringLiteral(" checked=\"checked\"/>") : QStringLiteral("/>"));
}

QString listOf(const QBox& box)
{
    QString html = "<ul>";
    for (const auto& item : box.items()) {
        html += "<li><i>" + item->question().label + "</i><br/>";
        // This compares pointers, not texts: the answer is one of the very items in the question's
        // list, so exactly that range is ticked.
        for (const auto& range : item->question().answers)
            html += checkBox(range == item->answer(), " style=\"margin-left:20px;\"") + ' ' + range->label;
        html += "</li><br/>";
    }
    return html + "</ul>";
}

// An unanswered question gives a null string. That happens in a normal submit, since boxes may be
// left empty as a whole.
QString answerOf(const QBox& box, std::size_t question)
{
    const auto& answer = box.items()[question]->answer();
    return answer ? answer->data.toString() : QString();
}
}

void PaymentsQENLimitsScreen::createView()
{
    BaseScreen::createView();
    m_bar = make<TopBarScreen>();
    m_panel = make<ScrollPanel>();
    m_panel->setBackgroundColor(PaymentsScreen::bgColor);
    m_titleBox = make<Sprite>();
    m_description = UIFactory::createParagraph(introSize, AppTheme::BLACK, Align::Left);
    m_description->setAlpha(introAlpha);
    m_description->setText(Lang::provideMandatoryInformation);
    m_description->setPosition(Config::DOUBLE_MARGIN(), Config::DOUBLE_MARGIN());
    m_titleBox->addChild(m_description);
    m_panel->addObject(m_titleBox);

    // The order is binding: send() reads boxes 0, 1 and 2 as transfers, payments and receipts, and
    // questions 0 and 1 as number and amount. Changed here alone, answers would go out under the
    // wrong names.
    const LangText uses[] = {Lang::transfersToOtherClient, Lang::makePaymentsInternet, Lang::receivePaymentsInternet};
    for (std::size_t i = 0; i < m_boxes.size(); ++i) {
        const std::vector<QBoxItem::Question> questions {
            {Lang::estimateNumPayMonth, Lang::estimateNumPay, numberRanges()},
            {Lang::amountMonthlyTransactions, Lang::monthlyAmmount, amountRanges()},
        };
        m_boxes[i] = make<QBox>(uses[i], questions, bind<&PaymentsQENLimitsScreen::layOut>(this));
        m_panel->addObject(m_boxes[i]);
    }
    m_submit = make<RectangleButton>(Lang::textSubmit.text().toUpper(), AppTheme::RED_MEDIUM);
    m_submit->setDownScale(1);
    m_submit->setDownColor(AppTheme::BLACK);
    m_submit->tapCallback = bind<&PaymentsQENLimitsScreen::onSubmit>(this);
    _view->addChild(m_panel->view());
    _view->addChild(m_bar);
    _view->addChild(m_submit);
}

void PaymentsQENLimitsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    m_bar->setData(Lang::addInfoRequired);
}

// --- Sending ---

void PaymentsQENLimitsScreen::onSubmit()
{
    // The spinner doubles as the mark of a request under way, so a second tap doesn't send the
    // form twice.
    if (m_spinner)
        return;
    // One full box is enough as long as no other is half filled: full, empty, empty is sent, but
    // full, half, empty is refused.
    if (std::ranges::none_of(m_boxes, &QBox::isFull))
        complain(Lang::TEXT_QEN_FILL_FROM);
    else if (std::ranges::any_of(m_boxes, &QBox::isHalfFilled))
        complain(Lang::TEXT_QEN_FILL_HALF);
    else
        send();
}

void PaymentsQENLimitsScreen::complain(const QString& text)
{
    DialogManager::alert({.title = Lang::textError + "!", .text = text});
}

void PaymentsQENLimitsScreen::send()
{
    // This comes before the request, so that an answer finds the spinner in place and can take it
    // away.
    setSending(true);
    PayManager::submitTrialData(answerTo<&PaymentsQENLimitsScreen::onRespond>(this),
        {
            .make_transfers_number = answerOf(*m_boxes[0], 0),
            .make_transfers_amount = answerOf(*m_boxes[0], 1),
            .make_payments_number = answerOf(*m_boxes[1], 0),
            .make_payments_amount = answerOf(*m_boxes[1], 1),
            .receive_payments_number = answerOf(*m_boxes[2], 0),
            .receive_payments_amount = answerOf(*m_boxes[2], 1),
            .form_html = summary(),
        });
}

QString PaymentsQENLimitsScreen::summary() const
{
    QString html = "<p>" + m_description->text() + "</p><p><b>HOW DO YOU PLAN TO USE YOUR ACCOUNT</b></p>";
    for (const auto& box : m_boxes) {
        // Each use is listed with its tick, but the questions follow only for a full box, so an
        // empty one appears as a single unticked line.
        html += "<b>" + checkBox(box->isFull()) + box->label() + "</b><br/>";
        if (box->isFull())
            html += listOf(*box);
    }
    return html;
}

void PaymentsQENLimitsScreen::onRespond(const PayRespond* respond)
{
    if (_isDisposed)
        return;
    // Input is given back before the cases are told apart, because in some of them the form stays
    // open.
    setSending(false);
    if (!respond) {
        // Else nobody gave the password, and the form is there to be sent again.
        if (!NetworkManager::isConnected())
            DialogManager::alert(
                {.title = Lang::noInternetConnection + "!", .text = Lang::alertProvideInternetConnection});
    } else if (!respond->error) {
        // It must be set before onBack(), which hands the unfinished task to the chat only after a
        // success.
        m_isSucceeded = true;
        onBack();
    } else if (respond->errorCode == noAnswerGood) {
        leaveAfter(Lang::textError, Lang::TEXT_QEN_CHECK_PROVIDED);
    } else if (respond->errorCode == alreadyAnswered) {
        leaveAfter(Lang::textAttention, Lang::TEXT_KYC_INFORMATION);
    } else {
        leaveAfter(Lang::textAttention,
            QStringLiteral("Unknown server error (%1), please contact our support team").arg(respond->errorCode));
    }
}

// Leaves with m_isSucceeded still false, so the chat gets no task back and dispose() reports the
// trial as dismissed. The screen may be gone by the time the alert is answered, hence the check.
void PaymentsQENLimitsScreen::leaveAfter(const QString& title, const QString& text)
{
    alertWhenFree({
        .title = title + "!",
        .text = text,
        .callback =
            [keep = shared(this)](int) {
                if (!keep->_isDisposed)
                    keep->onBack();
            },
    });
}

void PaymentsQENLimitsScreen::setSending(bool sending)
{
    if (sending) {
        m_spinner = make<Preloader>(Config::fingers(0.4));
        m_submit->addChild(m_spinner);
        placeSpinner();
        m_spinner->show();
    } else if (m_spinner) {
        // The pointer is cleared at once, not when the spinner has vanished, since updateInput()
        // below takes a set pointer for a running request.
        std::exchange(m_spinner, nullptr)->hide(true);
    }
    updateInput();
}

void PaymentsQENLimitsScreen::placeSpinner()
{
    // Called when the spinner appears and again when the width changes. On a button 400 wide a
    // spinner of 40 is placed at 350.
    if (m_spinner)
        m_spinner->setPosition(m_submit->getWidth() - Config::fingers(0.4) - besideSpinner, m_submit->middleOfText());
}

// --- Leaving ---

void PaymentsQENLimitsScreen::onBack()
{
    // The data is held in a local pointer because it is still needed after BaseScreen::onBack().
    // If the way back leads to something other than a chat, there is nobody to hand the task to.
    const auto questionnaire = dataAs<QENLimitsScreenData>();
    const auto chat
        = questionnaire ? std::dynamic_pointer_cast<ChatScreenData>(questionnaire->backScreenData) : nullptr;
    if (m_isSucceeded && chat)
        chat->unfinishedPayTask = questionnaire->unfinishedTask;
    BaseScreen::onBack();
    if (questionnaire)
        questionnaire->composition();
}

// --- Looks ---

void PaymentsQENLimitsScreen::drawView()
{
    if (_isDisposing)
        return;
    m_bar->drawView(_width);
    m_submit->setWidth(_width);
    m_submit->setY(_height - m_submit->getHeight());
    placeSpinner();
    // The height of the white plane below depends on this width. The lower limit matters on a very
    // narrow screen: 30 less twice 20 would be negative.
    m_description->setWidth(std::max(1, _width - 2 * Config::DOUBLE_MARGIN()));
    m_titleBox->graphics().clear();
    m_titleBox->graphics().fillRect(
        0, 0, _width, m_description->height() + 2 * Config::DOUBLE_MARGIN(), AppTheme::WHITE);
    // The boxes are drawn at the new width before layOut() reads their heights.
    for (const auto& box : m_boxes)
        box->draw(_width);
    m_panel->view()->setY(TopBarScreen::trueHeight());
    // The button has its place and size by now, which the panel needs in order to end above it.
    m_panel->setSizeAbove(*m_submit, int(m_submit->getHeight()), _width, _height - TopBarScreen::trueHeight());
    layOut();
}

void PaymentsQENLimitsScreen::layOut()
{
    // Stacks the boxes under the title: with a title of 80 and two boxes of 50 and 120 they start
    // at 80 and 130, and the third at 250. Each box is given this as its callback, so it can have
    // those below it moved.
    double y = m_titleBox->height();
    for (const auto& box : m_boxes) {
        box->setY(y);
        y += box->height();
    }
    m_panel->update();
}

// --- Life ---

void PaymentsQENLimitsScreen::updateInput()
{
    // During a request the answers, the scrolling and the bar are all switched off, so the form
    // stays as it was sent.
    const bool isActive = _isActivated && !m_spinner;
    setActive(isActive, m_bar, m_submit);
    for (const auto& box : m_boxes)
        setActive(isActive, box);
    isActive ? m_panel->enable() : m_panel->disable();
}

void PaymentsQENLimitsScreen::activateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    // The server may want the password, and the payment task that ends behind this screen switches the prompt off.
    PayAuthManager::activate(authName);
    updateInput();
}

void PaymentsQENLimitsScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    updateInput();
}

void PaymentsQENLimitsScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    // Ends what activateScreen() began under the same name. deactivateScreen() leaves it on, so it
    // lasts until the screen is disposed.
    PayAuthManager::deactivate(authName);
    // Leaving by the bar and leaving after an error both count as dismissed; the guard at the top
    // keeps this from being reported twice.
    if (!m_isSucceeded)
        PayManager::onTrialDismissed();
    m_bar->dispose();
    m_panel->dispose();
    for (const auto& box : m_boxes)
        box->dispose();
    m_submit->dispose();
    // The screen can go while a request is still running; onRespond() then finds it disposed and
    // does nothing.
    if (m_spinner)
        m_spinner->dispose();
}
