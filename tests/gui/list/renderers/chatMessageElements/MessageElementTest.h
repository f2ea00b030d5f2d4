/*
 * Makes ciphered chat messages, deciphers them with one shared key and draws them on the test
 * stage with the element under test. Plain text and system payloads both end up in the message()
 * that takes Words, so each goes through Crypter before an element sees it. A test picks a
 * builder, hands the result to drawn() and then looks at the element or at the texts on the stage.
 */
#pragma once

#include "support/StageTest.h"

#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"
#include "sys/crypter/Crypter.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

// Draws elements of messages onto the stage, as a row would.
class MessageElementTest : public StageTest {
protected:
    static inline const QString key = "Ab9xQ0mKz7Lr2TnW5cVe8HsD1fGj4PyU";
    static constexpr int maxWidth = 400;

    struct Words {
        QString text {};
        double id = 5;
        QString sender = "anna";
    };
    // As the server would bring it.
    static std::shared_ptr<ChatMessageVO> message(const Words& words)
    {
        const auto message
            = make<ChatMessageVO>(QJsonObject {{"id", words.id}, {"text", Crypter::crypt(words.text, key)},
                {"user_uid", words.sender}, {"user_name", words.sender}, {"created", 1700000000}});
        // Until this call the VO holds only ciphered text, so the key must be the one used above.
        message->decrypt(key);
        return message;
    }
    static std::shared_ptr<ChatMessageVO> message(const QJsonObject& payload, const QString& sender = "anna")
    {
        return message(Words {.text = ChatSystemMsgVO::write(payload), .sender = sender});
    }

    // Handed on by somebody else than its author.
    static std::shared_ptr<ChatMessageVO> forwarded(const QString& text)
    {
        const auto result = message(QJsonObject {{"type", "forwarded"}, {"title", "forwardedMessage"}, {"text", "fwd"},
            {"additionalData",
                QJsonObject {{"text", Crypter::crypt(text, key)}, {"created", 1700000000}, {"user_name", "Bob"},
                    {"user_uid", "bob"}}}});
        // The forwarded text is ciphered by itself inside a payload that is ciphered as a whole.
        // message() opened the outer layer, and this opens the inner one.
        result->systemMessageVO()->forwardVO()->decrypt(key);
        return result;
    }

    template <class Element> std::shared_ptr<Element> drawn(const std::shared_ptr<ChatMessageVO>& message)
    {
        const auto element = make<Element>();
        stage().addChild(element);
        element->draw(message, maxWidth, nullptr);
        // Lets the stage run before a test asks what can be seen. The element stays on the stage
        // until the test removes it.
        frames();
        return element;
    }
};
