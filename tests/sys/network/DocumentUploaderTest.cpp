/*
 * Sends a small file through DocumentUploader to a fake server and checks which of two actions
 * runs and with what data. A test sets api.answer, calls upload() and compares the text it
 * returns: the uid from the success action or the reason from the failure action. The requests
 * kept by the fake server show what was really sent.
 */
#include "sys/network/DocumentUploader.h"

#include "data/screenAction/ScreenAction.h"
#include "platform/Device.h"
#include "platform/Settings.h"
#include "support/StageTest.h"
#include "sys/auth/SessionEnd.h"
#include "sys/php/FakeApi.h"

#include <QFile>

namespace {
// Counts its runs instead of keeping a flag, so that a second report of the same upload is
// noticed.
class Result : public ActionParts<IAction> {
public:
    void execute() override { ++runs; }
    int runs = 0;
};

class DocumentUploaderTest : public StageTest {
protected:
    DocumentUploaderTest()
    {
        QFile file(path);
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write("sound") == 5);
    }

    // The file's new uid, or why there is none.
    QString upload(const QString& path)
    {
        const auto good = make<Result>();
        const auto bad = make<Result>();
        const auto uploader = make<DocumentUploader>(make<RemoteFileData>(), good, bad);
        const QString address = Settings::text("URL_PHP_CORE_SERVER") + "?method=files.addDoc";
        uploader->start(path, address);
        // A second start must change nothing: one action runs, and the first test finds a single
        // request.
        uploader->start(path, address);
        untilTrue([&] { return good->runs + bad->runs > 0; }, 3);
        EXPECT_EQ(good->runs + bad->runs, 1);
        const auto file = std::dynamic_pointer_cast<RemoteFileData>(good->getData());
        return file ? file->id : TextValue::of(bad->getData());
    }

    FakeApi api {};
    QString path = Device::facts().storageFolder + "/my note.m4a";
};
}

TEST_F(DocumentUploaderTest, theReplyDecides)
{
    api.answer = R"({"data":{"uid":"f1"}})";
    EXPECT_EQ(upload(path), "f1");
    ASSERT_EQ(api.requests.size(), 1);
    EXPECT_TRUE(api.requests[0].body.contains("name=\"doc\""));
    EXPECT_TRUE(api.requests[0].body.contains("\r\n\r\nsound\r\n"));
    EXPECT_EQ(upload("file://" + QString(path).replace(' ', "%20")), "f1");

    api.answer = R"({"data":{}})";
    EXPECT_EQ(upload(path), DocumentUploader::SERVER_RESPONSE_MISS_ARGUMENT);
    api.answer = "<html>";
    EXPECT_EQ(upload(path), DocumentUploader::SERVER_RESPONSE_WRONG_FORMAT);

    const auto before = api.requests.size();
    // A missing file is noticed on the phone, so the number of requests stays the same.
    EXPECT_EQ(upload(path + "x"), DocumentUploader::FILE_NOT_FOUND);
    EXPECT_EQ(api.requests.size(), before);
}

TEST_F(DocumentUploaderTest, theNextUserSendsNothingOfTheLast)
{
    const auto any = make<Result>();
    make<DocumentUploader>(make<RemoteFileData>(), any, any)->start(path, Settings::text("URL_PHP_CORE_SERVER"));
    SessionEnd::come();
    EXPECT_TRUE(untilTrue([this] { return api.requests.size() == 1; }));
    // The condition is never true, so this simply gives a late answer 0.3 seconds to run the
    // action by mistake.
    untilTrue([] { return false; }, 0.3);
    EXPECT_EQ(any->runs, 0);
}
