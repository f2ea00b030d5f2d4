#pragma once

// Pixels that the phone's home mark covers at the bottom of a whole screen. Above a keyboard there is none.
int homeMarkRoom();
