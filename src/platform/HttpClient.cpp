#include "platform/HttpClient.h"

#include "platform/Application.h"
#include "platform/Certificates.h"
#include "platform/Device.h"
#include "platform/Reachability.h"

#include <QCoreApplication>
#include <QFile>
#include <QFileInfo>
#include <QHash>
#include <QHttpMultiPart>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QTimer>
#include <QUrl>

#include <algorithm>

namespace {
constexpr int usualSilence = 30'000;
constexpr int transferSilence = 60'000; // after a pause the other side waits about as long again before it goes on
constexpr qint64 slowestLine = 4096; // bytes a second
constexpr int silenceStep = 100;

using Manager = std::unique_ptr<QNetworkAccessManager>;

struct Running {
    HttpClient::Request request {};
    Answer<HttpClient::Reply> answer {};
    QNetworkReply* reply = nullptr; // null = it has failed already
    qint64 size = 0; // of what leaves
    int silence = 0; // milliseconds since something moved
};

struct Client {
    Client();

    // Each opens six connections to a host at most.
    Manager calls = std::make_unique<QNetworkAccessManager>();
    Manager transfers = std::make_unique<QNetworkAccessManager>();
    std::vector<Manager> former {}; // with requests that leave once
    QHash<quint64, Running> running {};
    quint64 last = 0;
    QTimer silence {}; // runs while a request does
};

Client& client()
{
    static auto* one = new Client;
    return *one;
}

void endFormer()
{
    std::erase_if(client().former, [](const Manager& manager) {
        return std::ranges::none_of(client().running,
            [&](const Running& each) { return each.reply && each.reply->manager() == manager.get(); });
    });
}

// Not within the call, nor while a reply is at work.
template <class Step> void soon(const Step& step)
{
    QMetaObject::invokeMethod(QCoreApplication::instance(), step, Qt::QueuedConnection);
}

// What stands may be dead, or never get ready. Who goes on waiting there keeps his connection.
void leaveConnections()
{
    client().former.push_back(std::exchange(client().calls, std::make_unique<QNetworkAccessManager>()));
    client().former.push_back(std::exchange(client().transfers, std::make_unique<QNetworkAccessManager>()));
    soon(&endFormer);
}

// The system's buffers take much at once, and then nothing moves until it has left. Transfers wait for each other, too.
int silenceLimit(const Running& each, qint64 transfers)
{
    const HttpClient::Request& request = each.request;
    const int usual = request.isTransfer ? transferSilence : usualSilence;
    const qint64 leaving = request.isTransfer ? transfers : each.size;
    return (request.silenceLimit > 0 ? request.silenceLimit : usual) + int(leaving / slowestLine) * 1000;
}

// Silence is counted by steps, not by a clock: of the time for which the phone stopped the app only one counts.
void endSilent()
{
    qint64 transfers = 0;
    for (const Running& each : client().running)
        transfers += each.request.isTransfer ? each.size : 0;
    QList<QNetworkReply*> silent;
    for (Running& each : client().running)
        if (each.reply && (each.silence += silenceStep) >= silenceLimit(each, transfers))
            silent += each.reply;
    if (!silent.isEmpty())
        leaveConnections();
    for (QNetworkReply* reply : silent)
        reply->abort();
    if (client().running.isEmpty())
        client().silence.stop();
}

// Their threads use libraries that are cleaned up when the process ends: a handshake under way would crash it.
void stop()
{
    client().silence.stop();
    client().running.clear();
    client().calls.reset();
    client().transfers.reset();
    client().former.clear();
}

void onNetwork() { HttpClient::connectAnew(HttpClient::Because::NetworkChanged); }

Client::Client()
{
    qAddPostRoutine(&stop);
    Reachability::onChange().add(&onNetwork);
    silence.callOnTimeout(&endSilent);
}

QByteArray formText(const HttpClient::Fields& fields)
{
    QByteArray text;
    for (const auto& [name, value] : fields) {
        if (!text.isEmpty())
            text += '&';
        text += QUrl::toPercentEncoding(name) + '=' + QUrl::toPercentEncoding(value);
    }
    return text;
}

QUrl addressOf(const HttpClient::Request& request)
{
    QUrl url(request.url);
    if (request.method == "GET" && !request.fields.isEmpty()) {
        QByteArray query = url.query(QUrl::FullyEncoded).toLatin1();
        if (!query.isEmpty())
            query += '&';
        url.setQuery(QString::fromLatin1(query + formText(request.fields)));
    }
    return url;
}

// Null when the file can't be read.
QHttpMultiPart* formWithFile(const HttpClient::Request& request)
{
    auto* form = new QHttpMultiPart(QHttpMultiPart::FormDataType);
    auto* file = new QFile(request.file, form);
    if (!file->open(QIODevice::ReadOnly)) {
        delete form;
        return nullptr;
    }
    const QByteArray name = QUrl::toPercentEncoding(QFileInfo(request.file).fileName(), " ");
    QHttpPart part;
    part.setRawHeader("Content-Disposition", "form-data; name=\"" + request.filePart + "\"; filename=\"" + name + '"');
    part.setRawHeader("Content-Type", "application/octet-stream");
    part.setBodyDevice(file);
    form->append(part);
    return form;
}

// A body that can be read once only, so that nothing below can send it a second time.
class PassingBody : public QIODevice {
public:
    explicit PassingBody(const QByteArray& bytes)
        : m_bytes(bytes)
    {
        open(ReadOnly);
    }

