/*
 * Holds the fixed list of chat pictures and finds one by its id. The list is built at the first
 * call and never deleted, so references and pointers into it hold until the program ends.
 */
#include "data/ChatBackgroundCollection.h"

const std::vector<BackgroundModel>& ChatBackgroundCollection::getCollection()
{
    // The ids are what chats have stored, so a changed id would orphan their choice. They don't
    // follow the numbers of the icons: "1" shows CHAT_BACK_10, and "7" shows CHAT_BACK_1.
    static const auto* backgrounds = new std::vector<BackgroundModel> {
        {"1", IconId::CHAT_BACK_10, IconId::CHAT_BACK_THUMB_10, 0x94C5E5, 0x000000},
        {"2", IconId::CHAT_BACK_11, IconId::CHAT_BACK_THUMB_11, 0x94C5E5, 0x000000},
        {"3", IconId::CHAT_BACK_12, IconId::CHAT_BACK_THUMB_12, 0x94C5E5, 0x000000},
        {"4", IconId::CHAT_BACK_13, IconId::CHAT_BACK_THUMB_13, 0x94C5E5, 0x000000},
        {"5", IconId::CHAT_BACK_14, IconId::CHAT_BACK_THUMB_14, 0x94C5E5, 0x000000},
        {"6", IconId::CHAT_BACK_15, IconId::CHAT_BACK_THUMB_15, 0x94C5E5, 0x000000},
        {"7", IconId::CHAT_BACK_1, IconId::CHAT_BACK_THUMB_1, 0x94C5E5, 0x000000},
        {"8", IconId::CHAT_BACK_2, IconId::CHAT_BACK_THUMB_2, 0x99212A, 0xFFFFFF},
        {"9", IconId::CHAT_BACK_3, IconId::CHAT_BACK_THUMB_3, 0xA8E9E3, 0x000000},
        {"10", IconId::CHAT_BACK_4, IconId::CHAT_BACK_THUMB_4, 0x4D1F44, 0xFFFFFF},
        {"11", IconId::CHAT_BACK_5, IconId::CHAT_BACK_THUMB_5, 0x205F8B, 0xFFFFFF},
        {"12", IconId::CHAT_BACK_6, IconId::CHAT_BACK_THUMB_6, 0x43A0B2, 0xFFFFFF},
        {"13", IconId::CHAT_BACK_7, IconId::CHAT_BACK_THUMB_7, 0xFFB07F, 0x000000},
        {"14", IconId::CHAT_BACK_8, IconId::CHAT_BACK_THUMB_8, 0xFE8A8B, 0xFFFFFF},
        {"15", IconId::CHAT_BACK_9, IconId::CHAT_BACK_THUMB_9, 0xAA3021, 0xFFFFFF},
    };
    return *backgrounds;
}

const BackgroundModel* ChatBackgroundCollection::getBackground(const QString& id)
{
    // Compares the ids as texts, not as numbers: "7" is found, "07" is not.
    for (const BackgroundModel& background : getCollection())
        if (background.id == id)
            return &background;
    return nullptr;
}
