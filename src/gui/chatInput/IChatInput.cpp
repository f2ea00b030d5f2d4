#include "gui/chatInput/IChatInput.h"

#include "gui/chatInput/ChatInputAndroid.h"

std::shared_ptr<IChatInput> IChatInput::ofThisPhone() { return make<ChatInputAndroid>(); }
