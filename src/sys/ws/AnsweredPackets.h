#pragma once

#include <QJsonObject>
#include <QString>

// Packets that set something at the server, which answers each of them. When the answer was lost, with the connection or
// the whole app, the next connection sends the packet once more: the server may have it or not, and takes it twice.
class AnsweredPackets {
public:
    static void init();
    static void onSent(const QString& method, const QJsonObject& data);
};
