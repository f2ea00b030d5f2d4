/*
 * Sends requests to LocalServer and to small servers that hang up, stay silent or send without
 * end, and checks what the client reports and how often a request arrived. The small servers live
 * in the test's thread, so they work only while untilTrue() lets events run, and their public
 * fields can be read and switched between two waits. replyTo() sends one request and waits for its
 * reply. Tests with several requests call HttpClient::send() themselves and collect the replies in
 * a list.
 */
#include "platform/HttpClient.h"

#include "data/Value.h"
#include "platform/Reachability.h"
#include "platform/Settings.h"
#include "support/LocalServer.h"
#include "support/StageTest.h"

#include <QPointer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QThread>

namespace {
// Takes requests and hangs up without a word.
class RudeServer {
public:
    RudeServer()
    {
        m_server.listen(QHostAddress::LocalHost);
        QObject::connect(&m_server, &QTcpServer::newConnection, &m_server, [this] {
            QTcpSocket* socket = m_server.nextPendingConnection();
            QObject::connect(socket, &QTcpSocket::readyRead, socket, [this, socket] {
                const QByteArray request = socket->readAll();
                // A request may come in pieces. Hanging up waits until the gathered bytes end as
                // expected, so a test with a body has to add that body to `end`.
                received += request;
                if (!received.endsWith(end))
                    return;
                // The listening ends before the connection does, so a client that tries again at
                // once is already refused.
                if (isLast)
                    m_server.close();
                socket->disconnectFromHost();
            });
        });
    }
    QString address() const { return "http://127.0.0.1:" + QString::number(m_server.serverPort()) + "/pay"; }

    QByteArray end = "\r\n\r\n";
    QByteArray received {};
    bool isLast = false; // after this request nobody answers

private:
    QTcpServer m_server {};
};

// Never stops sending.
class EndlessServer {
public:
    EndlessServer()
    {
        m_server.listen(QHostAddress::LocalHost);
        QObject::connect(&m_server, &QTcpServer::newConnection, &m_server, [this] {
            QTcpSocket* socket = m_server.nextPendingConnection();
            // No length is announced, so the client can find out that the reply is too long only
            // by counting.
            QObject::connect(socket, &QTcpSocket::readyRead, socket,
                [socket] { socket->write("HTTP/1.1 200 OK\r\nContent-Type: image/png\r\n\r\n"); });
            // Each block that has gone out calls for the next one. The headers set this off, and a
            // new block waits until nothing is left to write, so that at most one lies in the
            // socket's buffer.
            QObject::connect(socket, &QTcpSocket::bytesWritten, socket, [this, socket](qint64 count) {
                sent += count;
                if (socket->bytesToWrite() == 0 && sent < 500'000'000) // so that the test ends in any case
                    socket->write(QByteArray(1'000'000, 'x'));
            });
        });
    }
    QString address() const { return "http://127.0.0.1:" + QString::number(m_server.serverPort()) + '/'; }

    qint64 sent = 0;

private:
    QTcpServer m_server {};
};

// Its connections die without a word, and wake up again.
class DeafServer {
public:
    DeafServer()
    {
        m_server.listen(QHostAddress::LocalHost);
        QObject::connect(&m_server, &QTcpServer::newConnection, &m_server, [this] {
            QTcpSocket* socket = m_server.nextPendingConnection();
            QObject::connect(socket, &QTcpSocket::readyRead, socket, [this, socket] {
                received += socket->readAll();
                // A connection gets one answer. Further pieces of a long body are added to
                // `received` but put no second answer in the list.
                if (std::ranges::any_of(m_waiting, [&](const Answer& each) { return each.first == socket; }))
                    return;
                const QByteArray answer = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok";
                // The answer has 40 bytes. All of them go out at once if the server is not deaf,
                // 39 if it is deaf but begins, otherwise none. The rest is kept for wake().
                const qsizetype early = !isDeaf ? answer.size() : doesBegin ? answer.size() - 1 : 0;
                socket->write(answer.left(early));
                m_waiting.emplace_back(socket, answer.mid(early));
            });
        });
    }
    QString address(const QString& path) const
    {
        return QStringLiteral("http://127.0.0.1:%1/%2").arg(m_server.serverPort()).arg(path);
    }
    void wake()
    {
        for (const auto& [socket, answer] : m_waiting)
            if (socket)
                socket->write(answer);
    }

    bool isDeaf = true;
    bool doesBegin = false; // answers, but for the last letter
    QByteArray received {};

private:
    using Answer = std::pair<QPointer<QTcpSocket>, QByteArray>;

