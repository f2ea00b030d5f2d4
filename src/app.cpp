#include "platform/Picture.h"
#include "platform/Pixels.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/simulator/Simulator.h"
#include "utils/Loop.h"

#include <cmath>

namespace {
// Shows that drawing, texts and frames work.
class TestPicture : public Sprite {
protected:
    void construct() override
    {
        graphics().beginFill(0xCD3F43);
        graphics().drawRoundRect(40, 40, 200, 120, 60);
        graphics().endFill();

        const auto pixels = make<Pixels>(64, 64, true, 0xFF1E88E5);
        pixels->fill({16, 16, 32, 32}, 0x80FFFFFF);
        m_picture = make<Picture>(pixels);
        addChild(m_picture);

        const auto text = make<TextField>();
        text->setFormat({.size = 32, .colour = 0x333333});
        text->setAutoSize(AutoSize::Left);
        text->setText(QStringLiteral("Hello, Привет 🙂"));
        text->setPosition(40, 320);
        addChild(text);
        Loop::add(bind<&TestPicture::onFrame>(this));
    }

private:
    void onFrame()
    {
        m_angle += 0.05;
        m_picture->setPosition(200 + 100 * std::cos(m_angle), 220 + 20 * std::sin(m_angle));
    }

    std::shared_ptr<Picture> m_picture {};
    double m_angle = 0;
};
}

int main(int argc, char** argv)
{
    Simulator simulator(argc, argv);
    Loop::init(&simulator.stage());
    simulator.stage().addChild(make<TestPicture>());
    return simulator.run();
}
