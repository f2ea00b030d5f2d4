#pragma once

#include <QString>

// It is the chat on show, or the last one that was.
bool isOpenChat(const QString& uid);
