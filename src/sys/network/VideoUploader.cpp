#include "sys/network/VideoUploader.h"

// The uploads themselves are still to come: none is under way yet.

bool VideoUploader::existUploaderWithId(double) { return false; }
