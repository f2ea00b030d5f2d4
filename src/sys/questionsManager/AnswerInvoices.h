#pragma once

#include "sys/questionsManager/QuestionsManager.h"

// Accepts an answer, and puts the invoice for its promised tips into the chat.
class AnswerInvoices {
public:
    static void accept(const std::shared_ptr<ChatVO>& chat, const QuestionsManager::Question& question);
};
