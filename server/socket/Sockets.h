#pragma once

#include <QJsonArray>
#include <QJsonObject>
#include <QStringList>
#include <QTimer>
#include <list>

class QWebSocket;
struct Bank;
struct Chat;

// One app on the line.
struct Link {
    QWebSocket* socket = nullptr;
    QString address {}; // of the phone in the net
    QString user {}; // empty until the session key was accepted
    QString chat {}; // on screen
    QString entered {}; // as the phone has it, which passes over a refusal
    QStringList observed {}; // whose presence it follows
    QStringList groups {}; // relay groups
    QJsonArray pings {}; // wait for their pongs

    bool follows(const Chat& which) const; // as a member, or as a reader of a channel
};

// The web sockets of all signed-in apps, and the ways to reach them.
class Sockets {
public:
    explicit Sockets(Bank& bank);

    void take(QWebSocket* socket);

    void to(const Link& link, const char* method, const QJsonValue& data);
    void toUser(const QString& uid, const char* method, const QJsonValue& data, const Link* except = nullptr);
    void toMembers(const Chat& chat, const char* method, const QJsonValue& data, const Link* except = nullptr);
    void toGroup(const QString& group, const char* method, const QJsonValue& data);
    void toEverybody(const QString& packet); // as it stands
    void toEverybody(const char* method, const QJsonValue& data);

    bool isOnline(const QString& uid) const;
    void tellPresence(const QString& uid);
    QJsonObject presence(const QString& uid) const;

    // Does what the packet of the user's app would do, without an app.
    void act(const QString& user, const QString& method, const QJsonObject& data);

    int drop(); // cuts all lines
    const std::list<Link>& all() const { return m_links; }

private:
    Bank& m_bank;
    std::list<Link> m_links;
    QTimer m_heart;

    void beat();
    void receive(Link& link, const QString& text);
    void authorize(Link& link, const QJsonObject& data);
    void leave(QWebSocket* socket);
    void send(const Link& link, const QString& packet);
};
