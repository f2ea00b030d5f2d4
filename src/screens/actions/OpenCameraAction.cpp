/*
 * Signals the composer with the camera's id, then ends without awaiting a result.
 */
#include "screens/actions/OpenCameraAction.h"

#include "screens/chatInput/ChatInputAndroid.h"

void OpenCameraAction::execute()
{
    ChatInputAndroid::S_ATTACH.invoke(ChatInputAndroid::ATTACH_CAMERA);
    dispose();
}
