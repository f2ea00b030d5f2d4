#include "platform/media/MediaThread.h"

#include "platform/Application.h"

#include <QCoreApplication>
#include <QThread>

#include <vector>

namespace {
QObject& appEvents()
{
    static auto* events = new QObject;
    return *events;
}

std::vector<MediaThread*>& running()
{
    static auto* threads = new std::vector<MediaThread*>;
    return *threads;
}
}

MediaThread::MediaThread(const char* name)
    : m_thread(std::make_unique<QThread>())
    , m_events(new QObject)
{
    // Libraries are cleaned up when the process ends.
    if (running().empty())
        qAddPostRoutine([] {
            for (MediaThread* thread : running())
                thread->end();
        });
    appEvents();
    // The usual one on some systems decodes nothing without further packages.
    if (!qEnvironmentVariableIsSet("QT_MEDIA_BACKEND"))
        qputenv("QT_MEDIA_BACKEND", "ffmpeg");
    m_thread->setObjectName(QLatin1String(name));
    m_events->moveToThread(m_thread.get());
    m_thread->start();
    running().push_back(this);
}

MediaThread& MediaThread::sound()
{
    static auto* thread = new MediaThread("sound");
    return *thread;
}

MediaThread& MediaThread::pictures()
{
    static auto* thread = new MediaThread("pictures");
    return *thread;
}

bool MediaThread::isCurrent() const { return QThread::currentThread() == m_thread.get(); }

void MediaThread::end()
{
    // Behind all orders. If the last of them ended the thread, it could be gone before that order was handed over.
    QMetaObject::invokeMethod(
        m_events, [] {}, Qt::BlockingQueuedConnection);
    m_thread->quit();
    m_thread->wait();
}

void MediaThread::run(std::function<void()> work)
{
    QMetaObject::invokeMethod(m_events, std::move(work), Qt::QueuedConnection);
}

void MediaThread::tellApp(std::function<void()> work)
{
    QMetaObject::invokeMethod(
        &appEvents(), [work = std::move(work)] { Application::guarded(work); }, Qt::QueuedConnection);
}