    bool isSequential() const override { return true; }
    bool reset() override { return false; }
    qint64 bytesAvailable() const override { return m_bytes.size() - m_done + QIODevice::bytesAvailable(); }
    bool isUntouched() const { return m_done == 0 && !m_bytes.isEmpty(); }

protected:
    qint64 readData(char* target, qint64 most) override
    {
        const qint64 count = qMin(most, m_bytes.size() - m_done);
        std::copy_n(m_bytes.constData() + m_done, count, target);
        m_done += count;
        return count > 0 || most == 0 ? count : -1;
    }
    qint64 writeData(const char*, qint64) override { return -1; }

private:
    QByteArray m_bytes;
    qint64 m_done = 0;
};

QNetworkReply* sendOnce(
    QNetworkAccessManager& manager, QNetworkRequest network, const QByteArray& method, const QByteArray& bytes)
{
    network.setAttribute(QNetworkRequest::DoNotBufferUploadDataAttribute, true);
    network.setHeader(QNetworkRequest::ContentLengthHeader, bytes.size());
    auto* body = new PassingBody(bytes);
    QNetworkReply* reply = manager.sendCustomRequest(network, method, body);
    body->setParent(reply);
    return reply;
}

// Some hold the user's name, and a line break in it would begin a header of its own.
QByteArray oneLine(QByteArray value)
{
    value.removeIf([](char unit) { return quint8(unit) < 0x20 || unit == 0x7F; });
    return value;
}

QByteArray bodyOf(const HttpClient::Request& request)
{
    const bool isForm = request.contentType.isEmpty() && request.method != "GET";
    return isForm ? formText(request.fields) : request.body;
}

QNetworkReply* start(const HttpClient::Request& request, const QByteArray& body)
{
    QNetworkRequest network(addressOf(request));
    network.setSslConfiguration(Certificates::trusted());
    network.setRawHeader("User-Agent", oneLine(Device::facts().userAgent.toUtf8()));
    for (const auto& [name, value] : request.headers)
        network.setRawHeader(name, oneLine(value));

    QNetworkAccessManager& manager = request.isTransfer ? *client().transfers : *client().calls;
    if (!request.file.isEmpty()) {
        QHttpMultiPart* form = formWithFile(request);
        if (!form)
            return nullptr;
        QNetworkReply* reply = manager.post(network, form);
        form->setParent(reply);
        return reply;
    }
    if (request.method == "GET")
        return manager.get(network);
    network.setRawHeader("Content-Type",
        request.contentType.isEmpty() ? QByteArray("application/x-www-form-urlencoded") : request.contentType);
    return request.leavesOnce ? sendOnce(manager, network, request.method, body)
                              : manager.sendCustomRequest(network, request.method, body);
}

// A server that never stops sending would fill the memory. It also has to wait when there is enough: who is busy with
// what comes does not hear that it was given up, and lets all other calls wait.
void limit(QNetworkReply& reply, qint64 most)
{
    reply.setReadBufferSize(2 * most + (1 << 16));
    QObject::connect(&reply, &QNetworkReply::readyRead, [&reply, most] {
        if (reply.bytesAvailable() > most)
            reply.abort();
    });
}

// A reused connection may end under the request, and the next one be refused.
bool neverLeft(const QNetworkReply& reply)
{
    const auto error = reply.error();
    const bool foundNobody = error == QNetworkReply::ConnectionRefusedError || error == QNetworkReply::HostNotFoundError
        || error == QNetworkReply::SslHandshakeFailedError;
    return foundNobody && std::ranges::any_of(reply.children(), [](const QObject* child) {
        const auto* const body = dynamic_cast<const PassingBody*>(child);
        return body && body->isUntouched();
    });
}

HttpClient::Reply resultOf(QNetworkReply& reply)
{
    HttpClient::Reply result {
        .status = reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt(),
        .body = reply.isOpen() ? reply.readAll() : QByteArray(), // closed when it was given up
    };
    // Qt calls an error status an error too, but it may bring what the server has to say.
    const bool serverSpoke = result.status >= 400 && !result.body.isEmpty();
    const bool cutOff = reply.error() < QNetworkReply::ContentAccessDenied;
    result.failed = reply.error() != QNetworkReply::NoError && (cutOff || !serverSpoke);
    result.neverLeft = neverLeft(reply);
    return result;
}

void onFinished(quint64 id, QNetworkReply* reply)
{
    reply->deleteLater();
    const auto running = client().running.find(id);
    if (running == client().running.end() || running->reply != reply)
        return;
    const auto answer = running->answer;
    client().running.erase(running);
    if (!client().former.empty())
        soon(&endFormer);
    Application::guarded([&] { answer(resultOf(*reply)); });
}

void onProgress(quint64 id, const QNetworkReply* reply, qint64 done, qint64 total)
{
    const Running running = client().running.value(id);
    if (running.reply == reply)
        Application::guarded([&] { running.request.progress(done, qMax(total, qint64(0))); });
}

void onMoved(quint64 id, const QNetworkReply* reply)
{
    const auto running = client().running.find(id);
    if (running != client().running.end() && running->reply == reply)
        running->silence = 0;
}

// What leaves may lie in the system's buffers, so nobody knows whether it moves.
bool isUnderWay(const Running& each)
{
    return each.request.isTransfer && (each.request.method != "GET" || each.reply->bytesAvailable() > 0);
}

void fail(quint64 id, const Answer<HttpClient::Reply>& answer, const HttpClient::Reply& result)
{
    client().running.insert(id, {.answer = answer});
    soon([id, result] {
        const auto running = client().running.find(id);
        if (running == client().running.end())
            return;
        const auto answer = running->answer;
        client().running.erase(running);
        Application::guarded([&] { answer(result); });
    });
}

void begin(quint64 id, HttpClient::Request request, const Answer<HttpClient::Reply>& answer)
{
    if (request.makeFields)
        request.fields = request.makeFields();
    const QByteArray body = bodyOf(request);
    QNetworkReply* reply = start(request, body);
    if (!reply)
        return fail(id, answer, {.failed = true});
    client().running.insert(id, {request, answer, reply, body.size() + QFileInfo(request.file).size()});
    if (!client().silence.isActive())
        client().silence.start(silenceStep);
    if (request.largestReply > 0)
        limit(*reply, request.largestReply);

    // Qt may free what is connected on a thread of its own: nothing of the app's goes along.
    QObject::connect(reply, &QNetworkReply::uploadProgress, [id, reply] { onMoved(id, reply); });
    QObject::connect(reply, &QNetworkReply::downloadProgress, [id, reply] { onMoved(id, reply); });
    if (request.progress) {
        const auto moved = request.method != "GET" ? &QNetworkReply::uploadProgress : &QNetworkReply::downloadProgress;
        QObject::connect(reply, moved, [id, reply](qint64 done, qint64 total) { onProgress(id, reply, done, total); });
    }
    QObject::connect(reply, &QNetworkReply::finished, [id, reply] { onFinished(id, reply); });
}
}

quint64 HttpClient::send(const Request& request, Answer<Reply> answer)
{
    const quint64 id = ++client().last;
    if (Reachability::hasNetwork())
        begin(id, request, answer);
    else
        fail(id, answer, {.failed = true, .neverLeft = true});
    return id;
}

void HttpClient::cancel(quint64 id)
{
    if (QNetworkReply* reply = client().running.take(id).reply)
        reply->abort();
}

void HttpClient::connectAnew(Because reason)
{
    if (!Reachability::hasNetwork())
        return; // the next one comes here, too
    leaveConnections();
    const auto running = client().running;
    for (const auto& [id, each] : running.asKeyValueRange()) {
        if (!each.reply || each.request.leavesOnce || (reason == Because::SocketIsSilent && isUnderWay(each)))
            continue;
        begin(id, each.request, each.answer);
        each.reply->abort();
    }
}

bool HttpClient::isBusy() { return !client().running.isEmpty(); }
