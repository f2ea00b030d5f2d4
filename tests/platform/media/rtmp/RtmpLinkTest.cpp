/*
 * Measures how late sound arrives through an RtmpLink while pictures go the same way, on a slow
 * line and on a far one. Line is a network device in a network of the process's own, which holds
 * packets back and returns them, so that both ends of a connection are in this process. Call sends
 * for seven seconds, takes the arriving chunks apart and keeps the greatest delay and the number
 * of pictures. Events drive both, so the Line has to live as long as the Call runs.
 */
#include "platform/media/rtmp/RtmpLink.h"

#include "support/awaitEvents.h"

#include <QElapsedTimer>
#include <QSocketNotifier>
#include <QSslSocket>
#include <QTcpServer>
#include <QTimer>

#include <gtest/gtest.h>

#include <fcntl.h>
#include <linux/if_tun.h>
#include <net/if.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <cstring>
#include <deque>

namespace {
// A line as networks have them: what it can't carry yet queues on the way, where its sender doesn't see it. Who calls
// 10.0.0.2 meets himself there.
class Line {
public:
    Line(int speed, int delay) // bytes a second, milliseconds
        : m_speed(speed)
        , m_delay(delay)
    {
        // A network of its own, which needs the rights for it.
        if (unshare(CLONE_NEWNET) != 0 && unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0)
            return;
        // Non-blocking, because take() reads until nothing is left and would otherwise hang there.
        m_file = ::open("/dev/net/tun", O_RDWR | O_NONBLOCK);
        ifreq line {};
        std::strcpy(line.ifr_name, "line");
        // Without IFF_NO_PI four more bytes would precede a packet, and the offsets in take()
        // would be wrong.
        line.ifr_flags = IFF_TUN | IFF_NO_PI;
        if (m_file < 0 || ioctl(m_file, TUNSETIFF, &line) != 0
            || std::system("ip address add 10.0.0.1/24 dev line && ip link set line up") != 0)
            return;
        m_notifier = std::make_unique<QSocketNotifier>(m_file, QSocketNotifier::Read);
        QObject::connect(m_notifier.get(), &QSocketNotifier::activated, [this] { take(); });
        m_beat.setTimerType(Qt::PreciseTimer);
        m_beat.callOnTimeout([this] { pass(); });
        m_beat.start(5);
        m_clock.start();
    }
    ~Line()
    {
        if (m_file >= 0)
            ::close(m_file);
    }
    bool isThere() const { return m_notifier != nullptr; }

private:
    struct Packet {
        double at = 0;
        QByteArray bytes {};
    };

    void take()
    {
        char bytes[2048];
        for (ssize_t size = 0; (size = ::read(m_file, bytes, sizeof bytes)) > 0;) {
            constexpr int from = 12, to = 16, address = 4;
            std::swap_ranges(bytes + from, bytes + from + address, bytes + to);
            // A packet starts when the line is free and occupies it for its size. At 8000 bytes a
            // second, two of 1000 bytes sent at 0 are through at 125 and 250 ms; a delay of 20
            // makes them arrive at 145 and 270.
            m_freeAt = std::max(m_freeAt, double(m_clock.elapsed())) + double(size) * 1000 / m_speed;
            m_packets.push_back({m_freeAt + m_delay, QByteArray(bytes, size)});
        }
    }
    void pass()
    {
        // Arrival times don't decrease along the queue, so it is enough to look at the front.
        for (; !m_packets.empty() && m_packets.front().at <= double(m_clock.elapsed()); m_packets.pop_front())
            EXPECT_GT(
                ::write(m_file, m_packets.front().bytes.constData(), std::size_t(m_packets.front().bytes.size())), 0);
    }

    int m_speed;
    int m_delay;
    int m_file = -1;
    std::unique_ptr<QSocketNotifier> m_notifier {};
    QTimer m_beat {};
    QElapsedTimer m_clock {};
    double m_freeAt = 0;
    std::deque<Packet> m_packets {};
};

// The far end of a call, which hears every 40 ms and sees as much as there is room for.
struct Call {
    int latestSound = 0; // milliseconds
    int pictures = 0;

    // The whole call takes place in here, so its results are final once the object exists.
    explicit Call(const Line& line)
    {
        EXPECT_TRUE(line.isThere());
        QTcpServer server;
        EXPECT_TRUE(server.listen(QHostAddress::AnyIPv4));
        QObject::connect(&server, &QTcpServer::newConnection, [this, &server] {
            QTcpSocket* const socket = server.nextPendingConnection();
            socket->write(QByteArray(greetingSize, 3));
            QObject::connect(socket, &QIODevice::readyRead, [this, socket] { take(socket->readAll()); });
        });
        RtmpLink link;
        link.open({.url = QStringLiteral("rtmp://10.0.0.2:%1/callapp").arg(server.serverPort())});
        clock.start();
        while (clock.elapsed() < 7000) {
            awaitEvents(5);
            // Leaves 1.5 seconds for connecting, then a sound is due every 40 ms. Counting the
            // sounds sent, not the time since the last, makes up for a late round.
            if (clock.elapsed() < 1500 + 40 * sounds)
                continue;
            const auto time = quint32(clock.elapsed());
            link.send({.type = RtmpMessage::Sound, .stream = 1, .time = time, .body = QByteArray(100, 's')});
            if (link.sendPictures())
                link.send({.type = RtmpMessage::Picture, .stream = 1, .time = time, .body = QByteArray(12'000, 'p')});
            ++sounds;
        }
    }

private:
    static constexpr int greetingSize = 1 + 2 * 1536;

    void take(QByteArray bytes)
    {
        // The greeting may come in several reads. If 3000 of its 3073 bytes have come and 200 more
        // follow, 73 are dropped and 127 go to the chunks.
        const auto greeting = std::min<qsizetype>(bytes.size(), greetingSize - greeted);
        greeted += int(greeting);
        chunks.add(bytes.mid(greeting));
        while (const auto message = chunks.next()) {
            pictures += message->type == RtmpMessage::Picture;
            // Applies from the next message on; what came before was cut to the size in force
            // until then.
            if (message->type == RtmpMessage::ChunkSize)
                chunks.setChunkSize(RtmpChunks::sentChunkSize);
            if (message->type == RtmpMessage::Sound)
                latestSound = std::max(latestSound, int(clock.elapsed() - message->time));
        }
    }

    QElapsedTimer clock {};
    int sounds = 0;
    int greeted = 0;
    RtmpChunks chunks {};
};
}

TEST(RtmpLinkTest, picturesDoNotHoldUpTheSound)
{
    if (!Line(1, 0).isThere())
        GTEST_SKIP() << "only who may make networks sees it";
    // The temporary Line lives until the end of this statement, and so throughout the call. One
    // picture of 12'000 bytes fills this line for 1.5 seconds, so sound must not queue behind a
    // whole one.
    const Call slow(Line(8000, 20));
    EXPECT_LT(slow.latestSound, 1500);
    EXPECT_GT(slow.pictures, 0);
    // Here a picture takes 60 ms, but whatever is sent arrives at least 150 ms later. That delay
    // must not be mistaken for a full line.
    const Call far(Line(200'000, 150));
    EXPECT_LT(far.latestSound, 1000);
    EXPECT_GT(far.pictures, 10) << "a far line is no slow one";
}
