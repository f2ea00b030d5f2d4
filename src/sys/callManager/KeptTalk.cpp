/*
 * Keeps the partner's uid under the id of each talk, and once the records are loaded sends the end
 * of those that are not the present call, then drops them.
 */
#include "sys/callManager/KeptTalk.h"

#include "sys/callManager/CallControl.h"
#include "sys/callManager/CallRelay.h"
#include "sys/store/KeptRecords.h"
#include "vo/CallVO.h"

namespace {
constexpr const char* partner = "uid";

KeptRecords& talks()
{
    static auto* records = new KeptRecords("talks");
    return *records;
}

void endAllButCurrent()
{
    const CallVO* const current = CallControl::current();
    // A copy to walk over, since records are removed on the way. The partner is read before his
    // record goes.
    const QJsonObject kept = talks().all();
    for (auto talk = kept.begin(); talk != kept.end(); ++talk) {
        if (current && current->id == talk.key())
            continue;
        CallRelay::sendEnd(talk.key(), talks().value(talk.key())[partner].toString());
        talks().remove(talk.key());
    }
}
}

void KeptTalk::keep(const CallVO& call) { talks().set(call.id, {{partner, call.uid}}); }

void KeptTalk::forget(const CallVO& call) { talks().remove(call.id); }

void KeptTalk::endLast() { talks().whenLoaded(&endAllButCurrent); }
