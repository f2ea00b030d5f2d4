#pragma once

#include "platform/Callback.h"

#include <QJsonObject>
#include <QRect>

class Pixels;
class QProcess;

// The program that shows a web page on a desktop. It draws into a picture here.
class WebProgram : public Object {
public:
    ~WebProgram() override;

    Callback<QJsonObject> onEvent {};
    Callback<> onPicture {};
    Callback<> onEnded {}; // by itself, or it is not installed

    void start();
    // Nothing more is heard of it.
    void stop();
    void order(const QJsonObject& order);

    // Null until the page has been drawn.
    const std::shared_ptr<Pixels>& picture() const { return m_picture; }

private:
    void read();
    void take(const QJsonObject& event);
    bool readPicture(); // false while bytes of it are missing

    QProcess* m_process = nullptr;
    std::shared_ptr<Pixels> m_picture {};
    QRect m_arriving {}; // the part whose bytes come now
    qint64 m_arrived = 0;
};
