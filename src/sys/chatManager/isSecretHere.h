#pragma once

class UserVO;

// Whether the user hides his name in the open chat.
bool isSecretHere(const UserVO& user);
