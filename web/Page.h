#pragma once

#include <QWebEngineCertificateError>
#include <QWebEnginePage>

class Wire;

// The page: asks the app before it goes anywhere, and tells it where it is.
class Page : public QWebEnginePage {
public:
    Page(QWebEngineProfile* profile, Wire& wire);

protected:
    bool acceptNavigationRequest(const QUrl& url, NavigationType type, bool isMainFrame) override;
    // There is one page only: what asks for a window of its own gets this one.
    QWebEnginePage* createWindow(WebWindowType) override { return this; }
    // Nobody reads what it logs, and that may hold what the user has typed.
    void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString&, int, const QString&) override {}
    void javaScriptAlert(const QUrl&, const QString& text) override;
    bool javaScriptConfirm(const QUrl&, const QString& text) override;
    bool javaScriptPrompt(const QUrl&, const QString& text, const QString& proposed, QString* answer) override;

private:
    void checkCertificate(QWebEngineCertificateError error);
    void onLoading(const QWebEngineLoadingInfo& info);

    Wire& m_wire;
};
