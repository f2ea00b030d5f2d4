/*
 * Gives a TLS configuration for localhost out of three PEM files in a folder, and makes all three
 * anew when one is missing or the server's certificate is about to end. A fresh authority signs
 * the fresh certificate; the authority's key lives only inside make() and is not written, so
 * nothing more can be signed with it later. Certificate::in() then reads the files back from the
 * folder, whether they are old or new. A file that cannot be written, or a key that cannot be
 * opened, ends the process.
 */
#include "Certificate.h"

#include "Log.h"

#include <QDir>
#include <QFile>
#include <QSaveFile>
#include <QSslCertificate>
#include <QSslKey>
#include <memory>
#include <openssl/ec.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>

namespace {
constexpr long yearSeconds = 365L * 24 * 3600;

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Cert = std::unique_ptr<X509, decltype(&X509_free)>;

Key newKey() { return Key(EVP_EC_gen("P-256"), EVP_PKEY_free); }

// The value is in the text syntax of OpenSSL's configuration files. The context names issuer and
// subject, from which values such as "hash" and "keyid" are worked out. X509_add_ext() adds a
// copy, so the extension is freed here.
void extend(X509* cert, X509* issuer, int id, const char* value)
{
    X509V3_CTX context;
    X509V3_set_ctx_nodb(&context);
    X509V3_set_ctx(&context, issuer, cert, nullptr, nullptr, 0);
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, &context, id, value);
    X509_add_ext(cert, extension, -1);
    X509_EXTENSION_free(extension);
}

// Leaves the issuer, the extensions and the signature to the caller; until then the certificate is
// not complete.
Cert newCertificate(const char* name, EVP_PKEY* key)
{
    Cert cert(X509_new(), X509_free);
    X509_set_version(cert.get(), X509_VERSION_3);
    std::array<unsigned char, 16> serial;
    RAND_bytes(serial.data(), int(serial.size()));
    // Clears the top bit, so that the number needs no leading zero byte in DER and stays within 16
    // bytes: 0xFF becomes 0x7F.
    serial[0] &= 0x7F;
    BIGNUM* number = BN_bin2bn(serial.data(), int(serial.size()), nullptr);
    BN_to_ASN1_INTEGER(number, X509_get_serialNumber(cert.get()));
    BN_free(number);
    // Valid from yesterday on, so that a clock that is up to a day behind accepts it too.
    X509_gmtime_adj(X509_getm_notBefore(cert.get()), -24 * 3600);
    X509_gmtime_adj(X509_getm_notAfter(cert.get()), 2 * yearSeconds);
    X509_set_pubkey(cert.get(), key);
    X509_NAME_add_entry_by_txt(X509_get_subject_name(cert.get()), "CN", MBSTRING_UTF8,
        reinterpret_cast<const unsigned char*>(name), -1, -1, 0);
    return cert;
}

template <class Write> void writePem(const QString& path, QFile::Permissions permissions, Write write)
{
    std::unique_ptr<BIO, decltype(&BIO_free)> memory(BIO_new(BIO_s_mem()), BIO_free);
    write(memory.get());
    char* bytes = nullptr;
    // The bytes still belong to the memory BIO, which therefore has to live until the file is
    // written.
    const long size = BIO_get_mem_data(memory.get(), &bytes);
    QSaveFile file(path);
    // QSaveFile writes beside the target and replaces it on commit(), so no half-written file
    // appears under the path. The permissions are set before the first byte, so a key is not
    // readable by others even for a moment.
    if (!file.open(QIODevice::WriteOnly) || !file.setPermissions(permissions) || file.write(bytes, size) != size
        || !file.commit())
        qFatal("Cannot write %s", qPrintable(path));
}

void make(const QDir& folder, const QString& purpose)
{
    const Key authorityKey = newKey();
    const Cert authority = newCertificate("Local test authority", authorityKey.get());
    X509_set_issuer_name(authority.get(), X509_get_subject_name(authority.get()));
    // pathlen:0 lets this authority sign certificates of servers or clients, but no further
    // authority.
    extend(authority.get(), authority.get(), NID_basic_constraints, "critical,CA:TRUE,pathlen:0");
    extend(authority.get(), authority.get(), NID_key_usage, "critical,keyCertSign");
    // Has to be there before the server's certificate is extended: "keyid" below copies this
    // identifier from the issuer.
    extend(authority.get(), authority.get(), NID_subject_key_identifier, "hash");
    X509_sign(authority.get(), authorityKey.get(), EVP_sha256());

    const Key key = newKey();
    const Cert cert = newCertificate("localhost", key.get());
    X509_set_issuer_name(cert.get(), X509_get_subject_name(authority.get()));
    extend(cert.get(), authority.get(), NID_basic_constraints, "critical,CA:FALSE");
    extend(cert.get(), authority.get(), NID_ext_key_usage, qPrintable(purpose));
    extend(cert.get(), authority.get(), NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1,IP:::1");
    extend(cert.get(), authority.get(), NID_authority_key_identifier, "keyid");
    // Signed last, as the signature covers the names and extensions set above.
    X509_sign(cert.get(), authorityKey.get(), EVP_sha256());

    const auto open = QFile::ReadOwner | QFile::WriteOwner | QFile::ReadGroup | QFile::ReadOther;
    const auto secret = QFile::ReadOwner | QFile::WriteOwner;
    writePem(folder.filePath("server.key"), secret,
        [&](BIO* out) { PEM_write_bio_PrivateKey(out, key.get(), nullptr, nullptr, 0, nullptr, nullptr); });
    writePem(folder.filePath("server.pem"), open, [&](BIO* out) { PEM_write_bio_X509(out, cert.get()); });
    writePem(folder.filePath("ca.pem"), open, [&](BIO* out) { PEM_write_bio_X509(out, authority.get()); });
    Log::note("New certificate; apps trust it by " + folder.absoluteFilePath("ca.pem"));
}

// Only the server's certificate is looked at for its age; it must last another seven days. A
// missing or unreadable server.pem gives an empty list, which counts as not usable.
bool usable(const QDir& folder)
{
    const auto certs = QSslCertificate::fromPath(folder.filePath("server.pem"));
    return !certs.isEmpty() && QFile::exists(folder.filePath("server.key")) && QFile::exists(folder.filePath("ca.pem"))
        && certs.first().expiryDate() > QDateTime::currentDateTime().addDays(7);
}
}

QSslConfiguration Certificate::in(const QString& folder, const QString& purpose)
{
    const QDir place(folder);
    if (!usable(place))
        make(place, purpose);

    QFile key(place.filePath("server.key"));
    if (!key.open(QIODevice::ReadOnly))
        qFatal("Cannot read %s", qPrintable(key.fileName()));
    QSslConfiguration result = QSslConfiguration::defaultConfiguration();
    result.setLocalCertificateChain(QSslCertificate::fromPath(place.filePath("server.pem")));
    // The kind of key must match newKey(), which makes keys on the curve P-256.
    result.setPrivateKey(QSslKey(key.readAll(), QSsl::Ec));
    // A server with this configuration asks its clients for no certificate of their own.
    result.setPeerVerifyMode(QSslSocket::VerifyNone);
    return result;
}
