/*
 * Checks that a write that fails keeps the old content and leaves no second file in the folder,
 * and that writing works again afterwards. A file size limit of zero plays the full disk.
 */
#include "platform/Files.h"

#include <QDir>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <csignal>

#include <sys/resource.h>

namespace {
// As long as it lives, no file of this process grows.
class FullDisk {
public:
    FullDisk()
    {
        // Just the soft limit falls to 0. A lowered hard limit could not be raised again without
        // privileges.
        getrlimit(RLIMIT_FSIZE, &m_before);
        const rlimit none {.rlim_cur = 0, .rlim_max = m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &m_before);
        std::signal(SIGXFSZ, m_handler);
    }

private:
    // Runs before the constructor's body, so the signal is ignored before the limit holds.
    // Otherwise a write would end the process instead of failing.
    void (*m_handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
    rlimit m_before {};
};
}

TEST(FilesTest, fullDiskLeavesTheOldFile)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("items");
    ASSERT_TRUE(Files::write(path, "old"));
    for (const int size : {3, 100'000}) {
        const bool isWritten = [&] {
            const FullDisk disk;
            return Files::write(path, QByteArray(size, 'n'));
        }();
        EXPECT_FALSE(isWritten) << size;
        EXPECT_EQ(Files::read(path), QByteArray("old")) << size;
    }
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("items"));
    EXPECT_TRUE(Files::write(path, "new"));
    EXPECT_EQ(Files::read(path), QByteArray("new"));
}
