/*
 * Takes in files and hands them out again. Uploads arrive in chunks that are gathered in memory
 * until the announced size is reached, and then go to the world as one file. Documents and public
 * images come in a single call. readableFile() holds the rule of who may read a file, and it
 * serves downloads, forwarding, replacing and erasing alike; the last two also demand the owner.
 * Downloads bypass the method tables and enter through Areas::download(), which therefore answers
 * refusals itself.
 */
#include "Languages.h"
#include "Log.h"
#include "Picture.h"
#include "SealedPicture.h"
#include "api/Areas.h"

#include <QJsonDocument>
#include <QRegularExpression>
#include <QUrlQuery>

namespace {
// That is 536,870,912 bytes. It is compared with the announced total, so a larger upload is
// refused at its first chunk.
constexpr qint64 sizeLimit = 512 * 1024 * 1024;

// Uploads on their way, by user, chat, name and index.
QMap<QString, QByteArray>& unfinished()
{
    // Held in memory only: after a restart of the server an upload has to begin again from
    // position 0.
    static QMap<QString, QByteArray> uploads;
    return uploads;
}

// The uids of those that are done.
QMap<QString, QString>& finished()
{
    static QMap<QString, QString> uploads;
    return uploads;
}

StoredFile& readableFile(Bank& bank, const User* reader, const QString& uid)
{
    const auto found = bank.world.files.find(uid);
    if (found == bank.world.files.end())
        throw Refusal {"file.09 No such file"};
    StoredFile& file = found->second;
    const Chat* chat = bank.world.chat(file.chat);
    // A file without a chat or in a public one is open to all, guests included. Otherwise the
    // reader must be its owner or a member of the chat; if that chat is gone, the owner alone is
    // left.
    const bool open = file.chat.isEmpty() || (chat && chat->type == "public");
    if (!open && !(reader && (reader->uid == file.owner || (chat && chat->member(reader->uid)))))
        throw Refusal {"file.07 Access denied"};
    return file;
}

// The reference points into the parts of the call and is valid as long as they are.
const HttpRequest::Part& partOf(const Call& call, const QString& name)
{
    for (const HttpRequest::Part& part : call.parts)
        if (part.name == name)
            return part;
    throw Refusal {"file.02 No part " + name};
}

QJsonObject completed(const QString& uid, const QString& name)
{
    return {{"status", "complete"}, {"err", false}, {"completionData", QJsonObject {{"uid", uid}, {"name", name}}}};
}

// The thumbnail comes first, as file 1, and gives the uid under which the picture or video follows.
QJsonValue uploadChunk(Call& call)
{
    const Chat* chat = call.bank.world.chat(call.text("chatUID"));
    if (chat && !chat->member(call.me().uid))
        throw Refusal {"file.07 Access denied"};
    const QByteArray& chunk = partOf(call, "chunk").bytes;
    const QString name = call.text("fileName");
    const QString index = call.text("fileIndex");
    // The index keeps the thumbnail and the picture itself apart, even if both have the same name.
    const QString id = QStringList {call.me().uid, call.text("chatUID"), name, index}.join('\n');
    const qint64 total = call.number("totalSize");
    // Who did not get the answer to a chunk sends it again, also the last one.
    if (finished().contains(id) && call.number("position") + chunk.size() == total)
        return completed(finished()[id], name);
    QByteArray& bytes = unfinished()[id];
    // Cutting back to the position lets a chunk be sent twice: with 200 bytes gathered, a repeated
    // chunk at 100 first shortens them to 100 and is then added anew. A position beyond the end
    // cuts nothing, and the comparison of sizes below refuses it.
    bytes.truncate(call.number("position"));
    if (call.number("position") != bytes.size() || call.number("chunkSize") != chunk.size()
        || bytes.size() + chunk.size() > total || total > sizeLimit) {
        // The bytes gathered so far are dropped, so the app has to start over. The reference to
        // them is dead from here on and must not be used again.
        unfinished().remove(id);
        throw Refusal {"file.12 Chunk out of order"};
    }
    bytes += chunk;
    if (bytes.size() < total)
        return QJsonObject {{"status", "progress"}};

    // take() also removes the entry from the map, so bytes is no longer valid after this line.
    const QByteArray whole = unfinished().take(id);
    QString uid = call.text("rUID");
    if (uid.isEmpty()) {
        const StoredFile file {.name = name, .owner = call.me().uid, .chat = chat ? chat->uid : QString()};
        // For a thumbnail the file itself is created empty. The app sends the uid it gets here as
        // rUID with the picture, which then fills the file in the branch below.
        uid = call.bank.world.keep(file, index == "1" ? QByteArray() : whole);
        if (index == "1")
            call.bank.world.keepThumb(uid, whole);
    } else {
        // Members of the chat can read the file, too, but only its owner may replace the content.
        if (readableFile(call.bank, call.caller, uid).owner != call.me().uid)
            throw Refusal {"file.07 Access denied"};
        call.bank.world.replace(uid, whole);
    }
    // Remembered for the case that the answer gets lost and the last chunk comes again; without it
    // the file would be refused or stored twice.
    finished()[id] = uid;
    return completed(uid, name);
}

QJsonValue addDocument(Call& call)
{
    const HttpRequest::Part& part = partOf(call, "doc");
    const QString chat = call.chat("chatUID").uid;
    return QJsonObject {
        {"uid", call.bank.world.keep({.name = part.fileName, .owner = call.me().uid, .chat = chat}, part.bytes)}};
}

QJsonValue savePublicImage(Call& call)
{
    // No chat is given, which makes the image readable for everyone.
    const QString uid = call.bank.world.keep({.name = "image", .owner = call.me().uid}, call.picture("img"));
    call.bank.world.keepThumb(uid, call.picture("thumb"));
    return QJsonObject {{"uid", uid}};
}

QJsonValue forwardImage(Call& call)
{
    World& world = call.bank.world;
    const StoredFile source = readableFile(call.bank, call.caller, call.text("uid"));
    // The field holds two keys joined by "~" and is encrypted with the key of the call: "one~two"
    // means that the picture is sealed with "one" now and shall be sealed with "two" in the target
    // chat.
    const QStringList keys = call.bank.cipher.decrypt(call.text("sk"), call.key).split('~');
    if (keys.size() != 2 || keys[0].isEmpty() || keys[1].isEmpty())
        throw Refusal {"file.02 Keys damaged"};
    const QByteArray from = keys[0].toLatin1();
    const QByteArray to = keys[1].toLatin1();
    const QString target = call.chat("targetChat").uid;
    // The copy belongs to the caller and to the target chat. Picture and thumbnail both change
    // their key, while the source keeps its own.
    const QString uid = world.keep({.name = source.name, .owner = call.me().uid, .chat = target},
        SealedPicture::withOtherKey(world.bytes(source.uid, false), from, to));
    world.keepThumb(uid, SealedPicture::withOtherKey(world.bytes(source.uid, true), from, to));
    return QJsonObject {{"uid", uid}};
}

QJsonValue erase(Call& call)
{
    // Being allowed to read is not enough to erase.
    if (readableFile(call.bank, call.caller, call.text("uid")).owner != call.me().uid)
        throw Refusal {"file.07 Access denied"};
    call.bank.world.erase(call.text("uid"));
    return true;
}

QByteArray imageType(const QByteArray& bytes)
{
    // Told by the first bytes, not by the name of the file. What is neither PNG nor JPEG goes out
    // as plain bytes.
    return bytes.startsWith("\x89PNG") ? "image/png"
        : bytes.startsWith("\xFF\xD8") ? "image/jpeg"
                                       : "application/octet-stream";
}
}

