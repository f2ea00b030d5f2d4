#pragma once

#include "data/screenAction/ScreenAction.h"

// Writes the message of a voice record that has reached the server: data is its RemoteSoundFileData,
// additional data the uid of the chat as a TextValue. Ends with its work.
class SendVoiceToChatAction : public ScreenAction {
public:
    void execute() override;

    qint64 mid = 0; // of the message; 0 = a new one
};
