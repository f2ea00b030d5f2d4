#include "sys/softKeyboard/Keyboard.h"

#include "Config.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "sys/echo/echo.h"
#include "sys/softKeyboard/SoftKeyboard.h"
#include "utils/Loop.h"

constinit Signal<Keyboard::Step> Keyboard::S_SOFTKEYBOARD {"Keyboard.S_SOFTKEYBOARD"};
constinit Signal<> Keyboard::S_HEIGHT {"Keyboard.S_HEIGHT"};
constinit Signal<> Keyboard::S_NEXT_FIELD {"Keyboard.S_NEXT_FIELD"};

namespace {
using Kind = Keyboard::Kind;
using Step = Keyboard::Step;

// Less is no keyboard, but a strip for a real one.
constexpr int leastAndroidHeight = 200;

struct KeyboardNow {
    Kind kind = Kind::None;
    Step step = Step::Closed;
    int height = 0;
};

struct KeyboardWatch {
    KeyboardNow now {};
    bool takesRoom = true; // while it closes
    // The phone's own, also while the keypad comes or goes beside it.
    Step phone = Step::Closed;
    std::weak_ptr<TextField> field {};
    int framesToGo = 0;
    std::array<int, 2> phoneHeights {-1, -1}; // upright, and on the phone's side
};

KeyboardWatch& watch()
{
    static auto* one = new KeyboardWatch;
    return *one;
}

int& phoneHeightNow()
{
    const bool isLying = Stage::current() && Stage::current()->orientation().startsWith(QLatin1String("rotated"));
    return watch().phoneHeights[isLying];
}

bool isComing(Step step) { return step == Step::Opening || step == Step::Open; }

std::shared_ptr<TextField> fieldForPhone()
{
    const auto field = Stage::current() && !Config::PLATFORM_WINDOWS() ? Stage::current()->focus() : nullptr;
    return field && field->takesKeyboard() ? field : nullptr;
}

int heightOnPhone()
{
    const int height = Stage::current() ? Stage::current()->keyboardHeight() : 0;
    return Config::PLATFORM_ANDROID() && height <= leastAndroidHeight ? 0 : height;
}

int framesToClose() { return Config::PLATFORM_ANDROID() ? 10 : 1; }

void beginToClose()
{
    watch().phone = Step::Closing;
    watch().framesToGo = framesToClose();
}

void endClosing()
{
    watch().phone = Step::Closed;
    // The user has sent it away: his next tap into the field is to bring it back.
    if (fieldForPhone())
        Stage::current()->setFocus(nullptr);
}

void followPhone()
{
    KeyboardWatch& seen = watch();
    const auto field = fieldForPhone();
    const bool isNewField = field && field != seen.field.lock();
    const int height = heightOnPhone();
    seen.field = field;
    if (height > 0)
        phoneHeightNow() = height;
    if (field && height > 0)
        seen.phone = Step::Open;
    else if (isNewField)
        seen.phone = Step::Opening;
    else if (seen.phone == Step::Open || (seen.phone == Step::Opening && !field))
        beginToClose();
    // What is tapped beside the field must not move away before the finger has left.
    else if (seen.phone == Step::Closing && --seen.framesToGo <= 0 && height == 0 && !Stage::current()->pointerIsDown())
        endClosing();
}

// An iPhone tells the height late, but it is always the same.
int heightOfPhones()
{
    const KeyboardWatch& seen = watch();
    if (seen.phone == Step::Closing)
        return seen.now.height;
    const int height = heightOnPhone();
    return height == 0 && seen.phone == Step::Opening && Config::PLATFORM_APPLE() ? std::max(0, phoneHeightNow())
                                                                                  : height;
}

KeyboardNow look()
{
    const auto keypad = SoftKeyboard::getInstance();
    const Step phone = watch().phone;
    if (keypad && !isComing(phone))
        return {Kind::Keypad, keypad->step(), keypad->visibleHeight()};
    if (phone == Step::Closed)
        return {};
    // The keypad may still be sliding out.
    return {Kind::Phone, phone, std::max(heightOfPhones(), keypad ? keypad->visibleHeight() : 0)};
}

void tellChanges()
{
    KeyboardWatch& seen = watch();
    const KeyboardNow before = seen.now;
    KeyboardNow now = look();
    seen.takesRoom = seen.takesRoom || now.step != Step::Closing;
    if (!seen.takesRoom)
        now.height = 0;
    seen.now = now;
    if (now.height != before.height)
        Keyboard::S_HEIGHT.invoke();
    if (now.kind == before.kind && now.step == before.step)
        return;
    echo(QStringLiteral("Keyboard"), QStringLiteral("onSoftKeyboard"), QString::number(int(now.step)));
    Keyboard::S_SOFTKEYBOARD.invoke(now.step);
}

// At each frame, since the phone tells neither of a keyboard that its user closes, nor always in the right order.
void follow()
{
    const auto before = watch().phone == Step::Open ? watch().field.lock() : nullptr;
    followPhone();
    if (isComing(watch().phone))
        SoftKeyboard::closeKeyboard();
    tellChanges();
    const auto field = watch().field.lock();
    if (before && field && field != before)
        Keyboard::S_NEXT_FIELD.invoke();
}

}

void Keyboard::init() { Loop::add(&follow); }

Keyboard::Kind Keyboard::kind() { return watch().now.kind; }

Keyboard::Step Keyboard::step() { return watch().now.step; }

bool Keyboard::isOpen() { return isComing(step()); }

int Keyboard::height() { return watch().now.height; }

int Keyboard::phoneHeight() { return phoneHeightNow(); }

bool Keyboard::close()
{
    if (!isOpen())
        return false;
    SoftKeyboard::closeKeyboard();
    if (isComing(watch().phone))
        beginToClose();
    tellChanges();
    if (fieldForPhone())
        Stage::current()->setFocus(nullptr);
    return true;
}

void Keyboard::closeAtOnce()
{
    watch().takesRoom = false;
    watch().now.height = 0;
    close();
}
