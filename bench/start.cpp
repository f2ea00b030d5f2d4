// From the start to the first painted frame, and on to the login screen: processor time and memory of the app beside
// those of a bare window.

#include <QGuiApplication>
#include <QProcess>
#include <QRasterWindow>
#include <QTemporaryDir>
#include <QTemporaryFile>
#include <QTimer>

#include <sys/resource.h>

#include <cstdio>

namespace {
constexpr int rounds = 7;
constexpr double mostTimes = 5;
constexpr double mostMegabytes = 80;

int showBareWindow(int argc, char** argv)
{
    const QGuiApplication application(argc, argv);
    QRasterWindow window;
    window.resize(1080, 1920);
    window.show();
    QTimer::singleShot(100, &QGuiApplication::quit);
    return QGuiApplication::exec();
}

double processorTime()
{
    rusage used {};
    getrusage(RUSAGE_CHILDREN, &used);
    return double(used.ru_utime.tv_sec + used.ru_stime.tv_sec) * 1e3
        + double(used.ru_utime.tv_usec + used.ru_stime.tv_usec) / 1e3;
}

double megabytes()
{
    rusage used {};
    getrusage(RUSAGE_CHILDREN, &used);
    return double(used.ru_maxrss) / 1024; // the largest child's
}

// Of the cheapest run: what else the machine does must not count.
double milliseconds(const QString& program, const QStringList& arguments)
{
    double best = 1e9;
    for (int i = 0; i < rounds; ++i) {
        const double before = processorTime();
        QProcess::execute(program, arguments);
        best = std::min(best, processorTime() - before);
    }
    return best;
}

// The app, driven by the script until it quits.
double untilDriven(const char* lines)
{
    const QTemporaryDir storage;
    QTemporaryFile script;
    if (!script.open())
        return 0;
    script.write(lines);
    script.flush();
    return milliseconds(QStringLiteral(APP_PROGRAM),
        {"--headless", "--storage", storage.path(), "--size", "1080x1920", "--dpi", "420", "--drive",
            script.fileName()});
}
}

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    if (argc > 1)
        return showBareWindow(argc, argv);

    const double bare = milliseconds(QString::fromLocal8Bit(argv[0]), {QStringLiteral("bare")});
    const double bareMemory = megabytes();
    const double frame = untilDriven("quit\n");
    const double memory = megabytes();
    const double login = untilDriven("wait \"Select your country code\" 10\nquit\n");

    std::printf("to the first frame: %.0f ms of processor time, a bare window %.0f ms: %.1f times, %.0f allowed\n"
                "memory: %.0f MB, a bare window %.0f MB, %.0f allowed\n"
                "to the login screen: %.0f ms and %.0f MB\n",
        frame, bare, frame / bare, mostTimes, memory, bareMemory, mostMegabytes, login, megabytes());
    return frame <= mostTimes * bare && memory <= mostMegabytes ? 0 : 1;
}
