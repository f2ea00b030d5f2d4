/*
 * Encodes and decodes H.264 with OpenH264 and translates between two ways of packing its units.
 * The codec works with start codes before each unit, while packets carry a big-endian length
 * instead and keep the parameter sets apart in a head. encode() splits the codec's output into
 * head and units; setHead() and decode() put start codes back and feed the result to the decoder.
 */
#include "platform/media/module/H264.h"

#include <wels/codec_api.h>

#include <QtEndian>

#include <algorithm>
#include <cstring>

namespace {
const QByteArray startCode("\0\0\0\1", 4);
constexpr int unitKindMask = 0x1F;
constexpr int sequenceParameters = 7;
constexpr int pictureParameters = 8;
constexpr int headStart = 5; // version, profile, compatibility, level, size of lengths
constexpr int worstStep = 45; // of the quantiser; 0 = lossless
// Maps quality 0 to 100 onto steps 45 to 23; 50 gives 45 - 11 = 34.
constexpr double stepForQuality = 0.22;

template <class Number> void appendNumber(QByteArray& bytes, Number number)
{
    const Number big = qToBigEndian(number);
    bytes.append(reinterpret_cast<const char*>(&big), sizeof big);
}

QByteArray headOf(const QByteArray& sequence, const QByteArray& picture)
{
    QByteArray head("\1", 1);
    // The first byte of the unit is its kind; the three after it are profile, compatibility and
    // level, in the order that the head wants.
    head += sequence.mid(1, 3);
    // The low two bits hold the length size less one, so 3 stands for four bytes. The other bits
    // are reserved and set.
    head += char(0xFF); // lengths have four bytes
    head += char(0xE1); // one unit of this kind
    appendNumber(head, quint16(sequence.size()));
    head += sequence;
    head += char(1);
    appendNumber(head, quint16(picture.size()));
    return head + picture;
}
}

H264Encoder::H264Encoder(const Order& order)
    : m_order(order)
{
    if (WelsCreateSVCEncoder(&m_encoder) != 0 || !m_encoder)
        return;
    int silent = WELS_LOG_QUIET;
    m_encoder->SetOption(ENCODER_OPTION_TRACE_LEVEL, &silent);
    SEncParamExt settings;
    m_encoder->GetDefaultParams(&settings);
    settings.iUsageType = CAMERA_VIDEO_REAL_TIME;
    settings.iPicWidth = order.size.width();
    settings.iPicHeight = order.size.height();
    settings.fMaxFrameRate = float(order.framesPerSecond);
    settings.iRCMode = RC_OFF_MODE; // the quality counts, not the size
    // At least 1, which makes every picture a key picture. A negative number would become a huge
    // unsigned one.
    settings.uiIntraPeriod = unsigned(std::max(1, order.keyPictureEvery));
    // The parameter sets keep their ids from one key picture to the next.
    settings.eSpsPpsIdStrategy = CONSTANT_ID;
    settings.bEnableFrameSkip = false;
    settings.iMultipleThreadIdc = 1;
    SSpatialLayerConfig& layer = settings.sSpatialLayers[0];
    layer.uiProfileIdc = PRO_BASELINE;
    layer.iVideoWidth = order.size.width();
    layer.iVideoHeight = order.size.height();
    layer.fFrameRate = float(order.framesPerSecond);
    layer.iDLayerQp = int(worstStep - std::clamp(order.quality, 0, 100) * stepForQuality);
    m_good = m_encoder->InitializeExt(&settings) == cmResultSuccess;
}

H264Encoder::~H264Encoder()
{
    if (!m_encoder)
        return;
    m_encoder->Uninitialize();
    WelsDestroySVCEncoder(m_encoder);
}

PictureEncoder::Packet H264Encoder::encode(const LivePicture& picture)
{
    SSourcePicture source {};
    source.iColorFormat = videoFormatI420;
    source.iPicWidth = picture.size().width();
    source.iPicHeight = picture.size().height();
    // In milliseconds: at 25 pictures a second the fourth one, with m_count at 3, gets 120.
    source.uiTimeStamp = m_count++ * 1000 / std::max(1, m_order.framesPerSecond);
    for (int i = 0; i < 3; ++i) {
        source.iStride[i] = picture.bytesPerLine(i);
        source.pData[i] = const_cast<uchar*>(picture.plane(i));
    }
    SFrameBSInfo result {};
    // The encoder was set up for one size, so a picture of another never reaches it and yields an
    // empty packet.
    if (picture.size() != m_order.size || m_encoder->EncodeFrame(&source, &result) != cmResultSuccess)
        return {};

    Packet packet;
    QByteArray sequence;
    for (int i = 0; i < result.iLayerNum; ++i) {
        const SLayerBSInfo& layer = result.sLayerInfo[i];
        const char* unit = reinterpret_cast<const char*>(layer.pBsBuf);
        // The units lie one behind the other in the layer's buffer. Their lengths include the
        // start code, which is cut off here, and the pointer must advance by the length of n
        // before n does.
        for (int n = 0; n < layer.iNalCount; unit += layer.pNalLengthInByte[n], ++n) {
            const QByteArray bytes(unit + startCode.size(), layer.pNalLengthInByte[n] - startCode.size());
            // The low five bits tell the kind: 0x67 gives 7, a sequence parameter set, and 0x68
            // gives 8.
            const int kind = bytes[0] & unitKindMask;
            if (kind == sequenceParameters) {
                sequence = bytes;
            } else if (kind == pictureParameters) {
                // The head needs both sets, so it is built when the picture set arrives, after the
                // sequence set. It stays empty for packets without them.
                packet.head = headOf(sequence, bytes);
            } else {
                appendNumber(packet.units, quint32(bytes.size()));
                packet.units += bytes;
            }
        }
    }
    return packet;
}