    std::vector<Answer> m_waiting {};
    QTcpServer m_server {};
};

// The way to a server on which the first connection is lost without a word.
class LossyWay {
public:
    explicit LossyWay(quint16 server)
    {
        m_way.listen(QHostAddress::LocalHost);
        QObject::connect(&m_way, &QTcpServer::newConnection, &m_way, [this, server] {
            QTcpSocket* near = m_way.nextPendingConnection();
            // The first connection stays open, but nobody reads from it or answers, so the client
            // sees silence and no error.
            if (std::exchange(m_isFirst, false))
                return;
            // The far socket belongs to the near one and goes with it. Bytes are passed on unread
            // in both directions, so an encrypted connection gets through whole.
            auto* const far = new QTcpSocket(near);
            QObject::connect(near, &QTcpSocket::readyRead, far, [=] { far->write(near->readAll()); });
            QObject::connect(far, &QTcpSocket::readyRead, near, [=] { near->write(far->readAll()); });
            far->connectToHost(QHostAddress::LocalHost, server);
        });
    }
    quint16 port() const { return m_way.serverPort(); }

private:
    QTcpServer m_way {};
    bool m_isFirst = true;
};

class HttpClientTest : public StageTest {
protected:
    HttpClientTest() { server.tell("expect No such file"); }

    HttpClient::Reply replyTo(HttpClient::Request request)
    {
        // A status of -1 remains if no reply comes before untilTrue() gives up.
        HttpClient::Reply result {.status = -1};
        bool came = false;
        HttpClient::send(request, [&](const HttpClient::Reply& reply) {
            result = reply;
            came = true;
        });
        // The reply must not come from within send(): whoever calls it may rely on finishing his
        // own work first.
        EXPECT_FALSE(came);
        untilTrue([&] { return came; });
        return result;
    }

    LocalServer server {};
    QString picture = Settings::text("URL_PHP_CORE_SERVER") + "?method=files.get&uid=a&key=web&type=image";
};
}

TEST_F(HttpClientTest, nobodyElseMayPoseAsTheServer)
{
    EXPECT_FALSE(replyTo({.url = picture}).failed);
    Settings::set("CA_FILE", "");
    // By its other name, since the open connection would serve.
    const QString unknown = QString(picture).replace("localhost", "127.0.0.1");
    EXPECT_TRUE(replyTo({.url = unknown}).failed);
}

TEST_F(HttpClientTest, bothNamesOfTheServerAreCertified)
{
    EXPECT_FALSE(replyTo({.url = picture.replace("localhost", "127.0.0.1")}).failed);
}

TEST_F(HttpClientTest, aSilentServerIsGivenUp)
{
    server.tell("silent on");
    EXPECT_TRUE(replyTo({.url = picture, .silenceLimit = 300}).failed);
}

TEST_F(HttpClientTest, whoAsksAgainDoesNotWaitForALostConnection)
{
    QUrl url(picture);
    const LossyWay way(quint16(url.port()));
    url.setPort(way.port());
    // The first request is lost on the way and fails. The second can be good only over a new
    // connection, since the way forwards nothing from the first one.
    EXPECT_TRUE(replyTo({.url = url.toString(), .silenceLimit = 300}).failed);
    EXPECT_TRUE(replyTo({.url = url.toString(), .silenceLimit = 3000}).isGood());
}

TEST_F(HttpClientTest, aReplyThatIsTooLongIsGivenUp)
{
    const EndlessServer endless;
    EXPECT_TRUE(replyTo({.url = endless.address(), .largestReply = 1'000'000}).failed);

    const HttpClient::Reply whole = replyTo({.url = picture});
    const qint64 size = whole.body.size();
    // The limit itself is still allowed, one byte less is not.
    EXPECT_EQ(replyTo({.url = picture, .largestReply = size}).body, whole.body);
    EXPECT_TRUE(replyTo({.url = picture, .largestReply = size - 1}).failed);
    // The requests in between have let events run, so a connection still open would have sent much
    // more by now.
    EXPECT_LT(endless.sent, 50'000'000) << "nobody listens any more";
}

TEST_F(HttpClientTest, whatIsCancelledNeverAnswers)
{
    bool came = false;
    const quint64 id = HttpClient::send({.url = picture}, [&] { came = true; });
    HttpClient::cancel(id);
    // A second request for the same picture gives the cancelled one time enough to answer, if it
    // still could.
    replyTo({.url = picture});
    EXPECT_FALSE(came);
}

