#pragma once

#include "Bank.h"

#include <QObject>

// A call between an app and somebody who lives on the server.
class Talk : public QObject {
public:
    struct Parties {
        QString person {}, user {};
        QString id {};
        bool video = false;
    };
    Talk(Bank& bank, const Parties& parties);

    const Parties parties;

    // The app calls: he does what he is known for.
    void answer(const QJsonObject& offer);
    // He calls the app, until it hears him.
    void ring(const QJsonObject& more = {});
    // What the app says.
    void hear(const QString& method, const QJsonObject& data);

    void setVideo(bool on);
    void hangUp();
    void send(const char* method, QJsonObject data = {});
    void setPings(bool on) { m_pings = on; }
    // From now on the staff go no further by themselves.
    void setStep(int step);

private:
    Bank& m_bank;
    QString m_stream; // the name under which the app plays him
    QJsonObject m_offer {};
    QList<QJsonObject> m_said {}; // for an app that had no connection
    QJsonObject m_picture {{"camW", 480}, {"camH", 270}, {"camR", 0}};
    bool m_video;
    bool m_heard = false;
    bool m_pings = true;
    bool m_isLed = false; // by the console

    void relay(const QJsonObject& payload);
    void accept();
    void start();
    void identify();
    void tellStep(int step);
    void sendMode();
    void repeat(int milliseconds, const std::function<void()>& work);
    void lead(int milliseconds, const std::function<void()>& work);
    void later(int milliseconds, const std::function<void()>& work);
    void end();
};
