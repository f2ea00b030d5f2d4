/*
 * Covers writing JSON as pure ASCII, reading any kind of root, and telling broken text from valid
 * JSON.
 */
#include "utils/Json.h"

#include <QJsonObject>
#include <gtest/gtest.h>

TEST(JsonTest, writesAsciiThatReadsBackAsTheSameText)
{
    const QString text = QString::fromUtf8("a~\x7f é 中 😀 \" \\ \n");
    const QString json = Json::writeAscii(QJsonObject {{"q", text}});
    // The emoji lies beyond 16 bits and takes two escapes, a surrogate pair.
    EXPECT_EQ(R"({"q":"a~\u007f \u00e9 \u4e2d \ud83d\ude00 \" \\ \n"})", json.toStdString());
    EXPECT_EQ(text, Json::parse(json)["q"].toString());
}

TEST(JsonTest, readsAndWritesAnyRoot)
{
    for (const char* json : {"5", "\"a\"", "null", "true", "[]", "[1,2]", "{\"a\":[{}]}"})
        EXPECT_EQ(json, Json::write(Json::parse(json)).toStdString());
    EXPECT_TRUE(Json::parse(" \r\n{ \"a\" : 1 }\n").isObject());
}

TEST(JsonTest, whatIsNoJsonIsUndefined)
{
    // Undefined marks failure because null is itself a valid root.
    for (const char* text : {"", " ", "1,2", "{", "{\"a\":1}x", "],[", "<html>"})
        EXPECT_TRUE(Json::parse(text).isUndefined()) << text;
}
