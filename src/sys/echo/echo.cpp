/*
 * Turns each log call into one table row, prints it to stderr on debug builds and keeps it in
 * memory for the crash report, which reads the rows newest first.
 */
#include "sys/echo/echo.h"

#include "platform/Clock.h"
#include "platform/Device.h"
#include "sys/echo/EchoParser.h"

#include <QTextStream>
#include <deque>

namespace {
constexpr std::size_t mostLines = 200;

std::deque<QString>& lines()
{
    static auto* ring = new std::deque<QString>;
    return *ring;
}

// Only a null string is replaced; an empty one stays and leaves its column blank.
QString orElse(const QString& text, const char* otherwise)
{
    return text.isNull() ? QString::fromLatin1(otherwise) : text;
}
}

void echo(const QString& target, const QString& method, const QString& data, bool error)
{
    const QString line = QStringLiteral("| ") + Clock::localTime().toString(QStringLiteral("HH:mm:ss"))
        + QStringLiteral(" | ") + (error ? QStringLiteral("{color:red}ERR{color} | ") : QStringLiteral("LOG | "))
        + orElse(target, "UNKNOWN") + QStringLiteral(" | ") + orElse(method, "UNKNOWN") + QStringLiteral(" | ")
        + orElse(data, "null") + QStringLiteral(" |");
    if (Device::facts().debugBuild)
        QTextStream(stderr) << line << Qt::endl;
    EchoParser::add(line);
}

void EchoParser::add(const QString& line)
{
    lines().push_back(line);
    // One row in, at most one out: the 201st pushes out the first, so the size never passes 200.
    if (lines().size() > mostLines)
        lines().pop_front();
}

QString EchoParser::stock()
{
    QString text = QStringLiteral("\n|| time || stat || class || method || data ||\n");
    // Rows are stored oldest first, hence the reverse walk.
    for (auto line = lines().rbegin(); line != lines().rend(); ++line) {
        if (line != lines().rbegin())
            text += QLatin1Char('\n');
        text += *line;
    }
    return text + QLatin1Char('\n');
}

// With fewer than two rows there is no second newest, and size() - 2 would wrap around.
QString EchoParser::lastMessage() { return lines().size() < 2 ? QString() : lines()[lines().size() - 2]; }

void EchoParser::clearStock() { lines().clear(); }
