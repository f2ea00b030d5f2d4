#pragma once

// What becomes of a chat's document on this device.
class LocalFileStatus {
public:
    static constexpr const char* NOT_FOUND = "notFound";
    static constexpr const char* LOADING = "loading";
    static constexpr const char* LOADED = "loaded";
    static constexpr const char* LOAD_ERROR = "loadError";
    // Events of a download: the whole size in bytes, the percent loaded
    static constexpr const char* FILE_SIZE = "fileSize";
    static constexpr const char* PROGRESS = "progress";
};
