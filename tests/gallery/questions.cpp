#include "Config.h"
#include "Gallery.h"
#include "gui/chat/BubbleButton.h"
#include "gui/chat/QuestionPanel.h"
#include "platform/Clock.h"
#include "sys/crypter/Crypter.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/QuestionVO.h"

namespace {
std::shared_ptr<QuestionVO> question(const QStringList& parts, bool isPaid, const QJsonObject& tips)
{
    QStringList secret;
    for (const QString& part : parts)
        secret += Crypter::crypt(part, QuestionsManager::MESSAGE_KEY());
    return make<QuestionVO>(QJsonObject {{"uid", "q1"}, {"ctime", Clock::unixMilliseconds() / 1000 - 300},
        {"text", secret.join(QuestionsManager::MESSAGE_BOUNDS + QStringLiteral("1700000000:"))},
        {"user", QJsonObject {{"uid", "anna"}, {"name", "Anna"}}}, {"paid", isPaid}, {"tips", tips}});
}

std::shared_ptr<QuestionPanel> panel(GalleryBoard& board, const std::shared_ptr<QuestionVO>& question)
{
    const auto panel = make<QuestionPanel>();
    panel->draw(question, board.column(), {.text = say("What shall we do on Sunday?")});
    board.add(panel, board.column(), panel->getHeight());
    return panel;
}

void questions(GalleryBoard& board)
{
    const QString text = say("Which museum is worth a whole day with two children?");
    const QString sticker
        = ChatSystemMsgVO::write({{"type", "sticker"}, {"method", "stickerSent"}, {"additionalData", "164,1"}});
    board.row("The question of a chat: with a link and a sticker, paid, without tips, not known");
    panel(board, question({text + " www.example.org/museums", sticker}, false, {{"amount", 10}, {"currency", "eur"}}));
    panel(board, question({text, say("It should be open on Mondays.")}, true, {{"amount", 10}, {"currency", "eur"}}));
    panel(board, question({say("Why?")}, false, {}));
    panel(board, nullptr);
    board.row("Folded");
    panel(board, question({text, say("It should be open on Mondays.")}, false, {{"amount", 10}, {"currency", "eur"}}))
        ->collapse();
}

const GalleryPage questionsPage {"questions", &questions};
}
