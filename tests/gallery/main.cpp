// Shows the widgets without the app around them.
//
//     gallery [--page NAME] [--shot FILE [--after SECONDS]] [--platform NAME] [--dpi N] [--size WxH] ...
//
// Further options are those of the simulator; scripts can be driven as in the app.

#include "Gallery.h"
#include "MobileGui.h"
#include "platform/Clock.h"
#include "platform/Stage.h"
#include "platform/simulator/Simulator.h"
#include "utils/Loop.h"
#include "utils/RenderUtils.h"

#include <QTextStream>

#include <cstring>

namespace {
// Takes an option of the gallery's own out of the command line.
QString take(int& argc, char** argv, const char* option)
{
    for (int i = 1; i + 1 < argc; ++i) {
        if (std::strcmp(argv[i], option) != 0)
            continue;
        const QString value = QString::fromLocal8Bit(argv[i + 1]);
        std::copy(argv + i + 2, argv + argc, argv + i);
        argc -= 2;
        return value;
    }
    return {};
}

const GalleryPage* pageNamed(const QString& name)
{
    for (const GalleryPage* page : GalleryPage::all())
        if (name == QLatin1String(page->name))
            return page;
    return nullptr;
}

int shoot(Stage& stage, const QString& file, double seconds)
{
    constexpr int frame = 20;
    for (int i = 0; i <= seconds * 1000 / frame; ++i) {
        Clock::advance(frame);
        stage.tick();
    }
    return stage.image().save(file) ? 0 : 1;
}
}

int main(int argc, char** argv)
{
    const QString name = take(argc, argv, "--page");
    const QString shot = take(argc, argv, "--shot");
    const QString after = take(argc, argv, "--after");
    const GalleryPage* page = pageNamed(name);
    if (!page) {
        QTextStream out(stderr);
        out << "pages:";
        for (const GalleryPage* one : GalleryPage::all())
            out << ' ' << one->name;
        out << Qt::endl;
        return 2;
    }
    if (!shot.isEmpty()) {
        qputenv("QT_QPA_PLATFORM", "offscreen");
        Clock::setManual(1700000000000); // two pictures of one page are the same
    }

    Simulator simulator(argc, argv);
    Stage& stage = simulator.stage();
    Loop::init(&stage);
    RenderUtils::stageRef = &stage;
    MobileGui::stage = &stage;
    const auto board = make<GalleryBoard>(int(stage.width()));
    stage.addChild(board);
    page->fill(*board);
    return shot.isEmpty() ? simulator.run() : shoot(stage, shot, after.isEmpty() ? 1 : after.toDouble());
}
