/*
 * Takes apart the text of an HTTP request. fromHead reads the request line, the query and the
 * headers; it leaves the body empty for the caller to fill, and form and parts work on that body
 * afterwards.
 */
#include "HttpRequest.h"

#include <QUrl>

namespace {
HttpRequest::Fields decodeForm(const QByteArray& text)
{
    // Pairs are split before they are decoded, so an encoded %26 stays within its value, and plus
    // signs are replaced before the percent codes, so %2B stays a plus. Pairs without a name or
    // "=" are dropped; of equal names the last counts.
    HttpRequest::Fields result;
    for (const QByteArray& pair : text.split('&')) {
        const auto equals = pair.indexOf('=');
        const auto decoded = [](QByteArray part) {
            return QString::fromUtf8(QByteArray::fromPercentEncoding(part.replace('+', ' ')));
        };
        if (equals > 0)
            result[decoded(pair.left(equals))] = decoded(pair.mid(equals + 1));
    }
    return result;
}

// The value of name="..." in a header line.
QString attribute(const QByteArray& line, const QByteArray& name)
{
    // The space keeps name=" from being found inside filename=".
    const auto start = line.indexOf(' ' + name + "=\"");
    if (start < 0)
        return {};
    const auto value = start + name.size() + 3;
    return QString::fromUtf8(line.mid(value, line.indexOf('"', value) - value));
}
}

std::optional<HttpRequest> HttpRequest::fromHead(const QByteArray& head)
{
    HttpRequest result;
    const QList<QByteArray> lines = head.split('\n');
    const QList<QByteArray> first = lines.first().trimmed().split(' ');
    if (first.size() != 3 || !first[2].startsWith("HTTP/1."))
        return {};
    result.verb = first[0];
    result.address = first[1].split('?').first();
    result.path = QString::fromUtf8(QByteArray::fromPercentEncoding(result.address));
    // For "/a?b=1" this skips the two bytes of the address and the question mark; without a
    // question mark nothing is left and the query is empty.
    result.query = decodeForm(first[1].mid(result.address.size() + 1));
    for (const QByteArray& line : lines.mid(1)) {
        const auto colon = line.indexOf(':');
        if (colon > 0)
            result.headers[line.left(colon).trimmed().toLower()] = line.mid(colon + 1).trimmed();
    }
    return result;
}

bool HttpRequest::isUpgrade() const { return headers["upgrade"].toLower() == "websocket"; }

bool HttpRequest::isMultipart() const { return headers["content-type"].startsWith("multipart/form-data"); }

HttpRequest::Fields HttpRequest::form() const { return decodeForm(body); }

QList<HttpRequest::Part> HttpRequest::parts() const
{
    const QByteArray type = headers["content-type"];
    const QByteArray boundary = "--" + type.mid(type.indexOf("boundary=") + 9).split(';').first().replace('"', "");

    QList<Part> result;
    auto at = body.indexOf(boundary);
    while (at >= 0) {
        const auto head = at + boundary.size() + 2;
        // After the closing boundary no blank line is expected, so the search fails and the loop
        // ends.
        const auto content = body.indexOf("\r\n\r\n", head);
        const auto next = body.indexOf("\r\n" + boundary, content);
        if (content < 0 || next < 0)
            break;
        Part part {.bytes = body.mid(content + 4, next - content - 4)};
        for (const QByteArray& line : body.mid(head, content - head).split('\n'))
            if (line.toLower().startsWith("content-disposition:"))
                part = {attribute(line, "name"), attribute(line, "filename"), part.bytes};
        result.append(part);
        // Steps over the line break, on to the boundary that ends this part and opens the next.
        at = next + 2;
    }
    return result;
}
