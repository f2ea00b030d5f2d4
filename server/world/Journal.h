#pragma once

#include <QFile>
#include <QJsonValue>
#include <functional>
#include <map>

// The file to which every change is added at once, so that a killed server forgets nothing that it has confirmed.
class Journal {
public:
    using Give = std::function<void(const QJsonValue&)>;

    // Whoever keeps records of one kind.
    struct Keeper {
        std::function<void(const QJsonValue&)> take {}; // reads one back
        std::function<void(const Give&)> give {}; // all that hold now
    };

    explicit Journal(const QString& folder); // an empty one keeps nothing

    void add(const QString& kind, Keeper keeper);
    void load(); // hands everybody his records
    void open(); // starts the file anew with what holds now
    void write(const QString& kind, const QJsonValue& record);

private:
    QFile m_file {};
    std::map<QString, Keeper> m_keepers {};
};
