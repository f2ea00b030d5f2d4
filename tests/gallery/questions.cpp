/*
 * Fills two gallery pages, one with the panel that shows a chat's question and one with the rows
 * of the question list. Records are built as JSON, their text encrypted with the key from
 * QuestionsManager, and become QuestionVO objects. The panels and the list draw these, and the
 * board receives the views together with their heights. The two constants at the end tie the page
 * names to the functions that fill them.
 */
#include "Config.h"
#include "Gallery.h"
#include "gui/chat/BubbleButton.h"
#include "gui/chat/QuestionPanel.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListQuestionRenderer.h"
#include "platform/Clock.h"
#include "sys/crypter/Crypter.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/QuestionVO.h"

namespace {
// Encrypts the parts one by one and joins them afterwards, so the separator itself stays
// unencrypted: parts a and b give crypt(a), MESSAGE_BOUNDS, "1700000000:", crypt(b). A single part
// gets no separator.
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
    // Drawing comes first because the board is then told the height of the drawn panel. A null
    // question is passed on as it is.
    panel->draw(question, board.column(), {.text = say("What shall we do on Sunday?")});
    board.add(panel, board.column(), panel->getHeight());
    return panel;
}

std::shared_ptr<QuestionVO> row(const QString& text, const QJsonObject& more)
{
    // The uid takes the first five characters of the text, so rows whose texts begin alike share
    // one.
    QJsonObject record {{"uid", "q" + text.left(5)}, {"status", "created"}, {"type", "private"},
        {"ctime", Clock::unixMilliseconds() / 1000 - 300}, {"answers", QJsonArray {2, 5}},
        {"text", Crypter::crypt(text, QuestionsManager::MESSAGE_KEY())},
        {"user", QJsonObject {{"uid", "anna"}, {"name", "Marie-Claire Dubois de la Fontaine"}}}};
    // Entries of more win over the defaults: a "type" of "public" replaces "private", while "tips"
    // is simply added.
    for (auto it = more.begin(); it != more.end(); ++it)
        record[it.key()] = it.value();
    return make<QuestionVO>(record);
}

void rows(GalleryBoard& board)
{
    const QString text = say("Which museum is worth a whole day with two children?");
    const QJsonObject tips {{"amount", 12.5}, {"currency", "EUR"}};
    const QJsonObject asker {{"gender", "female"}};
    const auto list = make<List>("Questions");
    list->setBackground(true);
    list->setData(
        List::Rows {
            make<QuestionVO>(),
            row(text + ' ' + text + ' ' + text, {{"tips", tips}}),
            row("🎸 " + text, {{"type", "public"}, {"tips", tips}, {"answers", QJsonArray {1, 5}}}),
            row(text, {{"anonymous", 1}, {"anonymData", asker}, {"tips", tips}}),
            row(say("Why?"), {{"anonymous", 1}, {"newbie", true}}),
            row(text, {{"status", "resolved"}}),
        },
        rendererOf<ListQuestionRenderer>, {"avatarURL"});
    board.row("The rows of the question service");
    const int height = list->fitToRows(board.column(), 100 * Config::FINGER_SIZE());
    // The board shows the view but is also given the list, whose local pointer ends with this
    // function.
    board.keep(list);
    board.add(list->view(), board.column(), height);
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
    // Folding follows the adding, so the board was given the height of the open panel.
    panel(board, question({text, say("It should be open on Mondays.")}, false, {{"amount", 10}, {"currency", "eur"}}))
        ->collapse();
}

const GalleryPage questionsPage {"questions", &questions};
const GalleryPage questionRowsPage {"question-rows", &rows};
}
