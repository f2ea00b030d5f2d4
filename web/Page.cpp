#include "Page.h"

#include "Wire.h"

#include <QDialog>
#include <QDialogButtonBox>
#include <QLabel>
#include <QLineEdit>
#include <QSslCertificate>
#include <QSslError>
#include <QVBoxLayout>
#include <QWebEngineLoadingInfo>
#include <QWebEngineSettings>
#include <QWebEngineView>

#include <openssl/x509v3.h>

namespace {
bool isWeb(const QUrl& url) { return url.scheme() == QLatin1String("https") || url.scheme() == QLatin1String("http"); }

// A text is on show under an address that holds all of it.
QString shown(const QUrl& url) { return isWeb(url) ? url.toString(QUrl::FullyEncoded) : QStringLiteral("about:blank"); }

// An authority also certifies people, who could pose as the server then.
bool isForServers(const QSslCertificate& certificate)
{
    auto* const handle = static_cast<X509*>(certificate.handle());
    return handle && X509_check_purpose(handle, X509_PURPOSE_SSL_SERVER, 0) == 1;
}

// The engine's own boxes are wider than a phone.
bool ask(const QWebEnginePage& page, const QString& text, QDialogButtonBox::StandardButtons buttons,
    QLineEdit* field = nullptr)
{
    QWidget* view = QWebEngineView::forPage(&page);
    QDialog box(view);
    box.setFixedWidth(view->width() * 9 / 10);
    box.setMaximumHeight(view->height());
    auto* layout = new QVBoxLayout(&box);
    auto* label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    label->setWordWrap(true);
    layout->addWidget(label);
    if (field)
        layout->addWidget(field);
    auto* row = new QDialogButtonBox(buttons);
    layout->addWidget(row);
    QObject::connect(row, &QDialogButtonBox::accepted, &box, &QDialog::accept);
    QObject::connect(row, &QDialogButtonBox::rejected, &box, &QDialog::reject);
    return box.exec() == QDialog::Accepted;
}
}

Page::Page(QWebEngineProfile* profile, Wire& wire)
    : QWebEnginePage(profile)
    , m_wire(wire)
{
    settings()->setAttribute(QWebEngineSettings::ShowScrollBars, false);
    settings()->setFontFamily(QWebEngineSettings::StandardFont, "sans-serif"); // as on phones
    settings()->setAttribute(QWebEngineSettings::PluginsEnabled, true); // the reader of PDF
    connect(this, &QWebEnginePage::certificateError, this, &Page::checkCertificate);
    connect(this, &QWebEnginePage::loadingChanged, this, &Page::onLoading);
    connect(this, &QWebEnginePage::urlChanged, [this](const QUrl& url) {
        m_wire.say({{"event", "changed"}, {"url", shown(url)}});
    });
}

bool Page::acceptNavigationRequest(const QUrl& url, NavigationType type, bool isMainFrame)
{
    // The engine hands addresses that it does not know to the system: frames must not start other programs.
    static const QStringList framed {"https", "http", "about", "data", "blob", "chrome-extension"};
    if (!isMainFrame)
        return framed.contains(url.scheme());
    // The app itself has sent it there.
    if (type == NavigationTypeTyped)
        return true;
    return m_wire.mayGoTo(url.toString(QUrl::FullyEncoded)) && isWeb(url);
}

// The engine knows the system's authorities, and not those that the app trusts besides.
void Page::checkCertificate(QWebEngineCertificateError error)
{
    const QList<QSslCertificate> chain = error.certificateChain();
    if (error.type() == QWebEngineCertificateError::CertificateAuthorityInvalid
        && QSslCertificate::verify(chain, error.url().host()).isEmpty() && isForServers(chain.first()))
        error.acceptCertificate();
    else
        error.rejectCertificate();
}

void Page::onLoading(const QWebEngineLoadingInfo& info)
{
    if (info.status() == QWebEngineLoadingInfo::LoadSucceededStatus)
        m_wire.say({{"event", "loaded"}});
    else if (info.status() == QWebEngineLoadingInfo::LoadFailedStatus)
        m_wire.say({{"event", "failed"}, {"reason", info.errorString()}});
}

void Page::javaScriptAlert(const QUrl&, const QString& text) { ask(*this, text, QDialogButtonBox::Ok); }

bool Page::javaScriptConfirm(const QUrl&, const QString& text)
{
    return ask(*this, text, QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
}

bool Page::javaScriptPrompt(const QUrl&, const QString& text, const QString& proposed, QString* answer)
{
    auto* field = new QLineEdit(proposed);
    QObject::connect(field, &QLineEdit::textChanged, [answer](const QString& now) { *answer = now; });
    *answer = proposed;
    return ask(*this, text, QDialogButtonBox::Ok | QDialogButtonBox::Cancel, field);
}
