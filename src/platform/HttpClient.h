#pragma once

#include "platform/Callback.h"

#include <QByteArray>
#include <QList>
#include <QPair>
#include <QString>

#include <functional>

// Requests to web servers. Their certificates are always checked. Any number run at once; answers come
// between frames, never within the call.
class HttpClient {
public:
    using Fields = QList<QPair<QString, QString>>;

    struct Request {
        QString url {};
        QByteArray method = "GET";
        Fields fields {}; // the query of a GET, the form in the body of anything else
        QList<QPair<QByteArray, QByteArray>> headers {};

        // Instead of fields:
        std::function<Fields()> makeFields {}; // anew each time it leaves, for a signature that counts once
        QByteArray body {};
        QByteArray contentType {};
        // A local file, as the named part of a form.
        QString file {};
        QByteArray filePart {};

        // Loaded and total bytes, 0 while the total is unknown.
        Callback<qint64, qint64> progress {};
        // Transfers of files take no connection from the short calls.
        bool isTransfer = false;
        // For what must not happen twice, such as a payment: a connection that breaks off ends the request as
        // failed. Any other request is sent again by itself when its connection closes before the reply.
        bool leavesOnce = false;
        // Milliseconds without any progress, to which comes what a slow line needs for that which leaves; while the
        // phone has stopped the app they stand still. 0 = as usual
        int silenceLimit = 0;
        qint64 largestReply = 0; // bytes; a longer one has failed. 0 = any
    };

    struct Reply {
        // The server could not be reached, was not to be trusted or broke off.
        bool failed = false;
        // There was no network, or what leaves once did not: it may be tried again.
        bool neverLeft = false;
        int status = 0;
        QByteArray body {}; // also of an error status

        bool isGood() const { return !failed && status >= 200 && status < 300; }
    };

    // The number names the request for cancel().
    static quint64 send(const Request& request, Answer<Reply> answer);
    // Its answer never comes.
    static void cancel(quint64 id);
    static bool isBusy(); // some answer is still to come

    enum class Because { NetworkChanged, SocketIsSilent };
    // The connections that stand may be dead without a word: what runs begins again over new ones, unless it leaves
    // once. That goes on waiting for its answer. A silent socket may just be slow: then transfers that have got
    // somewhere go on, too.
    static void connectAnew(Because reason);
};
