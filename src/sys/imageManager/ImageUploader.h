#pragma once

#include "sys/imageManager/FileUploader.h"

#include <QJsonObject>
#include <QSize>

// Sends a picture into a chat. It lies on the device until the server has it: the next run goes on with it.
class ImageUploader : public FileUploader {
public:
    using Uploader = std::shared_ptr<ImageUploader>;

    // Frees the picture in the end; the caller may do so at once. The message takes its title from the server.
    static void uploadChatImage(const std::shared_ptr<ImageBitmapData>& image, const QString& chatUID,
        const QString& title, const QString& imageKey, const QString& unicalID = {},
        const QJsonObject& puzzleData = {});
    // Into the open chat.
    static std::vector<Uploader> getProcessingImages();

    // At once unless this phone is still sending the picture. The uid is the server's.
    static void whenStored(const QString& uid, const Answer<>& next);

    // What an earlier run left unfinished goes on, with each connection.
    static void resume();
    static void onMessageSettled(qint64 mid); // the server knows what became of it
    // The user does not want it any more; who forwards it does.
    static void onMessageRemoved(const QString& uid);

    qint64 messageMid = 0; // what the message's `mid` is to be; 0 = any
    QJsonObject puzzleData {}; // what the picture costs; empty = nothing

    // The thumbnail is on the server, of a picture for sale all of it: {uid, name, width, height}, the size of the
    // whole picture.
    static inline constinit Signal<Uploader, QJsonObject> S_FILE_UPLOADED {"ImageUploader.S_FILE_UPLOADED"};
    // The same, after all who make a message of it.
    static inline constinit Signal<Uploader, QJsonObject> S_ON_FILE_UPLOAD_SUCCESS {
        "ImageUploader.S_ON_FILE_UPLOAD_SUCCESS"};

private:
    void sendImage(const std::shared_ptr<ImageBitmapData>& image, const QByteArray& jpeg);
    void goOn(const QByteArray& jpeg);
    bool isForSale() const { return !puzzleData.isEmpty(); }
    void sendPicture(const QJsonObject& description);
    void showMessage();
    bool isKept() const { return !m_keptName.isEmpty(); }
    void keep(const QByteArray& jpeg);
    void forget();
    void onPieceStored(qint64 sent) override;
    void onThumbStored(const QJsonObject& file) override;
    void onFileStored() override;
    void onFailed() override;
    void giveUp() override;
    void onEnded();
    static void sendNext();
    void callNext();

    QString m_keptName {};
    QByteArray m_picture {};
    QJsonObject m_description {}; // as its message has it
    QSize m_size {};
    std::vector<Answer<>> m_next {}; // who wait for the end
};
