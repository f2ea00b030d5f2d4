/*
 * Turns the identity of a screen or dialog into an instance, so that callers need no knowledge of
 * the concrete class. One table maps the address of each Screens constant to a function that makes
 * the matching object. knows() and create() read this table and add() changes it, so an added
 * maker takes effect from the next lookup on. Identity is the address alone: a copy of a constant,
 * even with equal contents, is a different key and is not found.
 */
#include "screens/base/ScreenFactory.h"

#include "screens/AuthScreen.h"
#include "screens/ChatScreen.h"
#include "screens/RootScreen.h"
#include "screens/call/CallScreen.h"
#include "screens/call/TalkScreen.h"
#include "screens/chat/ChatSettingsScreen.h"
#include "screens/chat/ChatUsersScreen.h"
#include "screens/chat/SelectBackgroundScreen.h"
#include "screens/chat/SelectBotScreen.h"
#include "screens/chat/SelectContactsScreen.h"
#include "screens/call/TalkScreenRecognition.h"
#include "screens/call/VideoRecognitionScreen.h"
#include "screens/chat/selectAdressee/SelectAdresseeScreen.h"
#include "screens/dialogs/DialogDropDown.h"
#include "screens/dialogs/InfoDialog.h"
#include "screens/dialogs/ScreenAddInvoiceDialog.h"
#include "screens/dialogs/ScreenAddPuzzleDialog.h"
#include "screens/dialogs/ScreenActivateCardDialog.h"
#include "screens/dialogs/ScreenAlertDialog.h"
#include "screens/dialogs/ScreenAlertTextDialog.h"
#include "screens/dialogs/ScreenChangePayPassDialog.h"
#include "screens/dialogs/ScreenCountryPicker.h"
#include "screens/dialogs/ScreenLinksDialog.h"
#include "screens/dialogs/ScreenNotificationDialog.h"
#include "screens/dialogs/ScreenPayDialog.h"
#include "screens/dialogs/ScreenPayPassDialog.h"
#include "screens/dialogs/ScreenPhonePicker.h"
#include "screens/dialogs/ScreenSetPinDialog.h"
#include "screens/dialogs/ScreenSecureCodeDialog.h"
#include "screens/dialogs/ScreenVerifyDialog.h"
#include "screens/dialogs/ScreenWebViewDialog.h"
#include "screens/dialogs/ScreenVideoSettingsDialog.h"
#include "screens/dialogs/newDialogs/ScreenSelectItemPopup.h"
#include "screens/dialogs/questions/QuestionRulesDialog.h"
#include "screens/dialogs/questions/ScreenExtraTipsPopup.h"
#include "screens/dialogs/questions/ScreenLanguagesPopup.h"
#include "screens/dialogs/questions/ScreenQuestionRulesPopup.h"
#include "screens/dialogs/questions/ScreenSecretPopup.h"
#include "screens/dialogs/userPopup/BanInfoPopup.h"
#include "screens/dialogs/userPopup/BanUserPopup.h"
#include "screens/dialogs/userPopup/KickUserPopup.h"
#include "screens/dialogs/userPopup/RemoveModeratorUserPopup.h"
#include "screens/dialogs/userPopup/SetModeratorUserPopup.h"
#include "screens/dialogs/userPopup/UnbanUserPopup.h"
#include "screens/gifts/CreateGiftPopup.h"
#include "screens/gifts/GiftInfoScreen.h"
#include "screens/gifts/GiftsTutorialScreen.h"
#include "screens/innerScreens/InnerCallsScreen.h"
#include "screens/innerScreens/InnerChannelsScreen.h"
#include "screens/innerScreens/InnerChatScreen.h"
#include "screens/innerScreens/InnerContactScreen.h"
#include "screens/payments/PaymentsCreateWalletScreen.h"
#include "screens/payments/PaymentsHistoryScreen.h"
#include "screens/payments/PaymentsHomeScreen.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/PaymentsTransactionDetailsScreen.h"
#include "screens/payments/PaymentsWalletDetailsScreen.h"
#include "screens/payments/questionnaire/PaymentsQENLimitsScreen.h"
#include "screens/payments/settings/PaymentsSettingsChangePassScreen.h"
#include "screens/payments/settings/PaymentsSettingsOneClickScreen.h"
#include "screens/payments/settings/PaymentsSettingsPersonalDetailsScreen.h"
#include "screens/payments/settings/PaymentsSettingsScreen.h"
#include "screens/payments/settings/PaymentsSettingsVerificationLimitsScreen.h"
#include "screens/payments/settings/PaymentsSettingsWebViewScreen.h"
#include "screens/innerScreens/InnerQuestionsScreen.h"
#include "screens/keyboardScreens/InnerSmileScreen.h"
#include "screens/keyboardScreens/InnerStickerScreen.h"
#include "screens/keyboardScreens/SmilesScreen.h"
#include "screens/keyboardScreens/StickersScreen.h"
#include "screens/keyboardScreens/attachScreen/AttachCameraScreen.h"
#include "screens/keyboardScreens/attachScreen/AttachGiftScreen.h"
#include "screens/keyboardScreens/attachScreen/AttachScreen.h"
#include "screens/keyboardScreens/attachScreen/AttachVoiceScreen.h"
#include "screens/payments/PaymentsHistoryScreen.h"
#include "screens/payments/PaymentsHomeScreen.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/questions/EmergencyScreen.h"
#include "screens/questions/QuestionCreateUpdateScreen.h"
#include "type/Screens.h"

