#include "sys/sound/SoundController.h"

namespace {
struct SoundSwitches {
    bool onCalls = true;
    double volume = 1;
};

SoundSwitches& switches()
{
    static auto* one = new SoundSwitches;
    return *one;
}
}

void SoundController::init() {}

void SoundController::startIncommingCall() {}

void SoundController::stopIncommingCall() {}

void SoundController::startOutgoingCall() {}

void SoundController::stopOutgoingCall() {}

void SoundController::stopAllSounds() {}

void SoundController::playChatMessageNotification() {}

void SoundController::playChatMessageReceive() {}

void SoundController::playChatMessageSent() {}

bool SoundController::soundOnCalls() { return switches().onCalls; }

void SoundController::setSoundOnCalls(bool on) { switches().onCalls = on; }

double SoundController::volume() { return switches().volume; }

void SoundController::setVolume(double volume) { switches().volume = volume; }

void SoundController::playTicket(const Ticket&) {}

SoundController::Ticket SoundController::getCurrentSoundTicket() { return nullptr; }

std::optional<SoundStatusData> SoundController::getSoundStatus(const Ticket&) { return std::nullopt; }

void SoundController::stopAllChatSounds() {}

void SoundController::stopSoundsByChat(const QString&) {}
