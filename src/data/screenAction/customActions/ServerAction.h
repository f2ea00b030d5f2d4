#pragma once

#include "data/screenAction/ScreenAction.h"

class ImageBitmapData;
struct PHPRespond;

// The base of the actions that leave something on the server.
class ServerAction : public ScreenAction {
public:
    // How the server takes pictures.
    static QString jpegUrl(const ImageBitmapData& picture);

protected:
    // False when nobody waits any more, and for an error, which is reported to the user.
    bool accept(const PHPRespond& respond);
    void succeedWith(const QString& result); // without one, the answer was no use

    // The picture to send, which the action frees; null when there is none.
    std::shared_ptr<ImageBitmapData> picture() const;
};
