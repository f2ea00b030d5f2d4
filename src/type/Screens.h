#pragma once

#include "type/ScreenClass.h"

// Every screen and dialog of the app. `screens/base/ScreenFactory` says which of them can be made.
struct Screens {
    static constexpr ScreenClass BaseScreen {"BaseScreen"};
    // What one reaches from the payments without leaving them. The questionnaire stays outside: chats open it, too.
    static constexpr ScreenClass PaymentsArea {"PaymentsArea", &BaseScreen};

    // Main screens
    static constexpr ScreenClass RootScreen {"RootScreen", &BaseScreen};
    static constexpr ScreenClass AuthScreen {"AuthScreen", &BaseScreen};
    static constexpr ScreenClass ChatScreen {"ChatScreen", &BaseScreen};
    static constexpr ScreenClass PaymentsScreen {"PaymentsScreen", &PaymentsArea};
    static constexpr ScreenClass UserProfileScreen {"UserProfileScreen", &BaseScreen};
    static constexpr ScreenClass SelectContactsScreen {"SelectContactsScreen", &BaseScreen};
    static constexpr ScreenClass SelectAdresseeScreen {"SelectAdresseeScreen", &BaseScreen};
    static constexpr ScreenClass SelectBotScreen {"SelectBotScreen", &BaseScreen};
    static constexpr ScreenClass SelectBackgroundScreen {"SelectBackgroundScreen", &BaseScreen};
    static constexpr ScreenClass ChatSettingsScreen {"ChatSettingsScreen", &BaseScreen};
    static constexpr ScreenClass ChatUsersScreen {"ChatUsersScreen", &BaseScreen};
    static constexpr ScreenClass ChannelSettingsScreen {"ChannelSettingsScreen", &BaseScreen};
    static constexpr ScreenClass ChannelInfoScreen {"ChannelInfoScreen", &BaseScreen};
    static constexpr ScreenClass ChannelInfoModeratorScreen {"ChannelInfoModeratorScreen", &BaseScreen};
    static constexpr ScreenClass ChannelCreateSettingsScreen {"ChannelCreateSettingsScreen", &BaseScreen};
    static constexpr ScreenClass CreateChannelDisclaimerScreen {"CreateChannelDisclaimerScreen", &BaseScreen};
    static constexpr ScreenClass SearchChannelScreen {"SearchChannelScreen", &BaseScreen};
    static constexpr ScreenClass FindUserScreen {"FindUserScreen", &BaseScreen};
    static constexpr ScreenClass StartChatByPhoneScreen {"StartChatByPhoneScreen", &BaseScreen};
    static constexpr ScreenClass QuestionCreateUpdateScreen {"QuestionCreateUpdateScreen", &BaseScreen};
    static constexpr ScreenClass UserQuestionsStatScreen {"UserQuestionsStatScreen", &BaseScreen};
    static constexpr ScreenClass ReferralProgramScreen {"ReferralProgramScreen", &BaseScreen};
    static constexpr ScreenClass ReferralInvitesListScreen {"ReferralInvitesListScreen", &BaseScreen};
    static constexpr ScreenClass PaidBanUsersListScreen {"PaidBanUsersListScreen", &BaseScreen};
    static constexpr ScreenClass EditUserInfoScreen {"EditUserInfoScreen", &BaseScreen};
    static constexpr ScreenClass EmergencyScreen {"EmergencyScreen", &BaseScreen};
    static constexpr ScreenClass CallScreen {"CallScreen", &BaseScreen};
    static constexpr ScreenClass TalkScreen {"TalkScreen", &BaseScreen};
    static constexpr ScreenClass TalkScreenRecognition {"TalkScreenRecognition", &BaseScreen};
    static constexpr ScreenClass VideoRecognitionScreen {"VideoRecognitionScreen", &BaseScreen};

    // Tabs of the home screen
    static constexpr ScreenClass InnerChatScreen {"InnerChatScreen", &BaseScreen};
    static constexpr ScreenClass InnerChannelsScreen {"InnerChannelsScreen", &BaseScreen};
    static constexpr ScreenClass InnerContactScreen {"InnerContactScreen", &BaseScreen};
    static constexpr ScreenClass InnerCallsScreen {"InnerCallsScreen", &BaseScreen};
    static constexpr ScreenClass InnerQuestionsScreen {"InnerQuestionsScreen", &BaseScreen};
    static constexpr ScreenClass SettingsScreen {"SettingsScreen", &BaseScreen};

