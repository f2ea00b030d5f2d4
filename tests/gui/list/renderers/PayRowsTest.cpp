/*
 * Turns JSON records of wallets, operations and cards into list rows and compares the texts on the
 * stage with the expected ones. shown() makes the whole round: it wraps each object in a
 * PayRecord, gives the rows to the list with one renderer, lets frames pass and returns the texts.
 * The list lives through the whole test, so a second call of shown() also reveals what the earlier
 * rows left behind. The last test needs no stage and checks how the scheme of a card is read from
 * its number.
 */
#include "gui/list/List.h"
#include "gui/list/renderers/ListPayCard.h"
#include "gui/list/renderers/ListPayCardAdvanced.h"
#include "gui/list/renderers/ListPayHistory.h"
#include "gui/list/renderers/ListPayMyCard.h"
#include "gui/list/renderers/ListPayTransactionDetail.h"
#include "gui/list/renderers/ListPayWalletDetail.h"
#include "gui/list/renderers/ListPayWalletItem.h"
#include "gui/list/renderers/ListPayWalletItemAdvanced.h"
#include "support/StageTest.h"
#include "sys/payments/CardCommon.h"
#include "sys/payments/vo/PayRecord.h"

#include <QJsonArray>

class PayRowsTest : public StageTest {
protected:
    PayRowsTest()
    {
        stage().addChild(list->view());
        list->setWidthAndHeight(500, 900);
    }
    // Runs before the base class is destroyed, so the list ends while its stage still exists.
    ~PayRowsTest() override { list->dispose(); }

    // The texts of all rows come back in one list, without a hint which row they belong to. Tests
    // with several rows therefore need values that differ, or count them.
    QStringList shown(const std::vector<QJsonObject>& records, RendererClass renderer)
    {
        List::Rows rows;
        for (const QJsonObject& record : records)
            rows.push_back(make<PayRecord>(record));
        list->setData(rows, renderer);
        frames();
        return texts();
    }
    int rowHeight(int row) { return list->getItemByNum(row)->height(); }

    const std::shared_ptr<List> list = make<List>("Payments");
};

TEST_F(PayRowsTest, aWalletIsNamedByItsIban)
{
    const QJsonObject wallet {{"ACCOUNT_NUMBER", "2003004005000018"}, {"BALANCE", "1234.56"}, {"CURRENCY", "EUR"}};
    QJsonObject swiss = wallet;
    swiss["IBAN"] = "CH5308888000123456789";
    QJsonObject rich = wallet;
    rich["BALANCE"] = "12345678901234567890.00";
    const QStringList small = shown({wallet, swiss, rich}, rendererOf<ListPayWalletItem>);
    EXPECT_TRUE(small.contains("**** 05000018"));
    EXPECT_TRUE(small.contains("CH53....6789"));
    EXPECT_TRUE(small.contains("1234") && small.contains(".56"));
    // The first and the third wallet have the same number and no IBAN, so a count of 1 means that
    // the third one left its number out in favour of the balance.
    EXPECT_EQ(small.count("**** 05000018"), 1) << "a number must give way to a long balance";

    const QStringList large = shown({wallet, swiss}, rendererOf<ListPayWalletItemAdvanced>);
    // The large row shows the number in full, in groups of 4, 4 and 8 digits, and the IBAN without
    // dots.
    EXPECT_TRUE(large.contains("2003 0040 05000018"));
    EXPECT_TRUE(large.contains("CH5308888000123456789"));
}

TEST_F(PayRowsTest, aBalanceAlwaysHasCents)
{
    // Cents are filled up to two digits but not cut: "12.5" gives ".50", while "12.345" keeps
    // ".345". A missing whole part becomes "0".
    for (const auto& [balance, whole, fraction] : {std::array<QString, 3> {"0", "0", ".00"}, {"12", "12", ".00"},
             {"12.5", "12", ".50"}, {".5", "0", ".50"}, {"12.345", "12", ".345"}}) {
        // The detail row reads its fields in small letters, the wallet row below in capitals, so
        // each balance is written both ways.
        QStringList row = shown(
            {{{"itype", "wallet"}, {"balance", balance}, {"currency", "EUR"}}}, rendererOf<ListPayWalletDetail>);
        EXPECT_TRUE(row.contains(whole) && row.contains(fraction)) << balance.toStdString();
        row = shown({{{"BALANCE", balance}, {"CURRENCY", "EUR"}}}, rendererOf<ListPayWalletItem>);
        EXPECT_TRUE(row.contains(whole) && row.contains(fraction)) << balance.toStdString();
    }
}

