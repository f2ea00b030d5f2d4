/*
 * Builds messages that are records and moves them between three forms: a JSON object, a draft that
 * is the same JSON in clear, and a sealed text where the mark and the JSON are enciphered with the
 * chat's key. sealed turns a stored draft into the third form, filling in the server's address,
 * and leaves other texts as they are. clear undoes the cipher, and open goes on to parse what
 * stands behind the mark. The other functions fill in records, some of them with sample files that
 * they enter into the world.
 */
#include "world/Payload.h"

#include "Picture.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace {
constexpr auto mark = ".&70o}.?F"; // begins the text of every record

QString jsonOf(const QJsonObject& object)
{
    return QString::fromUtf8(QJsonDocument(object).toJson(QJsonDocument::Compact));
}

bool isDraft(const QString& text) { return text.startsWith('{'); } // no cipher does

// A file of the chat that is drawn when somebody asks for it.
QString sample(World& world, const Chat& chat, const QString& name, const QString& kind)
{
    return world.files.keep({.uid = World::random(24), .name = name, .chat = chat.uid, .sample = kind}).uid;
}

QJsonObject file(const QString& kind, const QString& title, const QString& data)
{
    return {{"type", "file"}, {"method", "fileSended"}, {"fileType", kind}, {"title", title}, {"additionalData", data}};
}

QJsonObject gift(const QString& receiver)
{
    return {{"type", 3}, {"customValue", 25}, {"currency", "EUR"}, {"comment", "Thank you"}, {"userUid", receiver}};
}

QJsonObject notice(const QString& method, const QString& title, const QJsonValue& data)
{
    return {{"type", "chatSystem"}, {"method", method}, {"title", title}, {"additionalData", data}};
}

QJsonObject tips(const User& winner)
{
    return notice("methodTipsPaid", "Tips paid",
        QJsonObject {{"type", 7}, {"customValue", 10}, {"currency", "EUR"}, {"comment", ""}, {"recieverSecret", false},
            {"user", QJsonObject {{"uid", winner.uid}, {"avatar", ""}, {"name", winner.name}}}});
}

QJsonObject news()
{
    QJsonObject result = notice("news", "New rates", "From Monday on, transfers within Europe are free of charge.");
    result["img"] = "{bank}imageserver/img/picture-news/640_3/image.jpg";
    result["url"] = "https://example.org/rates";
    return result;
}

QJsonObject forwarded(const World& world, const Chat& chat, const User& author)
{
    // Enciphered by itself, without the mark, and then once more with the whole record in seal, so
    // a reader has to decipher twice. The time is 90,000 seconds, or 25 hours, back.
    const QString text = world.cipher.crypt("Shall we meet at the station at six?", chat.textKey());
    return {{"type", "forwarded"}, {"title", "forwardedMessage"}, {"text", "fwd"},
        {"additionalData",
            QJsonObject {{"text", text}, {"created", World::now() - 90'000}, {"user_name", author.name},
                {"user_uid", author.uid}}}};
}
}

QString Payload::seal(const Cipher& cipher, const Chat& chat, const QJsonObject& record)
{
    // These two kinds get invoiceMark in front of the cipher, where it can be seen without the
    // key; clear has to skip it again.
    const bool isPayable = record["type"] == "invoice" || record["fileType"] == "cimgPuzzle";
    return (isPayable ? Message::invoiceMark : "") + cipher.crypt(mark + jsonOf(record), chat.textKey());
}

QString Payload::draft(const QJsonObject& record) { return jsonOf(record); }

QString Payload::sealed(const Cipher& cipher, const Chat& chat, QString text, const QString& address)
{
    // The address goes in before enciphering, as nothing can be replaced afterwards. It is joined
    // directly: "{bank}imageserver" becomes the address followed at once by "imageserver".
    return isDraft(text) ? cipher.crypt(mark + text.replace("{bank}", address), chat.textKey()) : text;
}

QString Payload::clear(const Cipher& cipher, const Chat& chat, const QString& text)
{
    // A draft holds no mark, so it is put in front here to make both forms read alike in open.
    if (isDraft(text))
        return mark + text;
    const auto start = text.startsWith(Message::invoiceMark) ? qstrlen(Message::invoiceMark) : 0;
    return cipher.decrypt(text.mid(qsizetype(start)), chat.textKey());
}

