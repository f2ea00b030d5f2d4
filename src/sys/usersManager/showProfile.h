#pragma once

#include <memory>

class UserVO;

// Opens the profile; back leads to the main screen as it is now.
void showProfile(const std::shared_ptr<UserVO>& user);
