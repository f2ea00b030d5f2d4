/*
 * Finds bridges through a table of makers by id: open() runs the maker or gives null for an
 * unknown id, and a later provide() replaces an earlier one.
 */
#include "platform/NativeBridge.h"

#include <QHash>

namespace {
QHash<QString, NativeBridge::Maker>& makers()
{
    static auto* all = new QHash<QString, NativeBridge::Maker>;
    return *all;
}
}

std::shared_ptr<NativeBridge> NativeBridge::open(const QString& id)
{
    const Maker maker = makers().value(id);
    return maker ? maker() : nullptr;
}

void NativeBridge::provide(const QString& id, const Maker& maker) { makers().insert(id, maker); }
