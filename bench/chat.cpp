// A text in its row of a chat beside the text alone, and a message that arrives in a long chat beside a short one.

#include "BenchPhone.h"
#include "Measure.h"
#include "gui/list/List.h"
#include "platform/Stage.h"
#include "screens/chat/ChatMessageList.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/TextUtils.h"
#include "vo/ChatMessageVO.h"

namespace {
constexpr int rounds = 31;
constexpr int shortChat = 100;
constexpr int longChat = 5000;
constexpr double mostTexts = 4;
// Both limits are ratios of processor times, so they do not depend on how fast the machine is.
constexpr double mostTimes = 3;

QString textOf(int number)
{
    return QStringLiteral("Message %1: the meeting moves to Thursday, 14:30, in the big room.").arg(number);
}

std::shared_ptr<ChatMessageVO> message(int number)
{
    // Ids start at 1, and each message is a minute later than the one before. Numbers 0, 3 and 6
    // come from "partner", 1, 2, 4 and 5 from "anna", so the sender keeps changing.
    return make<ChatMessageVO>(QJsonObject {{"id", number + 1}, {"num", number + 1}, {"usePlainText", true},
        {"text", textOf(number)}, {"created", 1'700'000'000 + number * 60},
        {"user_uid", number % 3 ? "anna" : "partner"}, {"user_name", "Anna"}});
}

std::shared_ptr<ChatMessageList> chatOf(int count)
{
    const auto chat = make<ChatMessageList>();
    Stage::current()->addChild(chat);
    chat->place(0, BenchPhone::size.width(), BenchPhone::size.height());
    for (int i = 0; i < count; ++i)
        chat->add(message(i));
    // The bottom is shown and drawn here, so that callers do not time the first frame of a new
    // chat.
    chat->list()->scrollBottom();
    Stage::current()->tick();
    return chat;
}

double rowInTexts()
{
    const auto chat = chatOf(shortChat);
    const auto& rows = chat->list()->getStock();
    // The last row but one has a neighbour on either side. The index needs at least two rows.
    const auto row = rows[rows.size() - 2];
    // Fifty draws make one sample, and the bare text below is also made fifty times, so the ratio
    // needs no division.
    const double drawn = middleMilliseconds(rounds, [&](int) {
        for (int i = 0; i < 50; ++i)
            row->draw(BenchPhone::size.width());
    });
    const double alone = middleMilliseconds(rounds, [&](int) {
        for (int i = 0; i < 50; ++i)
            TextUtils::createTextFieldData(
                {.text = textOf(5), .width = 0.6 * BenchPhone::size.width(), .wordWrap = true})
                ->dispose();
    });
    chat->dispose();
    return drawn / alone;
}

// With the frame in which it is seen.
double arrival(int count)
{
    const auto chat = chatOf(count);
    // Numbers go on from `count`, so no id comes twice. The chat grows by one message a round,
    // from 100 to 131 or from 5,000 to 5,031.
    const double time = middleMilliseconds(rounds, [&](int round) {
        chat->add(message(count + round));
        chat->list()->scrollBottom();
        Stage::current()->tick();
    });
    chat->dispose();
    return time;
}
}

int main(int argc, char** argv)
{
    const BenchPhone phone(argc, argv);

    bool good = check("a message in its row beside its text", rowInTexts(), mostTexts);
    // `&=` evaluates its right side even after a failure, so both results are printed.
    good &= check("a message in a chat of 5,000 beside one of 100", arrival(longChat) / arrival(shortChat), mostTimes);
    return good ? 0 : 1;
}
