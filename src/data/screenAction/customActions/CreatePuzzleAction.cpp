/*
 * Shows the puzzle dialog and uploads the composed picture with its price to the chat. The
 * callback is static, so it does not depend on this action.
 */
#include "data/screenAction/customActions/CreatePuzzleAction.h"

#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/imageManager/ImageUploader.h"
#include "vo/ChatVO.h"

void CreatePuzzleAction::execute() { DialogManager::showAddPuzzle(&CreatePuzzleAction::send); }

void CreatePuzzleAction::send(const PuzzleDialogData& composed)
{
    const QJsonObject price {{"amount", composed.amount}, {"currency", composed.currency}, {"isPaid", false}};
    // If the chat can no longer be found there is no upload, and the picture is freed here.
    if (const auto chat = ChatManager::getChatByUID(composed.chatUID))
        ImageUploader::uploadChatImage(composed.image, chat->uid(), "Puzzle", chat->getImageString(), "", price);
    else if (composed.image)
        composed.image->dispose();
}
