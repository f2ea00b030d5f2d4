#pragma once

#include "platform/Callback.h"

#include <QString>

class RtmpLink;

// A connection to a media server, for live streams both ways: rtmp://host:port/application, or rtmps.
class LiveConnection : public Object {
public:
    static constexpr const char* CONNECTED = "NetConnection.Connect.Success";
    static constexpr const char* REJECTED = "NetConnection.Connect.Rejected";
    static constexpr const char* FAILED = "NetConnection.Connect.Failed";
    static constexpr const char* CLOSED = "NetConnection.Connect.Closed";

    explicit LiveConnection(const QString& url);

    // Codes of the server, and those above.
    Callback<QString> onStatus {};
    // It can't be trusted, or speaks nonsense; nothing more comes.
    Callback<QString> onError {};

    const std::shared_ptr<RtmpLink>& link() const { return m_link; }

protected:
    void construct() override;

private:
    void takeStatus(const QString& code) { onStatus(code); }
    void takeError(const QString& text) { onError(text); }

    QString m_url;
    std::shared_ptr<RtmpLink> m_link;
};
