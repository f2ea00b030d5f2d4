#pragma once

#include <QString>

#include <memory>

class ChatVO;
class GiftData;

// Tells the chats what was given, once it is paid. Each notice goes out again until the server has it.
class GiftNotices {
public:
    static void init();

    // The payment's call id: another run may have told of it already, and nobody is to read it twice.
    static void tell(const GiftData& gift, const QString& callID);

    static std::shared_ptr<ChatVO> chatOf(const GiftData& gift); // in which it was given; null if that is not known
    static bool isWithOnly(const ChatVO& chat, const QString& userUID);
};
