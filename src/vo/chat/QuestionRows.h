#pragma once

#include <QString>

#include <memory>
#include <vector>

class ChatMessageVO;
class QuestionVO;

// The app's own rows in front of an answer chat's messages: the parts of the question, and for others than its author
// what an answer may earn and how to complain.
struct QuestionRows {
    QuestionRows(const QuestionVO& question, const QString& authorsAvatar);

    std::vector<std::shared_ptr<ChatMessageVO>> all {};
    std::shared_ptr<ChatMessageVO> info {}; // what an answer may earn; null for the author
};
