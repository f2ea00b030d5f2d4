/*
 * Shows the HTML of a payments notice in a web page that covers the stage, with a bar holding the
 * cross above it and, if the notice wants a confirmation, two buttons below. initScreen() takes
 * the notice from the dialog's data and adds the buttons; the page itself is made by the first
 * draw that has a notice, and later draws only fit it to the stage. The buttons and the cross all
 * end in answer(), which passes a word to the callback and closes.
 */
#include "screens/dialogs/ScreenWebViewDialog.h"

#include "Config.h"
#include "gui/button/BitmapButtonWithText.h"
#include "gui/button/IconButton.h"
#include "gui/components/WebPage.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Stage.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/dialogManager/DialogData.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"
#include "vo/PaymentsNewsVO.h"

namespace {
constexpr Argb buttonColour = 0xFF93A2AE;
constexpr double captionPart = 0.4; // of a row

int rowHeight() { return Config::fingers(0.85); }
int topHeight() { return Config::APPLE_TOP_OFFSET() + rowHeight(); }
}

void ScreenWebViewDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PopupDialogBase::initScreen(data);
    const auto own = dataAs<RecordDialogData>();
    // Stays null when the data or its record is of another type; drawView() then draws nothing.
    m_news = own ? std::dynamic_pointer_cast<PaymentsNewsVO>(own->record) : nullptr;
    if (!m_news || !m_news->isRequiredConfirmation())
        return;
    addButton(Lang::textAccept, "accept");
    addButton(Lang::textCancel, "cancel");
}

void ScreenWebViewDialog::addButton(const QString& label, const QString& reported)
{
    const auto button = make<BitmapButtonWithText>(TextButtonLook {
        .height = topHeight(),
        .label = label,
        .colour = buttonColour,
        .textSizeModifyer = captionPart * rowHeight() / topHeight(),
    });
    button->callbackParam = reported;
    button->tapCallback = bind<&ScreenWebViewDialog::answer>(this);
    container->addChild(button);
    m_buttons.push_back(button);
}

// Over the whole stage, beyond the frame that other dialogs keep to.
void ScreenWebViewDialog::drawView()
{
    // dispose() empties m_page, so without the first check a late draw would open a new page.
    if (_isDisposed || !m_news)
        return;
    const int width = int(Stage::current()->width());
    const int height = int(Stage::current()->height());
    // The container lives in the view's coordinates, so the stage's corner is converted into them
    // first.
    const QPointF corner = _view->fromStage({0, 0});
    container->setPosition(corner.x(), corner.y());
    container->graphics().clear();
    container->graphics().fillRect(0, 0, width, height, AppTheme::WHITE);
    container->graphics().fillRect(0, 0, width, topHeight(), AppTheme::GREY_LIGHT);
    // The same distance serves above the cross and to its right: a row of 40 and a cross of 20
    // leave 10.
    const int above = int((rowHeight() - buttonClose->height()) / 2);
    buttonClose->setPosition(int(width - buttonClose->width() - above), Config::APPLE_TOP_OFFSET() + above);
    int x = 0;
    for (const auto& button : m_buttons) {
        button->draw(width / 2);
        button->setPosition(x, height - topHeight());
        x += width / 2;
    }
    if (!m_page)
        showPage();
    const int bottom = m_buttons.empty() ? 0 : topHeight();
    // The page gets what the bars leave: a stage of 640 with bars of 60 gives 520 with buttons and
    // 580 without. The height never falls below 2.
    m_page->setBox(QRectF(0, topHeight(), width, std::max(2, height - topHeight() - bottom)));
}

// Links open in the browser, and the notice stays.
void ScreenWebViewDialog::showPage()
{
    m_page = make<WebPage>();
    m_page->onChanging().add(bound(this, [](WebView::Change& change) {
        change.refuse();
        Application::openLink(change.url);
    }));
    // At the bottom of the container, so that the page does not cover the buttons added before it.
    container->addChildAt(m_page, 0);
    m_page->loadText(TextUtils::getHTMLTemplate(m_news->htmlString()));
}

void ScreenWebViewDialog::answer(const QString& reported)
{
    // The word is captured by value, so the function does not depend on the caller's string. The
    // number is 0 for each answer; only the word tells them apart.
    reportAndClose(*this, [this, reported] {
        if (const auto own = dataAs<DialogData>())
            own->callback(0, reported);
    });
}

void ScreenWebViewDialog::activateScreen()
{
    drawView(); // only now it stands on the stage
    PopupDialogBase::activateScreen();
    for (const auto& button : m_buttons)
        button->activate();
}

void ScreenWebViewDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    PopupDialogBase::deactivateScreen();
    for (const auto& button : m_buttons)
        button->deactivate();
}

void ScreenWebViewDialog::dispose()
{
    if (_isDisposed)
        return;
    // The member is emptied before the page is closed, so nothing reached from close() finds it
    // here.
    if (const auto page = std::exchange(m_page, nullptr))
        page->close();
    for (const auto& button : m_buttons)
        button->dispose();
    PopupDialogBase::dispose();
}
