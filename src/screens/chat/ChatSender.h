#pragma once

#include "screens/chatInput/IChatInput.h"

class ChatMessageVO;
class ChatVO;
class IChatHost;

// The composer of the chat screen and what becomes of its texts: new messages, or the new wording of an old one.
class ChatSender : public Object {
public:
    static constexpr int MAX_MESSAGE_LENGHT = 2000;

    explicit ChatSender(IChatHost& host)
        : m_host(host)
    {
    }

    const std::shared_ptr<IChatInput>& input() const { return m_input; }
    // Where the room for messages ends.
    int top() const;
    void moveToBottom();

    // Whether the user may write into the open chat.
    static bool checkWritingAvaliablity();
    // After whatever that depends on has changed.
    void updateChatInput();
    // The next text replaces the message's.
    void edit(const ChatMessageVO& message);
    QString typedText() const; // for a new message

    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    bool offersPayments() const;
    bool onSend(const IChatInput::Message& message);
    bool sendText(const QString& text);
    bool sendEdit(const ChatVO& chat, const QString& text);
    void endEdit();
    void putBack(const QString& text);
    void onRefused(const QString& errorCode);
    void onTextRefused(const QString& chatUID);

    IChatHost& m_host;
    std::shared_ptr<IChatInput> m_input {};
    double m_editedId = 0; // 0 = the next text is a new message
    QString m_draft {}; // stood in the composer when the edit began
    bool m_isSending = false;
};
