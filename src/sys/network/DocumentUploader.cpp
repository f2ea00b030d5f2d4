/*
 * Posts one local file as a multipart form and turns the reply into a finished remote record.
 * start() runs at most once for each object; a missing file ends it before any request is made.
 * Every outcome passes through finish(), which picks up one of the two actions and lets go of
 * everything the uploader held.
 */
#include "sys/network/DocumentUploader.h"

#include "platform/HttpClient.h"
#include "sys/auth/inThisSession.h"
#include "utils/Convert.h"
#include "utils/Json.h"

#include <QFileInfo>
#include <QUrl>

namespace {
constexpr const char* partName = "doc";
}

DocumentUploader::DocumentUploader(
    std::shared_ptr<RemoteFileData> remoteFile, std::shared_ptr<IAction> success, std::shared_ptr<IAction> fail)
    : m_remoteFile(std::move(remoteFile))
    , m_success(std::move(success))
    , m_fail(std::move(fail))
{
}

QString DocumentUploader::localPath(const QString& pathOrUrl)
{
    return pathOrUrl.startsWith("file:/") ? QUrl(pathOrUrl).toLocalFile() : pathOrUrl;
}

void DocumentUploader::start(const QString& path, const QString& address)
{
    if (std::exchange(m_started, true))
        return;
    const QString file = localPath(path);
    if (!QFileInfo(file).isFile()) {
        fail(FILE_NOT_FOUND);
        return;
    }
    // The callback holds a shared pointer to the uploader, so it outlives its creator's reference
    // until the reply comes.
    HttpClient::send({.url = address, .method = "POST", .file = file, .filePart = partName, .isTransfer = true},
        inThisSession([self = shared(this)](const HttpClient::Reply& reply) {
            if (reply.failed)
                self->fail(NETWORK_ERROR);
            else
                self->onReply(QString::fromUtf8(reply.body));
        }));
}

void DocumentUploader::onReply(const QString& text)
{
    const QJsonValue reply = Json::parse(text);
    if (reply.isUndefined()) {
        fail(SERVER_RESPONSE_WRONG_FORMAT);
        return;
    }
    const QString uid = Convert::toText(reply["data"]["uid"]);
    if (uid.isEmpty()) {
        fail(SERVER_RESPONSE_MISS_ARGUMENT);
        return;
    }
    m_remoteFile->id = uid;
    finish(m_success, m_remoteFile);
}

void DocumentUploader::finish(const std::shared_ptr<IAction>& action, const std::shared_ptr<Object>& data)
{
    // The argument is a reference to m_success or m_fail, which are cleared just below; without
    // this copy there would be nothing left to run.
    const auto last = action;
    m_remoteFile = nullptr;
    m_success = nullptr;
    m_fail = nullptr;
    if (!last)
        return;
    last->setData(data);
    last->execute();
}

void DocumentUploader::fail(const char* reason) { finish(m_fail, make<TextValue>(reason)); }
