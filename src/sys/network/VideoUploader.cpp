#include "sys/network/VideoUploader.h"

bool VideoUploader::existUploaderWithId(double)
{
    // The app sends no videos yet, so none is on its way.
    return false;
}
