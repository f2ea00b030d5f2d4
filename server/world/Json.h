/*
 * Converts between C++ values and JSON by the shape of the type: records with a static fields
 * method, maps, lists, and plain values. Both directions call themselves for what lies inside, so
 * a Chat with its members and bans needs no code of its own, and a record's fields method sets the
 * names for reading and writing alike.
 */
#pragma once

#include <QJsonArray>
#include <QJsonObject>
#include <QJsonValue>
#include <QStringList>
#include <type_traits>

// Turns records into JSON and back by their lists of fields.
class Json {
public:
    template <class T> static QJsonValue from(const T& value)
    {
        if constexpr (isRecord<T>) {
            QJsonObject object;
            T::fields(value, [&](const char* name, const auto& field) { object[QLatin1String(name)] = from(field); });
            return object;
        } else if constexpr (requires { typename T::mapped_type; }) {
            QJsonObject object;
            for (auto entry = value.begin(); entry != value.end(); ++entry)
                object[entry.key()] = from(entry.value());
            return object;
        } else if constexpr (isList<T>) {
            QJsonArray array;
            for (const auto& element : value)
                array.append(from(element));
            return array;
        } else {
            return QJsonValue(value);
        }
    }

    template <class T> static void to(T& value, const QJsonValue& json)
    {
        if constexpr (isRecord<T>) {
            const QJsonObject object = json.toObject();
            // A name missing in the JSON reads as an empty value and replaces the default: a User
            // stored without showRating comes back with 0, not 1.
            T::fields(value, [&](const char* name, auto& field) { to(field, object[QLatin1String(name)]); });
        } else if constexpr (requires { typename T::mapped_type; }) {
            const QJsonObject object = json.toObject();
            for (auto entry = object.begin(); entry != object.end(); ++entry)
                to(value[entry.key()], entry.value());
        } else if constexpr (isList<T>) {
            // Appends, so the list has to come in empty; the map branch above writes into the
            // entry of an equal key instead.
            for (const QJsonValue& element : json.toArray())
                to(value.emplace_back(), element);
        } else if constexpr (std::is_same_v<T, QString>) {
            value = json.toString();
        } else if constexpr (std::is_same_v<T, bool>) {
            value = json.toBool();
        } else {
            value = T(json.toInteger());
        }
    }

private:
    // True if fields accepts a visitor that does nothing; the call is only compiled, never run.
    template <class T> static constexpr bool isRecord = requires(T& value)
    {
        T::fields(value, [](const char*, auto&) {});
    };
    template <class T> static constexpr bool isList = !std::is_same_v<T, QString> && requires(T & value)
    {
        value.emplace_back();
    };
};
