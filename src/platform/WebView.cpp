#include "platform/WebView.h"

#include "platform/Delayed.h"

struct WebView::Data {
    Listeners<Change&> changing {};
    Listeners<> changed {};
    Listeners<> loaded {};
    Listeners<QString> failed {};
    QString location {};
};

WebView::WebView()
    : m_data(std::make_unique<Data>())
{
}

WebView::~WebView() = default;

void WebView::load(const QString& url)
{
    m_data->location = url;
    Delayed::frames(1, bound(this, [this] { m_data->failed.call("This phone has no web pages"); }));
}

void WebView::loadText(const QString&) { load("about:blank"); }
void WebView::setBox(const QRectF& box) { setPosition(box.x(), box.y()); }
QString WebView::location() const { return m_data->location; }

Listeners<WebView::Change&>& WebView::onChanging() { return m_data->changing; }
Listeners<>& WebView::onChanged() { return m_data->changed; }
Listeners<>& WebView::onLoaded() { return m_data->loaded; }
Listeners<QString>& WebView::onFailed() { return m_data->failed; }

void WebView::close() { removeFromParent(); }
