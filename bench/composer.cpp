// One more character in a message of 2,000 with 50 emoji, beside that text set in a bare field.

#include "Measure.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "screens/chatInput/ChatInputAndroid.h"

#include <QGuiApplication>

namespace {
constexpr int rounds = 31;
constexpr int width = 720;
constexpr double mostTimes = 4;

QString longMessage()
{
    // One round is 36 characters, an emoji of two UTF-16 units and a space: 39 units, or 1,950 for
    // all 50.
    return (QStringLiteral("some words of a message, ever more. ") + QString::fromUtf8("\U0001F600 ")).repeated(50);
}
}

int main(int argc, char** argv)
{
    // Qt reads the platform when the application is constructed, so this has to come first.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(argc, argv);
    const auto stage = make<Stage>(QSize(width, 1280));

    const auto composer = make<ChatInputAndroid>();
    stage->addChild(composer);
    composer->setBarWidth(width);
    composer->show();
    composer->activate();
    composer->setValue(longMessage());
    composer->takeFocus();
    // Each round leaves its character in the text, which grows from 1,950 units to 1,981. The
    // composer must have the focus by now.
    const double typed = middleMilliseconds(rounds, [&](int) { stage->type(0, 0, QStringLiteral("a")); });

    const auto field = make<TextField>();
    // Format and width come from the focused field, so that both texts wrap alike. This needs the
    // composer alive and in focus.
    field->setFormat(stage->focus()->format());
    field->setMultiline(true);
    field->setWordWrap(true);
    field->setWidth(stage->focus()->width());
    const double set = middleMilliseconds(rounds, [&](int round) {
        // The text gets one "a" more each round, as the typed one does, so no two rounds set the
        // same string.
        field->setText(longMessage() + QString(round, 'a'));
        field->setHeight(field->textHeight());
    });
    composer->dispose();

    return check("a character beside the whole text", typed, set, mostTimes) ? 0 : 1;
}
