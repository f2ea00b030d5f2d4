/*
 * Writes JSON values as AMF0 bytes and reads them back. A mark byte tells each value's kind, and
 * lists and records call value again for what they hold. QDataStream gives big-endian numbers, and
 * while reading its status serves as the sign of damage. Amf::read keeps the values that were
 * whole before the damage.
 */
#include "platform/media/rtmp/Amf.h"

#include <QDataStream>
#include <QIODevice>
#include <QJsonObject>

#include <optional>

namespace {
enum Mark : quint8 {
    NumberMark = 0,
    TruthMark = 1,
    TextMark = 2,
    RecordMark = 3,
    NullMark = 5,
    UndefinedMark = 6,
    TableMark = 8, // a record with a count in front
    EndMark = 9,
    ListMark = 10,
    LongTextMark = 12,
};
// The outermost value has depth 0 and depth 17 is refused, which bounds the recursion.
constexpr int deepest = 16;

class AmfWriter {
public:
    explicit AmfWriter(QByteArray* target)
        : m_stream(target, QIODevice::WriteOnly)
    {
    }

    void value(const QJsonValue& value)
    {
        // Whole numbers are doubles here too, so they also take eight bytes. Null and undefined
        // both end up as NullMark.
        if (value.isDouble())
            m_stream << quint8(NumberMark) << value.toDouble();
        else if (value.isBool())
            m_stream << quint8(TruthMark) << quint8(value.toBool());
        else if (value.isString())
            text(value.toString().toUtf8());
        else if (value.isObject())
            record(value.toObject());
        else if (value.isArray())
            list(value.toArray());
        else
            m_stream << quint8(NullMark);
    }

private:
    void text(const QByteArray& utf8)
    {
        // The length counts UTF-8 bytes, not letters: 65,535 still fit the 16-bit form, 65,536
        // take the one with 32 bits.
        if (utf8.size() <= 0xFFFF) {
            m_stream << quint8(TextMark);
            name(utf8);
        } else {
            m_stream << quint8(LongTextMark) << quint32(utf8.size());
            m_stream.writeRawData(utf8.constData(), int(utf8.size()));
        }
    }
    // A length and the bytes without a mark, as field names need them; a short text puts its mark
    // in front.
    void name(const QByteArray& utf8)
    {
        m_stream << quint16(utf8.size());
        m_stream.writeRawData(utf8.constData(), int(utf8.size()));
    }
    void record(const QJsonObject& record)
    {
        m_stream << quint8(RecordMark);
        for (auto field = record.begin(); field != record.end(); ++field) {
            name(field.key().toUtf8());
            value(field.value());
        }
        // An empty name and the end's mark close a record: 00 00 09.
        name({});
        m_stream << quint8(EndMark);
    }
    void list(const QJsonArray& list)
    {
        // A list that holds only true becomes 0A 00 00 00 01 01 01: mark, count, then the entry
        // with its own mark.
        m_stream << quint8(ListMark) << quint32(list.size());
        for (const QJsonValue& entry : list)
            value(entry);
    }

    QDataStream m_stream;
};

class AmfReader {
public:
    explicit AmfReader(const QByteArray& bytes)
        : m_stream(bytes)
    {
    }

    bool atEnd() const { return m_stream.atEnd(); }

    // Nothing when the bytes are damaged.
    std::optional<QJsonValue> value(int depth = 0)
    {
        // Past the end this gives 0, which would pass for NumberMark, so the status is checked
        // before the switch.
        const auto mark = number<quint8>();
        if (depth > deepest || !isGood())
            return std::nullopt;
        switch (mark) {
        case NumberMark:
            return good(QJsonValue(number<double>()));
        case TruthMark:
            return good(QJsonValue(number<quint8>() != 0));
        case TextMark:
            return good(QJsonValue(text(number<quint16>())));
        case LongTextMark:
            return good(QJsonValue(text(number<quint32>())));
        case NullMark:
        case UndefinedMark:
            return QJsonValue();
        case TableMark:
            // The count is read only to step over it, since a table ends with an empty name just
            // as a record does.
            number<quint32>();
            return record(depth);
        case RecordMark:
            return record(depth);
        case ListMark:
            return list(depth);
        default:
            return std::nullopt;
        }
    }

private:
    bool isGood() const { return m_stream.status() == QDataStream::Ok; }
    // The argument has been read by the time this runs, so a read that came up short shows in the
    // status here.
    std::optional<QJsonValue> good(const QJsonValue& value) const
    {
        return isGood() ? std::optional(value) : std::nullopt;
    }

    template <class Number> Number number()
    {
        Number number {};
        m_stream >> number;
        return number;
    }

    QString text(quint32 size)
    {
        // Checked before reading because the device would just give fewer bytes and leave the
        // stream's status Ok.
        if (size > m_stream.device()->bytesAvailable()) {
            m_stream.setStatus(QDataStream::ReadPastEnd);
            return {};
        }
        return QString::fromUtf8(m_stream.device()->read(size));
    }

    std::optional<QJsonValue> record(int depth)
    {
        QJsonObject record;
        for (;;) {
            const QString name = text(number<quint16>());
            // A name cut short is empty as well, so without this check damage would look like the
            // record's end.
            if (!isGood())
                return std::nullopt;
            if (name.isEmpty()) {
                number<quint8>(); // the end's mark
                return good(record);
            }
            const auto field = value(depth + 1);
            if (!field)
                return std::nullopt;
            // When a name comes twice, the later value replaces the earlier one.
            record.insert(name, *field);
        }
    }

    std::optional<QJsonValue> list(int depth)
    {
        QJsonArray list;
        // Nothing is reserved for the count: one that is too large only runs into the end of the
        // bytes, where value gives nothing. A count cut short reads as 0, and good then refuses
        // the list.
        for (auto left = number<quint32>(); left > 0; --left) {
            const auto entry = value(depth + 1);
            if (!entry)
                return std::nullopt;
            list.append(*entry);
        }
        return good(list);
    }

    QDataStream m_stream;
};
}

QByteArray Amf::write(const QJsonArray& values)
{
    QByteArray bytes;
    AmfWriter writer(&bytes);
    for (const QJsonValue& value : values)
        writer.value(value);
    return bytes;
}

QJsonArray Amf::read(const QByteArray& bytes)
{
    QJsonArray values;
    AmfReader reader(bytes);
    while (!reader.atEnd()) {
        const auto value = reader.value();
        if (!value)
            break;
        values.append(*value);
    }
    return values;
}
