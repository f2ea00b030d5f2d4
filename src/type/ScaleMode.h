#pragma once

// How a picture lies in the image viewer.
enum class ScaleMode {
    FILL = 1, // covers the view
    FIT = 2, // stays inside
};
