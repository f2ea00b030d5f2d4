/*
 * Shows a web page below the top bar and closes it once its address is one that
 * PaymentsPage::isDone accepts. The address is tested both when it changes and when a page has
 * loaded. Without a URL no page is made, and the other methods allow for that.
 */
#include "screens/payments/settings/PaymentsSettingsWebViewScreen.h"

#include "gui/components/WebPage.h"
#include "screens/payments/PaymentsPage.h"

void PaymentsSettingsWebViewScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsBaseScreen::initScreen(data);
    const auto page = dataAs<WebPageData>();
    if (!page || page->url.isEmpty())
        return;
    m_page = make<WebPage>();
    m_page->onChanged().add(bind<&PaymentsSettingsWebViewScreen::onAddress>(this));
    m_page->onLoaded().add(bind<&PaymentsSettingsWebViewScreen::onAddress>(this));
    _view->addChild(m_page);
    m_page->load(page->url);
}

QString PaymentsSettingsWebViewScreen::title() const
{
    const auto page = dataAs<WebPageData>();
    return page ? page->title : QString();
}

void PaymentsSettingsWebViewScreen::onAddress()
{
    if (m_page && PaymentsPage::isDone(m_page->location()))
        closePage();
}

void PaymentsSettingsWebViewScreen::closePage()
{
    // The field is emptied before close() runs, so a later call from onAddress() or dispose()
    // finds nothing to close.
    if (m_page)
        std::exchange(m_page, nullptr)->close();
}

void PaymentsSettingsWebViewScreen::drawView()
{
    PaymentsBaseScreen::drawView();
    if (m_page)
        m_page->setBox({_view->toStage({0.0, double(contentTop())}), QSizeF(_width, _height - contentTop())});
}

void PaymentsSettingsWebViewScreen::dispose()
{
    closePage();
    PaymentsBaseScreen::dispose();
}
