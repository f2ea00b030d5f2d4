/*
 * Moves packets from the sound thread to the picture thread, decodes them there and passes the
 * pictures to the feed. A counter of waiting packets tells the sound thread when decoding falls
 * behind.
 */
#include "platform/media/PictureReceiver.h"

#include "platform/media/MediaThread.h"

namespace {
constexpr int mostPicturesWaiting = 8;
}

PictureReceiver::PictureReceiver(std::shared_ptr<PictureFeed> pictures)
    : m_pictures(std::move(pictures))
{
}

void PictureReceiver::take(const Packet& packet)
{
    if (!packet.isHead) {
        const bool tooMany = m_waiting > mostPicturesWaiting;
        // Once a picture is left out, those after it are too, until a key picture comes while no
        // more than 8 wait. Heads are never left out.
        m_skips = tooMany || (m_skips && !packet.isKey);
        if (m_skips)
            return;
    }
    ++m_waiting;
    // The shared pointer keeps the receiver alive until its waiting work is done.
    MediaThread::pictures().run([self = shared_from_this(), packet] {
        --self->m_waiting;
        self->decode(packet);
    });
}

void PictureReceiver::decode(const Packet& packet)
{
    MediaLibrary* const library = MediaLibrary::load();
    if (!m_decoder && library)
        m_decoder = library->decoder();
    if (!m_decoder)
        return;
    if (packet.isHead)
        return m_decoder->setHead(packet.bytes);
    const auto picture = m_decoder->decode(packet.bytes);
    if (!picture)
        return;
    if (picture->size() != std::exchange(m_size, picture->size()))
        onSize();
    m_pictures->pass(*picture);
}
