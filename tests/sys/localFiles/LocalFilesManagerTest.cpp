/*
 * Downloads files through LocalFilesManager from a local test server and checks the reported
 * statuses, the place on disk and what is left after a change of user. The helper load() drives
 * one download from the first report to the last, so a test can look at the result as soon as it
 * returns. The server has to exist before a load starts.
 */
#include "sys/localFiles/LocalFilesManager.h"
#include "platform/Files.h"
#include "support/LocalServer.h"
#include "support/StageTest.h"
#include "sys/auth/SessionEnd.h"
#include "sys/notificationManager/InnerNotificationManager.h"
#include "sys/store/Store.h"

#include <QUrl>

class LocalFilesManagerTest : public StageTest {
protected:
    // The reports of a whole download: "fileSize progress loaded".
    QString load(const QString& fileId, const QString& fileName)
    {
        QStringList statuses;
        // Declared after statuses and so released before it, because the listener bound to it
        // writes into statuses by reference.
        const auto owner = make<Sprite>();
        LocalFilesManager::S_FILE_LOAD_STATUS.add(bound(owner.get(), [&](const LoadFileData& report) {
            EXPECT_EQ(report.fileId, fileId);
            // A status is kept at its first appearance, so ten progress reports still give one
            // "progress" in the joined text.
            if (!statuses.contains(report.status))
                statuses += report.status;
        }));
        LocalFilesManager::loadFile(fileId, fileName);
        EXPECT_EQ(LocalFilesManager::getFileStatus(fileId, fileName), LocalFileStatus::LOADING);
        // The wait ends with a failure as well as with a success; the returned text tells which it
        // was.
        untilTrue([&] { return LocalFilesManager::getFileStatus(fileId, fileName) != LocalFileStatus::LOADING; });
        return statuses.join(' ');
    }
};

TEST_F(LocalFilesManagerTest, aDownloadLiesInItsOwnFolderWhateverItsName)
{
    const LocalServer server;
    // The second name is the one expected on disk: "../../a.pdf" loses its folders, a backslash
    // separates like a slash, the line break goes, and ".." or an empty name becomes "file".
    for (const auto& [name, safe] : {std::pair {"a.pdf", "a.pdf"}, {"../../a.pdf", "a.pdf"}, {"..\\b\n.doc", "b.doc"},
             {"x/..", "file"}, {"", "file"}, {"Bericht für Zoë.txt", "Bericht für Zoë.txt"}}) {
        // The names differ, so the ids do too, and no case finds the download of an earlier one.
        const QString id = QString("picture-") + name;
        EXPECT_EQ(LocalFilesManager::getFileStatus(id, name), LocalFileStatus::NOT_FOUND);
        EXPECT_EQ(load(id, name), "fileSize progress loaded");
        const QString path = QUrl(LocalFilesManager::getFileByName(id, name)).toLocalFile();
        EXPECT_TRUE(path.startsWith(LocalFilesManager::storeDirectory())) << path.toStdString();
        EXPECT_EQ(path.section('/', -1), safe);
        EXPECT_GT(Files::read(path).value_or(QByteArray()).size(), 0);
    }
}

TEST_F(LocalFilesManagerTest, aRefusalIsNoFile)
{
    LocalServer server;
    server.tell("expect No such file");
    EXPECT_EQ(load("nothing", "a.pdf"), "fileSize progress loadError");
    EXPECT_TRUE(LocalFilesManager::getFileByName("nothing", "a.pdf").isNull());
}

TEST_F(LocalFilesManagerTest, aFileAskedForTwiceComesTwice)
{
    const LocalServer server;
    int loaded = 0;
    const auto owner = make<Sprite>();
    LocalFilesManager::S_FILE_LOAD_STATUS.add(
        bound(owner.get(), [&](const LoadFileData& report) { loaded += report.status == LocalFileStatus::LOADED; }));
    // Both loads share an id and the second starts before the first has ended. Neither may swallow
    // the other, so two LOADED reports are awaited.
    LocalFilesManager::loadFile("picture-twice", "a.pdf");
    LocalFilesManager::loadFile("picture-twice", "b.pdf");
    EXPECT_TRUE(untilTrue([&] { return loaded == 2; }));
    EXPECT_TRUE(LocalFilesManager::isFileWithNameExist("picture-twice", "a.pdf"));
    EXPECT_TRUE(LocalFilesManager::isFileWithNameExist("picture-twice", "b.pdf"));
}

TEST_F(LocalFilesManagerTest, theNextUserHasNoneOfTheFiles)
{
    const LocalServer server;
    load("picture-mine", "a.pdf");
    bool isCleared = false;
    Store::clearAll([&isCleared] {
        SessionEnd::come();
        // Set after the session's end, so the wait below covers both the clearing and the end.
        isCleared = true;
    });
    ASSERT_TRUE(untilTrue([&isCleared] { return isCleared; }));
    EXPECT_EQ(LocalFilesManager::getFileStatus("picture-mine", "a.pdf"), LocalFileStatus::NOT_FOUND);
}

TEST_F(LocalFilesManagerTest, closingTheBannerOfAFileLeavesTheOthers)
{
    const LocalServer server;
    InnerNotificationManager::init(&stage());
    InnerNotificationManager::setWidth(stage().size().width());
    load("picture-banner", "a.pdf");
    InnerNotificationManager::pushNewMessageNotification("Ann sent you a message");
    seconds(1);
    EXPECT_FALSE(sees("Ann sent you a message"));
    // The tap lands 5 from the right edge and 20 from the top, on the file's banner. The message
    // pushed meanwhile was out of sight and comes up once that banner is gone.
    tap(stage().size().width() - 5, 20);
    seconds(1);
    EXPECT_TRUE(sees("Ann sent you a message"));
    seconds(4);
}

TEST_F(LocalFilesManagerTest, typesAndIcons)
{
    // The type is what follows the last dot, in its own case: "a.b.zip" gives "zip", a name
    // without a dot gives itself, and "end." gives nothing. Capitals do not keep "Report.DOC" from
    // its icon.
    for (const auto& [name, type, icon] : {std::tuple {"Report.DOC", "DOC", IconId::FileTypeIconDoc},
             {"a.b.zip", "zip", IconId::FileIconArchive}, {"x.pdf", "pdf", IconId::FileIconPdf},
             {"report.docx", "docx", IconId::FileIconGeneral}, {"README", "README", IconId::FileIconGeneral},
             {"end.", "", IconId::FileIconGeneral}, {"", "", IconId::FileIconGeneral}}) {
        EXPECT_EQ(LocalFilesManager::getFileType(name), type);
        EXPECT_EQ(LocalFilesManager::getFileIconClassByName(name), icon) << name;
    }
}