TEST_F(HttpClientTest, downloadsTellHowFarTheyAre)
{
    const auto owner = make<TextValue>("owner");
    qint64 loaded = 0;
    const HttpClient::Reply reply = replyTo({
        .url = picture,
        .progress = bound(owner.get(), [&](qint64 now) { loaded = now; }),
    });
    EXPECT_TRUE(reply.isGood());
    EXPECT_GT(loaded, 0);
    EXPECT_EQ(loaded, reply.body.size());
}

TEST_F(HttpClientTest, whatWaitsOnDeadConnectionsBeginsAgainUnlessItLeavesOnce)
{
    DeafServer deaf;
    QStringList came;
    const auto send = [&](const QString& path, bool leavesOnce) {
        // The path is copied into the callback, which runs long after this function has returned.
        HttpClient::send(
            {.url = deaf.address(path), .method = "POST", .fields = {{"a", "b"}}, .leavesOnce = leavesOnce},
            [&came, path](const HttpClient::Reply& reply) { came += path + ' ' + QString::fromUtf8(reply.body); });
    };
    send("list", false);
    send("payment", true);
    // Both requests must have reached the deaf server whole. Otherwise the counts at the end would
    // not tell a repeated request from a first one.
    ASSERT_TRUE(untilTrue([&] { return deaf.received.count("a=b") == 2; }));
    // Only requests that arrive from now on are answered at once. "list" is sent again and gets
    // its answer that way. "payment" may already have been carried out, so it stays on its old
    // connection, through the second call too, until wake() releases the answer.
    deaf.isDeaf = false;
    HttpClient::connectAnew(HttpClient::Because::NetworkChanged);
    EXPECT_TRUE(untilTrue([&] { return came == QStringList("list ok"); }));
    HttpClient::connectAnew(HttpClient::Because::NetworkChanged); // and once more
    deaf.wake();
    EXPECT_TRUE(untilTrue([&] { return came == QStringList({"list ok", "payment ok"}); }));
    EXPECT_EQ(deaf.received.count("POST /list"), 2);
    EXPECT_EQ(deaf.received.count("POST /payment"), 1);
    EXPECT_FALSE(HttpClient::isBusy());
}

