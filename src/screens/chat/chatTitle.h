#pragma once

#include <QString>

class ChatScreenData;

// The title of a chat as far as it is known: by the open chat, else by how it is being opened.
QString chatTitle(const ChatScreenData& data);
