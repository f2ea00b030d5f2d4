#pragma once

// What a sound player does.
struct SoundStatusData {
    bool isLoading = false;
    bool isPlaying = false;
};
