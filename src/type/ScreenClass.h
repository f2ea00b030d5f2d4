#pragma once

#include <QString>

// The kind of a screen or dialog as a value: it is asked for, compared, stored and logged by it, without its header.
class ScreenClass {
public:
    constexpr explicit ScreenClass(const char* name, const ScreenClass* base = nullptr)
        : m_name(name)
        , m_base(base)
    {
    }
    ScreenClass(const ScreenClass&) = delete;
    ScreenClass& operator=(const ScreenClass&) = delete;

    QString name() const { return QString::fromLatin1(m_name); }
    QString text() const { return QStringLiteral("[class ") + name() + QLatin1Char(']'); }
    // Itself, or derived from the other.
    constexpr bool isA(const ScreenClass& other) const { return this == &other || (m_base && m_base->isA(other)); }
    constexpr bool operator==(const ScreenClass& other) const { return this == &other; }

private:
    const char* m_name;
    const ScreenClass* m_base;
};
