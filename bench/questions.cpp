// The lists of questions: what 2,000 cost beside 50, a row beside its texts alone, and an answer of the server beside
// reading its records.

#include "BenchPhone.h"
#include "Config.h"
#include "gui/list/renderers/ListQuestionRenderer.h"
#include "platform/Pixels.h"
#include "platform/TextField.h"
#include "sys/crypter/Crypter.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "vo/QuestionVO.h"

namespace {
constexpr int runs = 21;
constexpr int many = 2000;
constexpr int few = 50;
constexpr int page = 250;
// 2,000 rows are 40 times 50, yet may take only 1.5 times as long, so the cost of filling the list
// must hardly grow with its length.
constexpr double mostForMany = 1.5;
constexpr double mostForRow = 3;
constexpr double mostForMerge = 1.5;

QJsonObject record(int index)
{
    // Encrypted once, on the first call; all records share this one ciphertext.
    static const QString text
        = Crypter::crypt("Who knows a good dentist who is open on Saturdays, too?", QuestionsManager::MESSAGE_KEY());
    const QString number = QString::number(index);
    return {{"uid", "q" + number}, {"status", "created"}, {"type", "private"}, {"ctime", 1700000000 + index},
        {"answers", QJsonArray {1, 5}}, {"text", text},
        {"user", QJsonObject {{"uid", "u" + number}, {"name", "Anna Keller"}}},
        {"tips", QJsonObject {{"amount", 10}, {"currency", "EUR"}}}};
}

List::Rows questions(int count)
{
    List::Rows rows;
    for (int i = 0; i < count; ++i)
        rows.push_back(make<QuestionVO>(record(i)));
    return rows;
}

void drawTexts()
{
    // Each of the five texts is laid out and drawn into pixels of its own, without the list or a
    // renderer around them.
    for (const char* text : {"Anna Keller", "Who knows a good dentist who is open on Saturdays, too?",
             "already answering 1 of 5", "+10 EUR", "14.11.2023"}) {
        TextField field;
        field.setFormat({.font = Config::defaultFontName, .size = 0.24 * Config::FINGER_SIZE()});
        field.setWordWrap(true);
        field.setWidth(5 * Config::FINGER_SIZE());
        field.setText(text);
        Pixels pixels(int(field.width()), int(field.textHeight()) + 4);
        pixels.draw(field);
    }
}
}

int main(int argc, char** argv)
{
    const BenchPhone phone(argc, argv);
    const auto list = phone.makeList();
    // The rows come in ready made, so only setData() and the tick after it are timed.
    const auto filling = [&](const List::Rows& rows) {
        return middleMilliseconds(runs, [&](int) {
            list->setData(rows, rendererOf<ListQuestionRenderer>, {"avatarURL"});
            phone.stage->tick();
        });
    };
    const double showingFew = filling(questions(few));
    bool isGood = check("Showing 2,000 questions beside 50", filling(questions(many)), showingFew, mostForMany);

    // Both sides do their work 50 times a run: here 50 sets of five texts, below 50 updates of the
    // row at index 0.
    const double texts = middleMilliseconds(runs, [](int) {
        for (int i = 0; i < few; ++i)
            drawTexts();
    });
    const double rows = middleMilliseconds(runs, [&](int) {
        for (int i = 0; i < few; ++i)
            list->updateItemByIndex(0);
    });
    // check() stands on the left of &&, so it runs even after an earlier one failed.
    isGood = check("Drawing a row beside its texts", rows, texts, mostForRow) && isGood;

    std::vector<QJsonObject> records;
    std::vector<std::shared_ptr<QuestionVO>> alone;
    for (int i = 0; i < page; ++i) {
        records.push_back(record(i));
        alone.push_back(make<QuestionVO>(records.back()));
        // Handed over once before the timing, so that every take() measured below meets a question
        // that was there before.
        QuestionLists::take(records.back());
    }
    // These objects were made directly and not through QuestionLists, so this side is the bare
    // reading of the same 250 records.
    const double reading = middleMilliseconds(runs, [&](int) {
        for (int i = 0; i < page; ++i)
            alone[size_t(i)]->update(records[size_t(i)]);
    });
    const double merging = middleMilliseconds(runs, [&](int) {
        for (const QJsonObject& each : records)
            QuestionLists::take(each);
    });
    isGood = check("Taking over 250 known questions", merging, reading, mostForMerge) && isGood;
    return isGood ? 0 : 1;
}
