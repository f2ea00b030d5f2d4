/*
 * Keeps records in a map by uid and writes each kept or dropped one to the journal. The
 * constructor registers the functions that take records back in and give the present ones.
 * Changing the map directly, as with operator[], leaves the journal unaware until save is called.
 */
#pragma once

#include "world/Journal.h"
#include "world/Json.h"

// Records by uid, all of them in the journal under one kind.
template <class Record> class Table : public std::map<QString, Record> {
public:
    Table(Journal& journal, const QString& kind)
        : m_journal(journal)
        , m_kind(kind)
    {
        journal.add(kind,
            {[this](const QJsonValue& json) {
                 Record record;
                 Json::to(record, json);
                 (*this)[record.uid] = std::move(record);
             },
                [this](const Journal::Give& give) {
                    for (const auto& [uid, record] : *this)
                        give(Json::from(record));
                }});
        journal.add(gone(), {[this](const QJsonValue& uid) { this->erase(uid.toString()); }});
    }
    // The functions given to the journal hold this, so a copy would leave them filling the first
    // table.
    Table(const Table&) = delete;

    Record* known(const QString& uid)
    {
        const auto found = this->find(uid);
        return found == this->end() ? nullptr : &found->second;
    }

    Record& keep(Record record)
    {
        save(record);
        // The uid is read before the record is emptied: std::move is only a cast until the
        // assignment runs.
        return (*this)[record.uid] = std::move(record);
    }

    void save(const Record& record) { m_journal.write(m_kind, Json::from(record)); }

    // An unknown uid gives false and writes nothing.
    bool drop(const QString& uid)
    {
        if (!this->contains(uid))
            return false;
        m_journal.write(gone(), uid);
        return this->erase(uid) > 0;
    }

private:
    Journal& m_journal;
    const QString m_kind;

    QString gone() const { return "no " + m_kind; }
};
