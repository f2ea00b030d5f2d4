// What a video call costs the app's thread, in the best quality: a frame of it beside one that shows another still
// picture of the same size.

#include "Measure.h"
#include "platform/Camera.h"
#include "platform/LiveVideo.h"
#include "platform/Picture.h"
#include "platform/Pixels.h"
#include "platform/Stage.h"
#include "platform/simulator/PlayedDevices.h"

#include <QGuiApplication>
#include <QThread>

#include <ctime>
#include <vector>

namespace {
constexpr QSize screen {1080, 1920};
constexpr Camera::Setting best {.size = {1920, 1080}, .framesPerSecond = 10};
constexpr int rounds = 31;
constexpr int frames = 240;
// 60 frames a second; 240 of them last about four seconds, in which a camera at 10 pictures a
// second would give about 40.
constexpr int frameMicroseconds = 16'667;
constexpr double mostTimes = 1.5;

// Other threads work on the pictures.
double threadMilliseconds()
{
    // Processor time of the calling thread alone, so the usleep() between the frames costs nothing
    // here.
    timespec time {};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
}

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(argc, argv);
    PlayedDevices::provide(true);
    const auto stage = make<Stage>(screen);

    const auto still = make<Picture>();
    stage->addChild(still);
    std::vector<std::shared_ptr<Pixels>> others;
    // Made beforehand, each in another colour, so that only the frame that shows a new picture is
    // timed.
    for (int i = 0; i < rounds; ++i)
        others.push_back(make<Pixels>(screen.width(), screen.height(), false, 0xFF205060 + i));
    std::vector<double> stills;
    for (const auto& picture : others) {
        still->setBitmap(picture);
        const double start = threadMilliseconds();
        stage->tick();
        stills.push_back(threadMilliseconds() - start);
    }
    still->removeFromParent();

    // As phones show it: turned upright.
    const auto camera = make<Camera>(best);
    const auto video = make<LiveVideo>(QSizeF(best.size));
    video->setRotation(90);
    // Turned by 90 degrees around its corner, the 1920 x 1080 video reaches from x = -1080 to 0;
    // moving it by 1080 brings it onto the screen.
    video->setX(screen.width());
    stage->addChild(video);
    video->show(camera->pictures());
    int pictures = 0;
    double used = 0;
    for (int i = 0; i < frames; ++i) {
        QThread::usleep(frameMicroseconds);
        const double start = threadMilliseconds();
        // Inside the timing, as the events that this thread handles during a call are part of its
        // cost.
        QCoreApplication::processEvents();
        stage->tick();
        used += threadMilliseconds() - start;
        // Counts the frames that painted something: a call that never showed a picture would look
        // cheap, and must fail below.
        pictures += !stage->painted().isEmpty();
    }
    return check("a frame of a call beside a still picture", used / frames, middle(stills), mostTimes) && pictures > 0
        ? 0
        : 1;
}
