#pragma once

// The kinds of messages, as rows tell them apart.
class ChatMessageType {
public:
    static constexpr const char* FILE = "file";
    static constexpr const char* CONTACT = "contact";
    static constexpr const char* STICKER = "sticker";
    static constexpr const char* MESSAGE = "message";
    static constexpr const char* SYSTEM = "system";
    static constexpr const char* INVOICE = "invoice";
    static constexpr const char* VOICE = "voice";
    static constexpr const char* TEXT = "text"; // without a payload
    static constexpr const char* MESSAGE_RAVLO = "ravlo";
    static constexpr const char* COMPLAIN = "Complain";
    static constexpr const char* FORWARDED = "forwarded";
    static constexpr const char* UPLOADING_IMAGE = "uploadingImage";
    static constexpr const char* ADDITIONAL_QUESTION_MESSAGES = "additionalQuestionMessages";
};
