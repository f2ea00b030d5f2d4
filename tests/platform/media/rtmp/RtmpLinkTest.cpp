#include "platform/media/rtmp/RtmpLink.h"

#include "support/awaitEvents.h"

#include <QDeadlineTimer>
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
        m_file = ::open("/dev/net/tun", O_RDWR | O_NONBLOCK);
        ifreq line {};
        std::strcpy(line.ifr_name, "line");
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
            m_freeAt = std::max(m_freeAt, double(m_clock.elapsed())) + double(size) * 1000 / m_speed;
            m_packets.push_back({m_freeAt + m_delay, QByteArray(bytes, size)});
        }
    }
    void pass()
    {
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

void wait(int milliseconds)
{
    for (const QDeadlineTimer end(milliseconds); !end.hasExpired();)
        awaitEvents(5);
}

// Whether there is room for pictures after two seconds of them.
bool hasRoomOn(const Line& line)
{
    EXPECT_TRUE(line.isThere());
    QTcpServer server;
    EXPECT_TRUE(server.listen(QHostAddress::AnyIPv4));
    QObject::connect(&server, &QTcpServer::newConnection, [&server] {
        QTcpSocket* const socket = server.nextPendingConnection();
        socket->write(QByteArray(1 + 2 * 1536, 3)); // its greeting
        QObject::connect(socket, &QIODevice::readyRead, [socket] { socket->readAll(); });
    });
    RtmpLink link;
    link.open({.url = QStringLiteral("rtmp://10.0.0.2:%1/callapp").arg(server.serverPort())});
    wait(2000);
    bool hasRoom = false;
    for (int i = 0; i < 40; ++i) {
        link.send({.type = RtmpMessage::Picture, .stream = 1, .body = QByteArray(600, 'x')});
        wait(50);
        hasRoom |= i > 30 && link.hasRoom(); // a busy machine may be late at times
    }
    wait(3000);
    EXPECT_TRUE(link.hasRoom()) << "all has arrived";
    return hasRoom;
}
}

TEST(RtmpLinkTest, whatQueuesOnItsWayLeavesNoRoomForPictures)
{
    if (!Line(1, 0).isThere())
        GTEST_SKIP() << "only who may make networks sees it";
    EXPECT_FALSE(hasRoomOn(Line(8000, 20)));
    EXPECT_TRUE(hasRoomOn(Line(200'000, 150))) << "a far line is no slow one";
}
