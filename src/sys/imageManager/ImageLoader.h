#pragma once

#include "sys/imageManager/ImageManager.h"

#include <deque>

// Fetches one picture: from the disk writer's queue, from the disk or from the network. Lives until it has answered
// all who wait, one a frame.
class ImageLoader : public Object {
public:
    // Called the moment the picture is there (null for a failure), before those who wait.
    using Ready = Callback<ImageLoader&, std::shared_ptr<ImageBitmapData>>;
    ImageLoader(const Ready& ready, bool saveToDisk)
        : m_ready(ready)
        , m_saveToDisk(saveToDisk)
    {
    }

    // False when only the disk was to be asked and has nothing; then nobody is answered.
    bool load(const QString& url, const ImageManager::Loaded& callback, bool fromLocalStoreOnly);
    void addCallback(const ImageManager::Loaded& callback);
    bool hasCallback(const ImageManager::Loaded& callback) const;
    void cancelLoad(const ImageManager::Loaded& callback);
    bool existCallbacks() const { return !m_callbacks.empty(); }
    // Nobody is answered.
    void stopLoading();

    // Without the picture's key.
    const QString& url() const { return m_url; }
    static QString plainUrl(const QString& url);
    bool isRunning() const { return m_isRunning; }

protected:
    void construct() override;

private:
    void onStoreClearing() { m_saveToDisk = false; }
    void endRun();
    bool takeFromSaver();
    bool takeFromDisk();
    void onPixelRecord(const QString& prefix, const QByteArray& record);
    void onEncipheredFile(const QByteArray& file);
    void onDamaged(qsizetype size);
    void download();
    void onProgress(qint64 loaded, qint64 total);
    void onDownloaded(const QByteArray& reply);
    void decipher(const QByteArray& file);
    void decode(const QByteArray& bytes);
    void finish(const std::shared_ptr<ImageBitmapData>& bitmap);
    void answerNext();

    Ready m_ready;
    bool m_saveToDisk;
    QString m_originUrl {};
    QString m_url {};
    QString m_cryptKey {};
    QString m_fileName {};
    bool m_isLocalOnly = false;
    bool m_isRunning = false;
    bool m_decrypted = false;
    quint64 m_request = 0;
    std::deque<ImageManager::Loaded> m_callbacks {};
    ImageUse m_result {}; // in use until all have it
    std::shared_ptr<Object> m_self {}; // while there is something to do
};
