#pragma once

#include "vo/screen/ScreenData.h"

#include <QStringList>

class ChatSettingsModel;
class ChatVO;
class PayTaskVO;
class QuestionVO;

enum class ChatScreenType {
    Chat, // found by chatVO, else chatUID
    User, // by usersUIDs
    Company, // by pid
    OrbifynId, // by orbifynid
    Que, // by question
};

// How a chat is to be opened.
class ChatScreenData : public ScreenData {
public:
    ChatScreenType type = ChatScreenType::Chat;
    std::shared_ptr<ChatSettingsModel> settings {};
    QString chatUID {};
    QStringList usersUIDs {};
    quint32 orbifynid = 0;
    int pid = 0;
    std::shared_ptr<QuestionVO> question {};
    std::shared_ptr<ChatVO> chatVO {};
    std::shared_ptr<PayTaskVO> unfinishedPayTask {};

    // With the people behind an entry point; back leads home.
    static std::shared_ptr<ChatScreenData> ofSupport(int entryPoint);

    // The uid of the chat asked for, as far as it is known.
    QString targetUid() const;
    QString identity() const override { return targetUid(); }
    QString describe() const override;
};
