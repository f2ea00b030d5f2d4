#pragma once

#include "support/ServerTest.h"
#include "sys/dialogManager/DialogData.h"
#include "sys/payments/PayManager.h"
#include "type/ScreenClass.h"

// The payments core of a signed-in user, against the real payments servers. The test answers the dialogs.
class PayTest : public ServerTest {
protected:
    PayTest();

    // With both servers checked and an account of the main one, unless the phone's owner has none. The last two digits
    // say who has what.
    void signIn(const QString& phone = "41791234567");
    void signOut();
    // As if a payments screen was on show.
    void enterPayments();

    static constexpr const char* password = "bank123";

    // The dialog on show; null when there is none.
    const ScreenClass* dialog() const { return m_dialog; }
    bool waitFor(const ScreenClass& dialog);
    void answer(int button, const QString& text = {}, const QString& second = {});
    QString dialogTitle() const { return m_data ? m_data->title : QString(); }
    QString dialogText() const { return m_data ? m_data->text : QString(); }

    // What became of a request, in order: "sent again", "given up", "answered".
    QStringList fateOf(const QString& callID) const { return m_fates.value(callID); }

private:
    void onDialog(const ScreenClass* dialog, const std::shared_ptr<ScreenData>& data);
    void onDialogClosed();

    std::shared_ptr<Object> m_owner;
    const ScreenClass* m_dialog = nullptr;
    std::shared_ptr<DialogData> m_data {};
    QHash<QString, QStringList> m_fates {};
};
