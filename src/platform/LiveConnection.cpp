/*
 * Hands the work to an RtmpLink on the sound thread: construct() posts the order to open it, and
 * status and errors come back through MediaThread::tell to the take methods, which call the
 * callbacks.
 */
#include "platform/LiveConnection.h"

#include "platform/Certificates.h"
#include "platform/media/MediaThread.h"
#include "platform/media/rtmp/RtmpLink.h"

LiveConnection::LiveConnection(const QString& url)
    : m_url(url)
    , m_link(MediaThread::sound().make<RtmpLink>())
{
}

void LiveConnection::construct()
{
    RtmpLink::Order order {.url = m_url,
        .onStatus = MediaThread::tell<&LiveConnection::takeStatus>(this),
        .onError = MediaThread::tell<&LiveConnection::takeError>(this)};
    if (m_url.startsWith(QLatin1String("rtmps:")))
        order.trusted = std::make_shared<QSslConfiguration>(Certificates::trusted());
    MediaThread::sound().run([link = m_link, order] { link->open(order); });
}
