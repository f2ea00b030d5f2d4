#pragma once

#include "platform/Sprite.h"

class QJsonArray;
class QJsonObject;

// A web page in the app's picture, with the user's touches and keys. It lies above what was added before it, so
// that dialogs cover it. Only http and https; mail addresses and telephone numbers open outside.
//
//     m_page = make<WebView>();
//     m_page->onChanged().add(bind<&TermsScreen::onPageChanged>(this));
//     m_page->setBox({0, top, width, height});
//     view->addChild(m_page);
//     m_page->load(address);
class WebView : public Sprite {
public:
    WebView();
    ~WebView() override;

    // Each replaces the page on show.
    void load(const QString& url);
    void loadText(const QString& html);

    // In stage pixels, wherever the parent stands. It may move and change its size at any time.
    virtual void setBox(const QRectF& box);

    // The address on show, also after a redirect; "about:blank" for a text.
    QString location() const;

    struct Change {
        QString url {};
        void refuse() { refused = true; } // the page on show stays
        bool refused = false;
    };
    // The page, or the user in it, is about to go to another address.
    Listeners<Change&>& onChanging();
    // Another address is on show. The server has had its request.
    Listeners<>& onChanged();
    Listeners<>& onLoaded();
    // With the reason, which the view shows as well.
    Listeners<QString>& onFailed();

    // Ends the page and takes the view off the stage; nothing more is heard of it. A later load() begins anew.
    void close();

    void paint(Canvas& canvas) const override;
    quint64 contentVersion() const override;

protected:
    void construct() override;

private:
    struct Data;

    void begin();
    void end();
    void fail(const QString& reason);
    void reportNotice();
    void reportFailure(const QString& reason);
    void sendSize();
    void stayInPlace();
    void onAdded();
    void onRemoved();

    void onEvent(const QJsonObject& event);
    void onPicture();
    void onEnded();
    void onChangeWanted(const QString& url);
    void setTexts(const QJsonArray& texts);
    void setTyping(bool typing);

    void point(const char* what, const PointerEvent& event);
    void followFinger(bool follow);
    void onPress(PointerEvent& event);
    void onMove(PointerEvent& event);
    void onRelease(PointerEvent& event);
    void onWheel(PointerEvent& event);
    void onKey(int key, int modifiers, const QString& text);

    std::unique_ptr<Data> m_data;
};
