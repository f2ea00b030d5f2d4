#pragma once

#include "api/Call.h"

// The methods of each area, every area in a file of its own.
struct Areas {
    static Methods auth();
    static Methods profiles();
    static Methods contacts();
    static Methods chats();
    static Methods channels();
    static Methods files();
    static Methods referral();
    static Methods administration();
    static Methods questions();
    static Methods paidBans();
    static Methods calls();
    static Methods others();

    // Requests that ask for bytes instead of JSON.
    static HttpReply download(Bank& bank, const HttpRequest& request);
};
