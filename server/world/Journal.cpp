/*
 * Keeps records as lines of JSON, each an object with the kind as its key. Keepers are added
 * first; load then replays the file through their take, open rewrites it from their give, and
 * write appends single changes. The order matters: open before load would replace the old file by
 * what the keepers hold at that moment, and write does nothing until open has run.
 */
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
        m_file.setFileName(folder + "/world.jsonl");
}

void Journal::add(const QString& kind, Keeper keeper) { m_keepers[kind] = std::move(keeper); }

void Journal::load()
{
    if (m_file.fileName().isEmpty() || !m_file.open(QIODevice::ReadOnly))
        return;
    while (!m_file.atEnd()) {
        // A line that a killed server left half-written reads as nothing.
        const QJsonObject entry = QJsonDocument::fromJson(m_file.readLine()).object();
        for (auto field = entry.begin(); field != entry.end(); ++field)
            if (const auto keeper = m_keepers.find(field.key()); keeper != m_keepers.end())
                keeper->second.take(field.value());
    }
    m_file.close();
}

void Journal::open()
{
    if (m_file.fileName().isEmpty())
        return;
    // QSaveFile writes beside the old file and replaces it only in commit, so a failure on the way
    // leaves the old records whole.
    QSaveFile fresh(m_file.fileName());
    bool written = fresh.open(QIODevice::WriteOnly) && fresh.setPermissions(ownerOnly);
    for (const auto& [kind, keeper] : m_keepers) {
        if (!keeper.give)
            continue;
        keeper.give([&, kind = kind](const QJsonValue& record) {
            const QByteArray line = lineOf(kind, record);
            written = written && fresh.write(line) == line.size();
        });
    }
    if (!written || !fresh.commit() || !m_file.open(QIODevice::Append))
        qFatal("Cannot write %s", qPrintable(m_file.fileName()));
}

void Journal::write(const QString& kind, const QJsonValue& record)
{
    if (!m_file.isOpen())
        return;
    const QByteArray line = lineOf(kind, record);
    // Flushed for each record, so that nothing waits in the buffer of a process that may be
    // killed.
    if (m_file.write(line) != line.size() || !m_file.flush())
        Log::note("Cannot write " + m_file.fileName() + ": " + m_file.errorString());
}
