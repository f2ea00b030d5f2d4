#pragma once

// Extensions with an icon or a row of their own.
class FileFormat {
public:
    static constexpr const char* DOC = "doc";
    static constexpr const char* ARC = "zip";
    static constexpr const char* PDF = "pdf";
    static constexpr const char* MP4 = "mp4";
};
