#pragma once

#include "data/screenAction/customActions/ServerAction.h"

// Stores its data, an ImageBitmapData, where everybody may see it. Succeeds with the uid of the file.
class UploadPublicImageAction : public ServerAction {
public:
    void execute() override;

private:
    void onReply(const PHPRespond& respond);
};
