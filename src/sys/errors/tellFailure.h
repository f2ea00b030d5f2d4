#pragma once

struct PHPRespond;

// A notice of why the server has not done what the user waits for.
void tellFailure(const PHPRespond& respond);
void tellFailure(); // where nobody has told the reason

// For what goes over the web socket: the server tells its refusals itself, but without a connection nobody would.
// Gives back what it was given.
bool tellUnlessSent(bool isSent);
