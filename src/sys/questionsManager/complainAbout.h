#pragma once

#include <QString>

class ChatVO;
class QuestionVO;

// From the chat of an answer: who has asked complains about the answer, which is then stopped, who answers about the
// question. Not while the question's reward is on its way to one of them: the user is told so, and false comes back.
bool complainAbout(const QuestionVO& question, ChatVO& chat, const QString& reason, bool withTips = false);
