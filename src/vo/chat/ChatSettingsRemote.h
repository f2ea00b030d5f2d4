#pragma once

#include <QJsonObject>
#include <QString>
#include <QStringList>

#include <limits>

// What the server keeps of a chat's look and rules. Who changes a value on the server writes it here too.
class ChatSettingsRemote {
public:
    static constexpr const char* MODE_ALL = "all"; // who may write in a channel: everybody,
    static constexpr const char* MODE_MODERATED = "moderated"; // its moderators and owner,
    static constexpr const char* MODE_OWNER = "owner"; // its owner

    ChatSettingsRemote() = default;
    explicit ChatSettingsRemote(const QJsonObject& data);
    // The server's later word; null: it has none. What was measured here stays.
    void update(const QJsonValue& data);

    bool dataReady = false; // false: the server was not asked yet
    QString info {}; // a channel's description
    QString mode {};
    QString background {}; // pictures, as file uids
    QString cover {};
    QStringList categories {};
    QStringList languages {};
    double backgroundBrightness = std::numeric_limits<double>::quiet_NaN(); // the chat screen measures it

    // Null without a picture.
    QString coverURL() const;
    QString backgroundURL() const;
    QString backgroundThumbURL() const;

    const QJsonObject& getRawData() const { return m_raw; }

private:
    QJsonObject m_raw {};
};
