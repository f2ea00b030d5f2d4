/*
 * Runs a separate program and talks with it through its pipes: orders go out as lines of JSON and
 * events come in the same way. A picture event is followed by raw pixel bytes, so read() takes
 * lines while m_arriving is empty and bytes while it is not. take() sets that rectangle,
 * readPicture() fills it and empties it again. stop() lets go of the process without waiting for
 * it.
 */
#include "platform/WebProgram.h"

#include "platform/Application.h"
#include "platform/Delayed.h"
#include "platform/Pixels.h"
#include "platform/Settings.h"
#include "utils/Json.h"

#include <QCoreApplication>
#include <QImage>
#include <QProcess>
#include <QTimer>

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace {
constexpr int timeToEnd = 2000; // milliseconds

QString programFile()
{
    const QString beside = QCoreApplication::applicationDirPath() + "/webpage";
    return Settings::text("WEB_PROGRAM", beside.toUtf8().constData());
}

// The heap would keep the room of a page's pictures.
void returnMemory()
{
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}

QStringList programArguments()
{
    const QString authorities = Settings::text("CA_FILE");
    return authorities.isEmpty() ? QStringList() : QStringList {"--trust", authorities};
}
}

WebProgram::~WebProgram() { stop(); }

void WebProgram::start()
{
    m_process = new QProcess;
    // What the engine notes down may hold addresses with keys.
    m_process->setStandardErrorFile(QProcess::nullDevice());
    QObject::connect(m_process, &QProcess::readyReadStandardOutput, [this] { read(); });
    const auto hasEnded = [this] { Application::guarded([this] { onEnded(); }); };
    QObject::connect(m_process, &QProcess::finished, hasEnded);
    // QProcess sends no finished signal for a program that could not be started, so that case is
    // reported from here.
    QObject::connect(m_process, &QProcess::errorOccurred, [hasEnded](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart)
            QTimer::singleShot(0, hasEnded);
    });
    m_process->start(programFile(), programArguments());
}

void WebProgram::stop()
{
    m_picture.reset();
    if (!m_process)
        return;
    // With the member null, order() does nothing and the loop in read() ends, even when a callback
    // of that loop called stop().
    QProcess* process = std::exchange(m_process, nullptr);
    // The connections hold a bare pointer to this object, so they are cut before the process is
    // left to itself.
    process->disconnect();
    // It ends once nobody talks to it, and is not waited for.
    QObject::connect(process, &QProcess::finished, process, &QObject::deleteLater);
    process->closeWriteChannel();
    // The process is the receiver, so the timer does nothing if it has been deleted by then.
    QTimer::singleShot(timeToEnd, process, &QProcess::kill);
    Delayed::answer(2, &returnMemory);
}

void WebProgram::order(const QJsonObject& order)
{
    if (m_process)
        m_process->write(Json::write(order).toUtf8() + '\n');
}

void WebProgram::read()
{
    // A callback may let go of this object or stop the program. This keeps the object alive for
    // the loop, which looks at m_process again each round.
    const auto self = shared(this);
    while (m_process) {
        if (!m_arriving.isEmpty()) {
            // When bytes are missing, m_arriving and m_arrived stay as they are, and the next call
            // goes on from there.
            if (!readPicture())
                return;
            Application::guarded([this] { onPicture(); });
        } else if (m_process->canReadLine()) {
            take(Json::parse(QString::fromUtf8(m_process->readLine())).toObject());
        } else {
            return;
        }
    }
}

void WebProgram::take(const QJsonObject& event)
{
    if (event["event"] != QLatin1String("picture")) {
        Application::guarded([&] { onEvent(event); });
        return;
    }
    const auto number = [&event](const char* name) { return event[QLatin1String(name)].toInt(); };
    const QSize size(number("fullWidth"), number("fullHeight"));
    // The picture is kept while its size stays the same, so an update of one part leaves the rest
    // as it was.
    if (!m_picture || m_picture->rect().size() != size)
        m_picture = make<Pixels>(size.width(), size.height(), false, 0xFFFFFF);
    // Clipped, as readPicture() writes straight into the picture's rows. If nothing is left,
    // read() goes on with lines.
    m_arriving = QRect(number("x"), number("y"), number("width"), number("height")) & m_picture->rect();
    m_arrived = 0;
}

bool WebProgram::readPicture()
{
    QImage& image = m_picture->edit();
    const qint64 rowSize = m_arriving.width() * qint64(sizeof(Argb));
    // Each read ends at the end of a row at the latest, since the part may be narrower than the
    // picture. With rows of 400 bytes and 1000 arrived, it goes on in the third row at byte 200
    // and asks for 200 more.
    while (m_arrived < rowSize * m_arriving.height()) {
        const int y = m_arriving.y() + int(m_arrived / rowSize);
        const qint64 x = m_arrived % rowSize;
        char* to = reinterpret_cast<char*>(image.scanLine(y)) + m_arriving.x() * qint64(sizeof(Argb)) + x;
        const qint64 count = m_process->read(to, rowSize - x);
        if (count <= 0)
            return false;
        m_arrived += count;
    }
    m_arriving = {};
    return true;
}
