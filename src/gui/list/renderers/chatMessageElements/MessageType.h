#pragma once

#include <QString>

#include <memory>

class ChatMessageVO;
class IMessageRenderer;

// Which element draws a message.
enum class MessageType {
    None, // of an unknown kind: a text without a tail
    Text,
    Image, // pictures, videos and puzzles
    File,
    Voice,
    Sticker,
    Invoice,
    Action,
    BotMenu,
    SystemMessage,
    ExtraRewards, // settings of a question
    ChatSystemMessage,
    Gift,
    Money,
    TipsWinner,
    News,
};
constexpr int messageTypes = int(MessageType::News) + 1;

// Both decipher what is still enciphered, with the open chat's key and PIN.
void decipher(ChatMessageVO& message);
MessageType messageTypeOf(ChatMessageVO& message);

std::shared_ptr<IMessageRenderer> makeMessageRenderer(MessageType type);
