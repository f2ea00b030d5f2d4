/*
 * Carries events out and orders in. When input arrives, the notifier has it read into a buffer,
 * and each complete line is handed to the handler. While mayGoTo waits it reads the input itself,
 * outside the event loop, and puts other orders aside for later.
 */
#include "Wire.h"

#include <QJsonDocument>
#include <QTimer>

#include <cstdlib>
#include <fcntl.h>
#include <unistd.h>

namespace {
constexpr int pipeSize = 1024 * 1024; // a picture is several megabytes large

void write(const QByteArray& bytes)
{
    for (qsizetype done = 0; done < bytes.size();) {
        // May take fewer bytes than offered, so the loop goes on from where it stopped.
        const ssize_t count = ::write(STDOUT_FILENO, bytes.constData() + done, size_t(bytes.size() - done));
        if (count <= 0)
            return;
        done += count;
    }
}
}

Wire::Wire(std::function<void(const QJsonObject&)> handler)
    : m_handler(std::move(handler))
    , m_notifier(STDIN_FILENO, QSocketNotifier::Read)
{
#ifdef F_SETPIPE_SZ
    fcntl(STDOUT_FILENO, F_SETPIPE_SZ, pipeSize);
#endif
    QObject::connect(&m_notifier, &QSocketNotifier::activated, [this] {
        read();
        readOrders();
    });
}

void Wire::say(const QJsonObject& event, const QByteArray& bytes)
{
    write(QJsonDocument(event).toJson(QJsonDocument::Compact) + '\n');
    write(bytes);
}

void Wire::read()
{
    char bytes[65536];
    const ssize_t count = ::read(STDIN_FILENO, bytes, sizeof bytes);
    // The app has closed the page, which may be in the middle of anything and has nothing to keep.
    if (count <= 0)
        std::_Exit(0);
    m_input.append(bytes, count);
}

std::vector<QJsonObject> Wire::takeOrders()
{
    std::vector<QJsonObject> orders = std::exchange(m_waiting, {});
    // One read can bring several lines or part of one; what follows the last line end stays in the
    // buffer until its rest has come.
    for (auto end = m_input.indexOf('\n'); end >= 0; end = m_input.indexOf('\n')) {
        orders.push_back(QJsonDocument::fromJson(m_input.left(end)).object());
        m_input.remove(0, end + 1);
    }
    return orders;
}

void Wire::readOrders()
{
    for (const QJsonObject& order : takeOrders())
        m_handler(order);
}

bool Wire::mayGoTo(const QString& url)
{
    say({{"event", "changing"}, {"url", url}});
    for (;;) {
        std::vector<QJsonObject> orders = takeOrders();
        for (const QJsonObject& order : orders)
            if (order["order"] != QLatin1String("go"))
                m_waiting.push_back(order);
        const auto answer = std::find_if(orders.begin(), orders.end(),
            [](const QJsonObject& order) { return order["order"] == QLatin1String("go"); });
        if (answer != orders.end()) {
            // The notifier wakes only for new input, so orders put aside need this call. It runs
            // from the event loop, after the caller has had its answer.
            QTimer::singleShot(0, &m_notifier, [this] { readOrders(); });
            // An answer without "allowed" counts as a refusal.
            return (*answer)["allowed"].toBool();
        }
        read();
    }
}
