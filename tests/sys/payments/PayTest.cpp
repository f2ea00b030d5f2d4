/*
 * Signs a user in, opens the payments and plays his part in the dialogs for the tests built upon
 * it. The constructor starts the managers and listens to their signals; from then on the dialog on
 * show and the fate of each request are noted as they are told, and the tests wait for these notes
 * with untilTrue.
 */
#include "sys/payments/PayTest.h"

#include "data/Value.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/OutgoingMessages.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/SentPayments.h"

#include <QDateTime>

#include <cmath>

PayTest::PayTest()
    : m_owner(make<TextValue>("the dialogs"))
{
    // The clock starts at the real time and can then be moved by a test with Clock::advance.
    Clock::setManual(QDateTime::currentMSecsSinceEpoch());
    NetworkManager::init();
    PayAPIManager::init();
    SentPayments::init();
    OutgoingMessages::init();

    DialogManager::S_SHOW.add(bound(m_owner.get(),
        [this](const ScreenClass* dialog, const std::shared_ptr<ScreenData>& data) { onDialog(dialog, data); }));
    DialogManager::S_CLOSE_DIALOG.add(bound(m_owner.get(), [this] { onDialogClosed(); }));

    const auto note = [this](Signal<QString>& signal, const char* fate) {
        // Fates are appended under the request's ID, so a list reads in the order of the signals.
        signal.add(bound(m_owner.get(), [this, fate](const QString& callID) { m_fates[callID] += fate; }));
    };
    note(PayManager::S_SENT_AGAIN, "sent again");
    note(PayManager::S_GIVEN_UP, "given up");
    note(PayManager::S_ANSWERED, "answered");
}

void PayTest::signIn(const QString& phone)
{
    sendCode(phone);
    ASSERT_TRUE(untilTrue([] { return PayAPIManager::isSwissApiChecked() && PayAPIManager::isEuropeApiChecked(); }));
}

void PayTest::signOut()
{
    Auth::clearAuthorization();
    ASSERT_TRUE(untilTrue([] { return !Auth::hasSession() && !PayAPIManager::configSeted(); }));
}

void PayTest::enterPayments()
{
    PayAPIManager::needSelectAPI = false;
    PayManager::setInsidePaymentsScreenNow(true);
    PayManager::init();
    PayManager::callLogin();
    ASSERT_TRUE(untilTrue([] { return !PayManager::isWaitingForLoggedIn(); }));
}

void PayTest::onDialog(const ScreenClass* dialog, const std::shared_ptr<ScreenData>& data)
{
    m_dialog = dialog;
    // Null when the dialog's data is of another type; answer then fails at its first check.
    m_data = std::dynamic_pointer_cast<DialogData>(data);
}

void PayTest::onDialogClosed()
{
    m_dialog = nullptr;
    m_data.reset();
}

bool PayTest::waitFor(const ScreenClass& dialog)
{
    return untilTrue([&] { return m_dialog == &dialog; });
}

// A dialog reports first and closes then.
void PayTest::answer(int button, const QString& text, const QString& second)
{
    ASSERT_TRUE(m_data);
    // onDialogClosed drops m_data, so the callback has to be called before the dialog is closed.
    m_data->callback(button, text, second);
    DialogManager::closeDialog();
}
