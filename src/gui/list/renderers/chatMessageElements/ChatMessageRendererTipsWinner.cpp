/*
 * Fills the common gift card with what is special about paid tips: its measures, its words and the
 * zone of its button. In a question's own chat the card only says that extra tips were sent or
 * received; elsewhere it names winner and prize and has a button.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererTipsWinner.h"

#include "data/GiftData.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "sys/chatManager/ChatManager.h"
#include "type/ChatRoomType.h"
#include "type/HitZoneType.h"
#include "utils/Convert.h"
#include "utils/isolated.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/users/UserVO.h"

namespace {
constexpr GiftCardLook tipsLook {
    .top = 0.66,
    .titleGap = 0.66,
    .sentenceSize = 0.28,
    .sentenceGap = 0.13,
    .buttonGap = 0.25,
    .bottomGap = 0.37,
    .bottomGapUnderSentence = 0.36,
    .pictureSide = 3.5,
    .pictureTint = 0.75, // it lies under the letters
};
}

ChatMessageRendererTipsWinner::ChatMessageRendererTipsWinner()
    : GiftCardRenderer(tipsLook)
{
}

GiftCardRenderer::Words ChatMessageRendererTipsWinner::wordsOf(const ChatMessageVO& message, const GiftData& gift) const
{
    // This depends on the chat that is open now, not on the message. Leaving the button text empty
    // here also leaves the card without a button and its zone.
    const auto chat = ChatManager::getCurrentChat();
    if (chat && chat->type() == ChatRoomType::QUESTION)
        return {.sentence = message.isOwn() ? Lang::youSentExtraTips : Lang::youEeceivedExtraTips};
    const QString name = gift.user ? gift.user->getDisplayName() : QString();
    // A secret receiver is never named, even when the user is known.
    const QString winner = gift.recieverSecret ? Lang::textIncognito.text() : name;
    const QString prize = Convert::numberText(gift.getValue()) + QLatin1Char(' ') + currencyMark(gift);
    return {
        .sentence = LangManager::replace(Lang::regExtValue, Lang::publicQuestionWinnerText, {isolated(winner), prize}),
        .button = Lang::showResults,
    };
}

QString ChatMessageRendererTipsWinner::buttonZone() const { return HitZoneType::SHOW_REACTIONS; }
