/*
 * Turns the command line into SimulatorOptions by means of one table, from which the usage text is
 * made as well. parse() looks up each argument, lets the row's function store the value and check
 * it, and stops at the first problem. It neither prints nor exits; the caller has to look at
 * problem and help.
 */
#include "platform/simulator/SimulatorOptions.h"

#include <QFileInfo>

#include <algorithm>

namespace {
// A row with a null value is a switch: it uses up no further argument, and its function gets an
// empty string.
struct Option {
    const char* name;
    const char* value;
    const char* help;
    // An empty answer takes the value, any other says what is wrong with it.
    QString (*take)(SimulatorOptions& options, const QString& value);
};

QString missing(const QString& file)
{
    return QFileInfo(file).isFile() ? QString() : QStringLiteral("there is no file \"%1\"").arg(file);
}

// A new option needs only a row here. Its function has to return an empty string on success, since
// any other text ends the parsing.
constexpr Option table[] = {
    {"--settings", "FILE", "the deployment: a JSON object with endpoints, accounts and keys; a later one adds to it",
        [](SimulatorOptions& options, const QString& value) {
            // Files are appended in the order given, while the other options keep only their last
            // value.
            options.settings += value;
            return missing(value);
        }},
    {"--storage", "DIR", "where the app keeps its data",
        [](SimulatorOptions& options, const QString& value) {
            options.storage = value;
            return QString();
        }},
    {"--platform", "NAME", "the phone to play: android, ios or desktop",
        [](SimulatorOptions& options, const QString& value) {
            options.pose.platform = value;
            return Pose::isKnown(value) ? QString() : QStringLiteral("unknown platform \"%1\"").arg(value);
        }},
    {"--size", "WxH", "its screen in pixels",
        [](SimulatorOptions& options, const QString& value) {
            options.pose.size = Pose::parseSize(value);
            return options.pose.size.isEmpty() ? QStringLiteral("\"%1\" is no size").arg(value) : QString();
        }},
    {"--dpi", "N", "its dots per inch",
        [](SimulatorOptions& options, const QString& value) {
            options.pose.density = value.toDouble();
            return options.pose.density > 0 ? QString() : QStringLiteral("\"%1\" is no density").arg(value);
        }},
    {"--no-fingerprint", nullptr, "an iPhone without a reader",
        [](SimulatorOptions& options, const QString&) {
            options.pose.hasFingerprintReader = false;
            return QString();
        }},
    {"--headless", nullptr, "run without a window",
        [](SimulatorOptions& options, const QString&) {
            options.headless = true;
            return QString();
        }},
    {"--drive", "FILE", "a script of taps, texts, waits and pictures",
        [](SimulatorOptions& options, const QString& value) {
            options.drive = value;
            return missing(value);
        }},
    {"--help", nullptr, "show this",
        [](SimulatorOptions& options, const QString&) {
            options.help = true;
            return QString();
        }},
};
}

SimulatorOptions SimulatorOptions::parse(const QStringList& arguments)
{
    SimulatorOptions options;
    for (auto argument = arguments.begin(); argument != arguments.end(); ++argument) {
        const auto option = std::find_if(std::begin(table), std::end(table),
            [&argument](const Option& row) { return *argument == QLatin1String(row.name); });
        // The third test also steps on to the value, so the loop's own step then passes it: for
        // "--dpi 320" the function gets "320". A value is taken as it stands, even if it looks
        // like an option: "--drive --headless" names a file.
        if (option == std::end(table))
            options.problem = QStringLiteral("unknown option \"%1\"").arg(*argument);
        else if (!option->value)
            options.problem = option->take(options, {});
        else if (++argument == arguments.end())
            options.problem = QStringLiteral("%1 needs a value").arg(QLatin1String(option->name));
        else
            options.problem = option->take(options, *argument);
        // Needed for more than the message: after a missing value the iterator is at the end and
        // must not be stepped further.
        if (!options.problem.isEmpty())
            break;
    }
    return options;
}

QString SimulatorOptions::usage()
{
    QString text = QStringLiteral("Options:\n");
    for (const Option& option : table) {
        // A switch has a null value, which QLatin1String turns into an empty text.
        const QString name = QStringLiteral("%1 %2").arg(QLatin1String(option.name), QLatin1String(option.value));
        // The negative width pads on the right: "--settings FILE" has 15 characters and gets 3
        // spaces. Longer names are not cut, but would push their help out of line.
        text += QStringLiteral("  %1 %2\n").arg(name, -18).arg(QLatin1String(option.help));
    }
    return text;
}
