/*
 * Downloads one file at a time and turns the HTTP reply into reports to one callback. m_request is
 * non-zero while a load runs; it guards against a second one and is what cancelLoad() cancels.
 */
#include "sys/localFiles/FileLoader.h"

#include "Config.h"
#include "platform/HttpClient.h"
#include "sys/applicationError/ApplicationError.h"
#include "sys/auth/Auth.h"
#include "utils/Convert.h"
#include "utils/Urls.h"

#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>
#include <limits>

namespace {
// The server's refusal comes in place of the file.
bool isRefusal(const QByteArray& body)
{
    // Size and first character are checked first, so that a large file is not parsed as JSON. A
    // body like {"status":{"error":true}} counts as a refusal.
    constexpr int longestRefusal = 10000;
    if (body.size() > longestRefusal || !body.startsWith('{'))
        return false;
    return QJsonDocument::fromJson(body).object()["status"].toObject()["error"].toBool();
}
}

void FileLoader::loadRemoteFile(const QString& fileId, const QString& fileName, qint64 largest)
{
    // The id and name label the reports of the running request, so a second load must not replace
    // them.
    if (m_request)
        throw ApplicationError("FileLoader: load already started in this instance");
    m_fileId = fileId;
    m_fileName = fileName;
    m_sizeKnown = false;
    const HttpClient::Request request {
        .url = Urls::file(Config::URL_PHP_CORE_SERVER(), Auth::key(), fileId),
        .progress = bind<&FileLoader::onProgress>(this),
        .isTransfer = true,
        .largestReply = largest,
    };
    // The captured pointer keeps the loader alive until the reply. m_request is cleared before the
    // report, so the receiver may start the next load from within it.
    m_request = HttpClient::send(request, [this, keep = shared(this)](const HttpClient::Reply& reply) {
        m_request = 0;
        if (!reply.isGood())
            report(LOAD_IO_ERROR);
        else if (isRefusal(reply.body))
            report(LocalFileStatus::LOAD_ERROR);
        else
            report(COMPLETE, 0, reply.body);
    });
}

void FileLoader::cancelLoad()
{
    if (m_request)
        HttpClient::cancel(std::exchange(m_request, 0));
}

void FileLoader::dispose()
{
    cancelLoad();
    m_callback = {};
}

void FileLoader::onProgress(qint64 loaded, qint64 total)
{
    // The size is told once per load, ahead of the first percentage, and cut to what an int holds:
    // 3 GB becomes 2147483647. 512 of 2048 bytes then gives 25.
    if (!std::exchange(m_sizeKnown, true))
        report(LocalFileStatus::FILE_SIZE, int(std::min<qint64>(total, std::numeric_limits<int>::max())));
    report(LocalFileStatus::PROGRESS, total > 0 ? int(Convert::roundHalfUp(double(loaded) * 100 / double(total))) : 0);
}

void FileLoader::report(const char* status, int progress, const QByteArray& data)
{
    m_callback({m_fileId, status, data, progress}, shared(this));
}
