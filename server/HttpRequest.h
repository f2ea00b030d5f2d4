#pragma once

#include <QByteArray>
#include <QList>
#include <QMap>
#include <QString>
#include <optional>

// One request as it came over the wire.
struct HttpRequest {
    struct Part {
        QString name {}, fileName {};
        QByteArray bytes {};
    };
    using Fields = QMap<QString, QString>;

    QByteArray verb {};
    QString path {};
    QByteArray address {}; // the path as it came, encoded
    Fields query {};
    QMap<QByteArray, QByteArray> headers {}; // names in lower case
    QByteArray body {};

    static std::optional<HttpRequest> fromHead(const QByteArray& head);

    bool isUpgrade() const;
    bool isMultipart() const;
    Fields form() const;
    QList<Part> parts() const;
};

struct HttpReply {
    enum class Way { Send, Hold, Cut, Replace };

    QByteArray body {};
    QByteArray type = "application/json";
    int status = 200;
    Way way = Way::Send;
};
