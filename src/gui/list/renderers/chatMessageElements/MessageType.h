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

// How the row of one kind looks around its element.
struct MessageLook {
    enum class Face { None, Beside, Above };
    enum class Tail { None, OfOthers, Both };

    MessageType type;
    std::shared_ptr<IMessageRenderer> (*make)();
    Face face = Face::Beside;
    Tail tail = Tail::None;
    bool isCentred = false;
    bool hasName = true;
    bool hasLikes = true;
    bool hasTime = true;
};
const MessageLook& lookOf(MessageType type);

// Both decipher what is still enciphered, with the open chat's key and PIN.
void decipher(ChatMessageVO& message);
MessageType messageTypeOf(ChatMessageVO& message);
