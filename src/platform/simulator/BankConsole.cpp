/*
 * Sends a line to the bank's console through a named pipe and finds the reply in the bank's log.
 * order() remembers how long the log was, and answer() can then be called repeatedly until a reply
 * is there.
 */
#include "platform/simulator/BankConsole.h"

#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>

#include <fcntl.h>
#include <unistd.h>

namespace {
QString logOf(const QString& folder) { return folder + "/server.log"; }
}

// Goes up twice, from the file to its folder and on to the folder above: "/a/b/settings.ini" gives
// "/a".
BankConsole::BankConsole(const QString& settingsFile)
    : m_folder(QFileInfo(QFileInfo(settingsFile).absolutePath()).absolutePath())
{
}

bool BankConsole::order(const QString& line)
{
    // Measured before the order is written, or a quick reply could fall before the mark and be
    // missed.
    m_logSize = QFileInfo(logOf(m_folder)).size();
    // Opening a pipe at which nobody listens would wait for somebody.
    const int pipe = open(QFile::encodeName(m_folder + "/console").constData(), O_WRONLY | O_NONBLOCK);
    if (pipe < 0)
        return false;
    const QByteArray bytes = line.toUtf8() + '\n';
    const bool written = write(pipe, bytes.constData(), size_t(bytes.size())) == bytes.size();
    close(pipe);
    return written;
}

std::optional<QString> BankConsole::answer() const
{
    QFile log(logOf(m_folder));
    if (!log.open(QIODevice::ReadOnly) || !log.seek(m_logSize))
        return {};
    // What the bank notes down by itself begins with the time.
    static const QRegularExpression note(QStringLiteral(R"(^\d\d:\d\d:\d\d\.)"));
    // A line without its line break is still being written. It is left alone, and the next call
    // reads again from the same mark.
    for (QByteArray line = log.readLine(); line.endsWith('\n'); line = log.readLine())
        if (const QString text = QString::fromUtf8(line).trimmed(); !note.match(text).hasMatch())
            return text;
    return {};
}
