#pragma once

#include "platform/Listeners.h"

#include <QString>
#include <QStringList>

// An error that no code caught.
struct UncaughtError {
    int id = 0; // 2029, 2031, 2032: the runtime's own network errors
    QString message {};
    void preventDefault() { prevented = true; }
    bool prevented = false;
};

// The life of the app, as the phone tells it.
class Application {
public:
    static Listeners<>& onActivate();
    static Listeners<>& onDeactivate();
    // Synchronous work must finish within it.
    static Listeners<>& onExiting();
    // Opened by a link ("openUrl"), a notification ("notification") or otherwise, with arguments.
    static Listeners<QString, QStringList>& onInvoke();
    static Listeners<UncaughtError&>& onUncaughtError();
    static Listeners<>& onMemoryWarning();

    static void exit(int code = 0);

    static void openUrl(const QString& url); // browser, dialler, mail app, or the viewer of a local file
    // A link from a message, a page or the server. It must not open a file or a program of this device, so only
    // pages, telephone numbers and mail addresses open.
    static void openLink(const QString& url);
    // For who plays the phone: opens what a desktop does not know, and says whether it has.
    static void provideOpener(bool (*open)(const QString& url));
    static void copyToClipboard(const QString& text);
    static QString clipboardText();
    static void setStatusBarColour(const QString& colour); // "#rrggbb"; nothing where there is none

    // Runs what Qt calls; an exception becomes the uncaught-error event, and the app runs on.
    template <class Function> static void guarded(Function function)
    {
        try {
            function();
        } catch (const std::exception& error) {
            raise(QString::fromUtf8(error.what()));
        } catch (...) {
            raise({});
        }
    }
    // From any thread; it is told in the app's own.
    static void raise(const QString& message, int id = 0);
};