TEST_F(PayRowsTest, rowsOfAnOperationShowWhatItHolds)
{
    const QJsonObject message {{"key", "Message:"}, {"description", "<b>1 EUR</b>"}};
    const QStringList row = shown({{{"itype", "description"}, {"data", QJsonArray {message}}},
                                      {{"itype", "description"}, {"isLast", true}, {"btnType", "Incoming Transfer"}},
                                      {{"itype", "transaction"}, {"TYPE", "DEPOSIT"}, {"AMOUNT", "-9.20"},
                                          {"CURRENCY", "CHF"}, {"ORIG_AMOUNT", "10.00"}, {"ORIG_CURRENCY", "EUR"}}},
        rendererOf<ListPayTransactionDetail>);
    // The description has to appear with its tags, as plain text and not as markup.
    EXPECT_TRUE(row.contains("<b>1 EUR</b>"));
    EXPECT_TRUE(row.contains("Send Back"));
    // The original amount comes without a sign and takes over that of AMOUNT, so "10.00" is shown
    // as -10.00.
    EXPECT_TRUE(row.contains("-10.00 EUR → -9.20 CHF"));
    EXPECT_TRUE(row.contains("Deposit"));
}

TEST_F(PayRowsTest, aProtectedOperationIsTagged)
{
    const QJsonObject plain {{"TYPE", "WITHDRAWAL FEE"}, {"STATUS", "CANCELLED"}, {"AMOUNT", "0.00"},
        {"CURRENCY", "EUR"}, {"DESCRIPTION", "Every day"}, {"CODE_SECURED", true}};
    QJsonObject tagged = plain;
    tagged["STATUS"] = "PENDING";
    const QStringList row = shown({plain, tagged}, rendererOf<ListPayHistory>);
    EXPECT_EQ(row.count("Withdrawal fee"), 2);
    // contains() compares whole texts, so ".00" would be found only as a field of its own, which
    // is how a row shows the cents of an amount.
    EXPECT_FALSE(row.contains("CANCELLED") || row.contains(".00"));
    EXPECT_TRUE(row.contains("PENDING"));
    // The two records differ in their status alone, so the additional height comes from it.
    EXPECT_GT(rowHeight(1), rowHeight(0));
}

TEST_F(PayRowsTest, cardsShowNoMoreOfTheirNumberThanTheyHave)
{
    const QJsonObject prepaid {{"masked", "529900******1234"}, {"status_name", "Active"}, {"available", "80.00"},
        {"currency", "EUR"}, {"programme", "PLASTIC"}, {"valid", "12/28"}};
    const QJsonObject own {{"number", "411111******1111"}, {"ccy", "EUR"}, {"status", "VERIFIED"}, {"available", "5"}};
    QStringList row = shown({prepaid, own, {{"number", 0}}}, rendererOf<ListPayCard>);
    EXPECT_TRUE(row.contains(".... 1234"));
    EXPECT_TRUE(row.contains("4111 11** **** 1111"));
    EXPECT_TRUE(row.contains("Issue new prepaid card"));
    // The 5 is what the card has available, which this row must not show, unlike the digits of its
    // number.
    EXPECT_FALSE(shown({own}, rendererOf<ListPayMyCard>).contains("5"));

    row = shown({prepaid}, rendererOf<ListPayCardAdvanced>);
    EXPECT_TRUE(row.contains("Active plastic card"));
    row = shown({{{"status", "O"}, {"created", "2026-01-05"}}}, rendererOf<ListPayCardAdvanced>);
    // The date may share a field with its title or stand in one of its own, and both are accepted.
    EXPECT_TRUE(row.contains("ORDER DATE:\n2026-01-05") || row.join(' ').contains("2026-01-05"));
    EXPECT_FALSE(row.contains("12/28")) << "of the card drawn before";
}

TEST(CardCommonTest, theSchemeFollowsFromTheNumber)
{
    // Beginning and length decide together: 4026 with 16 digits is visa-electron, with three
    // digits fewer only visa. Neighbouring beginnings can differ, as 6767 gives nothing and 6768
    // maestro. Stars count towards the length, so a masked number is still recognized as long as
    // its beginning can be read.
    for (const auto& [number, scheme] : {std::pair<const char*, const char*> {"4026111111111111", "visa-electron"},
             {"4026111111111", "visa"}, {"5012111111111111", "maestro"}, {"5001111111111111", "mastercard"},
             {"6767111111111111", ""}, {"6768111111111111", "maestro"}, {"411111******1111", "visa"},
             {"4111111111111111111", ""}, {"551111111111", ""}, {"****************", ""}, {"", ""}})
        EXPECT_EQ(CardCommon::getTypeCardByNumberCard(number), QString(scheme)) << number;
}
