#pragma once

#include "platform/Settings.h"
#include "sys/signals/Signal.h"

#include <vector>

class ChatVO;
class QuestionVO;
class SelectorItemData;
struct QuestionDraft;

// The question service: the questions that this device knows, the one being written, and how answers end.
class QuestionsManager {
public:
    using Question = std::shared_ptr<QuestionVO>;
    using Questions = std::vector<Question>;

    static void init();

    // Between the parts of a question's text: the question and each addition.
    static constexpr const char* MESSAGE_BOUNDS = "~#$bkw#2d~UPD:";
    // Texts of questions are enciphered with it; all users have the same.
    static QString MESSAGE_KEY() { return Settings::text("MESSAGE_KEY", "100200300queans"); }

    static QString URL_TERMS(); // a document
    static QString URL_RULES(); // a page

    static constexpr int LONGEST_TEXT = 2048; // that can be asked
    static constexpr const char* TYPE_PRIVATE = "private"; // each answerer has a chat of his own
    static constexpr const char* TYPE_PUBLIC = "public";

    // --- Lists: QuestionLists.cpp, and QuestionFilter.cpp for what they leave out ---
    // Newest first, behind a record without uid: the row that asks a new one. Both load what is missing or old.
    static Questions getNotResolved(); // empty until the first list has come
    static Questions getMine();
    // These two without that record, newest first too.
    static Questions getOther(); // of others, to be answered; with a category filter those that fit it
    static Questions getAll(); // all that are known
    static bool isListHeld(); // the first one has come
    static inline constinit Signal<> S_QUESTIONS_START_LOADING {"QuestionsManager.S_QUESTIONS_START_LOADING"};
    static inline constinit Signal<> S_QUESTIONS_END_LOADING {"QuestionsManager.S_QUESTIONS_END_LOADING"};
    static inline constinit Signal<> S_QUESTIONS {"QuestionsManager.S_QUESTIONS"};

    // Null when it is not known; it then comes by S_QUESTION_NEW, if the server is to be asked.
    static Question getQuestionByUID(const QString& uid, bool needServerCall = true);
    static inline constinit Signal<Question> S_QUESTION {"QuestionsManager.S_QUESTION"}; // a known one has changed
    static inline constinit Signal<Question> S_QUESTION_NEW {"QuestionsManager.S_QUESTION_NEW"};
    static void removeQuestionFromOthers(const QString& uid); // the user can't answer it any more

    // Joins the group that hears of new and changed questions, or leaves it.
    static void setInOut(bool in);

    // Only questions with tips
    static bool getShowTipsOnly();
    static void setShowTipsOnly(bool tipsOnly);
    static bool getShowTipsOnlyPublic();
    static void setShowTipsOnlyPublic(bool publicOnly);
    // The newest two with tips lead the list of all.
    static bool isPromoted(const QString& uid);
    static QString getLastTipsQUID(); // the last of them; null without any

    // Others' questions of some categories
    using Items = std::vector<std::shared_ptr<SelectorItemData>>;
    static void getFilteredQuestionsFromServer(const Items& categories); // none = all questions
    static QString getCategoriesFilterNames(); // "" without a filter
    static std::vector<int> getCategoriesFilter(); // ids, in the order chosen
    static inline constinit Signal<> S_QUESTIONS_FILTERED {"QuestionsManager.S_QUESTIONS_FILTERED"};
    static inline constinit Signal<> S_FILTER_CLEARED {"QuestionsManager.S_FILTER_CLEARED"};

