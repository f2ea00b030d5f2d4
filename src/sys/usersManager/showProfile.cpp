/*
 * Packs the user and the way back into ScreenData and switches the main screen to his profile.
 */
#include "sys/usersManager/showProfile.h"

#include "MobileGui.h"
#include "type/Screens.h"
#include "vo/users/UserVO.h"

void showProfile(const std::shared_ptr<UserVO>& user)
{
    const auto data = make<ScreenData>();
    data->additionalData = user;
    // Must come before the change, or back would lead to the profile itself.
    MobileGui::setBackToMainScreen(*data);
    MobileGui::changeMainScreen(Screens::UserProfileScreen, data);
}
