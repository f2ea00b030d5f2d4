#pragma once

// Sleeps until something happens, at most so long, and lets it happen.
void awaitEvents(int milliseconds);
