/*
 * Fills the log beyond its 200 lines and checks that the oldest ones go, that the newest stands
 * first and that clearing leaves the bare header.
 */
#include "sys/echo/echo.h"
#include "sys/echo/EchoParser.h"

#include <QStringList>

#include <gtest/gtest.h>

TEST(EchoTest, theRingKeepsTheNewestLines)
{
    const QString empty = EchoParser::stock();
    for (int i = 0; i <= 200; ++i)
        echo("Test", "line", QString::number(i));
    echo("Test", {}, {}, true);
    const QStringList lines = EchoParser::stock().split('\n');
    ASSERT_EQ(lines.size(), 203) << "a line feed, the header, 200 lines, a line feed";
    EXPECT_TRUE(lines[2].endsWith("| {color:red}ERR{color} | Test | UNKNOWN | null |")) << lines[2].toStdString();
    // 202 lines were written, so "0" and "1" are gone and "2" is the oldest.
    EXPECT_TRUE(lines[201].endsWith(" | LOG | Test | line | 2 |")) << lines[201].toStdString();
    EXPECT_EQ(EchoParser::lastMessage(), lines[3]);
    EchoParser::clearStock();
    EXPECT_EQ(EchoParser::stock(), empty);
}
