/*
 * Adds a reason field and a duration selector to the member popup. Both are made once in
 * createView() and live in `container`, not in `drawn`, so a new width moves and resizes them
 * without losing what was entered. On acceptance their values are copied into the result data
 * before the answer is reported.
 */
#include "screens/dialogs/userPopup/BanUserPopup.h"

#include "Config.h"
#include "data/UserPopupData.h"
#include "gui/components/selector/Selector.h"
#include "gui/components/textEditors/TitleTextEditor.h"
#include "langs/Lang.h"

void BanUserPopup::preinitialize()
{
    // messageText stays null, so the base puts no question above the two fields.
    buttonAcceptText = Lang::textBan;
    buttonRejectText = Lang::textCancel;
    acceptButtonColor = red;
    acceptButtonColor2 = redShadow;
    iconClass = IconId::IconBanPopup;
}

void BanUserPopup::createView()
{
    UserPopup::createView();
    m_reason = make<TitleTextEditor>(false);
    m_reason->setPrompt(Lang::reasonForBan);
    // A ban may go without a reason; BanDetails then leaves that block out.
    m_reason->mayBeEmpty = true;
    m_duration = make<Selector>();
    m_duration->setDataProvider({
        make<SelectorItemData>(Lang::textHour, UserBanData::DURATION_HOUR),
        make<SelectorItemData>(Lang::textDay, UserBanData::DURATION_DAY),
        make<SelectorItemData>(Lang::textMonth, UserBanData::DURATION_MONTH),
        make<SelectorItemData>(Lang::textPermanent, UserBanData::DURATION_PERMANENT),
    });
}

void BanUserPopup::layOutCustomContent()
{
    const int width = _width - 2 * padding;
    const auto place = [this](const std::shared_ptr<Node>& part) {
        part->setPosition(padding, position);
        container->addChild(part);
        position += int(part->height()) + Config::DOUBLE_MARGIN();
    };
    // The editor is drawn at its new width first, because place() reads its height to move
    // `position`.
    m_reason->draw(width);
    place(m_reason);
    m_duration->setMaxWidth(width);
    place(m_duration);
}

void BanUserPopup::updateResultData(UserPopupData& data)
{
    // Without a result object there is nowhere to put the values, and the acceptance is reported
    // without them.
    if (!data.resultData)
        return;
    data.resultData->reason = m_reason->value();
    data.resultData->duration = m_duration->getSelectedData().toString();
}

void BanUserPopup::activateScreen()
{
    UserPopup::activateScreen();
    // The base may decline to activate, and then the fields stay idle too.
    if (!_isActivated)
        return;
    m_reason->activate();
    m_duration->activate();
}

void BanUserPopup::deactivateScreen()
{
    if (_isDisposed)
        return;
    UserPopup::deactivateScreen();
    m_reason->deactivate();
    m_duration->deactivate();
}

void BanUserPopup::dispose()
{
    if (_isDisposing)
        return;
    UserPopup::dispose();
    m_reason->dispose();
    m_duration->dispose();
}
