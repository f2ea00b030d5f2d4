/*
 * Seeds the question table through found(), the one public step; the table comes in by reference
 * and must outlive this object, as must the bank.
 */
#pragma once

#include "questions/Questions.h"

// The questions that a new world begins with.
class QuestionSeed {
public:
    QuestionSeed(Bank& bank, Table<Question>& questions);

    void found();

private:
    Bank& m_bank;
    Table<Question>& m_questions;

    Question& add(const QString& author, const QString& text, int minutesAgo, Question details = {});
    Chat& answer(const Question& question, const QString& answerer, const QStringList& texts, bool read = true);
    void askOthers();
    void askSpecial();
    void askOwn();
    void answerOthers();
};