    // --- Answers: QuestionClosings.cpp, and AcceptedAnswers.cpp for the best one ---
    static void acceptQuestionAnswer(const std::shared_ptr<ChatVO>& chat);
    static bool isAccepting(const QString& questionUID); // one of its answers: the server has not replied yet
    static void closePublicAnswer(const std::shared_ptr<ChatVO>& chat, const QString& winnerUID);
    // The user leaves the chat, or rejects the answer: "removed", "rejected"; "accepted" also sends an invoice.
    static void closeAnswer(const std::shared_ptr<ChatVO>& chat, const QString& status);
    // From the payment on, whatever becomes of the answer: nobody pays twice.
    static void onTipsPaid(const QString& questionUID);
    static inline constinit Signal<QString> S_QUESTION_CLOSED {"QuestionsManager.S_QUESTION_CLOSED"}; // its uid
    static void close(const QString& uid); // takes the user's own question back
    struct Complaint {
        QString questionUID {};
        QString chatUID {};
        QString chatKey {};
        QString reason {}; // "Stop", "Spam", "Abuse" or "Block"
        QString type = "que"; // or "chat", about who answers
        bool incognito = false;
        bool withTips = false;
    };
    static void complain(const Complaint& complaint); // see complainAbout.cpp
    static bool isPaying(const QString& userUID); // has paid tips himself: the bank does not

    // --- The question that the composer works on: QuestionDraft.cpp ---
    static Question getCurrentQuestion(); // null while a new one is written
    // Goes on with what was begun for the same question and could not be finished.
    static void setCurrentQuestion(const Question& question);
    // The composer closes, with this text of what could not be published.
    static void resetCurrentProperties(const QString& typed = {});
    // Before: another screen takes its place.
    static void keepTyped(const QString& typed);
    static QString takeTyped();
    // For a composer that comes back: its draft may be on its way, or published meanwhile.
    static std::shared_ptr<QuestionDraft> getDraft();
    static void setDraft(const std::shared_ptr<QuestionDraft>& draft);
    // Ends in S_CURRENT_QUESTION_UPDATED or S_QUESTION_CREATE_FAIL, perhaps within the call.
    static void createUpdateQuestion(const QString& text);
    static bool isSending();
    static QString getUnsentText(); // after a failure
    static inline constinit Signal<> S_CURRENT_QUESTION_UPDATED {"QuestionsManager.S_CURRENT_QUESTION_UPDATED"};
    static inline constinit Signal<> S_QUESTION_CREATE_FAIL {"QuestionsManager.S_QUESTION_CREATE_FAIL"};

    static double getTipsAmount(); // NaN = none
    static QString getTipsCurrency();
    static void saveTipsForCurrentQuestion(double amount, const QString& currency); // 0 = none
    static bool getTipsSetted(); // the user has confirmed them, none as well
    static void resetTips();
    static inline constinit Signal<> S_TIPS {"QuestionsManager.S_TIPS"};
    static bool getQuestionSecretMode();
    static void saveSecretMode(bool secret);
    static QString getQuestionType();
    static QString getQuestionTypeLabel();
    static void setQuestionType(int index); // of questionTypeLabels()
    static QStringList questionTypeLabels();
    static void saveCategories(const Items& categories);
    static Items getQuestionCategories();
    static QString getQuestionCategoriesString(); // "" without any
    static inline constinit Signal<> S_CATEGORIES {"QuestionsManager.S_CATEGORIES"};
    static Items getQuestionLanguages();
    static QString getQuestionLanguagesString();
    static void saveLanguages(const Items& languages);
    static inline constinit Signal<> S_LANGUAGES {"QuestionsManager.S_LANGUAGES"};

    // The user's own questions that wait for an answer have reached their limit.
    static bool checkForUnsatisfiedQuestions();
    enum class Unpaid { No, Yes, Unknown };
    static Unpaid checkForUnsatisfiedQuestionWithTipsExists();

    // Somebody new asks something without having thought of it: see FirstQuestion.cpp.
    static void setFirstQuestionTimeOut(int seconds);
    static int getFirstQuestionTimeOut(); // 0 before
    static void startFirstQuestion(); // once the time is over, unless he has written something

    static void showRules();

    // While the user goes through his answers, their rows can be thrown away.
    static inline bool answersDialogOpened = false;
};
