#pragma once

#include "platform/Sprite.h"
#include "sys/imageManager/FileUploader.h"

class TextField;

// How far one file is on its way into the chat.
class ImagesUploaderStatus : public Sprite {
public:
    explicit ImagesUploaderStatus(std::shared_ptr<FileUploader> uploader)
        : m_uploader(std::move(uploader))
    {
    }

    // A status of FileUploader; empty = it has not begun.
    void update(const QString& status, const UploadProgress& progress = {});
    const std::shared_ptr<FileUploader>& getImgUploader() const { return m_uploader; }
    void dispose();

protected:
    void construct() override;

private:
    std::shared_ptr<FileUploader> m_uploader;
    std::shared_ptr<TextField> m_text {};
};