#include <map>

namespace {
// Gives access to the one table, building it on the first call. Code that runs during static
// initialisation can therefore already call add() and find the built-in rows in place. The
// language makes that first construction happen once even when threads compete for it. Later
// access has no lock here, and std::map does not allow a write alongside other access, so callers
// must keep add() apart from concurrent lookups. The reference is mutable because add() writes
// through it.
std::map<const ScreenClass*, ScreenFactory::Maker>& makers()
{
    // Allocated and not deleted, so no destructor takes the table away at exit while other static
    // objects may still use it. A new built-in screen needs its header included above and a row
    // here; without a row, knows() is false and create() throws. The compiler does not check that
    // the two names in a row belong together. Two identities may share a class, as
    // InnerSmileScreen1 and InnerSmileScreen2 do. If a key is listed twice, std::map keeps the
    // first row and silently drops the second.
    static auto* table = new std::map<const ScreenClass*, ScreenFactory::Maker> {
        {&Screens::AuthScreen, &ScreenFactory::makerOf<AuthScreen>},
        {&Screens::RootScreen, &ScreenFactory::makerOf<RootScreen>},
        {&Screens::ChatScreen, &ScreenFactory::makerOf<ChatScreen>},
        {&Screens::CallScreen, &ScreenFactory::makerOf<CallScreen>},
        {&Screens::TalkScreen, &ScreenFactory::makerOf<TalkScreen>},
        {&Screens::ChatSettingsScreen, &ScreenFactory::makerOf<ChatSettingsScreen>},
        {&Screens::ChatUsersScreen, &ScreenFactory::makerOf<ChatUsersScreen>},
        {&Screens::SelectBackgroundScreen, &ScreenFactory::makerOf<SelectBackgroundScreen>},
        {&Screens::SelectBotScreen, &ScreenFactory::makerOf<SelectBotScreen>},
        {&Screens::SelectContactsScreen, &ScreenFactory::makerOf<SelectContactsScreen>},
        {&Screens::TalkScreenRecognition, &ScreenFactory::makerOf<TalkScreenRecognition>},
        {&Screens::VideoRecognitionScreen, &ScreenFactory::makerOf<VideoRecognitionScreen>},
        {&Screens::ScreenVideoSettingsDialog, &ScreenFactory::makerOf<ScreenVideoSettingsDialog>},
        {&Screens::InnerCallsScreen, &ScreenFactory::makerOf<InnerCallsScreen>},
        {&Screens::SelectAdresseeScreen, &ScreenFactory::makerOf<SelectAdresseeScreen>},
        {&Screens::InnerChatScreen, &ScreenFactory::makerOf<InnerChatScreen>},
        {&Screens::InnerChannelsScreen, &ScreenFactory::makerOf<InnerChannelsScreen>},
        {&Screens::InnerContactScreen, &ScreenFactory::makerOf<InnerContactScreen>},
        {&Screens::InnerQuestionsScreen, &ScreenFactory::makerOf<InnerQuestionsScreen>},
        {&Screens::QuestionCreateUpdateScreen, &ScreenFactory::makerOf<QuestionCreateUpdateScreen>},
        {&Screens::QuestionRulesDialog, &ScreenFactory::makerOf<QuestionRulesDialog>},
        {&Screens::ScreenQuestionRulesPopup, &ScreenFactory::makerOf<ScreenQuestionRulesPopup>},
        {&Screens::ScreenExtraTipsPopup, &ScreenFactory::makerOf<ScreenExtraTipsPopup>},
        {&Screens::ScreenSecretPopup, &ScreenFactory::makerOf<ScreenSecretPopup>},
        {&Screens::ScreenLanguagesPopup, &ScreenFactory::makerOf<ScreenLanguagesPopup>},
        {&Screens::EmergencyScreen, &ScreenFactory::makerOf<EmergencyScreen>},
        {&Screens::AttachScreen, &ScreenFactory::makerOf<AttachScreen>},
        {&Screens::AttachCameraScreen, &ScreenFactory::makerOf<AttachCameraScreen>},
        {&Screens::AttachGiftScreen, &ScreenFactory::makerOf<AttachGiftScreen>},
        {&Screens::AttachVoiceScreen, &ScreenFactory::makerOf<AttachVoiceScreen>},
        {&Screens::SmilesScreen, &ScreenFactory::makerOf<SmilesScreen>},
        {&Screens::InnerSmileScreen1, &ScreenFactory::makerOf<InnerSmileScreen>},
        {&Screens::InnerSmileScreen2, &ScreenFactory::makerOf<InnerSmileScreen>},
        {&Screens::StickersScreen, &ScreenFactory::makerOf<StickersScreen>},
        {&Screens::InnerStickerScreen1, &ScreenFactory::makerOf<InnerStickerScreen>},
        {&Screens::InnerStickerScreen2, &ScreenFactory::makerOf<InnerStickerScreen>},
        {&Screens::ScreenAddInvoiceDialog, &ScreenFactory::makerOf<ScreenAddInvoiceDialog>},
        {&Screens::ScreenAddPuzzleDialog, &ScreenFactory::makerOf<ScreenAddPuzzleDialog>},
        {&Screens::BanInfoPopup, &ScreenFactory::makerOf<BanInfoPopup>},
        {&Screens::BanUserPopup, &ScreenFactory::makerOf<BanUserPopup>},
        {&Screens::KickUserPopup, &ScreenFactory::makerOf<KickUserPopup>},
        {&Screens::RemoveModeratorUserPopup, &ScreenFactory::makerOf<RemoveModeratorUserPopup>},
        {&Screens::SetModeratorUserPopup, &ScreenFactory::makerOf<SetModeratorUserPopup>},
        {&Screens::UnbanUserPopup, &ScreenFactory::makerOf<UnbanUserPopup>},
        {&Screens::CreateGiftPopup, &ScreenFactory::makerOf<CreateGiftPopup>},
        {&Screens::GiftInfoScreen, &ScreenFactory::makerOf<GiftInfoScreen>},
        {&Screens::GiftsTutorialScreen, &ScreenFactory::makerOf<GiftsTutorialScreen>},
        {&Screens::ScreenAlertDialog, &ScreenFactory::makerOf<ScreenAlertDialog>},
        {&Screens::ScreenAlertTextDialog, &ScreenFactory::makerOf<ScreenAlertTextDialog>},
        {&Screens::ScreenLinksDialog, &ScreenFactory::makerOf<ScreenLinksDialog>},
        {&Screens::ScreenNotificationDialog, &ScreenFactory::makerOf<ScreenNotificationDialog>},
        {&Screens::ScreenPayDialog, &ScreenFactory::makerOf<ScreenPayDialog>},
        {&Screens::ScreenPayPassDialog, &ScreenFactory::makerOf<ScreenPayPassDialog>},
        {&Screens::ScreenChangePayPassDialog, &ScreenFactory::makerOf<ScreenChangePayPassDialog>},
        {&Screens::ScreenSetPinDialog, &ScreenFactory::makerOf<ScreenSetPinDialog>},
        {&Screens::ScreenSecureCodeDialog, &ScreenFactory::makerOf<ScreenSecureCodeDialog>},
        {&Screens::ScreenWebViewDialog, &ScreenFactory::makerOf<ScreenWebViewDialog>},
        {&Screens::ScreenVerifyDialog, &ScreenFactory::makerOf<ScreenVerifyDialog>},
        {&Screens::ScreenActivateCardDialog, &ScreenFactory::makerOf<ScreenActivateCardDialog>},
        {&Screens::ScreenSelectItemPopup, &ScreenFactory::makerOf<ScreenSelectItemPopup>},
        {&Screens::DialogDropDown, &ScreenFactory::makerOf<DialogDropDown>},
        {&Screens::ScreenCountryPicker, &ScreenFactory::makerOf<ScreenCountryPicker>},
        {&Screens::ScreenPhonePicker, &ScreenFactory::makerOf<ScreenPhonePicker>},
        {&Screens::InfoDialog, &ScreenFactory::makerOf<InfoDialog>},
        {&Screens::PaymentsScreen, &ScreenFactory::makerOf<PaymentsScreen>},
        {&Screens::PaymentsHomeScreen, &ScreenFactory::makerOf<PaymentsHomeScreen>},
        {&Screens::PaymentsHistoryScreen, &ScreenFactory::makerOf<PaymentsHistoryScreen>},
        {&Screens::PaymentsWalletDetailsScreen, &ScreenFactory::makerOf<PaymentsWalletDetailsScreen>},
        {&Screens::PaymentsTransactionDetailsScreen, &ScreenFactory::makerOf<PaymentsTransactionDetailsScreen>},
        {&Screens::PaymentsCreateWalletScreen, &ScreenFactory::makerOf<PaymentsCreateWalletScreen>},
        {&Screens::PaymentsQENLimitsScreen, &ScreenFactory::makerOf<PaymentsQENLimitsScreen>},
        {&Screens::PaymentsSettingsScreen, &ScreenFactory::makerOf<PaymentsSettingsScreen>},
        {&Screens::PaymentsSettingsPersonalDetailsScreen, &ScreenFactory::makerOf<PaymentsSettingsPersonalDetailsScreen>},
        {&Screens::PaymentsSettingsWebViewScreen, &ScreenFactory::makerOf<PaymentsSettingsWebViewScreen>},
        {&Screens::PaymentsSettingsChangePassScreen, &ScreenFactory::makerOf<PaymentsSettingsChangePassScreen>},
        {&Screens::PaymentsSettingsOneClickScreen, &ScreenFactory::makerOf<PaymentsSettingsOneClickScreen>},
        {&Screens::PaymentsSettingsVerificationLimitsScreen,
            &ScreenFactory::makerOf<PaymentsSettingsVerificationLimitsScreen>},
    };
    // The pointer is set once, so each call returns the same table. Inserting into a std::map
    // leaves references to it and to its other entries valid.
    return *table;
}
}

// Only looks the address up; no screen is made and no row is added. Use it before create() when
// the identity may lack a maker, for instance one that is registered through add() at a later
// time.
bool ScreenFactory::knows(const ScreenClass& screen) { return makers().contains(&screen); }

// at() finds the maker and the last pair of parentheses runs it: Screens::InnerStickerScreen2
// leads to the maker of InnerStickerScreen. For an identity without a row, at() throws
// std::out_of_range, whereas operator[] would insert an empty maker and make knows() answer true
// from then on. The caller gets the object as a BaseScreen and still has to give it its size and
// data and to activate it, in the order BaseScreen expects.
std::shared_ptr<BaseScreen> ScreenFactory::create(const ScreenClass& screen) { return makers().at(&screen)(); }

// Inserts a row or replaces the present one, built-in rows included, without telling which of the
// two happened. Screens made earlier are not touched; only later create() calls use the new maker.
// The table stores the address of the identity, so that object must live as long as the process,
// as a static one does; a temporary would leave a dangling key. The maker must be callable, since
// it is stored unchecked and first run in create().
void ScreenFactory::add(const ScreenClass& screen, Maker maker) { makers()[&screen] = maker; }
