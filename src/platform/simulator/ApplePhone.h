/*
 * Declares the iPhone's counterpart of the app's native code: the inherited interface on top, one
 * setup method for each group of calls below, and the state that lasts between those calls.
 */
#pragma once

#include "platform/IWebSocket.h"
#include "platform/simulator/PhoneSide.h"

#include <QJsonArray>

class InputView;
class PhoneCall;

// The app's own code on an iPhone, played.
class ApplePhone : public PhoneSide {
public:
    static constexpr const char* id = "morvane.tandem.extension";

    // One value for all phones of the process, and it can be changed while running;
    // isTouchIDAvailable reads it anew at each call.
    static inline bool hasFingerprintReader = true;

    void keepMessage(const QString& message) override { m_messages.append(message); }

protected:
    void construct() override;

private:
    void setUpCalls();
    void setUpKeychain();
    void unlock(const QString& account, const QString& prompt);
    void setUpPictures();
    void setUpInput();
    void setUpSocket();
    void openSocket(const QString& address, const QString& origin);
    void onTurned();
    void pick(const char* code);
    void saveVideo(const QString& url);

    QJsonArray m_messages {};
    std::shared_ptr<Pixels> m_picked {};
    std::shared_ptr<InputView> m_input {};
    std::shared_ptr<PhoneCall> m_call {};
    std::shared_ptr<IWebSocket> m_socket {};
    // The numbers go to the app as readyState and are those of a browser's WebSocket, where 2
    // stands for closing, a state not used here.
    enum SocketState { Opening = 0, Open = 1, Closed = 3 } m_socketState = Closed;
};
