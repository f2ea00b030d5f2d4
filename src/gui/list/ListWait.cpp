/*
 * Shows a spinner while rows are awaited, and replaces it with the words about a missing
 * connection when patience() runs out. show() starts the wait, each connection signal starts it
 * anew through follow(), and hide() ends it. fill() takes the free space from the list, and
 * place() lays out both children in it.
 */
#include "gui/list/ListWait.h"

#include "Config.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/List.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/ws/WS.h"

namespace {
constexpr Rgb textColour = 0x666666;
constexpr double longestConnecting = 3; // seconds
constexpr double longestAnswer = 30;

double patience()
{
    // Without a network the words come at once; with one, after 3 s lacking a socket or 30 s
    // lacking an answer.
    if (!NetworkManager::isConnected())
        return 0;
    return WS::connected() ? longestAnswer : longestConnecting;
}
}

void ListWait::construct()
{
    Sprite::construct();
    setTakesPointer(false);
    setChildrenTakePointer(false);
    setVisible(false);
    m_spinner = make<Preloader>();
    m_words = UIFactory::createParagraph(0.35, textColour);
    addChild(m_spinner);
    addChild(m_words);
    for (Signal<>* signal : {&WS::S_CONNECTED, &WS::S_DISCONNECTED, &NetworkManager::S_CONNECTION_CHANGED})
        signal->add(bind<&ListWait::follow>(this));
}

void ListWait::show()
{
    // A repeated show() leaves words that stand already.
    if (!visible())
        m_words->setVisible(false);
    setVisible(true);
    follow();
}

void ListWait::hide()
{
    if (!visible())
        return;
    setVisible(false);
    m_spinner->hide();
    // Otherwise the timer would still run showWords() on the hidden sprite.
    Delayed::cancel(bind<&ListWait::showWords>(this));
}

// Words that stand already stay until there is a connection.
void ListWait::follow()
{
    if (!visible())
        return;
    if (WS::connected())
        m_words->setVisible(false);
    if (!m_words->visible())
        m_spinner->show(false);
    Delayed::cancel(bind<&ListWait::showWords>(this));
    Delayed::seconds(patience(), bind<&ListWait::showWords>(this));
}

void ListWait::showWords()
{
    m_spinner->hide();
    m_words->setVisible(true);
    place();
}

void ListWait::fill(const List& list)
{
    // A list 600 high with rows of 200 leaves 400 below them; rows of 900 count as 600 and leave
    // 0.
    const int rows = std::min(list.innerHeight(), list.height());
    setY(list.view()->y() + rows);
    m_width = list.width();
    m_height = list.height() - rows;
    place();
}

void ListWait::place()
{
    m_spinner->setPosition(m_width / 2, m_height / 2);
    m_words->setText(Lang::noInternetConnection);
    // Text and width come before the height is read for centring, since wrapping changes it.
    m_words->setWidth(m_width - 2 * Config::DOUBLE_MARGIN());
    m_words->setPosition(Config::DOUBLE_MARGIN(), int((m_height - m_words->height()) / 2));
}
