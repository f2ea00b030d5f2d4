#pragma once

#include "Damage.h"
#include "HttpRequest.h"

#include <QJsonValue>
#include <QStringList>
#include <QTimer>
#include <optional>

// The bad days of a server, ordered at the console. Requests answer to several names, as "money/send" and
// "PUT:money/send".
struct Faults {
    bool silent = false; // takes everything, answers nothing
    bool nonsense = false; // answers requests with what is no JSON
    bool hasFiles = true; // pictures and other files can be fetched
    std::optional<Damage> damage {}; // of answers and packets
    int slowness = 0; // milliseconds before each answer and packet
    int payClock = 0; // seconds by which the clocks of the payments servers are off
    QString refusal {}; // reason that meets the next new message
    QMap<QString, QString> errors {}; // next error of a method
    QMap<QString, QJsonValue> answers {}; // next data of a method
    // Methods whose next reply is lost, waits, or gives way to a gateway's; twice for two replies
    QStringList cuts {}, holds {}, replaced {};
    QMap<QString, int> lates {}; // seconds after which the next call of a method is done

    // Thrown before a call is looked at. It comes again after this time, when nobody waits for its reply.
    struct Late {
        int seconds = 0;
    };

    template <class Map> static std::optional<typename Map::mapped_type> take(Map& ordered, const QStringList& names)
    {
        for (const QString& name : names)
            if (ordered.contains(name))
                return ordered.take(name);
        return {};
    }

    void takeLate(const QStringList& names)
    {
        if (const auto seconds = take(lates, names))
            throw Late {*seconds};
    }

    // Says something to a QTcpSocket or QWebSocket, when the day allows.
    template <class Socket> void say(Socket* socket, const std::function<void()>& words) const
    {
        if (slowness == 0)
            words();
        else
            QTimer::singleShot(slowness, socket, words);
    }

    HttpReply::Way takeWay(const QStringList& names)
    {
        for (const QString& name : names) {
            if (cuts.removeOne(name))
                return HttpReply::Way::Cut;
            if (holds.removeOne(name))
                return HttpReply::Way::Hold;
            if (replaced.removeOne(name))
                return HttpReply::Way::Replace;
        }
        return HttpReply::Way::Send;
    }
};
