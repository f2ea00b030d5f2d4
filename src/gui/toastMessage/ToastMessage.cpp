/*
 * Shows one text at a time as a picture on the stage, fades it in, holds it and fades it out.
 * setStage() must come first: without a living stage display() does nothing, and the stage's width
 * decides how the text wraps. Both the end of the fade and the next text go through
 * removeMessage(), which leaves the shared state empty.
 */
#include "sys/toastMessage/ToastMessage.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/echo/echo.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/theme/AppTheme.h"
#include "utils/FastUtils.h"

#include <cmath>

namespace {
constexpr double fadeTime = 0.5;
constexpr double showTime = 3.5;
constexpr Rgb boxColour = 0x333333;
constexpr int longestText = 2000; // more does not fit into the box

struct State {
    // Weak, so that a message does not keep the stage alive; once the stage is gone, display() and
    // onPopup() do nothing.
    std::weak_ptr<Stage> stage {};
    int viewWidth = 0;
    std::shared_ptr<Picture> message {};
};

State& state()
{
    // Allocated once and not freed, so it stays valid while static objects are destroyed at exit.
    static auto* now = new State;
    return *now;
}

void log(const char* method, const char* data)
{
    echo(QStringLiteral("ToastMessage"), QString::fromLatin1(method), QString::fromLatin1(data));
}

void onResize()
{
    log("onResize", "START");
    if (const auto stage = state().stage.lock())
        ToastMessage::setSize(int(stage->width()), int(stage->height()));
    log("onResize", "END");
}

std::shared_ptr<ImageBitmapData> createImage(const QString& text)
{
    const auto field = make<TextField>();
    field->setMultiline(true);
    field->setWordWrap(true);
    field->setFormat(
        {.font = Config::defaultFontName, .size = 0.28 * Config::FINGER_SIZE(), .colour = AppTheme::WHITE});
    field->setWidth(state().viewWidth - Config::fingers(1));
    field->setText(text.left(longestText));
    // The text is wrapped at the widest width first, then the field shrinks to it, down to a least
    // width. If a finger is 40 and the view 320, the text wraps at 280; one that measures 250 gets
    // 254, one that measures 120 gets 200.
    field->setWidth(std::max<double>(std::ceil(field->textWidth()) + 4, state().viewWidth - Config::fingers(3)));
    field->setHeight(std::min<double>(std::ceil(field->textHeight()) + 4, Config::fingers(4)));
    field->setPosition(Config::fingers(0.4), Config::fingers(0.3));

    const auto box = make<Sprite>();
    const QSize size(int(field->width()) + 2 * Config::fingers(0.4), int(field->height()) + 2 * Config::fingers(0.3));
    FastUtils::drawBoxToGraphics(box->graphics(),
        {.colour = boxColour,
            .width = double(size.width()),
            .height = double(size.height()),
            .corner = 0.1 * Config::FINGER_SIZE()});
    box->addChild(field);
    const auto image = make<ImageBitmapData>(QStringLiteral("ToastMessage"), size.width(), size.height());
    image->draw(*box, {.quality = Quality::High});
    return image;
}

// The upper edge of what lies at the bottom of the screen.
double bottomLine(const Stage& stage)
{
    // The line counts only from two fingers down. A value of 0 would otherwise put the message
    // above the screen. On a stage 600 high with a keyboard of 200, a line at 350 gives 350, and
    // one at 0 gives 400.
    const double line = MobileGui::softKeyboardYPosition;
    const double keyboardTop = stage.height() - Keyboard::height();
    return line > Config::FINGER_SIZE_DOUBLE() ? std::min(line, keyboardTop) : keyboardTop;
}

void place(Picture& message, const Stage& stage)
{
    // Popups have their buttons at the bottom.
    const bool isOverPopup = ServiceScreenManager::hasOpenedDialog
        && ServiceScreenManager::currentScreenType == ServiceScreenManager::TYPE_DIALOG;
    message.setPosition(int((state().viewWidth - message.width()) / 2),
        isOverPopup ? Config::APPLE_TOP_OFFSET() + Config::DOUBLE_MARGIN()
                    : int(bottomLine(stage) - message.height() - Config::DOUBLE_MARGIN()));
}

void onPopup()
{
    const auto stage = state().stage.lock();
    if (stage && state().message)
        place(*state().message, *stage);
}

void removeMessage()
{
    // Also runs when there is no message, as before the first one. The state is emptied before the
    // picture is destroyed, so onPopup() cannot find a picture that is gone.
    ServiceScreenManager::S_SHOW.remove(&onPopup);
    const auto message = std::exchange(state().message, nullptr);
    Tween::stop(message.get());
    UI::destroy(message);
}
}

void ToastMessage::setStage(Stage* stage)
{
    if (!stage) {
        echo(QStringLiteral("ToastMessage"), QStringLiteral("setStage"),
            QStringLiteral("ToastMessage -> cannot assign stage reference because it cannot be null  "));
        return;
    }
    state().stage = Object::shared(stage);
    stage->onResize().add(&onResize);
    setSize(int(stage->width()), int(stage->height()));
}

void ToastMessage::setSize(int width, int)
{
    log("setSize", "START");
    state().viewWidth = width;
    log("setSize", "END");
}

void ToastMessage::display(const QString& text)
{
    const auto stage = state().stage.lock();
    if (text.isEmpty() || !stage)
        return;
    // The old message must go together with its tweens: their end calls removeMessage(), which
    // would take away the new one.
    removeMessage();
    const auto message = make<Picture>(createImage(text));
    state().message = message;
    message->setTakesPointer(false);
    place(*message, *stage);
    message->setAlpha(0);
    stage->addChild(message);
    // One more listener would say that there is somebody who shows popups.
    if (ServiceScreenManager::S_SHOW.callBacksCount() > 0)
        ServiceScreenManager::S_SHOW.add(&onPopup);
    Tween::to(message, {.time = fadeTime, .alpha = 1});
    // The delay counts from now, not from the end of the fade-in: full from 0.5 to 3.5 seconds,
    // gone at 4.
    Tween::to(message, {.time = fadeTime, .delay = showTime, .alpha = 0, .onEnd = &removeMessage});
}
