/*
 * Passes calls by name to the phone's code and turns the loosely typed answers into plain values,
 * while status events travel back to the subscribers. construct() has to come first, as it opens
 * the bridge. Without a bridge a call yields a default NativeValue, which the typed methods turn
 * into false, 0 or null.
 */
#include "bridges/NativeExtension.h"

#include "platform/Pixels.h"

namespace {
template <class T> T valueOf(const NativeValue& result)
{
    const T* value = std::get_if<T>(&result);
    // An answer of another type counts as none: a text where a double is asked for gives 0.
    return value ? *value : T();
}
}

void NativeExtension::construct()
{
    m_bridge = NativeBridge::open(QString::fromLatin1(m_id));
    if (m_bridge)
        m_bridge->onStatus = bind<&NativeExtension::pass>(this);
}

void NativeExtension::pass(StatusEvent& event)
{
    m_status.callWhile([&event] { return !event.stopped; }, event);
}

NativeValue NativeExtension::call(const char* name, const NativeArguments& arguments) const
{
    return m_bridge ? m_bridge->call(QString::fromLatin1(name), arguments) : NativeValue();
}

bool NativeExtension::ask(const char* name, const NativeArguments& arguments) const
{
    return valueOf<bool>(call(name, arguments));
}

double NativeExtension::number(const char* name) const { return valueOf<double>(call(name)); }

QString NativeExtension::text(const char* name) const
{
    const NativeValue result = call(name);
    const QString* value = std::get_if<QString>(&result);
    // An empty text is one, too.
    return value && value->isNull() ? QStringLiteral("") : valueOf<QString>(result);
}

std::shared_ptr<Pixels> NativeExtension::picture(const char* name, const NativeArguments& arguments) const
{
    return valueOf<std::shared_ptr<Pixels>>(call(name, arguments));
}
