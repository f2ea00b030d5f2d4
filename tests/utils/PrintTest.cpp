/*
 * Shows a nested record as nothing until the debug flag is set, then as indented text; the silent
 * case comes first for that reason.
 */
#include "platform/Device.h"
#include "utils/Print_r.h"

#include <QJsonObject>

#include <gtest/gtest.h>

TEST(PrintTest, onlyADebuggingBuildShowsARecord)
{
    const QJsonObject record {{"a", QJsonObject {{"b", 1.5}}}, {"c", QJsonValue::Null}};
    EXPECT_EQ(Print_r::show(record).toStdString(), "");
    Device::facts().debugBuild = true;
    EXPECT_EQ(Print_r::show(record).toStdString(), "\nPRINT_R\n\n  OBJECT: a\n    b = 1.5\n\n c = null\n\n\n");
}