H264Decoder::H264Decoder()
{
    if (WelsCreateDecoder(&m_decoder) != 0 || !m_decoder)
        return;
    int silent = WELS_LOG_QUIET;
    m_decoder->SetOption(DECODER_OPTION_TRACE_LEVEL, &silent);
    SDecodingParam settings {};
    settings.eEcActiveIdc = ERROR_CON_SLICE_COPY;
    settings.sVideoProperty.eVideoBsType = VIDEO_BITSTREAM_AVC;
    m_decoder->Initialize(&settings);
}

H264Decoder::~H264Decoder()
{
    if (!m_decoder)
        return;
    m_decoder->Uninitialize();
    WelsDestroyDecoder(m_decoder);
}

void H264Decoder::setHead(const QByteArray& head)
{
    // Sets from an earlier head that no picture has used yet are dropped, even if the new head is
    // too short.
    m_parameters.clear();
    if (head.size() <= headStart)
        return;
    m_lengthSize = (head[headStart - 1] & 3) + 1;
    qsizetype at = headStart;
    // Two lists follow: sequence sets, counted in the low five bits, then picture sets, counted in
    // a whole byte. The mask also keeps a count above 127 from turning negative where char is
    // signed.
    for (const int countMask : {0x1F, 0xFF}) {
        if (at >= head.size())
            return;
        for (int left = head[at++] & countMask; left > 0 && at + 2 <= head.size(); --left) {
            const int size = qFromBigEndian<quint16>(head.constData() + at);
            // If the head is cut short, mid() gives what is left and `at` moves past the end,
            // which stops both loops.
            m_parameters += startCode + head.mid(at + 2, size);
            at += 2 + size;
        }
    }
}

std::optional<LivePicture> H264Decoder::decode(const QByteArray& units)
{
    // Taking the sets out here puts them before the first picture after setHead() and not before
    // later ones.
    QByteArray stream = std::exchange(m_parameters, {});
    for (qsizetype at = 0; at + m_lengthSize <= units.size();) {
        quint32 size = 0;
        // Big-endian: with two length bytes, 0x01 0x2C becomes 300.
        for (int i = 0; i < m_lengthSize; ++i)
            size = size << 8 | uchar(units[at++]);
        // A unit that claims more than is left ends the loop; the whole units before it are still
        // decoded.
        if (size > quint32(units.size() - at))
            break;
        stream += startCode + units.mid(at, size);
        at += size;
    }
    if (!m_decoder || stream.isEmpty())
        return std::nullopt;
    uchar* planes[3] = {};
    SBufferInfo result {};
    m_decoder->DecodeFrameNoDelay(
        reinterpret_cast<const uchar*>(stream.constData()), int(stream.size()), planes, &result);
    // A status of 1 means that a picture is ready. Otherwise there is nothing to show for this
    // input.
    if (result.iBufferStatus != 1 || !planes[0])
        return std::nullopt;

    const SSysMEMBuffer& buffer = result.UsrData.sSystemBuffer;
    LivePicture picture({buffer.iWidth, buffer.iHeight});
    // The decoder owns the planes, so they are copied out, line by line because the strides may
    // differ. Both colour planes share the second stride and have half the width: 320 bytes for a
    // picture 640 wide.
    for (int i = 0; i < 3; ++i) {
        const int width = i == 0 ? picture.size().width() : picture.size().width() / 2;
        for (int line = 0; line < picture.lines(i); ++line)
            std::memcpy(picture.plane(i) + std::ptrdiff_t(line) * picture.bytesPerLine(i),
                planes[i] + std::ptrdiff_t(line) * buffer.iStride[i == 0 ? 0 : 1], std::size_t(width));
    }
    return picture;
}
