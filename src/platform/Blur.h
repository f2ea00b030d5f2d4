#pragma once

class Pixels;

// Softens a bitmap: each pixel becomes the mean of a square around it, `quality` times over. What lies at the
// border goes on beyond it.
class Blur {
public:
    static void apply(Pixels& bitmap, int side, int quality);
};
