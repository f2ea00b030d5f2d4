#pragma once

#include <QString>

// What the two sides of a call say to each other, relayed by the server, which keeps nothing for who is not connected:
// the offer is repeated, and the rest lies in CallWords.
class CallRelay {
public:
    static void init();

    static void sendPlaceCall(bool push = true);
    static void sendAccept(const QString& mode);
    static void sendReject();
    static void sendCancel();
    static void sendEnd(const QString& call, const QString& user); // of a call that this run knows nothing of
    static void sendPing();
    static void askForMissed(); // after a time without a connection
    static void sendChangeMode(const QString& mode);
    static void sendBroadcastMode(); // what this side sends
    static void sendChangeQuality(const QString& quality); // which the other side is to send
    static void sendRecognitionState(int state);
};