TEST_F(HttpClientTest, aSilentSocketEndsNoTransferThatIsUnderWay)
{
    DeafServer slow;
    QStringList came;
    const auto send = [&](const QString& path, HttpClient::Request request) {
        request.url = slow.address(path);
        request.isTransfer = true;
        HttpClient::send(request, [&came, path](const HttpClient::Reply& reply) {
            came += path + ' ' + QString::fromUtf8(reply.body);
            // The last replies may come in either order, so the list is sorted before it is
            // compared.
            came.sort();
        });
        // Waits until the request has arrived, so that the server treats it by the switches as
        // they stand now and not as they are set for the next one.
        EXPECT_TRUE(untilTrue([&] { return slow.received.contains(" /" + path.toUtf8()); }));
    };
    const QByteArray photo(100'000, 'x'); // the system takes it at once, and then nothing seems to move
    send("sent", {.method = "POST", .body = photo, .contentType = "image/png", .silenceLimit = 200});
    send("late", {});
    slow.doesBegin = true;
    send("begun", {});
    // The condition stays false, so this just lets half a second of events pass, more than the 200
    // that "sent" allows for silence.
    untilTrue([] { return false; }, 0.5);
    slow.isDeaf = false;
    HttpClient::connectAnew(HttpClient::Because::SocketIsSilent);
    // "late" has no byte of an answer and is sent anew. "begun" has 39 of 40 bytes and "sent" has
    // given its whole body away, so both keep their connections and are answered by wake().
    EXPECT_TRUE(untilTrue([&] { return came == QStringList("late ok"); }));
    slow.wake();
    EXPECT_TRUE(untilTrue([&] { return came == QStringList({"begun ok", "late ok", "sent ok"}); }));
    EXPECT_EQ(slow.received.count(" /sent"), 1);
    EXPECT_EQ(slow.received.count(" /begun"), 1);
    EXPECT_EQ(slow.received.count(" /late"), 2);
}

TEST_F(HttpClientTest, transfersWaitForWhatElseSharesTheLine)
{
    DeafServer slow;
    QStringList came;
    for (const int size : {100, 20'000})
        HttpClient::send({.url = slow.address("voice"),
                             .method = "POST",
                             .body = QByteArray(size, 'x'),
                             .contentType = "text/plain",
                             .isTransfer = true,
                             .silenceLimit = 300},
            [&](const HttpClient::Reply& reply) { came += QString::fromUtf8(reply.body); });
    // Ends early if a request gives up. Such a reply would have an empty body and spoil the
    // comparison below, so a second of silence must be borne although the limit is 300.
    untilTrue([&] { return !came.isEmpty(); }, 1);
    slow.wake();
    EXPECT_TRUE(untilTrue([&] { return came.size() == 2; }));
    EXPECT_EQ(came, QStringList({"ok", "ok"}));
}

TEST_F(HttpClientTest, anAnswerMayComeWhileThePhoneHasStoppedTheApp)
{
    DeafServer deaf;
    HttpClient::Reply came {.status = -1};
    HttpClient::send({.url = deaf.address("payment"),
                         .method = "PUT",
                         .body = "x",
                         .contentType = "text/plain",
                         .leavesOnce = true,
                         .silenceLimit = 2000},
        [&](const HttpClient::Reply& reply) { came = reply; });
    ASSERT_TRUE(untilTrue([&] { return deaf.received.endsWith('x'); }));
    // Blocks the whole thread, events included, for longer than the silence limit of 2000. The
    // time the app stood still must not count as the server's silence.
    QThread::msleep(2500);
    // Gives a timer that ran out meanwhile its chance to end the request wrongly, before the
    // answer is released.
    untilTrue([&] { return came.status >= 0; }, 0.2);
    deaf.wake();
    EXPECT_TRUE(untilTrue([&] { return came.status >= 0; }));
    EXPECT_EQ(came.body, "ok");
}

TEST_F(HttpClientTest, withoutANetworkNothingLeaves)
{
    DeafServer deaf;
    QStringList came;
    const auto send = [&](const QString& path) {
        HttpClient::send({.url = deaf.address(path)}, [&came, path](const HttpClient::Reply& reply) {
            came += path + (reply.neverLeft ? " never left" : ' ' + QString::fromUtf8(reply.body));
        });
    };
    send("running");
    ASSERT_TRUE(untilTrue([&] { return !deaf.received.isEmpty(); }));
    Reachability::setNetwork(false);
    send("new");
    // Even a request that cannot leave is answered later and not from within send().
    EXPECT_TRUE(came.isEmpty());
    EXPECT_TRUE(untilTrue([&] { return came == QStringList("new never left"); }));
    deaf.isDeaf = false;
    Reachability::setNetwork(true);
    // Nobody calls wake() here, so "running" can get its answer only by being sent again once the
    // network is back.
    EXPECT_TRUE(untilTrue([&] { return came == QStringList({"new never left", "running ok"}); }));
    EXPECT_FALSE(deaf.received.contains("/new"));
}

TEST_F(HttpClientTest, whatMustNotHappenTwiceLeavesOnce)
{
    // HTTP lets a client repeat PUT and DELETE, which makes them the cases to watch next to POST.
    // The lengths cover a long body, a single byte and none.
    for (const auto& [method, length] : {std::pair {"PUT", 100'000}, {"POST", 1}, {"DELETE", 0}}) {
        RudeServer rude;
        rude.end += QByteArray(length, 'x');
        const HttpClient::Reply reply = replyTo({
            .url = rude.address(),
            .method = method,
            .body = QByteArray(length, 'x'),
            .contentType = "text/plain",
            .leavesOnce = true,
        });
        EXPECT_TRUE(reply.failed) << method;
        EXPECT_TRUE(rude.received.endsWith(rude.end)) << method;
        EXPECT_EQ(rude.received.count(" /pay HTTP"), 1) << method;
    }
}

TEST_F(HttpClientTest, whoeverWasNotReachedGotNothing)
{
    const auto neverLeft = [this](const QString& url) {
        return replyTo({.url = url, .method = "PUT", .body = "x", .contentType = "text/plain", .leavesOnce = true})
            .neverLeft;
    };
    RudeServer rude;
    rude.end += 'x';
    rude.isLast = true;
    // Taken beforehand, since a server that has stopped listening no longer knows its port. The
    // first request arrives whole before the connection ends, so it counts as having left. The
    // second finds nobody listening.
    const QString address = rude.address();
    EXPECT_FALSE(neverLeft(address));
    EXPECT_TRUE(neverLeft(address));
    Settings::set("CA_FILE", "");
    EXPECT_TRUE(neverLeft(Settings::text("URL_PHP_CORE_SERVER")));
}
