#pragma once

#include "screens/chat/ListScreen.h"

class AddToChat;
class ChatVO;
class EmptyClip;

// Where the user ticks several people: to start a chat with them, or, shown with a ChatPickerData, to add them to one.
class SelectContactsScreen : public ListScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void dispose() override;

protected:
    void drawView() override;
    void fill() override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    void showIfNobody();
    QStringList chosen() const;
    void finish();

    std::shared_ptr<ChatVO> m_chat {}; // null: a new one
    std::shared_ptr<AddToChat> m_addition {};
    std::shared_ptr<EmptyClip> m_nobody {};
    bool m_hasContacts = false; // though they may be in the chat already
};
