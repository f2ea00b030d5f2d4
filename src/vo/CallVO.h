#pragma once

#include "platform/Object.h"

#include <QString>

// The call in progress. One record serves all calls: it is cleared at the end of each.
class CallVO : public Object {
public:
    QString id {};
    QString uid {}; // the other party; null = no call is in progress
    QString type {}; // CallManager::TYPE_...
    bool isAnswered = false;
    bool isAnsweredElsewhere = false; // too: by another device of the user
    bool isAnsweredHereFirst = false;
    QString avatar {};
    QString name {};
    QString mode {}; // what this side sends: CallManager::MODE_...
    QString nearStreamID {};
    QString farStreamID {};
    QString broadcastMode {}; // what the other side sends
    int phase = 0; // of the echo suppression
    int recognitionState = 0;
    bool videoRecognition = false;
    bool supporter = false; // this side identifies the other one
    int entryPointID = 0;
    bool loudspeaker = false;
    int cameraIndex = 1; // stays for the next call
    bool mute = false;
    int broadcasterCameraW = 0; // the other side's picture; 0 until the first report
    int broadcasterCameraH = 0;
    int broadcasterCameraR = 0; // degrees to turn it by
    QString documentType {};
    QString remoteIP {};
    bool farEncMic = false;
    bool nearEncMic = false;
    int callCount = 0;
    int ver = 0;
    int farVer = 0;

    void clear();
};
