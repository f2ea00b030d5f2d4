#pragma once

#include "sys/signals/Signal.h"

#include <QByteArray>
#include <QJsonObject>
#include <QSize>

class ChatVO;
class ImageBitmapData;
class Pixels;
class QIODevice;
struct PHPRespond;

struct UploadProgress { // in bytes
    qint64 total = 0;
    qint64 sent = 0;
};

// A picture or video on its way into a chat. An enciphered thumbnail goes first and lets the message appear; the
// file follows under the thumbnail's uid. Everything goes piece by piece, and waits while the server gives no answer.
class FileUploader : public Object {
public:
    static constexpr const char* STATUS_START = "startCrypt";
    static constexpr const char* STATUS_START_UPLOAD = "startUploading";
    static constexpr const char* STATUS_PROGRESS = "uploading"; // the only one with a progress
    static constexpr const char* STATUS_ERROR = "error";
    static constexpr const char* STATUS_COMPLETED = "completed";
    static constexpr const char* STATUS_UNWANTED = "unwanted"; // nobody hears of an error
    // For the strips of the chat screen. Of a video it tells the way of the thumbnail alone.
    static inline constinit Signal<QString, std::shared_ptr<FileUploader>, UploadProgress> S_FILE_UPLOAD_STATUS {
        "FileUploader.S_FILE_UPLOAD_STATUS"};

    QString chatUID {}; // "que": into a question that is being written
    const QString& getChatUID() const { return chatUID; }
    const QString& unicalID() const { return m_unicalID; } // the caller's own

    static void onChatEnded(const std::shared_ptr<ChatVO>& chat);

protected:
    enum class File { Thumb, Picture, Video };
    using Bytes = Answer<QByteArray>;

    // From now on it is under way, until end().
    void start(const QString& imageKey);
    void end();
    void fail(); // and tells it
    bool isUnderWay() const;
    bool isInOpenChat() const;
    template <class T> static std::vector<std::shared_ptr<T>> underWay()
    {
        std::vector<std::shared_ptr<T>> found;
        for (const auto& each : all())
            if (const auto uploader = std::dynamic_pointer_cast<T>(each))
                found.push_back(uploader);
        return found;
    }

    static std::shared_ptr<ImageBitmapData> makeThumb(const Pixels& picture);
    static QByteArray jpegOf(const Pixels& picture);
    // The picture as it may leave the device. No answer comes when that fails.
    void encipher(const QByteArray& jpeg, const Bytes& done);
    void sendThumb(const Pixels& thumb);
    void send(File file, const std::shared_ptr<QIODevice>& bytes);
    void send(File file, const QByteArray& bytes);
    void report(const char* status, const UploadProgress& progress = {});

    File sending() const { return m_file; }
    qint64 sendingSize() const { return m_size; }
    qint64 thumbSize() const { return m_thumb.size(); }

    virtual void onPieceStored(qint64 sent) = 0; // more of the file follows
    virtual void onThumbStored(const QJsonObject& file) = 0; // {uid, name}
    virtual void onFileStored() = 0;
    virtual void onFailed() { report(STATUS_ERROR); }
    virtual void giveUp() = 0; // its message or chat has gone

    QString m_unicalID {};
    QString m_thumbUID {}; // null until the server has it

private:
    static std::vector<std::shared_ptr<FileUploader>>& all();

    void onThumbReady();
    void sendPiece();
    void onReply(const PHPRespond& reply);
    void onComplete(const QJsonValue& reply);

    QString m_imageKey {};
    QString m_fileName {};
    QByteArray m_thumb {};
    File m_file = File::Thumb;
    std::shared_ptr<QIODevice> m_bytes {};
    qint64 m_size = 0;
    qint64 m_position = 0; // of the piece that is on its way
};
