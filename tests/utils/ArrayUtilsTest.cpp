#include "utils/ArrayUtils.h"

#include <gtest/gtest.h>

namespace {
struct Record {
    QString id;
};
}

TEST(ArrayUtilsTest, cyrillicNamesComeFirst)
{
    const QList<QString> names = {"bob", "Ялта", "Алла", "ёлка", "alice", "", "Борис", "Ёж", "Éva", "Bea", {}};
    const QList<QString> sorted = {"Алла", "Борис", "Ялта", "ёлка", "alice", "Bea", "bob", "Éva", "Ёж"};
    EXPECT_EQ(sorted, ArrayUtils::sortArray(names, [](const QString& name) { return name; }));

    QList<std::shared_ptr<Record>> records;
    for (const char* id : {"b", "A"})
        records += std::make_shared<Record>(Record {id});
    EXPECT_EQ(records[1], ArrayUtils::sortArray(records, &Record::id)[0]);
}
