/*
 * Listens to presses on the whole stage and starts a timer when one falls on the view. A release
 * or deactivate() cancels it; otherwise the callback runs when the time is up.
 */
#include "gui/button/LongClick.h"

#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "sys/echo/echo.h"
#include "sys/pointerManager/PointerManager.h"

void LongClick::activate()
{
    PointerManager::addDown(Stage::current(), bind<&LongClick::onDown>(this));
    PointerManager::addUp(Stage::current(), bind<&LongClick::onUp>(this));
}

void LongClick::deactivate()
{
    PointerManager::removeDown(Stage::current(), bind<&LongClick::onDown>(this));
    PointerManager::removeUp(Stage::current(), bind<&LongClick::onUp>(this));
    onUp();
}

void LongClick::dispose()
{
    // Deactivating first cancels a waiting timer, which would otherwise call the emptied callback.
    deactivate();
    m_view.reset();
    m_callback = nullptr;
}

bool LongClick::isPointerOnView() const
{
    const auto view = m_view.lock();
    const Stage* stage = view ? view->stage() : nullptr;
    return stage && view->visible() && view->measure(stage).contains(stage->pointer());
}

void LongClick::onDown()
{
    if (isPointerOnView())
        Delayed::seconds(DELAY, bind<&LongClick::onLongTap>(this));
}

void LongClick::onUp() { Delayed::cancel(bind<&LongClick::onLongTap>(this)); }

void LongClick::onLongTap()
{
    echo(QStringLiteral("LongClick"), QStringLiteral("onLongTap"));
    // Asked again, as the finger may have left or the view gone meanwhile. Leaving and coming back
    // within the second still counts.
    if (isPointerOnView())
        m_callback();
}
