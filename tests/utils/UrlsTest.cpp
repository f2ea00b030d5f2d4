/*
 * Checks how addresses are built from parameters, encoded for a proxy and stripped of keys before
 * logging.
 */
#include "utils/Urls.h"

#include <gtest/gtest.h>

TEST(UrlsTest, valuesStayValues)
{
    EXPECT_EQ("https://h/?method=files.get&uid=Ab_1-9.x&thumb=1",
        Urls::build("https://h/", {{"method", "files.get"}, {"uid", "Ab_1-9.x"}, {"thumb", "1"}}).toStdString());
    // Escaping keeps a value from adding parameters of its own or starting a fragment. The é
    // becomes its two UTF-8 bytes.
    EXPECT_EQ("https://h/?uid=x%26method%3Dauth.logout%23%2B%25%20%C3%A9",
        Urls::build("https://h/", {{"uid", QString::fromUtf8("x&method=auth.logout#+% é")}}).toStdString());
}

TEST(UrlsTest, proxyFormOfAddresses)
{
    // Here é becomes a single %E9, and characters above one byte take the %u form.
    EXPECT_EQ("http%3A//a.b/%E9%u4E2D%0A%3Fx@*_+-",
        Urls::encodeForProxy(QString::fromUtf8("http://a.b/é中\n?x@*_+-")).toStdString());
}

TEST(UrlsTest, logsNoKeys)
{
    // The parameter's name stays and its value goes, also inside an encoded address, where %26
    // ends the value. From the [~~!!!~~] marker on, everything is dropped.
    const std::pair<const char*, const char*> cases[] = {
        {"https://h/?method=files.get&key=SECRET&uid=1", "https://h/?method=files.get&key=&uid=1"},
        {"https://h/?key=SEC%2BRET", "https://h/?key="},
        {"https://h/?authKey=SECRET#a", "https://h/?authKey=#a"},
        {"https://h/?url=https%3A//i/%3Fkey%3DSECRET%26uid%3D1", "https://h/?url=https%3A//i/%3Fkey%3D%26uid%3D1"},
        {"https://h/?uid=1[~~!!!~~]SECRET", "https://h/?uid=1"},
        {"https://h/?uid=1%5B~~!!!~~%5DSECRET", "https://h/?uid=1"},
        {"https://h/pages/card?id=1&sid=SEC%2FRET%3D&lang=en", "https://h/pages/card?id=1&sid=&lang=en"},
        {"no reply from https://h/?key=SECRET in time", "no reply from https://h/?key= in time"},
    };
    for (const auto& [text, logged] : cases)
        EXPECT_EQ(logged, Urls::forLog(text).toStdString());
}
