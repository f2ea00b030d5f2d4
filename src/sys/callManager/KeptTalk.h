#pragma once

class CallVO;

// Two phones that talk do not ask whether the other one is still there. If the app is ended by force meanwhile, its
// partner would sit in that talk, and turn away who calls him. So it lies in the store from the first ring of who
// calls, or the answer of who is called, until it ends, and the next run ends it.
class KeptTalk {
public:
    static void keep(const CallVO& call);
    static void forget(const CallVO& call);
    static void endLast(); // with each connection
};
