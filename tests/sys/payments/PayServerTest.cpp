/*
 * Checks method, path, fields and call ID of the requests to the payment server without sending
 * any. Each row of a table makes one call; the request comes back to note(), which writes it down
 * as one line of text, and the test compares that line with the row.
 */
#include "sys/payments/PayServer.h"

#include "sys/payments/PayConfig.h"
#include "utils/Json.h"

#include <gtest/gtest.h>

namespace {
const QString address = "https://localhost/api/";
// The last request as text. It lives outside the test because note() is a plain function and has
// no other place to leave its result.
QString asked;

// Without a connection the request comes back at once.
void note(const PayRespond& respond)
{
    const PayRequest& request = respond.savedRequestData;
    // The path is cut off by the length of the address, which gives the right text only if the URL
    // begins with it.
    EXPECT_TRUE(request.url.startsWith(address));
    // A JSON object in Qt keeps its keys sorted, so the expected fields stand in alphabetical
    // order, whatever order the call sets them in.
    asked
        = QString::fromLatin1(request.method) + ' ' + request.url.mid(address.size()) + ' ' + Json::write(request.data);
    // Marks only the rows that pass this ID themselves, which shows that it is handed on.
    if (request.callID == "id")
        asked += " id";
}
}

TEST(PayServerTest, eachThingHasItsAddressAndItsFields)
{
    PayConfig::current().PAY_API_URL = address;
    // The calls capture nothing and so fit into plain function pointers. The rows also fix two
    // rules: an empty code is left out while an empty message is sent, and an ID within a path is
    // encoded, so that "4/1 2" becomes 4%2F1%202 and its slash doesn't split the path.
    const struct {
        bool (*call)();
        const char* request;
    } cases[] = {
        {[] { return PayServer::call_loginStepOne(&note, "41", "p"); }, R"(POST login {"password":"p","phone":"41"})"},
        {[] { return PayServer::call_loginStepTwo(&note, "41", "p", "1"); },
            R"(POST login {"code":"1","password":"p","phone":"41"})"},
        {[] { return PayServer::call_forgotStepOne(&note, "41", "a@b"); },
            R"(POST forgot {"email":"a@b","phone":"41"})"},
        {[] { return PayServer::call_forgotStepTwo(&note, "41", "a@b", "t", "1"); },
            R"(POST forgot {"code":"1","email":"a@b","phone":"41","token":"t"})"},
        {[] { return PayServer::call_registerStepOne(&note, "A", "B", "41", "CH", "a@b"); },
            R"(POST registration {"country":"CH","email":"a@b","firstname":"A","lastname":"B","phone":"41"})"},
        {[] { return PayServer::call_registerStepTwo(&note, "A", "B", "41", "CH", "a@b", "t", "1"); },
            R"(POST registration {"country":"CH","email":"a@b","email_code":"1","firstname":"A","lastname":"B","phone":"41","token":"t"})"},
        {[] { return PayServer::call_registerStepThree(&note, "A", "B", "41", "CH", "a@b", "t", "1"); },
            R"(POST registration {"country":"CH","email":"a@b","firstname":"A","lastname":"B","phone":"41","sms_code":"1","token":"t"})"},
        {[] { return PayServer::call_getPendingTransfers(&note, "41", "id"); },
            R"(GET account/pending-transfers {"phone":"41"} id)"},
        {[] { return PayServer::call_getAccountVerification(&note); }, "GET account/verification {}"},
        {[] { return PayServer::call_getAccountCards(&note); }, "GET account/cards {}"},
        {[] { return PayServer::call_getAccountCardsSpecific(&note, "4/1 2"); }, "GET account/cards/4%2F1%202 {}"},
        {[] { return PayServer::call_putMoneyTransfer(&note, "001", "002", 10.5, "EUR"); },
            R"(PUT money/transfer {"amount":10.5,"currency":"EUR","from":"001","to":"002"})"},
        {[] { return PayServer::call_putMoneySend(&note, "001", "+41", "phone", 5, "EUR", "", "Hi", "id"); },
            R"(PUT money/send {"amount":5,"currency":"EUR","from":"001","message":"Hi","to":"+41","to_type":"phone"} id)"},
        {[] { return PayServer::call_putMoneySend(&note, "001", "+41", "phone", 6, "EUR", "7", "", "id"); },
            R"(PUT money/send {"amount":6,"code":"7","currency":"EUR","from":"001","message":"","to":"+41","to_type":"phone"} id)"},
        {[] { return PayServer::call_putMoneySendFromUIDToUID(&note, "001", "u1", "u2", 5, "EUR", "", "id"); },
            R"(PUT money/send {"amount":5,"currency":"EUR","from":"001","from_uid":"u1","message":"","to":"u2","to_type":"bquid"} id)"},
        {[] { return PayServer::call_postMoneyHistory(&note, "op?1"); }, "POST money/history/op%3F1 {}"},
    };
    for (const auto& row : cases) {
        EXPECT_TRUE(row.call());
        // Relies on note() having run before the call returned; otherwise the text of the previous
        // row would still be here.
        EXPECT_EQ(asked, row.request);
    }
    // The configuration is shared, and later tests in the same process must not find this address
    // in it.
    PayConfig::current().PAY_API_URL = QString();
}
