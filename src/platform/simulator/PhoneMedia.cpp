/*
 * Answers the app's questions about camera and microphone permission in the place of a real phone.
 * The microphone's state lives here, while the camera's is kept by PhonePictures and only
 * translated, so the two can't disagree about it. take() starts a new phone and hands these
 * functions to MediaAccess.
 */
#include "platform/simulator/PhoneMedia.h"

#include "platform/simulator/PhoneMenu.h"
#include "platform/simulator/PhonePictures.h"

namespace {
// Shared by the menu's answer, the settings and the state query; it lasts until the next take().
MediaAccess::State microphoneState = MediaAccess::Unknown;

MediaAccess::State stateOf(PhonePictures::Access access)
{
    return access == PhonePictures::NotAsked ? MediaAccess::Unknown
        : access == PhonePictures::Allowed   ? MediaAccess::Granted
                                             : MediaAccess::Refused;
}

MediaAccess::State stateOf(MediaAccess::Device device)
{
    return device == MediaAccess::Camera ? stateOf(PhonePictures::access(PicturePicker::Camera)) : microphoneState;
}

void askUser(MediaAccess::Device device, const Answer<MediaAccess::State>& answer)
{
    if (device == MediaAccess::Camera)
        return PhonePictures::ask(
            PicturePicker::Camera, [answer](PhonePictures::Access access) { answer(stateOf(access)); });
    PhoneMenu::open({
        .title = "May the app use the microphone?",
        .rows = {{"Allow"}},
        .wayOut = "Don't allow",
        .answer =
            [answer](int row) {
                // Stored before the answer goes out, so that an app which asks for the state in
                // its callback already sees the new one.
                microphoneState = row == PhoneMenu::none ? MediaAccess::Refused : MediaAccess::Granted;
                answer(microphoneState);
            },
    });
}
}

void PhoneMedia::allowMicrophone(bool isAllowed)
{
    microphoneState = isAllowed ? MediaAccess::Granted : MediaAccess::Refused;
}

void PhoneMedia::take(const QString& platform)
{
    microphoneState = MediaAccess::Unknown;
    const bool isPhone = platform != QLatin1String("desktop");
    // A desktop gets a Phone with neither function set.
    MediaAccess::provide(isPhone
            ? MediaAccess::Phone {.state = [](MediaAccess::Device device) { return stateOf(device); }, .ask = &askUser}
            : MediaAccess::Phone {});
}
