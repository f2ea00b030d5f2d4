/*
 * Attaches pointer handlers to nodes. Down, up, move and wheel go straight to the node's own
 * listeners, while a tap, which no single event shows, gets a TapWatcher kept in a list shared by
 * the whole program. A watcher holds its target weakly, so it may outlive it in the list until a
 * later call clears it out.
 */
#include "sys/pointerManager/PointerManager.h"

#include "platform/Node.h"
#include "sys/echo/echo.h"
#include "sys/pointerManager/TapWatcher.h"

namespace {
// Created at first use and never destroyed, so it can still be used while other statics are being
// torn down.
std::vector<std::shared_ptr<TapWatcher>>& watchers()
{
    static auto* list = new std::vector<std::shared_ptr<TapWatcher>>;
    return *list;
}

// A null target is passed over in silence, so callers need no check of their own.
void add(Node* target, PointerKind kind, const PointerHandler& callback, bool useCapture = false)
{
    if (target)
        target->addPointer(kind, callback, useCapture);
}

void remove(Node* target, PointerKind kind, const PointerHandler& callback, bool useCapture = false)
{
    if (target)
        target->removePointer(kind, callback, useCapture);
}

// Drops the watcher of this pair and, in the same pass, the dead ones whose target is gone.
// Nothing else clears those, so they stay until the next addTap or removeTap that has a target.
void disposeWatcher(const Node* target, const PointerHandler& callback)
{
    std::erase_if(watchers(), [&](const std::shared_ptr<TapWatcher>& watcher) {
        if (!watcher->isDead() && !watcher->watches(target, callback))
            return false;
        // Takes the listeners off the target and the stage before the list lets go of the watcher.
        watcher->dispose();
        return true;
    });
}
}

void PointerManager::addTap(Node* target, const PointerHandler& callback)
{
    if (!target)
        return;
    // Keeps one watcher for each pair: without this, adding a handler twice would call it twice
    // for one tap.
    disposeWatcher(target, callback);
    watchers().push_back(make<TapWatcher>(Object::shared(target), callback));
}

void PointerManager::removeTap(Node* target, const PointerHandler& callback)
{
    if (target)
        disposeWatcher(target, callback);
    else
        echo("PointerManager", "removeTap", "can`t remove tap - target is null");
}

void PointerManager::addDown(Node* target, const PointerHandler& callback, bool useCapture)
{
    // Logs and goes on, as add() ignores the null.
    if (!target)
        echo("PointerManager", "addDown", "3:PointerManager -> addDown() -> Error -> target is null");
    add(target, PointerKind::Down, callback, useCapture);
}

void PointerManager::removeDown(Node* target, const PointerHandler& callback, bool useCapture)
{
    remove(target, PointerKind::Down, callback, useCapture);
}

void PointerManager::addUp(Node* target, const PointerHandler& callback) { add(target, PointerKind::Up, callback); }

void PointerManager::removeUp(Node* target, const PointerHandler& callback)
{
    remove(target, PointerKind::Up, callback);
}

void PointerManager::addMove(Node* target, const PointerHandler& callback) { add(target, PointerKind::Move, callback); }

void PointerManager::removeMove(Node* target, const PointerHandler& callback)
{
    remove(target, PointerKind::Move, callback);
}

void PointerManager::addWheel(Node* target, const PointerHandler& callback)
{
    add(target, PointerKind::Wheel, callback);
}

void PointerManager::removeWheel(Node* target, const PointerHandler& callback)
{
    remove(target, PointerKind::Wheel, callback);
}
