#include "world/Journal.h"

#include "Log.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QSaveFile>

namespace {
constexpr auto ownerOnly = QFile::ReadOwner | QFile::WriteOwner;

QByteArray lineOf(const QString& kind, const QJsonValue& record)
{
    return QJsonDocument(QJsonObject {{kind, record}}).toJson(QJsonDocument::Compact) + '\n';
}
}

Journal::Journal(const QString& folder)
{
    if (!folder.isEmpty())
        file.setFileName(folder + "/world.jsonl");
}

void Journal::add(const QString& kind, Keeper keeper) { keepers[kind] = std::move(keeper); }

void Journal::load()
{
    if (file.fileName().isEmpty() || !file.open(QIODevice::ReadOnly))
        return;
    while (!file.atEnd()) {
        // A line that a killed server left half-written reads as nothing.
        const QJsonObject entry = QJsonDocument::fromJson(file.readLine()).object();
        for (auto field = entry.begin(); field != entry.end(); ++field)
            if (const auto keeper = keepers.find(field.key()); keeper != keepers.end())
                keeper->second.take(field.value());
    }
    file.close();
}

void Journal::open()
{
    if (file.fileName().isEmpty())
        return;
    QSaveFile fresh(file.fileName());
    bool written = fresh.open(QIODevice::WriteOnly) && fresh.setPermissions(ownerOnly);
    for (const auto& [kind, keeper] : keepers) {
        if (!keeper.give)
            continue;
        keeper.give([&, kind = kind](const QJsonValue& record) {
            const QByteArray line = lineOf(kind, record);
            written = written && fresh.write(line) == line.size();
        });
    }
    if (!written || !fresh.commit() || !file.open(QIODevice::Append))
        qFatal("Cannot write %s", qPrintable(file.fileName()));
}

void Journal::write(const QString& kind, const QJsonValue& record)
{
    if (!file.isOpen())
        return;
    const QByteArray line = lineOf(kind, record);
    if (file.write(line) != line.size() || !file.flush())
        Log::note("Cannot write " + file.fileName() + ": " + file.errorString());
}