QJsonObject Payload::open(const Cipher& cipher, const Chat& chat, const QString& text)
{
    const QString words = clear(cipher, chat, text);
    // Broken JSON behind the mark also gives an empty object, so a caller cannot tell it from
    // plain words.
    return words.startsWith(mark) ? QJsonDocument::fromJson(words.mid(int(qstrlen(mark))).toUtf8()).object()
                                  : QJsonObject();
}

QJsonObject Payload::invoice(
    const User& from, const User& to, double amount, const QString& currency, const QString& message)
{
    return {{"type", "invoice"}, {"title", "Sent a invoice"}, {"purpose", "purpose"}, {"amount", amount},
        {"currency", currency}, {"message", message}, {"fromUserUID", from.uid}, {"fromUserName", from.name},
        {"toUserUID", to.uid}, {"toUserName", to.name}, {"id", "1"}, {"phone", "+" + QString::number(from.phone)},
        {"status", 0}, {"showCancel", true}};
}

QJsonObject Payload::puzzle(World& world, const Chat& chat, double amount, const QString& currency)
{
    QJsonObject result = file("cimgPuzzle", "puzzle.jpg", sample(world, chat, "puzzle.jpg", "800x600") + ",800,600");
    result["puzzleData"] = QJsonObject {{"amount", amount}, {"currency", currency}, {"isPaid", false}};
    return result;
}

QJsonObject Payload::botMenu()
{
    const QJsonArray items {
        QJsonObject {{"text", "Rates"}, {"action", "rates"}}, QJsonObject {{"text", "Help"}, {"action", "help"}}};
    // jsonOf makes the menu a string within the record, so additionalData has to be parsed a
    // second time.
    return notice("botMenu", "Menu", jsonOf({{"menu", QJsonObject {{"title", "What next?"}, {"items", items}}}}));
}

std::vector<QJsonObject> Payload::ofEveryKind(World& world, const Chat& chat, const User& from, const User& to)
{
    // Every call enters five new sample files into the world, for voice, document, picture, puzzle
    // and video, even if the records are thrown away.
    std::vector<QJsonObject> result {
        {{"type", "sticker"}, {"method", "stickerSent"}, {"title", "Sticker sent"}, {"additionalData", "164,1"}},
        {{"type", "voice"}, {"method", "voiceSent"},
            {"additionalData", QJsonObject {{"uid", sample(world, chat, "voice.wav", "voice")}, {"duration", 7}}}},
        file("file", "Contract.pdf", sample(world, chat, "Contract.pdf", "document")),
        file("cimg", "a.jpg", sample(world, chat, "a.jpg", "640x480") + ",640,480"),
        puzzle(world, chat, 2, "EUR"),
        {{"type", "gift"}, {"method", "giftSent"}, {"additionalData", gift(to.uid)}},
        {{"type", "money"}, {"method", "moneyTransfer"},
            {"additionalData",
                QJsonObject {{"userUid", to.uid}, {"amount", 12.5}, {"currency", "EUR"}, {"comment", "For lunch"}}}},
        tips(to),
        notice("userAdd", from.name + " added Anna", "[\"u2001\"]"),
        news(),
        botMenu(),
        forwarded(world, chat, to),
        {{"type", "Ravlo"}, {"method", "satisfy"}, {"title", "Satisfied"}},
        {{"type", "Complain"}, {"method", "stop"}, {"title", "Stop"}},
    };
    QJsonObject video = file("video", "a.mp4", sample(world, chat, "a.mp4", "320x240"));
    video["videoData"] = QJsonObject {{"title", "a.mp4"}, {"size", 2048}, {"duration", 65'000}, {"percent", 100},
        {"thumbWidth", 320}, {"thumbHeight", 240}, {"loaded", true}};
    result.push_back(video);
    // One invoice for each status from 0 to 3, with amounts from 10.5 to 13.5 that tell them
    // apart; with the 15 records before them that makes 19.
    for (int status = 0; status < 4; ++status) {
        QJsonObject asked = invoice(from, to, 10.5 + status, "EUR", "Lunch");
        asked["status"] = status;
        result.push_back(asked);
    }
    return result;
}
