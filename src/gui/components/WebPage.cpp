/*
 * Centres a spinner in a web view and hides it when the page has loaded or failed, so that an
 * error does not leave it turning.
 */
#include "gui/components/WebPage.h"

#include "gui/components/Preloader.h"

void WebPage::construct()
{
    WebView::construct();
    m_spinner = make<Preloader>();
    addChild(m_spinner);
    m_spinner->show();
    onLoaded().add(bind<&WebPage::onHere>(this));
    onFailed().add(bind<&WebPage::onHere>(this));
}

void WebPage::setBox(const QRectF& box)
{
    WebView::setBox(box);
    m_spinner->setPosition(box.width() / 2, box.height() / 2);
}

void WebPage::onHere() { m_spinner->hide(); }
