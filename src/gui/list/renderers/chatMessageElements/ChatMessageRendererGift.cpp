/*
 * Fills the shared gift card for a gift sent in chat. The constructor hands the base class a fixed
 * set of proportions, and the two overrides supply the words and the zone type of the button. The
 * wording turns on whether the message is the user's own.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererGift.h"

#include "data/GiftData.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "type/HitZoneType.h"
#include "utils/Convert.h"
#include "utils/isolated.h"
#include "vo/ChatMessageVO.h"
#include "vo/users/UserVO.h"

namespace {
constexpr GiftCardLook giftLook {
    .titleGap = 0.3,
    .sentenceSize = 0.24,
    .sentenceGap = 0.2,
    .buttonGap = 0.5,
    .buttonGapUnderComment = 0.2,
    .bottomGap = 0.5,
    .pictureSide = 2.5,
    .pictureTurn = 0.5236,
    .pictureHeightInside = 0.8,
};

QString partnerOf(const GiftData& gift)
{
    // The secret flag wins even when a user is present; with neither, the name is empty.
    if (gift.recieverSecret)
        return Lang::textIncognito;
    return gift.user ? gift.user->getDisplayName() : QString();
}
}

ChatMessageRendererGift::ChatMessageRendererGift()
    : GiftCardRenderer(giftLook)
{
}

GiftCardRenderer::Words ChatMessageRendererGift::wordsOf(const ChatMessageVO& message, const GiftData& gift) const
{
    const bool isOwn = message.isOwn();
    const QString amount = currencyMark(gift) + Convert::numberText(gift.getValue());
    // The same two values go into either sentence, name first and amount second.
    return {
        .sentence = LangManager::replace(Lang::regExtValue,
            isOwn ? Lang::youPraisedUserWith : Lang::userSentYouPraiseWith, {isolated(partnerOf(gift)), amount}),
        .comment = isOwn ? QString() : gift.comment,
        .button = isOwn ? Lang::textInfo : Lang::takeGiftInPayments,
    };
}

QString ChatMessageRendererGift::buttonZone() const { return HitZoneType::SHOW_GIFT_INFO; }
