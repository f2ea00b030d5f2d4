/*
 * Encodes each picture of the camera feed and hands the packet on, or reports it as left out
 * before any encoding while the network is late.
 */
#include "platform/media/PictureSender.h"

PictureSender::PictureSender(std::shared_ptr<PictureFeed> camera, const PictureEncoder::Order& order)
    : m_camera(std::move(camera))
    , m_order(order)
{
}

void PictureSender::start(const Events& events)
{
    m_events = events;
    // The feed keeps a function with this object in it, so stop() must come before the object
    // goes.
    m_camera->attach(this, [this](const LivePicture& picture) { take(picture); });
}

void PictureSender::stop() { m_camera->detach(this); }

void PictureSender::take(const LivePicture& picture)
{
    if (isLate)
        return m_events.onLeftOut();
    // An encoder takes one size only, so another size needs a new one.
    if (!m_encoder || picture.size() != m_order.size) {
        m_order.size = picture.size();
        MediaLibrary* const library = MediaLibrary::load();
        m_encoder = library ? library->encoder(m_order) : nullptr;
    }
    if (!m_encoder)
        return;
    const PictureEncoder::Packet packet = m_encoder->encode(picture);
    if (!packet.units.isEmpty())
        m_events.onPicture(packet);
}
