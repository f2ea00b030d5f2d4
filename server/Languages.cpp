/*
 * Gathers the texts of the languages from two places, the data folder and the files built into the
 * program, where those in the data folder win. Languages::part gives the bytes of one part; list
 * names the languages of both places and gives each a version hashed from the same bytes, so that
 * a changed text shows as a new version.
 */
#include "Languages.h"

#include <QCryptographicHash>
#include <QDir>
#include <QJsonDocument>
#include <QLocale>
#include <QSet>

namespace {
const QStringList parts {"mobile", "common", "payments", "refCodes"};
const QString ownFolder = ":/languages/";

QString folderOf(const Options& options, const QString& part) { return options.data + "/lang/" + part + '/'; }

QByteArray read(const QString& path)
{
    // A file that can't be opened looks like an empty one; Languages::part falls back on the
    // built-in texts for both.
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

QSet<QString> languagesIn(const QString& folder)
{
    QSet<QString> languages;
    for (const QFileInfo& file : QDir(folder).entryInfoList({"*.json"}, QDir::Files))
        languages += file.baseName();
    return languages;
}

// One file holds the texts of a language; those of referral codes are a part of their own.
QByteArray ownPart(const QString& part, const QString& language)
{
    QJsonObject result;
    // The first and last names in parts decide here, so their order matters: the two between get
    // an empty object.
    if (part != parts.first() && part != parts.last())
        return "{}";
    const QJsonObject texts = QJsonDocument::fromJson(read(ownFolder + language + ".json")).object();
    // A text lands in one of the two: "REFERAL_X" in refCodes, "OK" in mobile.
    for (auto text = texts.begin(); text != texts.end(); ++text)
        if (text.key().startsWith("REFERAL_") == (part == parts.last()))
            result[text.key()] = text.value();
    return QJsonDocument(result).toJson(QJsonDocument::Compact);
}

QString versionOf(const Options& options, const QString& language)
{
    QCryptographicHash hash(QCryptographicHash::Sha1);
    for (const QString& part : parts)
        hash.addData(Languages::part(options, part, language));
    return QString::fromLatin1(hash.result().toHex().left(12));
}

QString nameOf(const QString& language)
{
    // Left alone, it speaks of American English.
    const QString name = language == "en" ? "English" : QLocale(language).nativeLanguageName();
    return name.left(1).toUpper() + name.mid(1);
}
}

QJsonObject Languages::list(const Options& options)
{
    QSet<QString> languages = languagesIn(ownFolder);
    // Without this check an empty data path would lead to /lang/ at the root.
    if (!options.data.isEmpty())
        for (const QString& part : parts)
            languages += languagesIn(folderOf(options, part));
    QJsonObject versions;
    QJsonObject names;
    for (const QString& language : languages) {
        versions[language] = versionOf(options, language);
        names[language] = nameOf(language);
    }
    return {{"projects", QJsonObject {{"qen", versions}}}, {"languageNames", names}};
}

QByteArray Languages::part(const Options& options, const QString& part, const QString& language)
{
    const QByteArray texts = options.data.isEmpty() ? QByteArray() : read(folderOf(options, part) + language + ".json");
    // A file in the data folder replaces the built-in part as a whole; texts that it lacks aren't
    // filled in.
    return texts.isEmpty() ? ownPart(part, language) : texts;
}
