/*
 * Offers to delete a chat or to call its partner from a menu. showMenu passes the choice on to
 * askToLeave or call, which need nothing but the chat and can be used without the menu, as no
 * state is kept. The chat is left only after the user has agreed in a second dialog.
 */
#include "screens/chat/ChatRowTaps.h"

#include "Config.h"
#include "data/LinkRow.h"
#include "gui/list/renderers/ListLink.h"
#include "langs/Lang.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/usersManager/UsersManager.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"

namespace {
enum Menu { Delete, Call };
}

void ChatRowTaps::showMenu(const std::shared_ptr<ChatVO>& chat)
{
    std::vector<std::shared_ptr<LinkRow>> menu {make<LinkRow>(Lang::deleteChat, Delete)};
    // A call needs exactly one other person, so groups are left out, and so is the notebook, even
    // if its type is private.
    if (chat->type() == ChatRoomType::PRIVATE && !chat->isNotebook())
        menu.push_back(make<LinkRow>(Lang::startVideoChat, Call));
    DialogManager::showDialog(Screens::ScreenLinksDialog,
        pickerData<LinkRow>({
            .title = chat->isPublicQuestion() ? chat->nameOfAsker() : chat->title(),
            .rows = menu,
            .renderer = rendererOf<ListLink>,
            .callback =
                [chat](const std::shared_ptr<LinkRow>& chosen) {
                    // A null choice does nothing. The lambda holds the chat itself, so it is still
                    // there when the answer comes.
                    if (chosen && chosen->id == Call)
                        call(chat);
                    else if (chosen && chosen->id == Delete)
                        askToLeave(chat);
                },
        }));
}

void ChatRowTaps::askToLeave(const std::shared_ptr<ChatVO>& chat)
{
    DialogManager::alert({
        .title = Lang::textConfirm,
        .text = Lang::alertConfirmLeaveConversation,
        .buttons = {Lang::textDelete.text().toUpper(), Lang::textCancel.text().toUpper()},
        .callback = ifAgreed([chat] { ChatManager::removeUser(chat->uid()); }),
    });
}

void ChatRowTaps::call(const std::shared_ptr<ChatVO>& chat)
{
    // Without a known partner there is nobody to call, and the choice ends silently.
    const auto partner = UsersManager::getInterlocutor(chat);
    if (!partner)
        return;
    ChatNeighbours::placeCall({
        .userUID = partner->uid(),
        .backScreen = &Screens::RootScreen,
        .name = partner->name(),
        .avatar = UsersManager::getAvatarImage(*partner->userVO(), partner->avatarURL(), Config::fingers(1.54)),
    });
}
