#include "sys/php/PHPFormData.h"

#include "platform/Delayed.h"
#include "platform/HttpClient.h"
#include "sys/auth/Auth.h"
#include "sys/echo/echo.h"
#include "sys/php/BaseServerLoader.h"

#include <QRandomGenerator>

namespace {
constexpr int boundaryLength = 32;
constexpr int boundaryLetters = 25; // "a" to "y"

QByteArray makeBoundary()
{
    QByteArray boundary;
    for (int i = 0; i < boundaryLength; ++i)
        boundary += char('a' + QRandomGenerator::system()->bounded(boundaryLetters));
    return boundary;
}
}

QByteArray PHPFormData::getBoundary()
{
    static const auto* boundary = new QByteArray(makeBoundary());
    return *boundary;
}

void PHPFormData::addParam(const QByteArray& name, const QString& value)
{
    m_body += "--" + getBoundary() + "\r\nContent-Disposition: form-data; name=\"" + name + "\"\r\n\r\n"
        + value.toUtf8() + "\r\n";
}

void PHPFormData::addFile(const QByteArray& name, const QString& fileName, const QByteArray& bytes)
{
    m_body += "--" + getBoundary() + "\r\nContent-Disposition: form-data; name=\"" + name + "\"; filename=\""
        + fileName.toUtf8() + "\"\r\nContent-Type: application/octet-stream\r\n\r\n";
    m_body += bytes + "\r\n";
}

void PHPFormData::send(const QString& endpoint, const Answer<PHPRespond>& callBack)
{
    const HttpClient::Request request {
        .url = endpoint,
        .method = "POST",
        .headers = {{"Cache-Control", "no-cache"}},
        .body = std::exchange(m_body, {}) + "--" + getBoundary() + "--",
        .contentType = "multipart/form-data; boundary=" + getBoundary(),
        .isTransfer = true,
    };
    HttpClient::send(request, [callBack, session = Auth::key()](const HttpClient::Reply& reply) {
        Delayed::answer(1, [callBack, session, reply] {
            echo("PHPFormData", "send.finish");
            BaseServerLoader::createRespond({.http = reply, .session = session}, callBack);
        });
    });
}
