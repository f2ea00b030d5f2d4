/*
 * Gives the app's life events, links, clipboard and uncaught errors one place. The listener lists
 * live in one shared Events object, which others fill and call through the accessors. Errors from
 * guarded() or from direct callers meet in raise(), which moves to the app's thread, tells the
 * listeners and prints what none of them has prevented.
 */
#include "platform/Application.h"

#include "platform/Background.h"

#include <QClipboard>
#include <QDesktopServices>
#include <QGuiApplication>
#include <QTextStream>
#include <QThread>
#include <QUrl>

namespace {
struct Events {
    Listeners<> activate {};
    Listeners<> deactivate {};
    Listeners<> exiting {};
    Listeners<QString, QStringList> invoke {};
    Listeners<UncaughtError&> error {};
    Listeners<> memoryWarning {};
    bool reporting = false;
};

Events& events()
{
    // Never deleted, so the lists can still be reached while static objects are destroyed.
    static auto* all = new Events;
    return *all;
}

bool (*opener)(const QString& url) = nullptr;

void print(const QString& message) { QTextStream(stderr) << "Uncaught error: " << message << Qt::endl; }
}

Listeners<>& Application::onActivate() { return events().activate; }
Listeners<>& Application::onDeactivate() { return events().deactivate; }
Listeners<>& Application::onExiting() { return events().exiting; }
Listeners<QString, QStringList>& Application::onInvoke() { return events().invoke; }
Listeners<UncaughtError&>& Application::onUncaughtError() { return events().error; }
Listeners<>& Application::onMemoryWarning() { return events().memoryWarning; }

void Application::exit(int code)
{
    // The listeners come first, because finish() then also does the background work they ask for.
    guarded([] { onExiting().call(); });
    Background::finish();
    QCoreApplication::exit(code);
}

void Application::provideOpener(bool (*open)(const QString& url)) { opener = open; }

void Application::openUrl(const QString& url)
{
    // A provided opener goes first; only what it declines reaches the desktop.
    if (opener && opener(url))
        return;
    // Without a screen there is nobody to open it for.
    if (QGuiApplication::platformName() == QLatin1String("offscreen"))
        return;
    QDesktopServices::openUrl(url.startsWith(QLatin1Char('/')) ? QUrl::fromLocalFile(url) : QUrl(url));
}

void Application::openLink(const QString& url)
{
    static const QStringList allowed {"http", "https", "mailto", "tel"};
    if (allowed.contains(QUrl(url.trimmed()).scheme()))
        openUrl(url.trimmed());
}

void Application::copyToClipboard(const QString& text) { QGuiApplication::clipboard()->setText(text); }

QString Application::clipboardText() { return QGuiApplication::clipboard()->text(); }

void Application::setStatusBarColour(const QString&)
{
    // A desktop window has none.
}

void Application::raise(const QString& message, int id)
{
    const auto app = QCoreApplication::instance();
    if (app && QThread::currentThread() != app->thread()) {
        // The caller does not wait: the report runs later from the app's event loop.
        QMetaObject::invokeMethod(
            app, [=] { raise(message, id); }, Qt::QueuedConnection);
        return;
    }
    // An error while an error is being reported must not start another report.
    if (events().reporting) {
        print(message);
        return;
    }
    UncaughtError error {.id = id, .message = message};
    events().reporting = true;
    // Exceptions of listeners end here, so the flag is always reset and the first error is still
    // printed unless prevented.
    try {
        onUncaughtError().call(error);
    } catch (const std::exception& another) {
        print(QString::fromUtf8(another.what()));
    } catch (...) {
        print({});
    }
    events().reporting = false;
    if (!error.prevented)
        print(message);
}
