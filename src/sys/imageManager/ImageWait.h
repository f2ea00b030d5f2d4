#pragma once

#include "sys/auth/SessionEnd.h"
#include "sys/imageManager/ImageLoader.h"
#include "sys/imageManager/ImageManager.h"

#include <deque>

// Those who wait for one picture, until it is there. What fails is loaded again after 3, 10 and 20 seconds, then ever
// more rarely, and with each new connection. They hear of the first failure, of a preview and of the end, one a frame.
class ImageWait : public Object {
public:
    // Called the moment the picture is there, before those who wait.
    using Ready = Callback<ImageWait&, std::shared_ptr<ImageBitmapData>>;
    ImageWait(const ImageLoader::Wanted& wanted, const Ready& ready)
        : m_wanted(wanted)
        , m_url(ImageLoader::plainUrl(wanted.url))
        , m_ready(ready)
    {
    }

    // False when only the disk was to be asked and has nothing; then nobody is answered.
    bool start(const ImageManager::Loaded& callback);
    // Who comes later does not wait for the next try.
    void join(const ImageManager::Loaded& callback);
    void leave(const ImageManager::Loaded& callback);
    bool has(const ImageManager::Loaded& callback) const;
    // Nobody is answered.
    void stop();

    // No refusal is the end: the picture may still be on its way to the server.
    void ignoreRefusals() { m_ignoresRefusals = true; }

    const QString& url() const { return m_url; } // without the picture's key
    bool isLoading() const { return m_loader != nullptr; }
    bool isOver() const { return m_isOver; } // what there is to tell is known

private:
    bool load();
    void loadAgain();
    void onConnected();
    void beginAnew();
    void onLoaded(ImageLoader::Outcome outcome, const std::shared_ptr<ImageBitmapData>& bitmap);
    void waitForNextTry();
    void endWaiting();
    void answerNext();
    bool isWanted() const;

    ImageLoader::Wanted m_wanted;
    QString m_url;
    Ready m_ready;
    bool m_ignoresRefusals = false;
    int m_session = SessionEnd::count();
    std::shared_ptr<ImageLoader> m_loader {};
    std::size_t m_failures = 0; // since it began anew
    bool m_isOver = false;
    bool m_hasPreview = false;
    std::deque<ImageManager::Loaded> m_toAnswer {};
    std::deque<ImageManager::Loaded> m_answered {}; // who know that it is late
    ImageUse m_result {}; // in use until all have it
    std::shared_ptr<Object> m_self {}; // while somebody waits
};
