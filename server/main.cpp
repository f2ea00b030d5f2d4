/*
 * Starts the server. The command line and a settings file become Options, from which the bank, its
 * API and the HTTP server are made. Once the port is open its address is known, and app.json can
 * be written for the app. The console and the ready line come last, then the event loop runs. What
 * fails on the way ends the process through qFatal.
 */
#include "Certificate.h"
#include "HttpServer.h"
#include "Log.h"
#include "api/Api.h"
#include "console/Console.h"
#include "world/Seed.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QJsonDocument>
#include <QSet>

namespace {
void takeSettings(Options& options, const QString& path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        qFatal("Cannot read %s", qPrintable(path));
    QJsonParseError error;
    // Broken JSON gives take an empty object; the parse error is looked at afterwards.
    options.take(QJsonDocument::fromJson(file.readAll(), &error).object());
    if (error.error != QJsonParseError::NoError)
        qFatal("%s: %s", qPrintable(path), qPrintable(error.errorString()));
    // The set counts different symbols: 62 characters with one of them twice give 61, which ends
    // the process.
    if (QSet<QChar>(options.base62.begin(), options.base62.end()).size() != 62 || options.relayKey.isEmpty())
        qFatal("BASE62 has 62 different symbols, RELAY_KEY three digits");
}

Options optionsFrom(const QCoreApplication& app)
{
    QCommandLineParser parser;
    parser.setApplicationDescription("Stands in for the bank's servers. Type help once it runs.");
    parser.addHelpOption();
    parser.addOptions({
        {"settings", "The settings that it shares with the app.", "file"},
        {"port", "Port on this machine; 0 takes a free one.", "number", "8443"},
        {"data", "Folder for certificate, sessions, messages and files.", "folder"},
        {"code", "Login code for everybody.", "code"},
        {"plain", "http and ws instead of https and wss."},
        {"purpose", "What a new certificate is good for.", "usage", "serverAuth"},
        {"chats", "Chats that a new user finds.", "number", "32"},
        {"messages", "Messages in the long ones of them.", "number", "300"},
        {"admin", "Makes the demo user an administrator."},
        {"operations", "Operations in a full payments account.", "number", "47"},
        {"heartbeat", "Time between two pings, for apps whose clock runs fast.", "milliseconds", "10000"},
    });
    // Ends the process by itself after --help or an unknown option.
    parser.process(app);

    // Numbers that are too small are raised: --messages 0 gives 1, --operations 2 gives 5,
    // --heartbeat 10 gives 100. A text that is no number counts as 0 and is raised in the same
    // way.
    Options options {.data = parser.value("data"),
        .code = parser.value("code"),
        .port = quint16(parser.value("port").toUInt()),
        .plain = parser.isSet("plain"),
        .purpose = parser.value("purpose"),
        .chats = parser.value("chats").toInt(),
        .messages = std::max(1, parser.value("messages").toInt()),
        .operations = std::max(5, parser.value("operations").toInt()),
        .heartbeat = std::max(100, parser.value("heartbeat").toInt())};
    if (parser.isSet("admin"))
        options.admins = {Seed::demo};
    // The certificate needs a folder to lie in. With --plain the folder may be missing, and then
    // main writes no app.json either.
    if (options.data.isEmpty() && !options.plain)
        qFatal("Say --data FOLDER for the certificate, or --plain");
    // Comes after the command line, so take works on options that hold its values already.
    if (parser.isSet("settings"))
        takeSettings(options, parser.value("settings"));
    return options;
}

// What an app must be told to find this bank, which may stand on any port.
void writeAppSettings(const Options& options, const QString& address, quint16 mediaPort)
{
    QString socket = address;
    // Swaps just the first four letters, so http becomes ws and https becomes wss, its s being
    // left in place. The address ends in a slash, which chopped(1) takes off for the app.
    socket.replace(0, 4, "ws");
    QJsonObject settings {{"URL_WS_HOST", socket.chopped(1)}, {"BASE62", options.base62},
        {"RELAY_KEY", options.relayKey}, {"PAY_TOKEN_WORD", options.tokenWord}, {"MESSAGE_KEY", options.questionKey},
        {"CARD_CREDIT_MARK", options.cardCreditMark}, {"ADMIN_UIDS", options.admins.join(',')},
        {"IDENTIFICATION_UIDS", Seed::support}};
    for (const auto& [name, keys] : {std::pair("SWISS", options.swissKeys), std::pair("EUROPE", options.europeKeys)}) {
        settings[QString(name) + "_PAY_CLIENT_ID"] = keys.clientId;
        settings[QString(name) + "_PAY_CLIENT_SECRET"] = keys.clientSecret;
    }
    // Both lead to the same media port and differ in the last part of the path.
    for (const auto& [name, application] :
        {std::pair("URL_MEDIA", "callapp"), std::pair("URL_MEDIA_VI", "recognition")})
        settings[name] = QString("rtmp://localhost:%1/%2").arg(mediaPort).arg(application);
    // Absolute, since the app may run in another folder. Plain connections need no authority to
    // check against.
    if (!options.plain)
        settings["CA_FILE"] = QDir(options.data).absoluteFilePath("ca.pem");
    // The address ends in a slash already, so these paths start without one. An empty path gives
    // the address itself.
    for (const auto& [name, path] : std::initializer_list<std::pair<const char*, const char*>> {
             {"URL_PHP_CORE_SERVER", ""},
             {"URL_PHP_CORE_SERVER_FILE", ""},
             {"URL_PHP_LOG_SERVER", "mvx/"},
             {"URL_PHP_STAT_SERVER", "save"},
             {"URL_VI_STAT", "vidid"},
             {"URL_IMAGE", "imageserver/img/"},
             {"URL_ORBIFYN_PROFILE", "orbifyn/profile/?nickname="},
             {"URL_TERMS", "terms/"},
             {"WEB_HOST", ""},
             {"SWISS_PAY_API_URL", "swiss/api/"},
             {"SWISS_QEN_LINK", "swiss/pages/open?target=account"},
             {"SWISS_FAQ_URL", "swiss/pages/faq"},
             {"SWISS_TERMS_URL", "swiss/pages/terms"},
             {"EUROPE_PAY_API_URL", "europe/api/"},
             {"EUROPE_QEN_LINK", "europe/pages/open?target=account"},
             {"EUROPE_FAQ_URL", "europe/pages/faq"},
             {"EUROPE_TERMS_URL", "europe/pages/terms"},
         })
        settings[name] = address + path;
    QFile file(QDir(options.data).filePath("app.json"));
    const QByteArray json = QJsonDocument(settings).toJson();
    // A file that was written in part counts as a failure too.
    if (!file.open(QIODevice::WriteOnly) || file.write(json) != json.size())
        qFatal("Cannot write %s", qPrintable(file.fileName()));
}
}