Methods Areas::files()
{
    return {
        {"files.uploadChunk", uploadChunk},
        {"files.uploadVideoChunk", uploadChunk},
        {"files.addDoc", addDocument},
        {"files.savePublicImage", savePublicImage},
        {"files.forwardImage", forwardImage},
        {"files.erase", erase},
    };
}

HttpReply Areas::download(Bank& bank, const HttpRequest& request)
{
    // The pattern admits neither slashes nor dots in the two captured parts, so they cannot lead
    // to another directory.
    static const QRegularExpression packPath(
        "^/out/mvx_lang/(refCodes|payments|common|mobile)/([A-Za-z0-9_-]+)\\.json$");
    if (const auto pack = packPath.match(request.path); pack.hasMatch())
        return {.body = Languages::part(bank.options, pack.captured(1), pack.captured(2))};

    // The prefix ends with a slash, so path[3] exists: "/imageserver/img/abc" splits into an empty
    // part, "imageserver", "img" and "abc".
    if (const QStringList path = request.path.split('/'); request.path.startsWith("/imageserver/img/"))
        return {.body = Picture::png(path[3]), .type = "image/png"};

    if (request.path == "/favicon.ico") // browsers look for it by themselves
        return {.status = 404};

    const QString method = request.query["method"];
    const QString uid = request.query["uid"];
    const QString url = request.query["url"];
    QString error = "core.06 No method";
    // Lists ask for every avatar through the proxy, also for those that lie here.
    if (const QUrlQuery own(QUrl {url}); method == "img.get" && url.startsWith(bank.wire.address)) {
        // The address inside the query is taken apart and answered as a request of its own. Since
        // the inner method has to be files.get, this goes one level deep and no further.
        HttpRequest inner {.path = "/"};
        for (const auto& [name, value] : own.queryItems())
            inner.query[name] = value;
        if (inner.query["method"] == "files.get")
            return download(bank, inner);
    }
    if (method == "stickers.img" && request.query["type"] == "g")
        return {.body = Picture::cat(), .type = "image/png"};
    // Other sites are not asked for their pictures.
    if (method == "img.get" || (method == "files.get" && uid.startsWith(Picture::prefix)))
        return {.body = Picture::png(uid + url), .type = "image/png"};
    if (method == "files.get") {
        try {
            // Called for its check alone: it throws if the file is missing or closed to the user
            // of this session.
            readableFile(bank, bank.world.userBySession(request.query["key"]), uid);
            const QString thumb = request.query["thumb"];
            const QByteArray bytes = bank.world.bytes(uid, thumb == "1" || thumb == "true");
            return {.body = bytes, .type = imageType(bytes)};
        } catch (const Refusal& refusal) {
            error = refusal.text;
        }
    }
    Log::refused("GET " + request.path + " " + method, error);
    // A failed download is answered with JSON that has the error in its status and null as data.
    const QJsonObject status {{"error", true}, {"errorMsg", error}, {"respondTime", 0}};
    return {.body = QJsonDocument({{"status", status}, {"data", QJsonValue()}}).toJson(QJsonDocument::Compact)};
}
