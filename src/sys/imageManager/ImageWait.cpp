/*
 * Keeps loading one picture for a queue of callbacks until it is there, broken or refused for
 * good. load() starts a try, onLoaded() stores its result and starts answerNext(), which serves
 * one callback a frame. While the end is open, whoever was answered moves to m_answered and comes
 * back into the queue for the first preview and for the end. The object holds itself through
 * m_self from start() to stop().
 */
#include "sys/imageManager/ImageWait.h"

#include "platform/Delayed.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/signals/follow.h"
#include "sys/ws/WS.h"

#include <algorithm>

namespace {
constexpr double retryAfter[] = {3, 10, 20, 30, 30, 60, 120}; // seconds; the last one again and again
}

bool ImageWait::start(const ImageManager::Loaded& callback)
{
    m_self = shared(this);
    m_toAnswer.push_back(callback);
    if (load())
        return true;
    stop();
    return false;
}

void ImageWait::join(const ImageManager::Loaded& callback)
{
    if (!has(callback))
        m_toAnswer.push_back(callback);
    if (!isLoading())
        beginAnew();
}

void ImageWait::leave(const ImageManager::Loaded& callback)
{
    std::erase(m_toAnswer, callback);
    std::erase(m_answered, callback);
    if (!isWanted())
        stop();
}

bool ImageWait::has(const ImageManager::Loaded& callback) const
{
    return std::ranges::find(m_toAnswer, callback) != m_toAnswer.end()
        || std::ranges::find(m_answered, callback) != m_answered.end();
}

bool ImageWait::isWanted() const
{
    return std::ranges::any_of(m_toAnswer, &ImageManager::Loaded::alive)
        || std::ranges::any_of(m_answered, &ImageManager::Loaded::alive);
}

void ImageWait::stop()
{
    // Every road to the end comes through here. m_self goes last, since it may be the last
    // reference to this object.
    m_isOver = true;
    endWaiting();
    Delayed::cancel(bind<&ImageWait::answerNext>(this));
    if (const auto loader = std::exchange(m_loader, nullptr))
        loader->stop();
    m_toAnswer.clear();
    m_answered.clear();
    m_result.release();
    m_self.reset();
}

// --- One try after the other ---

bool ImageWait::load()
{
    endWaiting();
    const auto loader = make<ImageLoader>(m_wanted, bind<&ImageWait::onLoaded>(this));
    // Set before load(), which may call onLoaded() at once and clear it again; the local pointer
    // keeps the loader alive through that call.
    m_loader = loader;
    return loader->load(); // it may have answered by then
}

void ImageWait::loadAgain()
{
    // An address may hold the key of its session.
    if (isWanted() && m_session == SessionEnd::count())
        load();
    else
        stop();
}

void ImageWait::onLoaded(ImageLoader::Outcome outcome, const std::shared_ptr<ImageBitmapData>& bitmap)
{
    using Outcome = ImageLoader::Outcome;
    m_loader = nullptr;
    m_isOver = outcome == Outcome::Picture || outcome == Outcome::Broken
        || (outcome == Outcome::Refused && !m_ignoresRefusals);
    if (outcome == Outcome::Picture)
        m_ready(*this, bitmap);
    // News for those already answered: the end, or the first bitmap before it. After a failure
    // told to A and B, a preview puts both in front again; a second preview doesn't.
    if (m_isOver || (bitmap && !std::exchange(m_hasPreview, true))) {
        const auto patient = std::exchange(m_answered, {});
        m_toAnswer.insert(m_toAnswer.begin(), patient.begin(), patient.end());
    }
    m_result = ImageUse(bitmap);
    if (!m_isOver)
        waitForNextTry();
    Delayed::cancel(bind<&ImageWait::answerNext>(this));
    Delayed::frames(1, bind<&ImageWait::answerNext>(this));
}

void ImageWait::waitForNextTry()
{
    // The first failure gives index 0, so 3 seconds; the seventh and all later ones stay at index
    // 6, so 120.
    const std::size_t next = std::min(m_failures++, std::size(retryAfter) - 1);
    Delayed::seconds(retryAfter[next], bind<&ImageWait::loadAgain>(this));
    NetworkManager::S_CONNECTION_CHANGED.add(bind<&ImageWait::onConnected>(this));
    WS::S_CONNECTED.add(bind<&ImageWait::onConnected>(this)); // the server may have been away while the network stood
}

void ImageWait::endWaiting()
{
    // The timer and both signals go together, otherwise a reconnect and the timer would each start
    // a load.
    Delayed::cancel(bind<&ImageWait::loadAgain>(this));
    NetworkManager::S_CONNECTION_CHANGED.remove(bind<&ImageWait::onConnected>(this));
    WS::S_CONNECTED.remove(bind<&ImageWait::onConnected>(this));
}

void ImageWait::onConnected()
{
    if (NetworkManager::isConnected())
        beginAnew();
}

void ImageWait::beginAnew()
{
    m_failures = 0;
    loadAgain();
}

// --- Answers ---

void ImageWait::answerNext()
{
    while (!m_toAnswer.empty() && !m_toAnswer.front())
        m_toAnswer.pop_front();
    if (m_toAnswer.empty()) {
        m_result.release();
        if (m_isOver || !isWanted())
            stop();
        return;
    }
    // Taken out of the queue before the call, since the callback may join or leave and so change
    // both lists.
    const ImageManager::Loaded callback = std::move(m_toAnswer.front());
    m_toAnswer.pop_front();
    if (!m_isOver)
        m_answered.push_back(callback);
    // Planned before the call: a callback that leaves as the last one runs stop(), which then
    // cancels this turn too.
    Delayed::frames(1, bind<&ImageWait::answerNext>(this));
    // Each callback gets a use of its own, so it may keep or release the picture without touching
    // m_result.
    ImageUse use = m_result ? ImageUse(m_result.bitmap()) : ImageUse();
    callback(m_wanted.url, use, m_isOver && use);
}
