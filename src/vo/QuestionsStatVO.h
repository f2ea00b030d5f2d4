#pragma once

#include "platform/Object.h"

#include <QJsonObject>
#include <QString>

// What the question service counts of one user.
class QuestionsStatVO : public Object {
public:
    // {hash, stat}; without `stat` only the hash is taken.
    void setData(const QJsonObject& raw);

    const QString& hash() const { return m_hash; } // null until something has come
    qint32 questions() const { return count("questions"); }
    qint32 answers() const { return count("answers"); }
    qint32 accepted() const { return count("accepted"); }
    double rating() const; // francs for each right answer
    double since() const; // Unix seconds; NaN = not known

    qint32 banned() const { return count("banned"); }
    QString banReason() const; // null when none was told

    // Complaints about him
    qint32 abuse() const { return complaints("abuse"); }
    qint32 block() const { return complaints("block"); }
    qint32 spam() const { return complaints("spam"); }
    qint32 stop() const { return complaints("stop"); }
    qint32 complainsTotal() const { return complaints("total"); }

    // Francs
    double expected() const { return money("expected"); }
    double pending() const { return money("pending"); }
    double received() const { return money("received"); }
    double wasted() const { return money("wasted"); }

private:
    qint32 count(const char* name) const;
    qint32 complaints(const char* name) const;
    double money(const char* name) const;

    QString m_hash {};
    QJsonObject m_stat {};
};
