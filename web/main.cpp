// One web page for the app, which draws the pictures that come from here and sends the user's touches and keys: the
// engine needs more memory than the app, and gives it back only by ending.
//     webpage [--trust CERTIFICATES]
#include "Page.h"
#include "Screen.h"
#include "Wire.h"

#include <QApplication>
#include <QSslCertificate>
#include <QSslConfiguration>
#include <QTemporaryFile>
#include <QWebEngineProfile>
#include <QWebEngineView>

#include <unistd.h>

namespace {
// Describes a screen that no page is larger than; what is drawn on it is seen by the app alone. The application
// reads the file when it begins.
std::unique_ptr<QTemporaryFile> prepareScreen()
{
    auto file = std::make_unique<QTemporaryFile>();
    qputenv("QT_QPA_PLATFORM", "offscreen");
    if (!file->open())
        return nullptr; // on a full disk a smaller screen will do
    file->write(R"({"windowFrameMargins": false, "screens": [{"name": "page", "x": 0, "y": 0, "width": 8192,
        "height": 8192, "logicalDpi": 96, "logicalBaseDpi": 96, "dpr": 1}]})");
    file->close();
    qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + file->fileName().toLocal8Bit());
    return file;
}

void prepareEngine()
{
    // A finger counts from the first text on, not only once the whole page has been painted.
    qputenv("QTWEBENGINE_CHROMIUM_FLAGS", "--disable-gpu --touch-events=enabled --allow-pre-commit-input");
    // The sandbox refuses to work for root.
    if (geteuid() == 0)
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
}

void trust(const QString& file)
{
    QSslConfiguration configuration = QSslConfiguration::defaultConfiguration();
    configuration.addCaCertificates(QSslCertificate::fromPath(file));
    QSslConfiguration::setDefaultConfiguration(configuration);
}

void obey(const QJsonObject& order, Page& page, Screen& screen)
{
    const QString name = order["order"].toString();
    const QPointF point(order["x"].toDouble(), order["y"].toDouble());
    if (name == QLatin1String("load"))
        page.load(QUrl(order["url"].toString()));
    else if (name == QLatin1String("show"))
        page.setHtml(order["html"].toString());
    else if (name == QLatin1String("resize"))
        screen.resize({order["width"].toInt(), order["height"].toInt()}, order["zoom"].toDouble());
    else if (name == QLatin1String("press"))
        screen.touch(QEventPoint::Pressed, point.toPoint());
    else if (name == QLatin1String("move"))
        screen.touch(QEventPoint::Updated, point.toPoint());
    else if (name == QLatin1String("release"))
        screen.touch(QEventPoint::Released, point.toPoint());
    else if (name == QLatin1String("wheel"))
        screen.turnWheel(point, order["lines"].toDouble());
    else if (name == QLatin1String("type"))
        screen.type({order["key"].toInt(), Qt::KeyboardModifiers(order["modifiers"].toInt()), order["text"].toString(),
            order["clipboard"].toString()});
}
}

int main(int argc, char** argv)
{
    auto screen = prepareScreen();
    prepareEngine();
    QApplication application(argc, argv);
    screen.reset();
    const QStringList arguments = application.arguments();
    if (arguments.size() == 3 && arguments[1] == QLatin1String("--trust"))
        trust(arguments[2]);

    // Without a name it keeps nothing on the disk.
    QWebEngineProfile profile;
    std::function<void(const QJsonObject&)> handler;
    Wire wire([&handler](const QJsonObject& order) { handler(order); });
    Page page(&profile, wire);
    QWebEngineView view;
    view.setPage(&page);
    view.setContextMenuPolicy(Qt::NoContextMenu);
    Screen shown(view, wire);
    handler = [&](const QJsonObject& order) { obey(order, page, shown); };
    view.show();
    return QApplication::exec();
}
