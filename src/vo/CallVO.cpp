/*
 * Puts the one shared call record back to idle when a call ends: null texts, false flags, zero
 * numbers and audio as broadcastMode, while fields not listed, such as cameraIndex, stay.
 */
#include "vo/CallVO.h"

void CallVO::clear()
{
    for (QString* text :
        {&id, &uid, &type, &avatar, &name, &mode, &nearStreamID, &farStreamID, &documentType, &remoteIP})
        *text = {};
    for (bool* flag : {&isAnswered, &isAnsweredElsewhere, &isAnsweredHereFirst, &loudspeaker, &mute, &videoRecognition,
             &supporter, &farEncMic, &nearEncMic})
        *flag = false;
    for (int* number : {&callCount, &broadcasterCameraW, &broadcasterCameraH, &broadcasterCameraR, &entryPointID,
             &recognitionState, &phase})
        *number = 0;
    broadcastMode = QStringLiteral("modeAudio");
}
