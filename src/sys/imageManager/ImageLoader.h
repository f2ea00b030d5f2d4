#pragma once

#include "platform/Callback.h"

#include <QByteArray>
#include <QSize>
#include <QString>

#include <atomic>

class ImageBitmapData;
class Pixels;

// Fetches one picture once: from the disk writer's queue, from the disk or from the network.
class ImageLoader : public Object {
public:
    struct Wanted {
        QString url {}; // may end in the picture's key
        bool saveToDisk = true;
        bool isLocalOnly = false;
        bool isWhole = false; // of a chat; others come no larger than what is kept of them
        // Its own, if known: while the picture is on its way to the server, that may answer with the small one.
        QSize size {};
    };
    enum class Outcome {
        Picture,
        Preview, // only the small one; nothing keeps it
        Failed, // may come another time
        Refused, // by the server
        Broken, // it is no picture, and never will be
    };
    using Ready = Callback<Outcome, std::shared_ptr<ImageBitmapData>>;

    ImageLoader(const Wanted& wanted, const Ready& ready);

    // May answer at once. False when only the disk was to be asked and has nothing; then no answer comes.
    bool load();
    void stop(); // without an answer

    // Without the picture's key.
    static QString plainUrl(const QString& url);

protected:
    void construct() override;

private:
    void onStoreClearing() { m_wanted.saveToDisk = false; }
    bool takeFromSaver();
    bool takeFromDisk();
    QString pathOf(const QString& prefix) const;
    void onPixelRecord(const QString& prefix, const QByteArray& record);
    void onEncipheredFile(const QByteArray& file);
    void onDamaged(qsizetype size);
    void download();
    void onProgress(qint64 loaded, qint64 total);
    void onDownloaded(const QByteArray& reply);
    void decipher(const QByteArray& file);
    void decode(const QByteArray& bytes);
    void onDecoded(const std::shared_ptr<Pixels>& pixels, const QByteArray& bytes);
    bool isPreview(const Pixels& picture) const;
    void onNoPicture(const QByteArray& bytes);
    void onUnreadable(bool wasCutOff);
    void save(const std::shared_ptr<ImageBitmapData>& bitmap);
    void finish(Outcome outcome, const std::shared_ptr<ImageBitmapData>& bitmap = nullptr);

    Wanted m_wanted;
    Ready m_ready;
    QString m_url;
    QString m_cryptKey;
    QString m_fileName;
    std::shared_ptr<std::atomic<bool>> m_isOver = std::make_shared<std::atomic<bool>>(false); // the decoder looks, too
    QByteArray m_enciphered {}; // as it came, and is kept
    bool m_isFromDisk = false;
    bool m_isTooLarge = false;
    quint64 m_request = 0;
};
