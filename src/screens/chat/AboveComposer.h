#pragma once

#include "platform/Sprite.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/imageManager/FileUploader.h"
#include "sys/theme/AppTheme.h"

class ImagesUploaderStatus;
class UserWriting;

// What stands above the composer of a chat: who is typing, and above that a row for each file on its way.
class AboveComposer : public Sprite {
public:
    void place(int bottom);
    void setTextColour(Rgb colour); // for what lies on the chat's background
    // Rows of the uploads that run already.
    void onChatOpened();
    void onMessageOf(const QString& userUID); // he has stopped typing
    void dispose();

protected:
    void construct() override;

private:
    using Row = std::shared_ptr<ImagesUploaderStatus>;
    using Uploader = std::shared_ptr<FileUploader>;

    void onUserWriting(const ChatManager::Writing& writing);
    void onWritingEnded(const std::shared_ptr<UserWriting>& ended);
    void onUploadStatus(const QString& status, const Uploader& uploader, const UploadProgress& progress);
    Row rowOf(const Uploader& uploader) const;
    void addRow(const Uploader& uploader);
    void endRow(const Row& row);
    void onRowFaded(const Row& row);
    void arrange();

    Rgb m_textColour = AppTheme::WHITE;
    std::shared_ptr<UserWriting> m_writing {};
    std::shared_ptr<Sprite> m_uploads {};
    std::vector<Row> m_rows {};
    int m_fadingRows = 0; // keep their room
};
