/*
 * Checks how payeeEntry shows a name: markup escaped, a line break made a space, the override mark
 * dropped, isolate marks around it.
 */
#include "sys/payments/summaryEntry.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(SummaryEntryTest, noNameChangesWhatIsConfirmed)
{
    EXPECT_TRUE(
        payeeEntry(u"Anna\u202E</b><br>Amount:\n1"_s).contains(u"\u2068Anna&lt;/b&gt;&lt;br&gt;Amount: 1\u2069"_s));
    const QString longest = payeeEntry(QString(5000, 'W'));
    EXPECT_EQ(longest.count('W'), 80) << "the amount stands below";
}