int main(int argc, char** argv)
{
    QCoreApplication app(argc, argv);
    const Options options = optionsFrom(app);
    // An existing folder is fine for mkpath, so later starts with the same folder pass here.
    if (!options.data.isEmpty() && !QDir().mkpath(options.data))
        qFatal("Cannot make %s", qPrintable(options.data));

    Bank bank(options);
    Api api(bank);
    // The callbacks hold api and bank by reference. Both are declared before the server, so they
    // are destroyed after it.
    HttpServer server(
        bank.faults, [&](const HttpRequest& request) { return api.answer(request); },
        [&](QWebSocket* socket) { bank.sockets.take(socket); });
    // Before listen, so that the first connection already meets the certificate.
    if (!options.plain)
        server.useTls(Certificate::in(options.data, options.purpose));
    // With port 0 the system chooses one, so from here on the returned number counts and not the
    // option. A returned 0 means that listening failed.
    const quint16 port = server.listen(options.port);
    if (port == 0)
        qFatal("Port %d is taken", options.port);
    bank.wire.address = QString("%1://localhost:%2/").arg(options.plain ? "http" : "https").arg(port);
    // The media server opens as an argument of this call, so without a data folder it does not
    // listen at all.
    if (!options.data.isEmpty())
        writeAppSettings(options, bank.wire.address, bank.media.open());

    Console console(bank, server);
    // Comes after app.json is written, so whoever waits for this line can read the file at once.
    Log::answer("ready " + QString::number(port));
    return app.exec();
}