    // Payments
    static constexpr ScreenClass PaymentsBaseScreen {"PaymentsBaseScreen", &BaseScreen};
    static constexpr ScreenClass PaymentsHomeScreen {"PaymentsHomeScreen", &BaseScreen};
    static constexpr ScreenClass PaymentsHistoryScreen {"PaymentsHistoryScreen", &BaseScreen};
    static constexpr ScreenClass PaymentsCardsScreen {"PaymentsCardsScreen", &BaseScreen};
    static constexpr ScreenClass PaymentsSendMoneyScreen {"PaymentsSendMoneyScreen", &BaseScreen};
    static constexpr ScreenClass PaymentsDepositeScreen {"PaymentsDepositeScreen", &BaseScreen};
    static constexpr ScreenClass PaymentsWithdrawalScreen {"PaymentsWithdrawalScreen", &BaseScreen};
    static constexpr ScreenClass PaymentsInternalTransferScreen {"PaymentsInternalTransferScreen", &BaseScreen};
    static constexpr ScreenClass PaymentsQENLimitsScreen {"PaymentsQENLimitsScreen", &BaseScreen};
    static constexpr ScreenClass PaymentsSettingsScreen {"PaymentsSettingsScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsSettingsWebViewScreen {"PaymentsSettingsWebViewScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsSettingsChangePassScreen {"PaymentsSettingsChangePassScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsSettingsPersonalDetailsScreen {
        "PaymentsSettingsPersonalDetailsScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsSettingsVerificationLimitsScreen {
        "PaymentsSettingsVerificationLimitsScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsSettingsOneClickScreen {"PaymentsSettingsOneClickScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsBaseScreenTemplete {"PaymentsBaseScreenTemplete", &PaymentsArea};
    static constexpr ScreenClass PaymentsWalletDetailsScreen {"PaymentsWalletDetailsScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsCreateWalletScreen {"PaymentsCreateWalletScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsTransactionDetailsScreen {"PaymentsTransactionDetailsScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsCreateCardScreen {"PaymentsCreateCardScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsCardDetailsScreen {"PaymentsCardDetailsScreen", &PaymentsArea};
    static constexpr ScreenClass PaymentsCardDetailsScreenNew {"PaymentsCardDetailsScreenNew", &PaymentsArea};
    static constexpr ScreenClass PaymentsMyCardDetailsScreenNew {"PaymentsMyCardDetailsScreenNew", &PaymentsArea};
    static constexpr ScreenClass PaymentsCardTransactionsScreen {"PaymentsCardTransactionsScreen", &PaymentsArea};

    // Panels in place of the keyboard
    static constexpr ScreenClass AttachScreen {"AttachScreen", &BaseScreen};
    static constexpr ScreenClass AttachGiftScreen {"AttachGiftScreen", &BaseScreen};
    static constexpr ScreenClass AttachCameraScreen {"AttachCameraScreen", &BaseScreen};
    static constexpr ScreenClass AttachVoiceScreen {"AttachVoiceScreen", &BaseScreen};
    static constexpr ScreenClass StickersScreen {"StickersScreen", &BaseScreen};
    static constexpr ScreenClass SmilesScreen {"SmilesScreen", &BaseScreen};
    // Two names for one class each, so that a page slides in over the other.
    static constexpr ScreenClass InnerSmileScreen1 {"InnerSmileScreen1", &BaseScreen};
    static constexpr ScreenClass InnerSmileScreen2 {"InnerSmileScreen2", &BaseScreen};
    static constexpr ScreenClass InnerStickerScreen1 {"InnerStickerScreen1", &BaseScreen};
    static constexpr ScreenClass InnerStickerScreen2 {"InnerStickerScreen2", &BaseScreen};

    // Service screens
    static constexpr ScreenClass AppIntroScreen {"AppIntroScreen", &BaseScreen};
    static constexpr ScreenClass EnterPromocodeScreen {"EnterPromocodeScreen", &BaseScreen};
    static constexpr ScreenClass GiftInfoScreen {"GiftInfoScreen", &BaseScreen};
    static constexpr ScreenClass GiftsTutorialScreen {"GiftsTutorialScreen", &BaseScreen};

    // Older dialogs, which hear of their closing; the alerts among them report 0 then
    static constexpr ScreenClass PopupDialogBase {"PopupDialogBase", &BaseScreen};
    static constexpr ScreenClass ScreenAlertTextDialog {"ScreenAlertTextDialog", &PopupDialogBase};
    static constexpr ScreenClass ScreenLinksDialog {"ScreenLinksDialog", &PopupDialogBase};
    static constexpr ScreenClass InfoDialog {"InfoDialog", &PopupDialogBase};
    static constexpr ScreenClass QuestionRulesDialog {"QuestionRulesDialog", &PopupDialogBase};
    static constexpr ScreenClass ScreenWebViewDialog {"ScreenWebViewDialog", &PopupDialogBase};
    static constexpr ScreenClass ScreenSetPinDialog {"ScreenSetPinDialog", &PopupDialogBase};
    static constexpr ScreenClass ScreenChangePayPassDialog {"ScreenChangePayPassDialog", &PopupDialogBase};
    static constexpr ScreenClass ScreenAlertDialog {"ScreenAlertDialog", &PopupDialogBase};
    static constexpr ScreenClass ScreenPayPassDialog {"ScreenPayPassDialog", &ScreenAlertDialog};
    static constexpr ScreenClass ScreenPayPassTouchIDDialog {"ScreenPayPassTouchIDDialog", &ScreenAlertDialog};
    static constexpr ScreenClass ScreenUseTouchIDDialog {"ScreenUseTouchIDDialog", &ScreenAlertDialog};
    static constexpr ScreenClass ScreenSecureCodeDialog {"ScreenSecureCodeDialog", &ScreenAlertDialog};
    static constexpr ScreenClass ScreenVerifyDialog {"ScreenVerifyDialog", &ScreenAlertDialog};
    static constexpr ScreenClass ScreenActivateCardDialog {"ScreenActivateCardDialog", &ScreenAlertDialog};
    static constexpr ScreenClass ScreenAddInvoiceDialog {"ScreenAddInvoiceDialog", &ScreenAlertDialog};
    static constexpr ScreenClass ScreenAddPuzzleDialog {"ScreenAddPuzzleDialog", &ScreenAlertDialog};
    static constexpr ScreenClass ScreenAlertQuestionActionsDialog {
        "ScreenAlertQuestionActionsDialog", &ScreenAlertDialog};
    static constexpr ScreenClass ScreenNotificationDialog {"ScreenNotificationDialog", &ScreenAlertDialog};
    static constexpr ScreenClass SendEmailDialog {"SendEmailDialog", &ScreenAlertDialog};
    static constexpr ScreenClass EditUserNameDialog {"EditUserNameDialog", &ScreenAlertDialog};

    // Newer dialogs
    static constexpr ScreenClass DialogBaseScreen {"DialogBaseScreen", &BaseScreen};
    static constexpr ScreenClass ScreenSelectItemPopup {"ScreenSelectItemPopup", &DialogBaseScreen};
    static constexpr ScreenClass ScreenExtraTipsPopup {"ScreenExtraTipsPopup", &DialogBaseScreen};
    static constexpr ScreenClass ScreenSecretPopup {"ScreenSecretPopup", &DialogBaseScreen};
    static constexpr ScreenClass ScreenLanguagesPopup {"ScreenLanguagesPopup", &DialogBaseScreen};
    static constexpr ScreenClass ScreenQuestionInfoPopup {"ScreenQuestionInfoPopup", &DialogBaseScreen};
    static constexpr ScreenClass ScreenQuestionRulesPopup {"ScreenQuestionRulesPopup", &DialogBaseScreen};

    // Dialogs with frames of their own
    static constexpr ScreenClass ScreenPayDialog {"ScreenPayDialog", &BaseScreen};
    static constexpr ScreenClass ScreenPayMyCardDialog {"ScreenPayMyCardDialog", &ScreenPayDialog};
    static constexpr ScreenClass DialogDropDown {"DialogDropDown", &BaseScreen};
    static constexpr ScreenClass ScreenCountryPicker {"ScreenCountryPicker", &BaseScreen};
    static constexpr ScreenClass ScreenPhonePicker {"ScreenPhonePicker", &BaseScreen};
    static constexpr ScreenClass ScreenCreateChatByPhoneDialog {"ScreenCreateChatByPhoneDialog", &BaseScreen};
    static constexpr ScreenClass ScreenVideoSettingsDialog {"ScreenVideoSettingsDialog", &BaseScreen};
    static constexpr ScreenClass ScreenQuestionsDialog {"ScreenQuestionsDialog", &BaseScreen};
    static constexpr ScreenClass ScreenQuestionReactionsDialog {"ScreenQuestionReactionsDialog", &BaseScreen};

    // User popups
    static constexpr ScreenClass UserPopup {"UserPopup", &BaseScreen};
    static constexpr ScreenClass BanUserPopup {"BanUserPopup", &UserPopup};
    static constexpr ScreenClass UnbanUserPopup {"UnbanUserPopup", &UserPopup};
    static constexpr ScreenClass KickUserPopup {"KickUserPopup", &UserPopup};
    static constexpr ScreenClass SetModeratorUserPopup {"SetModeratorUserPopup", &UserPopup};
    static constexpr ScreenClass RemoveModeratorUserPopup {"RemoveModeratorUserPopup", &UserPopup};
    static constexpr ScreenClass BanInfoPopup {"BanInfoPopup", &UserPopup};
    static constexpr ScreenClass CreateGiftPopup {"CreateGiftPopup", &BaseScreen};
    static constexpr ScreenClass EnterPromocodePopup {"EnterPromocodePopup", &BaseScreen};
    static constexpr ScreenClass PaidBanUserPopup {"PaidBanUserPopup", &BaseScreen};
    static constexpr ScreenClass PaidUnbanUserPopup {"PaidUnbanUserPopup", &BaseScreen};
    static constexpr ScreenClass PaidBuyProtectionUserPopup {"PaidBuyProtectionUserPopup", &BaseScreen};
    static constexpr ScreenClass PaidProtectionInfoUserPopup {"PaidProtectionInfoUserPopup", &BaseScreen};
};
