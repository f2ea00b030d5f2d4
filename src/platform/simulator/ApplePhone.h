#pragma once

#include "platform/IWebSocket.h"
#include "platform/simulator/PhoneSide.h"

#include <QJsonArray>

class InputView;

// The app's own code on an iPhone, played.
class ApplePhone : public PhoneSide {
public:
    static constexpr const char* id = "morvane.tandem.extension";

    void keepMessage(const QString& message) override { m_messages.append(message); }

protected:
    void construct() override;

private:
    void setUpKeychain();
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
    std::shared_ptr<IWebSocket> m_socket {};
};
