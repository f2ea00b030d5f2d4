#pragma once

#include <QString>

// Makes banners of what the chats tell, unless the user has it before his eyes or does not want to know.
class ChatBanners {
public:
    static void init();
    // None of this chat for a moment: it is being opened.
    static void hush(const QString& chatUID);
};
