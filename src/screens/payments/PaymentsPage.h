#pragma once

#include "platform/Sprite.h"
#include "sys/assets/IconId.h"
#include "sys/payments/PageOperation.h"

#include <optional>
#include <vector>

class BitmapButton;
class WebPage;

// A web page over a whole payments tab, with a row of buttons below. It closes when its address says that the user is
// done there, or by its first button.
//
//     m_page = make<PaymentsPage>(bind<&CardsScreen::onPageClosed>(this));
//     _view->addChild(m_page);
//     m_page->open({.url = url, .withSession = true});
//     ... m_page->setSize(_width, _height); // on every layout
//     ... swipeAllowed() { return !m_page->isOpen(); }
//     ... onHide() { m_page->close(); }
class PaymentsPage : public Sprite {
public:
    // Gets the address that ended the page; empty when the user closed it. Pages add to it what came of it, as in
    // "add_card" and "&success=true".
    explicit PaymentsPage(const Callback<QString>& onClosed = {})
        : m_onClosed(onClosed)
    {
    }

    // The address of a page at which the user has done what it was for.
    static bool isDone(const QString& address);

    struct IconAction {
        IconId icon = IconId::None;
        Callback<QString> onTap {};
    };
    struct Content {
        QString url {}; // or
        QString text {}; // plain, with its lines
        bool withSession = false; // the address gets the payments session; only for the payments server's own pages
        QString button {}; // "Close" unless given
        std::vector<IconAction> actions {}; // square buttons beside it
        // What the user agrees to there, or not. However the page closes, he is told what has become of it, and so is
        // the tab: its status, "" when the page has ended and nobody knows.
        std::optional<PageOperation> operation {};
        Answer<QString> onOperation {};
    };
    // While a page is open, nothing happens.
    void open(const Content& content);
    // Where the user adds a bank card of his own; the server is asked for the address first.
    void openAddCard();
    // Says what came of a page for a new card, which ended with this address. Other pages say nothing.
    static void showCardOutcome(const QString& address, const Answer<>& onCardAdded = {});
    bool isOpen() const { return m_page != nullptr; }
    // False when none was open.
    bool close();

    void setSize(int width, int height);
    void dispose();

private:
    std::shared_ptr<BitmapButton> addButton(const Callback<QString>& onTap);
    void drawButton(int width);
    void layOut();
    void onAddress();
    void onAddCardAddress();
    void onCloseTap();
    void end(const QString& address);

    Callback<QString> m_onClosed;
    Content m_content {};
    std::shared_ptr<WebPage> m_page {};
    std::shared_ptr<BitmapButton> m_button {};
    std::vector<std::shared_ptr<BitmapButton>> m_actions {};
    int m_width = 0;
    int m_height = 0;
};
