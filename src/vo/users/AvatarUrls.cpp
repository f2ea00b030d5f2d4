/*
 * Rewrites picture addresses without asking a server. Split at the slashes, a full address has its
 * host as piece 2 and its path from piece 3 on. An address that a rewriting method does not
 * recognise comes back unchanged, except from ofNetwork(), which gives null.
 */
#include "vo/users/AvatarUrls.h"

#include "utils/Urls.h"

#include <QStringList>
#include <QUrl>

// On the image server, piece 5 stands for the picture: size 100 and type 3 make it end in
// "/100_3/image.jpg". On the social network, piece 3 is kept and the size serves as both width and
// height.
QString AvatarUrls::sized(const QString& address, int size, int imageType)
{
    if (Urls::isFile(address))
        return address;
    const QStringList parts = address.split('/');
    if (parts.size() > 5 && parts[2] == Config::URL_IMAGE().section('/', 2, 2))
        return Config::URL_IMAGE() + parts[5] + QStringLiteral("/%1_%2/image.jpg").arg(size).arg(imageType);
    if (parts.size() > 4 && parts[2] == Config::GRAPH_HOST())
        return QStringLiteral("https://%1/%2/picture?width=%3&height=%3").arg(parts[2], parts[3]).arg(size);
    return address;
}

QString AvatarUrls::ofNetwork(const QString& address)
{
    const QStringList parts = address.split('/');
    if (parts.size() <= 4 || parts[2] != Config::GRAPH_HOST())
        return {};
    return "https://" + parts[2] + '/' + parts[3] + '/' + parts[4];
}

// Changes the first mention of the server's host, and only if the server itself is encrypted.
QString AvatarUrls::secured(QString address, const QString& server)
{
    if (!server.startsWith("https://") || !address.contains(QLatin1String("http://")))
        return address;
    const QString host = server.section('/', 2, 2);
    const QString plain = "http://" + host;
    const auto start = address.indexOf(plain);
    return start < 0 ? address : address.replace(start, plain.size(), "https://" + host);
}

bool AvatarUrls::isBanks(const QString& address)
{
    // port() gives -1 where none is written, so two addresses without a port agree.
    const auto isThere = [url = QUrl(address)](const QString& server) {
        const QUrl own(server);
        return own.scheme() == url.scheme() && own.host() == url.host() && own.port() == url.port();
    };
    const QString servers[] {Config::URL_IMAGE(), Config::URL_PHP_CORE_SERVER(), Config::URL_PHP_CORE_SERVER_FILE(),
        Config::WEB_HOST(), "https://" + Config::GRAPH_HOST()};
    return std::any_of(std::begin(servers), std::end(servers), isThere);
}

// An address already led through the bank counts as the bank's own, so a second pass does not wrap
// it again.
QString AvatarUrls::viaBank(const QString& address)
{
    if (!Urls::isWeb(address) || isBanks(address))
        return address;
    return Config::URL_PHP_CORE_SERVER() + "?method=img.get&url=" + Urls::encodeForProxy(address) + "&key=web";
}

bool AvatarUrls::isNone(const QString& address) { return address.isEmpty() || address.contains("no_photo"); }
