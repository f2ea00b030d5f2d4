#pragma once

// Who likes which message. The user's own like shows at once, and ends as he left it however quickly he taps.
class MessageLikes {
public:
    static void init();
};
