/*
 * Declares an IWebSocket with no connection of its own: it shares the extension and keeps just the
 * address, the origin and whether it has ended.
 */
#pragma once

#include "platform/IWebSocket.h"

class MorvaneExtension;
struct StatusEvent;

// The connection that the iPhone's own code keeps.
class IosWebSocket : public IWebSocket {
public:
    IosWebSocket(const QString& address, const QString& origin, std::shared_ptr<MorvaneExtension> extension);

    void connect() override;
    bool isOpen() const override;
    void sendUTF(const QString& text) override;
    void close() override;

protected:
    void construct() override;

private:
    void onStatus(StatusEvent& event);
    void stopListening();
    bool isAlive() const;

    QString m_address;
    QString m_origin;
    std::shared_ptr<MorvaneExtension> m_extension;
    // Set by close() or by a loss; bars any later closeWebSocket.
    bool m_closed = false;
};
